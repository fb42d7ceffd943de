/*
 * Checks that drivers really get to see the landmarks. For the cities it builds the whole world,
 * catches the finished CityWorld in an extra last part, and lets inView report by name how long
 * and how large each sight shows. For the night circuit it sends one ray from a driver's eye and
 * looks at what is hit first.
 */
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
import { buildPath, sampleAt } from '../../src/track/model/path';
import { themeFor } from '../../src/track/model/themes';
import { buildWorld } from '../../src/world/build';
import { bareEngine, bouw } from '../world/fixture';
import { inView } from '../world/inview';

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
  'stad-dubai': ['golden frame', 'sail hotel', 'dunes'],
  'stad-rio': ['statue on its mountain', 'sugarloaf', 'beach sports', 'ball monument', 'stadium'],
};

it.each(CITY_IDS)('%s shows its sights to who drives through it', (id) => {
  keuze.kwaliteit = 'laag';
  // decorAnim is shared by all worlds built in this process. Emptying it keeps the animations of
  // the previous city out of the loop below.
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
  // Placed after all other parts, so the city it hands over is complete.
  const last = { name: 'look', place: (w: CityWorld) => void (city = w) };
  buildWorld(surveyCity, [...CITY_PARTS, last], ask);
  if (!city) throw new Error('no city');
  // Puts everything that moves in its place for second 20 before the view is measured.
  for (const move of decorAnim) move(20);
  const seen = inView(city, city.site.sights?.houses);
  if (process.env.SHOW) console.table(Object.fromEntries(seen));
  // A name that inView doesn't know counts as 0 seconds, so a misspelt or unbuilt sight fails as a
  // hidden one does.
  const hidden = SIGHTS[id].filter((name) => (seen.get(name)?.time ?? 0) < 2);
  expect(hidden).toEqual([]);
  // One large sight per city is enough; the others only have to be seen long enough.
  expect(Math.max(...SIGHTS[id].map((name) => seen.get(name)?.size ?? 0))).toBeGreaterThan(0.2);
});

/** Names, and the metres after the start at which one looks between houses at so much of their height. */
it.each([
  ['lady in her pond', 1100, 0.8],
  ['ballpark', 1390, 0.6],
])('who drives toward the %s on the night circuit sees it', (name, after, up) => {
  const { groep, path } = bouw('nacht');
  const box = new THREE.Box3();
  for (const o of groep.children) if (o.userData.sight === name) box.expandByObject(o);
  const { x, y, z } = sampleAt(path, after);
  const eye = new THREE.Vector3(x, y + 3.2, z);
  const at = box
    .getCenter(new THREE.Vector3())
    .setY(THREE.MathUtils.lerp(box.min.y, box.max.y, up));
  const ray = new THREE.Raycaster(eye, at.sub(eye).normalize());
  // Three.js needs a camera on the raycaster as soon as the ray meets a sprite.
  ray.camera = new THREE.PerspectiveCamera();
  let seen: THREE.Object3D | null = ray.intersectObjects(groep.children)[0]?.object ?? null;
  // The ray hits some inner mesh, while the name sits on the direct child of the group, so this
  // climbs up to that child.
  while (seen && seen.parent !== groep) seen = seen.parent;
  expect(seen?.userData.sight).toBe(name);
});
