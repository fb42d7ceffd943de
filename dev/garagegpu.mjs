// Puts every look on the car behind the menu, then shows every car, and prints what stays on the
// graphics card after each round and how long a change takes:
//   node dev/garagegpu.mjs [looks] [cars] --rounds 3
import { parseArgs } from 'node:util';
import { newPage, startChromium } from './page/browser.mjs';
import { countGpu } from './page/gpucounts.mjs';
import { openGame, serveSources } from './page/racepage.mjs';

const { values: v, positionals } = parseArgs({
  allowPositionals: true,
  options: { rounds: { type: 'string', default: '3' } },
});

const server = await serveSources();
const browser = await startChromium();
try {
  const page = await newPage(browser, { viewport: { width: 420, height: 340 } });
  page.on('pageerror', (e) => console.log('[pageerror]', e.stack ?? e.message));
  // Init scripts run before the page's own, so the counting is in place before the game makes
  // anything on the graphics card.
  await page.addInitScript(countGpu);
  await page.addInitScript(() => {
    localStorage.setItem('tijdrit-keuze', '{"kwaliteit":"middel"}');
  });
  await openGame(page, server);

  // Runs one round in the page, over all car types or over all looks of each category, and returns
  // its times and the counts as text.
  const show = (what) =>
    page.evaluate(async (what) => {
      const load = (name) => import(/* @vite-ignore */ `/src/${name}.ts`);
      const { keuze } = await load('core/base/settings');
      const { C } = await load('career/career');
      const { cosCats, cosKeuze, lookItems } = await load('career/cosmetics');
      const { buildPreview, previewReady } = await load('ui/studio/carpreview');
      const { CAR_TYPES } = await load('data/cartypes');
      const times = [];
      // The time runs until the preview is ready. The two animation frames after it aren't timed;
      // they give the page the chance to draw the new car before the next change.
      const change = async () => {
        const begin = performance.now();
        buildPreview();
        await previewReady();
        times.push(performance.now() - begin);
        await new Promise(requestAnimationFrame);
        await new Promise(requestAnimationFrame);
      };
      C().alles = true;
      if (what === 'cars') {
        for (const type in CAR_TYPES) {
          keuze.type = type;
          await change();
        }
      } else {
        const cos = cosKeuze();
        for (const cat of cosCats()) {
          // The list is copied because reverse works in place. Going backwards, each category ends
          // on its first look.
          for (const { id } of [...lookItems(cat)].reverse()) {
            cos[cat] = id;
            await change();
          }
        }
      }
      // Every round ends on the same type, so that what stays can be compared between rounds. This
      // change is timed as well: four car types make five changes.
      keuze.type = 'gt';
      await change();
      times.sort((a, b) => a - b);
      // A share of the sorted times: of 10, 0.5 takes index 4, about the middle, and 1 takes index
      // 9, the longest.
      const ms = (share) => Math.round(times[Math.floor(share * (times.length - 1))]);
      return `${times.length} changes, ${ms(0.5)} ms each, at most ${ms(1)}: ${JSON.stringify(window.gpu)}`;
    }, what);
  for (const what of positionals.length ? positionals : ['looks', 'cars'])
    for (let round = 1; round <= Number(v.rounds); round++)
      console.log(`${what} ${round}: ${await show(what)}`);
} finally {
  // Also reached when a round fails, so no browser or server is left running.
  await browser.close();
  await server.close();
}
