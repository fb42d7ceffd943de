/**
 * What every car does in a step, whoever drives it: it moves on, counts its laps and rolls out.
 */
import { chain } from '../../core/base/chain';
import { wrapPi } from '../../core/base/math';
import { PartList } from '../../core/base/parts';
import { __t, formatTime } from '../../core/base/text';
import { trackHeading } from '../../track/model/along';
import { showMessage } from '../model/feedback';
import type { CarState, RaceState } from '../model/types';
import { stepAI } from './opponents';
import { stepPlayer } from './player';

const WHEEL_RADIUS = 0.42;
/** How fast a finished car rolls out (m/s2) and straightens up (1/s). */
const ROLL_OUT = 6;
const STRAIGHTEN = 3;

/** Called when a car completes a lap, before the message about it shows. */
const LAP_DONE = new PartList<RaceState, CarState>();

function lapMessage(race: RaceState, { ronde, lapTimes, lastLap }: CarState): void {
  const { laps } = race.path;
  let tekst = `${__t('Ronde')} ${ronde}`;
  if (ronde > laps) tekst = 'FINISH';
  else if (ronde === laps) tekst = __t('Laatste ronde!');
  const fastest =
    lapTimes.length > 1 && lapTimes.indexOf(Math.min(...lapTimes)) === lapTimes.length - 1;
  const sub = `${__t('Ronde')} ${lapTimes.length}: ${formatTime(lastLap)}`;
  showMessage(race, {
    tekst,
    sub: fastest ? `${sub} · ${__t('snelste ronde')}` : sub,
    t: 2.6,
    kind: 'lap',
  });
}

/**
 * Counts the laps of a car. The first ends at the second crossing of the line, since the grid lies
 * before it. A lap counts once, also when the car is pushed back over the line.
 */
function countLaps(race: RaceState, car: CarState): void {
  const L = race.path.totalLength;
  const ronde = Math.floor(Math.max(0, car.distance) / L) + 1;
  if (ronde <= car.ronde) return;
  car.ronde = ronde;
  car.lastLap = race.raceTime - car.lapStart;
  car.lapStart = race.raceTime;
  car.lapTimes.push(car.lastLap);
  if (ronde > race.path.laps) {
    car.finished = true;
    car.finishTime = race.raceTime;
  }
  LAP_DONE.run(race, car);
  if (car.isPlayer) lapMessage(race, car);
}

/** A finished car rolls out along the road and straightens up. */
function rollOut(race: RaceState, car: CarState, dt: number): void {
  const { path } = race;
  const rest = 1 - Math.min(1, STRAIGHTEN * dt);
  const angle = wrapPi(car.heading - trackHeading(path, car.distance)) * rest;
  car.speed = Math.max(0, car.speed - ROLL_OUT * dt);
  car.distance += car.speed * dt;
  car.heading = trackHeading(path, car.distance) + angle;
  car.steer *= rest;
  car.driftHoek *= rest;
  if (!car.isPlayer) return;
  race.drift = 0;
  race.slide = 0;
  race.steerVisual = car.steer;
}

/** One physics step of one car. Tracks with physics of their own lie around it. */
export const stepCarPhysics = chain((race: RaceState, car: CarState, dt: number): void => {
  if (car.finished) {
    rollOut(race, car, dt);
  } else if (car.isPlayer && !race.selfDriving) {
    stepPlayer(race, car, dt);
  } else {
    if (car.isPlayer) race.droveItself = true;
    stepAI(race, car, dt);
  }
  car.wheelSpin += (car.speed * dt) / WHEEL_RADIUS;
  if (!car.finished) countLaps(race, car);
});
