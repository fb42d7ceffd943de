// Puts pictures side by side for a quick look: node dev/sheet.mjs out.png columns a.png b.png ...
import { readFileSync } from 'node:fs';
import { basename } from 'node:path';
import { startChromium } from './page/browser.mjs';

/**
 * `columns` stays text, as it only goes into the style below; all further arguments are pictures,
 * shown in the order given.
 */
const [out, columns, ...pictures] = process.argv.slice(2);
const browser = await startChromium();
const pagina = await browser.newPage({ viewport: { width: 1600, height: 900 } });
/**
 * The pictures go into the page as data, so it has no files to load.
 */
const cells = pictures.map(
  (f) =>
    `<figure><img src="data:image/png;base64,${readFileSync(f, 'base64')}"><figcaption>${basename(f, '.png')}</figcaption></figure>`,
);
await pagina.setContent(
  `<style>body{margin:0;display:grid;grid-template-columns:repeat(${columns},1fr);gap:4px;background:#111;color:#fff;font:13px sans-serif}figure{margin:0;position:relative}img{width:100%;display:block}figcaption{position:absolute;left:4px;top:2px;text-shadow:0 0 3px #000}</style>${cells.join('')}`,
);
// The whole page is taken, so rows below the 900 pixels of the viewport are in the picture too.
await pagina.screenshot({ path: out, fullPage: true });
await browser.close();
