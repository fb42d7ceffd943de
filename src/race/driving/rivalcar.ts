/** How fast the opponents' cars are on each level. */
import { GK_EDEL_PK } from '../../career/gems';
import { autoProfiel, pkFactoren, stagesEffect, tnFactoren, tnPP } from '../../career/tuning';
import { requiredPower } from '../../career/unlock';
import { chain } from '../../core/base/chain';
import type { LevelId } from '../../core/base/settings';
import { TN_AANBEVOLEN, TN_BASIS_PK, TN_DELEN } from '../../data/tuning';
import type { CarPhysics, PerfFactors, RaceState } from '../model/types';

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

/** The car that the opponents tune, and the most stages they buy. */
const AUTO = 'gt';
const MOST_STAGES = 60;

/** The character of a GT as it comes, whatever the player's own has had from gems. */
const character = () => autoProfiel(AUTO, TN_BASIS_PK[AUTO]);
const rating = (stages: Readonly<Record<string, number>>, part?: string): number =>
  tnPP(AUTO, stagesEffect(stages, part, 1), character());

/** The next stage that brings the most rating for its price, or undefined. */
function bestBuy(stages: Readonly<Record<string, number>>): string | undefined {
  const now = rating(stages);
  let best: string | undefined;
  let gain = 0;
  for (const { id, stappen } of TN_DELEN) {
    const step = stappen[stages[id] ?? 0];
    if (!step || step.hel) continue;
    const w = (rating(stages, id) - now) / step.p;
    if (w <= gain) continue;
    gain = w;
    best = id;
  }
  return best;
}

/** The stages of a stock GT that is tuned, cheapest gain first, to the rating that suits a level. */
export function tunedStages(level: LevelId): Record<string, number> {
  const stages: Record<string, number> = {};
  for (let i = 0; i < MOST_STAGES; i++) {
    if (rating(stages) >= TN_AANBEVOLEN[level]) break;
    const id = bestBuy(stages);
    if (!id) break;
    stages[id] = (stages[id] ?? 0) + 1;
  }
  return stages;
}

/**
 * How much of what a tuned car lacks the opponents' lacks too. Up to "Medium" theirs is a plain one, of
 * which nothing is taken: a part that the player buys counts. From "Hard" on nobody would beat a plain
 * car with the tuning that the level recommends.
 */
const SHORTFALL: Readonly<Record<LevelId, number>> = {
  easy: 0,
  medium: 0,
  hard: 0.6,
  prof: 1,
  extreme: 0,
};

/** The levels on which the opponents also have the horsepower that a circuit asks of the player. */
const KEEPS_UP: ReadonlySet<LevelId> = new Set(['hard', 'prof', 'extreme']);

/**
 * What a GT that is tuned for a level has over a plain one, by the formula that the player's car goes
 * by. Where its tuning brings less horsepower than a circuit asks for, steps of the gem engine bring
 * the rest.
 */
function suitedCar(level: LevelId, asked = 0): RivalRef {
  const effect = stagesEffect(tunedStages(level));
  const missing = KEEPS_UP.has(level) ? asked - TN_BASIS_PK[AUTO] - effect.pk : 0;
  const steps = Math.max(0, Math.ceil(missing / GK_EDEL_PK));
  const f = tnFactoren(AUTO, effect);
  const p = autoProfiel(AUTO, TN_BASIS_PK[AUTO] + steps * GK_EDEL_PK);
  return { top: f.top * p.top, acc: f.acc * p.acc, grip: f.grip * p.grip, rem: f.rem * p.rem };
}

const refs = new Map<string, RivalRef>();

/** What the opponents' car has over a plain one. */
function gkAiRef(level: LevelId, asked = 0): RivalRef {
  const key = `${level} ${asked}`;
  let ref = refs.get(key);
  if (!ref) {
    const car = suitedCar(level, asked);
    const part = (key: keyof RivalRef): number => {
      const over = car[key] - 1;
      return 1 + over * (over < 0 ? SHORTFALL[level] : 1);
    };
    ref = { top: part('top'), acc: part('acc'), grip: part('grip'), rem: part('rem') };
    refs.set(key, ref);
  }
  return ref;
}

/** The player's own factors, raised to those of the opponents' car on a level and a circuit. */
export function raisedTo(own: PerfFactors, level: LevelId, circuit: string): PerfFactors {
  const theirs = gkAiRef(level, requiredPower(circuit));
  const part = (key: keyof RivalRef): number => Math.max(own[key], theirs[key]);
  return { ...own, top: part('top'), acc: part('acc'), grip: part('grip'), rem: part('rem') };
}

/**
 * How far the opponents' car follows a player's that has outgrown the level. Always well below 1, or a
 * part that one buys would help the others as much.
 */
const FOLLOWS: Readonly<Partial<Record<LevelId, number>>> = { prof: 0.6, extreme: 0.85 };

/** The car that the opponents of a race have. A one-make cup has its own answer. */
export const rivalRef = chain(({ niveau, circuitDef }: RaceState): RivalRef => {
  const ref = gkAiRef(niveau, requiredPower(circuitDef.id));
  const follows = FOLLOWS[niveau] ?? 0;
  const his = pkFactoren();
  const part = (key: keyof RivalRef): number =>
    ref[key] + follows * Math.max(0, his[key] - ref[key]);
  return { top: part('top'), acc: part('acc'), grip: part('grip'), rem: part('rem') };
});

function makeAiPhysics(race: RaceState): CarPhysics {
  const ref = rivalRef(race);
  const easing = GK_AI_MAKK[race.niveau];
  return {
    ...race.phys,
    maxSpeed: race.phys.maxSpeed * ref.top * easing.top,
    accel: race.phys.accel * ref.acc * easing.acc,
    grip: race.phys.grip * ref.grip * easing.grip,
    brake: race.phys.brake * ref.rem,
  };
}

/** What the opponents of a race drive on, made once per race and whenever the race's own physics change. */
export const aiPhys = (race: RaceState): CarPhysics => (race._aiPh ??= makeAiPhysics(race));
