/** The way from the start screen to the menu, one act after another. */
import { type Act, end, play } from '../core/acts';
import { addressValue } from '../core/base/address';
import { el, mustFind } from './base/dom';
import { returnPanel } from './base/languages';
import { toonMenu } from './base/menu';

/** Waits for the player's first press, which also lets the page make sound. */
function startScreen(overlay: HTMLElement): Act {
  const begin = (): void => end(screen);
  const screen: Act = {
    name: 'start screen',
    overlay,
    keys: { Enter: begin, NumpadEnter: begin, Space: begin },
  };
  mustFind('opening-start').addEventListener('click', begin);
  return screen;
}

/** Who asks for no intro, or for the speed test, is in the menu at once. */
const withoutOpening = (): boolean =>
  addressValue('intro') !== '1' &&
  (location.search.includes('nointro') ||
    addressValue('debug') !== null ||
    addressValue('bench') === '1');

/**
 * Plays the opening; fulfilled when the menu has the page. Someone who comes back from a switch of
 * language is in his panel at once.
 */
export async function playOpening(): Promise<void> {
  const begin = el('opening');
  const page = document.documentElement.classList;
  page.remove('gk-wacht');
  if (!begin) return;
  const back = returnPanel();
  if (back || withoutOpening()) {
    begin.remove();
    if (back) toonMenu(back);
    return;
  }
  const screen = startScreen(begin);
  const started = play(screen);
  // In the app, and for someone who has already pressed something here, it begins by itself.
  if (page.contains('gk-auto') || page.contains('gk-app')) end(screen);
  await started;
  el('btn-naar-circuits')?.focus({ preventScroll: true });
}
