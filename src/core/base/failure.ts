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

/** Takes the message away that shows. */
let clearMessage = (): void => {};

/** A dark screen in place of everything: a heading, what went wrong, and another try. */
function errorScreen(head: string, message: string): void {
  clearMessage();
  // Whatever covers the canvas (start screen, menus) goes, or the message would stand behind it.
  const root = document.documentElement.classList;
  root.add('gk-fout');
  const shown = new AbortController();
  const { signal } = shown;
  // Not a click: that reaches the whole page only where there is something to press.
  document.addEventListener('pointerup', () => location.reload(), { signal });
  document.addEventListener('keydown', (e) => e.key === 'Enter' && location.reload(), { signal });
  const ctx = clearCanvas('#08090f');
  clearMessage = () => {
    shown.abort();
    root.remove('gk-fout');
    ctx?.clearRect(0, 0, ctx.canvas.width, ctx.canvas.height);
  };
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
  errorScreen(__t('Er ging iets mis bij het opstarten:'), messageOf(error));
  void reloadOnceBack();
}

/** So many seconds without a first screen are too many. */
const PATIENCE = 20;

/**
 * Tells when the start hangs: a start that fails says so itself, and the errors of other programs,
 * such as a browser's extensions, are none of the game's. The returned function ends the watch, and
 * takes the message away when the first screen still comes.
 */
export function watchLoading(): () => void {
  let heard = '';
  const hear = ({ filename, message }: ErrorEvent): void => {
    if (filename.startsWith(location.origin)) heard ||= message;
  };
  // Counted one by one: while the page is too busy to answer, or asleep, none pass.
  let waited = 0;
  const clock = setInterval(() => {
    if (++waited < PATIENCE) return;
    stop();
    const late = gkT(
      'Het duurt erg lang. Komt het spel nog, dan begint het vanzelf.',
      'It is taking very long. If the game still comes, it begins by itself.',
      'Es dauert sehr lange. Kommt das Spiel noch, beginnt es von selbst.',
      'Está tardando mucho. Si el juego aún llega, empieza solo.',
    );
    errorScreen(__t('Er ging iets mis bij het laden van de 3D-game.'), heard || late);
  }, 1000);
  const stop = (): void => {
    clearInterval(clock);
    window.removeEventListener('error', hear);
  };
  window.addEventListener('error', hear);
  return () => {
    stop();
    clearMessage();
  };
}
