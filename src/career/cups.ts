/**
 * One-make cups: on nine circuits everybody drives the same car as it left the factory, and the best
 * driver wins.
 */
import { ownValue } from '../core/base/storage';
import { CAR_TYPES } from '../data/cartypes';
import { VOERTUIGEN } from '../data/specialcars';
import { TN_BASIS_PK, TN_PK_OTHERS } from '../data/tuning';
import type { PerfFactors } from '../race/model/types';
import { CIRCUITS } from '../track/model/circuits';
import { C, vrijeRit } from './career';
import { heeftCos } from './cosmetics';
import { autoProfiel, stagesEffect, tnFactoren } from './tuning';

export interface Cup {
  id: string;
  circuit: string;
  auto: string;
  naam: string;
}

const GK_MERKRACES: readonly Cup[] = [
  { id: 'retro-cup', circuit: 'duin', auto: 'retro', naam: 'Retro 66 Cup' },
  { id: 'rapido-cup', circuit: 'kust', auto: 'volks', naam: 'Rapido Turbo Cup' },
  { id: 'tokai-drift', circuit: 'berg', auto: 'tokai', naam: 'Tokai Hachi Drift Cup' },
  { id: 'stallion-nacht', circuit: 'nacht', auto: 'stallion', naam: 'Stallion V8 Night Race' },
  { id: 'elektra-ecup', circuit: 'ijsland', auto: 'elektra', naam: 'Elektra E-Cup' },
  { id: 'hyper-trophy', circuit: 'gp-zandvoort', auto: 'hyper', naam: 'Hyper Trophy' },
  { id: 'kaze-cup', circuit: 'nurburgring', auto: 'skyrunner', naam: 'Kaze Runner Cup' },
  { id: 'furia-supercup', circuit: 'gp-monza', auto: 'furia', naam: 'Furia Supercup' },
  { id: 'vulcano-v12', circuit: 'gp-spa', auto: 'vulcano', naam: 'Vulcano V12 Series' },
];

/** The cup held on a circuit. A missing car or circuit means that there is none. */
export const gkMerkVoor = (circuit: string): Cup | undefined =>
  GK_MERKRACES.find(
    (cup) =>
      cup.circuit === circuit &&
      Object.hasOwn(VOERTUIGEN, cup.auto) &&
      Object.hasOwn(CAR_TYPES, cup.auto) &&
      CIRCUITS.some(({ id }) => id === circuit),
  );

export const ownsCupCar = ({ auto }: Cup): boolean => heeftCos('auto', auto);
export const cupWon = ({ id }: Cup): boolean => ownValue(C().merkWins ?? {}, id) === true;

let running: Cup | null = null;

/** The cup that is set up or being raced, in a free race. */
export const runningCup = (): Cup | null => (vrijeRit() ? running : null);

export function enterCup(cup: Cup): boolean {
  if (!ownsCupCar(cup)) return false;
  running = cup;
  return true;
}

/** Leaving for a menu ends it, and so does another circuit. */
export function leaveCup(circuit?: string): void {
  if (running?.circuit !== circuit) running = null;
}

/** What a car of this type does as it left the factory. */
export function gkMerkF(type: string, rain = false): PerfFactors {
  const f = tnFactoren(type, stagesEffect({}), rain);
  const p = autoProfiel(type, ownValue(TN_BASIS_PK, type) ?? TN_PK_OTHERS);
  return {
    top: f.top * p.top,
    acc: f.acc * p.acc,
    grip: f.grip * p.grip,
    rem: f.rem * p.rem,
    nitro: 1,
    lag: 0,
    lsd1: 0,
    lsd2: 0,
    aero: 0,
    kerb: 0,
  };
}
