/*
 * Checks that a lap saved in the store becomes a ghost car that follows the race clock. The lap
 * has to be written before showGhost, under GHOST_KEY plus the circuit's book name. The movers in
 * decorAnim are then called by hand instead of by a picture loop; that list is shared, so it is
 * emptied first.
 */
import * as THREE from 'three';
import { expect, it } from 'vitest';
import { store } from '../../src/core/base/storage';
import { decorAnim } from '../../src/core/picture/engine';
import { setUpStadium } from '../../src/layers/stadium';
import { setUpRules } from '../../src/layers/step';
import { setState } from '../../src/race/model/state';
import { bookName, GHOST_KEY } from '../../src/race/rules/records';
import { newRace } from '../../src/race/setup/newrace';
import { STAP, update } from '../../src/race/step';
import { showGhost } from '../../src/stadium/view/ghost';
import { ring } from './tracks';

setUpRules();
setUpStadium();

/**
 * Sample k holds the time k / 10 s and x = 3k, so this lap runs at 30 m/s up to x = 117.
 */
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
  // 2.05 s lies halfway between the samples at 2.0 s (x = 60) and 2.1 s (x = 63), which gives
  // 61.5.
  if (drives) expect(ghost.position.x).toBeCloseTo(61.5);
});

it('tells of a faster ghost also when only the last lap was faster', () => {
  const race = newRace(ring({ straight: 20, bend: 20 }));
  let told: boolean | undefined;
  // told stays undefined until scoreRace is called, so the check at the end also fails if the race
  // does not finish.
  race.scoreRace = ({ fasterGhost }) => void (told = fasterGhost);
  Object.assign(race, { countdown: 0, introT: 0, raceTime: 1 });
  const [player] = race.cars;
  Object.assign(player, { model: { body: new THREE.Mesh() }, group: new THREE.Group() });
  store.write(`${GHOST_KEY}${bookName(race.circuitDef)}`, JSON.stringify({ t: 4, p: LAP }));
  decorAnim.length = 0;
  showGhost(race, new THREE.Group());
  setState(race);
  for (; race.raceTime < 3.5; race.raceTime += 0.05) for (const move of decorAnim) move(0);
  // The line lies just ahead, and no picture is drawn any more.
  player.distance = race.path.laps * race.path.totalLength - 0.1;
  player.speed = 40;
  update(STAP);
  expect(told).toBe(true);
});
