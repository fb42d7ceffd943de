/** Shows a new player one first step after another, whenever the main menu is free for it. */
import { gk154, gk154Zet } from '../../career/firststeps';
import { playing } from '../../core/acts';
import { guarded } from '../../core/base/guard';
import { accounts } from '../../online/accounts';
import { GK_CONFIG_URLS, GK_NET, onlineBlock } from '../../online/config';
import { GK_ACC_HASH } from '../../online/signinreturn';
import { dialogOpen, el } from '../base/dom';
import { currentMenu } from '../base/menu';
import { screenVisible } from '../base/screens';
import { challengeArrives } from '../friends/enter';
import { installWindowNow } from '../install/install';
import { gk154ProefVraag, testDriveRuns } from './testdrive';
import { gk154Tour } from './tour';
import { gk154Welkom } from './welcome';

/** Any window may lie over the menu, so this is looked at again and again (ms). */
const LOOKS = 900;

/** The main menu itself shows, nothing lies over it, and nobody is just coming back to sign in. */
const gk154MenuVrij = (): boolean =>
  !GK_ACC_HASH &&
  screenVisible('scr-start') &&
  currentMenu() === 'hoofd' &&
  !playing() &&
  !el('gk-race-laden') &&
  !challengeArrives() &&
  !dialogOpen();

/**
 * So many looks at the free menu the welcome waits to hear whether one can sign in here. Looks, not
 * seconds since the page came: a slow phone takes those for loading alone.
 */
const PATIENCE = 8;
let waited = 0;

const accountsMayCome = (): boolean => {
  if (accounts || waited++ >= PATIENCE) return false;
  return GK_NET.cfg ? onlineBlock(GK_NET.cfg) !== null : GK_CONFIG_URLS().length > 0;
};

function nextStep(): void {
  if (testDriveRuns() || !gk154MenuVrij()) return;
  if (!gk154().welkom) {
    if (accountsMayCome()) return;
    if (!accounts?.signedIn()) {
      gk154Welkom();
      return;
    }
    gk154Zet('welkom', 1);
  }
  if (installWindowNow()) return;
  const { tour, proef } = gk154();
  if (!tour) gk154Tour();
  else if (!proef) gk154ProefVraag();
}

export function startOnboarding(): void {
  const told = new Set<string>();
  setInterval(() => guarded('first steps', nextStep, told), LOOKS);
}
