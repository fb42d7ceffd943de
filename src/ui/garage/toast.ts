/** The short line over the car that confirms what was done. */
import { el, setText } from '../base/dom';

/** How long it stays (ms). */
const STAYS = 1800;
let timer: ReturnType<typeof setTimeout> | undefined;

/** Shows a short line over the car; a new one takes the place of the last. */
export function srMelding(text: string): void {
  const line = el('g-melding');
  if (!line) return;
  setText(line, text);
  line.hidden = false;
  line.classList.add('aan');
  clearTimeout(timer);
  timer = setTimeout(() => {
    line.classList.remove('aan');
    line.hidden = true;
  }, STAYS);
}
