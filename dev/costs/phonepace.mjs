// How a race runs on a phone: at its own pace, with the processor slowed four times. Half of the time
// between two pictures is for script and layout, the rest for the drawing, which is left out here.
import { newPage, startChromium } from '../page/browser.mjs';
import { driveTo, openGame, serveSources, startRace } from '../page/racepage.mjs';
import { drawNothing } from './framescript.mjs';

/** What script and layout may take of a picture (ms), and how much slower a phone's processor is. */
export const PHONE_BUDGET = 1000 / 60 / 2;
const SLOWED = 4;

/** Places around the lap, and how long the race runs from each (ms), after it has settled. */
const PLACES = 5;
const RUNS = 2000;
const SETTLES = 700;

/** Lets the page draw the race whenever its screen is ready for a picture; `__pictures` counts them. */
const goOn = (page) =>
  page.evaluate(async () => {
    const { loop } = await import('/src/race/loop.ts');
    window.__pictures = 0;
    window.__goesOn = true;
    const next = () => {
      if (!window.__goesOn) return;
      loop(1 / 60);
      window.__pictures++;
      requestAnimationFrame(next);
    };
    requestAnimationFrame(next);
  });

/** What the page has worked since it was opened (ms), and its pictures. */
async function worked(page, devtools) {
  const { metrics } = await devtools.send('Performance.getMetrics');
  const { ScriptDuration, LayoutDuration, RecalcStyleDuration, TaskDuration, Timestamp } =
    Object.fromEntries(metrics.map(({ name, value }) => [name, 1000 * value]));
  const pictures = await page.evaluate('window.__pictures');
  return {
    script: ScriptDuration,
    layout: LayoutDuration + RecalcStyleDuration,
    all: TaskDuration,
    time: Timestamp,
    pictures,
  };
}

/** Milliseconds a picture of each track on "laag", one after the other, as they are found. */
export async function* phonePace(tracks, { root } = {}) {
  const server = await serveSources(root);
  const browser = await startChromium();
  try {
    const page = await newPage(browser, { viewport: { width: 844, height: 390 } });
    page.setDefaultTimeout(180000);
    await page.addInitScript(drawNothing);
    const devtools = await page.context().newCDPSession(page);
    const slow = (rate) => devtools.send('Emulation.setCPUThrottlingRate', { rate });
    await devtools.send('Performance.enable', { timeDomain: 'timeTicks' });
    let opened = null;
    for (const { id, name, address } of tracks) {
      if (opened !== address) await openGame(page, server, 'nl', address);
      opened = address;
      await startRace(page, id, { kwaliteit: 'laag', camera: 'chase' });
      const length = await page.evaluate(
        async () => (await import('/src/race/model/state.ts')).state.path.totalLength,
      );
      const sum = { script: 0, layout: 0, all: 0, time: 0, pictures: 0 };
      for (let k = 0; k < PLACES; k++) {
        await driveTo(page, Math.round(((k + 0.3) / PLACES) * length), 6, false);
        await goOn(page);
        await slow(SLOWED);
        await page.waitForTimeout(SETTLES);
        const before = await worked(page, devtools);
        await page.waitForTimeout(RUNS);
        const after = await worked(page, devtools);
        await slow(1);
        await page.evaluate('window.__goesOn = false');
        for (const part of Object.keys(sum)) sum[part] += after[part] - before[part];
      }
      const { pictures, script, layout, all, time } = sum;
      yield {
        name,
        script: script / pictures,
        layout: layout / pictures,
        all: all / pictures,
        apart: time / pictures,
      };
    }
  } finally {
    await browser.close();
    await server.close();
  }
}
