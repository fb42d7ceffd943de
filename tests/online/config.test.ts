/*
 * Tests the online configuration against sites that exist only as a stubbed fetch. The page helper
 * resets the module registry, installs a fetch that answers by origin and logs each URL in the
 * shared asked list, then imports the module anew. The localStorage stub is made once per test, so
 * two calls of page within a test act as two visits on the same device. The last test swaps the
 * stub for a real local server, because it is about how a reply arrives.
 */
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';

const FIRST = 'https://maker.example';
const SECOND = 'https://reserve.example';
const online = { aan: true, supabaseUrl: 'https://backend.example/', supabaseKey: 'key' };

let asked: string[];

/** The game on a new page; the sites answer with a text, or not at all. */
async function page(answers: Record<string, string>) {
  // Without the reset the import below would return the module already loaded, along with whatever
  // it remembers of an earlier visit.
  vi.resetModules();
  asked = [];
  vi.stubGlobal('fetch', async (url: string) => {
    asked.push(url);
    const answer = answers[new URL(url).origin];
    // A real fetch also rejects with a TypeError when it gets no connection.
    if (answer === undefined) throw new TypeError('Failed to fetch');
    return new Response(answer);
  });
  const { gkConfig, gkOnlineAan, gkNetFetch } = await import('../../src/online/config');
  return { gkConfig, gkOnlineAan, gkNetFetch };
}

beforeEach(() => {
  // One address ends in a slash and the other doesn't; the URLs expected below have a single slash
  // either way.
  vi.stubEnv('VITE_MAKER_URL', `${FIRST}/`);
  vi.stubEnv('VITE_RESERVE_URL', SECOND);
  const kept = new Map<string, string>();
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => kept.get(key) ?? null,
    setItem: (key: string, value: string) => kept.set(key, value),
  });
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.unstubAllEnvs();
});

it('asks the second site when the first fails, and keeps the answer for days without a network', async () => {
  const first = await page({ [FIRST]: '<html>', [SECOND]: JSON.stringify({ online }) });
  // Two calls at once share one round of requests: both get the same object, and asked holds two
  // URLs, not four.
  const [one, two] = await Promise.all([first.gkConfig(), first.gkConfig()]);
  expect(one).toBe(two);
  expect(asked.map((url) => url.replace(/\d+$/, ''))).toEqual([
    `${FIRST}/games/grimmox-korvel.json?t=`,
    `${SECOND}/games/grimmox-korvel.json?t=`,
  ]);
  // Both sites are silent now, so the answer can only come from localStorage. The backend address
  // comes back without its last slash.
  const later = await page({});
  expect(await later.gkOnlineAan()).toMatchObject({ supabaseUrl: 'https://backend.example' });

  // Without any address nothing is asked, and the answer still held in localStorage doesn't count
  // either.
  vi.stubEnv('VITE_MAKER_URL', '');
  vi.stubEnv('VITE_RESERVE_URL', '');
  const plain = await page({});
  expect(await plain.gkOnlineAan()).toBeNull();
  expect(asked).toEqual([]);
});

it.each([
  ['no record', 'null'],
  ['a list', '[{}]'],
  ['no online features', '{"online":"yes"}'],
  ['features that are off', { ...online, aan: 'true' }],
  ['an empty key', { ...online, supabaseKey: '' }],
  ['a key that is no text', { ...online, supabaseKey: {} }],
  ['a backend without https', { ...online, supabaseUrl: 'http://backend.example' }],
  [
    'a backend that only begins like this machine',
    { ...online, supabaseUrl: 'http://localhost.evil.example' },
  ],
  ['a backend that is a script', { ...online, supabaseUrl: 'javascript:alert(1)' }],
])('stays offline with %s', async (_, answer) => {
  const text = typeof answer === 'string' ? answer : JSON.stringify({ online: answer });
  // The second site has no answer here, so it can't supply a good configuration in place of the
  // wrong one.
  const { gkOnlineAan } = await page({ [FIRST]: text });
  expect(await gkOnlineAan()).toBeNull();
});

it('asks again after silence, and not after an answer', async () => {
  vi.useFakeTimers();
  const { gkConfig, gkOnlineAan } = await page({});
  await gkConfig();
  expect([await gkOnlineAan(), asked.length]).toEqual([null, 2]);
  const answers: Record<string, string> = {
    [FIRST]: 'closed',
    [SECOND]: JSON.stringify({ online }),
  };
  // Only fetch is replaced; the module stays loaded and remembers its failed attempt. After
  // 300,000 ms, five minutes, it asks both sites again, which brings the count from 2 to 4.
  vi.stubGlobal('fetch', async (url: string) => {
    asked.push(url);
    return new Response(answers[new URL(url).origin]);
  });
  await vi.advanceTimersByTimeAsync(300_000);
  expect([(await gkOnlineAan())?.supabaseKey, asked.length]).toEqual(['key', 4]);

  // A page that is no JSON is still an answer, so after the same five minutes the count stays at
  // 2.
  const closed = await page({ [FIRST]: '<html>', [SECOND]: '<html>' });
  await closed.gkConfig();
  await vi.advanceTimersByTimeAsync(300_000);
  expect(asked.length).toBe(2);
});

it('gives up a reply that stops halfway, but not one that comes while the page is busy', async () => {
  const { gkNetFetch } = await page({});
  // Brings back the real fetch, which the local server needs.
  vi.unstubAllGlobals();
  const server = createServer(({ url }, response) => {
    // For /half the body is begun and never ended, so only the limit of 200 ms can finish that
    // request.
    response.write('{"half":');
    if (url === '/whole') response.end('1}');
  });
  await new Promise<void>((done) => server.listen(0, '127.0.0.1', done));
  const address = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
  await expect(gkNetFetch(`${address}/half`, {}, 200)).rejects.toThrow('abort');
  const reply = gkNetFetch(`${address}/whole`, {}, 2000);
  // Blocks the event loop for 2100 ms, past the limit of 2000. The timer is overdue by the time
  // the reply can be read, yet the reply must win.
  for (const begin = Date.now(); Date.now() < begin + 2100; );
  expect((await reply).text).toBe('{"half":1}');
  // The connection of /half is still open and would keep the server from closing.
  server.closeAllConnections();
  server.close();
});
