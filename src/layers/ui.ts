import { pkEis } from '../career/unlock';
import { bootRace, NA_INTRO, naarScherm } from '../race/boot';
import { zwaarMelding } from '../race/loop';
import { bouwPreview, wakker } from '../ui/carpreview';
import { volschermBij, volschermBijRace } from '../ui/fullscreen';
import { gkZwaarMelding } from '../ui/heavy';
import { OP_MENU_WISSEL } from '../ui/menu';
import { metLaadscherm } from '../ui/racestart';
import { tekenCarriereKaart } from '../ui/reward';
import { SCHERM_WISSEL, showScreen } from '../ui/screens';
import { PANELS } from './menu';

/** How the menus follow the race, and what follows a change of screen or panel, in order. */
export function legUiLagen(): void {
  naarScherm.extend('screens', () => showScreen);
  bootRace.extend('loading cover', metLaadscherm);
  NA_INTRO.push(volschermBijRace);
  zwaarMelding.push(gkZwaarMelding);

  SCHERM_WISSEL.push(
    {
      naam: 'car preview',
      na: (naar) => {
        if (naar !== 'scr-start') return;
        bouwPreview();
        wakker();
      },
    },
    { naam: 'full screen', na: volschermBij },
    { naam: 'career card', na: (naar) => naar === 'scr-start' && tekenCarriereKaart() },
  );

  OP_MENU_WISSEL.push({
    naam: 'career card',
    werk: (naar) => naar === 'hoofd' && tekenCarriereKaart(),
  });
  window.addEventListener('gt-taal', tekenCarriereKaart);

  // Without the workshop nobody could make a car stronger, and the career would end there.
  pkEis.extend(
    'workshop',
    (eis) => (id) => (PANELS.some((p) => p.name === 'werkplaats') ? eis(id) : 0),
  );
}
