/** Keeps the whole race as it was driven, 20 times a second, and puts its cars back to any moment. */
import { clamp, wrapPi } from '../../core/base/math';
import type { CarState, RaceState } from '../model/types';

const OPN_HZ = 20;
/** Twenty minutes of racing; what comes after isn't kept. */
const OPN_MAX = OPN_HZ * 60 * 20;
/** A shorter race isn't worth watching again. */
const SHORTEST = 41;
/** For the turning of the wheels (m). */
const WHEEL_RADIUS = 0.42;

interface RaceRecording {
  /** race time of each sample (s) */
  t: number[];
  /** a flat list per car, so many values for each sample */
  cars: number[][];
  /** race time of the next sample (s) */
  volgende: number;
  /** the sample that was shown last */
  nr: number;
}

const recordings = new WeakMap<RaceState, RaceRecording>();

/** What is kept of a car, in this order. */
enum Value {
  distance,
  lateral,
  heading,
  speed,
  steer,
  drift,
  air,
  /** an item's hit: seconds left of the spin, its length, its hop and whether the car rolls over */
  spin,
  spinTime,
  hop,
  roll,
  size,
  count,
}

function keep(car: CarState, list: number[]): void {
  const { it } = car;
  list.push(car.distance, car.lateral, car.heading, car.speed, car.steer || 0);
  list.push(car.driftHoek, car.lucht ?? 0);
  list.push(it?.spin ?? 0, it?.spinDuur ?? 0, it?.hop ?? 0, it?.koprol ? 1 : 0, it?.schaal ?? 1);
}

/** Takes a sample of every car when one is due; after each step of the running race. */
export function opnameStap(race: RaceState): void {
  let rec = recordings.get(race);
  if (!rec) {
    rec = { t: [], cars: race.cars.map(() => []), volgende: 0, nr: 0 };
    recordings.set(race, rec);
  }
  if (race.raceTime < rec.volgende || rec.t.length >= OPN_MAX) return;
  rec.volgende = race.raceTime + 1 / OPN_HZ;
  rec.t.push(race.raceTime);
  for (let k = 0; k < race.cars.length; k++) keep(race.cars[k], rec.cars[k]);
}

/** How long the race can be watched again (s); 0 when it can't. */
export function herhaalDuur(race: RaceState): number {
  const t = recordings.get(race)?.t;
  return t && t.length >= SHORTEST ? t[t.length - 1] - t[0] : 0;
}

/** Puts one car where it was between two samples. */
function putBack(car: CarState, list: readonly number[], nr: number, u: number): void {
  const a = nr * Value.count;
  const b = a + Value.count;
  const mix = (v: Value): number => list[a + v] + (list[b + v] - list[a + v]) * u;
  car.distance = mix(Value.distance);
  car.lateral = mix(Value.lateral);
  car.heading =
    list[a + Value.heading] + wrapPi(list[b + Value.heading] - list[a + Value.heading]) * u;
  car.speed = mix(Value.speed);
  car.steer = mix(Value.steer);
  car.driftHoek = mix(Value.drift);
  car.lucht = mix(Value.air);
  const { it } = car;
  if (!it) return;
  // A spin that begins between the two doesn't turn back from its end.
  it.spin = list[b + Value.spin] > list[a + Value.spin] ? 0 : mix(Value.spin);
  it.spinDuur = list[a + Value.spinTime];
  it.hop = list[a + Value.hop];
  it.koprol = list[a + Value.roll] === 1;
  it.schaal = mix(Value.size);
}

/** Shows the race as it was so many seconds after its first sample; `passed` turns the wheels (s). */
export function showRecorded(race: RaceState, time: number, passed: number): void {
  const rec = recordings.get(race);
  if (!rec || rec.t.length < 2) return;
  const { t } = rec;
  const moment = t[0] + time;
  // Each picture lies near the last one.
  while (rec.nr < t.length - 2 && t[rec.nr + 1] <= moment) rec.nr++;
  while (rec.nr > 0 && t[rec.nr] > moment) rec.nr--;
  const u = clamp((moment - t[rec.nr]) / Math.max(1e-6, t[rec.nr + 1] - t[rec.nr]), 0, 1);
  race.cars.forEach((car, k) => {
    putBack(car, rec.cars[k], rec.nr, u);
    car.wheelSpin += (car.speed * passed) / WHEEL_RADIUS;
  });
}
