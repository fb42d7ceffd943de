/** What a car type can do on the road. */
import { CAR_TYPES } from '../../data/cartypes';
import { ROAD_EDGE } from '../../track/model/circuits';
import type { CarPhysics } from './types';

export { CAR_TYPES };

/** Furthest a car's centre gets from the centre line: the guardrail (m). */
export const WALL_LAT = ROAD_EDGE + 3.4;
/** Beyond this a car is on the grass; from ROAD_HALF up to here it is on the kerb (m). */
export const GRASS_LAT = ROAD_EDGE;

/** Speed around which the base car is built (m/s). */
const REF_SPEED = 48;
/** Braking of the base car (m/s2). */
const BASE_BRAKE = 25;
/** In the rain. */
export const REGEN_GRIP = 0.86;
export const REGEN_REM = 0.84;

/** Qualities of a car, 0..100. */
export interface CarStats {
  speedStat: number;
  powerStat: number;
  handlingStat: number;
}

export interface BasePhysics {
  /** m/s */
  maxSpeed: number;
  /** m/s2 */
  accel: number;
}

/** Every player has the same base car; tuning works through the performance factors. */
export const carStats = (): CarStats => ({ speedStat: 58, powerStat: 58, handlingStat: 58 });

export const statsToPhysics = ({ speedStat, powerStat }: CarStats): BasePhysics => ({
  maxSpeed: REF_SPEED * (0.8 + (0.42 * speedStat) / 100),
  accel: (REF_SPEED * (0.78 + (0.46 * powerStat) / 100)) / 2.3,
});

/** The base car with the character of a type. */
export function typePhys(base: BasePhysics, type: string, stats: CarStats): CarPhysics {
  const t = Object.hasOwn(CAR_TYPES, type) ? CAR_TYPES[type] : CAR_TYPES.formule;
  return {
    maxSpeed: base.maxSpeed * t.top,
    accel: base.accel * 0.62 * t.accel,
    brake: BASE_BRAKE * t.brake,
    grip: (21 + 0.13 * stats.handlingStat) * t.grip,
    offroad: t.offroad,
    massa: t.massa,
    lengte: t.lengte,
    breedte: t.breedte,
  };
}

/** Drive left at a speed (m/s2). Even above the top speed a little remains. */
export const aandrijving = (ph: Pick<CarPhysics, 'accel'>, v: number, vmax: number): number =>
  ph.accel * Math.max(0.06, 1 - (v / Math.max(1, vmax)) ** 2);
