import type { Page } from 'playwright-core';
import { createServer } from 'vite';
import { newPage, startChromium } from '../../dev/page/browser.mjs';

/** Serves the sources and answers what a function of a file beside this one says in a page of them. */
async function inPage<Told>(
  file: string,
  run: string,
  open: (page: Page, address: string) => Promise<void>,
): Promise<Told> {
  const server = await createServer({ logLevel: 'error', server: { port: 0, hmr: false } });
  await server.listen();
  const browser = await startChromium();
  try {
    const page = await newPage(browser, { viewport: { width: 844, height: 390 } });
    page.setDefaultTimeout(180_000);
    await open(page, server.resolvedUrls?.local[0] ?? '');
    return await page.evaluate<Told>(`import('/tests/browser/${file}').then((m) => m.${run}())`);
  } finally {
    await browser.close();
    await server.close();
  }
}

export const inEmptyPage = <Told>(file: string, run: string): Promise<Told> =>
  inPage(file, run, async (page, address) => {
    await page.route('**/leeg', (r) =>
      r.fulfill({ contentType: 'text/html', body: '<!doctype html>' }),
    );
    await page.goto(`${address}leeg`);
  });

/** The same beside the game, at its menu; `beforehand` runs there first. */
export const inGamePage = <Told>(
  file: string,
  run: string,
  beforehand: () => void,
): Promise<Told> =>
  inPage(file, run, async (page, address) => {
    await page.addInitScript(beforehand);
    await page.goto(`${address}?nointro&taal=nl`);
    await page.waitForFunction("!document.getElementById('opening')");
  });
