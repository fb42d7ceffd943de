/**
 * What an open panel shows beside the car: in a column of its own at the left of a wide window, and
 * inside the panel on a narrow one.
 */
import { media } from '../../core/base/device';
import { el, make, mustFind, redraw } from '../base/dom';
import { redrawPanel } from '../base/menu';

/** The columns; at most one shows. */
const COLUMNS = ['sr-links', 'wp-links'] as const;
export type Column = (typeof COLUMNS)[number];

const WIDE = '(min-width: 761px)';

/** Puts a card beside the car, or into its slot in the panel where there is no room beside it. */
export function placeAside(id: Column, card: HTMLElement | null, slot: Element | null): void {
  let column = el(id);
  const wide = card !== null && media(WIDE);
  if (wide) {
    if (!column) mustFind('scr-start').append((column = make('aside', { id, klasse: 'm-zij' })));
    redraw(column, card);
  } else {
    column?.remove();
  }
  slot?.replaceChildren(...(card && !wide ? [card] : []));
}

/** Another panel opens: it brings its own. */
export const clearAside = (): void => {
  for (const id of COLUMNS) el(id)?.remove();
};

/** The column that shows now. */
export const shownColumn = (): HTMLElement | null => {
  for (const id of COLUMNS) {
    const column = el(id);
    if (column) return column;
  }
  return null;
};

/** A window that grows or shrinks past the limit moves the card. */
export function followWidth(): void {
  window.matchMedia?.(WIDE).addEventListener('change', redrawPanel);
}
