/** Fits the race's two canvases to the window. */
import { isTouchDevice } from './device';
import { engine } from './engine';
import { page } from './page';
import { renderRatio } from './quality';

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
  const ratio = renderRatio(r, globalThis.innerWidth);
  if (w === engine._lastW && h === engine._lastH && Math.abs(ratio - engine._lastDpr) <= 0.01)
    return;
  engine._lastW = w;
  engine._lastH = h;
  engine._lastDpr = ratio;
  engine.resize(w, h, ratio);
}
