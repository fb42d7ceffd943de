import * as THREE from 'three';
import { expect, it } from 'vitest';
import { store } from '../../src/core/base/storage';
import { decorAnim } from '../../src/core/picture/engine';
import { setUpStadium } from '../../src/layers/stadium';
import { bookName, GHOST_KEY } from '../../src/race/rules/records';
import { newRace } from '../../src/race/setup/newrace';
import { showGhost } from '../../src/stadium/view/ghost';
import { ring } from './tracks';

setUpStadium();

const LAP = Array.from({ length: 40 }, (_, k) => [k / 10, 3 * k, 0, 0, 0, 0, 0, 1]);

it.each([
  ['a lap', LAP, true],
  ['a lap with a hole', [...LAP, [4, 120, null, 0, 0, 0, 0, 1]], false],
  ['anything else', 'lap', false],
])('lets %s drive along as it should', (_, p, drives) => {
  const race = newRace(ring({ straight: 20, bend: 20 }));
  Object.assign(race, { countdown: 0, raceTime: 2.05 });
  const body = new THREE.Mesh();
  Object.assign(race.cars[0], { model: { body }, group: new THREE.Group() });
  store.write(`${GHOST_KEY}${bookName(race.circuitDef)}`, JSON.stringify({ t: 4, p }));
  const world = new THREE.Group();
  decorAnim.length = 0;
  showGhost(race, world);
  for (let frame = 0; frame < 2; frame++) for (const move of decorAnim) move(0);
  const [ghost] = world.children;
  expect(ghost.visible).toBe(drives);
  if (drives) expect(ghost.position.x).toBeCloseTo(61.5);
});
