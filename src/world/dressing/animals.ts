/** Herds beside a circuit, some of whose animals walk in circles, and parrots that fly over it. */

import { rng } from '../../core/base/noise';
import { gk199LichtMob, kwaliteit } from '../../core/base/quality';
import { decorAnim } from '../../core/picture/engine';
import { ROAD_EDGE } from '../../track/model/circuits';
import type { Build, World } from '../base/types';
import { modelExists } from '../models/merged';
import { asModels, type Thing } from '../models/people';
import { heading, Troop } from './movers';

const GK189_DIEREN: Readonly<Record<string, readonly string[]>> = {
  ijs: ['PolarBear', 'Wolf', 'Fox'],
  mexico: ['Lion', 'Fox', 'Capybara'],
  bos: ['Fawn', 'Fox', 'Raccoon', 'RedPanda', 'Lamb'],
  kust: ['Capybara', 'Lamb', 'Fox'],
  boer: ['Lamb', 'Fawn', 'Fox'],
  duin: ['Elephant', 'Giraffe', 'Lion'],
  berg: ['Fawn', 'Wolf', 'Fox'],
};

/** How high they are (m). */
const GK189_GROOTTE: Readonly<Record<string, number>> = {
  Fawn: 1.7,
  Fox: 1.05,
  Lamb: 1.2,
  RedPanda: 0.95,
  Capybara: 1,
  Raccoon: 0.9,
  Wolf: 1.35,
  Elephant: 3.8,
  Giraffe: 5.2,
  Lion: 1.8,
  PolarBear: 2.2,
};

/** Herds keep this far from the middle of the road, and every single animal so far (m). */
const HERD_FROM = ROAD_EDGE + 26;
const ANIMAL_FROM = ROAD_EDGE + 12;
/** How far the road is looked for (m). */
const SIGHT = 60;
/** Heights that are known of a walker's circle. */
const STEPS = 24;
/** Nobody sees from farther off whether an animal walks (m). */
const SEEN = 260;

/** Circuits with animals, parrots and balloons at all. */
export const isLively = (): boolean => kwaliteit() !== 'laag';

/** What the herds need to know of a world. */
export type Pasture = Pick<World, 'engine' | 'groep' | 'L' | 'def' | 'floor' | 'room' | 'bioom'> & {
  common: Pick<World['common'], 'models'>;
};

/** Circles on which an animal walks. */
interface Walk {
  x: number;
  z: number;
  r: number;
  /** where it begins, and how fast it goes which way */
  f: number;
  v: number;
  /** heights of the ground along the circle */
  heights: number[];
}

const dry = ({ L }: Pasture, y: number): boolean => L.zeeNiveau === null || y >= L.zeeNiveau + 0.8;

/** Whether an animal of that radius can stand at a point: dry, level, clear of road and things. */
function canStand(w: Pasture, x: number, z: number, from: number, radius = 1.5): boolean {
  const { d } = w.L.idx(x, z, SIGHT);
  const y = w.floor(x, z);
  const level = (h: number): boolean => Math.abs(h - y) <= 1.2;
  return (
    d > from &&
    dry(w, y) &&
    level(w.floor(x + 4, z)) &&
    level(w.floor(x, z + 4)) &&
    w.room.isFree({ x, z }, radius)
  );
}

/** The circle around a point, if an animal can walk all of it. */
function walkAround(w: Pasture, x: number, z: number, r: () => number): Walk | null {
  const [wide, f, speed, way] = [6 + 12 * r(), 6.28 * r(), 0.25 + 0.25 * r(), r()];
  if (!w.room.isFree({ x, z }, wide + 1.5)) return null;
  const heights: number[] = [];
  for (let k = 0; k < STEPS; k++) {
    const a = (2 * Math.PI * k) / STEPS;
    const [px, pz] = [x + wide * Math.cos(a), z + wide * Math.sin(a)];
    const y = w.floor(px, pz);
    const before = heights[k - 1] ?? y;
    if (w.L.idx(px, pz, SIGHT).d < ANIMAL_FROM || !dry(w, y) || Math.abs(y - before) > 1.5)
      return null;
    heights.push(y);
  }
  return { x, z, r: wide, f, v: way < 0.5 ? -speed : speed, heights };
}

/** Herds on the ground that everything else leaves. */
export function gk189Dieren(w: Pasture): Build | undefined {
  if (!modelExists('d_Fox_staan')) return;
  const r = rng(w.def.id.length * 307 + 3);
  const kinds = GK189_DIEREN[w.bioom] ?? GK189_DIEREN.bos;
  const few = gk199LichtMob();
  const most = few ? 30 : 70;
  let walkers = few ? 6 : 14;
  const standing = new Map<string, Thing[]>();
  const walking = new Map<string, Walk[]>();
  const add = <T>(to: Map<string, T[]>, kind: string, one: T): void => {
    to.set(kind, [...(to.get(kind) ?? []), one]);
  };
  const { minX, maxX, minZ, maxZ } = w.L;
  let count = 0;
  for (let k = 0; k < 12 * most && count < most; k++) {
    const [x, z] = [minX + r() * (maxX - minX), minZ + r() * (maxZ - minZ)];
    if (!canStand(w, x, z, HERD_FROM) || w.L.idx(x, z, SIGHT).d > SIGHT) continue;
    const kind = kinds[Math.floor(r() * kinds.length)];
    const herd = Math.max(1, Math.round(4 * r()));
    for (let q = 0; q < herd && count < most; q++) {
      const [ax, az] = [x + 10 * (r() - 0.5), z + 10 * (r() - 0.5)];
      const walk = walkers > 0 && r() < 0.35 ? walkAround(w, ax, az, r) : null;
      if (walk) {
        walkers--;
        add(walking, kind, walk);
        w.room.claim(walk, walk.r + 1);
      } else if (canStand(w, ax, az, ANIMAL_FROM, Math.max(1.5, 0.7 * GK189_GROOTTE[kind]))) {
        const spot = { x: ax, y: w.floor(ax, az), z: az, k: 0 };
        add(standing, kind, { ...spot, rot: 6.28 * r(), scale: 0.85 + 0.3 * r() });
        w.room.claim(spot, 0.6 * GK189_GROOTTE[kind]);
      } else continue;
      count++;
    }
  }
  for (const [kind, list] of standing)
    w.common.models.push(...asModels([`d_${kind}_staan`], list, GK189_GROOTTE[kind]));
  return () => {
    for (const [kind, list] of walking) placeWalkers(w, kind, list);
  };
}

function placeWalkers({ engine, groep }: Pasture, kind: string, list: readonly Walk[]): void {
  if (!modelExists(`d_${kind}_loop_a`)) return;
  const troop = new Troop(
    [`d_${kind}_loop_a`, `d_${kind}_loop_b`],
    list.length,
    GK189_GROOTTE[kind],
  );
  groep.add(troop.group);
  const eye = engine.camera.position;
  const walk = (t: number): void => {
    troop.show(Math.floor(5 * t) % 2);
    for (const [nr, { x, z, r, f, v, heights }] of list.entries()) {
      const a = f + (t * v * 0.5) / Math.max(0.5, r / 8);
      const step = ((((a / (2 * Math.PI)) % 1) + 1) % 1) * STEPS;
      const k = Math.floor(step) % STEPS;
      const y = heights[k] + (heights[(k + 1) % STEPS] - heights[k]) * (step % 1);
      troop.put(nr, { x: x + r * Math.cos(a), y, z: z + r * Math.sin(a), rot: heading(a, v) });
    }
  };
  walk(0);
  decorAnim.push(function walkers(t) {
    troop.group.visible = list.some(({ x, z }) => Math.hypot(x - eye.x, z - eye.z) < SEEN);
    if (troop.group.visible) walk(t);
  });
}

/** Flocks that circle high above a circuit. */
export function gk189Vogels({
  groep,
  L,
  path,
  def,
}: Pick<World, 'groep' | 'L' | 'path' | 'def'>): void {
  if (!modelExists('d_Parrot_vlieg_a')) return;
  const r = rng(def.id.length * 307 + 4);
  const around = (middle: number, by: number): number => middle + 2 * by * (r() - 0.5);
  const spread = Math.max(L.maxX - L.minX, L.maxZ - L.minZ) / 2;
  const birds = Array.from({ length: gk199LichtMob() ? 2 : 4 }, () => {
    const flock = {
      x: around((L.minX + L.maxX) / 2, spread / 2),
      z: around((L.minZ + L.maxZ) / 2, spread / 2),
      r: 60 + 120 * r(),
      h: path.samples[0].y + 35 + 40 * r(),
      v: (0.08 + 0.06 * r()) * (r() < 0.5 ? -1 : 1),
      f: 6.28 * r(),
    };
    return Array.from({ length: 6 + Math.floor(6 * r()) }, () => ({
      ...flock,
      dx: around(0, 7),
      dy: around(0, 3),
      dz: around(0, 7),
      bob: 6 * r(),
    }));
  }).flat();
  const troop = new Troop(['d_Parrot_vlieg_a', 'd_Parrot_vlieg_b'], birds.length, 1.4);
  groep.add(troop.group);
  decorAnim.push(function parrots(t) {
    troop.show(Math.floor(9 * t) % 2);
    for (const [nr, b] of birds.entries()) {
      const a = b.f + t * b.v;
      troop.put(nr, {
        x: b.x + b.r * Math.cos(a) + b.dx,
        y: b.h + b.dy + 1.5 * Math.sin(1.3 * t + b.bob),
        z: b.z + b.r * Math.sin(a) + b.dz,
        rot: heading(a, b.v),
        roll: b.v > 0 ? 0.25 : -0.25,
      });
    }
  });
}
