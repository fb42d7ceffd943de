/**
 * Many press everything twice. When the first press has opened something else, the second comes down on
 * whatever lies there now: it was never meant for that.
 */

/** Two presses so close together are one (ms, px). */
const SAME = { time: 350, place: 30 };

/** What opens and closes as a whole. */
const PARTS = 'dialog, .m-paneel, .screen';

export function startSameTap(): void {
  const last = { at: Number.NEGATIVE_INFINITY, x: 0, y: 0, part: '' };
  /** The second press was taken for the first, and so is what the browser makes of the two. */
  let dropped = false;

  const drop = (e: Event): void => {
    e.preventDefault();
    e.stopImmediatePropagation();
  };
  const hear = (e: MouseEvent): void => {
    // A key's press has no place.
    if (e.detail === 0 || !(e.target instanceof Element)) return;
    const { clientX: x, clientY: y, timeStamp: at } = e;
    const part = e.target.closest(PARTS)?.id ?? '';
    const near = Math.hypot(x - last.x, y - last.y) < SAME.place;
    dropped = near && at - last.at < SAME.time && part !== last.part;
    if (dropped) drop(e);
    else Object.assign(last, { at, x, y, part });
  };
  window.addEventListener('click', hear, true);
  window.addEventListener('dblclick', (e) => dropped && drop(e), true);
}
