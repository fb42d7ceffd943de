/** The notice that a device is too slow for its quality level. */
import { kwaliteit } from '../core/quality';
import { changeSettings, keuze, type QualityLevel } from '../core/settings';
import { gkT } from '../core/text';
import { el, make, makeButton } from './dom';

/** How long the notice waits for an answer, and how long it thanks for one (ms). */
const WAIT = 14000;
const THANKS = 3000;

const name = (q: QualityLevel): string =>
  ({
    laag: gkT('Laag', 'Low', 'Niedrig', 'Baja'),
    middel: gkT('Middel', 'Medium', 'Mittel', 'Media'),
    hoog: gkT('Hoog', 'High', 'Hoch', 'Alta'),
    ultra: 'Ultra',
  })[q];

/**
 * Module state, so it lasts until the page is loaded again: however often the notice is asked for,
 * it shows at most once per page load.
 */
let told = false;

/** Tells, once, that the device can't keep up, and offers a lower level of detail. */
export function gkZwaarMelding(): void {
  if (told) return;
  // This is set before the level is looked at, so a call at 'laag' also uses up the one chance.
  // Raising the level later in the same visit brings no notice.
  told = true;
  const q = kwaliteit();
  if (q === 'laag') return;
  // Both 'hoog' and 'ultra' go straight to 'middel', so 'ultra' skips a step; 'middel' goes to
  // 'laag'.
  const lower: QualityLevel = q === 'middel' ? 'laag' : 'middel';
  const n = name(q);
  const l = name(lower);
  // With 'auto' nothing is stored here: the notice only announces the lower level and offers OK.
  // Only a level the player picked gets a button that changes the setting.
  const itself = keuze.kwaliteit !== 'auto';

  el('gk-zwaar')?.remove();
  const text = make('p', {
    tekst: itself
      ? gkT(
          `Je toestel heeft het zwaar op ${n}. Met ${l} rijdt het soepeler.`,
          `Your device is struggling on ${n}. ${l} runs smoother.`,
          `Dein Gerät hat es schwer auf ${n}. Mit ${l} läuft es flüssiger.`,
          `Tu dispositivo va justo en ${n}. En ${l} irá más fluido.`,
        )
      : gkT(
          `Je toestel heeft het zwaar. Vanaf de volgende race speel je op ${l} (te wijzigen in Instellingen).`,
          `Your device is struggling. From the next race you play on ${l} (change it in Settings).`,
          `Dein Gerät hat es schwer. Ab dem nächsten Rennen spielst du auf ${l} (in den Einstellungen änderbar).`,
          `Tu dispositivo va justo. Desde la próxima carrera juegas en ${l} (cámbialo en Ajustes).`,
        ),
  });
  const board = make('div', { id: 'gk-zwaar', attr: { role: 'status' } }, text);
  const remove = (): void => board.remove();
  if (itself) {
    const take = makeButton({
      tekst: `${gkT('Zet op', 'Switch to', 'Auf', 'Cambiar a')} ${l}`,
      onClick: () => {
        changeSettings({ kwaliteit: lower });
        // Both buttons go and the same paragraph stays with a new text, so the choice can't be
        // made twice.
        board.replaceChildren(text);
        text.textContent = gkT(
          `✓ Vanaf de volgende race op ${l}`,
          `✓ From the next race on ${l}`,
          `✓ Ab dem nächsten Rennen auf ${l}`,
          `✓ Desde la próxima carrera en ${l}`,
        );
        // The WAIT timer started below keeps running, so the thanks last at most THANKS: an answer
        // after 5000 ms is gone at 8000, one after 13000 ms at 14000.
        setTimeout(remove, THANKS);
      },
    });
    board.append(
      take,
      makeButton({ tekst: gkT('Laat zo', 'Keep', 'So lassen', 'Dejar'), onClick: remove }),
    );
  } else {
    board.append(makeButton({ tekst: 'OK', onClick: remove }));
  }
  document.body.append(board);
  // Removing a board that is already gone does nothing, so no button has to cancel this timer.
  setTimeout(remove, WAIT);
}
