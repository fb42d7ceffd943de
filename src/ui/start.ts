import { state } from '../race/model/state';
import { endRace } from '../race/rules/leave';
import { startApp } from './app';
import { startPreview } from './carpreview';
import { startKeuzes } from './choice';
import { startCircuits, toonCircuits } from './circuits';
import { maak, moet } from './dom';
import { startVolscherm } from './fullscreen';
import { startMenu, toonMenu } from './menu';
import { huisstijl, merkToepassen, speldelenToepassen } from './parts';
import { startRaceStart } from './racestart';
import { showScreen, waakOverVertrek } from './screens';
import { startInstellingen } from './settings';

/** Where the maker can be found; a setting of the build, and without it nothing shows. */
function toonMaker(): void {
  const adres: unknown = import.meta.env.VITE_MAKER_URL;
  if (typeof adres !== 'string' || !/^https?:/.test(adres)) return;
  const plek = moet('gk-maker');
  const tekst = adres.replace(/^https?:\/\/|\/$/g, '');
  plek.append(maak('a', { tekst, attr: { href: adres, target: '_blank', rel: 'noopener' } }));
  plek.hidden = false;
}

/** Sets up every screen and panel of the page, once; the settings are restored by then. */
export function startSchermen(): void {
  speldelenToepassen();
  merkToepassen();
  window.addEventListener('gt-taal', merkToepassen);
  huisstijl();
  toonMaker();
  startKeuzes();
  startMenu();
  startInstellingen();
  startCircuits();
  startRaceStart();
  startVolscherm();
  waakOverVertrek();
  startPreview();
  startApp();

  moet('btn-ander-circuit').addEventListener('click', toonCircuits);
  moet('btn-naar-garage').addEventListener('click', () => {
    endRace(state);
    showScreen('scr-start');
    toonMenu('hoofd');
  });
}
