/** The hint under the pause button. */
import { store } from '../../core/base/storage';
import { gkT } from '../../core/base/text';
import type { RaceState } from '../model/types';
import { bold, COLOUR, centredBaseline, panel, textWidth, write } from './look';
import { pauseButton } from './places';
import { PLACE_BOX } from './position';
import { type DisplayFrame, once } from './view';

/** How many races have shown the hint, over all visits. */
const KEY = 'gk-pauzehint';
const HINT_RACES = 3;
/** Seconds of race time. */
const DURATION = 5;
const TEXT_PX = 13;

let shownRaces: number | null = null;
/** The race that shows the hint, and since when (race time, s). */
let from: WeakRef<RaceState> | null = null;
let since = 0;

/** Counts a race whose countdown ran out, as long as there is something to show. */
function beginHint(race: RaceState): void {
  shownRaces ??= Math.max(0, Number(store.read(KEY)) || 0);
  if (shownRaces >= HINT_RACES) return;
  from = new WeakRef(race);
  since = race.raceTime;
  store.write(KEY, String(++shownRaces));
}

/** Seconds since the hint began, or null while there is none. It waits while the race is paused. */
export function hintAge(race: RaceState): number | null {
  if (race.countdown > 0) return null;
  if (from?.deref() !== race) {
    if (race.raceTime < DURATION) beginHint(race);
    if (from?.deref() !== race) return null;
  }
  const age = race.raceTime - since;
  return age < DURATION ? age : null;
}

const layout = once(({ ctx, w, touch }) => {
  const z = pauseButton(w);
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
  const breed = Math.ceil(textWidth(ctx, tekst, bold(TEXT_PX))) + 24;
  const x = Math.max(8, z.x + z.w - breed);
  // On a narrow display it goes below the panel at the left.
  const below = x < PLACE_BOX.x + PLACE_BOX.w + 6 ? PLACE_BOX.y + PLACE_BOX.h + 14 : 0;
  return {
    tekst,
    breed,
    x,
    y: Math.max(z.y + z.h + 12, below),
    punt: z.x + z.w / 2,
  };
});

/** The speech bubble under the pause button; it lies over the map. */
export function drawPauseHint(b: DisplayFrame): void {
  const { ctx, race } = b;
  const age = hintAge(race);
  if (age === null) return;
  const { tekst, breed, x, y, punt } = layout(b);
  ctx.save();
  ctx.globalAlpha = Math.max(0, Math.min(1, 3 * age, 2 * (DURATION - age)));
  panel(ctx, x, y, breed, 30, '#f97316', 'rgba(255, 255, 255, 0.5)', 9);
  ctx.beginPath();
  ctx.moveTo(punt - 7, y + 1);
  ctx.lineTo(punt, y - 8);
  ctx.lineTo(punt + 7, y + 1);
  ctx.closePath();
  ctx.fillStyle = '#f97316';
  ctx.fill();
  write(
    ctx,
    tekst,
    x + breed / 2,
    centredBaseline(y + 15, TEXT_PX),
    bold(TEXT_PX),
    COLOUR.wit,
    'center',
  );
  ctx.restore();
}
