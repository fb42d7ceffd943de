import * as THREE from 'three';
import { expect, it } from 'vitest';
import { keuze } from '../../src/core/base/settings';
import { leaveOut, partsOf } from '../../src/films/leaveout';
import { buildPodium, inviteCrowd, PLEKKEN, showPodium } from '../../src/films/podium';
import { setUpRules } from '../../src/layers/step';
import { setState } from '../../src/race/model/state';
import { newRace } from '../../src/race/setup/newrace';
import { circuitById } from '../../src/track/model/circuits';
import { RAIL } from '../../src/track/model/roadtables';
import { PAPER_FLAGS } from '../../src/world/routes/bunting';
import { bareEngine } from '../world/fixture';

setUpRules();

it('brings the first three onto their blocks, and leaves everything as it stood', () => {
  const race = newRace(circuitById('nacht'));
  setState(race);
  keuze.kwaliteit = 'laag';
  const e = bareEngine();
  race.cars.forEach((car, k) => {
    car.group = new THREE.Group();
    car.group.position.set(4 * k, 0, 9);
    Object.assign(car, { finished: true, finishTime: 90 - k });
  });
  const walls = new THREE.Group().add(new THREE.Mesh());
  walls.userData.part = 'tyre walls';
  const items = new THREE.Group();
  items.name = 'items';
  const flags = [0, 150].map((z) => {
    const village = new THREE.Object3D();
    village.name = PAPER_FLAGS;
    village.position.z = z;
    return village;
  });
  e.raceGroup.add(...race.cars.flatMap(({ group }) => group ?? []), walls, items, ...flags);

  const picture = (): unknown[] => {
    const list: unknown[] = [];
    e.raceGroup.traverse(({ uuid, visible, layers, position, quaternion, scale }) => {
      const place = [...position.toArray(), ...quaternion.toArray(), ...scale.toArray()];
      list.push([uuid, visible, layers.mask, place]);
    });
    return list;
  };
  const before = picture();
  const podium = buildPodium(race, e);
  inviteCrowd(podium, e);
  showPodium(podium, race, e);
  const partsBack = leaveOut(partsOf(e, ['tyre walls']));

  const { x, y, z } = podium.group.position;
  // Each block is one that a driver climbs, the winner's the highest.
  expect(PLEKKEN.map(({ h }) => h > 0.5 && h < 3)).toEqual([true, true, true]);
  expect(PLEKKEN[0].h).toBeGreaterThan(Math.max(PLEKKEN[1].h, PLEKKEN[2].h));

  // Stage and audience have their place between the guardrails.
  const reach = podium.group.children.map((o) => {
    if (!(o instanceof THREE.Mesh)) return 0;
    const { min, max } = new THREE.Box3().setFromBufferAttribute(o.geometry.attributes.position);
    return Math.max(-min.x, max.x);
  });
  expect(Math.max(...reach)).toBeGreaterThan(10);
  expect(Math.max(...reach)).toBeLessThan(RAIL + 0.4);

  const road = Math.min(...race.path.samples.map((s) => Math.hypot(s.x - x, s.y - y, s.z - z)));
  expect(road).toBeLessThan(1.5);
  expect(podium.cars).toEqual([race.cars[5], race.cars[4], race.cars[3]]);
  podium.cars.forEach(({ group }, nr) => {
    const { x, h } = PLEKKEN[nr];
    const at = podium.group.worldToLocal(group?.position.clone() ?? new THREE.Vector3());
    expect([at.x, at.y]).toEqual([expect.closeTo(x, 3), expect.closeTo(h + 0.17, 3)]);
  });
  expect([items, ...flags, race.cars[0].group].map((o) => o?.visible)).toEqual(
    Array(4).fill(false),
  );
  expect(walls.children[0].layers.mask).toBe(0);

  podium.strike();
  partsBack();
  expect(picture()).toEqual(before);
});
