/**
 * Runs in a thread beside the page's: makes the pictures for the screens along the road, and sends them
 * back as the card takes them. Whatever is imported here is loaded a second time, so that is the
 * programmes and nothing else.
 */
import heavy from '@fontsource/archivo-black/files/archivo-black-latin-400-normal.woff2?url';
import plain from '@fontsource/plus-jakarta-sans/files/plus-jakarta-sans-latin-800-normal.woff2?url';
import { type Ctx, H, W } from './brush';
import { type Airing, gk217TvTeken } from './programmes';

/** A picture that the page asks for: of a channel, at a share of its full size, or of a film. */
export type Order = { size: number; airing: Airing } | { film: VideoFrame };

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

const canvas = new OffscreenCanvas(W, H);
// Without see-through places, so that nobody has to convert it.
const c = canvas.getContext('2d', { alpha: false });

function paint(c: Ctx, size: number, airing: Airing): ImageBitmap {
  if (canvas.width !== size * W) Object.assign(canvas, { width: size * W, height: size * H });
  gk217TvTeken(c, airing);
  return canvas.transferToImageBitmap();
}

/** It can't be turned over on its way to the card. */
const turnOver = (film: VideoFrame): Promise<ImageBitmap> =>
  createImageBitmap(film, { imageOrientation: 'flipY' }).finally(() => film.close());

addEventListener('message', ({ data }: MessageEvent<{ nr: number; order: Order }>) => {
  if (!c) return;
  const { nr, order } = data;
  const send = (picture: ImageBitmap | null): void =>
    postMessage({ nr, picture }, { transfer: picture ? [picture] : [] });
  if ('airing' in order) send(paint(c, order.size, order.airing));
  else void turnOver(order.film).then(send, () => send(null));
});

// Until it hears this the page paints by itself.
if (c) void loadLetters().then(() => postMessage('ready'));
