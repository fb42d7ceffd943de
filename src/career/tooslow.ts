/** After a race: whether the car is too slow for its level, for one that has just opened, or for the next. */
import { isRecord, readJson, store } from '../core/base/storage';
import type { RaceState } from '../race/model/types';
import { runningChallenge } from './challenge';
import { runningCup } from './cups';
import { gkPPInfo, goalCheck, nextGoal, type PPCheck } from './guide';
import { slotenAan } from './stars';
import { hoogsteOpenNiveau, NIV_ORDE } from './unlock';

const SEEN_LEVELS = 'gk-niv-gezien';

type Raced = Pick<RaceState, 'kind' | 'niveau'>;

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

/** In a cup and in today's challenge everybody has a car that is fast enough. */
const ownCarRaced = ({ kind }: Raced): boolean =>
  kind.has.tuning && !runningCup() && !runningChallenge();

/** The level of the next race, when the car is too slow for it. Who has just won there can do without. */
export function nextTooSlow(race: Raced, won: boolean): PPCheck | null {
  const next = ownCarRaced(race) ? goalCheck(nextGoal()) : null;
  return next?.laag && !(won && next.niv === race.niveau) ? next : null;
}

/** `news`: the level is one that has just opened. Null when there is nothing to warn about. */
export function tooSlow(race: Raced, won: boolean): { check: PPCheck; news: boolean } | null {
  const now = ownCarRaced(race) ? gkPPInfo(race.niveau) : null;
  if (!now) return null;
  const opened = newLevel();
  if (opened?.laag && NIV_ORDE.indexOf(opened.niv) > NIV_ORDE.indexOf(now.niv))
    return { check: opened, news: true };
  const check = now.laag && !won ? now : nextTooSlow(race, won);
  return check && { check, news: false };
}
