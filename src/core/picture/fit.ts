/** Fits the race's two canvases to the window. */
import { isTouchDevice } from '../base/device';
import { page } from '../base/page';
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

/** Sizes the race display and the Engine's picture; cheap enough for every frame. */
export function fitCanvases(): void {
  if (!page) return;
  const r = globalThis.devicePixelRatio || 1;
  const w = page.gl.clientWidth;
  const h = page.gl.clientHeight;
  const hudRatio = Math.min(isTouchDevice() ? 1.5 : 2, r);
  const hw = Math.max(1, Math.round(w * hudRatio));
  const hh = Math.max(1, Math.round(h * hudRatio));
  if (page.hud.width !== hw) page.hud.width = hw;
  if (page.hud.height !== hh) page.hud.height = hh;

  if (!engine) return;
  const [wide, high] = filmPicture.size ?? [w, h];
  const ratio = filmPicture.size ? 1 : renderRatio(r, globalThis.innerWidth);
  const { _lastW, _lastH, _lastDpr } = engine;
  if (wide === _lastW && high === _lastH && Math.abs(ratio - _lastDpr) <= 0.01) return;
  Object.assign(engine, { _lastW: wide, _lastH: high, _lastDpr: ratio });
  engine.resize(wide, high, ratio);
}
