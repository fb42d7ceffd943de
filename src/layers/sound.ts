import { keuze, NA_BEWAREN } from '../core/settings';
import { NA_INTRO } from '../race/boot';
import { OP_PAUZE } from '../race/controls/pause';
import { DISPLAY_PARTS } from '../race/display/display';
import { drawMuziekKnop, tikMuziekKnop } from '../race/display/musicbutton';
import { FRAME_PARTS } from '../race/frame';
import { OP_SEIN } from '../race/model/signals';
import { state } from '../race/model/state';
import { RACE_EINDE } from '../race/rules/leave';
import { kanSpelen } from '../sound/music';
import { volgendNummer, wisselMuziek } from '../sound/musicchoice';
import { raceSlot } from '../sound/slots';
import { geluid, pauzeerGeluid, startGeluid } from '../sound/sound';
import { el } from '../ui/dom';
import { menuNu } from '../ui/menu';
import { SCREENS, schermZichtbaar } from '../ui/screens';
import { AANWEZIG } from '../ui/settings';
import { tekenGeluidKnoppen } from '../ui/soundcontrols';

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

function toetsen(e: KeyboardEvent): void {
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

/** Where the sound follows the game. */
export function legGeluidLagen(): void {
  AANWEZIG.add('geluid');
  NA_BEWAREN.push(geluid.zetVolumes);

  NA_INTRO.push((race) => geluid.startRace(race.cars[0].type, race.theme.naam));
  FRAME_PARTS.splice(
    FRAME_PARTS.findIndex((deel) => deel.naam === 'camera'),
    0,
    { naam: 'sound', eigen: true, teken: geluid.update },
  );
  OP_SEIN.push((sein) => geluid.ui(sein));
  OP_PAUZE.push((_, open) => {
    pauzeerGeluid(open);
    if (open) tekenGeluidKnoppen(el('pauze-geluid'));
  });
  RACE_EINDE.push({ naam: 'sound', terug: geluid.stopRace });

  DISPLAY_PARTS.splice(DISPLAY_PARTS.findIndex((deel) => deel.naam === 'camera button') + 1, 0, {
    naam: 'music button',
    when: ({ race, intro }) => !intro && !race.raceDone,
    teken: drawMuziekKnop,
  });
  // Before the race display takes the press for a hand on the controls.
  document.addEventListener(
    'pointerdown',
    (e) => {
      if (!tikMuziekKnop(e)) return;
      e.preventDefault();
      e.stopPropagation();
    },
    true,
  );

  document.addEventListener('keydown', toetsen);
  startGeluid(gewenstSlot);
}
