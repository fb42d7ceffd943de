import * as THREE from 'three';
import { afterEach, beforeAll, expect, it } from 'vitest';
import { maakRaceAuto } from '../../src/cars/racecar';
import { setUpButtons } from '../../src/layers/buttons';
import { setUpRules } from '../../src/layers/step';
import { keys, letGo } from '../../src/race/controls/held';
import { readInput } from '../../src/race/controls/input';
import { setState } from '../../src/race/model/state';
import type { RaceState } from '../../src/race/model/types';
import { newRace } from '../../src/race/setup/newrace';
import { STAP, update } from '../../src/race/step';
import { autoBeweging } from '../../src/race/view/bodymotion';
import { circuitById } from '../../src/track/model/circuits';
import { sampleAt } from '../../src/track/model/path';
import { clearCanvas } from '../cars/canvas';
import { bareEngine } from '../world/fixture';

beforeAll(() => {
  clearCanvas();
  bareEngine();
  setUpRules();
  setUpButtons();
});
afterEach(letGo);

/** The player's car, in motion on the track, with its whole model. */
function driving(id: string, type = 'gt'): RaceState {
  const race = newRace(circuitById(id), { readInput });
  const [car] = race.cars;
  car.type = type;
  race.cars.length = 1;
  race.introT = 0;
  race.countdown = 0;
  race.camMode = 'chase';
  setState(race);
  car.model = maakRaceAuto(car, null);
  car.group = new THREE.Group().add(car.model.body, ...car.model.wielen.map((w) => w.pivot));
  drive(race, 1.5);
  return race;
}

/** Drives with these keys, and puts the car where one then sees it. */
function drive(race: RaceState, seconds: number, ...held: string[]): THREE.Vector3 {
  const [car] = race.cars;
  letGo();
  for (const key of ['ArrowUp', ...held]) keys.add(key);
  for (let t = 0; t < seconds; t += STAP) update(STAP);
  race.kind.place(car);
  autoBeweging(race, car, 0, 1 / 60);
  car.group?.updateMatrixWorld(true);
  return car.group?.position.clone() ?? new THREE.Vector3();
}

const middle = (objects: THREE.Object3D[]): THREE.Vector3 =>
  objects
    .reduce((sum, o) => sum.add(o.getWorldPosition(new THREE.Vector3())), new THREE.Vector3())
    .divideScalar(objects.length);

it.each(['kust', 'stad-ny', 'stunt-1'])('on %s one sees the car drive as it is steered', (id) => {
  const race = driving(id);
  const [car] = race.cars;
  const wheels = car.model?.wielen ?? [];
  const pivots = (front: boolean) => wheels.filter((w) => w.front === front).map((w) => w.pivot);

  // On the road, nose ahead.
  const from = drive(race, STAP);
  const tyres = new THREE.Box3();
  for (const { spin } of wheels) tyres.expandByObject(spin);
  expect(Math.abs(tyres.min.y - sampleAt(race.path, car.distance).y)).toBeLessThan(0.25);
  const way = drive(race, 0.2).sub(from).normalize();
  const nose = middle(pivots(true))
    .sub(middle(pivots(false)))
    .normalize();
  expect(nose.dot(way)).toBeGreaterThan(0.98);

  // The camera stands behind it and looks along.
  const at = drive(race, STAP);
  const pose = race.kind.camera(race, car);
  const eye = new THREE.Vector3(...pose.eye);
  const look = new THREE.Vector3(...pose.target).sub(eye).normalize();
  expect(eye.clone().sub(at).dot(nose)).toBeLessThan(-3);
  expect(look.dot(nose)).toBeGreaterThan(0.9);
  expect(eye.y - at.y).toBeGreaterThan(1.5);
  expect(eye.y - at.y).toBeLessThan(5);

  // The right arrow turns car and front wheels to the right of the picture.
  const right = look
    .clone()
    .cross(new THREE.Vector3(...pose.up))
    .normalize();
  drive(race, 0.3, 'ArrowRight');
  const rolls = (pivot: THREE.Object3D) =>
    new THREE.Vector3(0, 0, 1).transformDirection(pivot.matrixWorld).dot(right);
  const straight = rolls(pivots(false)[0]);
  expect(straight).toBeGreaterThan(0.01);
  for (const pivot of pivots(true)) expect(rolls(pivot)).toBeGreaterThan(straight + 0.05);
});

it('a body that leans over a wheel presses it down before that comes through its wing', () => {
  /** How far a wheel comes up into the body in a bend, at most (m). */
  const into = (room: number): number => {
    const race = driving('kust');
    const { model } = race.cars[0];
    if (!model) throw new Error('no car');
    model.room = room;
    let most = 0;
    for (let k = 0; k < 40; k++) {
      drive(race, 1 / 60, 'ArrowLeft');
      for (const { pivot } of model.wielen) {
        const hub = new THREE.Vector3(pivot.position.x, 0.42, pivot.position.z);
        most = Math.max(most, pivot.position.y - hub.applyMatrix4(model.body.matrix).y);
      }
    }
    return most;
  };
  const free = into(Infinity);
  expect(free).toBeGreaterThan(0.05);
  expect(into(free - 0.02)).toBeCloseTo(free - 0.02, 2);
});

it('a car close to the road brakes hard without dipping into it', () => {
  const race = driving('kust', 'formule');
  const { model } = race.cars[0];
  if (!model) throw new Error('no car');
  const { body } = model;
  const place = body.geometry.attributes.position;
  const p = new THREE.Vector3();
  let lowest = Infinity;
  let dives = 0;
  for (let k = 0; k < 40; k++) {
    drive(race, 1 / 60, 'ArrowDown');
    dives = Math.max(dives, body.rotation.x);
    for (let i = 0; i < place.count; i++)
      lowest = Math.min(lowest, p.fromBufferAttribute(place, i).applyMatrix4(body.matrix).y);
  }
  expect(dives).toBeGreaterThan(0.01);
  expect(lowest).toBeGreaterThan(0);
});
