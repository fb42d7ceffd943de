/** Looks a built track over: figures, room between stretches, places for items, and all drivers. */
import { driveTrack, opponent, steered } from '../../dev/players/stuntdriver';
import { punt, roadPoint } from '../../src/stunt/point';
import { driveReference } from '../../src/stunt/reference';
import type { StuntTrack, StuntTrackPoint } from '../../src/stunt/types';

/** Height between crossing roads, and room between others beyond their own width (m). */
const OVER = 12;
const BESIDE = 4;
const CELL = 40;
/** Item boxes: the first row, the distance between rows, and how far each may move on (m). */
export const BOXES = { first: 140, every: 420, step: 10, tries: 24, end: 120 };
/**
 * Rows of coins: free road before them and around all else, and behind item boxes, for which one drives
 * aside; and how far beside the middle people may drive there (m).
 */
const COINS = { clear: 12, boxes: 20, aside: 1.5 };

const upright = (q: StuntTrackPoint): boolean => !q.el && q.u[1] > 0.85;

/** Pairs of places that are too near each other (m along the track). */
export function touching({ pts, extra }: StuntTrack): [number, number][] {
  const cells = new Map<string, StuntTrackPoint[]>();
  const found: [number, number][] = [];
  const loops = extra.elementen.filter((e) => e.soort === 'looping');
  const flat = (a: number, b: number): number =>
    b - a - loops.reduce((sum, l) => sum + (l.s0 >= a - 1 && l.s1 <= b + 1 ? l.s1 - l.s0 : 0), 0);
  for (let i = 0; i < pts.length; i += 4) {
    const q = pts[i];
    const cx = Math.floor(q.p[0] / CELL);
    const cz = Math.floor(q.p[2] / CELL);
    for (let dx = -1; dx <= 1; dx++)
      for (let dz = -1; dz <= 1; dz++)
        for (const o of cells.get(`${cx + dx},${cz + dz}`) ?? []) {
          if (q.s - o.s < 60) continue;
          const room = (q.b + o.b) / 2 + BESIDE;
          const level = Math.hypot(q.p[0] - o.p[0], q.p[2] - o.p[2]);
          if (level > room) continue;
          const high = Math.abs(q.p[1] - o.p[1]);
          const apart = upright(q) && upright(o) ? high >= OVER : Math.hypot(level, high) > room;
          if (apart || flat(o.s, q.s) < 90) continue;
          const last = found.at(-1);
          if (!last || q.s - last[1] > 30) found.push([o.s, q.s]);
        }
    const key = `${cx},${cz}`;
    const cell = cells.get(key);
    if (cell) cell.push(q);
    else cells.set(key, [q]);
  }
  return found;
}

const q = roadPoint();

/** Whether a row of item boxes may stand here. */
export function boxSpot(track: StuntTrack, s: number): boolean {
  for (let d = -16; d <= 16; d += 2) {
    const { gat, el, pijp, u, b } = punt(track, s + d, q);
    if (gat || el || pijp > 0 || u[1] < 0.97 || b < 7.5) return false;
  }
  const { effecten, boost } = track.extra;
  return (
    effecten.every((z) => s < z.s - 20 || s > z.s + z.l + 20) &&
    boost.every((pad) => Math.abs(pad.s - s) >= 25)
  );
}

/** The rows of item boxes: where each was to stand, and where it finds a place, if any (m). */
function* boxRows(track: StuntTrack): Generator<{ wanted: number; found?: number }> {
  for (let wanted = BOXES.first; wanted < track.lengte - BOXES.end; wanted += BOXES.every) {
    let k = 0;
    while (k < BOXES.tries && !boxSpot(track, wanted + k * BOXES.step)) k++;
    yield k < BOXES.tries ? { wanted, found: wanted + k * BOXES.step } : { wanted };
  }
}

/** Rows of item boxes that find no place. */
export const missingBoxes = (track: StuntTrack): number[] =>
  [...boxRows(track)].flatMap(({ wanted, found }) => (found === undefined ? [wanted] : []));

/**
 * How far beside the middle the drivers are on each metre of the road, on average; far off where one of
 * them flies or keeps to a side.
 */
function driversLines(track: StuntTrack): number[] {
  const drivers = [steered(45), steered(58), steered(76)];
  const sums: number[] = Array(Math.ceil(track.lengte)).fill(0);
  for (const driver of drivers) {
    const seen = new Set<number>();
    driveTrack(track, {
      ...driver,
      steer(on, car, out) {
        const s = Math.floor(car.opWeg ? car.s : car.losS + car.flown);
        const central = car.opWeg && Math.abs(car.x) < COINS.aside;
        if (!seen.has(s)) sums[s] += central ? car.x / drivers.length : 99;
        seen.add(s);
        driver.steer(on, car, out);
      },
    });
  }
  return sums;
}

/**
 * Tells of a track where a row of coins of a given length may begin, and beside which side of the middle
 * people drive there: 1, -1, or 0 where it can't lie.
 */
export function coinSpots(track: StuntTrack): (s: number, l: number) => number {
  const lines = driversLines(track);
  const { boost, effecten, poortringen } = track.extra;
  const busy = [
    ...[...boost, ...effecten].map(({ s, l }) => [s - COINS.clear, s + l + COINS.clear]),
    ...[...boxRows(track)].map(({ found = 0 }) => [found - COINS.clear, found + COINS.boxes]),
    ...poortringen.map((s) => [s - COINS.clear, s + COINS.clear]),
  ];
  return (s, l) => {
    if (busy.some(([a, b]) => s + l > a && s < b)) return 0;
    let sum = 0;
    for (let d = s - COINS.clear; d <= s + l; d++) {
      const { gat, el, pijp, deler, schans, u } = punt(track, d, q);
      if (gat || el || pijp > 0 || deler || schans || u[1] < 0.97) return 0;
      const line = lines[Math.floor(d)];
      if (line > COINS.aside) return 0;
      sum += line;
    }
    return sum < 0 ? -1 : 1;
  };
}

export interface Report {
  time: number | null;
  faults: string[];
}

export function check(track: StuntTrack, nameAt: (s: number) => string): Report {
  const { pts, lengte, extra, def } = track;
  const faults: string[] = [];
  const road = pts.filter((p) => !p.gat);
  const heights = road.map((p) => p.p[1]);
  const low = heights.reduce((a, b) => Math.min(a, b));
  const high = heights.reduce((a, b) => Math.max(a, b));
  const count = (soort: string): number => extra.elementen.filter((e) => e.soort === soort).length;
  console.log(
    `  ${lengte} m, ${pts.length} points, ${low.toFixed(2)} to ${high.toFixed(1)} m high;`,
    `${count('gat')} jumps, ${count('looping')} loops, ${count('kurk')} corkscrews,`,
    `${count('wand')} walls, ${extra.boost.length} pads, ${extra.cp.length} checkpoints`,
  );
  for (const [a, b] of touching(track)) faults.push(`${nameAt(a)} touches ${nameAt(b)}`);
  for (const s of missingBoxes(track)) faults.push(`no boxes after ${nameAt(s)}`);

  if (faults.length) return { time: null, faults };

  const reference = driveReference(track);
  if (!reference) faults.push('the autopilot does not arrive');
  else if (def.ref && Math.abs(reference.time / def.ref - 1) > 0.02)
    faults.push(`the autopilot takes ${reference.time} s in place of ${def.ref}`);
  if (reference?.falls) faults.push(`the autopilot falls ${reference.falls} times`);
  const drivers = [
    opponent(31, -2.7),
    opponent(31, 2.7),
    opponent(45, 0),
    steered(58),
    steered(76),
  ];
  const times: string[] = [];
  for (const driver of drivers) {
    const { time, falls, stuck, fastest } = driveTrack(track, driver, { most: 4 });
    times.push(`${driver.name}: ${time?.toFixed(0) ?? 'none'} s, up to ${fastest.toFixed(0)} m/s`);
    for (const s of falls) faults.push(`${driver.name} falls at ${nameAt(s)}`);
    if (stuck) faults.push(`${driver.name} is stuck at ${nameAt(stuck)}`);
    extra.cp.forEach((from, i) => {
      const to = extra.cp[i + 1] ?? lengte - 1;
      const back = driveTrack(track, driver, { from, speed: 18, to, most: 1 });
      if (back.falls.length || back.stuck || back.time === null)
        faults.push(
          `${driver.name}, put back at ${nameAt(from)}, fails at ${nameAt(back.falls[0] ?? back.stuck ?? from)}`,
        );
    });
  }
  console.log(`  autopilot ${reference?.time} s;`, times.join('; '));
  return { time: reference?.time ?? null, faults };
}
