/**
 * What happens in one physics step, 120 times a second. Imports and runs without a page, so that
 * whole races can be driven by programs and tests.
 */
import { stad2Registreer } from '../city/register';
import { berekenSlip, updateBoost } from '../race/driving/boost';
import { muntStap } from '../race/rules/coins';
import { spektakelAftellen, spektakelStap } from '../race/rules/events';
import { setKinds } from '../race/setup/kinds';
import {
  checkFinish,
  countDown,
  giveTempo,
  moveCars,
  PHYSICS,
  readControls,
  runClock,
  type StepPart,
  wearOff,
} from '../race/step';
import { RACE_KINDS } from './kinds';

const STEP_PARTS: readonly StepPart[] = [
  { name: 'controls', core: true, phase: 'always', run: readControls },
  { name: 'perfect start', phase: 'countdown', run: spektakelAftellen },
  { name: 'countdown', core: true, phase: 'countdown', run: countDown },
  { name: 'clock', core: true, run: runClock },
  { name: 'tempo', core: true, run: giveTempo },
  { name: 'boost', core: true, run: updateBoost },
  { name: 'slipstream', core: true, run: berekenSlip },
  { name: 'cars', core: true, run: moveCars },
  { name: 'contacts', core: true, run: (race) => race.kind.contacts(race) },
  { name: 'race events', run: spektakelStap },
  { name: 'coins', run: muntStap },
  { name: 'wearing off', core: true, run: wearOff },
  { name: 'finish', core: true, run: checkFinish },
];

/** Everything that decides how a race goes. */
export function setUpRules(): void {
  stad2Registreer();
  setKinds(RACE_KINDS);
  PHYSICS.set(STEP_PARTS);
}
