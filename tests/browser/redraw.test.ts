import { createServer } from 'vite';
import { expect, it } from 'vitest';
import { startChromium } from '../../dev/browser.mjs';
import type { compareRedrawn } from './redrawn';

it('shows every change of what it has drawn before', async () => {
  const server = await createServer({ logLevel: 'error', server: { port: 0, hmr: false } });
  await server.listen();
  const browser = await startChromium();
  try {
    const page = await browser.newPage();
    await page.route('**/leeg', (r) =>
      r.fulfill({ contentType: 'text/html', body: '<!doctype html>' }),
    );
    await page.goto(`${server.resolvedUrls?.local[0]}leeg`);
    const told = await page.evaluate<Awaited<ReturnType<typeof compareRedrawn>>>(
      "import('/tests/browser/redrawn.ts').then((m) => m.compareRedrawn())",
    );
    expect(told).toEqual({ wrong: [], unseen: [] });
  } finally {
    await browser.close();
    await server.close();
  }
});
