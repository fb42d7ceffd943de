/** The cars of the opening film with their lights: three that race by, and the hero. */
import * as THREE from 'three';
import { voegNummersToe } from '../../cars/badges/decal';
import type { CarModel } from '../../cars/base/types';
import { maakAutoModel } from '../../cars/model';
import { maakRaceAuto } from '../../cars/racecar';
import { kwaliteit } from '../../core/base/quality';
import type { CosmeticChoice } from '../../core/base/settings';
import { Glows, MIRRORED, mirrored, streakPicture } from './glows';

const WHEEL_R = 0.42;

const LOOK: CosmeticChoice = {
  velg: 'diepbed',
  velgKleur: 'standaard',
  remklauw: 'rood',
  kenteken: 'eigen',
  kentekenTekst: 'MERVALD',
  gloed: 'lak',
  vlam: 'oranje',
};

const PASSING = [
  { type: 'formule', paint: '#ff6600', finish: 'metallic', lane: -2.4, delay: 0 },
  { type: 'gt', paint: '#7c3aed', finish: 'kameleon', lane: 2.4, delay: 0.2325 },
  { type: 'rally', paint: '#2563eb', finish: 'parelmoer', lane: 0.2, delay: 0.465 },
] as const;

const HERO = {
  type: 'hyper',
  paint: '#ff6600',
  look: {
    ...LOOK,
    finish: 'metallic',
    velgKleur: 'zwart',
    remklauw: 'geel',
    kentekenTekst: 'VALD GT',
    livery: 'racestrepen',
    liveryKleur: 'zwart',
    stance: 'verlaagd',
    banden: 'standaard',
  },
};
/** Where its exhausts end: to the side, up, and behind its middle (m). */
const EXHAUSTS = [
  [-0.16, 0.48],
  [0.16, 0.48],
  [-0.16, 0.6],
  [0.16, 0.6],
] as const;
const EXHAUST_Z = -2.48;

export const CAST_TYPES = [...PASSING.map(({ type }) => type), HERO.type];

/** A car on the road; its front points to +z until it is turned. */
export interface FilmCar {
  group: THREE.Group;
  /** rolls forward by so many metres */
  roll: (metres: number) => void;
}

export interface PassingCar extends FilmCar {
  lane: number;
  /** comes so much later than the first (s) */
  delay: number;
  /** how large the glare of its headlights is (m) */
  glare: (size: number) => void;
}

export interface HeroCar extends FilmCar {
  /** the flames behind it: how strong, and how long the outer ones are (m) */
  flames: (strength: number, long: number, flicker: number) => void;
}

function stand(models: readonly CarModel[]): FilmCar {
  const group = new THREE.Group();
  for (const { body, wielen } of models) group.add(body, ...wielen.map(({ pivot }) => pivot));
  const wheels = models.flatMap(({ wielen }) => wielen.map(({ spin }) => spin));
  return {
    group,
    roll: (metres) => {
      for (const spin of wheels) spin.rotation.x += metres / WHEEL_R;
    },
  };
}

function passingCar(nr: number, env: THREE.Texture | null): PassingCar {
  const { type, paint, finish, lane, delay } = PASSING[nr];
  const look = { ...LOOK, finish };
  const model = maakRaceAuto({ isPlayer: false, color: paint, type, look }, env);
  voegNummersToe(model.body, type, nr + 1);
  const car = stand([model]);
  const { group } = car;
  const box = model.body.geometry.boundingBox ?? new THREE.Box3().setFromObject(model.body);
  const [rear, front] = [box.min.z, box.max.z];

  const lamps = new Glows(group, 4);
  const pools = new Glows(group, 3, { flat: true });
  const streaks = new Glows(group, 2, { flat: true, map: streakPicture() });
  [-1, 1].forEach((side, k) => {
    lamps.tint(k, '#dfeaff', 1);
    lamps.place(2 + k, 0.495 * side, 0.6, rear - 0.1, 1.8);
    lamps.tint(2 + k, '#ff2a1a', 1);
    pools.place(k, 0.715 * side, 0.03, front + 5.5, 2.6, 9);
    pools.tint(k, '#bfd4ff', 0.8);
    streaks.place(k, 0.495 * side, 0.6, rear - 6, 0.22, 12);
    streaks.tint(k, '#ff2a1a', 0.9);
  });
  pools.place(2, 0, 0.04, 0, 3, 6);
  pools.tint(2, paint, 0.6);
  mirrored(group);
  pools.mesh.layers.set(0);
  const glare = (size: number): void => {
    for (const k of [0, 1]) lamps.place(k, k ? 0.55 : -0.55, 0.55, front + 0.1, 1.8 * size);
  };
  return { ...car, lane, delay, glare };
}

function heroCar(env: THREE.Texture | null): HeroCar {
  const { type, paint, look } = HERO;
  const plain = maakRaceAuto({ isPlayer: false, color: paint, type, look }, env);
  const models: CarModel[] = [plain];
  if (kwaliteit() !== 'laag') {
    // Only the road shows the plain one.
    models.push(maakAutoModel(type, paint, look, env, false));
  }
  const car = stand(models);
  const { group } = car;
  if (models.length > 1)
    for (const o of [plain.body, ...plain.wielen.map(({ pivot }) => pivot)]) mirrored(o, true);
  else mirrored(group);

  const lights = new Glows(group, 2 + 2 * EXHAUSTS.length);
  for (const k of [0, 1]) {
    lights.place(k, k ? 0.6 : -0.6, 0.82, -2.52, 1.8, 0.9);
    lights.tint(k, '#ff2a1a', 1);
  }
  const below = new Glows(group, 1, { flat: true });
  below.place(0, 0, 0.04, 0, 3.2, 6.5);
  below.tint(0, '#ff6a10', 0.7);
  lights.mesh.layers.enable(MIRRORED);
  group.rotation.y = Math.PI;
  group.visible = false;
  return {
    ...car,
    flames: (strength, long, flicker) => {
      const light = Math.min(1, strength);
      EXHAUSTS.forEach(([x, y], k) => {
        const size = long * (1 + 0.25 * Math.sin(flicker + 2 * k));
        const [outer, core] = [2 + 2 * k, 3 + 2 * k];
        lights.place(outer, x, y, EXHAUST_Z - 0.12 - 0.25 * (size - 0.48), size);
        lights.tint(outer, '#ff8a2a', light);
        lights.place(core, x, y, EXHAUST_Z - 0.06, 0.55);
        lights.tint(core, '#9fd0ff', light);
      });
    },
  };
}

export interface Cast {
  passing: PassingCar[];
  hero: HeroCar;
}

/** Builds the cars one by one. */
export function* buildCast(
  scene: THREE.Scene,
  env: THREE.Texture | null,
): Generator<undefined, Cast> {
  const passing: PassingCar[] = [];
  for (let nr = 0; nr < PASSING.length; nr++) {
    passing.push(passingCar(nr, env));
    yield;
  }
  const hero = heroCar(env);
  yield;
  scene.add(...passing.map(({ group }) => group), hero.group);
  return { passing, hero };
}
