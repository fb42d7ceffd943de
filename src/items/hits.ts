/** What being hit by an item does to a car. */
import { chain } from '../core/base/chain';
import { clamp } from '../core/base/math';
import { gkT } from '../core/base/text';
import { WALL_LAT } from '../race/model/cartypes';
import { shakeCamera } from '../race/model/feedback';
import type { CarItemState, CarState, ItemId, RaceState } from '../race/model/types';
import { knockAway } from './devil/box';
import { wreck } from './devil/run';
import { ITEM_EVENTS, itGeluid, itKick, itMelding, itSchermFlits, tellUse } from './events';
import { itemName, itemPositie } from './kinds';

/** What a hit costs. */
interface Blow {
  /** seconds of spinning, and the height of the hop: a factor of 1.6 m */
  spin?: number;
  hop?: number;
  /** rolls over once on the way */
  roll?: boolean;
  /** share of the speed that is left */
  speed: number;
  /** thrown aside: at once (m) and on from there (m/s) */
  aside?: number;
  push?: number;
  /** the push takes the place of any other */
  hard?: boolean;
  /** seconds of a flat tyre, and of smoking tyres */
  flat?: number;
  smoke?: number;
  sound: string;
}

const ROCKET: Blow = { spin: 1.8, hop: 3.4, roll: true, speed: 0.35, sound: 'boem' };
const BLOWS: Readonly<Partial<Record<ItemId, Blow>>> = {
  raket: ROCKET,
  koplopers: ROCKET,
  stekels: { spin: 1.3, hop: 0.9, speed: 0.55, aside: 1.2, push: 4.5, sound: 'stekels' },
  mega: { spin: 1.5, hop: 0.4, speed: 0.4, aside: 1.8, push: 15, hard: true, sound: 'boem' },
  ster: { spin: 1.4, hop: 2.2, speed: 0.45, push: 4.5, sound: 'boem' },
  olie: { spin: 1.6, hop: 0, speed: 0.7, smoke: 1.6, sound: 'krijg-olie' },
  spijker: { speed: 0.75, flat: 3, sound: 'krijg-spijker' },
};

/** Items that hit by touching. The step keeps them off a car that was just hit. */
const TOUCHING: ReadonlySet<ItemId> = new Set(['stekels', 'ster', 'mega']);
/** Largest sideways push that adds up (m/s). */
const MOST_PUSH = 4.5;
/** Seconds in which a car that was hit is left alone. */
const IMMUNE = { player: 3, others: 1.5 };

/** A car that was pushed stays between the guardrails. */
export function keepOnRoad(race: RaceState, car: CarState): void {
  if (race.kind.has.rail) car.lateral = clamp(car.lateral, -WALL_LAT, WALL_LAT);
}

function strike(race: RaceState, car: CarState, it: CarItemState, blow: Blow, side: number): void {
  if (blow.spin) {
    it.spin = it.spinDuur = blow.spin;
    it.hop = blow.hop ?? 0;
    it.koprol = !!blow.roll;
  }
  if (blow.flat) it.lek = blow.flat;
  if (blow.smoke) it.olieRook = blow.smoke;
  car.speed *= blow.speed;
  const push = side * (blow.push ?? 0);
  if (blow.hard) car.latKick = push;
  else if (push) car.latKick = clamp(car.latKick + push, -MOST_PUSH, MOST_PUSH);
  car.lateral += side * (blow.aside ?? 0);
  keepOnRoad(race, car);
}

/** What the player notices of a hit that took effect. */
function tellHit(race: RaceState, car: CarState, soort: ItemId, by: CarState | null): void {
  if (car.isPlayer) {
    const rocket = soort === 'raket' || soort === 'koplopers';
    shakeCamera(race, 0.55);
    race.botsFlits = 0.25;
    itKick(race, rocket ? 10 : 5);
    itSchermFlits(race, rocket ? 'rgba(255,90,40,0.9)' : 'rgba(255,255,255,0.6)', 0.7);
    const text = gkT('GERAAKT!', 'HIT!', 'GETROFFEN!', '¡TOCADO!');
    itMelding(race, text, itemName(soort), '#f87171');
    try {
      globalThis.navigator?.vibrate?.([60, 40, 80]);
    } catch {
      // not every page may
    }
  } else if (by?.isPlayer && !by.finished && !race.duivel) {
    const text = gkT('RAAK!', 'GOT ONE!', 'TREFFER!', '¡LE DISTE!');
    tellUse(race, text, `P${itemPositie(race, car)} · ${itemName(soort)}`, '#34d399');
  }
}

type Hit = (
  race: RaceState,
  car: CarState,
  soort: ItemId,
  by: CarState | null,
  side: number,
) => boolean;

const hit: Hit = (race, car, soort, by, side) => {
  const { it } = car;
  const blow = BLOWS[soort];
  if (!it || !blow) return false;
  if (it.immuunT > race.raceTime + 0.01 && !TOUCHING.has(soort)) return false;
  if (it.ster > 0 || it.mega > 0) {
    ITEM_EVENTS.run(race, { what: 'bounced', car, soort });
    return false;
  }
  if (it.schild > 0) {
    it.schild = 0;
    if (car.isPlayer) {
      const text = gkT('SCHILD!', 'SHIELD!', 'SCHILD!', '¡ESCUDO!');
      const below = gkT(
        'aanval tegengehouden',
        'attack blocked',
        'Angriff abgewehrt',
        'ataque bloqueado',
      );
      itMelding(race, text, below, '#22d3ee');
      itGeluid(race, 'schild');
    }
    ITEM_EVENTS.run(race, { what: 'parried', car, soort });
    return false;
  }
  strike(race, car, it, blow, side);
  it.immuunT = Math.max(it.immuunT, race.raceTime + (car.isPlayer ? IMMUNE.player : IMMUNE.others));
  itGeluid(race, blow.sound, car);
  if (soort === 'mega' && (car.isPlayer || by?.isPlayer)) shakeCamera(race, 0.5);
  tellHit(race, car, soort, by);
  ITEM_EVENTS.run(race, { what: 'hit', car, soort, by });
  return true;
};

/**
 * Hits a car with an item; `by` did it, and `side` is where the car is pushed: 1 to the driver's
 * left, -1 to the right. True when it took effect, so when nothing protected the car.
 */
export const itRaak = chain<Hit>((race, car, soort, by, side) => {
  const done = hit(race, car, soort, by, side);
  if (race.duivel && by?.isPlayer && !car.isPlayer) wreck(race, car);
  else if (done && by?.it && by.it.duivel > 0) knockAway(car);
  return done;
});
