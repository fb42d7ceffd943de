/**
 * Tuning: the stages that a car has, and what they make of its figures, its rating and its
 * boosts.
 */
import { chain } from '../core/base/chain';
import { clamp } from '../core/base/math';
import { keuze } from '../core/base/settings';
import { ownValue } from '../core/base/storage';
import { CAR_TYPES } from '../data/cartypes';
import { VOERTUIGEN } from '../data/specialcars';
import {
  AUTO_TERREIN,
  GK_PK_REF,
  GK_START_EXTRA,
  TN_DELEN,
  TN_KG_MAX,
  TN_PK_MAX,
  TN_POINTS,
  type TuningEffect,
  type TuningPart,
} from '../data/tuning';
import { carStats, statsToPhysics, typePhys } from '../race/model/cartypes';
import { ARCADE } from '../race/model/handling';
import { state } from '../race/model/state';
import type { PerfFactors } from '../race/model/types';
import { B, bewaarCarriere, C, vrijeRit } from './career';
import { heeftCos } from './cosmetics';
import { raceType } from './garagecar';
import { gkPkBasis } from './gems';
import { autoSlot } from './stars';

/** Factors on a car's top speed, drive, grip and braking. */
export interface Factors {
  top: number;
  acc: number;
  grip: number;
  rem: number;
}

export interface CarSpecs {
  /** hp */
  pk: number;
  /** top speed as the speedometer shows it (km/h) */
  top: number;
  /** seconds from standstill to a shown 200 km/h */
  nul100: number;
  /** metres from a shown 200 km/h to standstill */
  remweg: number;
  /** g */
  grip: number;
  kg: number;
  /** performance rating */
  pp: number;
}

/** Shown km/h per m/s: the speedometer flatters. */
export const KMU = 6.1;
/** Boosts of an untuned car: how many, and how long (s). */
const BOOSTS = 3;
const BOOST_SEC = 2.5;
export const STOCK_BOOSTS = { aantal: BOOSTS, duur: BOOST_SEC };

export const tnDeel = (id: string): TuningPart | undefined => TN_DELEN.find((d) => d.id === id);

/** The car that a question is about: the given one, the player's in the race, or the chosen one. */
const tnAuto = (type?: string): string => type || state?.cars[0]?.type || keuze.type || 'gt';

/** Old levels ran to 6 for every part; these are the stages that 6 becomes. */
const OLD_STAGES = { motor: 4, turbo: 3, banden: 3, remmen: 3, gewicht: 4 } as const;

/** Moves the levels of the first workshop, which counted for every car, to the chosen car. */
function migrate(): void {
  const c = C();
  c.tuneMig = 1;
  const steps = tnU(keuze.type || 'gt');
  for (const id of ['motor', 'turbo', 'banden', 'remmen', 'gewicht'] as const) {
    const step = Math.round((Math.min(6, c.upg[id]) / 6) * OLD_STAGES[id]);
    if (step > 0) steps[id] = step;
  }
  bewaarCarriere();
}

/** The stages bought for a car, by part; an absent part is stock. */
export function tnU(type?: string): Record<string, number> {
  const c = C();
  if (!c.tuneMig) migrate();
  c.tuning ??= {};
  const auto = tnAuto(type);
  return ownValue(c.tuning, auto) ?? (c.tuning[auto] = {});
}

/** Stages of one part in a record, never more than it has. */
const stageOf = (stages: Readonly<Record<string, number>>, { id, stappen }: TuningPart): number =>
  clamp(Math.floor(ownValue(stages, id) ?? 0), 0, stappen.length);

/** Stages that the player bought of one part. */
export function tnStap(type: string | undefined, id: string): number {
  const part = tnDeel(id);
  return part ? stageOf(tnU(type), part) : 0;
}

const noEffect = (): TuningEffect => ({
  pk: 0,
  acc: 0,
  top: 0,
  grip: 0,
  regen: 0,
  vgrip: 0,
  rem: 0,
  kg: 0,
  nduur: 0,
  nkracht: 0,
  nextra: 0,
  lag: 0,
  lsd1: 0,
  lsd2: 0,
  aero: 0,
  kerb: 0,
  knal: 0,
  punten: 0,
});
const NO_EFFECT = noEffect();
const isEffect = (field: string): field is keyof TuningEffect => Object.hasOwn(NO_EFFECT, field);

/**
 * What stages do together, or would do with some more of one part; a part that isn't in the record
 * is stock.
 */
export function stagesEffect(
  stages: Readonly<Record<string, number>>,
  extraPart?: string,
  extra = 0,
): TuningEffect {
  const e = noEffect();
  for (const part of TN_DELEN) {
    const added = part.id === extraPart ? extra : 0;
    const n = clamp(stageOf(stages, part) + added, 0, part.stappen.length);
    if (n === 0) continue;
    for (const [field, value] of Object.entries(part.stappen[n - 1])) {
      if (isEffect(field) && typeof value === 'number') e[field] += value;
    }
    e.punten += n * (TN_POINTS[part.id] ?? 0);
  }
  return e;
}

/** The same for the stages that the player bought for a car. */
export const tnEffect = (type?: string, extraPart?: string, extra?: number): TuningEffect =>
  stagesEffect(tnU(type), extraPart, extra);

/** What tuning makes of a car. A stock car stays below its type's own figures. */
export function tnFactoren(type: string, e = tnEffect(type), rain = false): Factors {
  if (!B().upgrades) return { top: 1, acc: 1, grip: 1, rem: 1 };
  const pk = (e.pk + (ownValue(GK_START_EXTRA, type) ?? 0)) / TN_PK_MAX;
  const kg = e.kg / TN_KG_MAX;
  return {
    top: 0.93 + 0.14 * pk + e.top,
    acc: 0.86 + 0.2 * pk + e.acc + 0.06 * kg,
    grip: 0.94 + (rain ? e.regen : e.grip) + e.vgrip + 0.01 * kg,
    rem: 0.9 + e.rem + 0.03 * kg,
  };
}

/** A car's own character: what its price and its horsepower do, before any tuning. */
export function autoProfiel(type: string, power = gkPkBasis(type)): Factors {
  const p: Factors = { top: 1, acc: 1, grip: 1, rem: 1 };
  const auto = ownValue(VOERTUIGEN, type);
  if (auto) {
    const q = clamp((auto.prijs - 1800) / 2200, 0, 1);
    p.top += 0.07 * q;
    p.acc += 0.08 * q;
    p.grip += 0.045 * q;
    p.rem += 0.045 * q;
    if (ownValue(AUTO_TERREIN, type)) {
      p.top *= 0.95;
      p.grip *= 0.985;
      p.acc *= 1.03;
    }
  }
  const f = clamp(power / GK_PK_REF, 0.3, 3.2);
  p.top *= f ** 0.12;
  p.acc *= f ** 0.3;
  return p;
}

/** Horsepower with everything on it: what is shown and what circuits ask for. */
export const pk = (type?: string, e?: TuningEffect): number => {
  const auto = tnAuto(type);
  return gkPkBasis(auto) + (B().upgrades ? (e ?? tnEffect(auto)).pk : 0);
};

/** Performance rating: one number for how good a car is. */
export function tnPP(type?: string, e?: TuningEffect, character?: Factors): number {
  const auto = tnAuto(type);
  const effect = e ?? tnEffect(auto);
  const f = tnFactoren(auto, effect);
  const p = character ?? autoProfiel(auto);
  const sum =
    0.3 * f.top * p.top + 0.3 * f.acc * p.acc + 0.25 * f.grip * p.grip + 0.15 * f.rem * p.rem;
  return Math.round(300 + (sum - 0.907) * 2000 + (B().upgrades ? effect.punten : 0));
}

/** The best rating among the cars that the player may drive. */
export const tnBestePP = (): number =>
  Math.max(
    ...Object.keys(CAR_TYPES)
      .filter((type) => autoSlot(type) === null)
      .filter((type) => !Object.hasOwn(VOERTUIGEN, type) || heeftCos('auto', type))
      .map((type) => tnPP(type)),
  );

/** Seconds from standstill to a speed, in steps of a hundredth; 30 when it is never reached. */
function accelerationTime(target: number, top: number, acc: number): number {
  let step = 0;
  for (let v = 0; v < target && step < 3000; step++) {
    v += acc * Math.max(0.06, 1 - (v / top) ** 2) * 0.01;
  }
  return step / 100;
}

/** The figures of a car as the workshop shows them, with the handling mode in force. */
export function autoSpecs(type?: string, e?: TuningEffect): CarSpecs {
  const auto = tnAuto(type);
  const effect = e ?? tnEffect(auto);
  const f = tnFactoren(auto, effect);
  const p = autoProfiel(auto);
  const ph = typePhys(statsToPhysics(carStats()), auto, carStats());
  const top = ph.maxSpeed * f.top * p.top;
  const brake = ph.brake * ARCADE.rem * f.rem * p.rem;
  const grip = ph.grip * ARCADE.grip * f.grip * p.grip;
  const target = 200 / KMU;
  const tonnes = ownValue(CAR_TYPES, auto)?.massa || 1;
  return {
    pk: pk(auto, effect),
    top: Math.round(top * KMU),
    nul100: Math.round(accelerationTime(target, top, ph.accel * f.acc * p.acc) * 10) / 10,
    remweg: Math.round((target * target) / (2 * brake)),
    grip: Math.round((grip / 9.81) * 100) / 100,
    kg: Math.round((tonnes * 1000 - (B().upgrades ? effect.kg : 0)) / 10) * 10,
    pp: tnPP(auto, effect),
  };
}

/**
 * What the player's car gains in the race that runs. The race asks once and keeps the answer.
 * Official races and stunt tracks are the same for everybody.
 */
export const pkFactoren = chain((): PerfFactors => {
  if (!vrijeRit() || (state && !state.kind.has.tuning)) {
    return { top: 1, acc: 1, grip: 1, rem: 1 };
  }
  const type = tnAuto();
  const e = tnEffect(type);
  const f = tnFactoren(type, e, state?.weer === 'regen');
  const p = autoProfiel(type);
  const on = B().upgrades ? 1 : 0;
  return {
    top: f.top * p.top,
    acc: f.acc * p.acc,
    grip: f.grip * p.grip,
    rem: f.rem * p.rem,
    nitro: 1 + on * e.nkracht,
    lag: on * e.lag,
    lsd1: on * e.lsd1,
    lsd2: on * e.lsd2,
    aero: on * e.aero,
    kerb: on * e.kerb,
  };
});

/** How many boosts the next race gives and how long each lasts (s). */
export const raceBoosts = chain((): { aantal: number; duur: number } => {
  if (!vrijeRit() || !B().upgrades) return STOCK_BOOSTS;
  const e = tnEffect(raceType());
  return { aantal: BOOSTS + e.nextra, duur: BOOST_SEC * (1 + e.nduur) };
});

/** For the admin: every stage of every part for every car, or none at all. */
export function tnZetAlles(full: boolean): void {
  const c = C();
  c.tuneMig = 1;
  c.tuning = Object.fromEntries(
    Object.keys(CAR_TYPES).map((type) => [
      type,
      full ? Object.fromEntries(TN_DELEN.map((d) => [d.id, d.stappen.length])) : {},
    ]),
  );
  bewaarCarriere();
}
