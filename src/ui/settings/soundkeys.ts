/** What the music follows on the page, and the key that silences it. */
import { playing } from '../../core/acts';
import { keuze } from '../../core/base/settings';
import { inRace } from '../../race/model/phase';
import { state } from '../../race/model/state';
import { filmMusicPlays } from '../../sound/filmmusic';
import { canPlay } from '../../sound/music';
import { toggleMusic } from '../../sound/musicchoice';
import { raceSlot } from '../../sound/slots';
import { currentMenu } from '../base/menu';
import { SCREENS, screenVisible } from '../base/screens';

/** The music that belongs to what shows now; null is silence. */
export function wantedMusic(): string | null {
  const act = playing();
  if (filmMusicPlays() || (act && !act.menuMusic)) return null;
  if (state && !state.raceDone && !SCREENS.some(screenVisible)) {
    const own = keuze.raceNummer ?? 'auto';
    return own === 'auto' ? raceSlot(state, canPlay) : own;
  }
  const garage = currentMenu() === 'garage' || currentMenu() === 'showroom';
  return garage && screenVisible('scr-start') ? 'garage' : 'menu';
}

/** M silences the music wherever one is; who types a name means the letter. */
export function musicKey(e: KeyboardEvent): void {
  // In a race Ctrl is a key of its own.
  const ctrl = e.ctrlKey && !inRace(state);
  if (e.code !== 'KeyM' || e.repeat || ctrl || e.metaKey || e.altKey) return;
  if (!(e.target instanceof Element && e.target.closest('input, textarea, select'))) toggleMusic();
}
