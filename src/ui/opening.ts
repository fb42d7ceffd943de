/** The start screen before the menu. */
import { addressValue } from '../core/base/address';
import { el, mustFind } from './base/dom';
import { returnPanel } from './base/languages';
import { toonMenu } from './base/menu';
import { wakker } from './studio/carpreview';

/** The start screen fades for this long before it is taken away (ms). */
const FADES = 450;

/** What follows the start screen: the films, when there are any. Each ends by calling the next. */
export const AFTER_BEGIN: ((resume: () => void) => void)[] = [];

/**
 * Brings the player from the start screen to the menu. Someone who comes back from a switch of
 * language, or who asks for no intro, is there at once.
 */
export function startOpening(done: () => void): void {
  const begin = el('opening');
  const page = document.documentElement.classList;
  page.remove('gk-wacht');
  if (!begin) {
    done();
    return;
  }
  const without = location.search.includes('nointro') || addressValue('debug') !== null;
  const back = returnPanel();
  if (back || (without && addressValue('intro') !== '1')) {
    begin.remove();
    done();
    if (back) toonMenu(back);
    return;
  }

  const app = mustFind('app');
  app.inert = true;
  let busy = false;
  const toMenu = (): void => {
    begin.classList.add('weg');
    app.inert = false;
    // The car behind the menu slept under the start screen.
    wakker();
    setTimeout(() => {
      begin.remove();
      done();
      el('btn-naar-circuits')?.focus({ preventScroll: true });
    }, FADES);
  };
  const start = (): void => {
    if (busy) return;
    busy = true;
    document.removeEventListener('keydown', key);
    const steps = [...AFTER_BEGIN, toMenu];
    const resume = (): void => steps.shift()?.(resume);
    resume();
  };
  const key = (e: KeyboardEvent): void => {
    if (e.key !== 'Enter' && e.key !== ' ') return;
    e.preventDefault();
    start();
  };
  mustFind('opening-start').addEventListener('click', start);
  document.addEventListener('keydown', key);
  // In the app, and for someone who has already pressed something here, it begins by itself.
  if (page.contains('gk-auto') || page.contains('gk-app')) start();
}
