import { bewaak } from '../core/guard';
import { state } from '../race/model/state';
import { el } from './dom';

/** The main screens; at most one shows, and none while a race runs. */
export const SCREENS = ['scr-start', 'scr-circuits', 'scr-loading', 'scr-result'] as const;
export type SchermId = (typeof SCREENS)[number];

/** What else happens when the screen changes. */
export interface SchermWissel {
  naam: string;
  /** before the new screen shows; null means that the race is in view */
  voor?: (naar: SchermId | null) => void;
  /** once it shows */
  na?: (naar: SchermId | null) => void;
}

/** In the order in which they run; layers/ui.ts fills the list. */
export const SCHERM_WISSEL: SchermWissel[] = [];

export const schermZichtbaar = (id: SchermId | 'scr-pauze'): boolean => el(id)?.hidden === false;

/** Shows one screen and hides the others; null shows the race. */
export function showScreen(naar: SchermId | null): void {
  for (const { naam, voor } of SCHERM_WISSEL) if (voor) bewaak(`screen: ${naam}`, () => voor(naar));
  for (const id of SCREENS) {
    const scherm = el(id);
    if (scherm) scherm.hidden = id !== naar;
  }
  document.documentElement.classList.toggle('race', naar === null);
  for (const { naam, na } of SCHERM_WISSEL) if (na) bewaak(`screen: ${naam}`, () => na(naar));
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
