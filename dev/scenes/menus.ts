/*
 * Borrows the head and body of the real page, without its scripts, and then starts the menus on
 * them. The order matters: markup and stylesheets have to be in place before the layers and
 * screens are set up, and the opening comes last.
 */
import { legTrackLagen } from '../../src/layers/track';
import { legUiLagen } from '../../src/layers/ui';
import { herstelKeuze } from '../../src/race/settings';
import { wakker } from '../../src/ui/carpreview';
import { laadLetters } from '../../src/ui/fonts';
import { startTaal } from '../../src/ui/languages';
import { startOpening } from '../../src/ui/opening';
import { startSchermen } from '../../src/ui/start';

/** The page's menus without a race behind them. */
export default async function menus(): Promise<void> {
  const tekst = await (await fetch('/index.html')).text();
  const pagina = new DOMParser().parseFromString(tekst, 'text/html');
  for (const el of pagina.querySelectorAll('script')) el.remove();
  document.head.append(...pagina.querySelectorAll('meta[name="viewport"]'));
  for (const stijl of document.querySelectorAll('head > style')) stijl.remove();
  const laden = [...pagina.querySelectorAll('link[rel="stylesheet"]')].map((link) => {
    // Appending moves the link into this document, which starts the loading. The listener is added
    // in the same turn, so it can't miss the event.
    document.head.append(link);
    return new Promise((ok) => link.addEventListener('load', ok));
  });
  document.documentElement.className = pagina.documentElement.className;
  document.body.replaceChildren(...pagina.body.childNodes);
  await Promise.all(laden);
  await laadLetters();
  legTrackLagen();
  legUiLagen();
  herstelKeuze();
  startTaal();
  startSchermen();
  startOpening(wakker);
}
