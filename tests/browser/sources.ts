import { createServer } from 'vite';
import { startChromium } from '../../dev/browser.mjs';

/** Answers what a function of a file beside this one says in an empty page of the browser. */
export async function inEmptyPage<Told>(file: string, run: string): Promise<Told> {
  const server = await createServer({ logLevel: 'error', server: { port: 0, hmr: false } });
  await server.listen();
  const browser = await startChromium();
  try {
    const page = await browser.newPage();
    await page.route('**/leeg', (r) =>
      r.fulfill({ contentType: 'text/html', body: '<!doctype html>' }),
    );
    await page.goto(`${server.resolvedUrls?.local[0]}leeg`);
    return await page.evaluate<Told>(`import('/tests/browser/${file}').then((m) => m.${run}())`);
  } finally {
    await browser.close();
    await server.close();
  }
}
