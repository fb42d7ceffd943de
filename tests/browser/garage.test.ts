/*
 * Buys and tries on things in the garage and the workshop of the built game, and checks the
 * balance, the looks and the focus afterwards. All tests share one page and its storage, so they
 * depend on their order: each begins where the one before it stopped, or writes a new balance and
 * reloads. Expected amounts follow from the balance written before. Helpers read tokens and looks
 * straight from localStorage, while presses go through the page's data-k buttons.
 */
import type { Page } from 'playwright-core';
import { beforeAll, expect, it } from 'vitest';
import { address, emptyPage, withGame, without3D } from './game';

let page: Page;

withGame();
beforeAll(async () => {
  page = await emptyPage(without3D);
  await page.context().addInitScript(() => {
    // An init script runs at every load. Without this return each reload would put back 600 tokens
    // over the balance that a test has just written.
    if (localStorage.getItem('tijdrit-demo')) return;
    localStorage.setItem('tijdrit-demo', '{"saldo":600,"bezit":[]}');
    localStorage.setItem('gk-tip-garage', '1');
  });
  await page.goto(address('?nointro&taal=nl'));
  await closeNotice();
});

/** The notice that nothing can be drawn lies over the panels. */
const closeNotice = () => page.locator('#gk-bericht button').click();

const press = (key: string) => page.locator(`[data-k="${key}"]`).click();
const tokens = () =>
  page.evaluate(() => JSON.parse(localStorage.getItem('tijdrit-demo') ?? '{}').saldo);
/**
 * Reads the looks from the stored choice, so it tells what was saved and not what the page happens
 * to show.
 */
const worn = () =>
  page.evaluate(() => {
    const { finish, velg } = JSON.parse(localStorage.getItem('tijdrit-keuze') ?? '{}').cos;
    return [finish, velg];
  });

/** Puts on looks of 300 and 200 tokens and leaves the garage. */
async function tryOnAndLeave(): Promise<void> {
  await page.locator('[data-paneel="garage"]').click();
  for (const look of ['finish:parelmoer', 'velg:turbine']) {
    // The part before the colon names the tile: for finish:parelmoer it opens "tegel finish", puts
    // the look on and goes back for the next.
    await press(`tegel ${look.split(':')[0]}`);
    await press(look);
    await press('terug');
  }
  await page.keyboard.press('Escape');
  await page.locator('#gk-slot').getByText('Samen 500 tokens · jij hebt er 600').waitFor();
}

it('puts back what was only tried on, however the checkout is left', async () => {
  await tryOnAndLeave();
  await page.keyboard.press('Escape');
  await page.locator('#gk-slot').waitFor({ state: 'detached' });
  // Nothing was paid, so the 600 tokens and the first looks are still there for the next test to
  // start from.
  expect([await worn(), await tokens()]).toEqual([['glans', 'standaard'], 600]);
});

it('sells everything that was tried on at once', async () => {
  await tryOnAndLeave();
  await page.getByRole('button', { name: 'Koop alles' }).click();
  // 600 less 300 and 200 leaves 100. It is polled, since the sale needn't be stored when the click
  // returns.
  await expect.poll(tokens).toBe(100);
  expect(await worn()).toEqual(['parelmoer', 'turbine']);
});

it('sells one stage for a double tap', async () => {
  await page.evaluate(() => localStorage.setItem('tijdrit-demo', '{"saldo":900,"bezit":[]}'));
  await page.reload();
  await closeNotice();
  await page.locator('[data-paneel="werkplaats"]').click();
  await page.locator('[data-k="koop-motor"]').dblclick();
  await page.locator('.wp-pp', { hasText: '182' }).waitFor();
  // 900 less one stage of 200; a second sale by the same double click would show up as a lower
  // balance.
  expect(await tokens()).toBe(700);
});

it('leads by Enter alone from a missing part over buying it to the track that it opens', async () => {
  await page.evaluate(() => {
    const openBetaald = { 'c:kust': true, 'c:duin': true, 'n:easy': true, 'n:medium': true };
    const career = { versie: 1, podium: { kust: true, duin: true }, openBetaald };
    localStorage.setItem('tijdrit-demo', '{"saldo":450,"bezit":[]}');
    localStorage.setItem('gt-carriere', JSON.stringify(career));
  });
  await page.reload();
  await closeNotice();
  await page.locator('#gk-doel .koop').press('Enter');
  // Matches only an element that already has the focus, so the game itself must have moved it
  // there; the test never sets it.
  await page.locator('.wp-actie:focus').press('Enter');
  // What opens pays before one races there.
  await page.locator('#g-melding', { hasText: 'Bergcircuit is open! +500' }).waitFor();
  // The 450 tokens are all spent on the part, and the 500 for opening the track are what remains.
  expect(await tokens()).toBe(500);
  await page.locator('#mp-werkplaats .m-race:focus').press('Enter');
  await page.locator('#c3-naam', { hasText: 'Bergcircuit' }).waitFor();
});

it('offers the rest of what the next track asks for, one purchase a tap, and then the race', async () => {
  await page.evaluate(() => {
    localStorage.setItem('tijdrit-demo', '{"saldo":150,"bezit":[]}');
    localStorage.setItem('gk-edel', '{"n":9,"pk":{},"totaal":9}');
    localStorage.setItem('gt-carriere', '{"versie":1,"podium":{"kust":true,"duin":true}}');
  });
  await page.reload();
  await closeNotice();
  await page.locator('#gk-doel .koop').press('Enter');
  // The prominent buttons that can be pressed now, leaving out the main column and the goal. The
  // loop demands exactly one, so that the next step is never in doubt.
  const loud = page.locator(
    '#scr-start > :not(.m-hoofd, #gk-doel) .plaat:not(.stil):enabled:visible',
  );
  // Each row is one purchase: its price and the horsepower missing before it. The first costs
  // tokens, the other two gems.
  for (const [what, missing] of [
    ['150', 40],
    ['2 💎', 30],
    ['3 💎', 5],
  ]) {
    await expect.poll(() => loud.allTextContents()).toEqual([expect.stringContaining(`${what}`)]);
    expect(await page.locator('.wp-mist').allTextContents()).toEqual([
      `🔒 Bergcircuit: nog ${missing} pk`,
    ]);
    // The second tap must not buy the next part, which may have taken the place of the first; the
    // next round would then find the wrong price.
    await loud.dblclick();
    // What comes next can be bought once the second tap is surely over.
    await page.waitForTimeout(800);
  }
  expect(await loud.getAttribute('class')).toContain('m-race');
  // 9 gems less 2 and 3 leaves 4, so neither double tap was charged twice.
  expect(await page.evaluate(() => JSON.parse(localStorage['gk-edel']).n)).toBe(4);
});

it('leaves the list of parts where it is when one taps a part on a phone', async () => {
  await page.setViewportSize({ width: 667, height: 375 });
  const row = page.locator('#wp-inhoud [data-k="remmen"]');
  // Brought to the middle first, so that a list which jumps back to its top would visibly move the
  // row.
  await row.evaluate((e) => e.scrollIntoView({ block: 'center' }));
  const top = () => row.evaluate((e) => e.getBoundingClientRect().top);
  const before = await top();
  await row.click();
  // Measured only once the row is marked as chosen, because before that the tap may not have
  // changed the list yet.
  await page.locator('.wp-rij.on [data-k="remmen"]').waitFor();
  expect(Math.abs((await top()) - before)).toBeLessThan(3);
});
