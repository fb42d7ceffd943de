/** Sets up every screen of the page. */

import { startReplay } from '../films/replay';
import { state } from '../race/model/state';
import { endRace } from '../race/rules/leave';
import { startBackButton } from './backbutton';
import { startApp } from './base/app';
import { startChoices } from './base/choice';
import { mustFind } from './base/dom';
import { startFullscreen } from './base/fullscreen';
import { startMenu, toonMenu } from './base/menu';
import { houseStyle, merkToepassen, speldelenToepassen } from './base/parts';
import { startSameTap } from './base/sametap';
import { guardLeaving, showScreen } from './base/screens';
import { startGuide } from './career/guide';
import { startGarage } from './garage/looks';
import { showCircuits, startCircuits } from './picker/circuits';
import { setUpStartButton } from './picker/racestart';
import { startResult } from './result/nextrace';
import { followWidth } from './studio/aside';

/** Sets up every screen and panel of the page, once; the settings are restored by then. */
export function startPanels(): void {
  speldelenToepassen();
  merkToepassen();
  // The call above covers the language at the start; the listener repeats it at each gt-taal event
  // on the window.
  window.addEventListener('gt-taal', merkToepassen);
  houseStyle();
  startSameTap();
  startChoices();
  startMenu();
  startCircuits();
  setUpStartButton();
  startFullscreen();
  guardLeaving();
  startGarage();
  startGuide();
  startResult();
  startReplay();
  followWidth();
  startApp();
  startBackButton();

  mustFind('btn-ander-circuit').addEventListener('click', showCircuits);
  // This function is new at each call of startPanels, so a second set-up would add it again and
  // leave the race twice per click; merkToepassen and showCircuits, being the same functions each
  // time, would be registered once.
  mustFind('btn-naar-garage').addEventListener('click', () => {
    // The imported state is a live binding, read at the click: it is the race of that moment that
    // ends, not the one at set-up. Only then does the start screen come up.
    endRace(state);
    showScreen('scr-start');
    toonMenu('hoofd');
  });
}
