/** What is seen of the moments of the items. */
import type { Vec3 } from '../../core/base/math';
import type { CarState, DroppedItem, RaceState } from '../../race/model/types';
import { itDz, itWp } from '../along';
import { type ItemEvent, itKick, itSchermFlits } from '../events';
import {
  carPoint,
  itExplosie,
  itScherven,
  itSterretje,
  itStof,
  itVonken,
  RAINBOW,
  ring,
  smokePuff,
} from './effects';
import { addPiece, itDeeltje, random } from './particles';

const SHIELD = 0x38e1ff;
const STAR = 0xfacc15;

/** The up of the road under a car. */
const roadUp = (race: RaceState, { distance, lateral }: CarState): Vec3 =>
  itWp(race, distance, lateral, 0).op;

function splash(race: RaceState, drop: DroppedItem): void {
  const { p } = itWp(race, drop.d, drop.lat, 0.5);
  for (let k = 0; k < 10; k++) {
    const a = random(0, 2 * Math.PI);
    const v = random(1.5, 4.5);
    itDeeltje('klodder', p, 0x0b0a0d, {
      life: 0.55,
      s0: 0.5,
      s1: 0.3,
      o: 2,
      g: 14,
      v: [Math.cos(a) * v, random(2, 5), Math.sin(a) * v],
      dark: true,
    });
  }
}

/** The first thick puffs of a smoke curtain. */
function puffOut(race: RaceState, drop: DroppedItem): void {
  const { p } = itWp(race, drop.d, drop.lat, 0);
  for (let k = 0; k < 8; k++) smokePuff(p, 1, 0.8, 0xd4d4d8, 0.9, 1.5, 7, 0.7, 1.2);
}

/** The devil's box goes off: what one sees and feels of its first beat. */
function unleash(race: RaceState, car: CarState, p: Vec3): void {
  itExplosie(race, p, 2.6, roadUp(race, car));
  if (!car.isPlayer) return;
  itKick(race, 18);
  itSchermFlits(race, 'rgba(255,30,10,0.95)', 1.4);
}

function showUse(
  race: RaceState,
  { car, soort, drop, rocket }: ItemEvent & { what: 'used' },
): void {
  const p = carPoint(car);
  if (!p) return;
  if (rocket) {
    itDeeltje('gloed', [p[0], p[1] + 1.6, p[2]], 0xffb347, { life: 0.3, s0: 2, s1: 7 });
    for (let k = 0; k < 6; k++) smokePuff(p, 1, 1.2, 0xe5e7eb, 1.4, 1, 4.5, 0.6, 1);
  }
  if (drop?.soort === 'olie') splash(race, drop);
  if (drop?.soort === 'rook') puffOut(race, drop);
  if (soort === 'schild') itVonken(p, SHIELD, 18);
  if (soort === 'ster') {
    itVonken(p, STAR, 18);
    itVonken(p, 0xffffff, 30);
  }
  if (soort === 'duivel') unleash(race, car, p);
  if (soort === 'mega') {
    itStof(p, roadUp(race, car));
    if (car.isPlayer) {
      itKick(race, 10);
      itSchermFlits(race, 'rgba(192,132,252,0.8)', 0.8);
    }
  }
}

function showHit(race: RaceState, car: CarState, soort: string, p: Vec3): void {
  const op = roadUp(race, car);
  switch (soort) {
    case 'raket':
    case 'koplopers':
      itExplosie(race, p, 1, op);
      break;
    case 'ster':
    case 'mega':
      itVonken(p, soort === 'ster' ? STAR : 0xc084fc, soort === 'ster' ? 24 : 34);
      for (let k = 0; k < 14; k++) itSterretje(p, RAINBOW[k % RAINBOW.length]);
      break;
    case 'stekels':
      itVonken(p, 0xffd9a0, 26);
      itVonken(p, 0xffffff, 24);
      break;
    case 'spijker':
      itVonken(p, 0xfff3c4, 14);
      itDeeltje('gloed', [p[0], p[1] + 0.5, p[2]], 0xffffff, { life: 0.2, s0: 2, s1: 5 });
      break;
  }
  if (car.isPlayer && soort !== 'raket' && soort !== 'koplopers')
    ring(p, 0.3, 0xffffff, 0.35, 6, 0.5, op);
}

/** Nobody sees what happens further from the player than this (m). */
const SIGHT = 300;

const placeOf = (e: ItemEvent): number =>
  'car' in e
    ? e.car.distance
    : (e.what === 'box' ? e.box : e.what === 'burst' ? e.rocket : e.item).d;

/** Shows one event of the items. */
export function showItems(race: RaceState, e: ItemEvent): void {
  if (Math.abs(itDz(race, race.cars[0].distance, placeOf(e))) > SIGHT) return;
  if (e.what === 'box') {
    itScherven(itWp(race, e.box.d, e.box.lat, 1.1).p);
  } else if (e.what === 'burst') {
    const { d, lat, hoogte } = e.rocket;
    const { p, op } = itWp(race, d, lat, hoogte - 0.7);
    itExplosie(race, p, 0.6, op);
  } else if (e.what === 'taken') {
    const { p, vooruit, op } = itWp(race, e.item.d, e.item.lat, 1);
    // It flies along with the car that took it.
    const v = 0.9 * race.cars[0].speed;
    if (e.item.soort === 'box') itScherven(p);
    else if (e.item.soort === 'munt')
      itDeeltje('ster', p, 0xffd75a, {
        life: 0.35,
        s0: 1.6,
        s1: 0.4,
        spin: 5,
        v: [v * vooruit[0], 3, v * vooruit[2]],
      });
    else ring(p, -0.8, 0x38bdf8, 0.4, 5, 0.7, op);
  } else if (e.what === 'used') {
    showUse(race, e);
  } else {
    const p = carPoint(e.car);
    if (!p) return;
    if (e.what === 'beat') {
      const op = roadUp(race, e.car);
      if (e.nr === 1) itExplosie(race, p, 1.8, op);
      else itStof(p, op);
      return;
    }
    const rocket = e.soort === 'raket' || e.soort === 'koplopers';
    if (race.duivel && e.car.isPlayer) {
      itVonken(p, 0xff3030, 14);
      return;
    }
    if (e.what === 'hit') {
      showHit(race, e.car, e.soort, p);
      if ((e.by?.it?.duivel ?? 0) > 0) itExplosie(race, p, 0.9, roadUp(race, e.car));
    } else if (rocket) {
      itExplosie(race, p, 0.5, roadUp(race, e.car));
    } else if (e.what === 'bounced') {
      itVonken(p, STAR, 10);
    }
    if (e.what === 'parried') {
      itVonken(p, SHIELD, 30);
      ring(p, 0.6, 0x67e8f9, 0.5, 8, 0.9, roadUp(race, e.car));
      for (let k = 0; k < 12; k++)
        addPiece('scherf', [p[0], p[1] + 1, p[2]], SHIELD, {
          life: 0.6,
          s0: 1.2,
          rx: 8,
          ry: 6,
          v: [random(-7, 7), random(2, 7), random(-7, 7)],
        });
    }
  }
}
