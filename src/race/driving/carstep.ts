import { chain } from '../../core/chain';
import { wrapPi } from '../../core/math';
import { PartList } from '../../core/parts';
import { __t, formatTime } from '../../core/text';
import { baanKoers } from '../../track/along';
import { showMessage } from '../model/feedback';
import type { CarState, RaceState } from '../model/types';
import { stepAI } from './opponents';
import { stepPlayer } from './player';

const WIEL_STRAAL = 0.42;
/** How fast a finished car rolls out (m/s2) and straightens up (1/s). */
const UITROL = 6;
const RECHT = 3;

/** Called when a car completes a lap, before the message about it shows. */
export const LAP_DONE = new PartList<RaceState, CarState>();

function rondeMelding(race: RaceState, { ronde, lapTimes, lastLap }: CarState): void {
  const { laps } = race.path;
  let tekst = `${__t('Ronde')} ${ronde}`;
  if (ronde > laps) tekst = 'FINISH';
  else if (ronde === laps) tekst = __t('Laatste ronde!');
  const snelst =
    lapTimes.length > 1 && lapTimes.indexOf(Math.min(...lapTimes)) === lapTimes.length - 1;
  const sub = `${__t('Ronde')} ${lapTimes.length}: ${formatTime(lastLap)}`;
  showMessage(race, {
    tekst,
    sub: snelst ? `${sub} · ${__t('snelste ronde')}` : sub,
    t: 2.6,
    kind: 'lap',
  });
}

/**
 * Counts the laps of a car. The first ends at the second crossing of the line, since the grid lies
 * before it. A lap counts once, also when the car is pushed back over the line.
 */
export function telRonden(race: RaceState, car: CarState): void {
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
  if (car.isPlayer) rondeMelding(race, car);
}

/** A finished car rolls out along the road and straightens up. */
function rolUit(race: RaceState, car: CarState, dt: number): void {
  const { path } = race;
  const rest = 1 - Math.min(1, RECHT * dt);
  const hoek = wrapPi(car.heading - baanKoers(path, car.distance)) * rest;
  car.speed = Math.max(0, car.speed - UITROL * dt);
  car.distance += car.speed * dt;
  car.heading = baanKoers(path, car.distance) + hoek;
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
    rolUit(race, car, dt);
  } else if (car.isPlayer && !race.autoRij) {
    stepPlayer(race, car, dt);
  } else {
    if (car.isPlayer) race.autoGereden = true;
    stepAI(race, car, dt);
  }
  car.wheelSpin += (car.speed * dt) / WIEL_STRAAL;
  if (!car.finished) telRonden(race, car);
});
