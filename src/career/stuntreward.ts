/** What a run on a stunt track pays: the medal for its time, and what was collected on the way. */
import { ownValue } from '../core/base/storage';
import { __t, formatTime } from '../core/base/text';
import type { RaceState, SpectacleTally } from '../race/model/types';
import type { CircuitDef } from '../track/model/types';
import type { Career } from './career';
import { GOLD, type Medal, medailleTijden, medailleVoor, STUNT_MED } from './medals';
import { coinLines, type RewardLine } from './rewardline';

const NO_MEDAL = 10;
const BETTER = 50;
/** Treasure for gold, and for the best medal. */
const CHEST = { gold: 100, best: 200 };

export interface StuntRun {
  /** 0 for none, 1 bronze to 4 */
  medal: number;
  /** stored before this run */
  before: number;
  tijd: number;
}

/** What the player has won on a track: his best medal, 0 for none, and his best time (s). */
export function wonOn(
  { medaille = {}, stuntTijd = {}, stadion = {} }: Career,
  def: CircuitDef,
): { medal: number; tijd: number | undefined } {
  if (!def.boek)
    return { medal: ownValue(medaille, def.id) ?? 0, tijd: ownValue(stuntTijd, def.id) };
  const tijd = ownValue(stadion, def.id);
  return { medal: tijd === undefined ? 0 : medailleVoor(def, tijd), tijd };
}

/** The time that a medal is given for: that of the fastest lap. */
export const medalTime = ({ kind, cars: [player] }: RaceState): number =>
  kind.has.laps ? Math.min(...player.lapTimes) : player.finishTime;

/** What a race brought that was driven to its end; undefined without a medal. */
export const medalOf = (race: RaceState): Medal | undefined =>
  race.kind.has.medals ? STUNT_MED[medailleVoor(race.circuitDef, medalTime(race)) - 1] : undefined;

/** Enters the run in the career and says what it was worth. */
export function countStuntRun(c: Career, def: CircuitDef, tijd: number): StuntRun {
  const medal = medailleVoor(def, tijd);
  const before = wonOn(c, def).medal;
  if (!def.boek && medal > before) (c.medaille ??= {})[def.id] = medal;
  const times = def.boek ? (c.stadion ??= {}) : (c.stuntTijd ??= {});
  if (tijd < (times[def.id] ?? Number.POSITIVE_INFINITY)) times[def.id] = tijd;
  return { medal, before, tijd };
}

export function stuntLines(
  { medal, before, tijd }: StuntRun,
  def: CircuitDef,
  coins: SpectacleTally,
  multi: number,
): RewardLine[] {
  const lines: RewardLine[] = [];
  const won = STUNT_MED[medal - 1];
  const next = STUNT_MED[medal];
  const best = `${__t('beste ronde')} ${formatTime(tijd)}`;
  const ahead = next ? ` · ${next.icoon} ${formatTime(medailleTijden(def)[medal])}` : '';
  if (medal >= GOLD && medal > before)
    lines.push({
      tekst: __t('Schatkist'),
      sub: __t('voor je medaille'),
      n: (medal > GOLD ? CHEST.best : CHEST.gold) * multi,
      kist: true,
    });
  lines.push({
    tekst: won ? `${won.icoon} ${won.naam}` : __t('Geen medaille'),
    sub: best + ahead,
    n: Math.round((won ? (medal > before ? won.tok : won.tok / 4) : NO_MEDAL) * multi),
  });
  if (before > 0 && medal > before)
    lines.push({ tekst: __t('Betere medaille'), n: BETTER * multi });
  return [...lines, ...coinLines(coins)];
}
