import { isAanraak } from './device';
import { engine } from './engine';
import { pagina } from './page';
import { renderRatio } from './quality';

/** Sizes the race display and the Engine's picture; cheap enough for every frame. */
export function fitCanvases(): void {
  if (!pagina) return;
  const r = globalThis.devicePixelRatio || 1;
  const w = pagina.gl.clientWidth;
  const h = pagina.gl.clientHeight;
  const hudRatio = Math.min(isAanraak() ? 1.5 : 2, r);
  const hw = Math.max(1, Math.round(w * hudRatio));
  const hh = Math.max(1, Math.round(h * hudRatio));
  if (pagina.hud.width !== hw) pagina.hud.width = hw;
  if (pagina.hud.height !== hh) pagina.hud.height = hh;

  if (!engine) return;
  const ratio = renderRatio(r, globalThis.innerWidth);
  if (w === engine._lastW && h === engine._lastH && Math.abs(ratio - engine._lastDpr) <= 0.01)
    return;
  engine._lastW = w;
  engine._lastH = h;
  engine._lastDpr = ratio;
  engine.resize(w, h, ratio);
}
