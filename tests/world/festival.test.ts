/*
 * Builds a whole world for each circuit in the table and looks at its festival in two ways. A
 * drive along the road must show every named sight for long enough, and none of the groups that
 * carry those names may stand on the road. The animations are put at one moment first, so both
 * look at the same scene.
 */
import * as THREE from 'three';
import { expect, it } from 'vitest';
import { decorAnim } from '../../src/core/picture/engine';
import { ROAD_EDGE } from '../../src/track/model/circuits';
import { bouw } from './fixture';
import { inView } from './inview';

/** By circuit, what one must see of its festival from the road. */
const SIGHTS: Readonly<Record<string, readonly string[]>> = {
  nurburgring: ['castle', 'party tent'],
  'gp-nurburgring': ['castle', 'party tent'],
  'gp-spa': ['party tent'],
  'gp-monza': ['old banking', 'villa'],
  'gp-silverstone': ['air show'],
  'gp-zandvoort': ['party tent'],
  'gp-monaco': ['casino'],
  kust: ['lighthouse'],
  berg: ['ski lift'],
  duin: ['sand sculpture'],
  ijsland: ['volcano', 'longship', 'icebergs', 'geysers'],
  'w-mexico': ['party tent', 'piñatas'],
  'w-boer': ['party tent'],
  'w-kust': ['party tent'],
};

it.each(Object.keys(SIGHTS))('%s shows its festival to who drives there', (id) => {
  const w = bouw(id);
  for (const move of decorAnim) move(20);
  const seen = inView(w, [], 600);
  if (process.env.SHOW) console.log(id, JSON.stringify([...seen]));
  // What remains are the names seen too briefly or not at all, so a failure says which sight is
  // lost.
  expect(SIGHTS[id].filter((name) => (seen.get(name)?.time ?? 0) < 2)).toEqual([]);

  const box = new THREE.Box3();
  const onRoad = w.groep.children.filter((o) => {
    const name: unknown = o.userData.sight;
    if (typeof name !== 'string' || !SIGHTS[id].includes(name) || !(o instanceof THREE.Group))
      return false;
    box.setFromObject(o);
    box.min.y = -1e4;
    const { min, max } = box;
    return (
      max.y < min.y + 2e4 &&
      name !== 'air show' &&
      w.path.samples.some(({ x, z }) => {
        // Both are 0 for a road point inside the box, which then counts as on the road.
        const [dx, dz] = [Math.max(min.x - x, x - max.x, 0), Math.max(min.z - z, z - max.z, 0)];
        return Math.hypot(dx, dz) < ROAD_EDGE;
      })
    );
  });
  expect(onRoad.map((o) => o.userData.sight)).toEqual([]);
});
