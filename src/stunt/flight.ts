/** A stunt car in the air: it falls, can be steered a little, and lands where there is road. */
import { clamp, type Vec3 } from '../core/base/math';
import { cellKey } from './builder';
import { G, respawn, type StuntCarState } from './car';
import { DS, punt, roadPoint } from './point';
import type { StuntTrack, StuntTrackPoint } from './types';
import { active, hands } from './zones';

/** Sideways push of the steering (m/s2), and what the reactor makes of it and of gravity. */
const AIR = { steer: 6, reactorSteer: 16, reactorG: 0.7 };
/**
 * The reactor pushes a car off the road before one knows: what would come down beside it is pushed
 * back, this hard at most (m/s2), to so far from the edge (m).
 */
const CATCH = { push: 26, edge: 2.2, soonest: 0.15 };
/** Seconds in the air before a car can land, and before the ground counts. */
const FREE = { road: 0.12, ground: 0.05 };
const GROUND_ROOM = 0.25;
/** A harder landing (m/s) leaves a share of the speed; every landing a share of the slide. */
const LANDING = { hard: 28, keeps: 0.7, slide: 0.4, settle: 0.25 };
/** A flight ends as a fall after so many seconds, or this far below the edge it went over. */
const LOST = { time: 7, edgeTime: 0.6, below: 5, floor: -40 };
/** Road that a flight may gain over the ground it covered: a factor, and half a large loop (m). */
const GAIN = { times: 2, plus: 150 };

/** Where a flight meets the road. */
const spot = { s: 0, x: 0, sc: 0 };
const road = roadPoint();
const before: Vec3 = [0, 0, 0];

/** Takes a road point as the landing when the car has come down on it and none fits better. */
function tryPoint(q: StuntTrackPoint, p0: Vec3, p1: Vec3): void {
  const { p, t, u, r } = q;
  const x1 = p1[0] - p[0];
  const y1 = p1[1] - p[1];
  const z1 = p1[2] - p[2];
  const along = x1 * t[0] + y1 * t[1] + z1 * t[2];
  if (Math.abs(along) > 1.2) return;
  const h1 = x1 * u[0] + y1 * u[1] + z1 * u[2];
  if (h1 > 0.15 || h1 <= -3.2 || Math.abs(h1) >= spot.sc) return;
  const x = x1 * r[0] + y1 * r[1] + z1 * r[2];
  if (Math.abs(x) > q.b / 2 + 0.4) return;
  const dx = p1[0] - p0[0];
  const dy = p1[1] - p0[1];
  const dz = p1[2] - p0[2];
  const h0 = h1 - (dx * u[0] + dy * u[1] + dz * u[2]);
  const through = h0 >= -0.6 && h1 > -2.5;
  const sinking = along > -0.6 && dx * t[0] + dy * t[1] + dz * t[2] > 0.05 && h0 > h1;
  if (!through && !sinking) return;
  const half = q.b / 2 - 1;
  spot.s = q.s + along;
  spot.x = Math.max(-half, Math.min(half, x));
  spot.sc = Math.abs(h1);
}

/** Whether there is road between the old place and the new one; `spot` then tells where. */
function zoekLanding({ grid, cel, pts }: StuntTrack, p0: Vec3, p1: Vec3): boolean {
  const cx = Math.floor(p1[0] / cel);
  const cy = Math.floor(p1[1] / cel);
  const cz = Math.floor(p1[2] / cel);
  spot.sc = Number.POSITIVE_INFINITY;
  for (let dx = -1; dx <= 1; dx++)
    for (let dy = -1; dy <= 1; dy++)
      for (let dz = -1; dz <= 1; dz++) {
        const cell = grid.get(cellKey(cx + dx, cy + dy, cz + dz));
        if (cell) for (const i of cell) tryPoint(pts[i], p0, p1);
      }
  return spot.sc < Number.POSITIVE_INFINITY;
}

function land(track: StuntTrack, car: StuntCarState): void {
  car.s = spot.s;
  while (car.s < track.lengte && punt(track, car.s, road).gat) car.s += DS;
  const { t, r, u } = punt(track, car.s, road);
  const [vx, vy, vz] = car.vel;
  const impact = -(vx * u[0] + vy * u[1] + vz * u[2]);
  car.opWeg = true;
  car.zijY = null;
  car.x = spot.x;
  car.v = Math.max(0, vx * t[0] + vy * t[1] + vz * t[2]);
  car.vx = LANDING.slide * (vx * r[0] + vy * r[1] + vz * r[2]);
  car.gelandT = LANDING.settle;
  car.landKlap = impact;
  car.luchtTijd = car.luchtT;
  car.luchtT = 0;
  if (impact > LANDING.hard) car.v *= LANDING.keeps;
}

function lost(track: StuntTrack, car: StuntCarState): boolean {
  const { pos, luchtT, zijY } = car;
  const { grond, bodem } = track;
  if (grond && luchtT > FREE.ground && pos[1] < grond(pos[0], pos[2]) + GROUND_ROOM) return true;
  if (zijY !== null && luchtT > LOST.edgeTime && pos[1] < zijY - LOST.below) return true;
  return pos[1] < (bodem ?? LOST.floor) || luchtT > LOST.time;
}

/** How far beside the room that the road leaves a car will come down (m), and in how many seconds. */
const fate = { off: 0, time: 0 };

function foresee(track: StuntTrack, { pos, vel, losS, flown }: StuntCarState, level: number): void {
  const here = punt(track, losS + flown, road).p[1];
  const g = G * AIR.reactorG;
  const fall = vel[1] * vel[1] + 2 * g * Math.max(0, pos[1] - here);
  fate.time = Math.max(CATCH.soonest, (vel[1] + Math.sqrt(fall)) / g);
  const { p, r, b } = punt(track, losS + flown + level * fate.time, road);
  let x = 0;
  for (let k = 0; k < 3; k += 2) x += (pos[k] + vel[k] * fate.time - p[k]) * r[k];
  const room = b / 2 - CATCH.edge;
  fate.off = x - clamp(x, -room, room);
}

/** What the steering pushes along the road's side r (m/s2). */
function sidePush(track: StuntTrack, car: StuntCarState, level: number): number {
  const wish = -hands.input.stuur;
  if (!active(car, 'reactor')) return wish * AIR.steer;
  foresee(track, car, level);
  const { off, time } = fate;
  // Who goes on steering out means it.
  const back = wish * off > 0 ? 0 : clamp((-2 * off) / (time * time), -CATCH.push, CATCH.push);
  return wish * AIR.reactorSteer + back;
}

export function stepInAir(track: StuntTrack, car: StuntCarState, dt: number): void {
  const { pos, vel } = car;
  const reactor = active(car, 'reactor');
  car.luchtT += dt;
  vel[1] -= G * (reactor ? AIR.reactorG : 1) * dt;
  const level = Math.sqrt(vel[0] * vel[0] + vel[2] * vel[2]);
  if (level > 0) {
    const push = (sidePush(track, car, level) * dt) / level;
    const vx = vel[0];
    vel[0] += vel[2] * push;
    vel[2] -= vx * push;
  }
  for (let k = 0; k < 3; k++) {
    before[k] = pos[k];
    pos[k] += vel[k] * dt;
  }
  car.flown += level * dt;
  if (car.boostT > 0) car.boostT -= dt;

  let fell = false;
  if (car.luchtT > FREE.road && zoekLanding(track, before, pos)) {
    // Nobody flies across to a later part of the track.
    fell = spot.s - car.losS > GAIN.times * car.flown + GAIN.plus;
    if (!fell) {
      land(track, car);
      return;
    }
  }
  if (!fell && !lost(track, car)) return;
  car.gevallen++;
  respawn(track, car);
  car.vielT = 1;
}
