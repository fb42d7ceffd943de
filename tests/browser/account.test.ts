import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { beforeAll, expect, it } from 'vitest';
import {
  call,
  mailedLink,
  mails,
  PASSWORD,
  sendMail,
  server,
  sql,
  withServer,
} from '../server/host';
import { emptyPage, withGame, without3D } from './game';

const EMAIL = 'noa@example.com';

withGame();
withServer({ sendMail }, join(import.meta.dirname, '../../dist'));

let page: Page;
beforeAll(async () => {
  page = await emptyPage(without3D);
});

const chip = () => page.locator('#gk-acc-chip');
const inWindow = (selector: string) => page.locator(`#gk-acc ${selector}`);
const send = () => inWindow('.acc-doe button').click();
const fault = () => inWindow('.acc-fout:not([hidden])').textContent();

/** Opens an address of the game and goes straight to the menu. */
async function open(address = `${server.url}/?nointro&taal=en`): Promise<void> {
  // A change behind "#" alone would load nothing.
  await page.goto('about:blank');
  await page.goto(address);
}

/** Opens the last mail's link and presses its button. */
async function followMail(): Promise<void> {
  await open(mailedLink());
  await page.locator('button').click();
}

/** The page that comes with the guest's progress says whose it is. */
const toldGuest = () =>
  page.locator('.gk-acc-toast').filter({ hasText: 'You keep playing as a guest' }).waitFor();

async function signIn(password: string): Promise<void> {
  await chip().click();
  await inWindow('#gk-acc-mail').fill(EMAIL);
  await inWindow('#gk-acc-ww').fill(password);
  await page.keyboard.press('Enter');
}

it('makes an account, once a parent agrees and the mail was opened', async () => {
  await open();
  await chip().click();
  await inWindow('.acc-link').first().click();
  await inWindow('#gk-acc-naam').fill('<i>Noa');
  await inWindow('[role=radio]').last().click();
  await inWindow('#gk-acc-mail').fill(EMAIL);
  await inWindow('#gk-acc-ww').fill(PASSWORD);
  await send();
  expect(await fault()).toContain('Ask your parent');
  expect(mails).toHaveLength(0);
  await inWindow('#gk-acc-ouder').check();
  await send();
  await inWindow('b').filter({ hasText: EMAIL }).waitFor();

  await followMail();
  await page.locator('#gk-acc-feest').filter({ hasText: 'iNoa' }).click();
  expect(page.url()).not.toContain('access_token');
  await chip().filter({ hasText: '👤iNoa☁️' }).waitFor();
  await open();
  // Phones fill the whole screen from the first touch on: who plays stays in sight.
  await page.locator('#btn-volscherm').click();
  await page.waitForSelector('html.vol');
  await chip().filter({ hasText: 'iNoa☁️' }).click();
  // The guest's own progress comes back with the page.
  const loaded = page.waitForEvent('load');
  await inWindow('.acc-link').first().click();
  await loaded;
  await chip().filter({ hasText: 'Guest' }).waitFor();
  await toldGuest();
});

it('refuses a wrong password, and gives a new one by mail', async () => {
  await signIn('not this one');
  expect(await fault()).toContain('Wrong e-mail or password');
  await inWindow('.acc-link').last().click();
  await inWindow('#gk-acc-mail').fill(EMAIL);
  await send();
  await inWindow('.acc-inhoud').filter({ hasText: 'on its way' }).waitFor();
  await expect.poll(() => mails.length).toBe(2);
  await followMail();
  await inWindow('#gk-acc-ww').fill('a better one');
  await send();
  // The account's progress comes with a page loaded anew; the cloud shows that this is done.
  await chip().filter({ hasText: 'iNoa☁️' }).waitFor();
});

it('tells who is put out by a new password on another device', async () => {
  const other = { email: EMAIL, password: 'a better one' };
  const { body } = await call('auth/v1/token?grant_type=password', other);
  const change = { token: body.access_token, method: 'PUT' };
  await call('auth/v1/user', { password: PASSWORD }, change);
  const loaded = page.waitForEvent('load');
  // The player comes back to the game, which then asks for the account's wallet.
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  await loaded;
  await toldGuest();
  await signIn(PASSWORD);
  await chip().filter({ hasText: 'iNoa☁️' }).waitFor();
});

it('leaves the player’s own account alone when a link brings a stranger’s', async () => {
  const email = 'stranger@example.com';
  await call('auth/v1/signup', { email, password: PASSWORD, data: { leeftijd_ok: true } });
  await followMail();
  await inWindow('h2')
    .filter({ hasText: `Continue as ${email}?` })
    .waitFor();
  expect(await chip().textContent()).toContain('noa');
  await inWindow('.dlg-knoppen button').last().click();
  // Enter goes on from where the player was.
  expect(await page.locator(':focus').getAttribute('id')).toBe('btn-naar-circuits');
  await chip().filter({ hasText: 'iNoa' }).click();
});

it('deletes the account when the word was typed', async () => {
  await inWindow('.acc-link.rood').click();
  await inWindow('#gk-acc-ok').fill('yes');
  await send();
  expect(await fault()).toContain('Type the word exactly');
  await inWindow('#gk-acc-ok').fill('löschen ');
  await send();
  await chip().filter({ hasText: 'Guest' }).waitFor();
  expect((await sql('select from auth.users where email = $1', [EMAIL])).rowCount).toBe(0);
});
