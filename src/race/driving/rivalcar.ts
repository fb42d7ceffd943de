import { stagesEffect, tnFactoren, tnPP } from '../../career/tuning';
import { chain } from '../../core/chain';
import type { NiveauId } from '../../core/settings';
import { TN_AANBEVOLEN, TN_DELEN } from '../../data/tuning';
import type { CarPhysics, RaceState } from '../model/types';

/** Factors on the opponents' top speed, drive and grip, per level. */
const GK_AI_MAKK: Readonly<Record<NiveauId, { top: number; acc: number; grip: number }>> = {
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
const MEESTE = 60;

/** The next stage that brings the most rating for its price, or undefined. */
function besteKoop(stages: Readonly<Record<string, number>>): string | undefined {
  const nu = tnPP(AUTO, stagesEffect(stages));
  let beste: string | undefined;
  let winst = 0;
  for (const { id, stappen } of TN_DELEN) {
    const stap = stappen[stages[id] ?? 0];
    if (!stap || stap.hel) continue;
    const w = (tnPP(AUTO, stagesEffect(stages, id, 1)) - nu) / stap.p;
    if (w <= winst) continue;
    winst = w;
    beste = id;
  }
  return beste;
}

/** Tunes a stock GT, cheapest gain first, until it has the rating that suits the level. */
function tunedGt(niveau: NiveauId): RivalRef {
  const stages: Record<string, number> = {};
  for (let i = 0; i < MEESTE; i++) {
    if (tnPP(AUTO, stagesEffect(stages)) >= TN_AANBEVOLEN[niveau]) break;
    const id = besteKoop(stages);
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

const refs: Partial<Record<NiveauId, RivalRef>> = {};

/** The opponents' tuning: none on the first two levels, then what one needs to win there. */
export const gkAiRef = (niveau: NiveauId): RivalRef =>
  (refs[niveau] ??= niveau === 'easy' || niveau === 'medium' ? PLAIN : tunedGt(niveau));

/** What the opponents of a race drive on. A one-make cup has its own answer. */
export const maakAiPhys = chain((race: RaceState): CarPhysics => {
  const ref = gkAiRef(race.niveau);
  const makk = GK_AI_MAKK[race.niveau];
  return {
    ...race.phys,
    maxSpeed: race.phys.maxSpeed * ref.top * makk.top,
    accel: race.phys.accel * ref.acc * makk.acc,
    grip: race.phys.grip * ref.grip * makk.grip,
    brake: race.phys.brake * ref.rem,
  };
});

/** The same, made once per race and whenever the race's own physics change. */
export const aiPhys = (race: RaceState): CarPhysics => (race._aiPh ??= maakAiPhys(race));
