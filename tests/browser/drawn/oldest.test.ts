/*
 * Takes away from a browser what the feature tables call newer for safari_ios, then plays from the
 * welcome to the result of a race. LACKS is worked out here and handed to growOld in the page,
 * while faults gathers uncaught errors and telling console texts until the end. Scripts and
 * listeners are set before the first address is opened, as they would miss the loading otherwise.
 */
import type { Page } from 'playwright-core';
import { beforeAll, expect, it } from 'vitest';
import { entriesOf, isNewer, REACHED } from '../../newer';
import { address, emptyPage, withGame } from '../game';
import { probe } from '../probe';

/** What the oldest iPhones lack: a whole thing, or one name of it. */
const LACKS = REACHED.flatMap(([owner, table]) =>
  isNewer(table, ['safari_ios'])
    ? [[owner]]
    : entriesOf(table)
        .filter(([name, thing]) => name !== owner && isNewer(thing, ['safari_ios']))
        .map(([name]) => [owner, name.replace('_static', '')]),
);

/** Runs in the page before the game does, and takes that away. */
function growOld(lacks: string[][]): void {
  // Playwright sends this function to the page as text, so it can use nothing from outside but its
  // argument.
  const all = globalThis as unknown as Record<string, { prototype?: object } | undefined>;
  for (const [owner, name] of lacks) {
    // A name may be static or belong to instances, so both the constructor and its prototype are
    // tried, and for Window the global object too. An owner without a name goes as a whole.
    const places = name ? [all[owner], all[owner]?.prototype, owner === 'Window' && all] : [all];
    for (const place of places) if (place) Reflect.deleteProperty(place, name ?? owner);
  }
}

/** Tells the page of a backend, which is all that it needs to offer accounts. */
function offerAccounts(): void {
  const online = { aan: true, supabaseUrl: 'https://127.0.0.1:9', supabaseKey: 'key' };
  const told = document.createElement('meta');
  told.name = 'gk-configuration';
  // What follows "#" in an address is a fragment, so anything added behind it stays out of the
  // JSON.
  told.content = `data:application/json,${JSON.stringify({ online })}#`;
  // An init script runs before the document is parsed, when there may be no head yet.
  document.addEventListener('DOMContentLoaded', () => document.head.append(told));
}

const SLOW = { timeout: 180_000 };
const faults: string[] = [];
let page: Page;

withGame();
beforeAll(async () => {
  page = await emptyPage(probe, { viewport: { width: 844, height: 390 } }, true);
  await page.context().addInitScript(growOld, LACKS);
  await page.context().addInitScript(offerAccounts);
  page.on('pageerror', ({ message }) => faults.push(message));
  // A feature that fails says so, and the game goes on without it.
  page.on('console', (m) => {
    if (/TypeError|ReferenceError/.test(m.text())) faults.push(m.text());
  });
});

it('shows around, offers an account and races on an iPhone of 2015', async () => {
  await page.goto(address('?nointro&taal=en'));
  // Shows that the removal took hold; without this, the test could pass in an unchanged browser.
  expect(await page.evaluate(() => 'checkVisibility' in document.body)).toBe(false);
  await page.locator('#gk-welkom').getByText('Play as a guest').click();
  await page.locator('#gk-tour').getByText('Next').click();
  await page.locator('#gk-tour').getByText('Skip').click();
  await page.locator('#gk-proef-vraag').getByText('To the menu').click();
  await page.locator('#gk-acc-chip').getByText('Sign in').waitFor();

  await page.locator('#btn-naar-circuits').click();
  await page.locator('#c3-start').click();
  await page.waitForSelector('html.race:not(:has(#gk-race-laden))');
  await page.evaluate(() => window.probe.fast());
  const written = () => page.evaluate(() => [...window.probe.texts].join('\n'));
  await expect.poll(written, SLOW).toContain('starting position');
  await page.keyboard.press('Enter');
  // The key stays down, so the car keeps its gas until the film after the race is attached.
  await page.keyboard.down('ArrowUp');
  await page.waitForSelector('#winfilm, #verliesfilm', { state: 'attached' });
  await page.evaluate(() => window.probe.normal());
  await page.keyboard.press('Enter');
  await page.locator('#res-time').waitFor();
  // Checked last, so that faults from the whole way count.
  expect(faults).toEqual([]);
});
