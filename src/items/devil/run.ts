/**
 * The devil mode: for a minute the player's car can't be hurt or slowed, and whoever it touches flies
 * off. What is seen and heard of it hangs on its events and on `devilFade`.
 */
import { clamp } from '../../core/base/math';
import { gkT } from '../../core/base/text';
import { shakeCamera, showMessage } from '../../race/model/feedback';
import type { CarState, RaceState } from '../../race/model/types';
import { DEVIL_EVENTS } from './events';

/** Seconds of racing. */
const GK_DUIVEL_DUUR = 60;
/** The world turns dark in so many seconds, and light again in the last ones. */
const FADE = 1.5;
/** Seconds after the start at which the devil laughs. */
const LAUGHS = [0.45, 16, 31, 47];
/** What a touched opponent goes through: seconds of spinning, height of the hop, speed left. */
const WRECKED = { spin: 2.4, hop: 3, speed: 0.25 };

/** How far the world has turned: 0 before and after, 1 in the midst of it. */
export const devilFade = ({ duivel, raceTime }: RaceState): number =>
  duivel ? clamp(Math.min(duivel.t, duivel.eind - raceTime) / FADE, 0, 1) : 0;

/** Starts the mode for the player's car. */
export function gkDuivelStart(race: RaceState): void {
  if (race.duivel) return;
  const { it } = race.cars[0];
  race.duivel = {
    eind: race.raceTime + GK_DUIVEL_DUUR,
    t: 0,
    lachen: LAUGHS.map((after) => race.raceTime + after),
  };
  race.melding = null;
  if (it) Object.assign(it, { ster: GK_DUIVEL_DUUR, schild: 0, lek: 0, olieRook: 0, spin: 0 });
  shakeCamera(race, 1);
  DEVIL_EVENTS.run(race, { what: 'start' });
}

/** Ends it, at whatever way out. Without a running one it does nothing. */
export function gkDuivelStop(race: RaceState): void {
  if (!race.duivel) return;
  race.duivel = null;
  const { it } = race.cars[0];
  if (it) it.ster = it.duivel;
  if (!race.raceDone)
    showMessage(race, {
      tekst: gkT(
        'DE DUIVEL IS TERUG IN DE HEL',
        'THE GRIMMOX WENT BACK TO HELL',
        'DER TEUFEL IST ZURÜCK IN DER HÖLLE',
        'EL DEVAVI VOLVIÓ AL INFIERNO',
      ),
      t: 2,
      kleur: '#ff3030',
    });
  DEVIL_EVENTS.run(race, { what: 'stop' });
}

/** One step of the running mode. Past the line it stands still until the race is done. */
export function gkDuivelStap(race: RaceState, dt: number): void {
  const { duivel, boost, cars } = race;
  const [player] = cars;
  if (!duivel || player.finished) return;
  duivel.t += dt;
  if (race.raceTime >= duivel.eind) {
    gkDuivelStop(race);
    return;
  }
  if (player.it) player.it.ster = Math.max(1, player.it.ster);
  boost.actief = Math.max(0.5, boost.actief);
  boost.over = boost.aantal;
  boost.laden = 0;
  if (race.raceTime < duivel.lachen[0]) return;
  if (duivel.lachen.length === 0) return;
  duivel.lachen.shift();
  shakeCamera(race, 0.25);
  DEVIL_EVENTS.run(race, { what: 'laugh' });
}

/** An opponent that the devil car has hit flies off, whatever protected it. */
export function wreck(race: RaceState, car: CarState): void {
  const { it } = car;
  const { duivel } = race;
  if (!it || !duivel) return;
  duivel.raak = { n: (duivel.raak?.n ?? 0) + 1, op: race.raceTime };
  it.spin = it.spinDuur = WRECKED.spin;
  it.hop = WRECKED.hop;
  it.koprol = true;
  car.speed *= WRECKED.speed;
  DEVIL_EVENTS.run(race, { what: 'wrecked', car });
}
