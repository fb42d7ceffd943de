/** Bridges where the track passes over itself. */
import { mulc, V3, type Vec3 } from '../../core/base/math';
import { doos, type MeshData, push4 } from '../../core/shapes/mesh';
import { huidigLandschap } from '../land/landscape';
import { type CrossLine, roadStrip, type StripEnd } from '../model/roadtables';
import type { TrackPath } from '../model/types';
import { castWall, wallColours } from './castwall';

const CONCRETE: Vec3 = [0.6, 0.6, 0.62];
export const BRIDGE_DECK: Vec3 = [0.44, 0.44, 0.45];
/** Any darker, and the shader of the ground takes it for asphalt, which mirrors the sky. */
const UNDERSIDE = mulc(CONCRETE, 1.2);
/**
 * Half the width of a bridge, and of its slab. From there on one sees from below only beams, and the
 * sky between them (m).
 */
export const BRIDGE_HALF = 12;
export const BRIDGE_DECK_HALF = 7.6;
/** Thickness of a bridge deck, and the height of its upper edge (m from the road). */
const DIK = 1.4;
const TOP = -0.06;
/** The beams beside the slab: how many, how wide and how deep they lie; the outermost is the edge (m). */
const BEAMS = { count: 3, wide: 0.36, thick: 0.24, outer: 0.9, outerThick: 0.5 };
/** Samples between two arms that carry them. */
const ARM_EVERY = 2;
/** Girders under the deck: their places as shares of its half width, half their width, and depth (m). */
const GIRDER = { at: [-0.72, -0.24, 0.24, 0.72], half: 0.45, deep: 0.8 };
/** The wall below an end of a bridge is built in so many pieces. */
const WALL_PIECES = 6;
/** Samples between two pairs of pillars. */
const PILLAR_EVERY = 6;
/** Pillars stand behind the guardrail of the road below (m from its centre line). */
const PILLAR_CLEARANCE = 12.8;

/** From where to where each beam lies beside a bridge's middle, and how thick it is (m). */
const beams = Array.from({ length: BEAMS.count + 1 }, (_, k): [number, number, number] => {
  if (k === BEAMS.count) return [BRIDGE_HALF - BEAMS.outer, BRIDGE_HALF, BEAMS.outerThick];
  const room = BRIDGE_HALF - BEAMS.outer - BRIDGE_DECK_HALF;
  const from = BRIDGE_DECK_HALF + ((k + 1) * room) / (BEAMS.count + 1) - BEAMS.wide / 2;
  return [from, from + BEAMS.wide, BEAMS.thick];
});

/**
 * Decks, abutments and pillars wherever the track passes over itself. What is open from below goes into
 * `deck`.
 */
export function buildBridges(
  m: MeshData,
  { samples: s }: TrackPath,
  lines: readonly CrossLine[],
  below: readonly (number | null)[],
  bridge: readonly boolean[],
  deck?: MeshData,
): void {
  const n = s.length;
  const point = ({ x, y, z, right }: CrossLine, o: number, h: number): Vec3 => [
    x + right[0] * o,
    y + h,
    z + right[2] * o,
  ];
  for (let i = 0; i < n; i++) {
    const j = (i + 1) % n;
    const a = lines[i];
    const b = lines[j];
    if (bridge[i] !== bridge[j]) abutment(i, j);
    if (!bridge[i]) continue;
    underside(a, b, -BRIDGE_DECK_HALF, BRIDGE_DECK_HALF, -DIK);
    for (const at of GIRDER.at) girder(a, b, at * BRIDGE_DECK_HALF);
    for (const side of [-1, 1]) {
      upright(a, b, side * BRIDGE_DECK_HALF, DIK);
      for (const [from, to, thick] of beams) underside(a, b, side * from, side * to, -thick);
      if (deck) {
        const [near, far] = [side * BRIDGE_DECK_HALF, side * BRIDGE_HALF];
        const top = [
          point(a, near, TOP),
          point(a, far, TOP),
          point(b, far, TOP),
          point(b, near, TOP),
        ];
        push4(deck, top[0], top[1], top[2], top[3], [0, 1, 0], BRIDGE_DECK);
      }
      upright(a, b, side * BRIDGE_HALF, BEAMS.outerThick);
      if (i % ARM_EVERY === 0) arm(a, side);
    }
    const low = below[i];
    if (low === null || i % PILLAR_EVERY) continue;
    for (const side of [-1, 1]) {
      const [x, y, z] = point(a, side * (BRIDGE_HALF - 1), -BEAMS.outerThick);
      const inTheWay = s.some(
        (q) => q.y < a.y - 3 && Math.hypot(q.x - x, q.z - z) < PILLAR_CLEARANCE,
      );
      if (!inTheWay)
        doos(m, x - 0.6, low - 2.5, z - 0.6, x + 0.6, y, z + 0.6, CONCRETE, mulc(CONCRETE, 0.85));
    }
  }

  function underside(a: CrossLine, b: CrossLine, from: number, to: number, h: number): void {
    const corners = [
      point(a, from, h),
      point(a, to, h),
      point(b, to, h),
      point(b, from, h),
    ] as const;
    push4(m, ...corners, [0, -1, 0], UNDERSIDE);
  }

  /** The outer face of what is so thick. */
  function upright(a: CrossLine, b: CrossLine, o: number, thick: number): void {
    const face: StripEnd = [o, TOP, o, -thick, CONCRETE, CONCRETE];
    roadStrip(m, a, b, face, face);
  }

  /** What carries the beams: it grows thinner away from the deck. */
  function arm(a: CrossLine, side: number): void {
    push4(
      m,
      point(a, side * BRIDGE_DECK_HALF, TOP - BEAMS.thick),
      point(a, side * BRIDGE_HALF, TOP - BEAMS.thick),
      point(a, side * BRIDGE_HALF, -BEAMS.outerThick),
      point(a, side * BRIDGE_DECK_HALF, -DIK),
      V3.norm([-a.right[2], 0, a.right[0]]),
      mulc(CONCRETE, 0.92),
    );
  }

  /** A piece of a girder along the deck. */
  function girder(a: CrossLine, b: CrossLine, o: number): void {
    const low = -DIK - GIRDER.deep;
    const [l, r] = [o - GIRDER.half, o + GIRDER.half];
    const face = (p: number, q: number, high: number, nrm: Vec3, shade: number): void =>
      push4(
        m,
        point(a, p, low),
        point(a, q, high),
        point(b, q, high),
        point(b, p, low),
        nrm,
        mulc(CONCRETE, shade),
      );
    face(l, r, low, [0, -1, 0], 1);
    face(l, l, -DIK, V3.norm([-a.right[0], 0, -a.right[2]]), 0.92);
    face(r, r, -DIK, V3.norm([a.right[0], 0, a.right[2]]), 0.92);
  }

  /** The wall on which a deck rests, across the road at sample j, facing the opening. */
  function abutment(i: number, j: number): void {
    const d = lines[j];
    let foot = (below[i] ?? below[j] ?? below[(j + 1) % n] ?? d.y - 8) - 2.5 - d.y;
    for (const o of [-BRIDGE_HALF, 0, BRIDGE_HALF]) {
      const [x, y, z] = point(d, o, 0);
      if (huidigLandschap?.meshY) foot = Math.min(foot, huidigLandschap.meshY(x, z) - y - 0.6);
    }
    const looks = bridge[j] ? 1 : -1;
    // The wall is laid as one along a road that runs across: a metre behind its face.
    const right = V3.norm([-d.right[2] * looks, 0, d.right[0] * looks]);
    const across = (k: number): CrossLine => {
      const [x, y, z] = point(d, looks * BRIDGE_HALF * (1 - (2 * k) / WALL_PIECES), 0);
      return { x: x - right[0], y, z: z - right[2], right, steepness: 0 };
    };
    const [top, bottom] = wallColours(huidigLandschap?.bioom);
    const face: StripEnd = [1, TOP, 1, foot, top, bottom];
    for (let k = 0; k < WALL_PIECES; k++) {
      const [a, b] = [across(k), across(k + 1)];
      if (!castWall(m, a, b, face, face, k)) roadStrip(m, a, b, face, face);
    }
  }
}
