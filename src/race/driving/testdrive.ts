/**
 * A test drive: the computer drives the player's car to the red stones, then through a box, and
 * leaves him the wheel with the devil on it.
 */
import { clamp } from '../../core/base/math';
import { DEVIL_WHEEL } from '../../items/devil/chance';
import { WHEEL } from '../../items/wheel';
import { ROAD_HALF } from '../../track/model/circuits';
import type { CarState, RaceState, TrackPlace } from '../model/types';
import { racingLine } from './opponents';

/** How far ahead a stone or a box is looked for, and how near the road's edge it may lead (m). */
const LOOK_AHEAD = 95;
const EDGE = 1;
/** More laps than anybody drives: it has no finish. */
const ENDLESS = 99;
/** The devil's wheel turns slower (ms a picture), and longer (s). */
const SLOW_WHEEL = { step: 240, max: 10 };

/** The way forward along a closed lap (m). */
const gk154Voor = (distance: number, target: number, lap: number): number =>
  (((target - distance) % lap) + lap) % lap;

/** Hands the car to the computer. The answer gives the wheels of later races their own times back. */
export function beginTestDrive(race: RaceState): () => void {
  const [player] = race.cars;
  race._proef154 = true;
  race.selfDriving = true;
  race.path.laps = ENDLESS;
  player.skill = 1;
  player.lijn = 0;
  const usual = { step: DEVIL_WHEEL.step, max: WHEEL.max };
  DEVIL_WHEEL.step = SLOW_WHEEL.step;
  WHEEL.max = SLOW_WHEEL.max;
  return () => {
    DEVIL_WHEEL.step = usual.step;
    WHEEL.max = usual.max;
  };
}

let target: TrackPlace | null = null;
let nearest = LOOK_AHEAD;

function consider(race: RaceState, { distance }: CarState, place: TrackPlace): void {
  const away = gk154Voor(distance, place.d, race.path.totalLength);
  if (away >= nearest) return;
  target = place;
  nearest = away;
}

/** What the player's car steers to now: a box while he has a chance at the devil, else a stone. */
function findTarget(race: RaceState, player: CarState): void {
  const { items, _rood: stones, duivel } = race;
  const { it } = player;
  target = null;
  nearest = LOOK_AHEAD;
  if (items && it && it.duivelKans > 0) {
    // Only an empty slot takes the wheel with the devil on it.
    it.slot = null;
    if (it.rad > 0) return;
    for (const box of items.boxen) if (box.weg <= 0) consider(race, player, box);
  } else if (stones && !duivel) {
    for (const stone of stones.lijst) if (stone.genomen < 0) consider(race, player, stone);
  }
}

/** One step: the computer follows its own line and this much beside it. */
export function steerToDevil(race: RaceState): void {
  const [player] = race.cars;
  findTarget(race, player);
  const edge = ROAD_HALF - EDGE;
  player.lijn = target
    ? clamp(target.lat, -edge, edge) - racingLine(race.path, player.distance)
    : 0;
}
