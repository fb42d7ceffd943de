/*
 * Checks that the surroundings are captured for the paint's reflection while the cars are hidden,
 * and that the cars are visible again once that is done. A fake renderer notes at each render call
 * whether a car can be seen, and a function pushed on the shared sights list notes the same into
 * the same array.
 */
import * as THREE from 'three';
import { expect, it } from 'vitest';
import { keuze } from '../../src/core/base/settings';
import { type Engine, sights } from '../../src/core/picture/engine';
import type { RaceState } from '../../src/race/model/types';
import { autoReflectie, mirrorPlace } from '../../src/race/view/reflections';
import { circuitById } from '../../src/track/model/circuits';
import { buildPath, sampleAt } from '../../src/track/model/path';

it('the paint mirrors the grid, and not the cars that nobody has put there yet', async () => {
  keuze.kwaliteit = 'hoog';
  const path = buildPath(circuitById('kust'));
  const cars = [-30, -22, -14].map((distance) => ({ distance, group: new THREE.Group() }));
  const scene = new THREE.Scene().add(...cars.map(({ group }) => group));
  const inSight: boolean[] = [];
  const renderer = {
    coordinateSystem: THREE.WebGLCoordinateSystem,
    shadowMap: {},
    getRenderTarget: () => null,
    setRenderTarget: () => {},
    clear: () => {},
    render: () => inSight.push(cars.some(({ group }) => group.visible)),
  };
  const engine = { renderer, scene, sky: null, sunSprite: new THREE.Sprite(), _brokken: [] };
  const race = { cars, path, theme: {} } as unknown as RaceState;
  // What is drawn for all cars together goes by the cars that are there.
  sights.push(() => inSight.push(cars.some(({ group }) => group.visible)));
  // Filtering the faces takes a graphics card.
  await autoReflectie(race, engine as unknown as Engine).catch(() => {});
  // Fewer than twelve notes would fail as well, so the test cannot pass when nothing was drawn.
  expect(inSight.slice(0, 12)).toEqual(Array(12).fill(false));
  // -30 is the distance of the first car, so the reflection has to be taken from its place.
  const { x, z } = sampleAt(path, -30);
  expect(mirrorPlace()).toMatchObject({ x, z });
  expect(cars.every(({ group }) => group.visible)).toBe(true);
});
