/** Where the sound follows the game. */
import { startSound } from '../sound/sound';
import { musicKey, wantedMusic } from '../ui/settings/soundkeys';

/** Lets the sound follow the page. */
export function setUpSound(): void {
  // Also during a film, which has all other keys for itself.
  window.addEventListener('keydown', musicKey, true);
  startSound(wantedMusic);
}
