/** Calls to the game's backend, and who the player is there without an account. */
import { chain } from '../core/base/chain';
import { keuze } from '../core/base/settings';
import { store } from '../core/base/storage';
import { gkNetFetch, gkOnlineAan } from './config';

/** Longest wait for a call (ms). */
const WAIT = 8000;
const DEVICE = 'gk-apparaat';
const LONGEST_NAME = 16;

/** A call that the backend refused. */
export class HttpError extends Error {
  readonly status: number;

  constructor(status: number) {
    super(`http ${status}`);
    this.status = status;
  }
}

export interface RestOptions {
  method?: string;
  /** JSON */
  body?: string;
  headers?: Record<string, string>;
  /** it goes on when the page is closed; for short bodies */
  keepalive?: boolean;
}

/** One call to tables and procedures; `token` is an account's, a guest sends the public key. */
export async function restCall(
  path: string,
  { method = 'GET', body, headers, keepalive }: RestOptions,
  token: string | null,
  ms: number,
): Promise<unknown> {
  const online = await gkOnlineAan();
  if (!online) throw new Error('uit');
  const { supabaseUrl, supabaseKey } = online;
  const all = {
    apikey: supabaseKey,
    Authorization: `Bearer ${token ?? supabaseKey}`,
    'Content-Type': 'application/json',
    ...headers,
  };
  const reply = await gkNetFetch(
    `${supabaseUrl}/rest/v1/${path}`,
    { method, body, headers: all, keepalive },
    ms,
  );
  if (!reply.ok) throw new HttpError(reply.status);
  return reply.text ? JSON.parse(reply.text) : null;
}

/**
 * Calls a table, as in "gk_geesten?select=data&limit=1", or a procedure, as in "rpc/gk_top_ronde".
 * Fails with "uit" while the game is offline.
 */
export const gkRest = chain(
  (path: string, options: RestOptions = {}): Promise<unknown> =>
    restCall(path, options, null, WAIT),
);

function newDevice(): string {
  if (crypto.randomUUID) return crypto.randomUUID();
  // Pages without https don't get that one.
  const digits = [...crypto.getRandomValues(new Uint8Array(32))].map((n) => (n & 15).toString(16));
  let i = 0;
  return 'xxxxxxxx-xxxx-4xxx-8xxx-xxxxxxxxxxxx'.replace(/x/g, () => digits[i++]);
}

/** The device's id, which stands for a player without an account. */
export function gkApparaat(): string {
  const kept = store.read(DEVICE);
  if (kept && /^[0-9a-f-]{36}$/.test(kept)) return kept;
  const made = newDevice();
  store.write(DEVICE, made);
  return made;
}

/** A name as the lists take it: no markup, 16 characters, and no half of a sign at the end. */
export const cleanName = (name: string): string =>
  name
    .replace(/[<>\p{Cc}]/gu, '')
    .trim()
    .slice(0, LONGEST_NAME)
    .replace(/[\ud800-\udbff]$/, '');

/** The name under which the player is listed online. */
export const gkSpelerNaam = chain((): string => {
  const name = cleanName(keuze.naam ?? '');
  return name.length >= 2 ? name : `Driver ${gkApparaat().slice(0, 4).toUpperCase()}`;
});
