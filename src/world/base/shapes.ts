/** Small shapes, of which props and plants are put together. */

import { hex2rgb3, mulc, V3, type Vec3 } from '../../core/base/math';
import { hash2 } from '../../core/base/noise';
import { doos, type MeshData, push3, push4, vlakNrm } from '../../core/shapes/mesh';

/**
 * A colour as it looks on a screen, for paint and cloth. Vertex colours are light: a plain hex value
 * comes out paler.
 */
export function screenColour(hex: string): Vec3 {
  const [r, g, b] = hex2rgb3(hex);
  return [r ** 2.2, g ** 2.2, b ** 2.2];
}

type Box = readonly [x: number, y: number, z: number, wide: number, high: number, deep: number];

/** A box around its middle. */
export function block(m: MeshData, [x, y, z, w, h, d]: Box, colour: Vec3): void {
  const [u, v, q] = [w / 2, h / 2, d / 2];
  doos(m, x - u, y - v, z - q, x + u, y + v, z + q, colour);
}

/** A triangle with a normal and a colour per corner. */
export function triangle(
  m: MeshData,
  points: readonly [Vec3, Vec3, Vec3],
  normals: readonly [Vec3, Vec3, Vec3],
  colours: readonly [Vec3, Vec3, Vec3],
): void {
  const s = m.p.length / 3;
  for (let k = 0; k < 3; k++) {
    m.p.push(...points[k]);
    m.n.push(...normals[k]);
    m.c.push(...colours[k]);
  }
  m.i.push(s, s + 1, s + 2);
}

/** Flat quad that faces away from the point `inner`. */
export function quadAwayFrom(
  m: MeshData,
  a: Vec3,
  b: Vec3,
  c: Vec3,
  d: Vec3,
  colour: Vec3,
  inner: Vec3,
): void {
  const nrm = vlakNrm(a, b, c);
  if (V3.dot(nrm, V3.sub(a, inner)) >= 0) push4(m, a, b, c, d, nrm, colour);
  else push4(m, d, c, b, a, mulc(nrm, -1), colour);
}

/** Flat triangle that faces away from the point `inner`. */
export function triangleAwayFrom(
  m: MeshData,
  a: Vec3,
  b: Vec3,
  c: Vec3,
  colour: Vec3,
  inner: Vec3,
): void {
  const nrm = vlakNrm(a, b, c);
  if (V3.dot(nrm, V3.sub(a, inner)) >= 0) push3(m, a, b, c, nrm, colour);
  else push3(m, c, b, a, mulc(nrm, -1), colour);
}

/** Half a cloth's thickness (m), and how much its normals lean to their own side. */
const CLOTH = { half: 0.015, lean: 0.35 };

/**
 * A piece of a flag along x, from its four corners: light from above falls on both of its sides alike, as
 * through cloth, so that it keeps its colour against the sun.
 */
export function flagCloth(
  m: MeshData,
  corners: readonly [Vec3, Vec3, Vec3, Vec3],
  colour: Vec3,
): void {
  for (const side of [1, -1]) {
    const [a, b, c, d] = corners.map(([x, y, z]): Vec3 => [x, y, z + side * CLOTH.half]);
    push4(m, a, b, c, d, [0, 1, side * CLOTH.lean], colour);
  }
}

/** A round bar between two points, thinner or thicker at its end, without caps, smoothly shaded. */
export function staaf(
  m: MeshData,
  from: Vec3,
  to: Vec3,
  r0: number,
  r1: number,
  seg: number,
  colour: Vec3,
  colour1: Vec3 = colour,
): void {
  const axis = V3.norm(V3.sub(to, from));
  const u = V3.norm(V3.cross(Math.abs(axis[1]) > 0.9 ? [1, 0, 0] : [0, 1, 0], axis));
  const v = V3.cross(axis, u);
  const s = m.p.length / 3;
  for (let k = 0; k <= seg; k++) {
    const a = (k / seg) * 2 * Math.PI;
    const c = Math.cos(a);
    const d = Math.sin(a);
    const n: Vec3 = [u[0] * c + v[0] * d, u[1] * c + v[1] * d, u[2] * c + v[2] * d];
    m.p.push(from[0] + n[0] * r0, from[1] + n[1] * r0, from[2] + n[2] * r0);
    m.p.push(to[0] + n[0] * r1, to[1] + n[1] * r1, to[2] + n[2] * r1);
    m.n.push(...n, ...n);
    m.c.push(...colour, ...colour1);
    if (k < seg) {
      const q = s + 2 * k;
      m.i.push(q, q + 3, q + 1, q, q + 2, q + 3);
    }
  }
}

export interface Lump {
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
export function lump(m: MeshData, k: Lump): void {
  const { seg, ring } = k;
  const start = m.p.length / 3;
  const taken: boolean[] = [];
  for (let i = 0; i <= ring; i++) {
    const th = (i / ring) * Math.PI;
    for (let j = 0; j <= seg; j++) {
      // Every other ring is turned half a step, which hides the grid.
      const ph = ((j + (i % 2) * 0.5) / seg) * 2 * Math.PI;
      const n: Vec3 = [Math.sin(th) * Math.cos(ph), Math.cos(th), Math.sin(th) * Math.sin(ph)];
      const pool = i === 0 || i === ring;
      const f = 1 + k.ruw * (2 * hash2(pool ? 0 : j % seg, i, k.seed) - 1);
      const p: Vec3 = [k.x + n[0] * k.rx * f, k.y + n[1] * k.ry * f, k.z + n[2] * k.rz * f];
      taken.push(k.binnen?.(p) ?? false);
      m.p.push(...p);
      m.n.push(...V3.norm([n[0] / k.rx, n[1] / k.ry, n[2] / k.rz]));
      m.c.push(...k.kleur(n[1], p));
    }
  }
  const row = seg + 1;
  const face = (a: number, b: number, c: number) => {
    if (!(taken[a] && taken[b] && taken[c])) m.i.push(start + a, start + b, start + c);
  };
  for (let i = 0; i < ring; i++) {
    for (let j = 0; j < seg; j++) {
      const a = i * row + j;
      const b = a + 1;
      const c = a + row;
      const d = c + 1;
      const evenly = i % 2 === 0;
      // At the poles one of the two triangles of a cell has no width.
      if (i > 0) face(a, b, evenly ? c : d);
      if (i < ring - 1) face(evenly ? b : a, d, c);
    }
  }
}

/** A vertex colour above this is a lamp or a lit window. */
const LIGHT = 1.25;

/** Takes the lamps and lit windows out of a shape: [the rest, what shines or null]. */
export function splitLights(m: MeshData): [MeshData, MeshData | null] {
  const shines = (v: number) => Math.max(m.c[v * 3], m.c[v * 3 + 1], m.c[v * 3 + 2]) > LIGHT;
  if (!m.c.some((v) => v > LIGHT)) return [m, null];
  const rest: MeshData = { ...m, i: [] };
  const light: MeshData = { p: [], n: [], c: [], i: [] };
  for (let t = 0; t < m.i.length; t += 3) {
    const corners = [m.i[t], m.i[t + 1], m.i[t + 2]];
    if (!corners.every(shines)) {
      rest.i.push(...corners);
      continue;
    }
    for (const v of corners) {
      light.i.push(light.p.length / 3);
      light.p.push(m.p[v * 3], m.p[v * 3 + 1], m.p[v * 3 + 2]);
      light.n.push(m.n[v * 3], m.n[v * 3 + 1], m.n[v * 3 + 2]);
      light.c.push(m.c[v * 3], m.c[v * 3 + 1], m.c[v * 3 + 2]);
    }
  }
  return [rest, light.i.length > 0 ? light : null];
}
