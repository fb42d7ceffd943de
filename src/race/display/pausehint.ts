import { winkel } from '../../core/storage';
import { gkT } from '../../core/text';
import type { RaceState } from '../model/types';
import { breedte, KLEUR, opMidden, panel, schrijf, vet } from './look';
import { pauzeKnop } from './places';
import { PLEK } from './position';
import { type Beeld, eens } from './view';

/** How many races have shown the hint, over all visits. */
const SLEUTEL = 'gk-pauzehint';
const RACES = 3;
/** Seconds of race time. */
const DUUR = 5;
const PX = 13;

let getoond: number | null = null;
/** The race that shows the hint, and since when (race time, s). */
let van: WeakRef<RaceState> | null = null;
let sinds = 0;

/** Counts a race whose countdown ran out, as long as there is something to show. */
function begin(race: RaceState): void {
  getoond ??= Math.max(0, Number(winkel.lees(SLEUTEL)) || 0);
  if (getoond >= RACES) return;
  van = new WeakRef(race);
  sinds = race.raceTime;
  winkel.schrijf(SLEUTEL, String(++getoond));
}

/** Seconds since the hint began, or null while there is none. It waits while the race is paused. */
export function hintLeeftijd(race: RaceState): number | null {
  if (race.countdown > 0) return null;
  if (van?.deref() !== race) {
    if (race.raceTime < DUUR) begin(race);
    if (van?.deref() !== race) return null;
  }
  const leeftijd = race.raceTime - sinds;
  return leeftijd < DUUR ? leeftijd : null;
}

const opzet = eens(({ ctx, w, touch }) => {
  const z = pauzeKnop(w);
  const tekst = touch
    ? gkT(
        'Tik hier voor opnieuw of stoppen',
        'Tap here to restart or quit',
        'Hier tippen für Neustart oder Beenden',
        'Toca aquí para reiniciar o salir',
      )
    : gkT(
        'Esc = pauze, opnieuw of stoppen',
        'Esc = pause, restart or quit',
        'Esc = Pause, Neustart oder Beenden',
        'Esc = pausa, reiniciar o salir',
      );
  const breed = Math.ceil(breedte(ctx, tekst, vet(PX))) + 24;
  const x = Math.max(8, z.x + z.w - breed);
  // On a narrow display it goes below the panel at the left.
  const onder = x < PLEK.x + PLEK.w + 6 ? PLEK.y + PLEK.h + 14 : 0;
  return {
    tekst,
    breed,
    x,
    y: Math.max(z.y + z.h + 12, onder),
    punt: z.x + z.w / 2,
  };
});

/** The speech bubble under the pause button; it lies over the map. */
export function tekenPauzeHint(b: Beeld): void {
  const { ctx, race } = b;
  const leeftijd = hintLeeftijd(race);
  if (leeftijd === null) return;
  const { tekst, breed, x, y, punt } = opzet(b);
  ctx.save();
  ctx.globalAlpha = Math.max(0, Math.min(1, 3 * leeftijd, 2 * (DUUR - leeftijd)));
  panel(ctx, x, y, breed, 30, '#f97316', 'rgba(255, 255, 255, 0.5)', 9);
  ctx.beginPath();
  ctx.moveTo(punt - 7, y + 1);
  ctx.lineTo(punt, y - 8);
  ctx.lineTo(punt + 7, y + 1);
  ctx.closePath();
  ctx.fillStyle = '#f97316';
  ctx.fill();
  schrijf(ctx, tekst, x + breed / 2, opMidden(y + 15, PX), vet(PX), KLEUR.wit, 'center');
  ctx.restore();
}
