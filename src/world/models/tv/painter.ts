/**
 * Runs in a thread beside the page's: makes the pictures for boards and screens along the road, and sends
 * them back as the card takes them. Whatever is imported here is loaded a second time, so that is what
 * paints and nothing else.
 */
import heavy from '@fontsource/archivo-black/files/archivo-black-latin-400-normal.woff2?url';
import plain from '@fontsource/plus-jakarta-sans/files/plus-jakarta-sans-latin-800-normal.woff2?url';
import { type Ctx, H, W } from './brush';
import { type LampBoard, paintLamps } from './lamps';
import { type Airing, gk217TvTeken } from './programmes';

/** A picture that the page asks for: of a channel or a board, at a share of its full size, or of a film. */
export type Order =
  { size: number; airing: Airing } | { size: number; board: LampBoard } | { film: VideoFrame };

/**
 * A picture as plain bytes. The browser's own kind of picture reaches the card as quickly, but makes the page
 * wait for the painting now and then.
 */
export interface Pixels {
  data: Uint8ClampedArray<ArrayBuffer>;
  width: number;
  height: number;
}

/** The page's own letters aren't known here. */
declare const fonts: FontFaceSet;

const LETTERS = [
  ['Archivo Black', heavy, '400'],
  ['Plus Jakarta Sans', plain, '800'],
] as const;

async function loadLetters(): Promise<void> {
  const faces = LETTERS.map(
    ([name, file, weight]) => new FontFace(name, `url(${file})`, { weight }),
  );
  for (const face of await Promise.all(faces.map((face) => face.load()))) fonts.add(face);
}

/** As large as the largest picture so far: each is painted into its corner. */
const canvas = new OffscreenCanvas(W, H);
// Without see-through places, so that nobody has to convert it.
const c = canvas.getContext('2d', { alpha: false, willReadFrequently: true });

/** Takes what `draw` paints on a board of so many pixels, at a share of that size and standing on its head. */
function picture(
  c: OffscreenCanvasRenderingContext2D,
  [wide, high]: readonly [number, number],
  size: number,
  draw: (c: Ctx) => void,
): Pixels {
  const width = Math.round(size * wide);
  const height = Math.round(size * high);
  if (canvas.width < width) canvas.width = width;
  if (canvas.height < height) canvas.height = height;
  c.save();
  c.setTransform(size, 0, 0, -size, 0, height);
  draw(c);
  c.restore();
  return { data: c.getImageData(0, 0, width, height).data, width, height };
}

/** What a film shows now; null where the browser can't paint that here. */
function still(c: OffscreenCanvasRenderingContext2D, film: VideoFrame): Pixels | null {
  const { displayWidth: wide, displayHeight: high } = film;
  try {
    return picture(c, [wide, high], 1, (c) => c.drawImage(film, 0, 0, wide, high));
  } catch {
    return null;
  } finally {
    film.close();
  }
}

function carryOut(c: OffscreenCanvasRenderingContext2D, order: Order): Pixels | null {
  if ('film' in order) return still(c, order.film);
  const { size } = order;
  if ('airing' in order) return picture(c, [W, H], size, (c) => gk217TvTeken(c, order.airing));
  const { board } = order;
  return picture(c, [board.wide, board.high], size, (c) => paintLamps(c, board));
}

addEventListener('message', ({ data }: MessageEvent<{ nr: number; order: Order }>) => {
  if (!c) return;
  const picture = carryOut(c, data.order);
  postMessage({ nr: data.nr, picture }, { transfer: picture ? [picture.data.buffer] : [] });
});

// Until it hears this the page paints by itself.
if (c) void loadLetters().then(() => postMessage('ready'));
