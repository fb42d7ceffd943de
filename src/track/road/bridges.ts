/** Bridges where the track passes over itself. */
import { mulc, V3, type Vec3 } from '../../core/base/math';
import { doos, type MeshData, push4 } from '../../core/shapes/mesh';
import { huidigLandschap } from '../land/landscape';
import { type CrossLine, roadStrip } from '../model/roadtables';
import type { TrackPath } from '../model/types';

const CONCRETE: Vec3 = [0.6, 0.6, 0.62];
/** Any darker, and the shader of the ground takes it for asphalt, which mirrors the sky. */
const UNDERSIDE = mulc(CONCRETE, 1.2);
/** Thickness of a bridge deck, and the height of its upper edge (m from the road). */
const DIK = 1.4;
const TOP = -0.06;
/** Girders under the deck: their places as shares of its half width, half their width, and depth (m). */
const GIRDER = { at: [-0.72, -0.24, 0.24, 0.72], half: 0.45, deep: 0.8 };
/** Samples between two pairs of pillars. */
const PILLAR_EVERY = 6;
/** Pillars stand behind the guardrail of the road below (m from its centre line). */
const PILLAR_CLEARANCE = 12.8;

/** Decks, abutments and pillars wherever the track passes over itself. */
export function buildBridges(
  m: MeshData,
  { samples: s }: TrackPath,
  lines: readonly CrossLine[],
  below: readonly (number | null)[],
  bridge: readonly boolean[],
  half: number,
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
    push4(
      m,
      point(a, -half, -DIK),
      point(a, half, -DIK),
      point(b, half, -DIK),
      point(b, -half, -DIK),
      [0, -1, 0],
      UNDERSIDE,
    );
    for (const at of GIRDER.at) girder(a, b, at * half);
    for (const side of [-half, half]) {
      roadStrip(
        m,
        a,
        b,
        [side, TOP, side, -DIK, CONCRETE, CONCRETE],
        [side, TOP, side, -DIK, CONCRETE, CONCRETE],
      );
    }
    const low = below[i];
    if (low === null || i % PILLAR_EVERY) continue;
    for (const side of [-1, 1]) {
      const [x, y, z] = point(a, side * (half - 1), -DIK);
      const inTheWay = s.some(
        (q) => q.y < a.y - 3 && Math.hypot(q.x - x, q.z - z) < PILLAR_CLEARANCE,
      );
      if (!inTheWay)
        doos(m, x - 0.6, low - 2.5, z - 0.6, x + 0.6, y, z + 0.6, CONCRETE, mulc(CONCRETE, 0.85));
    }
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
    for (const o of [-half, 0, half]) {
      const [x, y, z] = point(d, o, 0);
      if (huidigLandschap?.meshY) foot = Math.min(foot, huidigLandschap.meshY(x, z) - y - 0.6);
    }
    const looks = bridge[j] ? 1 : -1;
    const nrm = V3.norm([-d.right[2] * looks, 0, d.right[0] * looks]);
    const left = half * looks;
    push4(
      m,
      point(d, left, foot),
      point(d, -left, foot),
      point(d, -left, TOP),
      point(d, left, TOP),
      nrm,
      mulc(CONCRETE, 0.92),
    );
  }
}
