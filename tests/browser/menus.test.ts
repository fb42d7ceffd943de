import type { Page } from 'playwright-core';
import { beforeAll, expect, it } from 'vitest';
import { address, emptyPage, withGame } from './game';

let page: Page;

withGame();
beforeAll(async () => {
  // The menus do without 3D; drawing it by the processor would only slow the test down.
  page = await emptyPage(() => {
    const real = HTMLCanvasElement.prototype.getContext;
    HTMLCanvasElement.prototype.getContext = function (this: HTMLCanvasElement, kind: string) {
      return kind.startsWith('webgl') ? null : real.call(this, kind);
    } as typeof real;
  });
});

it('says at the start that nothing can be drawn in 3D, and what to do', async () => {
  await page.goto(address());
  await page.locator('#gk-bericht p').filter({ hasText: 'hardware acceleration' }).waitFor();
  await page.locator('#gk-bericht button').click();
});

const focus = () => page.locator(':focus');

it('leads by keyboard from the start screen through the settings into another language', async () => {
  await page.goto(address());
  await page.waitForSelector('html:not(.gk-wacht)');
  expect(await page.title()).toBe('Grimmox Korvel 868');
  expect(await page.locator('.op-tag').textContent()).toMatch(/^13 circuits/);

  await page.keyboard.press('Enter');
  await page.waitForSelector('#opening', { state: 'detached' });
  await page.waitForSelector('#btn-naar-circuits:focus');
  while ((await focus().getAttribute('data-paneel')) !== 'instellingen') {
    await page.keyboard.press('Tab');
  }
  await page.keyboard.press('Enter');
  expect(await page.locator('#mp-instellingen h2').textContent()).toBe('Settings');
  await page.keyboard.press('Escape');
  expect(await focus().getAttribute('data-paneel')).toBe('instellingen');

  await page.keyboard.press('Enter');
  await page.locator('#pk-taal [data-taal="de"]').click();
  await page.waitForURL(/taal=de/);
  await page.getByRole('heading', { name: 'Einstellungen' }).waitFor();
});

it('explains a locked track, and starts no race behind the explanation', async () => {
  await page.keyboard.press('Escape');
  await page.locator('#btn-naar-circuits').click();
  // Marked as disabled, and answering all the same.
  await page.locator('[data-c="duin"]').click({ force: true });
  const opening = page.locator('#gk-slot');
  expect(await opening.textContent()).toContain('Podium (Top 3) auf Küstenring');
  // Away from its buttons, so that Enter means nothing to the window itself.
  await page.evaluate(() => (document.activeElement as HTMLElement).blur());
  await page.keyboard.press('Enter');
  expect(await page.locator('#gk-race-laden').count()).toBe(0);
  await page.keyboard.press('Escape');
  await opening.waitFor({ state: 'detached' });
  expect(await page.locator('#c3-start-tekst').textContent()).toBe('Start: 3 Runden · Medium');
});
