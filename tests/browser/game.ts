import { join } from 'node:path';
import type { BrowserContextOptions, Page } from 'playwright-core';
import { preview } from 'vite';
import { afterAll, beforeAll } from 'vitest';
import { newPage, startChromium } from '../../dev/browser.mjs';

let server: Awaited<ReturnType<typeof preview>>;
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
    await browser?.close();
    await server?.close();
  });
}

export const address = (query = ''): string => (server.resolvedUrls?.local[0] ?? '') + query;

/** An empty page with a storage of its own; `beforehand` runs in it before the game does. */
export async function emptyPage(
  beforehand: () => void,
  options: BrowserContextOptions = {},
): Promise<Page> {
  const page = await newPage(browser, {
    viewport: { width: 1280, height: 720 },
    ...options,
  });
  await page.context().addInitScript(beforehand);
  return page;
}
