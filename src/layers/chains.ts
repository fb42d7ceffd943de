/** Every function that a later feature extends, innermost layer first. */
import { cosActief } from '../career/cosmetics';
import { requiredPower } from '../career/unlock';
import { playerLook } from '../cars/racecar';
import { cityLight } from '../city/register';
import { bootRace, goToScreen } from '../race/boot';
import { cityEvening, themeFor } from '../track/themes';
import { withLoadingScreen } from '../ui/racestart';
import { showScreen } from '../ui/screens';
import { PANELS } from './menu';

export function setUpChains(): void {
  themeFor.extend('cities', cityLight);
  themeFor.extend('evening cities', cityEvening);
  playerLook.extend('own looks', () => () => cosActief(true));

  // Without the workshop nobody could make a car stronger, and the career would end there.
  requiredPower.extend(
    'workshop',
    (inner) => (id) => (PANELS.some((p) => p.name === 'werkplaats') ? inner(id) : 0),
  );

  goToScreen.extend('screens', () => showScreen);
  bootRace.extend('loading cover', withLoadingScreen);
}
