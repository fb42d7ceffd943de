/** One physics step of the items: boxes, effects on the cars, what lies on the road, rockets. */
import { chain } from '../core/base/chain';
import { clamp } from '../core/base/math';
import { gkT } from '../core/base/text';
import { flies } from '../race/model/ground';
import type {
  CarItemState,
  CarState,
  DroppedItem,
  ItemId,
  ItemRaceState,
  RaceState,
  Rocket,
} from '../race/model/types';
import { groundScale } from '../track/model/along';
import { groundBetween, itDz } from './along';
import { stepBoxes } from './boxes';
import { stepPower } from './devil/box';
import { ITEM_EVENTS, itGeluid, itMelding, itSchermFlits } from './events';
import { itRaak, keepOnRoad } from './hits';
import { ITEMS } from './kinds';
import { EFFECT_IDS, gebruikItem } from './use';

/** Times that run out by themselves. */
export const ITEM_TIMERS = [...EFFECT_IDS, 'lek', 'rook', 'olieRook', 'spin'] as const;

/** The mega car's size, and the spring that takes it there (1/s2, share left after a second). */
const MEGA = { size: 2.1, spring: 60, rest: 0.02, least: 0.6 };
/** Shares of the top speed that a car is held to, and those that it may reach. */
const SLOW = { flat: 0.62, smoke: 0.72 };
const FAST = { ster: 1.2, rivals: 1.12, playerMega: 1.08 };
/** How fast it gets there (m/s2). */
const PULL = { rivals: 10, player: 4 };
/** A spinning car brakes by this share a second, down to a speed (m/s). */
const SPINNING = { brake: 3.2, least: 6 };

/** A computer driver keeps its item at least this long, and at most (s). */
const PATIENCE = { least: 0.8, more: 2.5, most: 9, again: 0.4 };
/** Seconds in which a car that was touched isn't touched again. */
const TOUCH_AGAIN = 1.5;
/** A car can't run into its own drop for so long (s). */
const OWN_DROP = 1.2;
const IN_SMOKE = 1.2;
/** What fades on the screen, per second: the flash, and the widened view (degrees). */
const FADE = { flash: 3.2, view: 14 };
/** A rocket at the player is told from here on (m). */
const WARNING = 90;

/** Whether another car is where a computer driver wants it for the item it holds. */
function worthIt(race: RaceState, car: CarState, id: ItemId): boolean {
  const { waitsFor } = ITEMS[id];
  if (!waitsFor) return true;
  for (const o of race.cars) {
    if (o === car || o.finished) continue;
    const dz = itDz(race, car.distance, o.distance);
    if (waitsFor === 'ahead' && dz > 3 && dz < 140) return true;
    if (waitsFor === 'behind' && dz > -60 && dz < -4) return true;
    if (waitsFor === 'beside' && Math.abs(dz) < 5 && Math.abs(o.lateral - car.lateral) < 4)
      return true;
  }
  return false;
}

/** A computer driver decides whether to use its item now. */
function itAI(race: RaceState, car: CarState, it: CarItemState, id: ItemId, dt: number): void {
  it.aiWacht -= dt;
  it.aiMax -= dt;
  if (it.aiWacht > 0) return;
  if (it.aiMax <= 0 || worthIt(race, car, id)) gebruikItem(race, car);
  else it.aiWacht = PATIENCE.again;
}

function spinWheel(race: RaceState, car: CarState, it: CarItemState, dt: number): void {
  it.rad -= dt;
  if (it.rad > 0) return;
  it.rad = 0;
  it.slot = it.gekozen;
  it.gekozen = null;
  if (car.isPlayer) {
    itGeluid(race, `krijg-${it.slot}`);
  } else {
    it.aiWacht = PATIENCE.least + PATIENCE.more * Math.random();
    it.aiMax = PATIENCE.most;
  }
}

/** The top speed of the car itself: an item must never slow a car that is faster than told. */
const ownTop = (race: RaceState, car: CarState): number =>
  Math.max(
    race.phys.maxSpeed,
    car.isPlayer ? race.phys.maxSpeed * (race.pkF?.top ?? 1) : (race._aiPh?.maxSpeed ?? 0),
  );

const speedUp = (v: number, pull: number, limit: number): number =>
  Math.max(v, Math.min(v + pull, limit));

/** What runs on a car changes its speed. */
function itemSpeed(race: RaceState, car: CarState, it: CarItemState, dt: number): void {
  const max = race.phys.maxSpeed;
  if (it.spin > 0) {
    const braked = Math.max(SPINNING.least, car.speed * (1 - SPINNING.brake * dt));
    car.speed = Math.min(car.speed, braked);
  }
  if (it.lek > 0) {
    car.speed = Math.min(car.speed, SLOW.flat * max);
    car.lateral += Math.sin(13 * race.raceTime) * 0.8 * dt;
  }
  if (!car.isPlayer && it.rook > 0) car.speed = Math.min(car.speed, SLOW.smoke * max);
  if (it.spin > 0 || it.lek > 0) return;
  if (car.isPlayer) {
    if (it.mega > 0)
      car.speed = speedUp(car.speed, PULL.player * dt, FAST.playerMega * ownTop(race, car));
  } else if (it.ster > 0 || it.nitro > 0 || it.mega > 0) {
    const factor = it.ster > 0 ? FAST.ster : FAST.rivals;
    car.speed = speedUp(car.speed, PULL.rivals * dt, factor * ownTop(race, car));
  }
}

/** The car's size springs to where it should be, and comes to rest there. */
function grow(it: CarItemState, size: number, dt: number): void {
  it.sv = (it.sv + (size - it.schaal) * MEGA.spring * dt) * MEGA.rest ** dt;
  it.schaal = Math.max(MEGA.least, it.schaal + it.sv * dt);
  if (Math.abs(it.sv) + Math.abs(size - it.schaal) > 1e-3) return;
  it.schaal = size;
  it.sv = 0;
}

function stepCar(race: RaceState, car: CarState, it: CarItemState, dt: number): void {
  // Past the line a wheel gives nothing, and no devil.
  if (car.finished) it.rad = 0;
  if (it.rad > 0) spinWheel(race, car, it, dt);
  else it.duivelRad = false;
  if (it.slot && !car.isPlayer && !car.finished) itAI(race, car, it, it.slot, dt);
  const power = it.duivel;
  for (const timer of ITEM_TIMERS) if (it[timer] > 0) it[timer] = Math.max(0, it[timer] - dt);
  if (power > 0) stepPower(race, car, power);
  if (it.spin === 0) it.koprol = false;

  const size = it.mega > 0 ? MEGA.size : 1;
  if (it.schaal !== size || it.sv !== 0) grow(it, size, dt);
  if (!car.finished) itemSpeed(race, car, it, dt);
  keepOnRoad(race, car);
}

/** What a car hits others with by touching them. */
const weaponOf = (it: CarItemState): 'stekels' | 'ster' | 'mega' | null =>
  it.stekels > 0 ? 'stekels' : it.ster > 0 ? 'ster' : it.mega > 0 ? 'mega' : null;

/**
 * How much room there may be left between two cars that touch (m): contact keeps bumpers apart. Wheel
 * spikes reach only who is beside them, up to a share of the car's length.
 */
const TOUCH = { along: 0.3, across: 0.6 };
const GIANT_TOUCH = { along: 0.9, across: 0.7 };
const SPIKES = { length: 0.75, across: 1.4 };

function touches(race: RaceState, a: CarState, it: CarItemState, b: CarState): boolean {
  const { lengte, breedte } = a.model ?? race.phys;
  const other = b.model ?? race.phys;
  let along = SPIKES.length * lengte;
  let across = breedte + (it.stekels > 0 ? SPIKES.across : TOUCH.across);
  if (it.ster > 0) along = (lengte + other.lengte) / 2 + TOUCH.along;
  if (it.mega > 0) {
    const size = Math.max(1, it.schaal);
    along = (lengte * size + other.lengte) / 2 + GIANT_TOUCH.along;
    across = (breedte * size + other.breedte) / 2 + GIANT_TOUCH.across;
  }
  return (
    Math.abs(b.lateral - a.lateral) < across &&
    Math.abs(groundBetween(race, a.distance, b.distance)) < along
  );
}

/** Cars with spikes, star or mega size hit whoever they touch. */
function attacks(race: RaceState): void {
  for (const a of race.cars) {
    const { it } = a;
    const weapon = it && !a.finished && !flies(a) ? weaponOf(it) : null;
    if (!it || !weapon) continue;
    for (const b of race.cars) {
      if (b === a || !b.it || b.finished || flies(b) || b.it.immuunT > race.raceTime) continue;
      if (!touches(race, a, it, b)) continue;
      b.it.immuunT = race.raceTime + TOUCH_AGAIN;
      itRaak(race, b, weapon, a, b.lateral >= a.lateral ? 1 : -1);
    }
  }
}

/** Whoever drives over a drop; false when it is gone. */
function stepDrop(race: RaceState, items: ItemRaceState, o: DroppedItem, dt: number): boolean {
  o.t -= dt;
  o.leeftijd += dt;
  if (o.t <= 0) return false;
  for (const car of race.cars) {
    const { it } = car;
    if (!it || car.finished || flies(car) || o.gehad.has(car)) continue;
    if (car === o.eigenaar && o.leeftijd < OWN_DROP) continue;
    if (Math.abs(car.lateral - o.lat) >= o.b) continue;
    if (Math.abs(groundBetween(race, car.distance, o.d)) >= o.r) continue;
    if (o.soort === 'rook') {
      it.rook = IN_SMOKE;
      if (car.isPlayer) items.rookT = IN_SMOKE;
    } else {
      o.gehad.add(car);
      itRaak(race, car, o.soort, o.eigenaar, car.lateral >= o.lat ? 1 : -1);
    }
  }
  return true;
}

/** Tells the player of a rocket that comes for him, once. */
function warn(race: RaceState, rocket: Rocket): void {
  if (!rocket.doel.isPlayer || rocket.gewaarschuwd) return;
  if (Math.abs(itDz(race, rocket.d, rocket.doel.distance)) >= WARNING) return;
  rocket.gewaarschuwd = true;
  itMelding(
    race,
    gkT('RAKET!', 'MISSILE!', 'RAKETE!', '¡MISIL!'),
    gkT('ontwijk hem!', 'dodge it!', 'weich aus!', '¡esquívalo!'),
    '#ef4444',
  );
  itGeluid(race, 'raket');
  itSchermFlits(race, 'rgba(239,68,68,0.6)', 0.5);
}

/** Flies on; false when the rocket has ended. */
function stepRocket(race: RaceState, r: Rocket, dt: number): boolean {
  const { doel } = r;
  r.t -= dt;
  if (r.t <= 0 || doel.finished) {
    ITEM_EVENTS.run(race, { what: 'burst', rocket: r });
    return false;
  }
  r.v = Math.min(r.v + 30 * dt, r.ri > 0 ? Math.max(doel.speed + 30, 70) : 60);
  r.d += (r.ri * r.v * dt) / groundScale(race.path, r.d);
  const left = r.ri * groundBetween(race, r.d, doel.distance);
  r.lat += (doel.lateral - r.lat) * Math.min(1, (left < 40 ? 6 : 2) * dt);
  // The leader's rocket flies over everybody's head and dives at the end.
  const height = r.soort === 'raket' ? 0.7 : left > 25 ? 7 : Math.max(0.6, (left / 25) * 7);
  r.hoogte += (height - r.hoogte) * Math.min(1, 9 * dt);
  r.duik = r.soort === 'koplopers' && left <= 25 ? 0.28 : 0;
  warn(race, r);
  const reach = 1.6 + (r.ri < 0 ? 0.05 * doel.speed : 0);
  if (left >= reach || Math.abs(doel.lateral - r.lat) >= 2.5) return true;
  itRaak(race, doel, r.soort, r.eigenaar, 0);
  return false;
}

function stepDrops(race: RaceState, items: ItemRaceState, dt: number): void {
  let n = 0;
  for (const o of items.obj) if (stepDrop(race, items, o, dt)) items.obj[n++] = o;
  items.obj.length = n;
}

function stepRockets(race: RaceState, { raketten }: ItemRaceState, dt: number): void {
  let n = 0;
  for (const r of raketten) if (stepRocket(race, r, dt)) raketten[n++] = r;
  raketten.length = n;
}

/** One step of everything that came out of the boxes. */
export const itemStap = chain((race: RaceState, dt: number): void => {
  const { items } = race;
  if (!items) return;
  stepBoxes(race, items.boxen, dt);
  for (const car of race.cars) if (car.it) stepCar(race, car, car.it, dt);
  attacks(race);
  stepDrops(race, items, dt);
  stepRockets(race, items, dt);
  items.rookT = Math.max(0, items.rookT - dt);
  items.flits.w = Math.max(0, items.flits.w - FADE.flash * dt);
  race.fovKick = clamp((race.fovKick ?? 0) - FADE.view * dt, 0, 60);
});
