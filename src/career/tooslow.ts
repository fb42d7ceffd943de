/** After a race: whether the car is too slow for its level, or for one that has just opened. */
import { isRecord, readJson, store } from '../core/base/storage';
import type { RaceState } from '../race/model/types';
import { runningChallenge } from './challenge';
import { runningCup } from './cups';
import { gkPPInfo, type PPCheck } from './guide';
import { slotenAan } from './stars';
import { hoogsteOpenNiveau, NIV_ORDE } from './unlock';

const SEEN_LEVELS = 'gk-niv-gezien';

/** The highest open level, when no result told of it yet. */
function newLevel(): PPCheck | null {
  if (!slotenAan()) return null;
  const level = hoogsteOpenNiveau();
  const stored = readJson(SEEN_LEVELS);
  const seen = isRecord(stored) ? stored : {};
  if (seen[level]) return null;
  store.write(SEEN_LEVELS, JSON.stringify({ ...seen, [level]: 1 }));
  return gkPPInfo(level);
}

/** `news`: the level is one that has just opened. Null when there is nothing to warn about. */
export function tooSlow(
  { kind, niveau }: Pick<RaceState, 'kind' | 'niveau'>,
  won: boolean,
): { check: PPCheck; news: boolean } | null {
  // In a cup and in today's challenge everybody has a car that is fast enough.
  const lent = runningCup() || runningChallenge();
  const now = !kind.has.tuning || lent ? null : gkPPInfo(niveau);
  if (!now) return null;
  const opened = newLevel();
  if (opened?.laag && NIV_ORDE.indexOf(opened.niv) > NIV_ORDE.indexOf(now.niv))
    return { check: opened, news: true };
  return now.laag && !won ? { check: now, news: false } : null;
}
