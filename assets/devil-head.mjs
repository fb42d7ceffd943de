// Shapes the devil's head out of formulas and writes it as public/models/devil.json:
//   node assets/devil-head.mjs
// A point of space knows how far it is from the skin (negative inside). The surface is where that is
// zero: a grid finds it, then each vertex slides onto it. The head looks along +z.
import { writeFileSync } from 'node:fs';
import { join } from 'node:path';

/** Side of a cell of the grid: smaller gives more vertices. */
const CELL = 0.057;
/**
 * The box must enclose the head with room to spare, because surface builds faces only around grid
 * edges that start off the box's sides. With these numbers the grid has 52 by 53 by 41 points.
 */
const FROM = [-1.45, -1.25, -0.95];
const TO = [1.45, 1.68, 1.3];

const clamp = (v, a = 0, b = 1) => Math.min(b, Math.max(a, v));
const mix = (a, b, t) => a + (b - a) * t;
/**
 * The limits may also run downwards: smooth(0.03, -0.03, v) rises to 1 as v falls to -0.03. They
 * must differ, or the division fails.
 */
const smooth = (a, b, v) => {
  const t = clamp((v - a) / (b - a));
  return t * t * (3 - 2 * t);
};

/** Union and difference with a round seam of width k. */
const join2 = (a, b, k) => {
  // Where a and b differ by k or more, h is 0 or 1 and the plain minimum remains. Where they are
  // equal the seam bulges most, by k / 4: for k = 0.2 that is 0.05.
  const h = clamp(0.5 + (0.5 * (b - a)) / k);
  return mix(b, a, h) - k * h * (1 - h);
};
const without = (a, b, k) => -join2(-a, b, k);

function ellipsoid([x, y, z], [cx, cy, cz], [rx, ry, rz]) {
  const [a, b, c] = [x - cx, y - cy, z - cz];
  // k0 is 1 on the skin. The result only approximates the distance, but for a sphere it is exact:
  // k0 = d / r and k1 = d / r², which gives d - r. At the centre that would be 0 / 0, so the
  // smallest radius stands in.
  const k0 = Math.hypot(a / rx, b / ry, c / rz);
  const k1 = Math.hypot(a / rx ** 2, b / ry ** 2, c / rz ** 2);
  return k1 < 1e-6 ? -Math.min(rx, ry, rz) : (k0 * (k0 - 1)) / k1;
}

/** A rod from a to b whose radius goes from r to s. */
function rod([x, y, z], a, b, r, s = r) {
  const [px, py, pz] = [x - a[0], y - a[1], z - a[2]];
  const [dx, dy, dz] = [b[0] - a[0], b[1] - a[1], b[2] - a[2]];
  // The clamp keeps the nearest point between the two ends, which rounds them off. The ends must
  // differ, or this is 0 / 0.
  const t = clamp((px * dx + py * dy + pz * dz) / (dx * dx + dy * dy + dz * dz));
  return Math.hypot(px - dx * t, py - dy * t, pz - dz * t) - mix(r, s, t);
}

/**
 * Bezier control points of the horn at positive x. The curve passes through the first and the
 * last; the middle two only pull at it.
 */
const HORN = [
  [0.33, 0.7, 0.36],
  [0.86, 0.86, 0.36],
  [1.16, 1.3, 0.1],
  [0.8, 1.58, 0.42],
];
const bezier = (t) =>
  [0, 1, 2].map((k) => {
    const u = 1 - t;
    const [a, b, c, d] = HORN.map((p) => p[k]);
    return u * u * u * a + 3 * u * u * t * b + 3 * u * t * t * c + t * t * t * d;
  });
const RINGS = 26;
const hornPoints = Array.from({ length: RINGS + 1 }, (_, i) => bezier(i / RINGS));
/**
 * From 0.212 at the root to 0.012 at the tip. The sine runs through 58 radians, which makes about
 * nine ridges of 7 percent.
 */
const hornRadius = (t) => 0.2 * (1 - t) ** 0.8 * (1 + 0.07 * Math.sin(58 * t)) + 0.012;

function horn(p) {
  let d = 9;
  // A plain minimum is enough here, since neighbouring rods share an end point and the radius
  // there.
  for (let i = 0; i < RINGS; i++)
    d = Math.min(
      d,
      rod(p, hornPoints[i], hornPoints[i + 1], hornRadius(i / RINGS), hornRadius((i + 1) / RINGS)),
    );
  return d;
}

/** The grin: its middle line and half its opening, by the distance from the middle of the face. */
const GRIN = 0.5;
const lipLine = (x) => -0.62 + 0.95 * x * x;
/**
 * Half an ellipse: 0.135 in the middle, 0.108 at x = 0.3 and 0 at the corners. The inner maximum
 * keeps the root from going negative beyond them.
 */
const opening = (x) => 0.135 * Math.sqrt(Math.max(0, 1 - (x / GRIN) ** 2));

function skull(q) {
  const [, , z] = q;
  // Folding x makes both halves alike, so the shapes below are placed for positive x only. Their
  // order counts: a cut takes away only what was joined before it.
  const x = Math.abs(q[0]);
  const y = q[1];
  const p = [x, y, z];
  let d = ellipsoid(p, [0, 0.3, -0.06], [0.7, 0.7, 0.76]);
  d = join2(d, ellipsoid(p, [0, -0.2, 0.22], [0.55, 0.66, 0.56]), 0.2);
  // long jaw, pointed chin
  d = join2(d, ellipsoid(p, [0, -0.66, 0.36], [0.4, 0.36, 0.42]), 0.16);
  d = join2(d, rod(p, [0, -0.9, 0.62], [0, -1.04, 0.78], 0.17, 0.1), 0.12);
  // cheekbones over hollow cheeks
  d = join2(d, rod(p, [0.36, -0.14, 0.68], [0.6, 0.06, 0.36], 0.13, 0.1), 0.12);
  d = without(d, ellipsoid(p, [0.62, -0.46, 0.52], [0.2, 0.3, 0.28]), 0.16);
  // a heavy brow that leans in over the nose
  d = without(d, ellipsoid(p, [0.31, 0.07, 0.92], [0.22, 0.15, 0.2]), 0.09);
  // Joined after the eye sockets are cut, so the brow hangs over them instead of being hollowed
  // out too.
  d = join2(d, rod(p, [0.07, 0.16, 0.88], [0.6, 0.47, 0.56], 0.12, 0.09), 0.07);
  d = join2(d, rod(p, [0.05, 0.2, 0.8], [0.05, 0.5, 0.7], 0.05, 0.03), 0.06);
  // hooked nose
  d = join2(d, rod(p, [0, 0.14, 0.86], [0, -0.14, 1.12], 0.08, 0.1), 0.07);
  d = join2(d, rod(p, [0, -0.14, 1.12], [0, -0.31, 1.06], 0.1, 0.055), 0.05);
  d = join2(d, ellipsoid(p, [0.12, -0.2, 0.94], [0.08, 0.07, 0.1]), 0.06);
  // folds from the nose to the corners of the grin, and lips around it
  d = join2(d, rod(p, [0.16, -0.2, 0.86], [0.52, -0.4, 0.62], 0.06, 0.07), 0.08);
  const across = clamp(x, 0, GRIN);
  // Negative between the lips, zero on their edge. skinColour repeats this formula for the dark of
  // the mouth, so the two must change together.
  const gap = Math.abs(y - lipLine(across)) - opening(across);
  const lips = Math.max(Math.abs(gap) - 0.035, x - GRIN - 0.03, Math.abs(z - 0.72) - 0.22);
  // The lips are a band 0.035 to either side of the edge. The maximum with d - 0.045 lets them
  // stand out at most that far from the face; without it they would be a slab through the air.
  d = join2(d, Math.max(lips, d - 0.045), 0.04);
  // The last term gives the mouth a back wall at z = 0.52.
  const mouth = Math.max(gap, x - GRIN, 0.52 - z);
  d = without(d, mouth, 0.03);
  // pointed ears, hollow in front
  const ear = rod([x, y, 1.6 * z], [0.62, 0.08, -0.05], [1.32, 0.56, -0.42], 0.24, 0.015);
  // The ear was measured with z stretched 1.6 times, which flattens it: a radius of 0.24 becomes
  // 0.15 from front to back.
  d = join2(d, ear, 0.08);
  d = without(d, rod([x, y, z], [0.78, 0.16, 0.16], [1.16, 0.44, -0.08], 0.11, 0.02), 0.05);
  return d;
}

const goatee = ([x, y, z]) => rod([x, y, z], [0, -0.98, 0.78], [0, -1.2, 0.98], 0.09, 0.012);

function distance(p) {
  const mirrored = [Math.abs(p[0]), p[1], p[2]];
  let d = join2(skull(p), horn(mirrored), 0.05);
  d = join2(d, goatee(p), 0.03);
  return d;
}

/**
 * The slope of f points outwards, because f grows away from the skin. Dividing by the length also
 * removes the step size; a slope of zero gives a zero vector.
 */
function normal(f, p, e = 0.012) {
  const g = [0, 1, 2].map((k) => {
    const a = [...p];
    const b = [...p];
    a[k] += e;
    b[k] -= e;
    return f(a) - f(b);
  });
  const l = Math.hypot(...g) || 1;
  return g.map((v) => v / l);
}

/** One vertex in every cell that the surface passes, joined around every edge that it cuts. */
function surface(f, from, to, cell) {
  const n = [0, 1, 2].map((k) => Math.ceil((to[k] - from[k]) / cell) + 1);
  const at = (i, j, k) => (i * n[1] + j) * n[2] + k;
  const point = (i, j, k) => [from[0] + i * cell, from[1] + j * cell, from[2] + k * cell];
  const d = new Float32Array(n[0] * n[1] * n[2]);
  for (let i = 0; i < n[0]; i++)
    for (let j = 0; j < n[1]; j++)
      for (let k = 0; k < n[2]; k++) d[at(i, j, k)] = f(point(i, j, k));
  const vertexOf = new Int32Array(d.length).fill(-1);
  const p = [];
  const corners = [0, 1, 2, 3, 4, 5, 6, 7].map((c) => [c & 1, (c >> 1) & 1, (c >> 2) & 1]);
  for (let i = 0; i < n[0] - 1; i++)
    for (let j = 0; j < n[1] - 1; j++)
      for (let k = 0; k < n[2] - 1; k++) {
        const sum = [0, 0, 0];
        let cuts = 0;
        for (const a of corners)
          for (let axis = 0; axis < 3; axis++) {
            // Starting only from corners that are 0 along the axis visits each of the cell's
            // twelve edges once.
            if (a[axis]) continue;
            const b = [...a];
            b[axis] = 1;
            const da = d[at(i + a[0], j + a[1], k + a[2])];
            const db = d[at(i + b[0], j + b[1], k + b[2])];
            if (da < 0 === db < 0) continue;
            // The signs differ, so the divisor is never zero. With da = -0.01 and db = 0.03 the
            // cut lies at t = 0.25.
            const t = da / (da - db);
            for (let m = 0; m < 3; m++) sum[m] += mix(a[m], b[m], t);
            cuts++;
          }
        if (!cuts) continue;
        vertexOf[at(i, j, k)] = p.length;
        p.push([i, j, k].map((v, m) => from[m] + (v + sum[m] / cuts) * cell));
      }
  const triangles = [];
  for (let i = 1; i < n[0] - 1; i++)
    for (let j = 1; j < n[1] - 1; j++)
      for (let k = 1; k < n[2] - 1; k++)
        for (let axis = 0; axis < 3; axis++) {
          const next = [i, j, k];
          next[axis]++;
          const da = d[at(i, j, k)];
          const db = d[at(...next)];
          if (da < 0 === db < 0) continue;
          // Taking the other two axes in cyclic order lets the four cells run anticlockwise as
          // seen from the positive end of the axis. The loops start at 1 because these cells reach
          // one step back.
          const [u, v] = [(axis + 1) % 3, (axis + 2) % 3];
          const around = [
            [0, 0],
            [1, 0],
            [1, 1],
            [0, 1],
          ].map(([a, b]) => {
            const q = [i, j, k];
            q[u] -= a;
            q[v] -= b;
            return vertexOf[at(...q)];
          });
          if (around.some((q) => q < 0)) continue;
          // When the edge starts inside, outside lies along the positive axis and the ring already
          // faces it. Otherwise it is reversed, so that the triangles keep facing outwards.
          const [a, b, c, e] = da < 0 ? around : [...around].reverse();
          triangles.push(a, b, c, a, c, e);
        }
  for (const q of p)
    for (let round = 0; round < 4; round++) {
      const s = f(q);
      const g = normal(f, q);
      // Vertices move in place, so the triangle indices stay valid. Where f is a true distance
      // each round leaves a fifth of the error: 0.01 becomes 0.002. The clamp stops a vertex from
      // leaping to another part of the skin.
      for (let m = 0; m < 3; m++) q[m] -= clamp(s, -cell / 2, cell / 2) * 0.8 * g[m];
    }
  return { p, triangles };
}

/** Light that reaches a point: crevices are dark. */
function openness(f, p, nrm) {
  let dark = 0;
  for (let i = 1; i <= 5; i++) {
    // Over open ground the distance grows as fast as the step and adds nothing. Nearer steps weigh
    // more. If f stayed 0 at all five, dark would be about 2.35 and the result would stop at the
    // floor of 0.12.
    const h = 0.06 * i;
    dark += (h - f(p.map((v, m) => v + h * nrm[m]))) / h / 2 ** (i * 0.4);
  }
  return clamp(1 - 0.42 * dark, 0.12, 1);
}

const colourMix = (a, b, t) => a.map((v, k) => mix(v, b[k], t));

function skinColour(p, nrm) {
  const [x, y, z] = p;
  const a = Math.abs(x);
  const light = openness(distance, p, nrm);
  let c = colourMix([126, 12, 8], [214, 44, 22], smooth(-0.4, 0.9, z + 0.3 * nrm[1]));
  // horns: charred at the root, bone at the tip
  const onHorn = smooth(0.03, -0.03, horn([a, y, z]) - 0.02);
  // Height stands in for the place along the horn: the root gives 0.6, below the range, and the
  // tip 1.62, above it.
  const t = smooth(0.75, 1.6, y + 0.3 * a - 0.2);
  c = colourMix(c, colourMix([44, 14, 12], [226, 190, 150], t ** 2), onHorn);
  // brows, beard and the inside of the mouth
  c = colourMix(
    c,
    [16, 5, 6],
    0.85 * smooth(0.05, 0, rod([a, y, z], [0.1, 0.25, 0.97], [0.6, 0.56, 0.62], 0.035)),
  );
  c = colourMix(c, [20, 6, 6], smooth(0.02, -0.02, goatee(p) - 0.015));
  const across = clamp(a, 0, GRIN);
  const inside = Math.abs(y - lipLine(across)) - opening(across);
  if (a < GRIN && z > 0.4 && z < 1 && inside < 0.02)
    c = colourMix(c, [24, 2, 3], smooth(0.02, -0.02, inside));
  return c.map((v) => clamp(v * mix(0.4, 1.08, light), 0, 255));
}

/** Where the face lies in front at a place, looking from ahead. */
function front(x, y, f = skull) {
  // Walks from the front to the back and stops at the first point inside. The default skull leaves
  // out horns and goatee.
  for (let z = 1.25; z > 0; z -= 0.01) if (f([x, y, z]) < 0) return z;
  return 0.5;
}

/** Cones of a row of teeth. */
function teeth() {
  const p = [];
  const n = [];
  const c = [];
  const i = [];
  const tooth = (x, up) => {
    // With up = -1 a tooth hangs from the upper lip, with 1 it stands on the lower one.
    const y0 = lipLine(x) - up * opening(x);
    const long = opening(x) * (Math.abs(Math.abs(x) - 0.2) < 0.03 && up < 0 ? 2.05 : 1.25) + 0.02;
    const r = 0.04;
    // Measured 0.05 past the edge, in the lip itself; within the opening the walk would run on to
    // the back of the mouth.
    const z = front(x, y0 - up * 0.05) - 0.055;
    const base = p.length / 3;
    const sides = 7;
    for (let s = 0; s < sides; s++) {
      const w = (2 * Math.PI * s) / sides;
      const [dx, dz] = [Math.cos(w), Math.sin(w)];
      p.push(
        x + r * dx,
        y0 - up * 0.03,
        z + 0.8 * r * dz,
        x + 0.1 * r * dx,
        y0 + up * long,
        z + 0.02 + 0.1 * r * dz,
      );
      n.push(dx, 0.25 * up, dz, dx, 0.4 * up, dz);
      c.push(168, 128, 84, 255, 240, 205);
      const a = base + 2 * s;
      const b = base + 2 * ((s + 1) % sides);
      // A hanging tooth is mirrored, which turns its triangles inside out, so their order is
      // swapped.
      if (up > 0) i.push(a, a + 1, b, b, a + 1, b + 1);
      else i.push(a, b, a + 1, b, b + 1, a + 1);
    }
  };
  for (let k = -5; k <= 5; k++) {
    const x = 0.083 * k;
    tooth(x, -1);
    if (Math.abs(k) < 5) tooth(x + 0.0415 * Math.sign(k || 1) * (k === 0 ? 1 : 0), 1);
  }
  return { soort: 'tand', p, n, c, i };
}

/** Burning eyes with a slit. */
function eyes() {
  const out = { soort: 'oog', p: [], n: [], c: [], i: [] };
  for (const side of [-1, 1]) {
    const base = out.p.length / 3;
    const [across, down] = [16, 12];
    // The last column repeats the first, so each eye has 13 by 17 vertices and the indices need no
    // wrapping.
    for (let a = 0; a <= down; a++)
      for (let b = 0; b <= across; b++) {
        const th = (Math.PI * a) / down;
        const ph = (2 * Math.PI * b) / across;
        const d = [Math.sin(th) * Math.cos(ph), Math.cos(th), Math.sin(th) * Math.sin(ph)];
        out.p.push(side * 0.31 + 0.16 * d[0], 0.08 + 0.125 * d[1], 0.74 + 0.12 * d[2]);
        out.n.push(...d);
        // The slit sits slightly towards the nose in both eyes, and only on the front half.
        const slit = Math.abs(d[0] + 0.12 * side) < 0.16 && d[2] > 0;
        out.c.push(...(slit ? [30, 4, 0] : [255, 214 - 90 * Math.abs(d[0]), 40]));
      }
    for (let a = 0; a < down; a++)
      for (let b = 0; b < across; b++) {
        const k = base + a * (across + 1) + b;
        out.i.push(k, k + 1, k + across + 1, k + 1, k + across + 2, k + across + 1);
      }
  }
  return out;
}

const { p, triangles } = surface(distance, FROM, TO, CELL);
/**
 * Taken after the vertices have slid into place; the colours below need these normals too.
 */
const normals = p.map((q) => normal(distance, q));
const skin = {
  soort: 'huid',
  p: p.flat(),
  n: normals.flat(),
  c: p.flatMap((q, k) => skinColour(q, normals[k])),
  i: triangles,
};

/**
 * Encodes the whole underlying buffer, so the list must not be a view on part of a larger one.
 */
const base64 = (list) => Buffer.from(list.buffer).toString('base64');
/**
 * Readers must divide positions by 10000 and normals by 32767. Sixteen bits hold positions up to
 * about 3.27 and indices up to 65535, so a finer CELL must keep each part within 65536 vertices.
 */
const pack = ({ soort, p, n, c, i }) => ({
  soort,
  p: base64(Int16Array.from(p, (v) => Math.round(v * 10000))),
  n: base64(Int16Array.from(n, (v) => Math.round(clamp(v, -1, 1) * 32767))),
  c: base64(Uint8Array.from(c, (v) => Math.round(clamp(v, 0, 255)))),
  i: base64(Uint16Array.from(i)),
});
const parts = [skin, eyes(), teeth()];
const file = join(import.meta.dirname, '../public/models/devil.json');
writeFileSync(file, JSON.stringify(parts.map(pack)));
console.log(
  parts
    .map(({ soort, p, i }) => `${soort}: ${p.length / 3} vertices, ${i.length / 3} triangles`)
    .join('\n'),
);
