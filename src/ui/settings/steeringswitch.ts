/** Stick or tilt, chosen where it matters: on a phone, while a race waits and in its first moments. */
import './steeringswitch.css';
import { currentLanguage } from '../../core/base/text';
import { isUpright } from '../../core/picture/fit';
import { canTilt, STEERING } from '../../race/controls/tilt';
import { switchPlace } from '../../race/display/speed';
import type { DisplayFrame } from '../../race/display/view';
import { drawChoice } from '../base/choice';
import { make, mustFind } from '../base/dom';

/** So long into the race it stays (s). */
const STAYS = 2.5;

let place: HTMLElement | undefined;
let drawn = '';

export function steeringSwitchShows({ race, touch }: DisplayFrame): boolean {
  const waits = race.introT > 0 || race.countdown > 0 || race.raceTime < STAYS;
  return (
    touch && waits && !race._proef154 && !race.pauze && !race.raceDone && canTilt() && !isUpright()
  );
}

/** Shows and hides it, once per drawn frame. */
export function drawSteeringSwitch(b: DisplayFrame): void {
  if (!steeringSwitchShows(b)) {
    if (place && !place.hidden) place.hidden = true;
    return;
  }
  if (!place) {
    place = make('div', { id: 'gk-sturen-keus', klasse: 'seg', attr: { role: 'radiogroup' } });
    mustFind('stage').append(place);
  }
  place.hidden = false;
  const left = Math.round(switchPlace(b).switchAt - b.full.x);
  const now = `${STEERING.value()} ${currentLanguage()} ${left}`;
  if (now === drawn) return;
  drawn = now;
  place.style.left = `${left}px`;
  place.setAttribute('aria-label', STEERING.title());
  const icons = ['🕹', '📱'];
  const options = STEERING.options().map((o, k) => ({ ...o, tekst: `${icons[k]} ${o.tekst}` }));
  drawChoice(place, options, STEERING.value(), STEERING.choose);
}
