/** Small shapes, of which props and plants are put together. */

import { hex2rgb3, mulc, V3, type Vec3 } from '../../core/math';
import { type MeshData, push3, push4, vlakNrm } from '../../core/mesh';
import { hash2 } from '../../core/noise';

/**
 * A colour as it looks on a screen, for paint and cloth. Vertex colours are light: a plain hex value
 * comes out paler.
 */
export function verf(hex: string): Vec3 {
  const [r, g, b] = hex2rgb3(hex);
  return [r ** 2.2, g ** 2.2, b ** 2.2];
}

/** A triangle with a normal and a colour per corner. */
export function driehoek(
  m: MeshData,
  punten: readonly [Vec3, Vec3, Vec3],
  normalen: readonly [Vec3, Vec3, Vec3],
  kleuren: readonly [Vec3, Vec3, Vec3],
): void {
  const s = m.p.length / 3;
  for (let k = 0; k < 3; k++) {
    m.p.push(...punten[k]);
    m.n.push(...normalen[k]);
    m.c.push(...kleuren[k]);
  }
  m.i.push(s, s + 1, s + 2);
}

/** Flat quad that faces away from the point `binnen`. */
export function paneel(
  m: MeshData,
  a: Vec3,
  b: Vec3,
  c: Vec3,
  d: Vec3,
  kleur: Vec3,
  binnen: Vec3,
): void {
  const nrm = vlakNrm(a, b, c);
  if (V3.dot(nrm, V3.sub(a, binnen)) >= 0) push4(m, a, b, c, d, nrm, kleur);
  else push4(m, d, c, b, a, mulc(nrm, -1), kleur);
}

/** Flat triangle that faces away from the point `binnen`. */
export function punt(m: MeshData, a: Vec3, b: Vec3, c: Vec3, kleur: Vec3, binnen: Vec3): void {
  const nrm = vlakNrm(a, b, c);
  if (V3.dot(nrm, V3.sub(a, binnen)) >= 0) push3(m, a, b, c, nrm, kleur);
  else push3(m, c, b, a, mulc(nrm, -1), kleur);
}

/** A round bar between two points, thinner or thicker at its end, without caps, smoothly shaded. */
export function staaf(
  m: MeshData,
  van: Vec3,
  naar: Vec3,
  r0: number,
  r1: number,
  seg: number,
  kleur: Vec3,
  kleur1: Vec3 = kleur,
): void {
  const as = V3.norm(V3.sub(naar, van));
  const u = V3.norm(V3.cross(Math.abs(as[1]) > 0.9 ? [1, 0, 0] : [0, 1, 0], as));
  const v = V3.cross(as, u);
  const s = m.p.length / 3;
  for (let k = 0; k <= seg; k++) {
    const a = (k / seg) * 2 * Math.PI;
    const c = Math.cos(a);
    const d = Math.sin(a);
    const n: Vec3 = [u[0] * c + v[0] * d, u[1] * c + v[1] * d, u[2] * c + v[2] * d];
    m.p.push(van[0] + n[0] * r0, van[1] + n[1] * r0, van[2] + n[2] * r0);
    m.p.push(naar[0] + n[0] * r1, naar[1] + n[1] * r1, naar[2] + n[2] * r1);
    m.n.push(...n, ...n);
    m.c.push(...kleur, ...kleur1);
    if (k < seg) {
      const q = s + 2 * k;
      m.i.push(q, q + 3, q + 1, q, q + 2, q + 3);
    }
  }
}

export interface Klont {
  x: number;
  y: number;
  z: number;
  rx: number;
  ry: number;
  rz: number;
  seg: number;
  ring: number;
  /** how much the surface wobbles, as a share of the radius */
  ruw: number;
  seed: number;
  /** colour of a surface point; `op` is -1 at the bottom and 1 at the top */
  kleur: (op: number, p: Vec3) => Vec3;
  /** leaves out what can't be seen: faces of which every corner lies inside */
  binnen?: (p: Vec3) => boolean;
}

/** A lump with an uneven surface, smoothly shaded: crowns, bushes, boulders. */
export function klont(m: MeshData, k: Klont): void {
  const { seg, ring } = k;
  const start = m.p.length / 3;
  const weg: boolean[] = [];
  for (let i = 0; i <= ring; i++) {
    const th = (i / ring) * Math.PI;
    for (let j = 0; j <= seg; j++) {
      // Every other ring is turned half a step, which hides the grid.
      const ph = ((j + (i % 2) * 0.5) / seg) * 2 * Math.PI;
      const n: Vec3 = [Math.sin(th) * Math.cos(ph), Math.cos(th), Math.sin(th) * Math.sin(ph)];
      const pool = i === 0 || i === ring;
      const f = 1 + k.ruw * (2 * hash2(pool ? 0 : j % seg, i, k.seed) - 1);
      const p: Vec3 = [k.x + n[0] * k.rx * f, k.y + n[1] * k.ry * f, k.z + n[2] * k.rz * f];
      weg.push(k.binnen?.(p) ?? false);
      m.p.push(...p);
      m.n.push(...V3.norm([n[0] / k.rx, n[1] / k.ry, n[2] / k.rz]));
      m.c.push(...k.kleur(n[1], p));
    }
  }
  const rij = seg + 1;
  const vlak = (a: number, b: number, c: number) => {
    if (!(weg[a] && weg[b] && weg[c])) m.i.push(start + a, start + b, start + c);
  };
  for (let i = 0; i < ring; i++) {
    for (let j = 0; j < seg; j++) {
      const a = i * rij + j;
      const b = a + 1;
      const c = a + rij;
      const d = c + 1;
      const even = i % 2 === 0;
      // At the poles one of the two triangles of a cell has no width.
      if (i > 0) vlak(a, b, even ? c : d);
      if (i < ring - 1) vlak(even ? b : a, d, c);
    }
  }
}

/** A vertex colour above this is a lamp or a lit window. */
const LICHT = 1.25;

/** Takes the lamps and lit windows out of a shape: [the rest, what shines or null]. */
export function scheidLicht(m: MeshData): [MeshData, MeshData | null] {
  const schijnt = (v: number) => Math.max(m.c[v * 3], m.c[v * 3 + 1], m.c[v * 3 + 2]) > LICHT;
  if (!m.c.some((v) => v > LICHT)) return [m, null];
  const rest: MeshData = { ...m, i: [] };
  const licht: MeshData = { p: [], n: [], c: [], i: [] };
  for (let t = 0; t < m.i.length; t += 3) {
    const hoeken = [m.i[t], m.i[t + 1], m.i[t + 2]];
    if (!hoeken.every(schijnt)) {
      rest.i.push(...hoeken);
      continue;
    }
    for (const v of hoeken) {
      licht.i.push(licht.p.length / 3);
      licht.p.push(m.p[v * 3], m.p[v * 3 + 1], m.p[v * 3 + 2]);
      licht.n.push(m.n[v * 3], m.n[v * 3 + 1], m.n[v * 3 + 2]);
      licht.c.push(m.c[v * 3], m.c[v * 3 + 1], m.c[v * 3 + 2]);
    }
  }
  return [rest, licht.i.length > 0 ? licht : null];
}
