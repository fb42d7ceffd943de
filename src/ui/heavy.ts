import { kwaliteit } from '../core/quality';
import { changeSettings, keuze, type QualityLevel } from '../core/settings';
import { gkT } from '../core/text';
import { el, knop, maak } from './dom';

/** How long the notice waits for an answer, and how long it thanks for one (ms). */
const WACHT = 14000;
const DANK = 3000;

const naam = (q: QualityLevel): string =>
  ({
    laag: gkT('Laag', 'Low', 'Niedrig', 'Baja'),
    middel: gkT('Middel', 'Medium', 'Mittel', 'Media'),
    hoog: gkT('Hoog', 'High', 'Hoch', 'Alta'),
    ultra: 'Ultra',
  })[q];

let gemeld = false;

/** Tells, once, that the device can't keep up, and offers a lower level of detail. */
export function gkZwaarMelding(): void {
  if (gemeld) return;
  gemeld = true;
  const q = kwaliteit();
  if (q === 'laag') return;
  const lager: QualityLevel = q === 'middel' ? 'laag' : 'middel';
  const n = naam(q);
  const l = naam(lager);
  const zelf = keuze.kwaliteit !== 'auto';

  el('gk-zwaar')?.remove();
  const tekst = maak('p', {
    tekst: zelf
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
  const bord = maak('div', { id: 'gk-zwaar', attr: { role: 'status' } }, tekst);
  const weg = (): void => bord.remove();
  if (zelf) {
    const neem = knop({
      tekst: `${gkT('Zet op', 'Switch to', 'Auf', 'Cambiar a')} ${l}`,
      klik: () => {
        changeSettings({ kwaliteit: lager });
        bord.replaceChildren(tekst);
        tekst.textContent = gkT(
          `✓ Vanaf de volgende race op ${l}`,
          `✓ From the next race on ${l}`,
          `✓ Ab dem nächsten Rennen auf ${l}`,
          `✓ Desde la próxima carrera en ${l}`,
        );
        setTimeout(weg, DANK);
      },
    });
    bord.append(neem, knop({ tekst: gkT('Laat zo', 'Keep', 'So lassen', 'Dejar'), klik: weg }));
  } else {
    bord.append(knop({ tekst: 'OK', klik: weg }));
  }
  document.body.append(bord);
  setTimeout(weg, WACHT);
}
