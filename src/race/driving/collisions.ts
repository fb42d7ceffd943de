/** Cars that touch push each other away. */
import { chain } from '../../core/base/chain';
import { clamp } from '../../core/base/math';
import { groundScale, wrapDistance } from '../../track/model/along';
import { WALL_LAT } from '../model/cartypes';
import { shakeCamera } from '../model/feedback';
import type { CarState, RaceState } from '../model/types';

/** Cars further apart along the track can't touch (m). */
const FAR_APART = 30;
/** Largest sideways push (m/s), and the push per metre of overlap. */
const MAX_PUSH = 4.5;
const PUSH = 9;
/** What the player keeps of a loss of speed and of a sideways push. */
const PLAYER_KEEPS = { loss: 0.33, push: 0.5 };
/** A harder hit than this shakes and counts, once per so many seconds. */
const HARD = 1.2;
const HARD_PAUSE = 0.4;

/** Nose to tail: the rear car brakes, the front one gets a nudge, and they are pulled apart. */
function bumperContact(
  behind: CarState,
  front: CarState,
  ma: number,
  mv: number,
  overlap: number,
): number {
  const hit = Math.max(0, behind.speed - front.speed);
  const together = (behind.speed * ma + front.speed * mv) / (ma + mv);
  behind.speed = Math.max(0, Math.min(behind.speed, together - 0.4));
  front.speed = Math.max(front.speed, together + 0.3);
  const part = mv / (ma + mv);
  behind.distance -= overlap * part;
  front.distance += overlap * (1 - part);
  return hit;
}

/** Side by side: both move apart and keep a push that dies out. */
function sideContact(a: CarState, b: CarState, wa: number, dl: number, overlap: number): number {
  const side = dl >= 0 ? 1 : -1;
  const wb = 1 - wa;
  a.lateral -= side * overlap * wa;
  b.lateral += side * overlap * wb;
  a.latKick = clamp(a.latKick - side * overlap * PUSH * wa, -MAX_PUSH, MAX_PUSH);
  b.latKick = clamp(b.latKick + side * overlap * PUSH * wb, -MAX_PUSH, MAX_PUSH);
  a.speed *= 0.995;
  b.speed *= 0.995;
  return Math.abs(dl) < 0.01 ? 2 : overlap * 4;
}

/** Whom a giant or a car under a star has knocked away it drives on below; the devil pushes his along. */
const knockedAway = ({ it: by }: CarState, { it }: CarState): boolean =>
  !!by && !!it && it.spin > 0 && (by.ster > 0 || by.mega > 0);

/** The contact between two cars, if there is one; the lighter car moves more. */
function contactPair(race: RaceState, a: CarState, b: CarState): void {
  if (a.finished || b.finished || (race.geesten && (a.isPlayer || b.isPlayer))) return;
  if (!race.duivel && (knockedAway(a, b) || knockedAway(b, a))) return;
  const { phys, path } = race;
  const dz = wrapDistance(b.distance - a.distance, path.totalLength);
  if (Math.abs(dz) > FAR_APART) return;
  const size = groundScale(path, a.distance);
  const lengthwise =
    ((a.model?.lengte ?? phys.lengte) + (b.model?.lengte ?? phys.lengte)) / 2 - Math.abs(dz) * size;
  if (lengthwise <= 0) return;
  const dl = b.lateral - a.lateral;
  const sideways =
    ((a.model?.breedte ?? phys.breedte) + (b.model?.breedte ?? phys.breedte)) / 2 - Math.abs(dl);
  if (sideways <= 0) return;

  const ma = a.isPlayer ? phys.massa : 1;
  const mb = b.isPlayer ? phys.massa : 1;
  let hit: number;
  if (lengthwise >= 1.4 * sideways) hit = sideContact(a, b, mb / (ma + mb), dl, sideways);
  else
    hit =
      dz > 0
        ? bumperContact(a, b, ma, mb, lengthwise / size)
        : bumperContact(b, a, mb, ma, lengthwise / size);
  a.lateral = clamp(a.lateral, -WALL_LAT, WALL_LAT);
  b.lateral = clamp(b.lateral, -WALL_LAT, WALL_LAT);

  if (hit <= HARD || race.botsCool > 0 || !(a.isPlayer || b.isPlayer)) return;
  shakeCamera(race, Math.min(0.6, 0.15 + hit / 14));
  race.botsFlits = 0.18;
  race.botsCool = HARD_PAUSE;
  race._sp.botsingen++;
}

/** One pass over all pairs, on cars that have already moved. Stunt races lie around it. */
export const botsingen = chain((race: RaceState): void => {
  const { cars } = race;
  const player = cars[0];
  const { speed, latKick } = player;
  for (let i = 0; i < cars.length; i++)
    for (let j = i + 1; j < cars.length; j++) contactPair(race, cars[i], cars[j]);

  // The player feels a contact less than the others do; nothing stops the devil.
  const loss = race.duivel ? 0 : PLAYER_KEEPS.loss;
  const push = race.duivel ? 0 : PLAYER_KEEPS.push;
  if (player.speed < speed) player.speed = speed - (speed - player.speed) * loss;
  player.latKick = latKick + (player.latKick - latKick) * push;
});
