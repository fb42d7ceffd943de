/** What is seen of the devil mode: the swap of the cars, its light, and opponents that fly off burning. */

import type { Vec3 } from '../../../core/base/math';
import { engine } from '../../../core/picture/engine';
import type { CarState, RaceState } from '../../../race/model/types';
import { itWp } from '../../along';
import { carPoint, itExplosie, itScherven, itSterretje, itVonken } from '../../view/effects';
import { itDeeltje, random } from '../../view/particles';
import { stage } from '../../view/stage';
import type { DevilEvent } from '../events';
import { flicker, gkDuivelModelKlaar, gkDuivelWissel } from './car';
import { keepLight, lightDevil, restoreLight } from './light';
import { buildStones, drawStones, spotOver } from './stones';

/** Strength of the explosions: at the start, of an opponent, of the devil's box. */
const BANG = { start: 1.4, opponent: 1.4, box: 0.6 };
const FIRE = [0xff2a08, 0xff6a10, 0xffa530];
/** Seconds between two puffs of a burning car in the air. */
const EVERY = 0.035;

/** Builds all that may appear in the middle of a race, out of sight. */
export function buildDevil(race: RaceState): void {
  if (!engine) return;
  buildStones(engine);
  if (race._rood) gkDuivelModelKlaar(race, engine);
}

/** Opponents in the air, with the seconds until their next puff. */
const flying = new Map<CarState, number>();

function burn(car: CarState, dt: number): void {
  const p = carPoint(car);
  let wait = (flying.get(car) ?? 0) - dt;
  for (let n = 0; p && wait <= 0 && n < 4; n++) {
    wait += EVERY;
    const x = p[0] + random(-0.9, 0.9);
    const z = p[2] + random(-0.9, 0.9);
    const y = p[1] + random(0.2, 1);
    itDeeltje('gloed', [x, y, z], Math.random() < 0.5 ? 0xff6a10 : 0xffa530, {
      life: 0.5,
      s0: 2.2,
      s1: 0.4,
      v: [0, 1.5, 0],
    });
    itDeeltje('rook', [x, y, z], 0x1c1414, {
      life: 1.3,
      s0: 1,
      s1: 3.6,
      o: 0.6,
      v: [0, 1.2, 0],
      spin: random(-1, 1),
      dark: true,
    });
  }
  flying.set(car, Math.max(wait, 0));
}

/** A wheel of fire bursts out of the car, and goes along with it. */
function burst({ cars: [car] }: RaceState, [x, y, z]: Vec3): void {
  const vx = 0.97 * car.speed * Math.cos(car.heading);
  const vz = 0.97 * car.speed * Math.sin(car.heading);
  for (let k = 0; k < 90; k++) {
    const a = (2 * Math.PI * k) / 45;
    const v = random(3, 13);
    itDeeltje('gloed', [x, y + random(0.2, 1.4), z], FIRE[k % FIRE.length], {
      life: random(0.5, 1.1),
      s0: random(1.6, 3),
      s1: 0.3,
      v: [vx + v * Math.cos(a), k < 45 ? random(0, 2) : random(3, 12), vz + v * Math.sin(a)],
      g: 6,
    });
  }
}

/** One frame, after the camera and before the items are drawn. */
export function drawDevil(race: RaceState, frameTime: number): void {
  if (!engine || !stage) return;
  drawStones(race, stage, engine.camera.position);
  const dt = race.pauze ? 0 : Math.min(0.1, frameTime);
  for (const [car] of flying) {
    if ((car.it?.spin ?? 0) > 0 && race.cars.includes(car)) burn(car, dt);
    else flying.delete(car);
  }
  if (!race.duivel) return;
  flicker(race);
  lightDevil(race);
}

/** Shows one event. */
export function showDevil(race: RaceState, e: DevilEvent): void {
  const player = carPoint(race.cars[0]);
  const up = (car: CarState) => itWp(race, car.distance, car.lateral, 0).op;
  switch (e.what) {
    case 'start':
      keepLight(race);
      gkDuivelWissel(race, true);
      if (!player) return;
      itExplosie(race, player, BANG.start, up(race.cars[0]));
      itVonken(player, 0xff2020, 40);
      burst(race, player);
      return;
    case 'stop':
      gkDuivelWissel(race, false);
      restoreLight();
      return;
    case 'wrecked': {
      const p = carPoint(e.car);
      if (p) itExplosie(race, p, BANG.opponent, up(e.car));
      flying.set(e.car, 0);
      return;
    }
    case 'stone': {
      const { p } = spotOver(race, e.stone);
      for (let k = 0; k < 18; k++)
        itSterretje(
          [p[0] + random(-1, 1), p[1] - 1, p[2] + random(-1, 1)],
          k % 3 ? 0xff2020 : 0xffa000,
        );
      return;
    }
    case 'box': {
      const { p, op } = spotOver(race, e.box);
      itScherven(p);
      itExplosie(race, p, BANG.box, op);
    }
  }
}
