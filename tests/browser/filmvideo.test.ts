/*
 * Serves the sources with Vite, lets a real browser play the pair of films from filmpair.ts, and
 * checks the playback rates, the jump and the visibility that it reports.
 */
import { createServer } from 'vite';
import { expect, it } from 'vitest';
import { startChromium } from '../../dev/browser.mjs';
import type { playShortPair } from './filmpair';

it('keeps a recorded picture to the clock of the film, and gives way when it breaks off', async () => {
  const server = await createServer({ logLevel: 'error', server: { port: 0, hmr: false } });
  await server.listen();
  const browser = await startChromium();
  try {
    const page = await browser.newPage();
    // An empty page under the server's own address, so that the import below comes from the same
    // origin.
    await page.route('**/leeg', (r) =>
      r.fulfill({ contentType: 'text/html', body: '<!doctype html>' }),
    );
    await page.goto(`${server.resolvedUrls?.local[0]}leeg`);
    // Passed as text, so that the browser does the import itself and Vite hands it the TypeScript
    // as JavaScript.
    const told = await page.evaluate<Awaited<ReturnType<typeof playShortPair>>>(
      "import('/tests/browser/filmpair.ts').then((m) => m.playShortPair())",
    );
    expect(told).toMatchObject({ placed: true, close: 1, shown: ['hidden', 'visible'], left: 0 });
    expect(told.behind).toBeCloseTo(1.08, 2);
    expect(told.jumped).toBeGreaterThan(0.55);
  } finally {
    await browser.close();
    await server.close();
  }
});
