/** What a run on a stunt track pays: the medal for its time, and what was collected on the way. */
import { __t, formatTime } from '../core/base/text';
import type { CircuitDef } from '../track/model/types';
import type { Career } from './career';
import { GOLD, medailleTijden, medailleVoor, STUNT_MED } from './medals';
import type { RewardLine } from './rewardline';

const NO_MEDAL = 10;
const BETTER = 50;
/** Treasure for gold, and for the best medal. */
const CHEST = { gold: 100, best: 200 };

/** Coins by what earned them. */
const COIN_LINES: Readonly<Record<string, () => string>> = {
  sprong: () => __t('Sprongen'),
  ring: () => __t('Gouden ringen'),
  munt: () => __t('Munten van de baan'),
  munten: () => __t('Munten van de baan'),
  box: () => __t('Mysteryboxen'),
};

export interface StuntRun {
  /** 0 for none, 1 bronze to 4 */
  medal: number;
  /** stored before this run */
  before: number;
  tijd: number;
}

/** Enters the run in the career and says what it was worth. */
export function countStuntRun(c: Career, def: CircuitDef, tijd: number): StuntRun {
  const medal = medailleVoor(def, tijd);
  const medals = (c.medaille ??= {});
  const times = (c.stuntTijd ??= {});
  const before = medals[def.id] ?? 0;
  if (medal > before) medals[def.id] = medal;
  if (tijd < (times[def.id] ?? Number.POSITIVE_INFINITY)) times[def.id] = tijd;
  return { medal, before, tijd };
}

export function stuntLines(
  { medal, before, tijd }: StuntRun,
  def: CircuitDef,
  coins: Readonly<Record<string, number>>,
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
  for (const [reason, text] of Object.entries(COIN_LINES)) {
    const n = coins[reason] ?? 0;
    if (n > 0) lines.push({ tekst: text(), n });
  }
  return lines;
}
