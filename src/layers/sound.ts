import { startGeluid } from '../sound/sound';
import { musicKey, wantedMusic } from '../ui/soundkeys';

/** Lets the sound follow the page. */
export function setUpSound(): void {
  document.addEventListener('keydown', musicKey);
  startGeluid(wantedMusic);
}
