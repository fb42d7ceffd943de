import { __t } from './text';

/** The race-display canvas in one colour and at its page size; null when it isn't there. */
function leegDoek(kleur: string): CanvasRenderingContext2D | null {
  const doek = document.getElementById('hudcv');
  const ctx = doek instanceof HTMLCanvasElement ? doek.getContext('2d') : null;
  if (!ctx) return null;
  ctx.canvas.width = ctx.canvas.clientWidth || 800;
  ctx.canvas.height = ctx.canvas.clientHeight || 500;
  ctx.fillStyle = kleur;
  ctx.fillRect(0, 0, ctx.canvas.width, ctx.canvas.height);
  return ctx;
}

/** A dark screen on the race-display canvas: a heading and what went wrong. */
function schermFout(kop: string, bericht: string): void {
  const ctx = leegDoek('#08090f');
  if (!ctx) return;
  const { width: w, height: h } = ctx.canvas;
  ctx.textAlign = 'center';
  ctx.fillStyle = '#ff6b6b';
  ctx.font = 'bold 16px monospace';
  ctx.fillText(kop, w / 2, h / 2 - 10);
  ctx.fillStyle = '#9ca3af';
  ctx.font = '13px monospace';
  ctx.fillText(bericht, w / 2, h / 2 + 14);
}

const tekstVan = (fout: unknown): string =>
  (fout instanceof Error ? fout.message : fout ? String(fout) : '') || __t('onbekende fout');

/** The race can't go on: the message, broken into lines, and what to do with it. */
export function showCrash(fout: unknown): void {
  console.error(fout);
  const ctx = leegDoek('rgba(6,7,12,0.94)');
  if (!ctx) return;
  const { width: w, height: h } = ctx.canvas;
  ctx.fillStyle = '#ff6b6b';
  ctx.font = 'bold 17px monospace';
  const x = Math.max(20, w * 0.08);
  let y = h * 0.25;
  ctx.fillText(__t('⚠ Er ging iets mis:'), x, y);
  ctx.fillStyle = '#e5e7eb';
  ctx.font = '13px monospace';
  y += 30;
  let regel = '';
  for (const woord of tekstVan(fout).split(/\s+/)) {
    const langer = regel ? `${regel} ${woord}` : woord;
    if (regel && ctx.measureText(langer).width > w - 2 * x) {
      ctx.fillText(regel, x, y);
      y += 19;
      regel = woord;
    } else regel = langer;
  }
  ctx.fillText(regel, x, y);
  ctx.fillStyle = '#9ca3af';
  ctx.fillText(__t('Maak hier een screenshot van en stuur die door.'), x, h - 24);
  ctx.fillStyle = '#e5e7eb';
  ctx.fillText(__t('Druk op Enter of tik om terug te gaan naar het menu.'), x, y + 38);
}

/** Start-up has failed: no menu will come. */
export function startFout(fout: unknown): void {
  console.error('Mervald Vovover kon niet starten:', fout);
  toonCanvas();
  schermFout(__t('Er ging iets mis bij het opstarten:'), tekstVan(fout));
}

/** Whatever covers the canvas (start screen, menus) goes, or the message would stand behind it. */
function toonCanvas(): void {
  document.documentElement.classList.add('gk-fout');
}

/**
 * Watches for the first uncaught error while the game loads. The returned function ends the watch:
 * a later error must not paint over a running game.
 */
export function waakOverLaden(): () => void {
  const gezien = (e: ErrorEvent): void => {
    stop();
    toonCanvas();
    schermFout(__t('Er ging iets mis bij het laden van de 3D-game.'), tekstVan(e.message));
  };
  const stop = (): void => window.removeEventListener('error', gezien);
  window.addEventListener('error', gezien);
  return stop;
}
