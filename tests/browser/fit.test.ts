/*
 * Opens the built game in a browser and measures whether menus, panels and offers of help fit into
 * windows of many sizes and languages. The first tests share one page, whose init script writes
 * the same records and career at every load, so each call of open starts from the same state. For
 * a measurement the window is resized, settle ends the running animations, and findMisfits then
 * reports what doesn't fit. The tests late in a career share a second page, and there the order
 * counts: the phone test goes on where the last language left off.
 */
import { beforeAll, describe, expect, it } from 'vitest';
import { findMisfits } from '../../dev/page/misfits.mjs';
import { vandaag } from '../../src/career/career';
import { address, emptyPage, withGame, without3D } from './game';

let page: Awaited<ReturnType<typeof emptyPage>>;

withGame();
beforeAll(async () => {
  page = await emptyPage(without3D);
  await page.context().addInitScript(() => {
    const lap = { ronde: 61.5, tijd: 188.8, pos: 1, auto: 'gt', datum: '2026-01-01' };
    localStorage['mervald-gt-rijmodel'] = '2';
    localStorage['mervald-gt-records'] = JSON.stringify({
      'kust|3|medium': lap,
      'ronde|kust': lap,
      'stunt-1|1|medium': lap,
      'ronde|stunt-1': lap,
    });
    localStorage['tijdrit-keuze'] = '{"rondes":5}';
    // Somebody with a long rank and large numbers.
    localStorage['gt-carriere'] = '{"versie":1,"tuneMig":1,"xp":1300,"rang":2}';
    localStorage['tijdrit-demo'] = '{"saldo":130000,"bezit":[]}';
    localStorage['gk-edel'] = '{"n":111,"pk":{},"totaal":111}';
    localStorage['gk-tip-garage'] = '1';
  });
});

/** Opens the menu in a language, without the notice that nothing can be drawn. */
async function open(language: string): Promise<void> {
  await page.goto(address(`?nointro&taal=${language}`));
  await page.locator('#gk-bericht button').click();
}

it('shows the best time of a stunt track, and asks for no race there once it was driven', async () => {
  await open('nl');
  await page.locator('#btn-naar-circuits').click();
  await page.locator('#circ-tabs [data-t="stunt"]').click();
  // The stunt lap's tijd of 188.8 seconds is 3 minutes and 8.8 seconds. Comparing the whole list
  // also proves that just one record is shown.
  expect(await page.locator('#c3-stats .rec').allTextContents()).toEqual(['3:08.80']);
  await page.locator('#c3-tijden').click();
  const times = await page.locator('#vriend-dlg').textContent();
  expect(times).toContain('Race hier');
  expect(times).not.toMatch(/eerst een race|Daag een vriend uit/);
});

/** Runs in the page: cards move to another place with the next picture, some slide in, and others pulse. */
async function settle(): Promise<void> {
  // A timer set inside an animation frame runs after that frame's callbacks, so animations that
  // the new size starts in this frame exist by the time they are listed.
  await new Promise((go) => requestAnimationFrame(() => setTimeout(go)));
  // finish() throws for an animation without an end, so endless ones are cancelled and the others
  // jump to their last picture.
  for (const a of document.getAnimations())
    if (a.effect?.getComputedTiming().endTime === Number.POSITIVE_INFINITY) a.cancel();
    else a.finish();
}

/** Phones, tablets and windows, upright and on their side. */
const WINDOWS = [
  [360, 640],
  [568, 320],
  [667, 375],
  [834, 1194],
  [960, 1040],
  [1366, 768],
];
/** What one presses in the main menu, one after the other. */
const PLACES: Readonly<Record<string, readonly string[]>> = {
  menu: [],
  circuits: ['#btn-naar-circuits', '#circ-tabs [data-t="straat"]'],
  stunts: ['#btn-naar-circuits', '#circ-tabs [data-t="stunt"]'],
  workshop: ['[data-paneel="werkplaats"]'],
  showroom: ['[data-paneel="showroom"]'],
  garage: ['[data-paneel="garage"]'],
  paint: ['[data-paneel="garage"]', '[data-k="tegel finish"]'],
  settings: ['[data-paneel="instellingen"]'],
  times: ['#btn-tijden'],
};

it.each(['nl', 'de'])('fits into every window in "%s"', async (language) => {
  await open(language);
  // Gathered over all 9 places and 6 windows, 54 measurements a language, so that one failing run
  // names every misfit instead of the first.
  const faults: string[] = [];
  // Each round has to end in the main menu, where the next one starts pressing. The loop at its
  // end counts the visible main menu and open dialogs together: a dialog over the menu makes 2 and
  // a different menu mode 0, so only 1 will do.
  for (const [place, presses] of Object.entries(PLACES)) {
    // The way to each place is pressed in this same window, not in the last one measured, 1366 x
    // 768.
    await page.setViewportSize({ width: 1280, height: 720 });
    for (const button of presses) await page.locator(button).click();
    for (const [width, height] of WINDOWS) {
      await page.setViewportSize({ width, height });
      await page.evaluate(settle);
      const found = await page.evaluate(findMisfits);
      faults.push(...found.map((fault) => `${place}, ${width} x ${height}: ${fault}`));
    }
    // Back until there is nothing but the main column.
    while ((await page.locator('.menu[data-modus="hoofd"]:visible, dialog[open]').count()) !== 1)
      await page.keyboard.press('Escape');
  }
  expect(faults).toEqual([]);
});

it('offers help between a notch and the panel that it is about', async () => {
  const phone = await emptyPage(() => localStorage.removeItem('gk-hulp-nooit'), {
    viewport: { width: 932, height: 430 },
  });
  await phone.goto(address('?nointro&taal=de'));
  for (const [side, panel] of [
    ['--vl', 'showroom'],
    ['--vr', 'missies'],
  ]) {
    // Replaces the whole style attribute, so the notch of the first round is gone when the second
    // sets the other side.
    await phone.evaluate((name) => {
      document.documentElement.setAttribute('style', `${name}: 59px`);
    }, side);
    // Clicks from within the page, which works even if something lies over the tile; Playwright's
    // own click would wait for it to be free.
    await phone
      .locator(`.m-tegel[data-paneel="${panel}"]`)
      .evaluate((tile: HTMLElement) => tile.click());
    const offer = await phone.locator('#gk-hulp-bal').boundingBox();
    const beside = await phone.locator(`#mp-${panel}`).evaluate((e: HTMLElement) => e.offsetLeft);
    if (!offer) throw new Error('no help');
    // With the notch on the left the offer has to start beyond its 59 pixels; with the notch on
    // the right it only has to lie inside the window.
    expect(offer.x).toBeGreaterThan(side === '--vl' ? 59 : 0);
    expect(offer.x + offer.width).toBeLessThan(beside);
  }
  await phone.context().close();
});

describe('late in a career', () => {
  let late: typeof page;

  beforeAll(async () => {
    late = await emptyPage(without3D, { viewport: { width: 1280, height: 720 } });
    // A circuit with a long name waits for horsepower, and gems alone can buy some.
    await late.context().addInitScript((day) => {
      const podium = { kust: true, duin: true, berg: true, nurburgring: true };
      const tuning = { gt: { motor: 2, turbo: 1 } };
      const career = { versie: 1, tuneMig: 1, xp: 2000, rang: 2, podium, tuning };
      localStorage['gt-carriere'] = JSON.stringify(career);
      localStorage['tijdrit-demo'] = '{"saldo":0,"bezit":[]}';
      localStorage['gk-edel'] = '{"n":20,"pk":{},"totaal":20}';
      localStorage['mervald-gt-uitdaging'] =
        `{"gedaan":{"${day}":true},"reeks":1,"laatste":"${day}"}`;
    }, vandaag());
  });

  it.each(['nl', 'en', 'de', 'es'])('a desktop shows the whole menu in "%s"', async (language) => {
    await late.goto(address(`?nointro&taal=${language}`));
    await late.locator('#gk-bericht button').click();
    // The column is measured only once the goal is there, as its text adds to the height.
    await late.locator('#gk-doel', { hasText: '340' }).waitFor();
    const column = late.locator('.m-hoofd');
    // Zero means that nothing has to be scrolled; each pixel too many would show up as the
    // difference.
    expect(await column.evaluate((c) => c.scrollHeight - c.clientHeight)).toBe(0);
  });

  it('a phone leads to the engine that gems buy', async () => {
    await late.setViewportSize({ width: 844, height: 390 });
    // If the button is missing this does nothing, and the test then fails while it waits for the
    // engine's button below.
    await late.evaluate(() => document.querySelector<HTMLElement>('#gk-doel .gd-knop')?.click());
    await late.evaluate(settle);
    // Asks what lies on top at the middle of the button. Outside the window elementFromPoint gives
    // null, and contains(null) is false, so true means both in sight and not covered.
    const seen = await late.locator('#wp-inhoud .gk-edelmotor button').evaluate((button) => {
      const { left, top, width, height } = button.getBoundingClientRect();
      return button.contains(document.elementFromPoint(left + width / 2, top + height / 2));
    });
    expect(seen).toBe(true);
  });
});
