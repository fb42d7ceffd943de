// Pictures of every screen and panel of the menus, and a list of what is cut off, covered,
// or on a phone too small for a finger:
//   node dev/tour.mjs --out /tmp/tour --talen en,de --maten 390x844,1280x720 --schermen menu,info
// Without --3d the pages have no 3D renderer, which is much quicker.
import { mkdirSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { parseArgs } from 'node:util';
import { createServer } from 'vite';
import { newPage, startChromium } from './page/browser.mjs';
import { findMisfits, findTiny } from './page/misfits.mjs';

/**
 * An unknown option makes parseArgs throw here, before the server or browser is started. The lists
 * stay plain strings and are split on commas in the loops below.
 */
const { values: v } = parseArgs({
  options: {
    out: { type: 'string', default: '/tmp/tour' },
    talen: { type: 'string', default: 'nl,en,de,es' },
    maten: { type: 'string', default: '360x740,844x390,1024x768,1920x1080' },
    schermen: { type: 'string', default: '' },
    '3d': { type: 'boolean', default: false },
  },
});

/**
 * These helpers return source text to be run in the page, so a name is pasted between quotes as it
 * is and must not hold a quote itself. An element that is not found throws in the page, which
 * rejects page.evaluate and ends the tour.
 */
const click = (id) => `document.getElementById('${id}').click()`;
const panel = (name) => `document.querySelector('.m-hoofd [data-paneel="${name}"]').click()`;
/**
 * The tile is clicked only after the garage panel has been opened by the first half of the text.
 */
const tile = (cat) =>
  `${panel('garage')};document.querySelector('[data-k="tegel ${cat}"]').click()`;
const tab = (name) =>
  `${click('btn-naar-circuits')};document.querySelector('#circ-tabs [data-t="${name}"]').click()`;

/** Shows the result of a race that nobody drove: the player comes in at this place. */
const result = (id, place) => `(async () => {
  const load = (name) => import('/src/' + name + '.ts');
  const { newRace } = await load('race/setup/newrace');
  const { circuitById } = await load('track/model/circuits');
  const { scoreRace, SCORE } = await load('race/rules/finish');
  const race = newRace(circuitById('${id}'));
  (await load('race/model/state')).setState(race);
  const { laps } = race.path;
  const lap = 0.95 * (race.circuitDef.refRonde ?? race.circuitDef.parSeconds);
  race.cars.forEach((car, k) => {
    const behind = k === 0 ? 0 : k < ${place} ? -k : k;
    Object.assign(car, { finished: true, finishTime: laps * lap + behind, distance: 1e5 });
    car.lapTimes = Array(laps).fill(lap);
  });
  const { parts } = SCORE;
  const { showResult } = await load('ui/result/result');
  SCORE.set([...parts.filter(({ name }) => name !== 'podium'), { name: 'show', run: showResult }]);
  scoreRace(race);
  SCORE.set(parts);
  // Until the last coin has flown.
  await new Promise((go) => setTimeout(go, 9000));
})()`;

/**
 * The keys serve as values for --schermen and as the first part of each picture's name. begin and
 * menu differ in the address alone: the loop adds nointro=1 for every screen but begin.
 */
const SCREENS_TO_VISIT = {
  begin: '',
  menu: '',
  werkplaats: panel('werkplaats'),
  showroom: panel('showroom'),
  garage: panel('garage'),
  lak: tile('finish'),
  stickers: tile('sticker'),
  missies: panel('missies'),
  trofeeen: panel('trofeeen'),
  instellingen: panel('instellingen'),
  besturing: panel('besturing'),
  info: panel('info'),
  circuits: tab('straat'),
  stunts: tab('stunt'),
  steden: tab('wereld'),
  slot: `${click('btn-naar-circuits')};document.querySelector('.c3-kaart.locked').click()`,
  tijden: click('btn-tijden'),
  winst: result('kust', 1),
  verlies: result('kust', 5),
  stuntwinst: result('stunt-1', 1),
};

/**
 * Port 0 lets the system pick a free port, so several tours can run at once. The remainder keeps
 * the number of cache folders to 16 at most: process 12345 uses number 9. Without watching, an
 * edit to the sources does not reload a page halfway.
 */
const server = await createServer({
  root: join(import.meta.dirname, '..'),
  cacheDir: join(tmpdir(), `racer-vite-${process.pid % 16}`),
  server: { port: 0, host: '127.0.0.1', hmr: false, watch: null },
  optimizeDeps: { include: ['three'] },
  logLevel: 'silent',
});
await server.listen();
/**
 * The port is known only once the server listens, so this must follow listen().
 */
const basis = `http://127.0.0.1:${server.httpServer.address().port}/`;
const browser = await startChromium();
mkdirSync(v.out, { recursive: true });
try {
  for (const size of v.maten.split(',')) {
    // "390x844" gives width 390 and height 844. Below a width of 900 the page gets touch and
    // counts as mobile, so 844x390 does as well and 1024x768 does not.
    const [width, height] = size.split('x').map(Number);
    const page = await newPage(browser, {
      viewport: { width, height },
      hasTouch: width < 900,
      isMobile: width < 900,
    });
    // An init script runs before the page's own scripts on every load, so the change survives each
    // goto below. Any kind with "webgl" in its name gets null, as in a browser without it; "2d"
    // still reaches the real function.
    if (!v['3d'])
      await page.addInitScript(`{
        const echt = HTMLCanvasElement.prototype.getContext;
        HTMLCanvasElement.prototype.getContext = function (soort, ...rest) {
          return /webgl/.test(soort) ? null : echt.call(this, soort, ...rest);
        };
      }`);
    for (const language of v.talen.split(',')) {
      for (const screen of v.schermen ? v.schermen.split(',') : Object.keys(SCREENS_TO_VISIT)) {
        // Each screen starts from a fresh load, so no panel of the one before is still open.
        await page.goto(`${basis}?taal=${language}${screen === 'begin' ? '' : '&nointro=1'}`);
        await page.waitForSelector('html:not(.gk-wacht)', { state: 'attached', timeout: 180000 });
        // The notice that nothing can be drawn in 3D.
        await page.waitForTimeout(500);
        await page.evaluate("document.querySelector('#gk-bericht button')?.click()");
        // When the text yields a promise, evaluate waits for it; the result screens therefore take
        // their nine seconds here, before the wait below begins.
        await page.evaluate(SCREENS_TO_VISIT[screen]);
        await page.waitForTimeout(v['3d'] ? 14000 : 1500);
        await page.screenshot({ path: join(v.out, `${screen}-${size}-${language}.png`) });
        const faults = await page.evaluate(findMisfits);
        // Either side can make a screen count as small: 1280x500 is checked for its height, though
        // it has no touch.
        if (width < 900 || height < 520) faults.push(...(await page.evaluate(findTiny)));
        for (const fault of faults) console.log(`${screen} ${size} ${language}: ${fault}`);
      }
    }
    // Touch and mobile are fixed when a context is made, so each size has its own and gives it up
    // here.
    await page.context().close();
  }
} finally {
  await browser.close();
  await server.close();
}
