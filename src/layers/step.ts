/**
 * What happens in one physics step, 120 times a second. Imports and runs without a page, so that
 * whole races can be driven by programs and tests.
 */
import { stad2Registreer } from '../city/circuits';
import { stepDevilBox } from '../items/devil/box';
import { gkDuivelStap } from '../items/devil/run';
import { stepDevilWheel } from '../items/devil/slot';
import { stepStones } from '../items/devil/stones';
import { stepTrial } from '../items/devil/trial';
import { ROAD_COINS } from '../items/events';
import { stepGems } from '../items/gems';
import { baanItemStap } from '../items/roaditems';
import { itemStap } from '../items/step';
import { berekenSlip, updateBoost } from '../race/driving/boost';
import { stepDirt } from '../race/driving/dirt';
import { steerToDevil } from '../race/driving/testdrive';
import type { RaceState } from '../race/model/types';
import { geefRaceMunten, muntStap } from '../race/rules/coins';
import { spektakelAftellen, spektakelStap } from '../race/rules/events';
import { flowStap } from '../race/rules/flow';
import { opnameStap } from '../race/rules/recording';
import { wereldStap } from '../race/rules/route';
import { sectorStap } from '../race/rules/splits';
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
import { stuntCircuits } from '../stunt/circuits';
import { afterItems, beforeItems } from '../stunt/race/itemtransfer';
import { s3Pakken } from '../stunt/race/pickups';
import { CIRCUITS } from '../track/model/circuits';
import { RACE_KINDS } from './kinds';

/**
 * Goes by the path and not by the soort of the circuit. The trucks and the coins of a stunt track
 * depend on it.
 */
const isStunt = ({ path }: RaceState): boolean => path.s3 !== undefined;

/**
 * The order is that of one step. Controls come first; boost and slipstream are worked out before
 * the cars move, and contacts and items look at the new positions. The finish stands last, so
 * coins picked up in the step that crosses the line come before it. The trucks need their two
 * places on either side of the items.
 */
const STEP_PARTS: readonly StepPart[] = [
  { name: 'controls', core: true, phase: 'always', run: readControls },
  { name: 'perfect start', phase: 'countdown', run: spektakelAftellen },
  { name: 'countdown', core: true, phase: 'countdown', run: countDown },
  { name: 'clock', core: true, run: runClock },
  { name: 'tempo', core: true, run: giveTempo },
  { name: 'boost', core: true, run: updateBoost },
  { name: 'slipstream', core: true, run: berekenSlip },
  { name: 'test drive', when: ({ _proef154 }) => _proef154 === true, run: steerToDevil },
  { name: 'cars', core: true, run: moveCars },
  { name: 'sectors and ghost', when: ({ kind }) => kind.has.rail, run: flowStap },
  { name: 'contacts', core: true, run: (race) => race.kind.contacts(race) },
  {
    name: 'rules of its own',
    when: ({ kind }) => kind.rules !== undefined,
    // The condition above already asks for rules, but TypeScript doesn't carry that knowledge from
    // one function to the other, so the ?. has to stay.
    run: (race, dt) => race.kind.rules?.(race, dt),
  },
  { name: 'sector gates', when: ({ kind }) => kind.has.rail, run: sectorStap },
  { name: 'trucks before the items', when: isStunt, run: beforeItems },
  { name: 'items', run: itemStap },
  { name: 'trucks after the items', when: isStunt, run: afterItems },
  { name: 'road items', run: baanItemStap },
  { name: 'gems', when: ({ _edel }) => !!_edel, run: stepGems },
  { name: 'trial of the devil', when: ({ _rood }) => !!_rood, run: stepTrial },
  { name: 'devil stones', when: ({ _rood }) => !!_rood, run: stepStones },
  { name: 'devil wheel', when: ({ _rood }) => !!_rood, run: stepDevilWheel },
  { name: "devil's box", when: ({ items }) => !!items?.duivelBox, run: stepDevilBox },
  { name: 'devil mode', when: ({ duivel }) => !!duivel, run: gkDuivelStap },
  { name: 'cameras and drift zones', run: wereldStap },
  { name: 'race events', run: spektakelStap },
  { name: 'coins', run: muntStap },
  {
    name: 'coins of a stunt track',
    when: isStunt,
    // Wrapped so that s3Pakken gets the race alone. Named directly, it would also be handed the dt
    // of the step.
    run: (race) => s3Pakken(race),
  },
  { name: 'dirt on the car', run: stepDirt },
  { name: 'wearing off', core: true, run: wearOff },
  { name: 'recording', when: ({ kind }) => kind.has.rail, run: opnameStap },
  { name: 'finish', core: true, run: checkFinish },
];

/** Everything that decides how a race goes. */
export function setUpRules(): void {
  // Makes a repeated call harmless for this list, for instance when a program sets up the rules
  // for several races: once one stunt circuit is there, none are made or added again.
  if (!CIRCUITS.some(({ soort }) => soort === 'stunt')) CIRCUITS.push(...stuntCircuits());
  stad2Registreer();
  // These are the kinds without the stadium. The set-up of the stadium hands in a longer list that
  // holds these too, so it has to come after this.
  setKinds(RACE_KINDS);
  PHYSICS.set(STEP_PARTS);
  // Items only report a number of coins and a reason; this part turns that into the call that
  // gives them. The items thus needn't know the rules for coins, but without this line what they
  // report would reach nobody.
  ROAD_COINS.set([
    { name: 'coins', run: (race, { n, reason }) => geefRaceMunten(race, n, reason) },
  ]);
}
