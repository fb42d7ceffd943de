/** What shows when the game can't start or a race can't go on. */
import { __t, gkT } from './text';

/** The race-display canvas in one colour and at its page size; null when it isn't there. */
function clearCanvas(colour: string): CanvasRenderingContext2D | null {
  const canvas = document.getElementById('hudcv');
  const ctx = canvas instanceof HTMLCanvasElement ? canvas.getContext('2d') : null;
  if (!ctx) return null;
  ctx.canvas.width = ctx.canvas.clientWidth || 800;
  ctx.canvas.height = ctx.canvas.clientHeight || 500;
  ctx.fillStyle = colour;
  ctx.fillRect(0, 0, ctx.canvas.width, ctx.canvas.height);
  return ctx;
}

/** Writes a text in lines that fit a width; answers where the next line would stand. */
function writeLines(
  ctx: CanvasRenderingContext2D,
  text: string,
  x: number,
  y: number,
  width: number,
  step: number,
): number {
  let line = '';
  for (const word of text.split(/\s+/)) {
    const longer = line ? `${line} ${word}` : word;
    if (line && ctx.measureText(longer).width > width) {
      ctx.fillText(line, x, y);
      y += step;
      line = word;
    } else line = longer;
  }
  ctx.fillText(line, x, y);
  return y + step;
}

/** A dark screen on the race-display canvas: a heading, what went wrong, and another try. */
function errorScreen(head: string, message: string): void {
  const ctx = clearCanvas('#08090f');
  if (!ctx) return;
  const { width: w, height: h } = ctx.canvas;
  const room = w - 32;
  ctx.textAlign = 'center';
  ctx.fillStyle = '#ff6b6b';
  ctx.font = 'bold 16px monospace';
  let y = writeLines(ctx, head, w / 2, h / 2 - 40, room, 21);
  ctx.fillStyle = '#9ca3af';
  ctx.font = '13px monospace';
  y = writeLines(ctx, message, w / 2, y + 4, room, 18);
  ctx.fillStyle = '#e5e7eb';
  const again = gkT(
    'Druk op Enter of tik om het opnieuw te proberen.',
    'Press Enter or tap to try again.',
    'Drück Enter oder tippe, um es noch einmal zu versuchen.',
    'Pulsa Intro o toca para volver a intentarlo.',
  );
  writeLines(ctx, again, w / 2, y + 14, room, 18);
  ctx.canvas.addEventListener('click', () => location.reload());
  document.addEventListener('keydown', (e) => e.key === 'Enter' && location.reload());
}

const messageOf = (error: unknown): string =>
  (error instanceof Error ? error.message : error ? String(error) : '') || __t('onbekende fout');

/** The race can't go on: the message, broken into lines, and what to do with it. */
export function showCrash(error: unknown): void {
  console.error(error);
  const ctx = clearCanvas('rgba(6,7,12,0.94)');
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
  y = writeLines(ctx, messageOf(error), x, y, w - 2 * x, 19) - 19;
  ctx.fillStyle = '#9ca3af';
  ctx.fillText(__t('Maak hier een screenshot van en stuur die door.'), x, h - 24);
  ctx.fillStyle = '#e5e7eb';
  ctx.fillText(__t('Druk op Enter of tik om terug te gaan naar het menu.'), x, y + 38);
}

/** Pause between two questions whether the server can be reached again (ms). */
const ASK_EVERY = 2000;

/** The longest wait for an answer (ms). */
const ANSWERS_WITHIN = 5000;

async function serverAnswers(): Promise<boolean> {
  const stop = new AbortController();
  const clock = setTimeout(() => stop.abort(), ANSWERS_WITHIN);
  try {
    return (await fetch(location.href, { cache: 'no-store', signal: stop.signal })).ok;
  } catch {
    return false;
  } finally {
    clearTimeout(clock);
  }
}

/** Tries again by itself when it was the connection that failed. */
async function reloadOnceBack(): Promise<void> {
  if (await serverAnswers()) return;
  do await new Promise((go) => setTimeout(go, ASK_EVERY));
  while (!(await serverAnswers()));
  location.reload();
}

/** Start-up has failed: no menu will come. */
export function startFailure(error: unknown): void {
  console.error('Mervald Vovover kon niet starten:', error);
  showCanvas();
  errorScreen(__t('Er ging iets mis bij het opstarten:'), messageOf(error));
  void reloadOnceBack();
}

/** Whatever covers the canvas (start screen, menus) goes, or the message would stand behind it. */
function showCanvas(): void {
  document.documentElement.classList.add('gk-fout');
}

/**
 * Watches for the first uncaught error while the game loads. The returned function ends the watch:
 * a later error must not paint over a running game.
 */
export function watchLoading(): () => void {
  const seen = (e: ErrorEvent): void => {
    stop();
    showCanvas();
    errorScreen(__t('Er ging iets mis bij het laden van de 3D-game.'), messageOf(e.message));
  };
  const stop = (): void => window.removeEventListener('error', seen);
  window.addEventListener('error', seen);
  return stop;
}
