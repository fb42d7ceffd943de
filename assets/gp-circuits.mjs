// Lays the seven grand-prix circuits and the three country roads, and writes them to
// src/data/gp.json and src/data/routes.json:
//   node assets/gp-circuits.mjs
// A circuit is a closed row of control points [x, z, radius, y] in metres: x to the right and z
// down the map, as in the game, so that a clockwise lap turns right. Straights run from point to
// point and an arc of the given radius rounds each corner; without a radius the point only marks a
// place on a straight. The first point is the start line. Heights y may be left out.
// The line is smoothed, cut into equal steps of 4 m and scaled to the length of the real lap.
import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { TRACKS } from './gp-points.mjs';
import { ROUTES } from './route-points.mjs';

const STEP = 4;
/** Spacing of the line while it is being shaped (m). */
const FINE = 1;
const ROUNDS = 500;
/** Two arcs to one side with less than this share of room between them widen until they touch. */
const TOGETHER = 1.3;

const mod = (i, n) => ((i % n) + n) % n;

/** Straights and arcs, one point per FIJN; each knows how far it may be smoothed. */
function layLine(points) {
  const n = points.length;
  const corners = points.map(([x, z, r = 0], i) => {
    const [ax, az] = points[mod(i - 1, n)];
    const [bx, bz] = points[mod(i + 1, n)];
    const h0 = Math.atan2(z - az, x - ax);
    const draai = mod(Math.atan2(bz - z, bx - x) - h0 + Math.PI, 2 * Math.PI) - Math.PI;
    return { x, z, r, h0, draai, raak: r * Math.tan(Math.abs(draai) / 2) };
  });
  for (let ronde = 0; ronde < 4; ronde++) {
    corners.forEach((c, i) => {
      const previous = corners[mod(i - 1, n)];
      const room = Math.hypot(c.x - previous.x, c.z - previous.z) / (c.raak + previous.raak);
      const oneBend = c.draai * previous.draai > 0 && room < TOGETHER;
      if (room >= 1 && !oneBend) return;
      for (const k of [c, previous]) {
        k.raak *= room;
        k.r *= room;
      }
      if (room < 0.97) console.log(`points ${i - 1} and ${i}: radius times ${room.toFixed(2)}`);
    });
  }
  const line = [];
  const merk = [];
  corners.forEach((c, i) => {
    const previous = corners[mod(i - 1, n)];
    const straight = Math.hypot(c.x - previous.x, c.z - previous.z) - c.raak - previous.raak;
    const zacht = c.r ? Math.min(16, Math.max(3.5, c.r / 7)) : 16;
    const cx = Math.cos(c.h0);
    const cz = Math.sin(c.h0);
    const sx = c.x - cx * c.raak;
    const sz = c.z - cz * c.raak;
    for (let m = Math.floor(straight / FINE); m > 0; m--) {
      line.push({ x: sx - cx * m * FINE, z: sz - cz * m * FINE });
    }
    const arc = c.r * Math.abs(c.draai);
    const steps = Math.max(1, Math.round(arc / FINE));
    const side = Math.sign(c.draai);
    for (let k = 0; k < steps; k++) {
      const a = (c.draai * k) / steps;
      const h = c.h0 + a;
      line.push({
        x: sx + side * c.r * (Math.sin(h) - Math.sin(c.h0)),
        z: sz - side * c.r * (Math.cos(h) - Math.cos(c.h0)),
      });
    }
    merk.push({ i: line.length - 1 - Math.floor(steps / 2), zacht, y: points[i][3] });
  });
  // the lap begins at the first control point
  const begin = merk[0].i;
  for (const m of merk) m.i = mod(m.i - begin, line.length);
  return { lijn: [...line.slice(begin), ...line.slice(0, begin)], merk };
}

/** A value along the closed line, straight between its marks [index, value]. */
function between(merken, n) {
  const out = new Float64Array(n);
  merken.forEach(([i, v], k) => {
    const [j, w] = merken[(k + 1) % merken.length];
    const steps = mod(j - i, n) || n;
    for (let m = 0; m < steps; m++) out[(i + m) % n] = v + ((w - v) * m) / steps;
  });
  return out;
}

/** Spreads a closed row of values out; `part` is the share per round for each, at most 0.5. */
function spread(v, part) {
  const n = v.length;
  let old = Float64Array.from(v);
  let fresh = new Float64Array(n);
  for (let ronde = 0; ronde < ROUNDS; ronde++) {
    for (let i = 0; i < n; i++) {
      const neighbours = (old[i === 0 ? n - 1 : i - 1] + old[i === n - 1 ? 0 : i + 1]) / 2;
      fresh[i] = old[i] + (neighbours - old[i]) * part[i];
    }
    [old, fresh] = [fresh, old];
  }
  return old;
}

/** Equal steps along the closed line, scaled in plan to the asked length. */
function equalSteps(x, y, z, lengte) {
  const n = x.length;
  const s = [0];
  for (let i = 0; i < n; i++) {
    const j = (i + 1) % n;
    s.push(s[i] + Math.hypot(x[j] - x[i], z[j] - z[i]));
  }
  const count = Math.round(lengte / STEP);
  const schaal = (count * STEP) / s[n];
  const out = [];
  let i = 0;
  for (let k = 0; k < count; k++) {
    const target = (k * s[n]) / count;
    while (s[i + 1] <= target) i++;
    const t = (target - s[i]) / (s[i + 1] - s[i]);
    const j = (i + 1) % n;
    const lerp = (v) => v[i] + (v[j] - v[i]) * t;
    out.push([lerp(x) * schaal, lerp(y), lerp(z) * schaal]);
  }
  return { punten: out, schaal };
}

function build({ lengte, punten }) {
  const { lijn, merk } = layLine(punten);
  const n = lijn.length;
  const part = between(
    merk.map((m) => [m.i, m.zacht ** 2 / ROUNDS]),
    n,
  ).map((d) => Math.min(0.5, d));
  const x = spread(
    lijn.map((p) => p.x),
    part,
  );
  const z = spread(
    lijn.map((p) => p.z),
    part,
  );
  const height = merk.filter((m) => m.y !== undefined).map((m) => [m.i, m.y]);
  // Heights change over longer stretches than directions: the same spreading on a coarser line.
  const coarse = 3;
  const rough = between(height, n).filter((_, i) => i % coarse === 0);
  const smooth = spread(rough, new Float64Array(rough.length).fill(0.35));
  const y = Float64Array.from({ length: n }, (_, i) => {
    const f = i / coarse;
    const a = Math.min(smooth.length - 1, Math.floor(f));
    return smooth[a] + (smooth[(a + 1) % smooth.length] - smooth[a]) * Math.min(1, f - a);
  });
  return equalSteps(x, y, z, lengte);
}

/** Length, bends, heights, tightest radius, steepest slope and the nearest pass of two legs. */
function inspect(p) {
  const n = p.length;
  const h = p.map((_, i) => {
    const a = p[mod(i - 1, n)];
    const b = p[(i + 1) % n];
    return Math.atan2(b[2] - a[2], b[0] - a[0]);
  });
  const bend = h.map((v, i) => mod(h[(i + 1) % n] - v + Math.PI, 2 * Math.PI) - Math.PI);
  const soft = bend.map((_, i) => {
    let sum = 0;
    for (let k = -2; k <= 2; k++) sum += bend[mod(i + k, n)];
    return sum / 5;
  });
  // A bend is a peak of the turn; between two of the same side the turn falls below 60 percent.
  const apex = [];
  soft.forEach((t, i) => {
    if (Math.abs(t) < STEP / 420) return;
    const top = (k) => Math.abs(soft[mod(i + k, n)]);
    if (Math.abs(t) < top(-1) || Math.abs(t) <= top(1)) return;
    const last = apex.at(-1);
    if (last && Math.sign(soft[last]) === Math.sign(t)) {
      let valley = Infinity;
      for (let k = last; k <= i; k++) valley = Math.min(valley, soft[k] * Math.sign(t));
      if (valley > 0.6 * Math.min(Math.abs(t), Math.abs(soft[last]))) {
        if (Math.abs(t) > Math.abs(soft[last])) apex[apex.length - 1] = i;
        return;
      }
    }
    apex.push(i);
  });
  let slope = 0;
  let narrow = { d: Infinity };
  for (let i = 0; i < n; i++) {
    slope = Math.max(slope, Math.abs(p[(i + 1) % n][1] - p[i][1]) / STEP);
    for (let j = i + 16; j < n; j++) {
      if (n - (j - i) < 16) continue;
      if (Math.abs(p[j][1] - p[i][1]) > 8) continue;
      const d = Math.hypot(p[j][0] - p[i][0], p[j][2] - p[i][2]);
      if (d < narrow.d) narrow = { d, i, j };
    }
  }
  const ys = p.map((q) => q[1]);
  return {
    lengte: n * STEP,
    bochten: apex.length,
    hoogte: `${Math.min(...ys).toFixed(0)}..${Math.max(...ys).toFixed(0)}`,
    straal: (STEP / Math.max(...bend.map(Math.abs))).toFixed(1),
    helling: `${(slope * 100).toFixed(0)}%`,
    nauwst: `${narrow.d.toFixed(0)} m at ${narrow.i * STEP} and ${narrow.j * STEP}`,
    draai: `${((bend.reduce((a, b) => a + b, 0) * 180) / Math.PI).toFixed(0)}°`,
  };
}

const table = {};

/**
 * A line as steps in whole millimetres from one point to the next. A circuit starts at the origin; a
 * country road keeps its place in the landscape.
 */
function asSteps(id, track, placed) {
  console.log(id);
  const { punten, schaal } = build(track);
  table[id] = { schaal: schaal.toFixed(3), ...inspect(punten) };
  const o = placed ? [0, 0, 0] : punten[0];
  let old = [0, 0, 0];
  return punten.flatMap(([x, y, z]) => {
    const mm = [x - o[0], y - o[1], z - o[2]].map((v) => Math.round(v * 1000));
    const step = mm.map((v, k) => v - old[k]);
    old = mm;
    return step;
  });
}

/** Numbers in lines of at most 100 characters, as the formatter leaves them. */
function rows(numbers) {
  const out = ['   '];
  numbers.forEach((v, i) => {
    const word = ` ${v}${i < numbers.length - 1 ? ',' : ''}`;
    if (out.at(-1).length + word.length > 100) out.push('   ');
    out[out.length - 1] += word;
  });
  return out.join('\n');
}

for (const [file, tracks, placed] of [
  ['gp', TRACKS, false],
  ['routes', ROUTES, true],
]) {
  const lines = Object.entries(tracks).map(
    ([id, track]) => `  "${id}": [\n${rows(asSteps(id, track, placed))}\n  ]`,
  );
  const path = join(import.meta.dirname, `../src/data/${file}.json`);
  writeFileSync(path, `{\n${lines.join(',\n')}\n}\n`);
}
console.table(table);
