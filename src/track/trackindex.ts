import { smooth01 } from '../core/math';
import { STEP } from './circuits';
import type { TrackHit, TrackIndex, TrackPath } from './types';

/** Side of the ground cells into which the samples are sorted (m). */
const CEL = 24;
const BEREIK = 72;
/** Samples this near count when a lower road is looked for (m). */
const NABIJ = 33;
/** From here to there the height of the nearest road gives way to that of all roads around (m). */
const EIGEN = 10;
const SAMEN = 22;

const cel = (m: number): number => Math.floor(m / CEL);

/**
 * Answers for any ground point how far the road is, which sample is nearest and which road height
 * the ground follows. Farther out the heights of all stretches around flow into each other: the land
 * between two roads slopes from one to the other. Beside a bridge the height is that of the lower
 * road, so that the ground never covers it. Whole cells are searched: `d` can exceed the asked range.
 */
export function baanIndex(path: Pick<TrackPath, 'samples'>): TrackIndex {
  const s = path.samples;
  const n = s.length;
  let x0 = Infinity;
  let z0 = Infinity;
  let x1 = -Infinity;
  let z1 = -Infinity;
  for (const p of s) {
    x0 = Math.min(x0, cel(p.x));
    x1 = Math.max(x1, cel(p.x));
    z0 = Math.min(z0, cel(p.z));
    z1 = Math.max(z1, cel(p.z));
  }
  const breed = x1 - x0 + 1;
  const diep = z1 - z0 + 1;
  const cellen: (number[] | undefined)[] = new Array(breed * diep);
  s.forEach((p, i) => {
    (cellen[(cel(p.x) - x0) * diep + cel(p.z) - z0] ??= []).push(i);
  });

  /** Per radius in cells: the cells around the track from which a sample can be met. */
  const bereikbaar: Uint8Array[] = [];
  const rondom = (r: number): Uint8Array => {
    const d = diep + 2 * r;
    const veld = new Uint8Array((breed + 2 * r) * d);
    for (let cx = 0; cx < breed; cx++) {
      for (let cz = 0; cz < diep; cz++) {
        if (!cellen[cx * diep + cz]) continue;
        for (let a = 0; a <= 2 * r; a++)
          veld.fill(1, (cx + a) * d + cz, (cx + a) * d + cz + 2 * r + 1);
      }
    }
    return veld;
  };

  const nabij: number[] = [];

  /** Height of the road at the foot of the perpendicular, at most one step from sample i. */
  const wegHoogte = (x: number, z: number, i: number): number => {
    const p = s[i];
    const deel = (q: { x: number; z: number }) =>
      Math.min(1, ((x - p.x) * (q.x - p.x) + (z - p.z) * (q.z - p.z)) / (STEP * STEP));
    const voor = s[(i + 1) % n];
    const f = deel(voor);
    if (f >= 0) return p.y + (voor.y - p.y) * f;
    const achter = s[(i + n - 1) % n];
    return p.y + (achter.y - p.y) * Math.max(0, deel(achter));
  };

  /** The lowest other road near the point, or `weg` when none of them counts. */
  const volgHoogte = (x: number, z: number, i: number, weg: number): number => {
    let onder = Infinity;
    for (const j of nabij) {
      const apart = Math.min(Math.abs(j - i), n - Math.abs(j - i));
      const telt = apart > 15 || (apart > 6 && s[j].y < s[i].y - 2.5);
      if (telt && s[j].y < onder) onder = s[j].y;
    }
    if (onder < weg - 3.5) return onder;
    if (onder < weg - 0.5) {
      for (const j of nabij) {
        if (s[j].y === onder && Math.hypot(s[j].x - x, s[j].z - z) < 13) return onder;
      }
    }
    return weg;
  };

  return (x, z, bereik): TrackHit => {
    const r = Math.ceil((bereik || BEREIK) / CEL);
    const cx = cel(x) - x0;
    const cz = cel(z) - z0;
    const veraf = cx < -r || cz < -r || cx >= breed + r || cz >= diep + r;
    if (veraf || !(bereikbaar[r] ??= rondom(r))[(cx + r) * (diep + 2 * r) + cz + r]) {
      return { d: Infinity, y: 0, i: -1 };
    }
    let beste = Infinity;
    let i = -1;
    let som = 0;
    let gewicht = 0;
    nabij.length = 0;
    const aTot = Math.min(breed - 1, cx + r);
    const bTot = Math.min(diep - 1, cz + r);
    for (let a = Math.max(0, cx - r); a <= aTot; a++) {
      for (let b = Math.max(0, cz - r); b <= bTot; b++) {
        const lijst = cellen[a * diep + b];
        if (!lijst) continue;
        for (const j of lijst) {
          const dx = s[j].x - x;
          const dz = s[j].z - z;
          const d2 = dx * dx + dz * dz;
          if (d2 < beste) {
            beste = d2;
            i = j;
          }
          if (d2 < NABIJ * NABIJ) nabij.push(j);
          const w = 1 / (d2 * d2 * d2 + 1);
          som += w * s[j].y;
          gewicht += w;
        }
      }
    }
    const d = Math.sqrt(beste);
    const eigen = wegHoogte(x, z, i);
    const weg = eigen + (som / gewicht - eigen) * smooth01(EIGEN, SAMEN, d);
    return { d, y: volgHoogte(x, z, i, weg), i };
  };
}
