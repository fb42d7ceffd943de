/** Leads a new player from the main menu to the garage. */
import { gk154 } from '../../career/firststeps';
import { playing } from '../../core/acts';
import { store } from '../../core/base/storage';
import { gkT } from '../../core/base/text';
import { el, make, makeButton, mustFind } from '../base/dom';
import { currentMenu, panelOpen, toonMenu } from '../base/menu';
import { screenVisible } from '../base/screens';

const ID = 'gk-tip-garage';

const tipGezien = (): boolean => store.read(ID) !== null;

/** Puts the tip away for good. */
export function tipWeg(): void {
  store.write(ID, '1');
  el(ID)?.remove();
}

/** Shows the tip while the main column is all there is to see, until it has been read. */
export function tipToon(): void {
  // A new player is shown around first.
  if (!gk154().welkom || tipGezien() || el(ID) || !panelOpen('garage')) return;
  if (!screenVisible('scr-start') || currentMenu() !== 'hoofd' || playing()) return;
  mustFind('scr-start').append(
    make(
      'aside',
      { id: ID },
      makeButton({
        klasse: 'tip-weg',
        tekst: '✕',
        attr: { 'aria-label': gkT('Sluiten', 'Close', 'Schließen', 'Cerrar') },
        onClick: tipWeg,
      }),
      make('b', {
        tekst: `🎨 ${gkT('Vind je de kleur niet mooi?', 'Don’t like the colour?', 'Gefällt dir die Farbe nicht?', '¿No te gusta el color?')}`,
      }),
      make('p', {
        tekst: gkT(
          'Pas je lak, velgen en stickers aan in de garage.',
          'Change your paint, wheels and stickers in the garage.',
          'Ändere Lack, Felgen und Sticker in der Garage.',
          'Cambia la pintura, llantas y pegatinas en el garaje.',
        ),
      }),
      makeButton({
        klasse: 'btn ghost',
        tekst: gkT('Naar de garage ›', 'Go to the garage ›', 'Zur Garage ›', 'Ir al garaje ›'),
        onClick: () => toonMenu('garage'),
      }),
    ),
  );
}

/** A panel opens: whoever finds the garage needs no tip any more. */
export function tipBijPaneel(to: string): void {
  // The main column isn't there yet at this moment.
  if (to === 'hoofd') setTimeout(tipToon);
  if (!el(ID)) return;
  if (to === 'garage') tipWeg();
  else if (to !== 'hoofd') el(ID)?.remove();
}
