import type { Page } from 'playwright-core';
import { beforeAll, expect, it } from 'vitest';
import { address, emptyPage, leaveFilm, withGame, without3D } from './game';

let page: Page;

withGame();

beforeAll(async () => {
  page = await emptyPage(without3D);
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
  await leaveFilm(page);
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

it('shows a newcomer around on a phone, one thing after another, and once', async () => {
  const phone = await emptyPage(without3D, { viewport: { width: 390, height: 844 } }, true);
  await phone.goto(address('?nointro&taal=en'));
  await phone.locator('#gk-welkom button').click();
  const steps = Number((await phone.locator('.gk154-nr').textContent())?.split(' / ')[1]);
  expect(steps).toBeGreaterThan(6);
  for (let nr = 1; nr <= steps; nr++) {
    await phone.locator('.gk154-nr', { hasText: `${nr} / ${steps}` }).waitFor();
    // What is explained can be seen: the menu has scrolled to it.
    const lit = await phone.locator('.gk154-gat').boundingBox();
    expect(lit?.height).toBeGreaterThan(20);
    await phone.locator('#gk-tour .btn').click();
  }
  await phone.locator('#gk-proef-vraag').getByText('To the menu').click();
  await phone.reload();
  await phone.waitForSelector('#opening', { state: 'detached' });
  await phone.waitForTimeout(1000);
  expect(await phone.locator('dialog').count()).toBe(0);
  await phone.close();
});
