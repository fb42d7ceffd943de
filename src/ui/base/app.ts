/** What is different when the game runs in its Android app. */
import { guarded } from '../../core/base/guard';
import { gkT } from '../../core/base/text';
import { geluid } from '../../sound/sound';
import { make, makeButton, makeIcon, setText } from './dom';

/** The app's plugin, or null outside the Android app. */
export function gkAppPlugin(): AppPlugin | null {
  try {
    const shell = window.Capacitor;
    return shell?.getPlatform?.() === 'android' ? (shell.Plugins?.GKApp ?? null) : null;
  } catch {
    return null;
  }
}

function gkAfsluiten(): void {
  guarded('race sound', () => geluid.stopRace());
  gkAppPlugin()?.quit();
}

/** A button that ends the app, with its text in the language of the page. */
function quitButton(id: string, klasse: string): HTMLButtonElement {
  const text = make('span');
  const write = (): void =>
    setText(text, gkT('Spel afsluiten', 'Quit game', 'Spiel beenden', 'Salir del juego'));
  write();
  window.addEventListener('gt-taal', write);
  return makeButton({ id, klasse, onClick: gkAfsluiten }, makeIcon('uit'), text);
}

/** In the Android app the menu and the pause can quit; anywhere else one closes the page. */
export function startApp(): void {
  if (!gkAppPlugin()) return;
  document.querySelector('.m-links')?.append(quitButton('btn-quit', 'gk-quit'));
  document
    .querySelector('.pauze-rij')
    ?.append(quitButton('btn-pauze-quit', 'btn ghost stop gk-pauze-quit'));
}
