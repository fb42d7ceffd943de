/** The cars of a race: the player's own looks, and what the computer cars wear. */
import * as THREE from 'three';
import { chain } from '../core/base/chain';
import { isTouchDevice } from '../core/base/device';
import { kwaliteit } from '../core/base/quality';
import type { CosmeticChoice } from '../core/base/settings';
import { COSMETICA } from '../data/cosmetics';
import type { CarModel, RaceModel } from './base/types';
import { withCarOptions } from './carmesh';
import { maakAutoModel } from './model';

/** What the player's car wears in a race. The career knows. */
export const playerLook = chain((): CosmeticChoice => ({}));

/** What the computer cars choose from, in the order of the draws; what stands twice weighs double. */
const RIVAL_CHOICES: readonly (readonly [cat: string, items: () => readonly string[]])[] = [
  ['finish', () => ['glans', 'glans', 'metallic', 'metallic', 'parelmoer', 'mat']],
  [
    'livery',
    () => ['geen', 'racestrepen', 'zijstreep', 'sponsor', 'geen', 'tweekleur', 'carbonkap'],
  ],
  ['liveryKleur', () => ['wit', 'zwart', 'wit', 'goud', 'zwart']],
  ['velg', () => COSMETICA.velg.items.map((i) => i.id)],
  ['velgKleur', () => ['standaard', 'zilver', 'zwart', 'goud', 'zwart']],
  ['velgAfwerking', () => ['glans', 'glans', 'mat']],
  ['remklauw', () => ['rood', 'geel', 'grijs', 'blauw', 'oranje']],
  ['stance', () => ['standaard', 'verlaagd', 'standaard']],
  ['ramen', () => ['standaard', 'licht', 'donker']],
];

/** The dress of a computer car: the same in every race, by its start number. */
export function aiCosmetica(figure: number): CosmeticChoice {
  const cos: CosmeticChoice = { kentekenTekst: `AI-${10 + figure}` };
  const next = (s: number) => (9301 * s + 49297) % 233280;
  let s = next(figure);
  for (const [cat, list] of RIVAL_CHOICES) {
    s = next(s);
    const items = list();
    cos[cat] = items[Math.floor((s / 233280) * items.length)];
  }
  return cos;
}

/** What a car of a race is built from. */
export interface RaceCar {
  isPlayer: boolean;
  /** start number; 2 when absent */
  number?: number;
  color: string;
  type: string;
  /** absent: the player's own, or what the computer cars wear */
  look?: CosmeticChoice;
}

/** Measures a car that a race is to show. Nothing is shorter than 3.6 m or narrower than 1.6 m. */
export function raceModel(model: CarModel): RaceModel {
  const { geometry } = model.body;
  geometry.computeBoundingBox();
  const size = geometry.boundingBox?.getSize(new THREE.Vector3()) ?? new THREE.Vector3();
  return {
    ...model,
    remlichten: [],
    lengte: Math.max(3.6, size.z - 0.05),
    breedte: Math.max(1.6, size.x - 0.05),
  };
}

/** The model of a car in a race, dressed. Its body alone casts a shadow: it covers the rest. */
export function maakRaceAuto(auto: RaceCar, env: THREE.Texture | null): RaceModel {
  const cos = auto.look ?? (auto.isPlayer ? playerLook() : aiCosmetica(auto.number ?? 2));
  // Only the player's own car is ever seen from close by.
  const fine = auto.isPlayer && !isTouchDevice() && ['hoog', 'ultra'].includes(kwaliteit());
  const model = withCarOptions({ coarse: !fine }, () =>
    maakAutoModel(auto.type, auto.color, cos, env, true),
  );
  const { body, wielen } = model;
  for (const part of [...body.children, ...wielen.map((w) => w.pivot)]) {
    part.traverse((o) => {
      if (o instanceof THREE.Mesh) o.castShadow = false;
    });
  }
  return raceModel(model);
}
