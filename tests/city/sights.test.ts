import * as THREE from 'three';
import { expect, it } from 'vitest';
import { surveyCity } from '../../src/city/parts';
import { stad2Registreer } from '../../src/city/register';
import type { CityWorld } from '../../src/city/site';
import { keuze } from '../../src/core/base/settings';
import { decorAnim } from '../../src/core/picture/engine';
import { CITY_IDS, type CityId } from '../../src/data/cities';
import { CITY_PARTS } from '../../src/layers/world';
import { circuitById } from '../../src/track/model/circuits';
import { buildPath } from '../../src/track/model/path';
import { themeFor } from '../../src/track/model/themes';
import { buildWorld } from '../../src/world/build';
import { bareEngine } from '../world/fixture';

stad2Registreer();

/** What one must see from the road in each city. */
const SIGHTS: Record<CityId, readonly string[]> = {
  'stad-ny': [
    'tallest tower',
    'silver tower',
    'lady in the harbour',
    'wall of screens',
    'ballpark',
  ],
  'stad-tokio': [
    'snowy mountain',
    'lattice tower',
    'busy crossing',
    'gate in the bay',
    'pagoda',
    'train',
  ],
  'stad-amsterdam': [
    'crowned tower',
    'houseboats',
    'lift bridge',
    'tulips and mills',
    'tour boats',
  ],
  'stad-la': ['observatory', 'pier'],
  'stad-dubai': ['golden frame', 'sail hotel'],
  'stad-rio': ['statue on its mountain', 'sugarloaf', 'beach sports', 'ball monument', 'stadium'],
};

/** Of a picture: half its height (tangent of the angle), and how much wider it is than high. */
const HALF = Math.tan((62 / 2) * (Math.PI / 180));
const WIDE = 16 / 9;
const EYE = 3.2;
const SPEED = 45;

/**
 * How high each sight stands in the picture at most (share of its height), and for how long one sees it (s).
 * SHOW=1 prints them.
 */
function inView(w: CityWorld): Map<string, { size: number; time: number }> {
  const { samples, totalLength } = w.path;
  const houses = [...(w.site.sights?.houses ?? [])].map(({ at, y, high }) => ({
    at,
    top: y + high,
  }));
  const boxes = new Map<string, THREE.Box3>();
  for (const o of w.groep.children) {
    const name: unknown = o.userData.sight;
    if (typeof name !== 'string' || o.userData.drawnFor) continue;
    boxes.set(name, (boxes.get(name) ?? new THREE.Box3()).expandByObject(o));
  }
  /** the lowest angle (tangent) over the houses toward a point */
  const over = (x: number, y: number, z: number, tx: number, tz: number): number => {
    let least = -Infinity;
    for (const { at, top } of houses) {
      const [dx, dz] = [tx - x, tz - z];
      let [t0, t1] = [0, 1];
      for (const [from, way, a, b] of [
        [x, dx, at[0], at[2]],
        [z, dz, at[1], at[3]],
      ]) {
        const [u, v] =
          way === 0 ? [a > from || b < from ? 2 : 0, 1] : [(a - from) / way, (b - from) / way];
        t0 = Math.max(t0, Math.min(u, v));
        t1 = Math.min(t1, Math.max(u, v));
      }
      if (t0 < t1) least = Math.max(least, (top - y) / (t0 * Math.hypot(dx, dz)));
    }
    return least;
  };
  const found = new Map<string, { size: number; time: number }>();
  const every = 5;
  for (const [name, box] of boxes) {
    const best = { size: 0, time: 0 };
    for (let i = 0; i < samples.length; i += every) {
      const s = samples[i];
      const next = samples[(i + 1) % samples.length];
      const y = s.y + EYE;
      const long = Math.hypot(next.x - s.x, next.z - s.z);
      const [fx, fz] = [(next.x - s.x) / long, (next.z - s.z) / long];
      let size = 0;
      // Of something long one sees the part that lies ahead.
      for (const u of [0, 0.15, 0.3, 0.5, 0.7, 0.85, 1])
        for (const v of [0.25, 0.5, 0.75]) {
          const tx = box.min.x + u * (box.max.x - box.min.x);
          const tz = box.min.z + v * (box.max.z - box.min.z);
          const ahead = (tx - s.x) * fx + (tz - s.z) * fz;
          const aside = Math.abs((tx - s.x) * -fz + (tz - s.z) * fx);
          if (ahead < 12 || aside > ahead * HALF * WIDE) continue;
          const far = Math.hypot(tx - s.x, tz - s.z);
          const low = Math.max((box.min.y - y) / far, over(s.x, y, s.z, tx, tz));
          size = Math.max(size, (Math.min((box.max.y - y) / far, HALF) - low) / (2 * HALF));
        }
      best.size = Math.max(best.size, size);
      if (size > 0.015) best.time += (every * totalLength) / samples.length / SPEED;
    }
    found.set(name, best);
  }
  return found;
}

it.each(CITY_IDS)('%s shows its sights to who drives through it', (id) => {
  keuze.kwaliteit = 'laag';
  decorAnim.length = 0;
  const def = circuitById(id);
  let city: CityWorld | undefined;
  const ask = {
    engine: bareEngine(),
    groep: new THREE.Group(),
    path: buildPath(def),
    def,
    theme: themeFor(def.theme),
  };
  const last = { name: 'look', place: (w: CityWorld) => void (city = w) };
  buildWorld(surveyCity, [...CITY_PARTS, last], ask);
  if (!city) throw new Error('no city');
  for (const move of decorAnim) move(20);
  const seen = inView(city);
  if (process.env.SHOW) console.table(Object.fromEntries(seen));
  const hidden = SIGHTS[id].filter((name) => (seen.get(name)?.time ?? 0) < 2);
  expect(hidden).toEqual([]);
  expect(Math.max(...SIGHTS[id].map((name) => seen.get(name)?.size ?? 0))).toBeGreaterThan(0.2);
});
