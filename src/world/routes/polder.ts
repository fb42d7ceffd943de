/** The land right behind the fences of a polder road: flower fields, and meadows with cows. */

import type { Vec3 } from '../../core/base/math';
import { hash2 } from '../../core/base/noise';
import { voegBrokkenToe } from '../../core/picture/engine';
import { leegMesh, type MeshInstance } from '../../core/shapes/mesh';
import { sampleAt } from '../../track/model/path';
import { inVillage } from '../../track/model/sights';
import { beside } from '../base/beside';
import type { Build, World } from '../base/types';
import { fitHeight, modelExists } from '../models/merged';
import {
  type Crop,
  claimField,
  type Field,
  fieldMaterial,
  isFreeFor,
  pointOf,
  sow,
} from '../nature/fields';
import { koe } from './farm';

/** The lap is cut into plots of this length; each side of a plot is a field or a meadow (m). */
const PLOT = 112;
/** Nearest edge of a field to the middle of the road, its half length and half depth (m). */
const FIELD = { near: 22.5, lw: 50, lh: [14, 8] } as const;
/** A plot that bends more than this stays a meadow (rad). */
const BEND = 0.05;
/** Cows to a meadow, and where they graze, from the middle of the road (m). */
const HERD = { least: 3, more: 5, near: 17, deep: 24, high: 1.6, room: 1.7 };

const LEAVES: Vec3 = [0.22, 0.42, 0.1];
const FLOWERS: readonly Crop[] = [
  [[0.95, 0.08, 0.08], LEAVES],
  [[1, 0.8, 0.06], LEAVES],
  [[0.98, 0.36, 0.62], LEAVES],
  [
    [0.86, 0.66, 0.24],
    [0.72, 0.52, 0.2],
  ],
  [[0.98, 0.95, 0.9], LEAVES],
  [[0.55, 0.2, 0.78], LEAVES],
  [[1, 0.42, 0.05], LEAVES],
];

const SHARES = [-1, -0.5, 0, 0.5, 1];

export function roadsideFields(w: World): Build {
  const { engine, groep, path, def, L, floor, room, common, zet } = w;
  const fields: Field[] = [];
  const cows: MeshInstance[] = [];
  for (let nr = 0; (nr + 1) * PLOT < path.totalLength; nr++) {
    const middle = (nr + 0.5) * PLOT;
    if (inVillage(def, path, middle)) continue;
    const { heading } = sampleAt(path, middle);
    const ends = [-FIELD.lw, FIELD.lw].map((k) => sampleAt(path, middle + k).heading);
    const straight = ends.every((h) => Math.abs(h - heading) < BEND);
    for (const side of [1, -1] as const) {
      // Fields by turns left and right, and now and then on both sides.
      const wanted = nr % 2 === (side > 0 ? 0 : 1) || hash2(nr, 0, 81) < 0.3;
      const lh = FIELD.lh[0] + FIELD.lh[1] * hash2(nr, side, 82);
      const { x, z } = beside(w, middle, side, FIELD.near + lh, '+z');
      const field = { x, z, lw: FIELD.lw, lh, hk: heading };
      const points = SHARES.flatMap((u) => SHARES.map((v) => pointOf(field, u, v)));
      const clear = points.every(([px, pz]) => L.idx(px, pz, 60).d > FIELD.near - 1);
      if (straight && wanted && clear && isFreeFor(room, field)) {
        fields.push(field);
        claimField(room, field);
      } else graze(w, cows, nr, side);
    }
  }
  if (modelExists('p_koe')) {
    const { scale } = fitHeight('p_koe', HERD.high);
    common.models.push(...cows.map((k) => ({ ...k, key: 'p_koe', scale: scale * (k.scale ?? 1) })));
  }
  return () => {
    if (!modelExists('p_koe')) zet(koe(), cows);
    const m = leegMesh();
    fields.forEach((field, k) => {
      sow(m, field, FLOWERS[k % FLOWERS.length], floor);
    });
    if (m.i.length > 0) voegBrokkenToe(engine, groep, m, fieldMaterial(), false, true);
  };
}

/** Some cows behind the fence. */
function graze(w: World, cows: MeshInstance[], nr: number, side: 1 | -1): void {
  const count = HERD.least + Math.floor(HERD.more * hash2(nr, side, 83));
  for (let k = 0; k < count; k++) {
    const chance = (seed: number): number => hash2(8 * nr + k, side, seed);
    const d = (nr + 0.25 + 0.5 * chance(84)) * PLOT;
    const spot = beside(w, d, side, HERD.near + HERD.deep * chance(85), '+z');
    spot.rot += 6.28 * chance(86);
    if (w.L.idx(spot.x, spot.z, 40).d < HERD.near - 1 || !w.room.isFree(spot, HERD.room)) continue;
    w.room.claim(spot, HERD.room);
    cows.push({ ...spot, scale: 0.92 + 0.2 * chance(87) });
  }
}
