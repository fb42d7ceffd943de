/** What a finished race brings the player: tokens, experience, stars and what they open. */
import { clamp } from '../core/base/math';
import { PartList } from '../core/base/parts';
import type { LevelId } from '../core/base/settings';
import { ownValue } from '../core/base/storage';
import { __t } from '../core/base/text';
import { NIVEAUS } from '../data/levels';
import { countsForPlayer } from '../race/model/state';
import type { RaceState } from '../race/model/types';
import { B, bewaarCarriere, C, type Career, RANGEN, rangVan, vandaag, vrijeRit } from './career';
import type { ChallengeResult } from './challenge';
import type { UnlockBonus } from './openbonus';
import { coinLines, type RewardLine } from './rewardline';
import { countStuntRun, medalTime, stuntLines, wonOn } from './stuntreward';
import { tnT } from './texts';
import { openLijst } from './unlock';
import { bewaarDemo, credits } from './wallet';

/** Tokens for places 1 to 6, and for any place behind them. */
const PLEK_TOKEN = [100, 65, 45, 25, 15, 10];
const LAST_PLACES_TOKENS = 5;
/** Factor on tokens and experience. */
const NIV_TOKEN: Readonly<Record<LevelId, number>> = {
  easy: 1,
  medium: 1.5,
  hard: 2,
  prof: 3,
  extreme: 4,
};
/** Tokens that a first podium on a circuit and level adds up to, by place. */
const EP = [400, 200, 100];
const CHEST = 50;
const CHEST_CLEAN = 30;
const CLEAN = 20;
const RECORD = 25;
const DAY_BONUS = 100;
const STREAK = 150;
const STREAK_LENGTH = 3;

export type { RewardLine };

/** What a race brought the player. */
export interface Reward {
  regels: RewardLine[];
  /** tokens of all lines */
  totaal: number;
  /** stars of this race, and how many of them are new */
  sterren: number;
  sterNieuw: number;
  /** experience of this race, and all of it now */
  xp: number;
  xpNa: number;
  /** rank before and after, and the tokens that the new one paid */
  rang0: number;
  rang1: number;
  rangBonus: number;
  /** what opened, with the keys of `openLijst` */
  nieuwOpen: string[];
  /** tokens for what opened for the first time; the wallet has them already */
  openBonus?: UnlockBonus | null;
  /** the wallet is the device's own */
  demo: boolean;
  /** tokens in the wallet now */
  saldo: number;
  /** gems of this race, and how many there are now */
  edel?: { regels: { tekst: string; n: number }[]; totaal: number; saldo: number };
}

/** A finished race as the rules below look at it. */
export interface FinishedRace {
  race: RaceState;
  /** from 1 */
  pos: number;
  /** fastest race so far */
  record: boolean;
  /** counts for the career */
  vrij: boolean;
  /** longer races pay more: 1 for three laps, at most 3 */
  rondeF: number;
  /** the admin's factor on tokens */
  multi: number;
  /** the circuit had no podium before, and this stunt medal */
  firstPodium: boolean;
  medalBefore: number;
  /** what it brought for today's challenge */
  challenge: ChallengeResult | null;
}

/**
 * What other features add to a reward, in order, before it is paid: lines, or keys of what opened.
 * The career already holds the race by then.
 */
export const REWARD = new PartList<Reward, FinishedRace>();

const placeValue = ({ pos, rondeF }: FinishedRace, factor: number): number =>
  (PLEK_TOKEN[pos - 1] ?? LAST_PLACES_TOKENS) * factor * rondeF;

/** A better place than ever on this circuit and level. In steps it adds up to the same. */
function tnPodiumBonus(
  c: Career,
  circuit: string,
  level: LevelId,
  pos: number,
  multi: number,
): RewardLine | null {
  c.eerstePod ??= {};
  const key = `${circuit}|${level}`;
  const old = ownValue(c.eerstePod, key) ?? 9;
  if (pos > EP.length || pos >= old) return null;
  c.eerstePod[key] = pos;
  return {
    tekst: tnT('Podiumbonus'),
    sub: tnT('eerste keer zo hoog op dit niveau'),
    n: Math.round((EP[pos - 1] - (EP[old - 1] ?? 0)) * NIV_TOKEN[level] * multi),
  };
}

/** Every third win in a row pays. */
function tnReeks(c: Career, pos: number, multi: number): RewardLine | null {
  c.winReeks = pos === 1 ? (c.winReeks ?? 0) + 1 : 0;
  if (!c.winReeks || c.winReeks % STREAK_LENGTH) return null;
  return {
    tekst: tnT('Winreeks'),
    sub: tnT('3 keer op rij gewonnen'),
    n: Math.round(STREAK * multi),
  };
}

function dagbonus(c: Career, multi: number): RewardLine | null {
  const day = vandaag();
  if (!B().dagbonus || c.dag === day) return null;
  c.dag = day;
  return {
    tekst: __t('Dagbonus'),
    sub: __t('eerste race van vandaag'),
    n: Math.round(DAY_BONUS * multi),
  };
}

function linesOf(c: Career, ride: FinishedRace): RewardLine[] {
  const { race, pos, vrij, rondeF, multi } = ride;
  const { niveau, _sp } = race;
  const factor = vrij ? NIV_TOKEN[niveau] : 1;
  const clean = _sp.botsingen === 0;
  const laps = rondeF > 1 ? ` · ${race.path.laps}${__t(' rondes')}` : '';
  const lines: (RewardLine | null | false)[] = [
    vrij &&
      pos === 1 && {
        tekst: __t('Schatkist'),
        sub: __t('voor je overwinning'),
        n: Math.round((CHEST * factor + (clean ? CHEST_CLEAN : 0)) * rondeF * multi),
        kist: true,
      },
    {
      tekst: `${__t('Plek ')}${pos}`,
      sub: vrij ? NIVEAUS[niveau].naam + laps : undefined,
      n: Math.round(placeValue(ride, factor) * multi),
    },
    ...coinLines(_sp),
    vrij && tnPodiumBonus(c, race.circuitDef.id, niveau, pos, multi),
    vrij && tnReeks(c, pos, multi),
    clean &&
      B().raceTokens && {
        tekst: __t('Schone race'),
        sub: __t('nergens geraakt'),
        n: Math.round(CLEAN * multi),
      },
    ride.record && { tekst: __t('Nieuw record'), n: Math.round(RECORD * multi) },
    dagbonus(c, multi),
  ];
  return lines.filter((r): r is RewardLine => !!r);
}

/** Stars, wins and podiums: what opens circuits and levels. Gives the stars that are new. */
function countAchievement(c: Career, { race, pos }: FinishedRace, stars: number): number {
  const { id } = race.circuitDef;
  const { medals } = race.kind.has;
  if (pos === 1 && !medals) c.wins[race.niveau] = (ownValue(c.wins, race.niveau) ?? 0) + 1;
  if (!stars) return 0;
  c.podium[id] = true;
  const key = `${id}|${medals ? 'stunt' : race.niveau}`;
  const old = ownValue(c.sterren, key) ?? 0;
  c.sterren[key] = Math.max(old, stars);
  return c.sterren[key] - old;
}

/**
 * Enters a race that the player finished in the career and pays for it. Once per race, after its
 * record was registered. A race that the computer drove brings nothing.
 */
export function carriereNaRace(
  race: RaceState,
  pos: number,
  record: boolean,
  challenge: ChallengeResult | null = null,
): Reward | null {
  if (!countsForPlayer(race)) return null;
  const c = C();
  const { id } = race.circuitDef;
  const ride: FinishedRace = {
    race,
    pos,
    record,
    firstPodium: ownValue(c.podium, id) !== true,
    medalBefore: wonOn(c, race.circuitDef).medal,
    challenge,
    vrij: vrijeRit(),
    rondeF: clamp(race.path.laps / 3, 1, 3),
    multi: B().multi,
  };
  const wasOpen = new Set(openLijst());
  const { demo } = credits;
  const { circuitDef: def, _sp } = race;
  const run = race.kind.has.medals ? countStuntRun(c, def, medalTime(race)) : null;
  const daily = run && demo ? dagbonus(c, ride.multi) : null;
  const regels = !demo
    ? []
    : run
      ? [...stuntLines(run, def, _sp, ride.multi), ...(daily ? [daily] : [])]
      : linesOf(c, ride);

  const sterren = run ? Math.min(3, run.medal) : Math.max(0, 4 - pos);
  const sterNieuw = ride.vrij && race.kind.has.career ? countAchievement(c, ride, sterren) : 0;
  const worth = run ? 40 + 40 * run.medal : placeValue(ride, NIV_TOKEN[race.niveau]);
  const xp = Math.round(worth) + _sp.munten;
  const rang0 = rangVan(c.xp);
  c.xp += xp;
  c.rang = rangVan(c.xp);
  const rangBonus = RANGEN.slice(rang0 + 1, c.rang + 1).reduce((sum, r) => sum + r.tokens, 0);

  const reward: Reward = {
    regels,
    totaal: 0,
    sterren,
    sterNieuw,
    xp,
    xpNa: c.xp,
    rang0,
    rang1: c.rang,
    rangBonus: demo ? rangBonus : 0,
    nieuwOpen: ride.vrij ? openLijst().filter((key) => !wasOpen.has(key)) : [],
    demo,
    saldo: 0,
  };
  REWARD.run(reward, ride);

  reward.totaal = regels.reduce((sum, { n }) => sum + n, 0);
  credits.saldo += reward.totaal + reward.rangBonus;
  reward.saldo = credits.saldo;
  bewaarDemo();
  bewaarCarriere();
  return reward;
}
