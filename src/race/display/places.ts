import { clamp } from '../../core/math';
import type { Zone } from '../controls/touchzones';
import { keyRows } from './buttons';

/** Where the row of buttons at the top right and the start card lie, in units of the display. */

const PAUZE = 56;
const KNOP = 44;
/** Free room to the right of the display, as a share of its width. */
export const MARGE = 0.03;

/** Outermost of the row at the top right. */
export const pauzeKnop = (w: number): Zone => ({
  x: w - MARGE * w - PAUZE,
  y: 10,
  w: PAUZE,
  h: PAUZE,
  rond: true,
});

/** The other buttons of that row, counted away from the pause button: 1 is the camera. */
export const rijKnop = (w: number, nr: number): Zone => ({
  x: pauzeKnop(w).x - 14 - nr * KNOP - (nr - 1) * 10,
  y: 10 + (PAUZE - KNOP) / 2,
  w: KNOP,
  h: KNOP,
});

/** The card on which a race waits for its start. */
export interface StartKaart extends Zone {
  /** how the keys are laid out: columns, rows in each, and the height of a row */
  kolommen: number;
  regels: number;
  regel: number;
}

/** Everything on the card besides the rows of keys: title above, start button below. */
const KAART_VAST = 230;

export function startKaart(w: number, h: number, touch: boolean): StartKaart {
  // A low and wide display has room beside the keys, not below them.
  const kolommen = !touch && h < 460 && w >= 720 ? 2 : 1;
  const regels = Math.ceil(keyRows().length / kolommen);
  const regel = clamp(Math.floor((h - 24 - KAART_VAST) / regels), 26, 40);
  const breed = Math.min(w - 32, touch ? 520 : kolommen === 2 ? 760 : 600);
  // With touch controls it leaves them free.
  const hoog = touch ? Math.min(0.58 * h, 230) : Math.min(h - 16, KAART_VAST + regels * regel);
  const y = touch ? Math.max(10, 0.06 * h) : (h - hoog) / 2;
  return { x: (w - breed) / 2, y, w: breed, h: hoog, kolommen, regels, regel };
}

/** The start button on that card. */
export function startKnop(w: number, h: number, touch: boolean): Zone {
  const kaart = startKaart(w, h, touch);
  const breed = Math.min(kaart.w - 48, touch ? 320 : 380);
  const hoog = touch ? 50 : 58;
  return {
    x: (w - breed) / 2,
    y: kaart.y + kaart.h - hoog - (touch ? 20 : 26),
    w: breed,
    h: hoog,
  };
}
