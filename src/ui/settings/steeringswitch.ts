/** Stick or tilt, chosen where it matters: on a phone, while a race waits and in its first moments. */
import './steeringswitch.css';
import { currentLanguage } from '../../core/base/text';
import { isUpright } from '../../core/picture/fit';
import { canTilt, STEERING } from '../../race/controls/tilt';
import type { DisplayFrame } from '../../race/display/view';
import { drawChoice } from '../base/choice';
import { make, mustFind } from '../base/dom';

/** So long into the race it stays (s). */
const STAYS = 2.5;

let place: HTMLElement | undefined;
let drawn = '';

/** Shows and hides it, once per drawn frame. */
export function drawSteeringSwitch({ race, touch }: DisplayFrame): void {
  const waits = race.introT > 0 || race.countdown > 0 || race.raceTime < STAYS;
  const on =
    touch && waits && !race._proef154 && !race.pauze && !race.raceDone && canTilt() && !isUpright();
  if (!on) {
    if (place && !place.hidden) place.hidden = true;
    return;
  }
  if (!place) {
    place = make('div', { id: 'gk-sturen-keus', klasse: 'seg', attr: { role: 'radiogroup' } });
    mustFind('stage').append(place);
  }
  place.hidden = false;
  const now = `${STEERING.value()} ${currentLanguage()}`;
  if (now === drawn) return;
  drawn = now;
  place.setAttribute('aria-label', STEERING.title());
  const icons = ['🕹', '📱'];
  const options = STEERING.options().map((o, k) => ({ ...o, tekst: `${icons[k]} ${o.tekst}` }));
  drawChoice(place, options, STEERING.value(), STEERING.choose);
}
