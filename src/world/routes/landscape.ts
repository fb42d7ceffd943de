/** What stands and grows in the country along a road through the desert or the polder. */

import { hex2rgb3, mulc, smooth01, type Vec3 } from '../../core/base/math';
import { fbm } from '../../core/base/noise';
import { decorDichtheid } from '../../core/base/quality';
import { voegBrokkenToe } from '../../core/picture/engine';
import { doos, leegMesh, type MeshData, push4 } from '../../core/shapes/mesh';
import type { Biome } from '../../track/model/types';
import { type Collected, collect } from '../base/collect';
import { makeRoom } from '../base/room';
import type { Scatter } from '../base/scatter';
import { screenColour } from '../base/shapes';
import { isSteep, onLand } from '../base/surface';
import type { Build, World } from '../base/types';
import {
  type Crop,
  claimField,
  type Field,
  fieldMaterial,
  isFreeFor,
  pointOf,
  sow,
} from '../nature/fields';
import { zetPalm } from '../nature/palms';
import { duingras, farBroadleaf, loofboom, struik } from '../nature/trees';
import { rotsblok } from '../trackside/props';
import { populier } from '../trackside/roadside';
import { hooibaal, koe, schaap, schuur, silo, trekker, windmolenNL } from './farm';
import { agave, mesaRots, saguaro, watertoren } from './pueblo';

type Land = World & Collected;

/**
 * With one number both ends of the range are equal, so fixed(1) gives a single size. The plans
 * below use it for what they build, not for what they grow.
 */
const fixed = (low: number, high = low) => ({ vast: true, schaal: [low, high] as const });

/** The order of the requests is part of the road. */
const LANDS: Partial<Record<Biome, (w: Land) => Build | undefined>> = {
  mexico(w) {
    const { grow, build, floor } = w;
    // Nothing clings to the faces of the dunes.
    const strooi: Scatter = (...ask) =>
      w.strooi(...ask).filter(({ x, z }) => !isSteep(floor, x, z));
    // The filter works on spots already handed out and asks for no new ones, so steep ground
    // leaves fewer plants than the scatter gave.
    grow(saguaro(), strooi(260, 15, 420, null, { schaal: [0.8, 1.5] }));
    grow(agave(), strooi(500, 13, 300, null, { schaal: [0.7, 1.4] }));
    grow(rotsblok(), strooi(90, 16, 400, null, { schaal: [0.8, 2.6] }));
    build(mesaRots(), strooi(14, 220, 650, null, fixed(1.4, 3.2)));
    zetPalm(grow, strooi(30, 18, 140, null, { schaal: [0.9, 1.3] }));
    build(watertoren(), strooi(2, 40, 160, null, fixed(1)));
    grow(duingras(), strooi(900, 14, 260, null, { schaal: [0.8, 1.6] }));
    // There is nothing left to do later, so routeLandscape only places what was collected.
    return undefined;
  },

  boer(w) {
    const { strooi, grow, build } = w;
    // The fields are drafted first but not yet claimed in the shared room, so the requests below
    // can still land on them. bouwVelden settles that at the end and drops each draft that is no
    // longer free.
    const drafts = draftFields(w);
    build(silo(), strooi(8, 40, 260, null, fixed(0.9, 1.2)));
    build(schuur(), strooi(10, 45, 300, null, fixed(0.9, 1.1)));
    build(windmolenNL(), strooi(4, 60, 360, null, fixed(1, 1.1)));
    grow(hooibaal(), strooi(160, 16, 260, null, { schaal: [0.9, 1.1] }));
    grow(koe(), strooi(90, 22, 220, null, { schaal: [1, 1.1] }));
    grow(schaap(), strooi(70, 20, 200, null, { schaal: [1, 1.2] }));
    build(trekker(), strooi(6, 20, 160, null, fixed(1)));
    const rows = (x: number, z: number) => smooth01(0.5, 0.62, fbm(x / 80, z / 80, 131, 2));
    grow(populier(), strooi(220, 16, 500, rows, { schaal: [0.9, 1.4] }));
    // The noise is stretched over 120 here and over 80 for the rows above, so patches of wood come
    // out half as large again.
    const woods = (x: number, z: number) => smooth01(0.55, 0.7, fbm(x / 120, z / 120, 101, 3));
    const leaves = hex2rgb3('#4f8f2f');
    grow(
      loofboom(leaves),
      strooi(160, 18, 400, woods, { schaal: [0.8, 1.3] }),
      undefined,
      farBroadleaf(leaves),
    );
    grow(struik(), strooi(200, 15, 160));
    const fields = bouwVelden(w, drafts);
    return () => {
      fields();
      bouwHekken(w);
    };
  },
};

/**
 * Works in two steps. All spots are asked for and claimed at once, while shapes are only made when
 * the returned function runs: first what was collected, then the plan's own work. A biome without
 * a plan still gets the first part.
 */
export function routeLandscape(w: World): Build | undefined {
  const land = { ...w, ...collect(w) };
  const build = LANDS[w.bioom]?.(land);
  return () => {
    land.place();
    build?.();
  };
}

/** Crops, each with the colour of the ground between its rows. */
const CROPS: readonly Crop[] = [
  ['#d9b44a', '#c9a23c'],
  ['#5f9a3a', '#4a7d2c'],
  ['#7a5a3a', '#6a4c30'],
  ['#f2d43c', '#e6c52a'],
  ['#3f7a2e', '#36692a'],
  ['#9fbf4a', '#8aab3c'],
].map(([a, b]): Crop => [screenColour(a), screenColour(b)]);
const FIELDS = 28;
/**
 * Ends the search on a map with little open land, where the wanted number of fields may never fit.
 */
const FIELD_TRIES = 600;
/** No point of a field lies nearer to the road (m). */
const FIELD_CLEAR = 22;

/**
 * Five shares each way give 25 test points per field, with the edges and corners among them.
 */
const SHARES = [-1, -0.5, 0, 0.5, 1];

interface Sown {
  field: Field;
  crop: Crop;
}

/** Large fields on open land, none over another. */
function draftFields({ L, r }: World): Sown[] {
  const wanted = Math.round(FIELDS * decorDichtheid());
  const sown: Sown[] = [];
  const taken = makeRoom();
  // A try takes five draws from r, and a field that is kept takes a sixth for its crop. Adding or
  // moving a draw therefore changes all later fields.
  for (let k = 0; k < FIELD_TRIES && sown.length < wanted; k++) {
    const a = r() * 6.283;
    // The distance grows with the size of the track: with rMax at 500 a field's middle lies 190 to
    // 570 from the centre.
    const far = 0.3 * L.rMax + 40 + r() * 380;
    const field: Field = {
      x: L.cx + Math.cos(a) * far,
      z: L.cz + Math.sin(a) * far,
      lw: (50 + r() * 70) / 2,
      lh: (40 + r() * 60) / 2,
      hk: r() * 3.14,
    };
    const points = SHARES.flatMap((u) => SHARES.map((v) => pointOf(field, u, v)));
    const free = points.every(
      ([x, z]) =>
        L.idx(x, z, 60).d >= FIELD_CLEAR && onLand(L, x, z) && taken.isFree({ x, z }, field.lw / 4),
    );
    if (!free) continue;
    sown.push({ field, crop: CROPS[Math.floor(r() * CROPS.length)] });
    for (const [x, z] of points) taken.claim({ x, z }, field.lw / 4);
  }
  return sown;
}

/** Sows the fields on which nothing was built. */
function bouwVelden({ engine, groep, floor, room }: World, drafts: readonly Sown[]): Build {
  // All drafts are tested before any is claimed. In a single loop, the claim of one field could
  // turn down its neighbour, though draftFields has already kept them apart.
  const fields = drafts.filter(({ field }) => isFreeFor(room, field));
  for (const { field } of fields) claimField(room, field);
  return () => {
    const m = leegMesh();
    for (const { field, crop } of fields) sow(m, field, crop, floor);
    if (m.i.length > 0) voegBrokkenToe(engine, groep, m, fieldMaterial(), false, true);
  };
}

/** Fences stand just behind the guardrail, and leave gaps in bends (m, rad per sample). */
const FENCE_OFF = 12.1;
/**
 * With samples 4 m apart, as the cliffs count them, 0.04 rad per sample is a bend with a radius of
 * about 100 m; tighter ones get no fence.
 */
const FENCE_BEND = 0.04;

/** Wooden fences along the straights, with a gap where something stands. */
function bouwHekken({ engine, groep, path, floor, room }: World): void {
  const m = leegMesh();
  const wood = screenColour('#8a6a48');
  const { samples } = path;
  for (const side of [1, -1]) {
    // The index wraps, so the piece after the last sample ends at the first one and the fence can
    // close the loop.
    const foot = (i: number): Vec3 => {
      const { x, z, right } = samples[i % samples.length];
      const px = x + right[0] * side * FENCE_OFF;
      const pz = z + right[2] * side * FENCE_OFF;
      return [px, floor(px, pz), pz];
    };
    for (let i = 0; i < samples.length; i++) {
      if (Math.abs(samples[i].turn) > FENCE_BEND) continue;
      const a = foot(i);
      const b = foot(i + 1);
      // Only the middle of a piece is tested, and the fence claims nothing itself; it must run
      // after all else has taken its ground.
      if (!room.isFree({ x: (a[0] + b[0]) / 2, z: (a[2] + b[2]) / 2 }, 1)) continue;
      const { right } = samples[i];
      const toRoad: Vec3 = [-right[0] * side, 0, -right[2] * side];
      for (const high of [0.55, 1]) rail(m, a, b, high, toRoad, wood);
      const [x, y, z] = a;
      // The post goes 0.3 into the ground and ends at 1.3, above the upper rail, whose top is at
      // 1.13.
      doos(m, x - 0.07, y - 0.3, z - 0.07, x + 0.07, y + 1.3, z + 0.07, mulc(wood, 0.85));
    }
  }
  if (m.i.length > 0) voegBrokkenToe(engine, groep, m, engine.material, false, false);
}

/**
 * One flat board, 0.13 high, that faces only toward out. Each end is lifted from its own foot, so
 * the rail follows the slope of the ground.
 */
function rail(m: MeshData, a: Vec3, b: Vec3, high: number, out: Vec3, colour: Vec3): void {
  const up = ([x, y, z]: Vec3, h: number): Vec3 => [x, y + h, z];
  push4(m, up(a, high), up(b, high), up(b, high + 0.13), up(a, high + 0.13), out, colour);
}
