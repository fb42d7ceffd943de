/** What a car does with the item it holds. */
import { chain } from '../core/base/chain';
import { gkT } from '../core/base/text';
import { shakeCamera } from '../race/model/feedback';
import type {
  CarItemState,
  CarState,
  DroppedItem,
  ItemId,
  RaceState,
  Rocket,
} from '../race/model/types';
import { itDz } from './along';
import { POWER } from './devil/box';
import { stopOnDevil } from './devil/slot';
import { ITEM_EVENTS, itGeluid, itKick, itMelding, itSchermFlits, tellUse } from './events';
import { ITEMS, itemName, itemPositie } from './kinds';
import { stopWheel } from './wheel';

/** Reach along and across the road (m), and life (s), of what is left on it. */
const DROPS: Readonly<Record<DroppedItem['soort'], { r: number; b: number; t: number }>> = {
  olie: { r: 1.9, b: 1.9, t: 40 },
  spijker: { r: 0.8, b: 2.9, t: 40 },
  rook: { r: 7, b: 7, t: 7 },
};

/** Seconds that an effect lasts. */
const EFFECTS = { stekels: 7, schild: 20, ster: 12, nitro: 30, mega: 9, duivel: POWER } as const;
export const EFFECT_IDS = Object.keys(EFFECTS) as (keyof typeof EFFECTS)[];
/** These run the player's boost as well. */
const BOOSTS = { ster: true, nitro: true, duivel: true } as Readonly<Partial<Record<ItemId, true>>>;
/** The view widens more for these (degrees). */
const KICK = { strong: 12, plain: 5 };
const STRONG: ReadonlySet<ItemId> = new Set(['ster', 'mega', 'nitro', 'duivel']);

/** What one hears of an effect; of the others the sound with which they came. */
const SOUNDS: Readonly<Partial<Record<ItemId, string>>> = {
  ster: 'ster',
  stekels: 'stekels',
  duivel: 'boem',
};

const ROCKET_LIFE = 15;
/** A homing rocket leaves a car alone that is nearer than this (m). */
const TOO_NEAR = 2;

const explain = (id: keyof typeof EFFECTS): string => {
  switch (id) {
    case 'stekels':
      return gkT(
        'ram de auto naast je',
        'ram the car beside you',
        'ramme das Auto neben dir',
        'embiste al coche de al lado',
      );
    case 'schild':
      return gkT(
        'houdt één aanval tegen',
        'blocks one attack',
        'hält einen Angriff ab',
        'para un ataque',
      );
    case 'ster':
      return gkT(
        'onkwetsbaar en supersnel',
        'untouchable and superfast',
        'unverwundbar und superschnell',
        'invulnerable y superrápido',
      );
    case 'nitro':
      return gkT(
        '30 seconden boost',
        '30 seconds of boost',
        '30 Sekunden Boost',
        '30 segundos de turbo',
      );
    case 'mega':
      return gkT(
        'rijd over ze heen',
        'drive right over them',
        'fahr über sie drüber',
        'pásales por encima',
      );
    case 'duivel':
      return gkT(
        '30 seconden onverwoestbaar',
        '30 seconds unstoppable',
        '30 Sekunden unzerstörbar',
        '30 segundos indestructible',
      );
  }
};

/** The car that a rocket flies to: the leader, or the next one ahead; else whoever is nearest. */
function targetOf(race: RaceState, car: CarState, soort: Rocket['soort']): CarState | null {
  let target: CarState | null = null;
  let nearest: CarState | null = null;
  let ahead = Number.POSITIVE_INFINITY;
  let near = ahead;
  for (const o of race.cars) {
    if (o === car || o.finished) continue;
    const dz = itDz(race, car.distance, o.distance);
    if (Math.abs(dz) < near) {
      near = Math.abs(dz);
      nearest = o;
    }
    if (soort === 'koplopers') {
      if (itemPositie(race, o) === 1) target = o;
    } else if (dz > TOO_NEAR && dz < ahead) {
      ahead = dz;
      target = o;
    }
  }
  return target ?? nearest;
}

function launch(race: RaceState, car: CarState, soort: Rocket['soort']): Rocket | undefined {
  const doel = targetOf(race, car, soort);
  let rocket: Rocket | undefined;
  if (doel) {
    const ri = itDz(race, car.distance, doel.distance) >= 0 ? 1 : -1;
    rocket = {
      soort,
      d: car.distance + 3 * ri,
      lat: car.lateral,
      hoogte: 0.7,
      duik: 0,
      v: ri > 0 ? car.speed + 10 : 20,
      ri,
      doel,
      eigenaar: car,
      t: ROCKET_LIFE,
      gewaarschuwd: false,
    };
    race.items?.raketten.push(rocket);
  }
  if (car.isPlayer) {
    const to = gkT('op weg naar P', 'heading for P', 'unterwegs zu P', 'rumbo a P');
    itGeluid(race, 'raket');
    tellUse(
      race,
      soort === 'koplopers' ? 'KOPLOPERSRAKET!' : 'RAKET!',
      doel ? to + itemPositie(race, doel) : '',
      '#ef4444',
    );
  }
  return rocket;
}

const shout = (id: ItemId): string =>
  id === 'duivel'
    ? gkT('GRIMMOX MODUS!', 'GRIMMOX MODE!', 'GRIMMOX-MODUS!', '¡MODO DEVAVI!')
    : `${itemName(id).toUpperCase()}!`;

function drop(race: RaceState, car: CarState, soort: DroppedItem['soort']): DroppedItem {
  const fallen: DroppedItem = {
    soort,
    d: car.distance - 0.7 * (car.model?.lengte ?? race.phys.lengte) - 2,
    lat: car.lateral,
    ...DROPS[soort],
    leeftijd: 0,
    eigenaar: car,
    gehad: new Set(),
    toeval: Math.random(),
  };
  race.items?.obj.push(fallen);
  if (car.isPlayer) {
    itGeluid(race, 'drop');
    const below = gkT('ligt achter je', 'lies behind you', 'liegt hinter dir', 'queda detrás');
    tellUse(race, shout(soort), below, ITEMS[soort].kleur);
  }
  return fallen;
}

function start(race: RaceState, car: CarState, it: CarItemState, id: keyof typeof EFFECTS): void {
  it[id] = EFFECTS[id];
  if (id === 'duivel') it.ster = it.mega = EFFECTS.duivel;
  if (!car.isPlayer) return;
  if (BOOSTS[id]) race.boost.actief = Math.max(race.boost.actief, EFFECTS[id]);
  itGeluid(race, SOUNDS[id] ?? `krijg-${id}`);
  (id === 'duivel' ? itMelding : tellUse)(race, shout(id), explain(id), ITEMS[id].kleur);
  shakeCamera(race, id === 'mega' ? 0.5 : 0.2);
}

/**
 * Uses the item that a car holds; false when there was nothing to use. While the player's wheel
 * spins, the same wish stops the wheel.
 */
export const gebruikItem = chain((race: RaceState, car: CarState): boolean => {
  const { it } = car;
  if (!it || !race.items || stopOnDevil(race, car) || stopWheel(race, car)) return false;
  const id = it.slot;
  if (!id || car.finished || race.countdown > 0) return false;
  it.slot = null;
  let fallen: DroppedItem | undefined;
  let rocket: Rocket | undefined;
  if (id === 'raket' || id === 'koplopers') rocket = launch(race, car, id);
  else if (id === 'olie' || id === 'spijker' || id === 'rook') fallen = drop(race, car, id);
  else start(race, car, it, id);
  if (car.isPlayer) {
    itKick(race, STRONG.has(id) ? KICK.strong : KICK.plain);
    itSchermFlits(race, ITEMS[id].kleur, 0.55);
  }
  ITEM_EVENTS.run(race, { what: 'used', car, soort: id, drop: fallen, rocket });
  return true;
});
