/*
 * Checks the view from the driver's seat: what is shown while a picture is taken, how the steering
 * wheel turns and where the eye is. raceInSeat builds a car of empty meshes with a seat in it,
 * seatRig gives the eye and its direction, and drawSeated swaps body and seat around a draw
 * function. Each test makes its own race.
 */
import * as THREE from 'three';
import { beforeAll, expect, test, vi } from 'vitest';
import { FIRE } from '../../src/cars/wheels/wheellod';
import { setUpRules } from '../../src/layers/step';
import type { RaceState } from '../../src/race/model/types';
import { newRace } from '../../src/race/setup/newrace';
import { buildSeat, drawSeated, seatRig } from '../../src/race/view/seat';
import { circuitById } from '../../src/track/model/circuits';
import { bareEngine } from '../world/fixture';

// Replaces only engine and keeps the module's other exports. Vitest moves this call above the
// imports, so the modules under test get the replacement too.
vi.mock('../../src/core/picture/engine', async (original) => ({
  ...(await original<object>()),
  engine: { envRT: null },
}));

beforeAll(() => {
  bareEngine();
  setUpRules();
});

/** A race whose player sits in a bare body with a badge and a fire. */
function raceInSeat(): { race: RaceState; body: THREE.Mesh; fire: THREE.Mesh } {
  const race = newRace(circuitById('kust'));
  const [car] = race.cars;
  const body = new THREE.Mesh();
  const fire = new THREE.Mesh();
  fire.name = FIRE;
  body.add(new THREE.Mesh(), fire);
  const disc = { emissiveIntensity: 0 };
  car.model = { body, wielen: [], schijfMat: disc, remlichten: [], lengte: 4, breedte: 2 };
  car.group = new THREE.Group().add(body);
  race.camMode = 'cockpit';
  buildSeat(race, car);
  return { race, body, fire };
}

test('the body is hidden only while a picture is taken from the seat, its fire never', () => {
  const { race, body, fire } = raceInSeat();
  const inside = race.cars[0].cockpit?.groep;
  // Three facts in a row: the seat is visible, the body is visible, the fire hangs in the seat.
  // They are read anew at each call.
  const shown = (): unknown[] => [inside?.visible, body.visible, fire.parent === inside];
  expect(seatRig(race)).not.toBeNull();
  expect(shown()).toEqual([false, true, false]);
  let during: unknown[] = [];
  const draw = () => {
    during = shown();
    // Failing halfway shows that body, seat and fire are put back even when drawing throws.
    throw new Error('the card is lost');
  };
  expect(() => drawSeated(race, 1, draw)).toThrow('the card is lost');
  // The fire has moved from the body to the seat, as it would otherwise vanish with its hidden
  // parent.
  expect(during).toEqual([true, false, true]);
  expect(shown()).toEqual([false, true, false]);
  expect(fire.parent).toBe(body);

  race.camMode = 'chase';
  expect(seatRig(race)).toBeNull();
  drawSeated(race, 1, () => void (during = shown()));
  expect(during).toEqual([false, true, false]);
});

test('steering right turns the top of the wheel to the driver’s right', () => {
  const { race } = raceInSeat();
  const [car] = race.cars;
  const rim = (): number => {
    // Needed before measuring, because this call turns the wheel to the car's present steer.
    seatRig(race);
    const wheel = car.cockpit!.stuur;
    wheel.updateWorldMatrix(true, false);
    // Follows a point 0.15 above the wheel's centre into the world; its x tells to which side the
    // top has turned.
    return new THREE.Vector3(0, 0.15, 0).applyMatrix4(wheel.matrixWorld).x;
  };
  const straight = rim();
  car.steer = 0.5;
  // The car's x points to its left.
  expect(rim()).toBeLessThan(straight - 0.02);
});

test('in a loop the driver hangs head down, and a truck drawn smaller has a lower eye', () => {
  const { race } = raceInSeat();
  const [car] = race.cars;
  race.path = { ...race.path, open: true };
  const high = seatRig(race)?.eye[1] ?? 0;
  // The eye has to shrink along with the group: 0.76 of the height it had at full size.
  car.group?.scale.setScalar(0.76);
  expect((seatRig(race)?.eye[1] ?? 0) / high).toBeCloseTo(0.76, 1);
  // Half a turn about the length of the car points up downwards and brings the eye below the
  // group's origin.
  car.group?.rotation.set(0, 0, Math.PI);
  const pose = seatRig(race);
  expect(pose?.up[1]).toBeCloseTo(-1);
  expect(pose?.eye[1]).toBeLessThan(0);
});
