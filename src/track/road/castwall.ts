/** High walls below a road and under its bridges: courses of large stones, with pillars before them. */
import { mixc, mulc, V3, type Vec3 } from '../../core/base/math';
import { hash2 } from '../../core/base/noise';
import { type MeshData, push4 } from '../../core/shapes/mesh';
import { type CrossLine, lineBetween, roadStrip, type StripEnd } from '../model/roadtables';
import type { Biome } from '../model/types';

/** Walls lower than this are left plain (m). */
const PLAIN = 4;
/** Height of a course, and of the joint below it (m); the joint between two stones, as a share. */
const COURSE = 1.9;
const JOINT = 0.15;
const GAP = 0.035;
const JOINT_SHADE = 0.5;
/** The lightest and the darkest stone. */
const STONES = [1.14, 0.8] as const;
/** The edge on top (m). */
const COPING = 0.55;
/** A pillar stands before every so many segments; its width as a share of one, and its depth (m). */
const PILLAR_EVERY = 2;
const PILLAR_WIDE = 0.26;
const PILLAR_DEEP = 0.6;

/** What walls are built of: the stone of the land. */
const STONE: Partial<Record<Biome, Vec3>> = {
  ijs: [0.3, 0.32, 0.37],
  duin: [0.76, 0.63, 0.46],
  mexico: [0.72, 0.5, 0.36],
  kust: [0.68, 0.62, 0.53],
};
const GREY: Vec3 = [0.58, 0.57, 0.55];

/** The colour of a wall's top and foot. */
export function wallColours(bioom: Biome | undefined): [top: Vec3, foot: Vec3] {
  const stone = (bioom && STONE[bioom]) ?? GREY;
  return [stone, mulc(stone, 0.72)];
}

const between = (a: number, b: number, t: number): number => a + (b - a) * t;

/** A wall's end at a share of the way from one to the next. */
const endBetween = (a: StripEnd, b: StripEnd, t: number): StripEnd => [
  between(a[0], b[0], t),
  between(a[1], b[1], t),
  between(a[2], b[2], t),
  between(a[3], b[3], t),
  mixc(a[4], b[4], t),
  mixc(a[5], b[5], t),
];

/** The part of a wall's end between two depths below its top (m). */
function slice([o0, h0, o1, h1, c0, c1]: StripEnd, from: number, to: number, f: number): StripEnd {
  const [t, u] = [from, to].map((depth) => Math.min(1, depth / (h0 - h1)));
  return [
    between(o0, o1, t),
    between(h0, h1, t),
    between(o0, o1, u),
    between(h0, h1, u),
    mulc(mixc(c0, c1, t), f),
    mulc(mixc(c0, c1, u), f),
  ];
}

/** The wall of segment `nr` between two lines across the road; false when it is too low for that. */
export function castWall(
  m: MeshData,
  p: CrossLine,
  q: CrossLine,
  a: StripEnd,
  b: StripEnd,
  nr: number,
): boolean {
  const high = Math.min(a[1] - a[3], b[1] - b[3]);
  if (high < PLAIN) return false;
  const most = Math.max(a[1] - a[3], b[1] - b[3]);
  /** A piece from one share of the segment to another, between two depths (m). */
  const piece = (t: number, u: number, from: number, to: number, shade: number): void =>
    roadStrip(
      m,
      lineBetween(p, q, t),
      lineBetween(p, q, u),
      slice(endBetween(a, b, t), from, to, shade),
      slice(endBetween(a, b, u), from, to, shade),
    );
  piece(0, 1, 0, COPING, 1.2);
  for (let from = COPING, row = 0; from < most; from += COURSE, row++) {
    const top = from + JOINT;
    piece(0, 1, from, top, JOINT_SHADE);
    const stone = (k: number): number => between(...STONES, hash2(k, row, 19));
    // Every second course begins with half a stone.
    const joint = row % 2 ? 0.5 : 0;
    if (joint) piece(0, joint, top, from + COURSE, stone(nr));
    piece(joint, joint + GAP, top, from + COURSE, JOINT_SHADE);
    piece(joint + GAP, 1, top, from + COURSE, stone(nr + 1));
  }
  if (nr % PILLAR_EVERY === 0) addPillar(m, p, q, a, b);
  return true;
}

function addPillar(m: MeshData, p: CrossLine, q: CrossLine, a: StripEnd, b: StripEnd): void {
  const hand = Math.sign(a[0]);
  const lines = [p, lineBetween(p, q, PILLAR_WIDE)];
  const front = [a, endBetween(a, b, PILLAR_WIDE)].map(([o0, h0, o1, h1, c0, c1]): StripEnd => {
    const out = hand * PILLAR_DEEP;
    return [o0 + out, h0 - COPING, o1 + out, h1, mulc(c0, 1.12), c1];
  });
  roadStrip(m, lines[0], lines[1], front[0], front[1]);
  for (const [k, line] of lines.entries()) {
    const [o0, h0, o1, h1, c0] = front[k];
    const at = (o: number, h: number): Vec3 => [
      line.x + line.right[0] * o,
      line.y + h,
      line.z + line.right[2] * o,
    ];
    const back = hand * (PILLAR_DEEP + 0.1);
    const way = k ? 1 : -1;
    const facing = V3.norm([-line.right[2] * way, 0, line.right[0] * way]);
    push4(m, at(o0 - back, h0), at(o0, h0), at(o1, h1), at(o1 - back, h1), facing, mulc(c0, 0.75));
  }
}
