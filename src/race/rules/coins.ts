import { B, vrijeRit } from '../../career/career';
import { credits } from '../../career/wallet';
import { PartList } from '../../core/parts';
import { __t } from '../../core/text';
import { showMessage } from '../model/feedback';
import { teltMee } from '../model/state';
import type { RaceState } from '../model/types';
import { spelerPositie } from './events';

/** Seconds of one drift that pay, and the coins for each. */
const DRIFT: readonly { na: number; munten: number; tekst?: () => string }[] = [
  { na: 1.2, munten: 3 },
  { na: 2.4, munten: 5, tekst: () => __t('SUPER DRIFT!') },
  { na: 3.6, munten: 8, tekst: () => __t('MEGA DRIFT!') },
];
/** Coins for each place gained, for each when it ends in the lead, and for one's fastest lap. */
const INHALEN = 5;
const AAN_KOP = 10;
const RONDE = 10;
/** A perfect start. */
const START = 10;

/** Hears every payment: the number of coins. */
export const COINS = new PartList<number>();

/** This file's own memory of a race. */
interface Verloop {
  driftT: number;
  trap: number;
  /** best place so far; 0 before the first step */
  besteP: number;
  rondes: number;
  start: boolean;
}
const verlopen = new WeakMap<RaceState, Verloop>();

/** Coins count in a free race that the player drives, and only into the device's own wallet. */
export const raceMuntenAan = (race: RaceState): boolean =>
  credits.demo && B().raceTokens && vrijeRit() && !race.geesten && !race.raceDone && teltMee(race);

/** Gives the player coins for `reden`. They are paid out at the finish. */
export function geefRaceMunten(race: RaceState, n: number, reden: string): void {
  if (n <= 0 || !raceMuntenAan(race)) return;
  const { _sp, raceTime } = race;
  const dubbel = raceTime < _sp.dubbelTot ? 2 : 1;
  const munten = Math.max(1, Math.round(n * B().multi * dubbel));
  _sp.munten += munten;
  _sp.muntLijst[reden] = (_sp.muntLijst[reden] ?? 0) + munten;
  _sp.muntBij = munten;
  _sp.muntOp = raceTime;
  COINS.run(munten);
}

/** Tells of coins; they also stand below news of a lap that is being read. */
function meld(race: RaceState, tekst: string, munten: number, t: number): void {
  const sub = `+${munten} ${__t('munten')}`;
  showMessage(race, { tekst, sub, t, kleur: '#ffc247', kind: 'moment' }, true);
}

function drift(race: RaceState, v: Verloop, dt: number): void {
  if (!race.drift) {
    v.driftT = v.trap = 0;
    return;
  }
  v.driftT += dt;
  const trap = DRIFT[v.trap];
  if (!trap || v.driftT <= trap.na) return;
  v.trap++;
  geefRaceMunten(race, trap.munten, 'drift');
  if (trap.tekst) meld(race, trap.tekst(), trap.munten, 1.2);
}

/** Only places that the player never had before pay: losing one and winning it back doesn't. */
function inhalen(race: RaceState, v: Verloop): void {
  const pos = spelerPositie(race);
  if (v.besteP && pos < v.besteP && race.raceTime > 1)
    geefRaceMunten(race, (v.besteP - pos) * (pos === 1 ? AAN_KOP : INHALEN), 'inhalen');
  if (!v.besteP || pos < v.besteP) v.besteP = pos;
}

function snelleRonde(race: RaceState, v: Verloop): void {
  const { lapTimes, lastLap } = race.cars[0];
  if (lapTimes.length === v.rondes) return;
  v.rondes = lapTimes.length;
  if (v.rondes < 2 || lapTimes.some((t) => t < lastLap)) return;
  geefRaceMunten(race, RONDE, 'ronde');
  meld(race, __t('SNELLE RONDE!'), RONDE, 1.4);
}

/** One physics step of the coins, until the player has finished. */
export function muntStap(race: RaceState, dt: number): void {
  if (race.cars[0].finished || !raceMuntenAan(race)) return;
  let v = verlopen.get(race);
  if (!v) verlopen.set(race, (v = { driftT: 0, trap: 0, besteP: 0, rondes: 0, start: false }));
  if (race._sp.perfecteStart && !v.start) {
    v.start = true;
    geefRaceMunten(race, START, 'start');
  }
  drift(race, v, dt);
  inhalen(race, v);
  snelleRonde(race, v);
}
