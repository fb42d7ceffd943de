// Takes a picture of a development scene or of the real page:
//   node dev/shot.mjs --scene theme --query 'theme=avond' --out /tmp/avond.png
//   node dev/shot.mjs --page '/?taal=en' --size 390x844 --eval 'document.title' --out /tmp/menu.png
// --wait: milliseconds before the picture; --eval: script to run before it, its result is printed.
// --eval may be given more than once, with a picture after each when --out has a %d.
import { mkdirSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { parseArgs } from 'node:util';
import { createServer } from 'vite';
import { newPage, startChromium } from './page/browser.mjs';

const { values: v } = parseArgs({
  options: {
    scene: { type: 'string' },
    page: { type: 'string' },
    query: { type: 'string', default: '' },
    out: { type: 'string', default: '/tmp/shot.png' },
    size: { type: 'string', default: '1280x720' },
    wait: { type: 'string', default: '0' },
    eval: { type: 'string', multiple: true, default: [] },
    touch: { type: 'boolean', default: false },
  },
});

const server = await createServer({
  root: join(import.meta.dirname, '..'),
  cacheDir: join(tmpdir(), `racer-vite-${process.pid % 16}`),
  server: { port: 0, host: '127.0.0.1', hmr: false, watch: null },
  optimizeDeps: { include: ['three'] },
  logLevel: 'error',
});
await server.listen();
const basis = `http://127.0.0.1:${server.httpServer.address().port}`;
const address = v.page ? basis + v.page : `${basis}/dev/scene.html?scene=${v.scene}&${v.query}`;
const browser = await startChromium();
try {
  const [width, height] = v.size.split('x').map(Number);
  const page = await newPage(browser, {
    viewport: { width, height },
    hasTouch: v.touch,
    isMobile: v.touch,
  });
  page.on('console', (m) => {
    if (['error', 'warning'].includes(m.type())) console.log(`[${m.type()}]`, m.text());
  });
  page.on('pageerror', (e) => console.log('[pageerror]', e.stack ?? e.message));
  await page.goto(address);
  if (v.scene) await page.waitForFunction('window.__ready', null, { timeout: 180000 });
  const picture = async (nr) => {
    await page.waitForTimeout(Number(v.wait));
    const pad = v.out.replace('%d', nr);
    mkdirSync(dirname(pad), { recursive: true });
    await page.screenshot({ path: pad });
    console.log(pad);
  };
  if (v.eval.length === 0) await picture(0);
  for (const [nr, code] of v.eval.entries()) {
    console.log(await page.evaluate(code));
    if (v.out.includes('%d') || nr === v.eval.length - 1) await picture(nr);
  }
} finally {
  await browser.close();
  await server.close();
}
