/** A car on a stunt track: its record, and how it gets onto the road and off it. */
import type { Vec3 } from '../core/base/math';
import type { RoadSurface } from '../race/model/types';
import { DS, punt, type RoadPoint, roadPoint } from './point';
import type { StuntTrack } from './types';

/** Gravity of the stunt tracks (m/s2). */
export const G = 24;

/** What a car can do. */
export interface StuntCarParams {
  /** drive at low speed (m/s2) */
  versnel: number;
  /** m/s */
  top: number;
  /** m/s2 */
  rem: number;
  /** sideways speed that steering gives (m/s), and how fast it answers (1/s); not with a heading */
  stuur: number;
  grip: number;
  /** extra drive while boosting (m/s2) */
  boost: number;
  /** sideways acceleration that the tyres hold on level road (m/s2) */
  bocht: number;
  /** how fast the car answers in turning; surfaces lower it */
  yawResp?: number;
}

/** A typical sports car. */
export const AUTO: Readonly<StuntCarParams> = {
  versnel: 13,
  top: 50,
  rem: 32,
  stuur: 11,
  grip: 7.5,
  boost: 22,
  bocht: 32,
};

export interface StuntInput {
  /** 0..1 */
  gas: number;
  rem: number;
  /** -1..1; positive drives toward -r */
  stuur: number;
  drift?: boolean;
}

export interface StuntStepOptions {
  /** AUTO when absent */
  auto?: StuntCarParams;
  /** the car has a heading and is steered by turning; otherwise it is steered sideways */
  koers?: boolean;
  /** share of a bend that the heading follows by itself */
  hulpF?: number;
  /** how fast the heading straightens when nobody steers (1/s) */
  terugF?: number;
  /** turning rate while drifting, from the handling mode */
  driftF?: number;
}

export interface StuntCarState {
  /** along the track and beside it, along r (m) */
  s: number;
  x: number;
  /** m/s */
  v: number;
  vx: number;
  /** heading against the road (rad); positive turns toward -r */
  e: number;
  /** drawn turn of the body against the road (rad) */
  yaw: number;
  /** turning rate, and the same against the road (rad/s) */
  yawRate: number;
  yawRel: number;
  /** tyre slide 0..1, and what it is smoothed from */
  slip: number;
  slipG: number;
  opWeg: boolean;
  /** in the world (m, m/s) */
  pos: Vec3;
  vel: Vec3;
  /** the road under the car, or where it left it; its own record, filled anew each step */
  frame: RoadPoint;
  boostT: number;
  /** distance and speed at the last checkpoint */
  cpS: number;
  cpV: number;

  /** seconds in the air, and in the last completed flight */
  luchtT: number;
  luchtTijd: number;
  /** speed into the road at the last landing (m/s) */
  landKlap: number;
  /** seconds until a landed body lies on the road again */
  gelandT: number;
  /** where it last left the road (m) */
  losS: number;
  /** ground covered since then (m) */
  flown: number;
  /** height of the edge it fell off, or null */
  zijY: number | null;
  gevallen: number;
  /** 1 after a fall; the race clears it */
  vielT: number;

  /** timed effects: seconds left */
  eff: Record<string, number>;
  /** the one that has just begun; the race tells of it and clears it */
  nieuwEffect: string | null;
  ondergrond: RoadSurface | null;
  opIjs: boolean;
  opMagneet: boolean;
  /** start of the launch pad under the car, and of the last one that threw it */
  lanceer: number | null;
  lanceerGehad: number | null;
  /** just launched; the race clears it */
  gelanceerd: boolean;

  /** seconds until a wall costs speed again, the last hit (m/s), seconds of sparks left */
  muurT: number;
  muurKlap: number;
  schuurT: number;
}

/** Where a car without a checkpoint starts (m). */
const START = 2;

/** Height of a half-pipe's floor at a lateral offset (m). */
export const pipeHeight = ({ pijp, b }: RoadPoint, x: number): number => {
  const q = Math.max(-1, Math.min(1, (2 * x) / b));
  return pijp * q * q;
};

/** Puts the position x beside and h above the road in `frame`. */
export function standOn(car: StuntCarState, h: number): void {
  const { frame: f, pos, x } = car;
  for (let k = 0; k < 3; k++) pos[k] = f.p[k] + x * f.r[k] + h * f.u[k];
}

/** The velocity that belongs to the speeds along and across the road in `frame`. */
export function moveAlong({ frame: f, vel, v, vx }: StuntCarState): void {
  for (let k = 0; k < 3; k++) vel[k] = v * f.t[k] + vx * f.r[k];
}

/** A car that stands still on the road. */
export function nieuweAuto(track: StuntTrack, s = START, x = 0): StuntCarState {
  const car: StuntCarState = {
    s: s || START,
    x,
    v: 0,
    vx: 0,
    e: 0,
    yaw: 0,
    yawRate: 0,
    yawRel: 0,
    slip: 0,
    slipG: 0,
    opWeg: true,
    pos: [0, 0, 0],
    vel: [0, 0, 0],
    frame: roadPoint(),
    boostT: 0,
    cpS: 0,
    cpV: 0,
    luchtT: 0,
    luchtTijd: 0,
    landKlap: 0,
    gelandT: 0,
    losS: 0,
    flown: 0,
    zijY: null,
    gevallen: 0,
    vielT: 0,
    eff: {},
    nieuwEffect: null,
    ondergrond: null,
    opIjs: false,
    opMagneet: false,
    lanceer: null,
    lanceerGehad: null,
    gelanceerd: false,
    muurT: 0,
    muurKlap: 0,
    schuurT: 0,
  };
  punt(track, car.s, car.frame);
  standOn(car, 0);
  return car;
}

/** The car leaves the road where it is; over a gap, from the last road before it. */
export function losLaten(track: StuntTrack, car: StuntCarState): void {
  const f = punt(track, car.s, car.frame);
  while (f.gat && car.s > 0) {
    car.s = Math.max(0, car.s - DS);
    punt(track, car.s, f);
  }
  car.opWeg = false;
  car.luchtT = 0;
  car.losS = car.s;
  car.flown = 0;
  standOn(car, 0.05 + pipeHeight(f, car.x));
  moveAlong(car);
}

/** Stunts this far after a checkpoint are met with the speed they need (m). */
const AHEAD = { far: 320, step: 8 };
/** Speeds after a fall (m/s); where no stunt follows, only a share of what it was. */
const BACK = { least: 18, calm: 0.6 };

const probe = roadPoint();

function stuntAhead(track: StuntTrack, s: number): boolean {
  for (let d = 0; d <= AHEAD.far; d += AHEAD.step) {
    const { lus, pijp, schans } = punt(track, s + d, probe);
    if (lus || pijp > 0 || schans) return true;
  }
  return false;
}

/** Puts a car back on the middle of the road at its last checkpoint, straight ahead. */
export function respawn(track: StuntTrack, car: StuntCarState): void {
  car.s = car.cpS || START;
  car.x = car.vx = car.e = car.yaw = car.yawRate = car.yawRel = car.slip = car.slipG = 0;
  car.v = Math.max(BACK.least, car.cpV * (stuntAhead(track, car.s) ? 1 : BACK.calm));
  car.opWeg = true;
  car.zijY = null;
  car.luchtT = car.boostT = car.gelandT = 0;
  for (const kind in car.eff) car.eff[kind] = 0;
  punt(track, car.s, car.frame);
  standOn(car, 0);
  moveAlong(car);
}
