import { mulc, V3, type Vec3 } from '../core/math';
import { doos, type MeshData, push4 } from '../core/mesh';
import { huidigLandschap } from './landscape';
import { type Dwars, strook } from './roadtables';
import type { TrackPath } from './types';

const BETON: Vec3 = [0.6, 0.6, 0.62];
/** Thickness of a bridge deck, and the height of its upper edge (m from the road). */
const DIK = 1.4;
const BOVEN = -0.06;
/** Samples between two pairs of pillars. */
const PIJLERS = 6;
/** Pillars stand behind the guardrail of the road below (m from its centre line). */
const PIJLER_VRIJ = 12.8;

/** Decks, abutments and pillars wherever the track passes over itself. */
export function bouwBruggen(
  m: MeshData,
  { samples: s }: TrackPath,
  lijnen: readonly Dwars[],
  onder: readonly (number | null)[],
  brug: readonly boolean[],
  half: number,
): void {
  const n = s.length;
  const punt = ({ x, y, z, right }: Dwars, o: number, h: number): Vec3 => [
    x + right[0] * o,
    y + h,
    z + right[2] * o,
  ];
  for (let i = 0; i < n; i++) {
    const j = (i + 1) % n;
    const a = lijnen[i];
    const b = lijnen[j];
    if (brug[i] !== brug[j]) landhoofd(i, j);
    if (!brug[i]) continue;
    push4(
      m,
      punt(a, -half, -DIK),
      punt(a, half, -DIK),
      punt(b, half, -DIK),
      punt(b, -half, -DIK),
      [0, -1, 0],
      mulc(BETON, 0.82),
    );
    for (const kant of [-half, half]) {
      strook(
        m,
        a,
        b,
        [kant, BOVEN, kant, -DIK, BETON, BETON],
        [kant, BOVEN, kant, -DIK, BETON, BETON],
      );
    }
    const laag = onder[i];
    if (laag === null || i % PIJLERS) continue;
    for (const kant of [-1, 1]) {
      const [x, y, z] = punt(a, kant * (half - 1), -DIK);
      const inDeWeg = s.some((q) => q.y < a.y - 3 && Math.hypot(q.x - x, q.z - z) < PIJLER_VRIJ);
      if (!inDeWeg)
        doos(m, x - 0.6, laag - 2.5, z - 0.6, x + 0.6, y, z + 0.6, BETON, mulc(BETON, 0.85));
    }
  }

  /** The wall on which a deck rests, across the road at sample j, facing the opening. */
  function landhoofd(i: number, j: number): void {
    const d = lijnen[j];
    let voet = (onder[i] ?? onder[j] ?? onder[(j + 1) % n] ?? d.y - 8) - 2.5 - d.y;
    for (const o of [-half, 0, half]) {
      const [x, y, z] = punt(d, o, 0);
      if (huidigLandschap?.meshY) voet = Math.min(voet, huidigLandschap.meshY(x, z) - y - 0.6);
    }
    const kijkt = brug[j] ? 1 : -1;
    const nrm = V3.norm([-d.right[2] * kijkt, 0, d.right[0] * kijkt]);
    const links = half * kijkt;
    push4(
      m,
      punt(d, links, voet),
      punt(d, -links, voet),
      punt(d, -links, BOVEN),
      punt(d, links, BOVEN),
      nrm,
      mulc(BETON, 0.92),
    );
  }
}
