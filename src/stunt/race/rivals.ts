/** Keeps a stunt race together: frees trucks that are stuck, and steers pace and line of the others. */
import { clamp } from '../../core/base/math';
import { preySpeed } from '../../race/driving/opponents';
import type { RaceState } from '../../race/model/types';
import { AUTO, type StuntCarParams } from '../car';
import { putBack } from './carstep';
import { isTruck, type Truck } from './model';

/** Slower than this a truck is stuck (m/s), also on a wall; after so many seconds it's put back. */
const STUCK = { slow: 2.5, wall: 9, player: 3, other: 2.5, back: 18 };
/** Who leads eases off, who trails gains: factor at the limits, and metres for a factor of 1. */
const BAND = { ease: 0.82, ahead: 900, gain: 1.08, behind: 1200 };
/** Change of pace for each metre off the settled place (1/s), how much sooner it's lost, the most. */
const WARM = { rate: 0.00004, cool: 1.15, most: 0.4 };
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

/** What every opponent's truck has over the plain car, and how far it corners better in good form. */
const MORE = { versnel: 1.55, boost: 1.3, bocht: 0.15 };

/** What it takes to keep up with the devil's truck. */
const PREY = { versnel: 2.6, bocht: 1.5 };

/** A truck as good as a share of the plain car. */
export function inForm(truck: StuntCarParams, form: number): StuntCarParams {
  truck.top = AUTO.top * form;
  truck.versnel = AUTO.versnel * form * MORE.versnel;
  truck.boost = AUTO.boost * MORE.boost;
  truck.bocht = AUTO.bocht * (1 + MORE.bocht * (form - 1));
  return truck;
}

/** Who outruns the others makes them faster, until they have settled behind him. */
function warmUp(car: Truck, gap: number, dt: number): number {
  const off = gap + (car._settles ?? 0);
  const rate = off > 0 ? WARM.rate * WARM.cool : WARM.rate;
  car._warm = clamp((car._warm ?? 0) - rate * off * dt, 0, WARM.most);
  return 1 + car._warm;
}

function pace(race: RaceState, car: Truck, player: Truck, dt: number): void {
  if (!car.s3auto || car._form === undefined) return;
  const gap = car.distance - player.distance;
  const f =
    (gap > 0
      ? Math.max(BAND.ease, 1 - gap / BAND.ahead)
      : Math.min(BAND.gain, 1 - gap / BAND.behind)) * warmUp(car, gap, dt);
  const { it } = car;
  const item = !it
    ? 1
    : (it.ster > 0 ? 1.18 : it.nitro > 0 || it.mega > 0 ? 1.1 : 1) * (it.lek > 0 ? 0.65 : 1);
  const form = car._form * f * item;
  inForm(car.s3auto, form);
  if (!race.duivel) return;
  car.s3auto.top = preySpeed(race, car, gap, form * AUTO.top);
  car.s3auto.versnel *= PREY.versnel;
  car.s3auto.bocht *= PREY.bocht;
}

function line(race: RaceState, car: Truck, dt: number): void {
  const { s3a: a } = car;
  let goal = car._lijnBasis ?? 0;
  for (const o of race.cars) {
    if (o === car || o.finished || !isTruck(o) || (race.duivel && o.isPlayer)) continue;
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
    pace(race, car, player, dt);
    line(race, car, dt);
  }
}
