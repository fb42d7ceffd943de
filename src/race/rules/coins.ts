/** Coins for what the player does well during a race. */
import { B, vrijeRit } from '../../career/career';
import type { CoinReason } from '../../career/rewardline';
import { credits } from '../../career/wallet';
import { PartList } from '../../core/base/parts';
import { __t } from '../../core/base/text';
import { showMessage } from '../model/feedback';
import { countsForPlayer } from '../model/state';
import type { RaceState } from '../model/types';
import { spelerPositie } from './events';

/** Seconds of one drift that pay, and the coins for each. */
const DRIFT: readonly { na: number; munten: number; tekst?: () => string }[] = [
  { na: 1.2, munten: 3 },
  { na: 2.4, munten: 5, tekst: () => __t('SUPER DRIFT!') },
  { na: 3.6, munten: 8, tekst: () => __t('MEGA DRIFT!') },
];
/** Coins for each place gained, for each when it ends in the lead, and for one's fastest lap. */
const OVERTAKE_COINS = 5;
const LEAD_COINS = 10;
const LAP_COINS = 10;
/** A perfect start. */
const START = 10;

/** Hears every payment: the number of coins. */
export const COINS = new PartList<number>();

/** This file's own memory of a race. */
interface CoinMemory {
  driftT: number;
  trap: number;
  /** best place so far; 0 before the first step */
  bestPlace: number;
  laps: number;
  start: boolean;
}
const tallies = new WeakMap<RaceState, CoinMemory>();

/** Coins count in a free race that the player drives, and only into the device's own wallet. */
const raceMuntenAan = (race: RaceState): boolean =>
  credits.demo &&
  B().raceTokens &&
  vrijeRit() &&
  !race.geesten &&
  !race.raceDone &&
  countsForPlayer(race);

/** Counts what the player did, also where it pays nothing. */
export function countDeed(race: RaceState, reason: string): void {
  const { tel } = race._sp;
  tel[reason] = (tel[reason] ?? 0) + 1;
}

/** Gives the player coins for `reason`. They are paid out at the finish. */
export function geefRaceMunten(race: RaceState, n: number, reason: CoinReason): void {
  // A drift pays in steps, and is one drift.
  if (reason !== 'drift' || n === DRIFT[0].munten) countDeed(race, reason);
  if (n <= 0 || !raceMuntenAan(race)) return;
  const { _sp, raceTime } = race;
  const twice = raceTime < _sp.dubbelTot ? 2 : 1;
  const coins = Math.max(1, Math.round(n * B().multi * twice));
  _sp.munten += coins;
  _sp.muntLijst[reason] = (_sp.muntLijst[reason] ?? 0) + coins;
  _sp.muntBij = coins;
  _sp.muntOp = raceTime;
  COINS.run(coins);
}

/** Tells of coins; they also stand below news of a lap that is being read. */
function announceCoins(race: RaceState, tekst: string, coins: number, t: number): void {
  const sub = `+${coins} ${__t('munten')}`;
  showMessage(race, { tekst, sub, t, kleur: '#ffc247', kind: 'moment' }, true);
}

function payDrift(race: RaceState, v: CoinMemory, dt: number): void {
  if (!race.drift) {
    v.driftT = v.trap = 0;
    return;
  }
  v.driftT += dt;
  const trap = DRIFT[v.trap];
  if (!trap || v.driftT <= trap.na) return;
  v.trap++;
  geefRaceMunten(race, trap.munten, 'drift');
  if (trap.tekst) announceCoins(race, trap.tekst(), trap.munten, 1.2);
}

/** Only places that the player never had before pay: losing one and winning it back doesn't. */
function payOvertakes(race: RaceState, v: CoinMemory): void {
  const pos = spelerPositie(race);
  if (v.bestPlace && pos < v.bestPlace && race.raceTime > 1)
    geefRaceMunten(
      race,
      (v.bestPlace - pos) * (pos === 1 ? LEAD_COINS : OVERTAKE_COINS),
      'inhalen',
    );
  if (!v.bestPlace || pos < v.bestPlace) v.bestPlace = pos;
}

function fastLap(race: RaceState, v: CoinMemory): void {
  const { lapTimes, lastLap } = race.cars[0];
  if (lapTimes.length === v.laps) return;
  v.laps = lapTimes.length;
  if (v.laps < 2 || lapTimes.some((t) => t < lastLap)) return;
  geefRaceMunten(race, LAP_COINS, 'ronde');
  announceCoins(race, __t('SNELLE RONDE!'), LAP_COINS, 1.4);
}

/** One physics step of the coins, until the player has finished. */
export function muntStap(race: RaceState, dt: number): void {
  if (race.cars[0].finished || !raceMuntenAan(race)) return;
  let v = tallies.get(race);
  if (!v) tallies.set(race, (v = { driftT: 0, trap: 0, bestPlace: 0, laps: 0, start: false }));
  if (race._sp.perfectStart && !v.start) {
    v.start = true;
    geefRaceMunten(race, START, 'start');
  }
  payDrift(race, v, dt);
  payOvertakes(race, v);
  fastLap(race, v);
}
