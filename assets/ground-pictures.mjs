// Draws the ground pictures and writes them to public/textures/, with their mean colours in
// src/data/groundmeans.json:
//   node assets/ground-pictures.mjs [surface ...]
// Chromium packs the pictures; the means are taken from what it reads back.
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { startChromium } from '../dev/browser.mjs';
import * as vlakken from './ground-surfaces.mjs';
import { klem } from './tiles.mjs';

/** File name, width of the colour picture (pixels) and packing quality of each surface. */
const PLAATJES = {
  asf: { maak: vlakken.asfalt, naam: 'asphalt', maat: 1024, kwaliteit: 0.72 },
  gras: { maak: vlakken.gras, naam: 'grass', maat: 1024, kwaliteit: 0.72 },
  zand: { maak: vlakken.zand, naam: 'sand', maat: 1024, kwaliteit: 0.7 },
  rots: { maak: vlakken.rots, naam: 'rock', maat: 1024, kwaliteit: 0.75 },
  sneeuw: { maak: vlakken.sneeuw, naam: 'snow', maat: 512, kwaliteit: 0.8 },
  loof: { maak: vlakken.loof, naam: 'foliage', maat: 512, kwaliteit: 0.9 },
};
/** Width of a data picture as a share of the colour picture's. */
const DATA_DEEL = 2;

const WORTEL = join(import.meta.dirname, '..');
const UIT = join(WORTEL, 'public/textures');
const GEMIDDELDEN = join(WORTEL, 'src/data/groundmeans.json');

const byte = (v) => Math.round(255 * klem(v));

function kleurPixels(kleur) {
  const uit = Buffer.alloc((kleur.length / 3) * 4, 255);
  for (let k = 0; k < kleur.length; k++) uit[Math.floor(k / 3) * 4 + (k % 3)] = byte(kleur[k]);
  return uit;
}

/** Height, roughness and crevices, each the mean of the pixels that fall into one. */
function dataPixels({ hoogte, ruw, licht }, n) {
  const m = n / DATA_DEEL;
  const uit = Buffer.alloc(m * m * 4, 255);
  for (let y = 0; y < m; y++) {
    for (let x = 0; x < m; x++) {
      const som = [0, 0, 0];
      for (let j = 0; j < DATA_DEEL; j++) {
        for (let i = 0; i < DATA_DEEL; i++) {
          const k = (y * DATA_DEEL + j) * n + x * DATA_DEEL + i;
          som[0] += hoogte[k];
          som[1] += ruw(k);
          som[2] += licht[k];
        }
      }
      for (let c = 0; c < 3; c++) uit[(y * m + x) * 4 + c] = byte(som[c] / DATA_DEEL ** 2);
    }
  }
  return uit;
}

/** Runs in the browser: packs the pixels, reads them back and measures them. */
async function pak({ pixels, maat, kwaliteit }) {
  const doek = document.createElement('canvas');
  doek.width = doek.height = maat;
  const ctx = doek.getContext('2d', { willReadFrequently: true });
  const bytes = Uint8ClampedArray.from(atob(pixels), (t) => t.charCodeAt(0));
  ctx.putImageData(new ImageData(bytes, maat), 0, 0);
  const blob = await new Promise((klaar) => doek.toBlob(klaar, 'image/webp', kwaliteit));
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
  const pixelTal = maat * maat;
  let tekst = '';
  for (const b of new Uint8Array(await blob.arrayBuffer())) tekst += String.fromCharCode(b);
  return {
    bestand: btoa(tekst),
    gem: gem.map((s) => s / pixelTal),
    lin: lin.map((s) => (s / pixelTal) ** (1 / 2.2)),
  };
}

const keus = process.argv.slice(2);
mkdirSync(UIT, { recursive: true });
let means = {};
try {
  means = JSON.parse(readFileSync(GEMIDDELDEN, 'utf8'));
} catch {
  // The first run makes the file.
}
const browser = await startChromium();
try {
  const pagina = await browser.newPage();
  const schrijf = async (naam, pixels, maat, kwaliteit) => {
    const { bestand, gem, lin } = await pagina.evaluate(pak, {
      pixels: pixels.toString('base64'),
      maat,
      kwaliteit,
    });
    const inhoud = Buffer.from(bestand, 'base64');
    writeFileSync(join(UIT, `${naam}.webp`), inhoud);
    const rond = (v) => v.map((x) => Number(x.toFixed(4)));
    console.log(naam, maat, `${Math.round(inhoud.length / 1024)} KB`, rond(gem).join(' '));
    return { gem: rond(gem), lin: rond(lin) };
  };
  for (const [sleutel, { maak, naam, maat, kwaliteit }] of Object.entries(PLAATJES)) {
    if (keus.length > 0 && !keus.includes(sleutel)) continue;
    const vlak = maak(maat);
    means[sleutel] = await schrijf(naam, kleurPixels(vlak.kleur), maat, kwaliteit);
    if (vlak.hoogte)
      await schrijf(`${naam}-data`, dataPixels(vlak, maat), maat / DATA_DEEL, kwaliteit);
  }
} finally {
  await browser.close();
}
writeFileSync(GEMIDDELDEN, `${JSON.stringify(means, null, 2)}\n`);
