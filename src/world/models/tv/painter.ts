/**
 * Runs in a thread beside the page's: paints what the channels show, and sends it back as the card takes
 * it. Whatever is imported here is loaded a second time, so that is the programmes and nothing else.
 */
import heavy from '@fontsource/archivo-black/files/archivo-black-latin-400-normal.woff2?url';
import plain from '@fontsource/plus-jakarta-sans/files/plus-jakarta-sans-latin-800-normal.woff2?url';
import { H, W } from './brush';
import { type Airing, gk217TvTeken } from './programmes';

/** A picture that the page asks for; `size` is its share of the full one. */
export interface Order {
  nr: number;
  size: number;
  airing: Airing;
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

const canvas = new OffscreenCanvas(W, H);
// Without see-through places, so that nobody has to convert it.
const c = canvas.getContext('2d', { alpha: false });

addEventListener('message', ({ data }: MessageEvent<Order>) => {
  if (!c) return;
  const { nr, size, airing } = data;
  if (canvas.width !== size * W) Object.assign(canvas, { width: size * W, height: size * H });
  gk217TvTeken(c, airing);
  const picture = canvas.transferToImageBitmap();
  postMessage({ nr, picture }, { transfer: [picture] });
});

// Until it hears this the page paints by itself.
if (c) void loadLetters().then(() => postMessage('ready'));
