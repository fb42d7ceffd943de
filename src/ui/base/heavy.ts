/** The notice that a device is too slow for the quality level that the player chose. */
import { kwaliteit } from '../../core/base/quality';
import { changeSettings, type QualityLevel } from '../../core/base/settings';
import { gkT } from '../../core/base/text';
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

let told = false;

/** Tells, once, that the device can't keep up, and offers a lower level of detail. */
export function gkZwaarMelding(): void {
  if (told) return;
  told = true;
  const q = kwaliteit();
  if (q === 'laag') return;
  const lower: QualityLevel = q === 'middel' ? 'laag' : 'middel';
  const n = name(q);
  const l = name(lower);

  el('gk-zwaar')?.remove();
  const text = make('p', {
    tekst: gkT(
      `Je toestel heeft het zwaar op ${n}. Met ${l} rijdt het soepeler.`,
      `Your device is struggling on ${n}. ${l} runs smoother.`,
      `Dein Gerät hat es schwer auf ${n}. Mit ${l} läuft es flüssiger.`,
      `Tu dispositivo va justo en ${n}. En ${l} irá más fluido.`,
    ),
  });
  const board = make('div', { id: 'gk-zwaar', attr: { role: 'status' } }, text);
  const remove = (): void => board.remove();
  const take = makeButton({
    tekst: `${gkT('Zet op', 'Switch to', 'Auf', 'Cambiar a')} ${l}`,
    onClick: () => {
      changeSettings({ kwaliteit: lower });
      board.replaceChildren(text);
      text.textContent = gkT(
        `✓ Vanaf de volgende race op ${l}`,
        `✓ From the next race on ${l}`,
        `✓ Ab dem nächsten Rennen auf ${l}`,
        `✓ Desde la próxima carrera en ${l}`,
      );
      setTimeout(remove, THANKS);
    },
  });
  board.append(
    take,
    makeButton({ tekst: gkT('Laat zo', 'Keep', 'So lassen', 'Dejar'), onClick: remove }),
  );
  document.body.append(board);
  setTimeout(remove, WAIT);
}
