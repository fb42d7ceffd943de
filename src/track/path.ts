import type { Vec3 } from '../core/math';
import { HEADING_PER_CURVE, STEP } from './circuits';
import type { CircuitDef, PathSample, Section, TrackPath } from './types';

/** Part of a section over which its bend grows and fades. */
const OVERGANG = 0.22;

/** Least height between two roads that cross (m). */
const DOORGANG = 8.5;
/** Centre lines closer than this touch (m). */
const RAAKT = 14.5;
/** Candidates are taken up to here when the legs are far apart along the track (m). */
const RAAKT_VER = 16;
/** Samples to either side of a crossing over which the road rises or sinks. */
const HELLING = 35;
/** Shares of the missing height that the upper road rises and the lower one sinks. */
const OMHOOG = 0.62;
const OMLAAG = 0.38;

const VOL = 2 * Math.PI;

const rechts = (h: number): Vec3 => [Math.sin(h), 0, -Math.cos(h)];
const monster = (x: number, y: number, z: number): PathSample => ({
  x,
  y,
  z,
  heading: 0,
  turn: 0,
  right: [0, 0, -1],
});

/** The angle next to `bij`, out of all that differ by whole turns. */
function uitgerold(hoek: number, bij: number): number {
  let h = hoek;
  while (h - bij > Math.PI) h -= VOL;
  while (h - bij < -Math.PI) h += VOL;
  return h;
}

/** Bend (curve units) and height (m) of every step of a street circuit. */
function stappen(sections: readonly Section[]): { curve: number; y: number }[] {
  const lijst: { curve: number; y: number }[] = [];
  let basis = 0;
  for (const { len, curve, hill } of sections) {
    const n = Math.max(1, Math.floor(len / STEP + 0.5));
    for (let k = 1; k <= n; k++) {
      const t = k / n;
      let deel = 1;
      if (t < OVERGANG) deel = t / OVERGANG;
      else if (t > 1 - OVERGANG) deel = (1 - t) / OVERGANG;
      lijst.push({ curve: curve * deel, y: basis + hill * (0.5 - 0.5 * Math.cos(Math.PI * t)) });
    }
    basis += hill;
  }
  return lijst;
}

/** Samples of a street circuit, closed in heading (whole turns) and then in position. */
function uitSecties(sections: readonly Section[]): PathSample[] {
  const stap = stappen(sections);
  const n = stap.length;
  const ruw = [0];
  for (const s of stap) ruw.push(ruw[ruw.length - 1] + s.curve * HEADING_PER_CURVE);
  const som = ruw[n];
  const rondjes = Math.floor(Math.abs(som) / VOL + 0.5) || 1;
  const gat = (som >= 0 ? 1 : -1) * rondjes * VOL - som;

  const punten = [monster(0, 0, 0)];
  let x = 0;
  let z = 0;
  for (let k = 1; k <= n; k++) {
    const h = ruw[k] + (gat * k) / n;
    x += STEP * Math.cos(h);
    z += STEP * Math.sin(h);
    punten.push(monster(x, stap[k - 1].y, z));
  }
  // What is missing at the end is spread over the lap. It stretches some steps and shortens others.
  const { x: ex, y: ey, z: ez } = punten[n];
  punten.forEach((p, m) => {
    p.x -= (ex * m) / n;
    p.y -= (ey * m) / n;
    p.z -= (ez * m) / n;
  });
  punten.pop();
  return punten;
}

/** Headings and turns that match the positions; returns the heading gained in one lap. */
function richtingen(s: PathSample[]): number {
  const n = s.length;
  const tussen = (a: PathSample, b: PathSample) => Math.atan2(b.z - a.z, b.x - a.x);
  for (let i = 0; i < n; i++) {
    const h = tussen(s[(i + n - 1) % n], s[(i + 1) % n]);
    s[i].heading = i === 0 ? h : uitgerold(h, s[i - 1].heading);
  }
  const slot = uitgerold(tussen(s[n - 1], s[1]), s[n - 1].heading);
  for (let i = 0; i < n - 1; i++) s[i].turn = s[i + 1].heading - s[i].heading;
  s[n - 1].turn = slot - s[n - 1].heading;
  return slot - s[0].heading;
}

interface Kruising {
  a: number;
  b: number;
  /** missing height (m) */
  tekort: number;
}

/** Where two stretches touch in plan, nearest pairs first, one entry per crossing. */
function kruisingen(s: readonly PathSample[]): Kruising[] {
  const n = s.length;
  const paren: { a: number; b: number; d: number }[] = [];
  for (let a = 0; a < n; a++) {
    const p = s[a];
    for (let b = a + 8; b < n; b++) {
      const dx = s[b].x - p.x;
      if (dx > RAAKT_VER || dx < -RAAKT_VER) continue;
      const apart = Math.min(b - a, n - (b - a));
      if (apart < 8) continue;
      const d = Math.hypot(dx, s[b].z - p.z);
      if (d >= (apart >= 31 ? RAAKT_VER : RAAKT)) continue;
      // the two legs of a hairpin
      if (apart < 15 && Math.abs(s[b].y - p.y) < 2) continue;
      paren.push({ a, b, d });
    }
  }
  paren.sort((p, q) => p.d - q.d);

  const lijst: Kruising[] = [];
  for (const { a, b, d } of paren) {
    const tekort = DOORGANG - Math.abs(s[b].y - s[a].y);
    const zelfde = lijst.findLast((k) => Math.abs(k.a - a) < 25 && Math.abs(k.b - b) < 25);
    if (!zelfde) lijst.push({ a, b, tekort });
    else if (d < RAAKT) zelfde.tekort = Math.max(zelfde.tekort, tekort);
  }
  return lijst;
}

/** Lifts one road over the other wherever the track meets itself. */
function scheidKruisingen(s: PathSample[]): void {
  const n = s.length;
  for (let ronde = 0; ronde < 4; ronde++) {
    let getild = false;
    for (const { a, b, tekort } of kruisingen(s)) {
      const dy = s[b].y - s[a].y;
      const mist = Math.max(DOORGANG - Math.abs(dy), tekort);
      if (mist <= 0.05) continue;
      getild = true;
      const [boven, onder] = dy >= 0 ? [b, a] : [a, b];
      for (let t = -HELLING; t <= HELLING; t++) {
        const w = 0.5 + 0.5 * Math.cos((Math.PI * t) / HELLING);
        s[(boven + t + n) % n].y += OMHOOG * mist * w;
        s[(onder + t + n) % n].y -= OMLAAG * mist * w;
      }
    }
    if (!getild) return;
  }
}

/** The line a race runs on, from a circuit's points or else from its sections. */
export function buildPath(def: CircuitDef): TrackPath {
  const samples = def.punten
    ? def.punten.map(([x, y, z]) => monster(x, y, z))
    : uitSecties(def.sections ?? []);
  const headingPerLap = richtingen(samples);
  scheidKruisingen(samples);
  for (const s of samples) s.right = rechts(s.heading);
  return {
    samples,
    laps: def.laps,
    parSeconds: def.parSeconds,
    naam: def.naam,
    theme: def.theme,
    totalLength: samples.length * STEP,
    headingPerLap,
    soort: def.soort ?? 'straat',
    id: def.id,
    relief: def.relief ?? 1,
  };
}

/**
 * The track at a distance from the start line (m); any number, also negative or beyond a lap.
 * Callers in a hot loop hand in their own record to be filled.
 */
export function sampleAt(
  path: TrackPath,
  afstand: number,
  uit: PathSample = monster(0, 0, 0),
): PathSample {
  const { samples, totalLength } = path;
  const n = samples.length;
  const f = (((afstand % totalLength) + totalLength) % totalLength) / STEP;
  const i = Math.floor(f) % n;
  const j = (i + 1) % n;
  const t = f - Math.floor(f);
  const a = samples[i];
  const b = samples[j];
  const hb = j < i ? b.heading + path.headingPerLap : b.heading;
  uit.x = a.x + (b.x - a.x) * t;
  uit.y = a.y + (b.y - a.y) * t;
  uit.z = a.z + (b.z - a.z) * t;
  uit.heading = a.heading + (hb - a.heading) * t;
  uit.turn = a.turn + (b.turn - a.turn) * t;
  uit.right[0] = Math.sin(uit.heading);
  uit.right[2] = -Math.cos(uit.heading);
  return uit;
}
