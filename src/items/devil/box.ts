/** The devil's box: one in a career, for the player alone. What is in it makes a car a wrecking ball. */
import { bewaarCarriere, C, vrijeRit } from '../../career/career';
import { gkT } from '../../core/base/text';
import { countsForPlayer } from '../../race/model/state';
import type { CarState, RaceState } from '../../race/model/types';
import { groundBetween } from '../along';
import { ITEM_EVENTS, itGeluid, itMelding, itSchermFlits } from '../events';
import { DEVIL_EVENTS } from './events';

const WINS = 3;
/** Share of the way round at which it stands. */
const PLACE = 0.42;
/** On a track with loops and gaps it stands behind a row of boxes, where the road is level (m). */
const BEHIND_ROW = 12;
/** How near the player has to come, along and across the road (m). */
const REACH = { along: 2.2, across: 2.4 };
/** How long its power lasts, and the time between the three beats in which it goes off (s). */
export const POWER = 30;
const BEAT = { after: 0.25, last: 2 };
/** What a car goes through that is touched by its power. */
const KNOCKED = { spin: 2, hop: 4.2, speed: 0.3 };

/** The player has won often enough, and hasn't had it yet. */
const gkMagBox = (): boolean =>
  vrijeRit() && !C().duivelGehad && Object.values(C().wins).reduce((a, b) => a + b, 0) >= WINS;

/** Puts the box on the road of a new race. */
export function placeDevilBox(race: RaceState): void {
  const { items, path, kind } = race;
  if (!items || !gkMagBox()) return;
  let d = PLACE * path.totalLength;
  if (!kind.has.rail) {
    const off = (row: number): number => Math.abs(row - d);
    const rows = items.boxen.map((box) => box.d);
    if (rows.length === 0) return;
    d = rows.reduce((best, row) => (off(row) < off(best) ? row : best)) + BEHIND_ROW;
  }
  items.duivelBox = { d, lat: 0 };
}

/** One step: the player takes it, and whatever he held is gone. */
export function stepDevilBox(race: RaceState): void {
  const { items, cars } = race;
  const [player] = cars;
  const box = items?.duivelBox;
  if (!items || !box || !player.it || player.finished) return;
  if (Math.abs(player.lateral - box.lat) >= REACH.across) return;
  if (Math.abs(groundBetween(race, player.distance, box.d)) >= REACH.along) return;
  items.duivelBox = null;
  Object.assign(player.it, { slot: 'duivel', rad: 0, gekozen: null, duivelRad: false });
  if (countsForPlayer(race)) {
    C().duivelGehad = true;
    bewaarCarriere();
  }
  itMelding(
    race,
    gkT('DUIVELSBOX!', 'GRIMMOX BOX!', 'TEUFELSBOX!', '¡CAJA DEL DEVAVI!'),
    gkT(
      'je krijgt hem maar één keer: gebruik hem goed',
      'you only get one: use it well',
      'gibt es nur einmal: nutze sie gut',
      'solo hay una: úsala bien',
    ),
    '#ef4444',
  );
  itSchermFlits(race, 'rgba(255,40,20,0.8)', 0.9);
  itGeluid(race, 'krijg-ster');
  DEVIL_EVENTS.run(race, { what: 'box', box });
}

/** One step of the power on a car that had `before` seconds of it left. */
export function stepPower(race: RaceState, car: CarState, before: number): void {
  const left = car.it?.duivel ?? 0;
  const nr = Math.floor((POWER - left) / BEAT.after);
  if (nr > BEAT.last || nr === Math.floor((POWER - before) / BEAT.after)) return;
  if (nr === 1) for (const sound of ['boem', 'ster']) itGeluid(race, sound, car);
  ITEM_EVENTS.run(race, { what: 'beat', car, nr });
}

/** A car that was hit with that power rolls away through the air. */
export function knockAway(car: CarState): void {
  const { it } = car;
  if (!it) return;
  it.spin = it.spinDuur = KNOCKED.spin;
  it.hop = KNOCKED.hop;
  it.koprol = true;
  car.speed *= KNOCKED.speed;
}
