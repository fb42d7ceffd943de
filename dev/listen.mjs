// Records the game's own sound of a short drive into a file, without loudspeakers:
//   node dev/listen.mjs --type gt --out /tmp/gt.wav [--music circuit-dag] [--seconds 32] [--place gp-spa] [--still] [--even]
//   node dev/listen.mjs --sounds klik,koop,winnaar --out /tmp/ui.wav
import { writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { parseArgs } from 'node:util';
import { createServer } from 'vite';
import { wavHeader } from '../assets/sound-tools.mjs';
import { startChromium } from './page/browser.mjs';

const { values: v } = parseArgs({
  options: {
    type: { type: 'string', default: 'gt' },
    music: { type: 'string' },
    sounds: { type: 'string' },
    place: { type: 'string' },
    still: { type: 'boolean' },
    even: { type: 'boolean' },
    seconds: { type: 'string', default: '32' },
    out: { type: 'string', default: join(tmpdir(), 'drive.wav') },
  },
});

/**
 * Port 0 lets the system pick a free port, so several runs can stand side by side. The cache lies
 * outside the tree, in one of sixteen folders: process 35 gets racer-vite-3.
 */
const server = await createServer({
  root: join(import.meta.dirname, '..'),
  cacheDir: join(tmpdir(), `racer-vite-${process.pid % 16}`),
  server: { port: 0, host: '127.0.0.1', hmr: false, watch: null },
  logLevel: 'error',
});
await server.listen();
const basis = `http://127.0.0.1:${server.httpServer.address().port}`;
const browser = await startChromium();
try {
  const page = await browser.newPage();
  page.on('console', (m) => console.log(`[${m.type()}]`, m.text()));
  // The answer comes from here and not from the server, so the game doesn't start by itself, yet
  // the page has the server's origin and can import its modules.
  await page.route('**/leeg', (r) =>
    r.fulfill({ contentType: 'text/html', body: '<!doctype html>' }),
  );
  await page.goto(`${basis}/leeg`);
  const sounds = v.sounds?.split(',');
  // With a list of sounds its length is the duration and --seconds has no say: klik,koop,winnaar
  // gives 3.
  const wish = {
    type: v.type,
    duur: sounds?.length ?? Number(v.seconds),
    slot: v.music,
    klanken: sounds,
    place: v.place,
    still: v.still,
    even: v.even,
  };
  // Runs in the browser, where the server turns the TypeScript into something it can load. Only
  // plain data crosses over, hence the sound comes back as base64 text.
  const tape = await page.evaluate(async (w) => {
    const { record } = await import('/dev/sound/record.ts');
    return record(w);
  }, wish);
  const data = Buffer.from(tape, 'base64');
  writeFileSync(v.out, Buffer.concat([wavHeader(data.length, 2, 48000), data]));
  console.log(v.out);
} finally {
  await browser.close();
  await server.close();
}
