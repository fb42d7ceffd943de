/**
 * The race loop: steps of equal length, a picture between two of them, and a picture scale that
 * fits the device.
 */
import { keepDrawing, playing } from '../core/acts';
import { isTouchDevice } from '../core/base/device';
import { showCrash } from '../core/base/failure';
import { clamp, wrapPi } from '../core/base/math';
import { PartList } from '../core/base/parts';
import { kwaliteit, type QualityLevel, renderScale, saveStep } from '../core/base/quality';
import { keuze } from '../core/base/settings';
import { isUpright, keepFitted } from '../core/picture/fit';
import { pauseRace } from './controls/pause';
import { drawFrame, worldDrawing } from './frame';
import {
  beginRace,
  type FrameTimes,
  judgeFrame,
  newJudge,
  type PictureNow,
  rest,
  seeDisplay,
} from './frametimes';
import { setState, state } from './model/state';
import type { CarState, RaceState } from './model/types';
import { endRace } from './rules/leave';
import { toonTouch } from './setup/settings';
import { STAP, update } from './step';

/** Longest piece of time that one frame may simulate (s), and the most steps it may take. */
const LONGEST_FRAME = 0.1;
const MOST_STEPS = 14;
/** Simulated time not yet stepped (s). */
let fysicaRest = 0;

/** A device stays too slow: the level that "auto" took for it, or null when the player chose his. */
export const TOO_HEAVY = new PartList<QualityLevel | null>();

/** Lowers the quality of "auto" for good. */
function stepQualityDown(): void {
  // Another window may have taken the machine's time.
  if (!document.hasFocus()) return;
  if ((keuze.kwaliteit || 'auto') !== 'auto') {
    TOO_HEAVY.run(null);
    return;
  }
  const now = kwaliteit();
  const lower = now === 'hoog' || now === 'ultra' ? 'middel' : 'laag';
  if (lower === now) return;
  saveStep(lower);
  TOO_HEAVY.run(lower);
}

/** Lives as long as the page: what it learned of the device holds in the next race. */
const judge = newJudge();
const picture: PictureNow = { scale: 1, level: 'hoog', phone: false };
/** The frame that has just ended. */
const frame: FrameTimes = { lasts: 0, script: 0, drawing: 0 };

function pictureNow(): PictureNow {
  picture.scale = renderScale.dynSchaal;
  picture.level = kwaliteit();
  picture.phone = isTouchDevice();
  return picture;
}

/** Fits the render scale to the frames of a race that moves or waits for green. */
function fitRenderScale(race: RaceState, expired: number): void {
  if (race.introT > 0 || race.pauze || playing()) {
    rest(judge);
    return;
  }
  frame.lasts = 1000 * expired;
  const answer = judgeFrame(judge, frame, pictureNow());
  if (answer === 'too heavy') stepQualityDown();
  else if (answer !== null) renderScale.dynSchaal = answer;
}

/** Watches the display's pace while a race is loaded, until the answer is called. */
export function watchDisplay(): () => void {
  let loads = true;
  rest(judge);
  keepDrawing('loading', (expired) => {
    if (loads) seeDisplay(judge, 1000 * expired);
    return loads;
  });
  return () => {
    loads = false;
  };
}

type CarPose = [number, number, number, number, number];

function rememberPose(car: CarState, out: CarPose): void {
  out[0] = car.distance;
  out[1] = car.lateral;
  out[2] = car.heading;
  out[3] = car.driftHoek ?? 0;
  out[4] = car.lucht ?? 0;
}

function restorePose(car: CarState, s: CarPose): void {
  car.distance = s[0];
  car.lateral = s[1];
  car.heading = s[2];
  if (car.driftHoek !== undefined) car.driftHoek = s[3];
  if (car.lucht !== undefined) car.lucht = s[4];
}

/** True values of the cars while a picture is drawn between two steps. */
const realTime: CarPose[] = [];

/** A phone held upright shows a notice in place of the road. */
let upright = false;

/**
 * The race stands still while the player holds his phone upright; turned back, he starts it again. A
 * test drive, in which he has nothing to steer, goes on by itself, and past the finish nothing waits.
 */
function heldUpright(race: RaceState): boolean {
  const was = upright;
  const { _proef154: testDrive, selfDriving } = race;
  const steers = race.introT <= 0 && !race.cars[0].finished && (!selfDriving || !!testDrive);
  upright = toonTouch() && steers && isUpright();
  if (was && !upright && !race.raceDone && !testDrive) pauseRace();
  return upright;
}

/** Steps the physics; each car remembers where it was before the last step. */
function runPhysics(race: RaceState, dt: number): void {
  if (heldUpright(race)) return;
  fysicaRest += dt;
  let steps = 0;
  while (fysicaRest >= STAP && steps < MOST_STEPS) {
    for (const car of race.cars) rememberPose(car, (car._vorig ??= [0, 0, 0, 0, 0]));
    update(STAP);
    fysicaRest -= STAP;
    steps++;
  }
  if (steps === MOST_STEPS) fysicaRest = 0;
}

/** Draws the race as it was a part of a step ago, and puts the true values back whatever happens. */
function drawBetweenSteps(race: RaceState, dt: number): void {
  const alfa = clamp(fysicaRest / STAP, 0, 1);
  race._alfa = alfa;
  const clock = race.raceTime;
  race.cars.forEach((car, nr) => {
    const where = (realTime[nr] ??= [0, 0, 0, 0, 0]);
    rememberPose(car, where);
    const v = car._vorig;
    if (!v) return;
    car.distance = v[0] + (where[0] - v[0]) * alfa;
    car.lateral = v[1] + (where[1] - v[1]) * alfa;
    car.heading = v[2] + wrapPi(where[2] - v[2]) * alfa;
    if (car.driftHoek !== undefined) car.driftHoek = v[3] + (where[3] - v[3]) * alfa;
    if (car.lucht !== undefined) car.lucht = v[4] + (where[4] - v[4]) * alfa;
  });
  if (race.countdown <= 0 && !race.raceDone) race.raceTime = Math.max(0, clock - (1 - alfa) * STAP);
  try {
    drawFrame(race, dt);
  } finally {
    race.raceTime = clock;
    race.cars.forEach((car, nr) => {
      restorePose(car, realTime[nr]);
    });
  }
}

/** Moves the race on by so much of its own time (s) and draws it, for whoever films it at its own pace. */
export function showRace(race: RaceState, dt: number): void {
  keepFitted();
  runPhysics(race, dt);
  drawBetweenSteps(race, dt);
}

/** One display frame, so long after the last (s); true asks for the next. */
export function loop(expired: number): boolean {
  const race = state;
  if (!race || race.raceDone) return false;
  try {
    const begin = performance.now();
    fitRenderScale(race, expired);
    showRace(race, Math.min(LONGEST_FRAME, expired));
    frame.script = performance.now() - begin;
    frame.drawing = worldDrawing.took;
    return !race.raceDone;
  } catch (error) {
    raceFailure(error);
    return false;
  }
}

/** The race can't go on: it is dropped, and the crash screen tells why. */
export function raceFailure(error: unknown): void {
  endRace();
  setState(null);
  showCrash(error);
}

/** Starts the loop of the race that stands ready. */
export function startLoop(): void {
  fysicaRest = 0;
  renderScale.dynSchaal = beginRace(judge, pictureNow());
  keepDrawing('race', loop);
}
