import { execFileSync } from 'node:child_process';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Page, Route } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { newPlayer, server, withServer } from '../server/host';
import { emptyPage, withGame, without3D } from './game';

/** The maker's website with its own build of the game, and the hosted service: both are played here. */
const SITE = 'https://maker.example';
const BACKEND = 'https://backend.example';
const folder = mkdtempSync(join(tmpdir(), 'racer-site-'));
let page: Page;

withGame();
withServer({}, folder);
beforeAll(() => {
  execFileSync('npx', ['vite', 'build', '--outDir', folder, '--emptyOutDir', '--logLevel=error'], {
    cwd: join(import.meta.dirname, '../..'),
    env: { ...process.env, NODE_ENV: 'production', VITE_MAKER_URL: SITE },
    shell: process.platform === 'win32',
  });
});
beforeAll(async () => {
  page = await emptyPage(without3D);
});
afterAll(async () => {
  // Before the server ends, which answers the page's last calls.
  await page?.context().unrouteAll({ behavior: 'ignoreErrors' });
  await page?.context().close();
  rmSync(folder, { recursive: true, force: true });
});

/** Passes a call on to the real server; `change` writes over its answer. */
async function pass(route: Route, change: (answer: string) => string): Promise<void> {
  const request = route.request();
  const { pathname, search } = new URL(request.url());
  const response = await route.fetch({ url: server.url + pathname + search });
  const changed = /html|json/.test(response.headers()['content-type'] ?? '');
  await route.fulfill({ response, body: changed ? change(await response.text()) : undefined });
}

async function playGoogle(): Promise<void> {
  const { token, refresh } = await newPlayer('sanne@example.com');
  const context = page.context();
  await context.route(`${SITE}/**`, (route) =>
    pass(route, (answer) =>
      answer.replace(/<meta name="gk-configuration".*?>/, '').replace(server.url, BACKEND),
    ),
  );
  await context.route(`${BACKEND}/**`, (route) => {
    const { pathname, searchParams } = new URL(route.request().url());
    if (!pathname.endsWith('/authorize')) {
      return pass(route, (answer) => answer.replace('"provider":"email"', '"provider":"google"'));
    }
    const back = `${searchParams.get('redirect_to')}#access_token=${token}&refresh_token=${refresh}`;
    return route.fulfill({ contentType: 'text/html', body: `<a href="${back}">Sanne</a>` });
  });
}

it('signs in with Google, and asks a new player for name and age', async () => {
  await playGoogle();
  await page.goto(`${SITE}/?nointro&taal=en`);
  await page.locator('#gk-acc-chip').click();
  await page.locator('.acc-google').click();
  await page.getByRole('link', { name: 'Sanne' }).click();
  await page.locator('#gk-acc-naam').fill('Sanne');
  await page.locator('#gk-acc [role=radio]').first().click();
  await page.locator('.acc-doe button').click();

  await page.locator('#gk-acc-feest').filter({ hasText: 'Sanne' }).click();
  expect(page.url()).toBe(`${SITE}/`);
  await page.locator('#gk-acc-chip').click();
  expect(await page.locator('.acc-inhoud p').first().textContent()).toBe(
    'sanne@example.com · Google',
  );
});
