import { existsSync, readFileSync } from 'node:fs';
import { deflateRawSync } from 'node:zlib';
import { beforeAll, expect, it } from 'vitest';
import { call, newPlayer, withServer } from './host';

withServer();

let token: string;
beforeAll(async () => {
  token = (await newPlayer()).token;
});

/** What this thread has worked, however busy the machine is (ns). The system notes it when it pauses. */
const SPENT = '/proc/thread-self/schedstat';
async function spent(): Promise<number> {
  await new Promise((done) => setTimeout(done, 2));
  return Number(readFileSync(SPENT, 'utf8').split(' ')[0]);
}

let places = 0;
/** What a call costs the thread that everybody needs, its caller's part among it. */
async function costOf(path: string, body: string): Promise<number> {
  const costs: number[] = [];
  for (let i = 0; i < 8; i++) {
    const before = await spent();
    await call(path, body, {
      place: `10.9.0.${places++}`,
      ...(path.includes('saves') && { token }),
    });
    costs.push((await spent()) - before);
  }
  return Math.min(...costs);
}

const PASSWORDS = 'auth/v1/token?grant_type=password';
const INVITES = 'functions/v1/uitnodiging';
const email = 'ada@example.com';

/** A code of nearly the greatest length that unpacks to as much as it can. */
function longCode(): string {
  let seed = 1;
  const noise = Uint8Array.from({ length: 138_000 }, () => (seed = (seed * 48271) % 2147483647));
  return `GT1${deflateRawSync(Buffer.concat([noise, Buffer.alloc(2e6)])).toString('base64url')}`;
}

it.skipIf(!existsSync(SPENT)).each<[string, string, string]>([
  [
    'a password of marks alone',
    PASSWORDS,
    JSON.stringify({ email, password: '\u0301\u0323'.repeat(6e4) }),
  ],
  ['a million brackets', 'rest/v1/cloud_saves', '['.repeat(1e6)],
  [
    'many short fields',
    'rest/v1/rpc/gk_top_ronde',
    `{${Array.from({ length: 3000 }, (_, i) => `"${i}":0`)}}`,
  ],
  ['an invitation that unpacks to much', INVITES, JSON.stringify({ email, code: longCode() })],
])('reads %s about as quickly as ordinary text', async (_, path, body) => {
  const ordinary = JSON.stringify({ email, text: '' });
  const words = 'cornering at speed '.repeat(body.length / 19);
  const text = JSON.stringify({ email, text: words.slice(0, body.length - ordinary.length) });
  expect(await costOf(path, body)).toBeLessThan(5 * (await costOf(path, text)));
});
