// Shows moments of the film that Mervald GT opens with, and prints what each picture took:
//   node dev/opening.mjs 1 4.7 7.2
// "start" is the start screen. Options as for dev/films.mjs: --kwaliteit laag --size 844x390.
import { execFileSync } from 'node:child_process';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { newPage, startChromium } from './page/browser.mjs';
import { readOptions } from './page/pictures.mjs';
import { serveSources } from './page/racepage.mjs';

/**
 * What is given here replaces the shared default, so without --kwaliteit the pictures are taken at
 * "hoog" and not at "middel".
 */
const { options, entries } = readOptions('/tmp/opening.png', {
  kwaliteit: { type: 'string', default: 'hoog' },
});
const { out, size, kwaliteit, taal, columns, address } = options;
const server = await serveSources();
const browser = await startChromium();
const pictures = [];
try {
  const [width, height] = size.split('x').map(Number);
  const page = await newPage(browser, { viewport: { width, height } });
  page.on('console', (m) => {
    if (['error', 'warning'].includes(m.type()) && !/GPU stall/.test(m.text()))
      console.log(m.text());
  });
  page.on('pageerror', (e) => console.log(e.stack ?? e.message));
  // Runs before the page's own scripts, so brand and quality are already in storage when the game
  // first reads them. It has to be registered before goto.
  await page.addInitScript((level) => {
    localStorage['gt-merk'] = 'mervald';
    localStorage['tijdrit-keuze'] = JSON.stringify({ kwaliteit: level });
  }, kwaliteit);
  await page.goto(
    `http://127.0.0.1:${server.httpServer.address().port}/?intro=tik&taal=${taal}&${address}`,
  );
  // The moments can only be set once the game has put its handle on the window; until then zet and
  // cost have nothing to be called on.
  await page.waitForFunction('window.__opening', null, { timeout: 180000 });
  console.log('built after', await page.evaluate(() => Math.round(performance.now())), 'ms');
  for (const [nr, entry] of entries.entries()) {
    const cost = await page.evaluate((t) => {
      // For "start" the film isn't moved: cost and picture are of what the page shows at that
      // point.
      if (t !== 'start') window.__opening.zet(Number(t));
      return window.__opening.cost();
    }, entry);
    console.log(entry, cost);
    // Process and position in the name keep parallel runs apart, and also a moment that is asked
    // for twice.
    const path = join(tmpdir(), `opening-${process.pid}-${nr}.png`);
    await page.screenshot({ path });
    pictures.push(path);
  }
} finally {
  await browser.close();
  await server.close();
}
// Reached only if every picture succeeded. The sheet is no wider than its pictures: two of them
// with --columns 3 give 2.
execFileSync('node', [
  join(import.meta.dirname, 'sheet.mjs'),
  out,
  String(Math.min(Number(columns), pictures.length)),
  ...pictures,
]);
console.log(out);
