/** What the music follows on the page, and the key that silences it. */
import { keuze } from '../../core/base/settings';
import { state } from '../../race/model/state';
import { canPlay } from '../../sound/music';
import { toggleMusic } from '../../sound/musicchoice';
import { raceSlot } from '../../sound/slots';
import { el } from '../base/dom';
import { currentMenu } from '../base/menu';
import { SCREENS, screenVisible } from '../base/screens';

/** The music that belongs to what shows now; null is silence, undefined leaves things as they are. */
export function wantedMusic(): string | null | undefined {
  const opening = el('opening');
  if (opening && !opening.classList.contains('weg')) return undefined;
  if (window.__filmMuziek) return null;
  if (state && !state.raceDone && !SCREENS.some(screenVisible)) {
    const own = keuze.raceNummer ?? 'auto';
    return own === 'auto' ? raceSlot(state, canPlay) : own;
  }
  const garage = currentMenu() === 'garage' || currentMenu() === 'showroom';
  return garage && screenVisible('scr-start') ? 'garage' : 'menu';
}

/** M silences the music wherever one is; who types a name means the letter. */
export function musicKey(e: KeyboardEvent): void {
  if (e.code !== 'KeyM' || e.repeat || e.ctrlKey || e.metaKey || e.altKey) return;
  if (!(e.target instanceof Element && e.target.closest('input, textarea, select'))) toggleMusic();
}
