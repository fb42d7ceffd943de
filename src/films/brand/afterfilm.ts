/** Between a film and the menu: black, until the menu's first pictures come smoothly. */
import './video.css';
import { keepDrawing } from '../../core/acts';
import { make } from '../../ui/base/dom';

/** Pictures that come this fast are smooth; a slower one than the second was the heavy first (s). */
const SMOOTH = 0.03;
const HEAVY = 0.15;
/** It lifts after so many smooth pictures in a row: after the heavy one, or after a while (s). */
const AFTER_HEAVY = 10;
const LATER = { pictures: 6, after: 2.5 };
/** In any case after so long, and fades (ms). */
const LONGEST = 4000;
const FADES = 500;

export function coverMenu(): void {
  const cover = make('div', { klasse: 'gk-nafilm' });
  document.body.append(cover);
  const lift = (): void => {
    cover.classList.add('weg');
    setTimeout(() => cover.remove(), FADES);
  };
  let passed = 0;
  let calm = 0;
  let heavy = false;
  keepDrawing('after the film', (dt) => {
    passed += dt;
    calm = dt > 0 && dt < SMOOTH ? calm + 1 : 0;
    heavy ||= dt > HEAVY;
    const ready = heavy ? calm >= AFTER_HEAVY : passed > LATER.after && calm >= LATER.pictures;
    if (ready) lift();
    return !ready && cover.isConnected;
  });
  // Also when something else has the page by then.
  setTimeout(lift, LONGEST);
}
