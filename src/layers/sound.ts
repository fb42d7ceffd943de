/** Where the sound follows the game. */
import { startSound } from '../sound/sound';
import { musicKey, wantedMusic } from '../ui/settings/soundkeys';

/** Lets the sound follow the page. */
export function setUpSound(): void {
  document.addEventListener('keydown', musicKey);
  startSound(wantedMusic);
}
