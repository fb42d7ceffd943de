/*
 * Uses one account from two pages, phone and pc, and follows the career between them by way of the
 * server's database. A career is measured by its number of stars, one for each circuit won. The
 * tests lean on each other: the second goes on with the pages, the sign-in and the stars that the
 * first leaves behind, so neither their order nor the circuits they win can be changed freely.
 */
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { beforeAll, expect, it } from 'vitest';
import { call, PASSWORD, server, sql, withServer } from '../server/host';
import { emptyPage, withGame, without3D } from './game';

withGame();
withServer({}, join(import.meta.dirname, '../../dist'));

const EMAIL = 'noa@example.com';
let phone: Page;
let pc: Page;

const chip = (page: Page) => page.locator('#gk-acc-chip');
const inWindow = (page: Page, selector: string) => page.locator(`#gk-acc ${selector}`);
/** The account's progress is agreed, and all of it was sent. */
const isSaved = (page: Page) => chip(page).filter({ hasText: 'Noa☁️' }).waitFor();

const toast = (page: Page, text: string) =>
  page.locator('.gk-acc-toast').filter({ hasText: text }).waitFor();

/** Saves by the button of the account's window. */
async function save(page: Page): Promise<void> {
  await chip(page).click();
  await inWindow(page, '.acc-doe button').click();
}

async function signIn(page: Page): Promise<void> {
  await chip(page).click();
  await inWindow(page, '#gk-acc-mail').fill(EMAIL);
  await inWindow(page, '#gk-acc-ww').fill(PASSWORD);
  await page.keyboard.press('Enter');
}

/** Wins a race: its star is stored as if by another window, and the next setting is saved with it. */
async function win(page: Page, circuit: string): Promise<void> {
  await page.locator('[data-paneel="instellingen"]').click();
  await page.evaluate((name) => {
    const career = JSON.parse(localStorage['gt-carriere']);
    career.sterren[`${name}|easy`] = 1;
    localStorage['gt-carriere'] = JSON.stringify(career);
    // A browser sends a storage event only to other windows than the one that wrote, so the page
    // is told by hand.
    const event = { key: 'gt-carriere', storageArea: localStorage };
    window.dispatchEvent(new StorageEvent('storage', event));
  }, circuit);
  await page.locator('#mp-instellingen .balk').first().press('ArrowLeft');
  await page.locator('#mp-instellingen .m-terug').click();
}

const stars = (page: Page) =>
  page.evaluate(() => Object.keys(JSON.parse(localStorage['gt-carriere']).sterren).length);

/** What the page says when it has loaded itself anew. */
const progressCame = (page: Page) => toast(page, 'Your progress was loaded from your account');

beforeAll(async () => {
  const data = { naam: 'Noa', leeftijd_ok: true };
  await call('auth/v1/signup', { email: EMAIL, password: PASSWORD, data });
  [phone, pc] = [await emptyPage(without3D), await emptyPage(without3D)];
  // A long career, with the laps of many friends.
  await phone.context().addInitScript(() => {
    // This runs at every load in the phone's context, and ??= keeps what is already stored. The
    // text is longer than the 64 KiB that browsers let a keepalive request carry, so a closing tab
    // can't send it whole and unpacked in that way.
    localStorage['gk-vrienden'] ??= JSON.stringify([{ code: 'x'.repeat(80_000) }]);
  });
  for (const page of [phone, pc]) {
    await page.goto(`${server.url}/?nointro&taal=en`);
    await signIn(page);
    await isSaved(page);
  }
  // The pc signs in second, so it is the one that gets the phone's progress and loads anew.
  // Waiting for that here keeps this load from being taken for the one that the first test
  // expects.
  await progressCame(pc);
});

it('brings a race to the device that stayed open, though its tab was closed at once', async () => {
  await win(phone, 'kust');
  const context = phone.context();
  // Playwright runs the page's unload handlers with this option but doesn't wait for the page to
  // close, hence the polling of the database below. The context outlives the page, and with it the
  // storage that the new page finds.
  await phone.close({ runBeforeUnload: true });
  await expect
    .poll(async () => (await sql('select data from public.cloud_saves')).rows[0].data.samen.sterren)
    .toBe(1);
  // The player comes back to it.
  const loaded = pc.waitForEvent('load');
  // The wait for the load is set up before this event, or a quick reload could be missed.
  await pc.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  await loaded;
  await progressCame(pc);
  await win(pc, 'duin');
  await save(pc);
  await toast(pc, 'Saved');

  phone = await context.newPage();
  await phone.goto(`${server.url}/?nointro&taal=en`);
  await progressCame(phone);
  // One star is from the phone's race on kust, the other from the pc's on duin: both pages must
  // hold both.
  expect([await stars(pc), await stars(phone)]).toEqual([2, 2]);
});

it('saves, and signs out, also when another device was ahead', async () => {
  await win(phone, 'stad');
  await save(phone);
  await toast(phone, 'Saved');
  await win(pc, 'berg');
  await save(pc);
  // The phone saved after the pc last took over progress, so saving here brings up a choice. The
  // last answer is taken.
  await inWindow(pc, '.acc-keuze').last().click();
  await isSaved(pc);

  // Now it is the phone that is behind, as the pc has saved since. Signing out has to cope with
  // that without asking.
  await win(phone, 'kustweg');
  await chip(phone).click();
  await inWindow(phone, '.acc-link').first().click();
  await toast(phone, 'You keep playing as a guest');
  await chip(phone).filter({ hasText: 'Guest' }).waitFor();
  // count() doesn't wait, so it comes after the waits for the toast and the chip.
  expect(await inWindow(phone, 'h2').count()).toBe(0);
});
