/** Palms. */

import { hex2rgb3, mulc, V3, type Vec3 } from '../../core/math';
import { bol, leegMesh, type MeshData, type MeshInstance } from '../../core/mesh';
import { kwaliteit } from '../../core/quality';
import type { Placer } from '../base/scatter';
import { staaf } from '../base/shapes';
import { blad } from './trees';

/** The top of the trunk, which leans (m). */
const KRUIN: Vec3 = [0.98, 6.7, 0];

/** One frond: an arching stem with `stukken` pairs of leaves hanging to both sides. */
function veer(
  m: MeshData,
  hoek: number,
  lang: number,
  op: number,
  kleur: Vec3,
  stukken: number,
): void {
  const dx = Math.cos(hoek);
  const dz = Math.sin(hoek);
  const lijn = (f: number): Vec3 => [
    KRUIN[0] + dx * lang * f * (1 - 0.12 * f),
    KRUIN[1] + lang * (op * f - (0.52 + op * 0.75) * f * f),
    KRUIN[2] + dz * lang * f * (1 - 0.12 * f),
  ];
  for (let k = 0; k < stukken; k++) {
    const f0 = (k + 0.25) / stukken;
    const f1 = (k + 1.35) / stukken;
    const a = lijn(f0);
    const b = lijn(f1);
    const breed = 0.62 * Math.sin(Math.PI * (0.22 + 0.7 * f0)) + 0.1;
    const c = mulc(kleur, 0.82 + 0.3 * f0);
    for (const kant of [1, -1]) {
      const punt = lijn(Math.min(1.05, f1 + 0.06));
      const tip: Vec3 = [
        punt[0] - dz * breed * kant,
        punt[1] - 0.18 - 0.3 * f0,
        punt[2] + dx * breed * kant,
      ];
      const licht = V3.norm([dx * 0.35 - dz * 0.4 * kant, 0.85, dz * 0.35 + dx * 0.4 * kant]);
      blad(m, [a, b, tip], licht, [mulc(c, 0.72), c, mulc(c, 1.15)]);
    }
  }
}

/** A palm of 9 m; from afar, and on slow devices, with fewer and larger leaves. */
export function palm(ver = kwaliteit() === 'laag'): MeshData {
  const stukken = ver ? 3 : 7;
  const hout = leegMesh();
  const stam = hex2rgb3('#8a6a44');
  let x = 0;
  for (let s = 0; s < 7; s++) {
    const volgend = x + 0.08 + 0.02 * s;
    const c = mulc(stam, s % 2 ? 0.86 : 1.05);
    const y = s === 0 ? -0.5 : s * 0.97;
    staaf(
      hout,
      [x, y, 0],
      [volgend, (s + 1) * 0.97, 0],
      0.25 - 0.015 * s,
      0.2 - 0.014 * s,
      7,
      mulc(c, 0.7),
      c,
    );
    x = volgend;
  }
  for (let k = 0; k < 4; k++) {
    const a = k * 1.7;
    bol(
      hout,
      KRUIN[0] + Math.cos(a) * 0.2,
      KRUIN[1] - 0.22,
      Math.sin(a) * 0.2,
      0.15,
      0.18,
      0.15,
      hex2rgb3('#6b4a2a'),
      6,
      4,
    );
  }
  hout.glad = 60;
  const m = hout;
  const groen = hex2rgb3('#3f8a3a');
  for (let b = 0; b < 9; b++)
    veer(m, b * 0.698, 3.7, 0.42, mulc(groen, 0.85 + 0.1 * (b % 3)), stukken);
  for (let b = 0; b < 5; b++) veer(m, b * 1.257 + 0.35, 2.9, 0.85, mulc(groen, 1.12), stukken);
  return m;
}

/** Places palms with the world builder's placer. */
export function zetPalm(zet: Placer, lijst: readonly MeshInstance[]): void {
  zet(palm(), lijst, undefined, palm(true));
}
