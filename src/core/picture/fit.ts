/** Fits the race's two canvases to the window. */
import { isTouchDevice } from '../base/device';
import { type GamePage, page } from '../base/page';
import { renderRatio } from '../base/quality';
import { engine } from './engine';

/** Higher than this share of its width, a page counts as upright. */
const UPRIGHT = 1.05;

/** What a notch and rounded corners take of the page at each side (px). */
export const safeArea = { top: 0, right: 0, bottom: 0, left: 0 };

/** A film's picture has this size (px), whatever the page and its device are. */
export const filmPicture = { size: null as readonly [number, number] | null };

/** Asks the page's styles for them anew; they change when a phone is turned. */
export function readSafeArea(): void {
  const style = getComputedStyle(document.documentElement);
  const side = (name: string): number => Number.parseFloat(style.getPropertyValue(name)) || 0;
  safeArea.top = side('--vt');
  safeArea.right = side('--vr');
  safeArea.bottom = side('--vb');
  safeArea.left = side('--vl');
}

/** Whether the page is clearly higher than wide. */
export const isUpright = (): boolean => page !== null && page.hud.height > UPRIGHT * page.hud.width;

/** What the page gives both canvases, and the width of its window (px). */
export const room = { w: 0, h: 0, opening: 0 };

function readRoom({ gl }: GamePage): void {
  room.w = gl.clientWidth;
  room.h = gl.clientHeight;
  room.opening = globalThis.innerWidth;
}

/** The display's canvas as it was last sized (canvas pixels). */
const fitted = { page: null as GamePage | null, w: 0, h: 0 };

/** Lets the browser tell when the canvases get another size, and the notch another side. */
export function watchRoom(): void {
  const at = page;
  if (!at || !('ResizeObserver' in globalThis)) return;
  new ResizeObserver(() => readRoom(at)).observe(at.gl);
  // A phone that is turned right round keeps the size of its page: this is as large as its notch.
  const notch = document.createElement('i');
  notch.style.cssText = 'position:fixed;visibility:hidden;width:var(--vl);height:var(--vt)';
  document.body.append(notch);
  new ResizeObserver(readSafeArea).observe(notch);
}

/** Sizes the race display and the Engine's picture; asks the page for their room. */
export function fitCanvases(): void {
  if (!page) return;
  readRoom(page);
  // A message on the display may have given its canvas another size.
  fitted.page = null;
  keepFitted();
}

/** The same for every frame, by the room that is known. */
export function keepFitted(): void {
  if (!page) return;
  const r = globalThis.devicePixelRatio || 1;
  const { w, h, opening } = room;
  const hudRatio = Math.min(isTouchDevice() ? 1.5 : 2, r);
  const hw = Math.max(1, Math.round(w * hudRatio));
  const hh = Math.max(1, Math.round(h * hudRatio));
  // Asking a canvas for its size takes as long as all the rest here.
  if (fitted.page !== page || fitted.w !== hw || fitted.h !== hh) {
    Object.assign(fitted, { page, w: hw, h: hh });
    if (page.hud.width !== hw) page.hud.width = hw;
    if (page.hud.height !== hh) page.hud.height = hh;
  }

  if (!engine) return;
  const [wide, high] = filmPicture.size ?? [w, h];
  const ratio = filmPicture.size ? 1 : renderRatio(r, opening);
  const { _lastW, _lastH, _lastDpr } = engine;
  if (wide === _lastW && high === _lastH && Math.abs(ratio - _lastDpr) <= 0.01) return;
  Object.assign(engine, { _lastW: wide, _lastH: high, _lastDpr: ratio });
  engine.resize(wide, high, ratio);
}
