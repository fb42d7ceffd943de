/** The screens of the page; one shows at a time. */
import { playing } from '../../core/acts';
import { PartList } from '../../core/base/parts';
import { state } from '../../race/model/state';
import { el, isDisplayed } from './dom';

/** The main screens; at most one shows, and none while a race runs. */
export const SCREENS = ['scr-start', 'scr-circuits', 'scr-loading', 'scr-result'] as const;
export type ScreenId = (typeof SCREENS)[number];

/** What else happens once another screen shows; null means that the race is in view. */
export const SCREEN_CHANGE = new PartList<ScreenId | null>();

export const screenVisible = (id: ScreenId | 'scr-pauze'): boolean => el(id)?.hidden === false;

/** One of the menus or a result has the page: no race, and no film. */
export const menuHasPage = (): boolean =>
  SCREENS.some(screenVisible) &&
  !screenVisible('scr-loading') &&
  !playing() &&
  !el('gk-race-laden');

/** What leads back: out of an open part into its panel, out of a panel into its menu, from the result to the menu. */
const BACK = '.g-terug, .m-terug, #btn-terug-start, #btn-naar-garage';

/** The button that leads one step back from what shows now. */
export const wayBack = (): HTMLElement | undefined =>
  [...document.querySelectorAll<HTMLElement>(BACK)].findLast(isDisplayed);

/** The bar at the top belongs to the menu's main column; panels and other screens use the whole height. */
export function fitTopbar(): void {
  const bar = el('topbar');
  if (bar) bar.hidden = !screenVisible('scr-start') || el('scr-start')?.dataset.modus !== 'hoofd';
}

/** Shows one screen and hides the others; null shows the race. */
export function showScreen(to: ScreenId | null): void {
  for (const id of SCREENS) {
    const screen = el(id);
    if (screen) screen.hidden = id !== to;
  }
  fitTopbar();
  document.documentElement.classList.toggle('race', to === null);
  SCREEN_CHANGE.run(to);
}

/** Long enough into a race that leaving by accident would hurt (s). */
const WORTH_KEEPING = 3;

/** Asks before the page is left in the middle of a race, and at no other time. */
export function guardLeaving(): void {
  window.addEventListener('beforeunload', (e) => {
    const race = state;
    if (!race || race.raceDone || race.introT > 0 || race.raceTime <= WORTH_KEEPING) return;
    if (race.cars[0]?.finished) return;
    e.preventDefault();
    // Chrome before 119 asks for this alone.
    e.returnValue = true;
  });
}
