import { avondInDeStad, themeFor } from '../track/themes';

/** What lies around the tracks' builders, innermost first. */
export function legTrackLagen(): void {
  themeFor.extend('evening cities', avondInDeStad);
}
