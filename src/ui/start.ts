/** Sets up every screen of the page. */

import { startFilms } from '../films/flyover';
import { startReplay } from '../films/replay';
import { state } from '../race/model/state';
import { endRace } from '../race/rules/leave';
import { startApp } from './app';
import { startGuide } from './career/guide';
import { startPreview } from './carpreview';
import { startChoices } from './choice';
import { showCircuits, startCircuits } from './circuits';
import { mustFind } from './dom';
import { startFullscreen } from './fullscreen';
import { followWidth } from './garage/aside';
import { startGarage } from './garage/looks';
import { startMenu, toonMenu } from './menu';
import { startResult } from './nextrace';
import { houseStyle, merkToepassen, speldelenToepassen } from './parts';
import { setUpStartButton } from './racestart';
import { guardLeaving, showScreen } from './screens';

/** Sets up every screen and panel of the page, once; the settings are restored by then. */
export function startScreens(): void {
  speldelenToepassen();
  merkToepassen();
  window.addEventListener('gt-taal', merkToepassen);
  houseStyle();
  startChoices();
  startMenu();
  startCircuits();
  setUpStartButton();
  startFullscreen();
  guardLeaving();
  startPreview();
  startGarage();
  startGuide();
  startResult();
  startFilms();
  startReplay();
  followWidth();
  startApp();

  mustFind('btn-ander-circuit').addEventListener('click', showCircuits);
  mustFind('btn-naar-garage').addEventListener('click', () => {
    endRace(state);
    showScreen('scr-start');
    toonMenu('hoofd');
  });
}
