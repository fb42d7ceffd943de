/** Where the row of buttons at the top right and the start card lie, in units of the display. */
import { clamp } from '../../core/base/math';
import { placeOf } from '../controls/buttons';
import type { Surface } from '../controls/surface';
import type { Zone } from '../controls/touchzones';
import { keyRows } from './buttons';

const PAUSE_SIZE = 56;
const BUTTON_SIZE = 44;
/** Free room to the right of the display, as a share of its width. */
export const MARGIN = 0.03;

/** Outermost of the row at the top right. */
export const pauseButton = (w: number): Zone => ({
  x: w - MARGIN * w - PAUSE_SIZE,
  y: 10,
  w: PAUSE_SIZE,
  h: PAUSE_SIZE,
  rond: true,
});

/** The other buttons of that row, counted away from the pause button: 1 is the camera. */
export const rowButton = (w: number, nr: number): Zone => ({
  x: pauseButton(w).x - 14 - nr * BUTTON_SIZE - (nr - 1) * 10,
  y: 10 + (PAUSE_SIZE - BUTTON_SIZE) / 2,
  w: BUTTON_SIZE,
  h: BUTTON_SIZE,
});

/**
 * Where something of this height lies that finds no room at the top: at the left edge, above the
 * thumb that steers and clear of an item slot there.
 */
export function aboveThumb(on: Surface, high: number): { x: number; y: number } {
  const { touch, zones, w, h } = on;
  const { stick, links } = zones;
  const thumb = stick ? stick.by - stick.R : (links?.y ?? h - 66);
  const y = Math.round(touch ? thumb - 6 - high : h - 8 - high);
  const slot = placeOf('item', on);
  const beside = slot && slot.x < w / 2 && slot.y + slot.h > y && slot.y < y + high;
  return { x: beside ? slot.x + slot.w + 8 : 12, y };
}

/** The card on which a race waits for its start. */
export interface StartCard extends Zone {
  /** how the keys are laid out: columns, rows in each, and the height of a row */
  columns: number;
  regels: number;
  regel: number;
}

/** Everything on the card besides the rows of keys: title above, start button below. */
const CARD_FIXED = 230;

export function startCard(w: number, h: number, touch: boolean): StartCard {
  // A low and wide display has room beside the keys, not below them.
  const columns = !touch && h < 460 && w >= 720 ? 2 : 1;
  const regels = Math.ceil(keyRows().length / columns);
  const regel = clamp(Math.floor((h - 24 - CARD_FIXED) / regels), 26, 40);
  const width = Math.min(w - 32, touch ? 520 : columns === 2 ? 760 : 600);
  // With touch controls it leaves them free.
  const height = touch ? Math.min(0.58 * h, 230) : Math.min(h - 16, CARD_FIXED + regels * regel);
  const y = touch ? Math.max(10, 0.06 * h) : (h - height) / 2;
  return { x: (w - width) / 2, y, w: width, h: height, columns, regels, regel };
}

/** The start button on that card. */
export function startButton(w: number, h: number, touch: boolean): Zone {
  const card = startCard(w, h, touch);
  const width = Math.min(card.w - 48, touch ? 320 : 380);
  const height = touch ? 50 : 58;
  return {
    x: (w - width) / 2,
    y: card.y + card.h - height - (touch ? 20 : 26),
    w: width,
    h: height,
  };
}
