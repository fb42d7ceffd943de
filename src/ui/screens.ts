import { PartList } from '../core/parts';
import { state } from '../race/model/state';
import { el } from './dom';

/** The main screens; at most one shows, and none while a race runs. */
export const SCREENS = ['scr-start', 'scr-circuits', 'scr-loading', 'scr-result'] as const;
export type SchermId = (typeof SCREENS)[number];

/** What else happens once another screen shows; null means that the race is in view. */
export const SCHERM_WISSEL = new PartList<SchermId | null>();

export const schermZichtbaar = (id: SchermId | 'scr-pauze'): boolean => el(id)?.hidden === false;

/** Shows one screen and hides the others; null shows the race. */
export function showScreen(naar: SchermId | null): void {
  for (const id of SCREENS) {
    const scherm = el(id);
    if (scherm) scherm.hidden = id !== naar;
  }
  document.documentElement.classList.toggle('race', naar === null);
  SCHERM_WISSEL.run(naar);
}

/** Long enough into a race that leaving by accident would hurt (s). */
const ZONDE = 3;

/** Asks before the page is left in the middle of a race, and at no other time. */
export function waakOverVertrek(): void {
  window.addEventListener('beforeunload', (e) => {
    const race = state;
    if (!race || race.raceDone || race.introT > 0 || race.raceTime <= ZONDE) return;
    if (!race.cars[0]?.finished) e.preventDefault();
  });
}
