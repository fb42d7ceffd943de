import type { Vec3 } from '../core/math';
import { doos, leegMesh, type MeshData } from '../core/mesh';
import { dwarslijnen, isRond, RAIL, RAND, type Snede, strook } from './roadtables';
import type { TrackPath } from './types';

const STAAL: Vec3 = [0.74, 0.76, 0.8];
const STAAL_DONKER: Vec3 = [0.5, 0.52, 0.56];
const PAAL: Vec3 = [0.32, 0.33, 0.36];

/** Corrugated rail: height (m) and how far each crease lies behind the front. */
const PROFIEL: readonly (readonly [number, number])[] = [
  [0.42, 0.06],
  [0.5, 0],
  [0.6, 0.07],
  [0.7, 0],
  [0.78, 0.06],
];

/**
 * Whether a place beside sample i keeps its distance from every stretch of road of about the same
 * height; `eigen` leaves out that many samples to either side of i.
 */
export function vrijVanBaan(
  { samples: s }: Pick<TrackPath, 'samples'>,
  i: number,
  offset: number,
  afstand: number,
  eigen = 0,
): boolean {
  const p = s[i];
  const x = p.x + p.right[0] * offset;
  const z = p.z + p.right[2] * offset;
  for (let j = 0; j < s.length; j += 2) {
    const ver = Math.abs(i - j);
    if (ver < eigen || s.length - ver < eigen) continue;
    const q = s[j];
    const dx = q.x - x;
    const dz = q.z - z;
    if (dx * dx + dz * dz < afstand * afstand && Math.abs(q.y - p.y) <= 4.5) return false;
  }
  return true;
}

/**
 * The guardrail along both sides, left out where it would touch another stretch of road, and the
 * posts that carry it.
 */
export function bouwVangrail(path: TrackPath): { rail: MeshData; palen: MeshData } {
  const s = path.samples;
  const n = s.length;
  const segmenten = isRond(path) ? n : n - 1;
  const lijnen = dwarslijnen(s, segmenten === n);
  const m = leegMesh();
  const palen = leegMesh();
  for (const kant of [-1, 1]) {
    const vrij = s.map((_, i) => vrijVanBaan(path, i, kant * RAIL, RAND + 1.2));
    for (let i = 0; i < segmenten; i++) {
      const j = (i + 1) % n;
      if (!vrij[i] || !vrij[j]) continue;
      for (let k = 1; k < PROFIEL.length; k++) {
        const [h0, d0] = PROFIEL[k - 1];
        const [h1, d1] = PROFIEL[k];
        const d: Snede = [kant * (RAIL + d0), h0, kant * (RAIL + d1), h1, STAAL, STAAL];
        strook(m, lijnen[i], lijnen[j], d, d, kant);
      }
      const rug: Snede = [
        kant * (RAIL + 0.06),
        0.78,
        kant * (RAIL + 0.14),
        0.78,
        STAAL_DONKER,
        STAAL_DONKER,
      ];
      strook(m, lijnen[i], lijnen[j], rug, rug);
      const x = s[i].x + s[i].right[0] * kant * (RAIL + 0.14);
      const z = s[i].z + s[i].right[2] * kant * (RAIL + 0.14);
      doos(palen, x - 0.07, s[i].y - 0.3, z - 0.07, x + 0.07, s[i].y + 0.8, z + 0.07, PAAL);
    }
  }
  return { rail: m, palen };
}
