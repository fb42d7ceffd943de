/**
 * Whatever moves on the page is drawn from here. The race and the menus keep drawing until they say
 * that they are done. An act (a start screen, a logo, a film) has the page to itself while it plays:
 * all others rest, and go on afterwards as if no time had passed.
 */
import { guarded, reportFault } from './base/guard';

/**
 * Draws one picture; false ends it. Takes the time since the last one (s), which is 0 in the first
 * picture and in the first after a rest, and the page's clock (ms).
 */
export type Draw = (dt: number, now: number) => boolean;

export interface Act {
  name: string;
  /** absent: it only lies over the page, until somebody ends it */
  draw?: Draw;
  /**
   * what its keys do, by their codes, such as "KeyR" or "Shift+KeyR", or "any"; nobody else hears them.
   * The keypad's Enter counts as the other.
   */
  keys?: Readonly<Record<string, () => void>>;
  /** What it takes for itself, once the others rest. Each answers how to give it back. */
  borrow?: readonly (() => () => void)[];
  /** what lies over the page: put there when it begins, and faded out when it ends */
  overlay?: HTMLElement;
  /** the music of the menus goes on */
  menuMusic?: boolean;
}

/** An act fades for this long; a key that is pressed meanwhile was still meant for it (ms). */
const FADES = 450;

interface Drawing {
  name: string;
  draw: Draw;
  /** the act that it belongs to */
  of: Act | null;
  /** when it last drew (ms); null after a rest */
  last: number | null;
  over: boolean;
}

interface Playing {
  act: Act;
  begun: boolean;
  giveBack: (() => void)[];
  done: (how: string) => void;
}

const drawings: Drawing[] = [];
/** The acts that play; the last has the page, the one before it goes on afterwards. */
const acts: Playing[] = [];
/** A picture has been asked for. */
let asked = false;
/** The keys of the act that ended last, and until when they are still its own (ms). */
const late = { keys: [] as string[], until: 0 };

/** The act that has the page now. */
export const playing = (): Act | null => acts.at(-1)?.act ?? null;

/** It draws in the next picture, or is taken off the list there. */
const hasTurn = ({ over, of }: Drawing): boolean => over || acts.length === 0 || of === playing();

function askPicture(): void {
  if (asked || !(drawings.some(hasTurn) || acts.at(-1)?.begun === false)) return;
  asked = true;
  requestAnimationFrame(picture);
}

function drawOne(d: Drawing, now: number): void {
  if (d.over) return;
  const dt = d.last === null ? 0 : Math.max(0, now - d.last) / 1000;
  d.last = now;
  try {
    if (d.draw(dt, now)) return;
  } catch (fault) {
    reportFault(d.name, fault);
  }
  d.over = true;
  if (d.of?.draw === d.draw) end(d.of);
}

function picture(now: number): void {
  asked = false;
  const top = acts.at(-1);
  if (top && !top.begun) begin(top);
  // Whatever begins meanwhile has its first turn in the next picture.
  const count = drawings.length;
  for (let nr = 0; nr < count; nr++) {
    if (hasTurn(drawings[nr])) drawOne(drawings[nr], now);
    else drawings[nr].last = null;
  }
  for (let nr = count - 1; nr >= 0; nr--) if (drawings[nr].over) drawings.splice(nr, 1);
  askPicture();
}

/**
 * Draws until `draw` answers false; asked again meanwhile, it simply goes on. It rests during every
 * act but the one that it belongs to. A fault ends only this drawing.
 */
export function keepDrawing(name: string, draw: Draw, of: Act | null = null): void {
  if (!drawings.some((d) => d.draw === draw && !d.over))
    drawings.push({ name, draw, of, last: null, over: false });
  askPicture();
}

function begin(playing: Playing): void {
  const { name, overlay, borrow = [], draw } = playing.act;
  playing.begun = true;
  if (overlay && !overlay.isConnected) document.body.append(overlay);
  for (const take of borrow) {
    const back = guarded(name, take);
    if (back) playing.giveBack.unshift(back);
  }
  if (draw) keepDrawing(name, draw, playing.act);
}

/** Race and menus hear neither fingers nor the focus during an act. */
function hushPage(): void {
  const app = document.getElementById('app');
  // As an attribute, which the back button sees change in every browser.
  if (acts.length > 0) app?.setAttribute('inert', '');
  else app?.removeAttribute('inert');
}

/**
 * Gives the page to an act from the next picture on, and answers how it ended: with what `end` was
 * told, or '' by itself. During another act it goes before that one.
 */
export function play(act: Act): Promise<string> {
  document.addEventListener('keydown', hearKey, true);
  return new Promise((done) => {
    acts.push({ act, begun: false, giveBack: [], done });
    hushPage();
    askPicture();
  });
}

/** Ends an act, also before it has begun; one that doesn't play is left alone. */
export function end(act: Act, how = ''): void {
  const nr = acts.findIndex((p) => p.act === act);
  if (nr < 0) return;
  const [{ giveBack, done }] = acts.splice(nr, 1);
  for (const d of drawings) if (d.of === act && d.draw === act.draw) d.over = true;
  for (const back of giveBack) guarded(act.name, back);
  const { overlay, keys = {} } = act;
  overlay?.classList.add('weg');
  setTimeout(() => overlay?.remove(), FADES);
  Object.assign(late, { keys: Object.keys(keys), until: performance.now() + FADES });
  hushPage();
  askPicture();
  done(how);
}

/** A window that lies over an act has keys of its own. */
const liesOver = (target: EventTarget | null, { overlay }: Act): boolean =>
  target instanceof Element &&
  target !== document.body &&
  !target.closest('#app') &&
  !overlay?.contains(target);

function hearKey(e: KeyboardEvent): void {
  const act = playing();
  const code = e.code === 'NumpadEnter' ? 'Enter' : e.code;
  const tooLate = performance.now() < late.until && late.keys.includes(code);
  if (act ? liesOver(e.target, act) : !tooLate) return;
  e.stopImmediatePropagation();
  const { keys } = act ?? {};
  const work = (e.shiftKey && keys?.[`Shift+${code}`]) || keys?.[code] || keys?.any;
  if (!(work || tooLate) || e.ctrlKey || e.metaKey || e.altKey) return;
  e.preventDefault();
  if (work && !tooLate && !e.repeat) guarded(act?.name ?? '', work);
}
