// Draws the ground pictures and writes them to public/textures/, with their mean colours in
// src/data/groundmeans.json:
//   node assets/ground-pictures.mjs [surface ...]
// Chromium packs the pictures; the means are taken from what it reads back.
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { startChromium } from '../dev/page/browser.mjs';
import * as faces from './ground-surfaces.mjs';
import { clampTo } from './tiles.mjs';

/** File name, width of the colour picture (pixels) and packing quality of each surface. */
const PICTURES = {
  asf: { maak: faces.asphalt, naam: 'asphalt', maat: 1024, kwaliteit: 0.72 },
  gras: { maak: faces.grass, naam: 'grass', maat: 1024, kwaliteit: 0.72 },
  zand: { maak: faces.sand, naam: 'sand', maat: 1024, kwaliteit: 0.7 },
  rots: { maak: faces.rock, naam: 'rock', maat: 1024, kwaliteit: 0.75 },
  sneeuw: { maak: faces.snow, naam: 'snow', maat: 512, kwaliteit: 0.8 },
  loof: { maak: faces.foliage, naam: 'foliage', maat: 512, kwaliteit: 0.9 },
};
/** Width of a data picture as a share of the colour picture's. */
const DATA_PART = 2;

const ROOT = join(import.meta.dirname, '..');
const OUT = join(ROOT, 'public/textures');
const MEANS_FILE = join(ROOT, 'src/data/groundmeans.json');

const byte = (v) => Math.round(255 * clampTo(v));

function colourPixels(colour) {
  const out = Buffer.alloc((colour.length / 3) * 4, 255);
  for (let k = 0; k < colour.length; k++) out[Math.floor(k / 3) * 4 + (k % 3)] = byte(colour[k]);
  return out;
}

/** Height, roughness and crevices, each the mean of the pixels that fall into one. */
function dataPixels({ hoogte, ruw, licht }, n) {
  const m = n / DATA_PART;
  const out = Buffer.alloc(m * m * 4, 255);
  for (let y = 0; y < m; y++) {
    for (let x = 0; x < m; x++) {
      const sum = [0, 0, 0];
      for (let j = 0; j < DATA_PART; j++) {
        for (let i = 0; i < DATA_PART; i++) {
          const k = (y * DATA_PART + j) * n + x * DATA_PART + i;
          sum[0] += hoogte[k];
          sum[1] += ruw(k);
          sum[2] += licht[k];
        }
      }
      for (let c = 0; c < 3; c++) out[(y * m + x) * 4 + c] = byte(sum[c] / DATA_PART ** 2);
    }
  }
  return out;
}

/** Runs in the browser: packs the pixels, reads them back and measures them. */
async function pack({ pixels, maat, kwaliteit }) {
  const canvas = document.createElement('canvas');
  canvas.width = canvas.height = maat;
  const ctx = canvas.getContext('2d', { willReadFrequently: true });
  const bytes = Uint8ClampedArray.from(atob(pixels), (t) => t.charCodeAt(0));
  ctx.putImageData(new ImageData(bytes, maat), 0, 0);
  const blob = await new Promise((done) => canvas.toBlob(done, 'image/webp', kwaliteit));
  ctx.drawImage(await createImageBitmap(blob), 0, 0);
  const { data } = ctx.getImageData(0, 0, maat, maat);
  const gem = [0, 0, 0];
  const lin = [0, 0, 0];
  for (let k = 0; k < data.length; k++) {
    const c = k % 4;
    if (c === 3) continue;
    gem[c] += data[k] / 255;
    lin[c] += (data[k] / 255) ** 2.2;
  }
  const pixelCount = maat * maat;
  let text = '';
  for (const b of new Uint8Array(await blob.arrayBuffer())) text += String.fromCharCode(b);
  return {
    bestand: btoa(text),
    gem: gem.map((s) => s / pixelCount),
    lin: lin.map((s) => (s / pixelCount) ** (1 / 2.2)),
  };
}

const chosen = process.argv.slice(2);
mkdirSync(OUT, { recursive: true });
let means = {};
try {
  means = JSON.parse(readFileSync(MEANS_FILE, 'utf8'));
} catch {
  // The first run makes the file.
}
const browser = await startChromium();
try {
  const page = await browser.newPage();
  const write = async (name, pixels, maat, kwaliteit) => {
    const {
      bestand: file,
      gem,
      lin,
    } = await page.evaluate(pack, {
      pixels: pixels.toString('base64'),
      maat,
      kwaliteit,
    });
    const content = Buffer.from(file, 'base64');
    writeFileSync(join(OUT, `${name}.webp`), content);
    const round = (v) => v.map((x) => Number(x.toFixed(4)));
    console.log(name, maat, `${Math.round(content.length / 1024)} KB`, round(gem).join(' '));
    return { gem: round(gem), lin: round(lin) };
  };
  for (const [key, { maak: make, naam, maat, kwaliteit }] of Object.entries(PICTURES)) {
    if (chosen.length > 0 && !chosen.includes(key)) continue;
    const face = make(maat);
    means[key] = await write(naam, colourPixels(face.kleur), maat, kwaliteit);
    if (face.hoogte)
      await write(`${naam}-data`, dataPixels(face, maat), maat / DATA_PART, kwaliteit);
  }
} finally {
  await browser.close();
}
writeFileSync(MEANS_FILE, `${JSON.stringify(means, null, 2)}\n`);
