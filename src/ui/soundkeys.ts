/** What the music follows on the page, and the keys that change it. */
import { keuze } from '../core/settings';
import { state } from '../race/model/state';
import { kanSpelen } from '../sound/music';
import { volgendNummer, wisselMuziek } from '../sound/musicchoice';
import { raceSlot } from '../sound/slots';
import { el } from './dom';
import { menuNu } from './menu';
import { SCREENS, schermZichtbaar } from './screens';
import { tekenGeluidKnoppen } from './soundcontrols';

/** The music that belongs to what shows now; null is silence, undefined leaves things as they are. */
export function wantedMusic(): string | null | undefined {
  const opening = el('opening');
  if (opening && !opening.classList.contains('weg')) return undefined;
  if (window.__filmMuziek) return null;
  if (state && !state.raceDone && !SCREENS.some(schermZichtbaar)) {
    const own = keuze.raceNummer ?? 'auto';
    return own === 'auto' ? raceSlot(state, kanSpelen) : own;
  }
  const garage = menuNu() === 'garage' || menuNu() === 'showroom';
  return garage && schermZichtbaar('scr-start') ? 'garage' : 'menu';
}

export function musicKeys(e: KeyboardEvent): void {
  if (e.repeat || e.ctrlKey || e.metaKey || e.altKey) return;
  // Who types a name means the letter.
  if (e.target instanceof Element && e.target.closest('input, textarea, select')) return;
  if (e.code === 'KeyM') wisselMuziek();
  else if (e.code === 'KeyN' && state && !state.raceDone && !schermZichtbaar('scr-start'))
    volgendNummer();
  else return;
  tekenGeluidKnoppen(el('pk-geluid'));
  tekenGeluidKnoppen(el('pauze-geluid'));
}
