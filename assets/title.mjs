// Paints the game's title, the devil's head alone, and the icons of the installed game:
//   node assets/title.mjs [FOLDER]
// The head is the one of the devil mode, with fire behind it. Writes public/beeld/titel.webp and
// duivel.webp, public/icoon-192.png and icoon-512.png, or all of them into a folder to look at first.
// Needs Chromium.
import { mkdirSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { newPage, startChromium } from '../dev/page/browser.mjs';
import { openGame, serveSources } from '../dev/page/racepage.mjs';

/** Runs in the page; answers every picture as a data address. */
async function paint() {
  // The browser gets this function as source text, so it can use nothing from the module around
  // it; what it needs is imported from the server by path.
  const load = (name) => import(/* @vite-ignore */ `/src/${name}.ts`);
  const THREE = await import('/node_modules/three/build/three.module.js');
  void (await load('core/acts')).play({ name: 'camera' });
  const { prepareHead } = await load('ui/devil/devilhead');
  const { fbm } = await load('core/base/noise');

  const canvas = (w, h) => {
    const c = document.createElement('canvas');
    c.width = w;
    c.height = h;
    return c;
  };
  // Eases from 0 at a to 1 at b and stays flat beyond them. With a above b it falls instead:
  // smooth(1, 0.3, 0.65) has t = 0.5 and gives 0.5.
  const smooth = (a, b, x) => {
    const t = Math.min(1, Math.max(0, (x - a) / (b - a)));
    return t * t * (3 - 2 * t);
  };

  /** The head at a height of so many pixels, on nothing. */
  const { r, sc, kop, cam, sparks, onder } = await prepareHead();
  sparks.visible = false;
  const front = new THREE.DirectionalLight(0xffc9a0, 1.5);
  front.position.set(-1.5, 2.5, 5);
  sc.add(front);
  onder.intensity = 90;
  kop.rotation.set(-0.06, 0, 0);
  kop.position.y = -0.12;
  // Each call resizes and redraws the renderer's one canvas, so the result is copied at once;
  // otherwise the next size would wipe it.
  const head = (size) => {
    r.setPixelRatio(1);
    r.setSize(size, size);
    r.render(sc, cam);
    const c = canvas(size, size);
    c.getContext('2d').drawImage(r.domElement, 0, 0);
    return c;
  };

  /** Tongues of fire that rise from the bottom and part at the top. */
  const fire = (w, h, seed) => {
    const c = canvas(w, h);
    const ctx = c.getContext('2d');
    const picture = ctx.createImageData(w, h);
    for (let y = 0; y < h; y++)
      for (let x = 0; x < w; x++) {
        // u runs from -1 at the left to just under 1 at the right, v from 1 in the top row to
        // nearly 0 in the bottom one, so the pattern scales with the canvas.
        const u = (2 * x) / w - 1;
        const v = 1 - y / h;
        const sway = 0.22 * (fbm(3 * u + 7, 4 * v, seed + 5, 3) - 0.5);
        const tongues = fbm(5.5 * (u + sway), 2.6 * v - 0.8 * Math.abs(u), seed, 4);
        // A bowl of fire: narrower at its foot, darker where it ends.
        const side = Math.abs(u) / (0.66 + 0.34 * smooth(0, 0.45, v));
        // On the middle line the first term falls from 1.43 at the foot to 0.26 at the top, so
        // higher up the noise decides more and more where a flame is left.
        const warm = 1.3 * smooth(1, 0.3, side) * (1.1 - 0.9 * v) + 1.7 * (tongues - 0.5);
        const heat = Math.max(0, warm * smooth(-0.05, 0.35, v));
        // Fades to nothing at the sides, foot and top whatever the heat, or flames would stop in a
        // straight line at the canvas edge.
        const ends = smooth(1, 0.72, side) * smooth(0, 0.12, v) * smooth(1, 0.8, v);
        const at = 4 * (y * w + x);
        // Green rises with the heat before blue does: heat 0.6 gives about 255, 108, 0, and from
        // 1.5 on it is 255, 217, 153. Up to 0.12 the pixel is transparent.
        picture.data[at] = 255;
        picture.data[at + 1] = 217 * smooth(0.15, 1.05, heat);
        picture.data[at + 2] = 153 * smooth(0.75, 1.5, heat);
        picture.data[at + 3] = 255 * smooth(0.12, 0.6, heat) * ends;
      }
    ctx.putImageData(picture, 0, 0);
    return c;
  };

  const FONT = 'italic 800 100px "Plus Jakarta Sans"';
  // Canvas text doesn't wait for a web font: without this, words could be measured and drawn in a
  // fallback.
  await document.fonts.load(FONT);
  const CHROME = [
    [0.1, '#fff'],
    [0.42, '#d9dde6'],
    [0.54, '#5c6372'],
    [0.6, '#f4f6fa'],
    [0.95, '#9aa3b3'],
  ];
  const FLAME = [
    [0.1, '#fff3b8'],
    [0.36, '#ffc93a'],
    [0.6, '#ff7a1a'],
    [0.8, '#e0261a'],
    [1, '#8a0f12'],
  ];
  /** A word that is squeezed or stretched to a width, with its middle at x, y. */
  const word = (ctx, text, x, y, w, size, stops, glow) => {
    ctx.save();
    ctx.font = FONT.replace('100px', `${size}px`);
    ctx.textAlign = 'center';
    ctx.textBaseline = 'alphabetic';
    ctx.lineJoin = 'round';
    ctx.translate(x, y);
    // Measured in the font set above, so that has to come first. Only the width is scaled: the
    // letters keep the height of their size, and stand on y.
    ctx.scale(w / ctx.measureText(text).width, 1);
    const up = 0.72 * size;
    const g = ctx.createLinearGradient(0, -up, 0, 0);
    for (const [place, colour] of stops) g.addColorStop(place, colour);
    ctx.shadowColor = glow;
    ctx.shadowBlur = 18;
    ctx.lineWidth = 0.15 * size;
    ctx.strokeStyle = '#1a0508';
    // The outline goes first, so the fill covers its inner half and 0.075 of the size stays
    // visible outside. The glow is off before the fill, or it would fall on the outline.
    ctx.strokeText(text, 0, 0);
    ctx.shadowColor = 'transparent';
    ctx.fillStyle = g;
    ctx.fillText(text, 0, 0);
    ctx.restore();
  };

  const title = canvas(1100, 380);
  {
    const ctx = title.getContext('2d');
    ctx.drawImage(fire(560, 350, 11), 270, 0);
    // Later drawings cover earlier ones: fire, head, words. Fire and head share the middle x =
    // 550, and the top 28 pixels of the head's picture fall outside.
    ctx.drawImage(head(400), 350, -28);
    word(ctx, 'GRIMMOX', 214, 250, 392, 150, CHROME, 'rgba(0,0,0,0.8)');
    word(ctx, 'KORVEL', 880, 250, 392, 150, FLAME, '#ff5a14');
    ctx.fillStyle = '#16060a';
    ctx.strokeStyle = '#ff7a1a';
    ctx.lineWidth = 5;
    ctx.shadowColor = '#ff5a14';
    ctx.shadowBlur = 16;
    ctx.beginPath();
    ctx.roundRect(455, 300, 190, 70, 35);
    ctx.fill();
    ctx.stroke();
    ctx.shadowBlur = 0;
    word(ctx, '868', 548, 354, 124, 56, FLAME, 'transparent');
  }

  const devil = canvas(357, 440);
  {
    const ctx = devil.getContext('2d');
    ctx.drawImage(fire(357, 440, 4), 0, 0);
    ctx.drawImage(head(440), -41, 10);
  }

  const icon = (size) => {
    const c = canvas(size, size);
    const ctx = c.getContext('2d');
    const g = ctx.createRadialGradient(size / 2, size * 0.6, 0, size / 2, size * 0.6, size * 0.75);
    g.addColorStop(0, '#7a1710');
    g.addColorStop(1, '#120608');
    ctx.fillStyle = g;
    ctx.fillRect(0, 0, size, size);
    ctx.drawImage(fire(512, 512, 4), 0, 0, size, size);
    // Rendered at twice the icon's size and drawn at 1.16 times it, which smooths the edges; 8%
    // sticks out at either side and is cut off.
    ctx.drawImage(head(2 * size), -0.08 * size, -0.07 * size, 1.16 * size, 1.16 * size);
    return c.toDataURL('image/png');
  };
  return {
    'beeld/titel.webp': title.toDataURL('image/webp', 0.88),
    'beeld/duivel.webp': devil.toDataURL('image/webp', 0.88),
    'icoon-192.png': icon(192),
    'icoon-512.png': icon(512),
  };
}

const out = process.argv[2] ?? join(import.meta.dirname, '../public');
const server = await serveSources();
const browser = await startChromium();
try {
  const page = await newPage(browser, { viewport: { width: 640, height: 360 } });
  page.on('pageerror', (e) => console.log(e.stack ?? e.message));
  // Has to come before paint, whose import paths count from the address of the open page.
  await openGame(page, server);
  for (const [name, url] of Object.entries(await page.evaluate(paint))) {
    const file = join(out, name);
    mkdirSync(dirname(file), { recursive: true });
    const bytes = Buffer.from(url.split(',')[1], 'base64');
    writeFileSync(file, bytes);
    console.log(`${file}: ${Math.round(bytes.length / 1024)} kB`);
  }
} finally {
  await browser.close();
  await server.close();
}
