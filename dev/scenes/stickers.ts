/*
 * Lays a canvas over the page and draws every sticker on it twice, side by side: in the first
 * colour alone, then with the second.
 */
import { stickerCanvas } from '../../src/cars/outfit/stickertexture';
import { takePage } from '../../src/core/base/page';
import { STICKERS } from '../../src/data/stickers';

const W = 200;
const H = 110;
const COLUMNS = 6;

/** All sticker designs, each in one colour and in two. Query: kleur, kleur2 = hex. */
export default function stickers(query: URLSearchParams): void {
  const { gl } = takePage();
  const sheet = document.createElement('canvas');
  sheet.width = COLUMNS * W;
  sheet.height = Math.ceil((2 * STICKERS.length) / COLUMNS) * H;
  Object.assign(sheet.style, { position: 'fixed', left: '0', top: '0', zIndex: '99' });
  gl.after(sheet);
  const ctx = sheet.getContext('2d');
  if (!ctx) return;
  ctx.fillStyle = '#2f6f8f';
  ctx.fillRect(0, 0, sheet.width, sheet.height);
  const first = `#${query.get('kleur') ?? 'f6f6f4'}`;
  STICKERS.forEach(({ id, asp }, i) => {
    for (const two of [0, 1]) {
      const second = two ? `#${query.get('kleur2') ?? 'ff6a10'}` : undefined;
      const picture = stickerCanvas(id, first, second);
      // Fits the sticker into its cell with a margin, keeping its shape: asp 3 gives 188 by 63,
      // asp 1 gives 98 by 98.
      const w = Math.min(W - 12, (H - 12) * asp);
      // Design 4 gets cells 8 and 9, columns 2 and 3 of row 1. An even COLUMNS keeps both pictures
      // in one row.
      const nr = 2 * i + two;
      const [x, y] = [(nr % COLUMNS) * W, Math.floor(nr / COLUMNS) * H];
      if (picture) ctx.drawImage(picture, x + (W - w) / 2, y + (H - w / asp) / 2, w, w / asp);
    }
  });
}
