import { expect, it, vi } from 'vitest';
import { planTitle } from '../../src/films/flightpath';
import { buildFilm, filmRig, startCircuitFilm } from '../../src/films/flyover';
import { setUpRules } from '../../src/layers/step';
import { setState } from '../../src/race/model/state';
import type { CameraPose } from '../../src/race/model/types';
import { newRace } from '../../src/race/setup/newrace';
import { stuntCircuits } from '../../src/stunt/circuits';
import { circuitById } from '../../src/track/model/circuits';
import { bareEngine } from '../world/fixture';

setUpRules();

it.each(['kust', 'gp-monaco', 'berg'])('flies over %s into the race’s own picture', (id) => {
  vi.stubGlobal('window', {});
  const race = newRace(circuitById(id));
  setState(race);
  race._dt = 1 / 30;
  buildFilm(race, bareEngine());
  startCircuitFilm(race);
  const pictures: CameraPose[] = [];
  for (let pose = filmRig(race); pose; pose = filmRig(race)) pictures.push(structuredClone(pose));
  expect(pictures.length / 30).toBeCloseTo(8.4, 1);
  const last = pictures[pictures.length - 1];
  const { eye, target, fov } = race.kind.camera(race, race.cars[0]);
  for (const k of [0, 1, 2]) {
    expect(last.eye[k]).toBeCloseTo(eye[k], 2);
    expect(last.target[k]).toBeCloseTo(target[k], 2);
  }
  expect(last.fov).toBeCloseTo(fov, 2);
  vi.unstubAllGlobals();
});

it.each(stuntCircuits().map(({ id }) => id))('hangs its title above the loops of %s', (id) => {
  const race = newRace(circuitById(id));
  const [x, y, z] = planTitle(race, 0).place;
  const below = race.path.samples.filter((s) => Math.hypot(s.x - x, s.z - z) < 30);
  // The second line reaches 16 m down.
  expect(Math.max(...below.map((s) => s.y))).toBeLessThan(y - 16);
});
