/** How fast the opponents' cars are on each level. */
import { stagesEffect, tnFactoren, tnPP } from '../../career/tuning';
import { chain } from '../../core/chain';
import type { LevelId } from '../../core/settings';
import { TN_AANBEVOLEN, TN_DELEN } from '../../data/tuning';
import type { CarPhysics, RaceState } from '../model/types';

/** Factors on the opponents' top speed, drive and grip, per level. */
const GK_AI_MAKK: Readonly<Record<LevelId, { top: number; acc: number; grip: number }>> = {
  easy: { top: 0.91, acc: 0.87, grip: 0.94 },
  medium: { top: 0.95, acc: 0.925, grip: 0.96 },
  hard: { top: 0.97, acc: 0.95, grip: 0.98 },
  prof: { top: 0.985 * 1.012, acc: 0.97, grip: 0.99 * 1.015 },
  extreme: { top: 0.98, acc: 0.97, grip: 0.985 },
};

/** What a tuned car has over a plain one: factors from 1. */
export interface RivalRef {
  top: number;
  acc: number;
  grip: number;
  rem: number;
}

const PLAIN: RivalRef = { top: 1, acc: 1, grip: 1, rem: 1 };
/** The car that the opponents tune, and the most stages they buy. */
const AUTO = 'gt';
const MOST_STAGES = 60;

/** The next stage that brings the most rating for its price, or undefined. */
function bestBuy(stages: Readonly<Record<string, number>>): string | undefined {
  const now = tnPP(AUTO, stagesEffect(stages));
  let best: string | undefined;
  let gain = 0;
  for (const { id, stappen } of TN_DELEN) {
    const step = stappen[stages[id] ?? 0];
    if (!step || step.hel) continue;
    const w = (tnPP(AUTO, stagesEffect(stages, id, 1)) - now) / step.p;
    if (w <= gain) continue;
    gain = w;
    best = id;
  }
  return best;
}

/** Tunes a stock GT, cheapest gain first, until it has the rating that suits the level. */
function tunedGt(level: LevelId): RivalRef {
  const stages: Record<string, number> = {};
  for (let i = 0; i < MOST_STAGES; i++) {
    if (tnPP(AUTO, stagesEffect(stages)) >= TN_AANBEVOLEN[level]) break;
    const id = bestBuy(stages);
    if (!id) break;
    stages[id] = (stages[id] ?? 0) + 1;
  }
  const f = tnFactoren(AUTO, stagesEffect(stages));
  return {
    top: Math.max(1, f.top),
    acc: Math.max(1, f.acc),
    grip: Math.max(1, f.grip),
    rem: Math.max(1, f.rem),
  };
}

const refs: Partial<Record<LevelId, RivalRef>> = {};

/** The opponents' tuning: none on the first two levels, then what one needs to win there. */
export const gkAiRef = (level: LevelId): RivalRef =>
  (refs[level] ??= level === 'easy' || level === 'medium' ? PLAIN : tunedGt(level));

/** What the opponents of a race drive on. A one-make cup has its own answer. */
export const makeAiPhysics = chain((race: RaceState): CarPhysics => {
  const ref = gkAiRef(race.niveau);
  const easing = GK_AI_MAKK[race.niveau];
  return {
    ...race.phys,
    maxSpeed: race.phys.maxSpeed * ref.top * easing.top,
    accel: race.phys.accel * ref.acc * easing.acc,
    grip: race.phys.grip * ref.grip * easing.grip,
    brake: race.phys.brake * ref.rem,
  };
});

/** The same, made once per race and whenever the race's own physics change. */
export const aiPhys = (race: RaceState): CarPhysics => (race._aiPh ??= makeAiPhysics(race));
