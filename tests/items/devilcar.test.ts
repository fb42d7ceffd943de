/*
 * Builds a race car with brake lamps and a beam, lets the devil's model be prepared beside it, and
 * switches there and back. After each switch it looks at what the car then shows and compares the
 * two views. The order matters: the car needs its model and group before the devil's is made
 * ready, and only then can they be switched.
 */
import * as THREE from 'three';
import { beforeAll, expect, test } from 'vitest';
import { voegRemlichtenToe } from '../../src/cars/lights/brakelights';
import { maakRaceAuto } from '../../src/cars/racecar';
import { gkDuivelModelKlaar, gkDuivelWissel } from '../../src/items/devil/view/car';
import { setUpRules } from '../../src/layers/step';
import { newRace } from '../../src/race/setup/newrace';
import { circuitById } from '../../src/track/model/circuits';
import { clearCanvas } from '../cars/canvas';
import { bareEngine } from '../world/fixture';

beforeAll(setUpRules);

test('into the devil car and back: lamps, wheels, beams and size are those of the car one sees', () => {
  const engine = bareEngine();
  clearCanvas();
  Object.assign(engine.casters, { standIn: () => {} });
  const race = newRace(circuitById('kust'));
  const [car] = race.cars;
  const own = maakRaceAuto({ isPlayer: true, type: 'gt', color: '#ffffff', look: {} }, null);
  voegRemlichtenToe(own);
  const beam = new THREE.Object3D();
  // The mark by which this bare object passes for a light beam.
  beam.userData.beam = 1;
  car.model = own;
  car.group = new THREE.Group().add(own.body, beam);
  gkDuivelModelKlaar(race, engine);

  const seen = () => {
    const { model } = car;
    if (!model) throw new Error('a car without a model');
    const visible = car.group?.children.filter((o) => o instanceof THREE.Mesh && o.visible);
    // The position is copied as numbers; the beam itself is moved by the next switch, and both
    // views would then show the same place.
    return { model, visible, beam: beam.position.toArray() };
  };
  gkDuivelWissel(race, true);
  const devil = seen();
  expect(devil.model).not.toBe(own);
  expect(devil.visible).toContain(devil.model.body);
  expect(devil.visible).not.toContain(own.body);
  expect(devil.model.wielen.every(({ pivot }) => pivot.visible)).toBe(true);
  expect(devil.model.remlichten[0].parent).toBe(devil.model.body);
  expect(devil.model.lengte).not.toBe(own.lengte);

  gkDuivelWissel(race, false);
  const back = seen();
  expect(back.model).toBe(own);
  // Exactly one visible mesh directly in the group, so nothing of the devil's car is left showing.
  expect(back.visible).toEqual([own.body]);
  // `devil.model` still points to the model switched away from, whose wheels must be hidden one by
  // one.
  expect(devil.model.wielen.some(({ pivot }) => pivot.visible)).toBe(false);
  expect(back.beam).not.toEqual(devil.beam);
});
