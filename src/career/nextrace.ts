/** What a result offers first: a race, a part, another car. */
import { speldeel } from '../core/base/gameparts';
import type { LevelId } from '../core/base/settings';
import type { RaceState } from '../race/model/types';
import { CIRCUITS } from '../track/model/circuits';
import type { CircuitDef } from '../track/model/types';
import { C, vrijeRit } from './career';
import { afterChallenge } from './challenge';
import {
  type Advice,
  type BuyOption,
  gkKoopLijst,
  gkPPInfo,
  goalLevel,
  type NextGoal,
  nextGoal,
  nextStep,
} from './guide';
import { easierLevel, leads } from './level';
import { wonOn } from './stuntreward';
import { nextTooSlow } from './tooslow';
import { CARR_ORDE, circuitBeschikbaar, circuitSlot } from './unlock';

export type Offer =
  /** `easier`: the same circuit one level lower */
  | { what: 'race'; circuit: string; level: LevelId; goal?: NextGoal | null; easier?: true }
  | { what: 'buy'; option: BuyOption }
  | Extract<Advice, { what: 'other car' }>;

const PODIUM = 3;

const bestBuy = (): Offer | undefined => {
  const option = gkKoopLijst().find(({ kan }) => kan);
  return option && { what: 'buy', option };
};

/** Stunt tracks and cities have an order of their own, beside the career's. */
const isApart = ({ circuitDef, kind }: RaceState): boolean =>
  kind.has.medals || circuitDef.soort === 'stad';

/** A medal on a stunt track, a podium on any other circuit. */
const isDone = (def: CircuitDef): boolean =>
  def.soort === 'stunt' || def.soort === 'stadion'
    ? wonOn(C(), def).medal > 0
    : C().podium[def.id] === true;

/** The first open one of its kind on which the player has won nothing yet. */
const nextOfItsKind = ({ id, soort }: CircuitDef): string | undefined =>
  CIRCUITS.find(
    (def) => def.soort === soort && def.id !== id && circuitSlot(def.id) === null && !isDone(def),
  )?.id;

/**
 * For who has reached all goals: what is open and lacks a podium, cities and world routes too, and then
 * another round of the career.
 */
function roundAgain(id: string): string {
  const at = CARR_ORDE.indexOf(id);
  const round = [...CARR_ORDE.slice(at + 1), ...CARR_ORDE.slice(0, at + 1)];
  const away = CIRCUITS.filter(({ soort }) => soort === 'wereld' || soort === 'stad');
  const all = speldeel('werelden') ? [...round, ...away.map((def) => def.id)] : round;
  const open = all.filter(circuitBeschikbaar);
  return open.find((next) => C().podium[next] !== true) ?? open[0] ?? CARR_ORDE[0];
}

/**
 * What a closed circuit waits for, when it can be had now. Else after a stunt track or a city the next of
 * its kind, and then what the career asks for.
 */
function following(race: RaceState, slow: boolean): Offer {
  const { circuitDef } = race;
  const career = nextGoal();
  const advice = career?.power && nextStep();
  if (advice?.what === 'buy' || advice?.what === 'other car') return advice;
  const another = isApart(race) ? nextOfItsKind(circuitDef) : undefined;
  const goal = another === undefined ? career : null;
  // Before a race that the car is too slow for comes what makes it faster.
  const faster = slow && bestBuy();
  if (faster) return faster;
  const circuit = another ?? goal?.circuit ?? roundAgain(circuitDef.id);
  return { what: 'race', circuit, level: goalLevel(goal), goal };
}

/** Below the podium: the same one level lower, unless the car was too slow for this one. */
function afterLoss(race: RaceState, place: number): Offer | null {
  const easier = easierLevel(race, place);
  const buy = (!easier || gkPPInfo(race.niveau)?.laag) && bestBuy();
  if (buy) return buy;
  return easier ? { what: 'race', circuit: race.circuitDef.id, level: easier, easier: true } : null;
}

/** Null where another try at the same race comes first. */
export function offerAfter(race: RaceState, gehaald: boolean, pos: number): Offer | null {
  if (!vrijeRit()) return null;
  const place = gehaald ? pos : race.cars.length;
  // A lost cup, challenge or friend's lap is tried again in the same lent car.
  if (place > PODIUM && !race.kind.has.medals) return leads(race) ? afterLoss(race, place) : null;
  if (!gehaald) return null;
  const slow = nextTooSlow(race, pos === 1) !== null;
  const offer = afterChallenge(() => following(race, slow));
  // What leads back to itself is no next race.
  return offer?.what === 'race' && offer.circuit === race.circuitDef.id && isApart(race)
    ? null
    : offer;
}
