/** Fits the result into one view: as large as it goes, and down to a size that can still be read. */
import './result.css';
import { el } from './dom';
import { screenVisible } from './screens';

const MOST = { small: 1.25, roomy: 1.6 };
const LEAST = 0.7;
const STEP = 0.03;

const small = (): boolean => innerHeight < 560 || innerWidth < 600;

/** Call it after every change of what the screen shows. */
export function fitResult(): void {
  const screen = el('scr-result');
  const card = screen?.querySelector<HTMLElement>('.resultwrap');
  if (!screen || !card || !screenVisible('scr-result')) return;
  screen.classList.toggle('res-klein', small());
  // A second column only where there is something to fill it.
  card.classList.toggle('vol', el('res-beloning')?.querySelector('.beloning') != null);
  // Card and news come in larger, smaller or lower than they are: they are measured as they end.
  const coming = screen.getAnimations({ subtree: true }).filter((a) => a instanceof CSSAnimation);
  const now = coming.map((a) => a.currentTime);
  for (const a of coming) {
    const end = a.effect?.getComputedTiming().endTime;
    if (end !== undefined && end !== Number.POSITIVE_INFINITY) a.currentTime = end;
  }
  const rows = [...card.querySelectorAll('.bl-beurs, .bl-voortgang, .res-feiten')];
  const fits = (zoom: number): boolean => {
    card.style.setProperty('zoom', zoom.toFixed(3));
    card.style.setProperty('--zoom', zoom.toFixed(3));
    return (
      card.scrollWidth <= card.clientWidth + 2 &&
      // A row may reach into the next column.
      rows.every((row) => row.scrollWidth <= row.clientWidth + 1) &&
      screen.scrollHeight <= screen.clientHeight &&
      screen.scrollWidth <= screen.clientWidth + 1 &&
      card.getBoundingClientRect().top >= 0
    );
  };
  // The largest step that fits, by halving.
  let low = 0;
  let high = Math.floor((MOST[small() ? 'small' : 'roomy'] - LEAST) / STEP);
  while (low < high) {
    const middle = Math.ceil((low + high) / 2);
    if (fits(LEAST + STEP * middle)) low = middle;
    else high = middle - 1;
  }
  fits(LEAST + STEP * low);
  coming.forEach((a, nr) => {
    a.currentTime = now[nr] ?? 0;
  });
  screen.scrollTop = 0;
}
