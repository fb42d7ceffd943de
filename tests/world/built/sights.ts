/** What one sees from the road, and in the mirrors. */
import * as THREE from 'three';
import { expect } from 'vitest';
import type { CityWorld } from '../../../src/city/base/site';
import { decorAnim, showFor } from '../../../src/core/picture/engine';
import { CITY_IDS, type CityId } from '../../../src/data/cities';
import { ROAD_EDGE } from '../../../src/track/model/circuits';
import { sampleAt } from '../../../src/track/model/path';
import { inView } from '../inview';
import type { Check } from './check';

/** Beyond this (m) nobody knows a thing; in cities the sights are larger. */
const FARTHEST = { circuit: 600, city: 1200 };

/** By circuit, what one must see of its festival from the road. */
const FESTIVALS: Readonly<Record<string, readonly string[]>> = {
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

/** What one must see from the road in each city. */
const CITY_SIGHTS: Record<CityId, readonly string[]> = {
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

/**
 * On the night circuit: names, and the metres after the start at which one looks between houses at so
 * much of their height.
 */
const AT_NIGHT = [
  ['lady in her pond', 1100, 0.8],
  ['ballpark', 1390, 0.6],
] as const;

/**
 * Each check names the level and the circuits it runs for. The runner builds one world per circuit
 * and level and hands the same one to every check there, so a look that moves or turns something
 * leaves it that way for the next. The casts to CityWorld hold because those checks are limited to
 * CITY_IDS.
 */
export const SIGHTS: readonly Check[] = [
  {
    name: 'has a pit building with its doors to the road, and no house in it',
    level: 'laag',
    of: CITY_IDS,
    look(w) {
      const { L, groep, site } = w as CityWorld;
      const pit = groep.children.find((o) => o.userData.part === 'pit building');
      if (!pit) throw new Error('no pit building');
      // Turns a point in the building's own axes into a world point, since the houses and the road
      // are known in world metres.
      const at = (x: number, z: number) => pit.localToWorld(new THREE.Vector3(x, 0, z));
      const inside: string[] = [];
      // Twenty points of the floor, 48 m along the building and 14 m deep, are held against each
      // house. A house is a rectangle x0, z0, x1, z1 along the world axes, so its rounded corners
      // in the failure tell where it stands.
      for (const x of [-24, -12, 0, 12, 24])
        for (const z of [-9, -5, 0, 5]) {
          const p = at(x, z);
          for (const { at: house } of site.sights?.houses ?? [])
            if (p.x > house[0] && p.x < house[2] && p.z > house[1] && p.z < house[3])
              inside.push(house.map(Math.round).join());
        }
      expect(inside).toEqual([]);
      // The doors are on the side of negative z, so a point 5 m that way must be nearer to the
      // road than one 5 m the other way.
      const road = (z: number) => L.idx(at(0, z).x, at(0, z).z, 80).d;
      expect(road(-5)).toBeLessThan(road(5));
    },
  },
  {
    name: 'shows its festival to who drives there',
    level: 'laag',
    of: Object.keys(FESTIVALS),
    look(w) {
      const mine = FESTIVALS[w.def.id];
      // Puts everything that moves at the same moment, so that the outcome doesn't depend on when
      // the check runs.
      for (const move of decorAnim) move(20);
      const seen = inView(w, [], FARTHEST.circuit);
      if (process.env.SHOW) console.log(w.def.id, JSON.stringify([...seen]));
      // A sight that was never seen counts as 0 and fails as well; a time of exactly 2 is enough.
      expect(mine.filter((name) => (seen.get(name)?.time ?? 0) < 2)).toEqual([]);

      const box = new THREE.Box3();
      const onRoad = w.groep.children.filter((o) => {
        const name: unknown = o.userData.sight;
        if (typeof name !== 'string' || !mine.includes(name) || !(o instanceof THREE.Group))
          return false;
        box.setFromObject(o);
        // From here on only the ground plan matters: with the bottom at -1e4 the height test below
        // merely asks that the top stays under 1e4. Something high over the road would therefore
        // count as standing on it, and the air show is left out by name.
        box.min.y = -1e4;
        const { min, max } = box;
        return (
          max.y < min.y + 2e4 &&
          name !== 'air show' &&
          w.path.samples.some(({ x, z }) => {
            // Distance from a road point to the box, 0 along an axis where the point lies within
            // it. With a box from x = 10 to 20 and a point at x = 4 beside it, dx is 6 and dz 0,
            // so the box is 6 m away.
            const [dx, dz] = [Math.max(min.x - x, x - max.x, 0), Math.max(min.z - z, z - max.z, 0)];
            return Math.hypot(dx, dz) < ROAD_EDGE;
          })
        );
      });
      expect(onRoad.map((o) => o.userData.sight)).toEqual([]);
    },
  },
  {
    name: 'shows its sights to who drives through it',
    level: 'laag',
    of: CITY_IDS,
    look(w) {
      const mine = CITY_SIGHTS[w.def.id as CityId];
      for (const move of decorAnim) move(20);
      const seen = inView(w, (w as CityWorld).site.sights?.houses, FARTHEST.city);
      if (process.env.SHOW) console.table(Object.fromEntries(seen));
      expect(mine.filter((name) => (seen.get(name)?.time ?? 0) < 2)).toEqual([]);
      // Being seen isn't enough for a city: at least one of its sights must also appear larger
      // than 0.2.
      expect(Math.max(...mine.map((name) => seen.get(name)?.size ?? 0))).toBeGreaterThan(0.2);
    },
  },
  {
    name: 'shows the screens at its start between the houses',
    level: 'laag',
    of: CITY_IDS,
    look(w) {
      const houses = [...((w as CityWorld).site.sights?.houses ?? [])];
      // Without houses nothing could hide a screen, and the check would pass without having looked
      // at anything.
      expect(houses.length).toBeGreaterThan(50);
      // One from the grid, the other from before it.
      const hidden = [-34, -130].filter((from, nr) => {
        // The place in the list picks the screen: the eye at -34 looks at screen 0, the one at
        // -130 at screen 1.
        const eye = sampleAt(w.path, from);
        const { x, y, z, kind } = w.common.screens[nr];
        // Walks the line of sight in 99 steps, at 0.01 to 0.99 of its length, so neither the eye
        // nor the screen itself is tested.
        return Array.from({ length: 99 }, (_, k) => (k + 1) / 100).some((f) => {
          const px = eye.x + (x - eye.x) * f;
          const pz = eye.z + (z - eye.z) * f;
          // Height of the line at this step, from 3 m above the road to the middle of the screen.
          // With the road at 0, a screen at 10 and its middle 5 higher, halfway gives 3 + 12 * 0.5
          // = 9.
          const up = eye.y + 3 + (y + kind.middle - eye.y - 3) * f;
          return houses.some(
            ({ at: [x0, z0, x1, z1], y: foot, high }) =>
              px > x0 && px < x1 && pz > z0 && pz < z1 && up < foot + high,
          );
        });
      });
      expect(hidden).toEqual([]);
    },
  },
  {
    name: 'shows its sights between the houses',
    level: 'laag',
    of: ['nacht'],
    look({ groep, path }) {
      for (const [name, after, up] of AT_NIGHT) {
        const box = new THREE.Box3();
        // A sight may consist of several children with the same name; the box takes in them all.
        for (const o of groep.children) if (o.userData.sight === name) box.expandByObject(o);
        const { x, y, z } = sampleAt(path, after);
        const eye = new THREE.Vector3(x, y + 3.2, z);
        // Aims at the middle of the ground plan, at the given share of the height: a box from 0 to
        // 50 m with 0.8 is looked at 40 m up.
        const at = box
          .getCenter(new THREE.Vector3())
          .setY(THREE.MathUtils.lerp(box.min.y, box.max.y, up));
        const ray = new THREE.Raycaster(eye, at.sub(eye).normalize());
        // Sprites can only be hit by a ray that knows its camera, because they turn towards it.
        ray.camera = new THREE.PerspectiveCamera();
        let seen: THREE.Object3D | null = ray.intersectObjects(groep.children)[0]?.object ?? null;
        // The ray hits some inner mesh, while the name is on the direct child of the world's
        // group, so this climbs until it gets there. A ray that hits nothing leaves null and fails
        // below.
        while (seen && seen.parent !== groep) seen = seen.parent;
        expect(seen?.userData.sight).toBe(name);
      }
    },
  },
  {
    name: 'has boats that sail into no rock',
    level: 'laag',
    of: ['stad-rio'],
    look({ groep }) {
      const boats = groep.children.find(({ userData }) => userData.part === 'boats');
      // The movement is found by the name of its function, so renaming that function makes this
      // check throw.
      const sail = decorAnim.find(({ name }) => name === 'sailingBoats');
      if (!(boats instanceof THREE.InstancedMesh) || !sail) throw new Error('no boats');
      const solid: THREE.Mesh[] = [];
      groep.traverse((o) => {
        if (o instanceof THREE.Mesh && !o.userData.drawnFor) solid.push(o);
      });
      const down = new THREE.Raycaster();
      down.ray.direction.set(0, -1, 0);
      const matrix = new THREE.Matrix4();
      const hits: string[] = [];
      // Twenty moments, from 0 to 570. The boats must be moved first, as their matrices are read
      // right after.
      for (let t = 0; t < 600; t += 30) {
        sail(t);
        for (let k = 0; k < boats.count; k++) {
          boats.getMatrixAt(k, matrix);
          // Looks straight down on the boat's place from 500 m up, so that rock above the boat is
          // found too.
          down.ray.origin.setFromMatrixPosition(matrix).setY(500);
          // The list already holds the meshes of all depths; searching their children again would
          // report hits twice. Surfaces up to 1 m high don't count as rock.
          for (const { point, object } of down.intersectObjects(solid, false))
            if (point.y > 1)
              hits.push(`${object.userData.sight} ${point.toArray().map(Math.round)}`);
        }
      }
      expect(hits).toEqual([]);
    },
  },
  {
    name: 'shows in a mirror what stands behind the race camera',
    level: 'middel',
    of: ['nacht'],
    look({ engine, groep, path }) {
      const { x, y, z, heading } = path.samples[0];
      const [fx, fz] = [Math.cos(heading), Math.sin(heading)];
      const camera = new THREE.PerspectiveCamera(60, 1, 1, 2000);
      camera.position.set(x, y + 2, z);
      const place = new THREE.Matrix4();

      /** Copies drawn more than 150 m behind the start. */
      const behind = (way: 1 | -1): number => {
        // Looks level along the road for 1 and back along it for -1, from the same place.
        camera.lookAt(x + way * fx, y + 2, z + way * fz);
        // Must follow the turn of the camera, for the copies counted below are the ones chosen for
        // this view.
        showFor(engine, camera);
        let count = 0;
        groep.traverseVisible((o) => {
          if (!(o instanceof THREE.InstancedMesh) || !o.userData.drawnFor) return;
          for (let k = 0; k < o.count; k++) {
            o.getMatrixAt(k, place);
            const { elements: m } = place;
            // Distance along the driving direction, negative behind the start. With a heading of 0
            // and the start at x = 0, a copy at x = -200 gives -200 and counts, one at x = -100
            // doesn't.
            if ((m[12] - x) * fx + (m[14] - z) * fz < -150) count++;
          }
        });
        return count;
      };
      // Both halves are needed: the first shows that copies behind a camera are left out, the
      // second that there are copies to bring back once it turns.
      expect(behind(1)).toBe(0);
      expect(behind(-1)).toBeGreaterThan(20);
    },
  },
];
