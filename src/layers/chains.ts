/** Every function that a later feature extends, innermost layer first. */
import { cosActief } from '../career/cosmetics';
import { pkEis } from '../career/unlock';
import { spelerLook } from '../cars/racecar';
import { bootRace, naarScherm } from '../race/boot';
import { avondInDeStad, themeFor } from '../track/themes';
import { metLaadscherm } from '../ui/racestart';
import { showScreen } from '../ui/screens';
import { PANELS } from './menu';

export function setUpChains(): void {
  themeFor.extend('evening cities', avondInDeStad);
  spelerLook.extend('own looks', () => () => cosActief(true));

  // Without the workshop nobody could make a car stronger, and the career would end there.
  pkEis.extend(
    'workshop',
    (inner) => (id) => (PANELS.some((p) => p.name === 'werkplaats') ? inner(id) : 0),
  );

  naarScherm.extend('screens', () => showScreen);
  bootRace.extend('loading cover', metLaadscherm);
}
