/**
 * Runs in a page: tells which texts are cut off, which stand outside their button, and which buttons
 * lie under something else. What one can scroll to is in view.
 */
export function findMisfits() {
  const faults = new Set();
  /** Slanted and large letters reach a little further than one sees (px). */
  const LOOSE = { x: 2, y: 4 };
  const scrolls = (how) => how === 'auto' || how === 'scroll';
  const shown = (e) => e.checkVisibility({ opacityProperty: true, visibilityProperty: true });
  const nameOf = (e) =>
    e.id ? `#${e.id}` : [e.localName, ...[...e.classList].slice(0, 2)].join('.');

  /**
   * The part of the window that shows an element. With `reached` what one can scroll to counts as in
   * view, and the room is endless that way.
   */
  function roomOf(element, reached) {
    const room = { left: 0, top: 0, right: innerWidth, bottom: innerHeight };
    const free = { x: false, y: false };
    let { position } = getComputedStyle(element);
    for (let e = element.parentElement; e && position !== 'fixed'; e = e.parentElement) {
      const style = getComputedStyle(e);
      // What is placed on something further out isn't cut off by what lies between.
      if (position === 'absolute' && style.position === 'static') continue;
      position = style.position;
      const box = e.getBoundingClientRect();
      // A tab that one has to scroll to stays unknown.
      free.x ||= reached && scrolls(style.overflowX) && !e.matches('[role=tablist]');
      free.y ||= reached && scrolls(style.overflowY);
      if (style.overflowX !== 'visible' && !free.x) {
        room.left = Math.max(room.left, box.left);
        room.right = Math.min(room.right, box.right);
      }
      if (style.overflowY !== 'visible' && !free.y) {
        room.top = Math.max(room.top, box.top);
        room.bottom = Math.min(room.bottom, box.bottom);
      }
    }
    if (free.x) Object.assign(room, { left: -1e6, right: 1e6 });
    if (free.y) Object.assign(room, { top: -1e6, bottom: 1e6 });
    return room;
  }

  /** Whether it stays where it is while what lies below it scrolls. */
  function isBar(element, below) {
    for (let e = element; !e.contains(below); e = e.parentElement)
      if (/fixed|sticky/.test(getComputedStyle(e).position)) return true;
    return false;
  }

  const beyond = (inner, outer) =>
    inner.left < outer.left - LOOSE.x ||
    inner.right > outer.right + LOOSE.x ||
    inner.top < outer.top - LOOSE.y ||
    inner.bottom > outer.bottom + LOOSE.y;

  const page = [...document.querySelectorAll('dialog[open]')].at(-1) ?? document.body;
  const reach = document.createRange();
  const texts = document.createTreeWalker(page, NodeFilter.SHOW_TEXT);
  while (texts.nextNode()) {
    const text = texts.currentNode;
    const e = text.parentElement;
    if (!text.data.trim() || e.closest('svg, script, style') || !shown(e)) continue;
    // Moved out of its own box: a picture stands in its place.
    if (Number.parseFloat(getComputedStyle(e).textIndent) !== 0) continue;
    reach.selectNodeContents(text);
    const box = reach.getBoundingClientRect();
    if (!box.width) continue;
    const told = `"${text.data.trim()}" of ${nameOf(e)}`;
    const hides = getComputedStyle(e).overflowX !== 'visible';
    if (
      beyond(box, roomOf(e, true)) ||
      (hides && box.right > e.getBoundingClientRect().right + LOOSE.x)
    )
      faults.add(`cut off: ${told}`);
    const button = e.closest('button');
    if (button && beyond(box, button.getBoundingClientRect()))
      faults.add(`outside its button: ${told}`);
  }

  for (const e of page.querySelectorAll('button, input, a[href]')) {
    const box = e.getBoundingClientRect();
    if (!box.width || !shown(e)) continue;
    const room = roomOf(e, false);
    const y = (box.top + box.bottom) / 2;
    for (const part of [0.1, 0.5, 0.9]) {
      const x = box.left + part * box.width;
      if (x < room.left || x > room.right || y < room.top || y > room.bottom) continue;
      const other = document.elementFromPoint(x, y)?.closest('button, input, a[href]');
      if (other && !e.contains(other) && !other.contains(e) && !isBar(other, e))
        faults.add(`${nameOf(e)} under ${nameOf(other)}`);
    }
  }
  return [...faults];
}

/** Runs in a page: tells which buttons in view are too small for a finger, with what is to press around them. */
export function findTiny() {
  /** Whoever aims at less hits what lies beside it (px). */
  const FINGER = 32;
  const page = [...document.querySelectorAll('dialog[open]')].at(-1) ?? document.body;
  const faults = new Set();
  for (const e of page.querySelectorAll('button, input, a[href]')) {
    const { left, top, width, height } = e.getBoundingClientRect();
    const reach = (dx, dy) => {
      let far = 0;
      const at = () =>
        document.elementFromPoint(left + width / 2 + far * dx, top + height / 2 + far * dy);
      while (far < FINGER && e.contains(at())) far++;
      return far;
    };
    const [wide, high] = [reach(-1, 0) + reach(1, 0), reach(0, -1) + reach(0, 1)];
    // Nothing of its middle is in view.
    if (!wide || Math.min(wide, high) >= FINGER) continue;
    const name = e.id ? `#${e.id}` : [e.localName, ...[...e.classList].slice(0, 2)].join('.');
    faults.add(`hard to hit: ${name}, ${wide} x ${high}`);
  }
  return [...faults];
}
