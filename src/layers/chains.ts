/** Every function that a later feature extends, innermost layer first. */
import { cosActief } from '../career/cosmetics';
import { playerLook } from '../cars/racecar';
import { cityLight } from '../city/register';
import { layerOn } from '../core/address';
import { bootRace, goToScreen } from '../race/boot';
import { greenerGround } from '../track/lawn';
import { photoRain, photoSky, photoTheme } from '../track/photosky';
import { buildSkyMesh } from '../track/sky';
import { cityEvening, regenThema, themeFor } from '../track/themes';
import { withLoadingScreen } from '../ui/racestart';
import { showScreen } from '../ui/screens';
import { replaceCopies } from '../world/base/scatter';
import { boulders, trees } from '../world/models/swaps';

export function setUpChains(): void {
  if (layerOn('v189')) themeFor.extend('greener ground', greenerGround);
  themeFor.extend('photographed skies', photoTheme);
  themeFor.extend('cities', cityLight);
  themeFor.extend('evening cities', cityEvening);
  regenThema.extend('photographed skies', photoRain);
  buildSkyMesh.extend('photographed skies', photoSky);
  playerLook.extend('own looks', () => () => cosActief(true));

  replaceCopies.extend('boulders', boulders);
  replaceCopies.extend('trees', trees);

  goToScreen.extend('screens', () => showScreen);
  bootRace.extend('loading cover', withLoadingScreen);
}
