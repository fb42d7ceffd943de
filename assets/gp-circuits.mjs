// Lays the seven grand-prix circuits and writes them to src/data/gp.json:
//   node assets/gp-circuits.mjs
// A circuit is a closed row of control points [x, z, radius, y] in metres: x to the right and z
// down the map, as in the game, so that a clockwise lap turns right. Straights run from point to
// point and an arc of the given radius rounds each corner; without a radius the point only marks a
// place on a straight. The first point is the start line. Heights y may be left out.
// The line is smoothed, cut into equal steps of 4 m and scaled to the length of the real lap.
import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { BANEN } from './gp-points.mjs';

const STEP = 4;
/** Spacing of the line while it is being shaped (m). */
const FIJN = 1;
const RONDES = 500;
/** Two arcs to one side with less than this share of room between them widen until they touch. */
const SAMEN = 1.3;

const mod = (i, n) => ((i % n) + n) % n;

/** Straights and arcs, one point per FIJN; each knows how far it may be smoothed. */
function legLijn(punten) {
  const n = punten.length;
  const hoeken = punten.map(([x, z, r = 0], i) => {
    const [ax, az] = punten[mod(i - 1, n)];
    const [bx, bz] = punten[mod(i + 1, n)];
    const h0 = Math.atan2(z - az, x - ax);
    const draai = mod(Math.atan2(bz - z, bx - x) - h0 + Math.PI, 2 * Math.PI) - Math.PI;
    return { x, z, r, h0, draai, raak: r * Math.tan(Math.abs(draai) / 2) };
  });
  for (let ronde = 0; ronde < 4; ronde++) {
    hoeken.forEach((c, i) => {
      const vorige = hoeken[mod(i - 1, n)];
      const ruimte = Math.hypot(c.x - vorige.x, c.z - vorige.z) / (c.raak + vorige.raak);
      const eenBocht = c.draai * vorige.draai > 0 && ruimte < SAMEN;
      if (ruimte >= 1 && !eenBocht) return;
      for (const k of [c, vorige]) {
        k.raak *= ruimte;
        k.r *= ruimte;
      }
      if (ruimte < 0.97) console.log(`points ${i - 1} and ${i}: radius times ${ruimte.toFixed(2)}`);
    });
  }
  const lijn = [];
  const merk = [];
  hoeken.forEach((c, i) => {
    const vorige = hoeken[mod(i - 1, n)];
    const recht = Math.hypot(c.x - vorige.x, c.z - vorige.z) - c.raak - vorige.raak;
    const zacht = c.r ? Math.min(16, Math.max(3.5, c.r / 7)) : 16;
    const cx = Math.cos(c.h0);
    const cz = Math.sin(c.h0);
    const sx = c.x - cx * c.raak;
    const sz = c.z - cz * c.raak;
    for (let m = Math.floor(recht / FIJN); m > 0; m--) {
      lijn.push({ x: sx - cx * m * FIJN, z: sz - cz * m * FIJN });
    }
    const boog = c.r * Math.abs(c.draai);
    const stappen = Math.max(1, Math.round(boog / FIJN));
    const kant = Math.sign(c.draai);
    for (let k = 0; k < stappen; k++) {
      const a = (c.draai * k) / stappen;
      const h = c.h0 + a;
      lijn.push({
        x: sx + kant * c.r * (Math.sin(h) - Math.sin(c.h0)),
        z: sz - kant * c.r * (Math.cos(h) - Math.cos(c.h0)),
      });
    }
    merk.push({ i: lijn.length - 1 - Math.floor(stappen / 2), zacht, y: punten[i][3] });
  });
  // the lap begins at the first control point
  const begin = merk[0].i;
  for (const m of merk) m.i = mod(m.i - begin, lijn.length);
  return { lijn: [...lijn.slice(begin), ...lijn.slice(0, begin)], merk };
}

/** A value along the closed line, straight between its marks [index, value]. */
function tussen(merken, n) {
  const uit = new Float64Array(n);
  merken.forEach(([i, v], k) => {
    const [j, w] = merken[(k + 1) % merken.length];
    const stappen = mod(j - i, n) || n;
    for (let m = 0; m < stappen; m++) uit[(i + m) % n] = v + ((w - v) * m) / stappen;
  });
  return uit;
}

/** Spreads a closed row of values out; `deel` is the share per round for each, at most 0.5. */
function spreid(v, deel) {
  const n = v.length;
  let oud = Float64Array.from(v);
  let nieuw = new Float64Array(n);
  for (let ronde = 0; ronde < RONDES; ronde++) {
    for (let i = 0; i < n; i++) {
      const buren = (oud[i === 0 ? n - 1 : i - 1] + oud[i === n - 1 ? 0 : i + 1]) / 2;
      nieuw[i] = oud[i] + (buren - oud[i]) * deel[i];
    }
    [oud, nieuw] = [nieuw, oud];
  }
  return oud;
}

/** Equal steps along the closed line, scaled in plan to the asked length. */
function gelijkeStappen(x, y, z, lengte) {
  const n = x.length;
  const s = [0];
  for (let i = 0; i < n; i++) {
    const j = (i + 1) % n;
    s.push(s[i] + Math.hypot(x[j] - x[i], z[j] - z[i]));
  }
  const aantal = Math.round(lengte / STEP);
  const schaal = (aantal * STEP) / s[n];
  const uit = [];
  let i = 0;
  for (let k = 0; k < aantal; k++) {
    const doel = (k * s[n]) / aantal;
    while (s[i + 1] <= doel) i++;
    const t = (doel - s[i]) / (s[i + 1] - s[i]);
    const j = (i + 1) % n;
    const op = (v) => v[i] + (v[j] - v[i]) * t;
    uit.push([op(x) * schaal, op(y), op(z) * schaal]);
  }
  return { punten: uit, schaal };
}

function bouw({ lengte, punten }) {
  const { lijn, merk } = legLijn(punten);
  const n = lijn.length;
  const deel = tussen(
    merk.map((m) => [m.i, m.zacht ** 2 / RONDES]),
    n,
  ).map((d) => Math.min(0.5, d));
  const x = spreid(
    lijn.map((p) => p.x),
    deel,
  );
  const z = spreid(
    lijn.map((p) => p.z),
    deel,
  );
  const hoog = merk.filter((m) => m.y !== undefined).map((m) => [m.i, m.y]);
  // Heights change over longer stretches than directions: the same spreading on a coarser line.
  const grof = 3;
  const ruw = tussen(hoog, n).filter((_, i) => i % grof === 0);
  const glad = spreid(ruw, new Float64Array(ruw.length).fill(0.35));
  const y = Float64Array.from({ length: n }, (_, i) => {
    const f = i / grof;
    const a = Math.min(glad.length - 1, Math.floor(f));
    return glad[a] + (glad[(a + 1) % glad.length] - glad[a]) * Math.min(1, f - a);
  });
  return gelijkeStappen(x, y, z, lengte);
}

/** Length, bends, heights, tightest radius, steepest slope and the nearest pass of two legs. */
function keur(p) {
  const n = p.length;
  const h = p.map((_, i) => {
    const a = p[mod(i - 1, n)];
    const b = p[(i + 1) % n];
    return Math.atan2(b[2] - a[2], b[0] - a[0]);
  });
  const bocht = h.map((v, i) => mod(h[(i + 1) % n] - v + Math.PI, 2 * Math.PI) - Math.PI);
  const zacht = bocht.map((_, i) => {
    let som = 0;
    for (let k = -2; k <= 2; k++) som += bocht[mod(i + k, n)];
    return som / 5;
  });
  // A bend is a peak of the turn; between two of the same side the turn falls below 60 percent.
  const apex = [];
  zacht.forEach((t, i) => {
    if (Math.abs(t) < STEP / 420) return;
    const top = (k) => Math.abs(zacht[mod(i + k, n)]);
    if (Math.abs(t) < top(-1) || Math.abs(t) <= top(1)) return;
    const laatste = apex.at(-1);
    if (laatste && Math.sign(zacht[laatste]) === Math.sign(t)) {
      let dal = Infinity;
      for (let k = laatste; k <= i; k++) dal = Math.min(dal, zacht[k] * Math.sign(t));
      if (dal > 0.6 * Math.min(Math.abs(t), Math.abs(zacht[laatste]))) {
        if (Math.abs(t) > Math.abs(zacht[laatste])) apex[apex.length - 1] = i;
        return;
      }
    }
    apex.push(i);
  });
  let helling = 0;
  let nauw = { d: Infinity };
  for (let i = 0; i < n; i++) {
    helling = Math.max(helling, Math.abs(p[(i + 1) % n][1] - p[i][1]) / STEP);
    for (let j = i + 16; j < n; j++) {
      if (n - (j - i) < 16) continue;
      if (Math.abs(p[j][1] - p[i][1]) > 8) continue;
      const d = Math.hypot(p[j][0] - p[i][0], p[j][2] - p[i][2]);
      if (d < nauw.d) nauw = { d, i, j };
    }
  }
  const ys = p.map((q) => q[1]);
  return {
    lengte: n * STEP,
    bochten: apex.length,
    hoogte: `${Math.min(...ys).toFixed(0)}..${Math.max(...ys).toFixed(0)}`,
    straal: (STEP / Math.max(...bocht.map(Math.abs))).toFixed(1),
    helling: `${(helling * 100).toFixed(0)}%`,
    nauwst: `${nauw.d.toFixed(0)} m at ${nauw.i * STEP} and ${nauw.j * STEP}`,
    draai: `${((bocht.reduce((a, b) => a + b, 0) * 180) / Math.PI).toFixed(0)}°`,
  };
}

const uit = {};
const tabel = {};
for (const [id, baan] of Object.entries(BANEN)) {
  console.log(id);
  const { punten, schaal } = bouw(baan);
  tabel[id] = { schaal: schaal.toFixed(3), ...keur(punten) };
  // stored as steps in whole millimetres from one point to the next, starting from the origin
  const o = punten[0];
  let oud = [0, 0, 0];
  uit[id] = punten.flatMap(([x, y, z]) => {
    const mm = [x - o[0], y - o[1], z - o[2]].map((v) => Math.round(v * 1000));
    const stap = mm.map((v, k) => v - oud[k]);
    oud = mm;
    return stap;
  });
}
console.table(tabel);

/** Numbers in lines of at most 100 characters, as the formatter leaves them. */
function regels(getallen) {
  const uit = ['   '];
  getallen.forEach((v, i) => {
    const woord = ` ${v}${i < getallen.length - 1 ? ',' : ''}`;
    if (uit.at(-1).length + woord.length > 100) uit.push('   ');
    uit[uit.length - 1] += woord;
  });
  return uit.join('\n');
}
const banen = Object.entries(uit).map(([id, v]) => `  "${id}": [\n${regels(v)}\n  ]`);
writeFileSync(join(import.meta.dirname, '../src/data/gp.json'), `{\n${banen.join(',\n')}\n}\n`);
