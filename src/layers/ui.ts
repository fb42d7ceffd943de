import { bouwPreview, wakker } from '../ui/carpreview';
import { volschermBij } from '../ui/fullscreen';
import { OP_MENU_WISSEL } from '../ui/menu';
import { SCHERM_WISSEL } from '../ui/screens';
import { tekenBesturing, tekenInstellingen } from '../ui/settings';

/** What follows a change of screen, panel or circuit, each list in the order in which it runs. */
export function legUiLagen(): void {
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
  );

  OP_MENU_WISSEL.push(
    { naam: 'settings', werk: (naar) => naar === 'instellingen' && tekenInstellingen() },
    { naam: 'controls', werk: (naar) => naar === 'besturing' && tekenBesturing() },
  );
}
