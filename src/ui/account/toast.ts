/** Short lines at the bottom of the screen that confirm what happened to the account. */
import { make } from '../base/dom';

/** How long one stays (ms). */
export const TOAST_STAYS = 4200;

/** Puts something above everything else, also above an open window. */
export function showOnTop(layer: HTMLElement): void {
  if (layer.showPopover) {
    layer.popover = 'manual';
    document.body.append(layer);
    layer.showPopover();
  } else {
    // Older browsers have only the window itself above everything.
    const windows = document.querySelectorAll('dialog[open]');
    (windows[windows.length - 1] ?? document.body).append(layer);
  }
}

export function gkAccMeld(text: string): void {
  document.querySelector('.gk-acc-toast')?.remove();
  const toast = make('p', { klasse: 'gk-acc-toast', tekst: text, attr: { role: 'status' } });
  showOnTop(toast);
  setTimeout(() => toast.remove(), TOAST_STAYS);
}
