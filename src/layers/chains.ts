/** Every function that a later feature extends, innermost layer first. */
import { cosActief } from '../career/cosmetics';
import { playerLook } from '../cars/racecar';
import { bootRace, goToScreen } from '../race/boot';
import { cityEvening, themeFor } from '../track/themes';
import { withLoadingScreen } from '../ui/racestart';
import { showScreen } from '../ui/screens';

export function setUpChains(): void {
  themeFor.extend('evening cities', cityEvening);
  playerLook.extend('own looks', () => () => cosActief(true));

  goToScreen.extend('screens', () => showScreen);
  bootRace.extend('loading cover', withLoadingScreen);
}
