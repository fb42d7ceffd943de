/**
 * From a circuit to its path: a sample every few metres, with bridges where the road crosses
 * itself.
 */
import type { Vec3 } from '../../core/base/math';
import { HEADING_PER_CURVE, STEP } from './circuits';
import type { CircuitDef, PathSample, Section, TrackPath } from './types';

/** Part of a section over which its bend grows and fades. */
const TRANSITION = 0.22;

/** Least height between two roads that cross (m). */
const HEADROOM = 8.5;
/** Centre lines closer than this touch (m). */
const TOUCHES = 14.5;
/** Candidates are taken up to here when the legs are far apart along the track (m). */
const TOUCHES_FAR = 16;
/** Samples to either side of a crossing over which the road rises or sinks. */
const RAMP = 35;
/** Shares of the missing height that the upper road rises and the lower one sinks. */
const RISE = 0.62;
const FALL = 0.38;

const FULL_TURN = 2 * Math.PI;

const right = (h: number): Vec3 => [Math.sin(h), 0, -Math.cos(h)];
const monster = (x: number, y: number, z: number): PathSample => ({
  x,
  y,
  z,
  heading: 0,
  turn: 0,
  right: [0, 0, -1],
});

/** The angle next to `near`, out of all that differ by whole turns. */
function unrolledAngle(angle: number, near: number): number {
  let h = angle;
  while (h - near > Math.PI) h -= FULL_TURN;
  while (h - near < -Math.PI) h += FULL_TURN;
  return h;
}

/** Bend (curve units) and height (m) of every step of a street circuit. */
function steps(sections: readonly Section[]): { curve: number; y: number }[] {
  const list: { curve: number; y: number }[] = [];
  let basis = 0;
  for (const { len, curve, hill } of sections) {
    const n = Math.max(1, Math.floor(len / STEP + 0.5));
    for (let k = 1; k <= n; k++) {
      const t = k / n;
      let part = 1;
      if (t < TRANSITION) part = t / TRANSITION;
      else if (t > 1 - TRANSITION) part = (1 - t) / TRANSITION;
      list.push({ curve: curve * part, y: basis + hill * (0.5 - 0.5 * Math.cos(Math.PI * t)) });
    }
    basis += hill;
  }
  return list;
}

/** Samples of a street circuit, closed in heading (whole turns) and then in position. */
function fromSections(sections: readonly Section[]): PathSample[] {
  const step = steps(sections);
  const n = step.length;
  const rough = [0];
  for (const s of step) rough.push(rough[rough.length - 1] + s.curve * HEADING_PER_CURVE);
  const sum = rough[n];
  const rounds = Math.floor(Math.abs(sum) / FULL_TURN + 0.5) || 1;
  const gap = (sum >= 0 ? 1 : -1) * rounds * FULL_TURN - sum;

  const points = [monster(0, 0, 0)];
  let x = 0;
  let z = 0;
  for (let k = 1; k <= n; k++) {
    const h = rough[k] + (gap * k) / n;
    x += STEP * Math.cos(h);
    z += STEP * Math.sin(h);
    points.push(monster(x, step[k - 1].y, z));
  }
  // What is missing at the end is spread over the lap. It stretches some steps and shortens others.
  const { x: ex, y: ey, z: ez } = points[n];
  points.forEach((p, m) => {
    p.x -= (ex * m) / n;
    p.y -= (ey * m) / n;
    p.z -= (ez * m) / n;
  });
  points.pop();
  return points;
}

/** Headings and turns that match the positions; returns the heading gained in one lap. */
function setHeadings(s: PathSample[]): number {
  const n = s.length;
  const between = (a: PathSample, b: PathSample) => Math.atan2(b.z - a.z, b.x - a.x);
  for (let i = 0; i < n; i++) {
    const h = between(s[(i + n - 1) % n], s[(i + 1) % n]);
    s[i].heading = i === 0 ? h : unrolledAngle(h, s[i - 1].heading);
  }
  const slot = unrolledAngle(between(s[n - 1], s[1]), s[n - 1].heading);
  for (let i = 0; i < n - 1; i++) s[i].turn = s[i + 1].heading - s[i].heading;
  s[n - 1].turn = slot - s[n - 1].heading;
  return slot - s[0].heading;
}

interface Crossing {
  a: number;
  b: number;
  /** missing height (m) */
  missing: number;
}

/** Where two stretches touch in plan, nearest pairs first, one entry per crossing. */
function findCrossings(s: readonly PathSample[]): Crossing[] {
  const n = s.length;
  const pairs: { a: number; b: number; d: number }[] = [];
  for (let a = 0; a < n; a++) {
    const p = s[a];
    for (let b = a + 8; b < n; b++) {
      const dx = s[b].x - p.x;
      if (dx > TOUCHES_FAR || dx < -TOUCHES_FAR) continue;
      const apart = Math.min(b - a, n - (b - a));
      if (apart < 8) continue;
      const d = Math.hypot(dx, s[b].z - p.z);
      if (d >= (apart >= 31 ? TOUCHES_FAR : TOUCHES)) continue;
      // the two legs of a hairpin
      if (apart < 15 && Math.abs(s[b].y - p.y) < 2) continue;
      pairs.push({ a, b, d });
    }
  }
  pairs.sort((p, q) => p.d - q.d);

  const list: Crossing[] = [];
  for (const { a, b, d } of pairs) {
    const missing = HEADROOM - Math.abs(s[b].y - s[a].y);
    const same = list.findLast((k) => Math.abs(k.a - a) < 25 && Math.abs(k.b - b) < 25);
    if (!same) list.push({ a, b, missing });
    else if (d < TOUCHES) same.missing = Math.max(same.missing, missing);
  }
  return list;
}

/** Lifts one road over the other wherever the track meets itself. */
function separateCrossings(s: PathSample[]): void {
  const n = s.length;
  for (let ronde = 0; ronde < 4; ronde++) {
    let lifted = false;
    for (const { a, b, missing } of findCrossings(s)) {
      const dy = s[b].y - s[a].y;
      const fog = Math.max(HEADROOM - Math.abs(dy), missing);
      if (fog <= 0.05) continue;
      lifted = true;
      const [above, below] = dy >= 0 ? [b, a] : [a, b];
      for (let t = -RAMP; t <= RAMP; t++) {
        const w = 0.5 + 0.5 * Math.cos((Math.PI * t) / RAMP);
        s[(above + t + n) % n].y += RISE * fog * w;
        s[(below + t + n) % n].y -= FALL * fog * w;
      }
    }
    if (!lifted) return;
  }
}

/** The line a race runs on, from a circuit's points or else from its sections. */
export function buildPath(def: CircuitDef): TrackPath {
  const samples = def.punten
    ? def.punten.map(([x, y, z]) => monster(x, y, z))
    : fromSections(def.sections ?? []);
  const headingPerLap = setHeadings(samples);
  separateCrossings(samples);
  for (const s of samples) s.right = right(s.heading);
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
  distance: number,
  out: PathSample = monster(0, 0, 0),
): PathSample {
  const { samples, totalLength } = path;
  const n = samples.length;
  const f = path.open
    ? Math.max(0, Math.min(distance / STEP, n - 1))
    : (((distance % totalLength) + totalLength) % totalLength) / STEP;
  const i = Math.floor(f) % n;
  const j = path.open ? Math.min(i + 1, n - 1) : (i + 1) % n;
  const t = f - Math.floor(f);
  const a = samples[i];
  const b = samples[j];
  const hb = j < i ? b.heading + path.headingPerLap : b.heading;
  out.x = a.x + (b.x - a.x) * t;
  out.y = a.y + (b.y - a.y) * t;
  out.z = a.z + (b.z - a.z) * t;
  out.heading = a.heading + (hb - a.heading) * t;
  out.turn = a.turn + (b.turn - a.turn) * t;
  out.right[0] = Math.sin(out.heading);
  out.right[2] = -Math.cos(out.heading);
  return out;
}
