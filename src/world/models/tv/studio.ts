/**
 * Has the pictures for the screens along the road made beside the page, so that no frame of a race waits
 * for them. Where the browser can't do that, or something goes wrong with it, the page makes them itself.
 */
import type { Order, Pixels } from './painter';

type Answer = 'ready' | { nr: number; picture: Pixels | null };

let painter: Worker | null = null;
let ready = false;
/** a film that is recorded wants each picture at its own moment */
let allowed = true;
let asked = 0;
const waiting = new Map<number, (picture: Pixels | null) => void>();

/** From here on the page paints by itself. */
export function stopPainter(): void {
  painter?.terminate();
  allowed = ready = false;
  for (const take of waiting.values()) take(null);
  waiting.clear();
}

/** Starts the thread beside the page, once. */
export function startPainter(): void {
  if (painter || !allowed || typeof Worker !== 'function' || typeof OffscreenCanvas !== 'function')
    return;
  try {
    painter = new Worker(new URL('./painter.ts', import.meta.url), { type: 'module' });
  } catch {
    stopPainter();
    return;
  }
  painter.addEventListener('error', stopPainter);
  painter.addEventListener('message', ({ data }: MessageEvent<Answer>) => {
    if (data === 'ready') ready = true;
    else {
      waiting.get(data.nr)?.(data.picture);
      waiting.delete(data.nr);
    }
  });
}

/** Bytes that nobody shows any more. They go back with an order, or the page would have to clear them away. */
const used: ArrayBuffer[] = [];

export function dropPixels({ data }: Pixels): void {
  used.push(data.buffer);
}

/** Whether pictures are made there now. */
export const worksBeside = (): boolean => ready;

/** Asks for a picture, which is null when it won't come; what is handed over with it goes there. */
export function orderPicture(order: Order, handed: Transferable[] = []): Promise<Pixels | null> {
  const nr = asked++;
  painter?.postMessage({ nr, order }, [...handed, ...used.splice(0)]);
  return new Promise((take) => waiting.set(nr, take));
}
