// Pictures of every screen and panel of the menus, and a list of what is cut off or still Dutch:
//   node dev/tour.mjs --out /tmp/tour --talen en,de --maten 390x844,1280x720 --schermen menu,info
// Without --3d the pages have no 3D renderer, which is much quicker.
import { mkdirSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { parseArgs } from 'node:util';
import { createServer } from 'vite';
import { newPage, startChromium } from './browser.mjs';

const { values: v } = parseArgs({
  options: {
    out: { type: 'string', default: '/tmp/tour' },
    talen: { type: 'string', default: 'nl,en,de,es' },
    maten: { type: 'string', default: '360x740,844x390,1024x768,1920x1080' },
    schermen: { type: 'string', default: 'begin,menu,instellingen,besturing,info,circuits,slot' },
    '3d': { type: 'boolean', default: false },
  },
});

const click = (id) => `document.getElementById('${id}').click()`;
const panel = (name) => `document.querySelector('.m-hoofd [data-paneel="${name}"]').click()`;
const SCREENS_TO_VISIT = {
  begin: '',
  menu: '',
  instellingen: panel('instellingen'),
  besturing: panel('besturing'),
  info: panel('info'),
  circuits: click('btn-naar-circuits'),
  slot: `${click('btn-naar-circuits')};document.querySelector('.c3-kaart.locked').click()`,
};

/** Texts that don't fit their element, or that stand outside the window. */
function findFaults() {
  const faults = [];
  const walk = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT);
  while (walk.nextNode()) {
    const t = walk.currentNode;
    const el = t.parentElement;
    if (!t.data.trim() || !el.checkVisibility({ visibilityProperty: true })) continue;
    const reach = document.createRange();
    reach.selectNodeContents(t);
    const r = reach.getBoundingClientRect();
    if (!r.width) continue;
    const row = el.closest('#circ-grid, #circ-tabs');
    if ((r.left < -1 || r.right > innerWidth + 1) && !row) faults.push(`outside: ${t.data}`);
    const button = el.closest('button');
    if (!button) continue;
    const k = button.getBoundingClientRect();
    if (
      r.left < k.left - 1 ||
      r.right > k.right + 1 ||
      r.top < k.top - 1 ||
      r.bottom > k.bottom + 1
    )
      faults.push(`too big for its button: ${t.data}`);
  }
  return faults;
}

const server = await createServer({
  root: join(import.meta.dirname, '..'),
  cacheDir: join(tmpdir(), `racer-vite-${process.pid % 16}`),
  server: { port: 0, host: '127.0.0.1', hmr: false, watch: null },
  optimizeDeps: { include: ['three'] },
  logLevel: 'silent',
});
await server.listen();
const basis = `http://127.0.0.1:${server.httpServer.address().port}/`;
const browser = await startChromium();
mkdirSync(v.out, { recursive: true });
try {
  for (const size of v.maten.split(',')) {
    const [width, height] = size.split('x').map(Number);
    const page = await newPage(browser, {
      viewport: { width, height },
      hasTouch: width < 900,
      isMobile: width < 900,
    });
    if (!v['3d'])
      await page.addInitScript(`{
        const echt = HTMLCanvasElement.prototype.getContext;
        HTMLCanvasElement.prototype.getContext = function (soort, ...rest) {
          return /webgl/.test(soort) ? null : echt.call(this, soort, ...rest);
        };
      }`);
    for (const language of v.talen.split(',')) {
      for (const screen of v.schermen.split(',')) {
        await page.goto(`${basis}?taal=${language}${screen === 'begin' ? '' : '&nointro=1'}`);
        await page.waitForSelector('html:not(.gk-wacht)', { state: 'attached', timeout: 180000 });
        await page.evaluate(SCREENS_TO_VISIT[screen]);
        await page.waitForTimeout(v['3d'] ? 14000 : 1500);
        await page.screenshot({ path: join(v.out, `${screen}-${size}-${language}.png`) });
        for (const error of await page.evaluate(findFaults))
          console.log(`${screen} ${size} ${language}: ${error}`);
      }
    }
    await page.context().close();
  }
} finally {
  await browser.close();
  await server.close();
}
