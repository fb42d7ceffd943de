import { state } from '../race/model/state';
import { endRace } from '../race/rules/leave';
import { startApp } from './app';
import { startPreview } from './carpreview';
import { startKeuzes } from './choice';
import { startCircuits, toonCircuits } from './circuits';
import { moet } from './dom';
import { startVolscherm } from './fullscreen';
import { startMenu, toonMenu } from './menu';
import { huisstijl, merkToepassen, speldelenToepassen } from './parts';
import { startRaceStart } from './racestart';
import { showScreen, waakOverVertrek } from './screens';

/** Sets up every screen and panel of the page, once; the settings are restored by then. */
export function startSchermen(): void {
  speldelenToepassen();
  merkToepassen();
  window.addEventListener('gt-taal', merkToepassen);
  huisstijl();
  startKeuzes();
  startMenu();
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
