/*
 * Drives the first car of a race along its path without the race's own step, and asks the replay
 * cameras for a pose at each picture. The tests then look through that list of pictures for cuts,
 * for changes of post and for the height of the houses' fronts being kept clear. Each test starts
 * from a fresh race, which watch reads from the shared variable, so a test that wants another
 * circuit replaces it first.
 */
import { beforeEach, expect, it } from 'vitest';
import { replayCameras, replayPose } from '../../src/films/replaycamera';
import { setUpRules } from '../../src/layers/step';
import { setState } from '../../src/race/model/state';
import type { RaceState } from '../../src/race/model/types';
import { newRace } from '../../src/race/setup/newrace';
import { maakLandschap, setLandscape } from '../../src/track/land/landscape';
import { circuitById } from '../../src/track/model/circuits';
import { sampleAt } from '../../src/track/model/path';

setUpRules();

let race: RaceState;
beforeEach(() => {
  race = newRace(circuitById('kust'));
  setState(race);
});

const STEP = 1 / 30;
/** From here on there may be houses beside a street (m from its middle). */
const FRONTS = 15;

/** Drives on at 40 m/s and tells what each picture sees. */
function watch(seconds: number) {
  const cams = replayCameras(race);
  const [car] = race.cars;
  const pictures = [];
  for (let t = 0; t < seconds; t += STEP) {
    car.distance = 40 * t;
    const s = sampleAt(race.path, car.distance);
    car.heading = s.heading;
    const { eye, vast, fov } = replayPose(cams, race, t, STEP);
    const away = Math.hypot(eye[0] - s.x, eye[1] - s.y, eye[2] - s.z);
    // The eye is copied, so a picture keeps its own numbers even if the next pose is written into
    // the same array.
    pictures.push({ t, eye: [...eye], vast, fov, away, modus: cams.modus });
  }
  return pictures;
}

it('cuts every seven seconds, and the chase is there at once', () => {
  const pictures = watch(35);
  const cuts = pictures.filter((p, k) => k > 0 && p.modus !== pictures[k - 1].modus);
  expect(cuts.map((p) => [Math.round(p.t), p.modus])).toEqual([
    [7, 'heli'],
    [14, 'tv'],
    [21, 'achter'],
    [28, 'tv'],
  ]);
  const chase = pictures.filter((p) => p.modus === 'achter');
  // Only the first picture of the chase is marked vast; from the second on the camera is no longer
  // put in place afresh.
  expect(chase.slice(0, 3).map((p) => p.vast)).toEqual([true, false, false]);
});

it('keeps a post until the car is well past it, with the car in the frame', () => {
  const tv = watch(60).filter((p) => p.modus === 'tv');
  for (const [k, p] of tv.entries()) {
    expect(p.fov).toBeGreaterThanOrEqual(9);
    expect(p.away).toBeLessThan(200);
    const before = tv[k - 1];
    // Two pictures are compared only across a change of post: they must follow each other in time,
    // as the other cameras leave gaps in this list, and the eye must have moved. The one before is
    // then the last look from the old post.
    if (!before || p.t - before.t > 2 * STEP || p.eye.join() === before.eye.join()) continue;
    // 45 m along the road, less across a bend.
    expect(before.away).toBeGreaterThan(25);
    expect(before.away).toBeLessThan(55);
  }
});

it.each(['nacht', 'gp-monaco'])('flies over the street, not among the houses of "%s"', (id) => {
  race = newRace(circuitById(id));
  const land = maakLandschap(race.path, 'stad');
  setLandscape(land);
  const heli = watch(race.path.totalLength / 40).filter((p) => p.modus === 'heli');
  // Put back before the checks, so that a failing one doesn't leave this landscape to later tests.
  setLandscape(null);
  expect(heli.length).toBeGreaterThan(100);
  for (const { eye } of heli) expect(land.idx(eye[0], eye[2], 60).d).toBeLessThan(FRONTS);
});
