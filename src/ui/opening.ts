import { adresWaarde } from '../core/address';
import { el, moet } from './dom';
import { terugPaneel } from './languages';
import { toonMenu } from './menu';

/** The start screen fades for this long before it is taken away (ms). */
const VERVAAGT = 450;

/** What follows the start screen: the films, when there are any. Each ends by calling the next. */
export const NA_BEGIN: ((verder: () => void) => void)[] = [];

/**
 * Brings the player from the start screen to the menu. Someone who comes back from a switch of
 * language, or who asks for no intro, is there at once.
 */
export function startOpening(klaar: () => void): void {
  const begin = el('opening');
  const pagina = document.documentElement.classList;
  pagina.remove('gk-wacht');
  if (!begin) {
    klaar();
    return;
  }
  const zonder = location.search.includes('nointro') || adresWaarde('debug') !== null;
  const terug = terugPaneel();
  if (terug || (zonder && adresWaarde('intro') !== '1')) {
    begin.remove();
    klaar();
    if (terug) toonMenu(terug);
    return;
  }

  const app = moet('app');
  app.inert = true;
  let bezig = false;
  const naarMenu = (): void => {
    begin.classList.add('weg');
    app.inert = false;
    setTimeout(() => {
      begin.remove();
      klaar();
      el('btn-naar-circuits')?.focus({ preventScroll: true });
    }, VERVAAGT);
  };
  const start = (): void => {
    if (bezig) return;
    bezig = true;
    document.removeEventListener('keydown', toets);
    const stappen = [...NA_BEGIN, naarMenu];
    const verder = (): void => stappen.shift()?.(verder);
    verder();
  };
  const toets = (e: KeyboardEvent): void => {
    if (e.key !== 'Enter' && e.key !== ' ') return;
    e.preventDefault();
    start();
  };
  moet('opening-start').addEventListener('click', start);
  document.addEventListener('keydown', toets);
  // In the app, and for someone who has already pressed something here, it begins by itself.
  if (pagina.contains('gk-auto') || pagina.contains('gk-app')) start();
}
