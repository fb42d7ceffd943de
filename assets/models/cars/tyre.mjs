// Draws the tyres' pictures, tyre-road.jpg and tyre-rough.jpg: node assets/models/cars/tyre.mjs
// Across the picture: half of the way around the tyre. Down: outer sidewall, tread, inner sidewall.
import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { startChromium } from '../../../dev/page/browser.mjs';

/**
 * Runs inside the page, so it can use only its argument and what it declares itself. Places and
 * sizes are shares of the picture's side.
 */
const draw = (rough) => {
  const S = 512;
  const canvas = document.createElement('canvas');
  canvas.width = canvas.height = S;
  const ctx = canvas.getContext('2d');
  const rect = (kleur, x, y, w, h) => {
    ctx.fillStyle = kleur;
    ctx.fillRect(x * S, y * S, w * S, h * S);
  };
  const WALL = 0.45;
  const TREAD = 0.4;
  rect('#232326', 0, 0, 1, 1);
  rect('#2b2b2e', 0, 0.03, 1, 0.02);
  rect('#303034', 0, 0.36, 1, 0.012);
  ctx.textAlign = 'center';
  ctx.textBaseline = 'middle';
  const write = (text, x, y, size, kleur) => {
    ctx.save();
    ctx.translate(x * S, y * S);
    // Half a turn: the letters stand on their heads in the picture.
    ctx.rotate(Math.PI);
    ctx.font = `900 ${size * S}px Arial, sans-serif`;
    ctx.fillStyle = kleur;
    ctx.fillText(text, 0, 0);
    ctx.restore();
  };
  write(rough ? 'VALD TRAIL' : 'VALD GT-R', 0.5, 0.2, 0.15, '#8d8e94');
  write('98Y', 0.03, 0.2, 0.07, '#55565c');
  rect('#1d1d20', 0, WALL, 1, TREAD);
  const n = rough ? 14 : 26;
  for (let i = 0; i < n; i++) {
    const x = i / n;
    // The last block ends at 13.84 / 14, before the right edge, so the pattern repeats without a
    // cut block. The alternation by i % 2 carries on across that edge because 14 is even.
    if (rough) {
      rect('#08080a', x, WALL - 0.07, 0.34 / n, 0.17);
      rect('#08080a', x + 0.5 / n, WALL + TREAD - 0.1, 0.34 / n, 0.1);
      rect('#08080a', x + (i % 2 ? 0.2 : 0.6) / n, WALL + 0.12, 0.22 / n, 0.16);
    } else {
      rect('#0b0b0d', x, WALL + 0.01, 0.12 / n, 0.08);
      rect('#0b0b0d', x + 0.5 / n, WALL + TREAD - 0.09, 0.12 / n, 0.08);
    }
  }
  // The grooves come last, to run over the blocks. `t` counts within the tread: 0.27 lies at 0.45
  // + 0.27 * 0.4 = 0.558 of the picture.
  for (const t of rough ? [0.27, 0.7] : [0.24, 0.42, 0.58, 0.76]) {
    rect('#08080a', 0, WALL + t * TREAD, 1, rough ? 0.02 : 0.012);
  }
  // Shrinking from 512 to 256 softens the edges of the thin bars.
  const klein = document.createElement('canvas');
  klein.width = klein.height = 256;
  const k = klein.getContext('2d');
  k.imageSmoothingQuality = 'high';
  k.drawImage(canvas, 0, 0, 256, 256);
  return klein.toDataURL('image/jpeg', 0.82);
};

const browser = await startChromium();
try {
  const page = await browser.newPage();
  for (const [name, rough] of Object.entries({ road: false, rough: true })) {
    const url = await page.evaluate(draw, rough);
    // The picture comes back from the page as a data URL; its base64 text follows the comma.
    const bytes = Buffer.from(url.split(',')[1], 'base64');
    writeFileSync(join(import.meta.dirname, `tyre-${name}.jpg`), bytes);
    console.log(name, bytes.length);
  }
} finally {
  await browser.close();
}
