/** The player's truck: what it can do in this step, and how the controls drive it. */
import { pkFactoren } from '../../career/tuning';
import { clamp } from '../../core/base/math';
import { BOOST_LAAD } from '../../race/driving/boost';
import { ARCADE, gk219Gewicht, gk219R, type HandlingMode } from '../../race/model/handling';
import type { DriveInput, RaceState } from '../../race/model/types';
import { isMakkelijk, toonTouch } from '../../race/setup/settings';
import { autopiloot } from '../autopilot';
import { AUTO, type StuntCarParams, type StuntInput, type StuntStepOptions } from '../car';
import { punt, roadPoint } from '../point';
import type { StuntTrack } from '../types';
import type { Truck } from './model';

/** Stunt races are faster than the circuits' cars are. */
const GK220_STUNT = { top: 1.15, versnel: 1.55, boost: 1.3, bocht: 1.12 } as const;
/** The boost key, times the strength of the nitro. */
const RACE_BOOST = { top: 0.18, versnel: 0.6 };

/** Steering: following a stick (1/s), built up from keys and let go (per second). */
const STEER = { stick: 16, touch: 11, back: 9, easy: 4.2, keys: 5.2 };

/** A drift begins with a tap on the brake, or by holding it hard over (m/s, -1..1, s). */
const DRIFT = {
  speed: 20,
  steer: 0.35,
  hardOver: 0.6,
  tapEnds: 0.3,
  endsAfter: 0.25,
  straight: 0.15,
  slow: 13,
  leastGas: 0.75,
  loads: 3.2,
};
/** The easy steering lifts off for bends that the autopilot would brake for, with this margin. */
const EASY_MARGIN = 1.05;

const params: StuntCarParams = { ...AUTO, boost: AUTO.boost * GK220_STUNT.boost };
/** What the devil mode does to it. */
const DEVIL = { top: 1.16, versnel: 1.5, bocht: 1.12 };
/** What a star, a mega truck and a flat tyre change. */
const ITEM = { star: 1.12, mega: 1.06, versnel: 1.3, flat: 0.62 };

/** The truck is as fast as the player's chosen car. Filled anew each step. */
export function s3SpelerAuto(race: RaceState, car: Truck, dt: number): StuntCarParams {
  const { phys, boost } = race;
  const pf = (race.pkF ??= pkFactoren());
  const nitro = boost.actief > 0 ? (pf.nitro ?? 1) : 0;
  params.top = phys.maxSpeed * pf.top * (1 + RACE_BOOST.top * nitro) * GK220_STUNT.top;
  params.versnel =
    phys.accel * pf.acc * (1 + RACE_BOOST.versnel * nitro) * gk219R().acc * GK220_STUNT.versnel;
  const { it } = car;
  if (race.duivel) {
    params.top *= DEVIL.top;
    params.versnel *= DEVIL.versnel;
  } else if (it && (it.ster > 0 || it.mega > 0)) {
    params.top *= it.ster > 0 ? ITEM.star : ITEM.mega;
    params.versnel *= ITEM.versnel;
  }
  if (it && it.lek > 0) params.top *= ITEM.flat;
  params.rem = phys.brake * ARCADE.rem * pf.rem;
  params.bocht =
    phys.grip * ARCADE.grip * pf.grip * gk219Gewicht(race, car, dt, car.steer) * GK220_STUNT.bocht;
  if (race.duivel) params.bocht *= DEVIL.bocht;
  return params;
}

function steer(
  car: Truck,
  { steer: goal, analoog }: DriveInput,
  m: HandlingMode,
  dt: number,
): void {
  if (analoog) {
    car.steer += (goal - car.steer) * Math.min(1, (toonTouch() ? STEER.touch : STEER.stick) * dt);
    return;
  }
  if (goal * car.steer < 0) car.steer = 0;
  const rate = goal === 0 ? STEER.back * m.terug : (isMakkelijk() ? STEER.easy : STEER.keys) * m.op;
  car.steer += clamp(goal - car.steer, -rate * dt, rate * dt);
}

function drift(race: RaceState, car: Truck, brake: number, m: HandlingMode, dt: number): void {
  const { s3a: a } = car;
  const tap = brake > 0 && !car._remVorig;
  car._remVorig = brake > 0;
  const over = Math.abs(car.steer);
  if (car.drift) {
    car.driftT += dt;
    const done = over < DRIFT.straight || a.v < DRIFT.slow;
    if (!a.opWeg || (tap && car.driftT > DRIFT.tapEnds) || (done && car.driftT > DRIFT.endsAfter))
      car.drift = false;
  } else if (
    (tap || (brake > 0 && over > DRIFT.hardOver)) &&
    over > DRIFT.steer &&
    a.v > DRIFT.speed * m.driftMin &&
    a.opWeg &&
    !a.frame.el
  ) {
    car.drift = true;
    car.driftT = 0;
    car.driftKant = car.steer > 0 ? 1 : -1;
  }
  race.drift = car.drift ? 1 : 0;
  const { boost } = race;
  if (car.drift && boost.over < boost.aantal) boost.laden += (dt / BOOST_LAAD) * DRIFT.loads;
}

/**
 * Help at edges without a rail: for easy steering, for who has just fallen from the same stretch, and
 * for who has fallen often in this race.
 * Where the truck will be in so many seconds decides: from a share of the way to the edge on it's
 * steered back. Its nose never points so far out that it would go over within the last time (s).
 */
const GUARD = {
  falls: 1,
  inAll: 3,
  ahead: 0.4,
  from: 0.3,
  edge: 1.3,
  bends: 0.8,
  straightens: 1.1,
  time: 0.5,
};

const getsHelp = ({ s3a: a, _fellS, _fellN = 0 }: Truck): boolean =>
  isMakkelijk() || a.gevallen >= GUARD.inAll || (_fellN >= GUARD.falls && _fellS === a.cpS);

/** Whether the truck is kept from an edge where it is now. */
function isGuarded(car: Truck): boolean {
  const { opWeg, frame } = car.s3a;
  const { rand, randUit, el, pijp } = frame;
  return opWeg && (!rand || randUit !== 0) && !el && pijp <= 0 && getsHelp(car);
}

function guard({ s3a: a }: Truck, out: StuntInput, dt: number): void {
  const { b, rand, randUit } = a.frame;
  const x = a.x + GUARD.ahead * a.vx;
  const side = Math.sign(x);
  if (rand && side !== randUit) return;
  const near = Math.abs(x) / Math.max(1, b / 2 - GUARD.edge);
  const danger = clamp((near - GUARD.from) / (1 - GUARD.from), 0, 1);
  out.stuur += (side - out.stuur) * danger;
  const room = Math.max(0, b / 2 - GUARD.edge - side * a.x);
  const most = Math.min(1, room / GUARD.time / Math.max(4, a.v));
  const outward = -side * a.e;
  if (outward > most) a.e += side * (outward - most) * Math.min(1, 14 * dt);
}

/** In flight the same help keeps over the road: seconds looked ahead, and the free share of its half. */
const FLIGHT = { ahead: 0.6, free: 0.3 };
const below = roadPoint();

function guideFlight(track: StuntTrack, { s3a: a }: Truck, out: StuntInput): void {
  const { p, r, b } = punt(track, a.losS + a.flown, below);
  let x = 0;
  for (let k = 0; k < 3; k++) x += (a.pos[k] + FLIGHT.ahead * a.vel[k] - p[k]) * r[k];
  const off = Math.abs(x) / (b / 2) - FLIGHT.free;
  if (off > 0) out.stuur += (Math.sign(x) - out.stuur) * Math.min(1, 3 * off);
}

/** How far the body stands across the road. */
function lean(car: Truck, m: HandlingMode, dt: number): void {
  const { s3a: a, steer: s } = car;
  let goal = 0;
  if (car.drift) goal = car.driftKant * (0.42 + 0.22 * Math.abs(s)) * m.driftHoek;
  else if (a.opWeg) {
    if (a.slip > 0.05) goal = (s >= 0 ? 1 : -1) * Math.min(0.35, 0.45 * a.slip);
    if (a.v > 10 && (a.opIjs || a.ondergrond === 'dirt'))
      goal += s * (a.opIjs ? 0.32 : 0.24) * Math.min(1, a.v / 30);
  }
  car.driftHoek += (goal - car.driftHoek) * Math.min(1, (car.drift ? 6 : 4) * dt);
}

const advice: StuntInput = { gas: 1, rem: 0, stuur: 0 };

/** How much the player's truck steers by itself: into bends, and straight when nobody steers. */
const HELP = { bends: 0.3, straightens: 0.5 };

/** Turns the controls into what the truck does, into the records handed in. */
export function takeControls(
  race: RaceState,
  track: StuntTrack,
  car: Truck,
  auto: StuntCarParams,
  input: DriveInput,
  dt: number,
  out: StuntInput,
  options: StuntStepOptions,
): void {
  const m = gk219R();
  steer(car, input, m, dt);
  race.steerVisual = car.steer;
  drift(race, car, input.rem, m, dt);
  lean(car, m, dt);
  out.stuur = car.steer;
  out.drift = car.drift;
  out.rem = car.drift ? 0 : input.rem;
  out.gas = car.drift ? Math.max(input.gas, DRIFT.leastGas) : input.gas;
  if (out.gas > 0 && !car.drift && car.s3a.opWeg && isMakkelijk()) {
    autopiloot(track, car.s3a, { auto, marge: EASY_MARGIN }, advice);
    if (advice.rem > 0) out.gas = 0;
  }
  const guarded = isGuarded(car);
  const help = guarded ? GUARD : HELP;
  options.hulpF = help.bends;
  options.terugF = help.straightens;
  options.driftF = m.drift;
  if (guarded) guard(car, out, dt);
  else if (!car.s3a.opWeg && getsHelp(car)) guideFlight(track, car, out);
}
