/** The item boxes on the road: where they stand, and who takes them. */
import { chain } from '../core/base/chain';
import { speldeel } from '../core/base/gameparts';
import { clamp } from '../core/base/math';
import { flies } from '../race/model/ground';
import type { CarItemState, CarState, ItemBox, RaceState, TrackPlace } from '../race/model/types';
import type { TrackPath } from '../track/model/types';
import { groundBetween } from './along';
import { gkKansNu } from './devil/chance';
import { ITEM_EVENTS } from './events';
import { kiesItem } from './kinds';
import { gkBoxPak } from './wheel';

/** A row of boxes for so many metres, and the boxes in it (m from the middle). */
const ROW_EVERY = 650;
const ROW = [-4.2, -1.4, 1.4, 4.2];
/** Seconds until a taken box stands again. */
const AWAY = 3;
/**
 * How near a car has to come along and across the road, and across it for a chance at the devil (m).
 * In a test drive no other car's lane keeps the player from it.
 */
const REACH = { along: 1.8, across: 1.7, chance: 2.9, testDrive: 6 };
/** A computer car takes what is in a box this often, and its wheel spins so long (s). */
const RIVAL = { chance: 0.45, wheel: 0.6 };

/** Rows across the road of a circuit, evenly over the lap. */
export function boxRows({ totalLength }: TrackPath): TrackPlace[] {
  const rows = clamp(Math.round(totalLength / ROW_EVERY), 3, 6);
  return Array.from({ length: rows }, (_, r) => totalLength * (0.14 + (0.8 * r) / rows)).flatMap(
    (d) => ROW.map((lat) => ({ d, lat })),
  );
}

const nothingYet = (): CarItemState => ({
  slot: null,
  rad: 0,
  gekozen: null,
  spin: 0,
  spinDuur: 1,
  hop: 0,
  koprol: false,
  schild: 0,
  stekels: 0,
  ster: 0,
  nitro: 0,
  mega: 0,
  duivel: 0,
  lek: 0,
  rook: 0,
  olieRook: 0,
  schaal: 1,
  sv: 0,
  immuunT: 0,
  aiWacht: 0,
  aiMax: 0,
  aiBox: true,
  volMelding: Number.NEGATIVE_INFINITY,
  duivelKans: 0,
  duivelRad: false,
  radT0: 0,
});

/** Lays the boxes of a new race and gives every car an empty slot. */
export const itemStart = chain((race: RaceState): void => {
  race.items = null;
  const places = race.kind.itemBoxes?.(race.path);
  if (!places || !speldeel('items')) return;
  race.items = {
    boxen: places.map((place) => ({ ...place, weg: 0 })),
    obj: [],
    raketten: [],
    rookT: 0,
    flits: { kleur: '#fff', w: 0 },
  };
  const rivals = speldeel('itemsAI');
  for (const car of race.cars) {
    car.it = nothingYet();
    car.it.aiBox = car.isPlayer || rivals;
  }
});

/** An empty slot and a chance at the devil: no box should be missed by a hand's breadth. */
const wantsDevil = (race: RaceState, { isPlayer, it }: CarState): boolean =>
  isPlayer && !!it && !it.slot && it.rad <= 0 && gkKansNu(race);

const forDevil = ({ _proef154 }: RaceState): number => (_proef154 ? REACH.testDrive : REACH.chance);

function taker(race: RaceState, box: ItemBox): CarState | undefined {
  for (const car of race.cars) {
    if (!car.it || car.finished || flies(car)) continue;
    const across = wantsDevil(race, car) ? forDevil(race) : REACH.across * car.it.schaal;
    if (Math.abs(car.lateral - box.lat) >= across) continue;
    if (Math.abs(groundBetween(race, car.distance, box.d)) < REACH.along) return car;
  }
  return undefined;
}

/** Boxes come back, and whoever drives through one has it. */
export function stepBoxes(race: RaceState, boxes: readonly ItemBox[], dt: number): void {
  for (const box of boxes) {
    if (box.weg > 0) {
      box.weg = Math.max(0, box.weg - dt);
      continue;
    }
    const car = taker(race, box);
    if (!car?.it) continue;
    box.weg = AWAY;
    ITEM_EVENTS.run(race, { what: 'box', box });
    if (car.isPlayer) gkBoxPak(race, car);
    else if (!car.it.slot && car.it.rad <= 0 && car.it.aiBox && Math.random() < RIVAL.chance) {
      car.it.rad = RIVAL.wheel;
      car.it.gekozen = kiesItem(race, car);
    }
  }
}
