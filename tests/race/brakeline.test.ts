import * as THREE from 'three';
import { expect, it } from 'vitest';
import { setUpRules } from '../../src/layers/step';
import { carStats, statsToPhysics, typePhys } from '../../src/race/model/cartypes';
import { gk219Kies } from '../../src/race/model/handling';
import { newRace } from '../../src/race/setup/newrace';
import { giveTempo } from '../../src/race/step';
import { computeBrakeLine, lineColour, maakRemlijn } from '../../src/race/view/brakeline';
import { circuitById } from '../../src/track/model/circuits';
import { buildPath } from '../../src/track/model/path';

setUpRules();

const phys = typePhys(statsToPhysics(carStats()), 'gt', carStats());

it('asks for no more braking between two points than the car can do, over the line too', () => {
  const { limiet, stap } = computeBrakeLine(buildPath(circuitById('nacht')), phys);
  const n = limiet.length;
  for (let i = 0; i < n; i++) {
    const deceleration = (limiet[i] ** 2 - limiet[(i + 1) % n] ** 2) / (2 * stap);
    expect(deceleration).toBeLessThan(phys.brake * 1.4);
  }
  expect(Math.min(...limiet)).toBeLessThan(phys.maxSpeed);
});

it('asks for braking earlier in the rain', () => {
  const path = buildPath(circuitById('berg'));
  const wet = { ...phys, grip: phys.grip * 0.86, brake: phys.brake * 0.84 };
  const sum = (p: typeof phys) =>
    computeBrakeLine(path, p).limiet.reduce((a, b) => a + Math.min(b, 99), 0);
  expect(sum(wet)).toBeLessThan(sum(phys));
});

it.each([
  [999, 40, null],
  [30, 33, 'red'],
  [30, 28, 'yellow'],
  [30, 20, 'green'],
])('where %d m/s is allowed, %d m/s shows %s', (limiet, speed, colour) => {
  const c = lineColour(limiet, speed, 50);
  const name = c && (c[0] < 0.5 ? 'green' : c[1] > 0.5 ? 'yellow' : 'red');
  expect(name).toBe(colour);
});

it('follows the handling that is chosen in the pause', () => {
  const brakeLine = (): (() => string) => {
    const race = newRace(circuitById('berg'));
    const group = new THREE.Group();
    maakRemlijn(race, group);
    // As the first step does.
    giveTempo(race);
    const mesh = group.children[0] as THREE.Mesh;
    return () =>
      Array.from({ length: 40 }, (_, k) => {
        Object.assign(race.cars[0], { distance: 50 * k, speed: 40 });
        Reflect.apply(mesh.onBeforeRender, mesh, []);
        return String(mesh.geometry.attributes.color.array);
      }).join();
  };
  gk219Kies('arcade');
  const old = brakeLine();
  const before = old();
  gk219Kies('drift');
  expect(old()).toBe(brakeLine()());
  expect(old()).not.toBe(before);
  gk219Kies('race');
});
