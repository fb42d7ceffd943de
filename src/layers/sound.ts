import { NA_BEWAREN } from '../core/settings';
import { DISPLAY_PARTS } from '../race/display/display';
import { drawMuziekKnop, tikMuziekKnop } from '../race/display/musicbutton';
import { geluid, startGeluid } from '../sound/sound';
import { AANWEZIG } from '../ui/settings';
import { musicKeys, wantedMusic } from '../ui/soundkeys';

/** Where the sound follows the game. */
export function legGeluidLagen(): void {
  AANWEZIG.add('geluid');
  NA_BEWAREN.push(geluid.zetVolumes);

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

  document.addEventListener('keydown', musicKeys);
  startGeluid(wantedMusic);
}
