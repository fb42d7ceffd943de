/** Keeps a stunt race together: frees trucks that are stuck, and steers pace and line of the others. */
import { clamp } from '../../core/base/math';
import type { RaceState } from '../../race/model/types';
import { putBack } from './carstep';
import { isTruck, type Truck } from './model';

/** Slower than this a truck is stuck (m/s), also on a wall; after so many seconds it's put back. */
const STUCK = { slow: 2.5, wall: 9, player: 3, other: 2.5, back: 18 };
/** Who leads eases off, who trails gains: factor at the limits, and metres for a factor of 1. */
const BAND = { ease: 0.82, ahead: 900, gain: 1.08, behind: 1200 };
/** Trucks ahead are passed (m). */
const PASS = { far: 16, beside: 2.6, by: 3.2 };
/** Boxes that a truck without an item steers for (m). */
const BOX = { far: 30, beside: 4 };
/** How fast the line changes (1/s); on narrow road it's the middle (m). */
const LINE = { rate: 1.6, narrow: 8, room: 1.5 };

function freeStuck(race: RaceState, car: Truck, dt: number): void {
  const { s3a: a } = car;
  const onWall = a.frame.el || a.frame.u[1] < 0.5;
  const braking = car.isPlayer && (race.input?.rem ?? 0) > 0;
  const stuck = a.opWeg && !braking && Math.abs(a.v) < (onWall ? STUCK.wall : STUCK.slow);
  car._vastT = stuck ? (car._vastT ?? 0) + dt : 0;
  if (car._vastT <= (car.isPlayer ? STUCK.player : STUCK.other)) return;
  car._vastT = 0;
  putBack(race, car, () => Math.max(STUCK.back, a.cpV));
}

function pace(car: Truck, player: Truck): void {
  if (!car.s3auto || car._s3top === undefined) return;
  const gap = car.distance - player.distance;
  const f =
    gap > 0
      ? Math.max(BAND.ease, 1 - gap / BAND.ahead)
      : Math.min(BAND.gain, 1 - gap / BAND.behind);
  const { it } = car;
  const item = !it
    ? 1
    : (it.ster > 0 ? 1.18 : it.nitro > 0 || it.mega > 0 ? 1.1 : 1) * (it.lek > 0 ? 0.65 : 1);
  car.s3auto.top = car._s3top * f * item;
}

function line(race: RaceState, car: Truck, dt: number): void {
  const { s3a: a } = car;
  let goal = car._lijnBasis ?? 0;
  for (const o of race.cars) {
    if (o === car || o.finished || !isTruck(o)) continue;
    const ahead = o.s3a.s - a.s;
    if (ahead <= 0 || ahead >= PASS.far || Math.abs(o.s3a.x - a.x) >= PASS.beside) continue;
    goal = o.s3a.x + (o.s3a.x > 0 ? -PASS.by : PASS.by);
  }
  if (car.it && !car.it.slot)
    for (const box of race.items?.boxen ?? []) {
      const ahead = box.d - a.s;
      if (box.weg <= 0 && ahead > 0 && ahead < BOX.far && Math.abs(box.lat - a.x) < BOX.beside)
        goal = box.lat;
    }
  const { el, u, b } = a.frame;
  if (el || u[1] < 0.9 || b < LINE.narrow) goal = 0;
  const half = b / 2 - LINE.room;
  const now = car._lijn ?? 0;
  car._lijn = now + (clamp(goal, -half, half) - now) * Math.min(1, LINE.rate * dt);
}

export function gk213AI(race: RaceState, dt: number): void {
  const [player] = race.cars;
  if (!isTruck(player)) return;
  for (const car of race.cars) {
    if (!isTruck(car) || car.finished) continue;
    freeStuck(race, car, dt);
    if (car.isPlayer) continue;
    pace(car, player);
    line(race, car, dt);
  }
}
