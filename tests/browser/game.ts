import { join } from 'node:path';
import type { BrowserContextOptions, Page } from 'playwright-core';
import { preview } from 'vite';
import { afterAll, beforeAll, expect } from 'vitest';
import { newPage, startChromium } from '../../dev/page/browser.mjs';

let server: Awaited<ReturnType<typeof preview>>;
/** What the page did against its own security policy, or asked of the graphics card in vain. */
const violations: string[] = [];
let browser: Awaited<ReturnType<typeof startChromium>>;

/** Serves the built page and starts a browser for the tests of the file that calls this. */
export function withGame(): void {
  beforeAll(async () => {
    server = await preview({
      root: join(import.meta.dirname, '../..'),
      preview: { port: 0, host: '127.0.0.1' },
      logLevel: 'error',
    });
    browser = await startChromium();
  });
  afterAll(async () => {
    expect(violations).toEqual([]);
    await browser?.close();
    await server?.close();
  });
}

export const address = (query = ''): string => (server.resolvedUrls?.local[0] ?? '') + query;

/** For `emptyPage`: menus do without 3D, and drawing it by the processor only slows a test down. */
export const without3D = (): void => {
  const real = HTMLCanvasElement.prototype.getContext;
  HTMLCanvasElement.prototype.getContext = function (this: HTMLCanvasElement, kind: string) {
    return kind.startsWith('webgl') ? null : real.call(this, kind);
  } as typeof real;
};

/**
 * An empty page with a storage of its own; `beforehand` runs in it before the game does. Only a
 * newcomer is shown around.
 */
export async function emptyPage(
  beforehand: () => void,
  options: BrowserContextOptions = {},
  newcomer = false,
): Promise<Page> {
  const page = await newPage(
    browser,
    { viewport: { width: 1280, height: 720 }, ...options },
    newcomer,
  );
  // A busy machine without a graphics card takes its time over a race.
  page.setDefaultTimeout(180_000);
  await page.context().addInitScript(beforehand);
  page.on('console', (m) => {
    if (/Content Security Policy|GL_INVALID/.test(m.text())) violations.push(m.text());
  });
  return page;
}

/** Leaves the film after the maker's logo, as one may at any moment. */
export async function leaveFilm(page: Page): Promise<void> {
  const film = page.locator('.gk-intro-film');
  await film.waitFor();
  // A key that comes at once was still meant for the logo.
  for (; (await film.count()) > 0; await page.waitForTimeout(300))
    await page.keyboard.press('Escape');
}
