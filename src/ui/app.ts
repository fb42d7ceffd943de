import { bewaak } from '../core/guard';
import { gkT } from '../core/text';
import { geluid } from '../sound/sound';
import { icoon, knop, maak, zetTekst } from './dom';

/** The app's plugin, or null outside the Android app. */
export function gkAppPlugin(): AppPlugin | null {
  try {
    const schil = window.Capacitor;
    return schil?.getPlatform?.() === 'android' ? (schil.Plugins?.GKApp ?? null) : null;
  } catch {
    return null;
  }
}

function gkAfsluiten(): void {
  bewaak('race sound', () => geluid.stopRace());
  gkAppPlugin()?.quit();
}

/** A button that ends the app, with its text in the language of the page. */
function stopKnop(id: string, klasse: string): HTMLButtonElement {
  const tekst = maak('span');
  const schrijf = (): void =>
    zetTekst(tekst, gkT('Spel afsluiten', 'Quit game', 'Spiel beenden', 'Salir del juego'));
  schrijf();
  window.addEventListener('gt-taal', schrijf);
  return knop({ id, klasse, klik: gkAfsluiten }, icoon('uit'), tekst);
}

/** In the Android app the menu and the pause can quit; anywhere else one closes the page. */
export function startApp(): void {
  if (!gkAppPlugin()) return;
  document.querySelector('.m-links')?.append(stopKnop('btn-quit', 'gk-quit'));
  document
    .querySelector('.pauze-rij')
    ?.append(stopKnop('btn-pauze-quit', 'btn ghost stop gk-pauze-quit'));
}
