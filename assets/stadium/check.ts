/** Looks a laid track over: what it finds can't be raced, or can't be built. */
import { stuntGaten } from '../../src/stadium/shapes/elements';
import { stuntRollen } from '../../src/stadium/shapes/roll';
import { wrapDistance } from '../../src/track/model/along';
import { buildPath, sampleAt } from '../../src/track/model/path';
import type { CircuitDef, TrackPath } from '../../src/track/model/types';

/** Least distance of the line from itself (m); stretches nearer than this along it are neighbours. */
const APART = 40;
const NEIGHBOURS = 90;
/** Level straight before and after ramps, loops and corkscrews, and after a ramp's lip (m). */
const BEFORE = 60;
const AFTER = 45;
const FLIGHT = 170;
/** Free ground in the middle of the field (m). */
const MIDDLE = 54;

const near = (path: TrackPath): string[] => {
  const { samples, totalLength } = path;
  const found: string[] = [];
  samples.forEach((a, i) => {
    for (let j = i + 1; j < samples.length; j++) {
      if (Math.abs(wrapDistance(4 * (j - i), totalLength)) < NEIGHBOURS) continue;
      const d = Math.hypot(a.x - samples[j].x, a.z - samples[j].z);
      if (d < APART) found.push(`${4 * i} and ${4 * j} lie ${d.toFixed(0)} m apart`);
    }
  });
  return found.slice(0, 2);
};

/** Faults of a stretch that should be straight and level. */
function uneven(path: TrackPath, what: string, from: number, to: number): string[] {
  const first = sampleAt(path, from);
  for (let d = from; d <= to; d += 4) {
    const s = sampleAt(path, d);
    if (Math.abs(s.heading - first.heading) % (2 * Math.PI) > 0.03 || Math.abs(s.turn) > 0.01)
      return [`${what}: it bends at ${d.toFixed(0)}`];
    if (Math.abs(s.y - first.y) > 0.3) return [`${what}: it isn't level at ${d.toFixed(0)}`];
  }
  return [];
}

export function check(def: CircuitDef): string[] {
  const path = buildPath(def);
  const { samples, totalLength: lap } = path;
  const stunt = def.stunt ?? [];
  const faults = near(path);
  const bare = (what: string, from: number, to: number, self: number): void => {
    for (const { soort, d } of stunt) {
      const into = d - from - Math.floor((d - from) / lap) * lap;
      if (soort !== 'munt' && d !== self && into < to - from)
        faults.push(`${what} at ${self}: ${soort} at ${d} is in the way`);
    }
  };
  for (const [i, { a, b }] of stuntGaten(def).entries()) {
    faults.push(...uneven(path, `ramp ${i + 1}`, a - BEFORE, Math.max(a + FLIGHT, b + AFTER)));
    bare('ramp', a - 20, a + FLIGHT, a);
  }
  for (const e of stunt)
    if (e.soort === 'looping') {
      faults.push(...uneven(path, `loop at ${e.d}`, e.d - BEFORE, e.d + e.r + AFTER));
      bare('loop', e.d - 50, e.d + e.r + 20, e.d);
    }
  for (const { soort, d, len } of stuntRollen(def, path)) {
    if (soort === 'kurk')
      faults.push(...uneven(path, `corkscrew at ${d}`, d - BEFORE, d + len + AFTER));
    bare(soort, d - 10, d + len + 20, d);
  }
  const cx = samples.reduce((sum, { x }) => sum + x, 0) / samples.length;
  const cz = samples.reduce((sum, { z }) => sum + z, 0) / samples.length;
  const free = samples.reduce((d, { x, z }) => Math.min(d, Math.hypot(x - cx, z - cz)), 1e9);
  if (free < MIDDLE) faults.push(`the road is ${free.toFixed(0)} m from the middle of the field`);
  return faults;
}
