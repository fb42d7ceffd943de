/** What keeps the player on the road of the stadium: its walls, the net, and the way back. */

import { clamp, wrapPi } from '../../core/base/math';
import { gkT } from '../../core/base/text';
import { shakeCamera } from '../../race/model/feedback';
import { giveSignal } from '../../race/model/signals';
import type { CarState, RaceState } from '../../race/model/types';
import { trackHeading, wrapDistance } from '../../track/model/along';
import type { TrackPath } from '../../track/model/types';
import { STUNT_RAND, type TrackShapes } from '../shapes/elements';
import { jumpTo, STADIUM_MOMENTS, tellStadium } from './model';
import { runOf } from './run';

/** Nobody gets farther from the middle of the road than this (m). */
const LIMIT = STUNT_RAND - 0.85;
/** The net puts a car so far behind what it fell from (m), and so high above the road. */
const BEHIND = 3;
const DROP = 0.3;

/** How much longer than a gap, a loop or a roll the wall is open: before it and behind it (m). */
const OPEN = { gap: [15, 8], loop: [8, 30], roll: [6, 8] } as const;

/** Whether a place of the lap has no wall: there one drives up, over or round something. */
export function stuntWandOpen(
  { gaten, loops, rollen }: TrackShapes,
  { totalLength }: Pick<TrackPath, 'totalLength'>,
  d: number,
): boolean {
  const inside = (a: number, len: number, [before, behind]: readonly [number, number]): boolean => {
    const into = d - a + before;
    return into - Math.floor(into / totalLength) * totalLength <= len + before + behind;
  };
  return (
    gaten.some(({ a, b }) => inside(a, b - a, OPEN.gap)) ||
    loops.some((l) => inside(l.d, 0, OPEN.loop)) ||
    rollen.some((r) => inside(r.d, r.len, OPEN.roll))
  );
}

/** The car glances off the wall, nearly along the road. Over gaps it can't leave it either. */
export function holdOnRoad(race: RaceState, car: CarState): void {
  if (Math.abs(car.lateral) <= LIMIT) return;
  const track = trackHeading(race.path, car.distance);
  const angle = wrapPi(car.heading - track);
  const hit = Math.abs(car.speed * Math.sin(angle));
  car.lateral = Math.sign(car.lateral) * (LIMIT - 0.06);
  car.heading = track - 0.1 * angle;
  car.speed *= clamp(1 - 0.015 * hit, 0.8, 0.995);
  car.yawRate = 0;
  car.drift = false;
  if (hit > 2) shakeCamera(race, Math.min(0.6, 0.2 + hit / 14));
}

/** Metres to the end of the gap or the roll that a car is over; 0 on plain road. */
function toRoad(race: RaceState, car: CarState): number {
  const { gaten, rollen } = runOf(race);
  const lap = race.path.totalLength;
  for (const { a, b } of gaten) {
    const into = wrapDistance(car.distance - a, lap);
    if (into >= -2 && into < b - a) return b - a - into;
  }
  for (const { d, len } of rollen) {
    const into = wrapDistance(car.distance - d, lap);
    if (into >= 0 && into < len) return len - into;
  }
  return 0;
}

/** Whoever would fall drops onto the road behind, slower and out of his combo. */
export function gkStuntRedding(race: RaceState, car: CarState, reden = ''): void {
  const run = runOf(race);
  const rest = toRoad(race, car);
  const distance = car.distance + (rest > 0 ? rest + BEHIND : 0);
  car.loop = car.rol = null;
  car.lucht = Math.max(DROP, car.lucht ?? 0);
  car.vy = 0;
  car.speed = Math.max(6, car.speed / 2);
  car.yawRate = car.latKick = 0;
  car.vliegt = { from: distance, gap: 0, since: race.raceTime, v: car.speed };
  jumpTo(
    car,
    distance,
    clamp(car.lateral, 1 - STUNT_RAND, STUNT_RAND - 1),
    trackHeading(race.path, distance),
  );
  run.combo = 1;
  run.valRonde = true;
  tellStadium(
    race,
    reden || gkT('VANGNET!', 'SAFETY NET!', 'FANGNETZ!', '¡RED DE SEGURIDAD!'),
    gkT(
      'je blijft op de baan',
      'you stay on the track',
      'du bleibst auf der Strecke',
      'sigues en la pista',
    ),
    '#f97316',
  );
  shakeCamera(race, 0.3);
  giveSignal('nee');
}

/** Back to the last checkpoint, at rest; what ran is over. */
export function stuntRespawn(race: RaceState): void {
  const run = runOf(race);
  const [car] = race.cars;
  const at = Math.max(1, run.cpD);
  car.speed = car.steer = car.yawRate = car.latKick = car.driftHoek = 0;
  car.drift = false;
  car.lucht = car.vy = car.luchtPitch = 0;
  car.vliegt = car.loop = car.rol = null;
  run.eff.slowmo = run.eff.geenstuur = run.eff.motoruit = 0;
  jumpTo(car, at, 0, trackHeading(race.path, at));
  race.camEye = race.camTarget = null;
  tellStadium(
    race,
    gkT(
      'TERUG NAAR CHECKPOINT',
      'BACK TO CHECKPOINT',
      'ZURÜCK ZUM CHECKPOINT',
      'DE VUELTA AL CONTROL',
    ),
    '',
    '#38bdf8',
  );
  STADIUM_MOMENTS.run({ kind: 'back' }, race);
}
