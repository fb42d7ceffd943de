import type { MeshData } from '../core/mesh';
import { KERB_W, ROAD_HALF } from './circuits';
import type { TrackPath } from './types';

/** Side of the ground cells (m). */
const CEL = 12;
/** Half the width that must stay free, and the heights over the road between which it must (m). */
const VRIJ = ROAD_HALF + KERB_W + 0.4;
const LAAG = 0.3;
const HOOG = 4.8;
/** The road itself: as wide and as thick as this around its own samples (m). */
const DEK = ROAD_HALF + KERB_W + 0.25;
const DEK_DIK = 0.6;
/** Samples this close along the track are the same stretch. */
const EIGEN = 12;

/**
 * Takes away the triangles of slopes, walls and verges that stick into the driving space of another
 * stretch of road. The corners stay, only the list of triangles changes.
 */
export function ruimRijbaan(m: MeshData, { samples: s }: Pick<TrackPath, 'samples'>): MeshData {
  const n = s.length;
  const cellen = new Map<number, number[]>();
  const sleutel = (x: number, z: number) =>
    (Math.floor(x / CEL) + 32768) * 65536 + Math.floor(z / CEL) + 32768;
  s.forEach((p, i) => {
    const k = sleutel(p.x, p.z);
    const cel = cellen.get(k);
    if (cel) cel.push(i);
    else cellen.set(k, [i]);
  });
  const ver = (i: number, j: number) => {
    const d = Math.abs(i - j);
    return Math.min(d, n - d) >= EIGEN;
  };

  /** Samples in the (2r + 1)² cells around a cell, kept per cell. */
  const rond = (r: number) => {
    const bekend = new Map<number, number[]>();
    return (k: number): number[] => {
      let lijst = bekend.get(k);
      if (!lijst) {
        lijst = [];
        for (let a = -r; a <= r; a++) {
          for (let b = -r; b <= r; b++) lijst.push(...(cellen.get(k + a * 65536 + b) ?? []));
        }
        bekend.set(k, lijst);
      }
      return lijst;
    };
  };
  const nabij = rond(2);
  const dichtbij = rond(1);
  /** Per cell: whether two stretches of road come near it at all. */
  const druk = new Map<number, boolean>();
  const isDruk = (k: number): boolean => {
    let d = druk.get(k);
    if (d === undefined) {
      const lijst = rondom3(k);
      d = lijst.some((i) => ver(i, lijst[0]));
      druk.set(k, d);
    }
    return d;
  };
  const rondom3 = rond(3);

  const eigenaar = (x: number, y: number, z: number): number => {
    let beste = Infinity;
    let wie = -1;
    for (const i of nabij(sleutel(x, z))) {
      const p = s[i];
      const d = (p.x - x) ** 2 + (p.z - z) ** 2 + 4 * (p.y - y) ** 2;
      if (d < beste) {
        beste = d;
        wie = i;
      }
    }
    return wie;
  };
  const inAndereBaan = (x: number, y: number, z: number, van: number): boolean =>
    dichtbij(sleutel(x, z)).some((i) => {
      const { x: px, y: py, z: pz, right } = s[i];
      if (y - py < LAAG || y - py > HOOG || (van >= 0 && !ver(i, van))) return false;
      const dx = x - px;
      const dz = z - pz;
      return (
        Math.abs(dx * right[0] + dz * right[2]) < VRIJ &&
        Math.abs(dz * right[0] - dx * right[2]) < 2.6
      );
    });

  const blijft = (a: number, b: number, c: number): boolean => {
    const { p } = m;
    const x = (p[a] + p[b] + p[c]) / 3;
    const y = (p[a + 1] + p[b + 1] + p[c + 1]) / 3;
    const z = (p[a + 2] + p[b + 2] + p[c + 2]) / 3;
    if (!isDruk(sleutel(x, z))) return true;
    const van = eigenaar(x, y, z);
    if (van >= 0) {
      const e = s[van];
      const naast = (x - e.x) * e.right[0] + (z - e.z) * e.right[2];
      if (Math.abs(naast) < DEK && Math.abs(y - e.y) < DEK_DIK) return true;
    }
    if (inAndereBaan(x, y, z, van)) return false;
    const langs = (q: number, r: number, t: number) =>
      inAndereBaan(
        p[q] + (p[r] - p[q]) * t,
        p[q + 1] + (p[r + 1] - p[q + 1]) * t,
        p[q + 2] + (p[r + 2] - p[q + 2]) * t,
        van,
      );
    const lang = (q: number, r: number) => Math.hypot(p[r] - p[q], p[r + 2] - p[q + 2]);
    if (langs(a, b, 0) || langs(b, c, 0) || langs(c, a, 0)) return false;
    if (langs(a, b, 0.5) || langs(b, c, 0.5) || langs(c, a, 0.5)) return false;
    if (Math.max(lang(a, b), lang(b, c)) <= 8) return true;
    return ![0.25, 0.75].some((t) => langs(a, b, t) || langs(b, c, t));
  };

  const over: number[] = [];
  for (let t = 0; t < m.i.length; t += 3) {
    const [a, b, c] = [m.i[t], m.i[t + 1], m.i[t + 2]];
    if (blijft(a * 3, b * 3, c * 3)) over.push(a, b, c);
  }
  m.i = over;
  return m;
}
