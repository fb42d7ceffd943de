import { keuze } from '../core/settings';
import { NA_INTRO } from '../race/boot';
import { OP_PAUZE } from '../race/controls/pause';
import { FRAME_PARTS } from '../race/frame';
import { OP_SEIN } from '../race/model/signals';
import { state } from '../race/model/state';
import { RACE_EINDE } from '../race/rules/leave';
import { kanSpelen } from '../sound/music';
import { wisselMuziek } from '../sound/musicchoice';
import { raceSlot } from '../sound/slots';
import { geluid, pauzeerGeluid, startGeluid } from '../sound/sound';
import { el } from '../ui/dom';
import { menuNu } from '../ui/menu';
import { SCREENS, schermZichtbaar } from '../ui/screens';

/** The music that belongs to what shows now; null is silence, undefined leaves things as they are. */
function gewenstSlot(): string | null | undefined {
  const opening = el('opening');
  if (opening && !opening.classList.contains('weg')) return undefined;
  if (window.__filmMuziek) return null;
  if (state && !state.raceDone && !SCREENS.some(schermZichtbaar)) {
    const eigen = keuze.raceNummer ?? 'auto';
    return eigen === 'auto' ? raceSlot(state, kanSpelen) : eigen;
  }
  const garage = menuNu() === 'garage' || menuNu() === 'showroom';
  return garage && schermZichtbaar('scr-start') ? 'garage' : 'menu';
}

/** M silences the music wherever one is; who types a name means the letter. */
function toetsen(e: KeyboardEvent): void {
  if (e.code !== 'KeyM' || e.repeat || e.ctrlKey || e.metaKey || e.altKey) return;
  if (!(e.target instanceof Element && e.target.closest('input, textarea, select'))) wisselMuziek();
}

/** Where the sound follows the game. */
export function legGeluidLagen(): void {
  NA_INTRO.push((race) => geluid.startRace(race.cars[0].type, race.theme.naam));
  FRAME_PARTS.splice(
    FRAME_PARTS.findIndex((deel) => deel.naam === 'camera'),
    0,
    { naam: 'sound', eigen: true, teken: geluid.update },
  );
  OP_SEIN.push((sein) => geluid.ui(sein));
  OP_PAUZE.push((_, open) => pauzeerGeluid(open));
  RACE_EINDE.push({ naam: 'sound', terug: geluid.stopRace });

  document.addEventListener('keydown', toetsen);
  startGeluid(gewenstSlot);
}
