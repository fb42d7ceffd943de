import * as THREE from 'three';
import { chain } from '../core/chain';
import { isAanraak } from '../core/device';
import { kwaliteit } from '../core/quality';
import type { CosmeticChoice } from '../core/settings';
import { COSMETICA } from '../data/cosmetics';
import type { CarModel } from './base/types';
import { metCarOpties } from './carmesh';
import { maakAutoModel } from './model';

/** What the player's car wears in a race. The career knows. */
export const spelerLook = chain((): CosmeticChoice => ({}));

/** What the computer cars choose from, in the order of the draws; what stands twice weighs double. */
const KEUZES: readonly (readonly [cat: string, items: () => readonly string[]])[] = [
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
export function aiCosmetica(nummer: number): CosmeticChoice {
  const cos: CosmeticChoice = { kentekenTekst: `AI-${10 + nummer}` };
  const volgende = (s: number) => (9301 * s + 49297) % 233280;
  let s = volgende(nummer);
  for (const [cat, lijst] of KEUZES) {
    s = volgende(s);
    const items = lijst();
    cos[cat] = items[Math.floor((s / 233280) * items.length)];
  }
  return cos;
}

/** What a car of a race is built from. */
export interface RaceAuto {
  isPlayer: boolean;
  /** start number; 2 when absent */
  number?: number;
  color: string;
  type: string;
}

/** The model of a car in a race, dressed. Its body alone casts a shadow: it covers the rest. */
export function maakRaceAuto(auto: RaceAuto, env: THREE.Texture | null): CarModel {
  const cos = auto.isPlayer ? spelerLook() : aiCosmetica(auto.number ?? 2);
  // Only the player's own car is ever seen from close by.
  const fijn = auto.isPlayer && !isAanraak() && ['hoog', 'ultra'].includes(kwaliteit());
  const model = metCarOpties({ grof: !fijn }, () =>
    maakAutoModel(auto.type, auto.color, cos, env, true),
  );
  const { body, wielen } = model;
  for (const deel of [...body.children, ...wielen.map((w) => w.pivot)]) {
    deel.traverse((o) => {
      if (o instanceof THREE.Mesh) o.castShadow = false;
    });
  }
  return model;
}
