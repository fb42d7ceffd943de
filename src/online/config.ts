/**
 * The remote configuration: one small file that switches the game's own online features on and says
 * where their backend is. Without it, or where none is named, the game is offline and says nothing.
 */
import { PartList } from '../core/base/parts';
import { isRecord, readJson, store } from '../core/base/storage';

export interface OnlineBlock {
  aan?: unknown;
  /** address of the backend */
  supabaseUrl: string;
  /** its public key */
  supabaseKey: string;
  /** false: no laps are sent and no lists are fetched */
  scorelijst?: unknown;
  /** false: laps are sent without their ghosts */
  geesten?: unknown;
  /** false: it mails no invites */
  uitnodigingen?: unknown;
}

/** As it came from outside: whoever reads a field checks it. */
export interface RemoteConfig {
  online?: unknown;
  /** false: no accounts */
  accounts?: unknown;
  melding?: unknown;
  evenement?: unknown;
  economie?: unknown;
}

const KEY = 'gk-config';
const PATH = '/games/grimmox-korvel.json';
/** Longest wait for the configuration, and for anything else that names no time of its own (ms). */
const CONFIG_WAIT = 5000;
const WAIT = 7000;
/**
 * A wait is so many looks for the reply: while the page itself is busy none pass, and what has come meanwhile
 * is read before the next.
 */
const LOOKS = 5;
/** Who got no answer at all asks again, so long after the last time (ms). */
const AGAIN = [5000, 15_000, 45_000];
/** The addresses ask for a new copy every five minutes (ms). */
const FRESH = 300_000;

/** `cfg` is null until it is known whether there is a configuration; `klaar` is the load. */
export const GK_NET: { cfg: RemoteConfig | null; klaar: Promise<RemoteConfig> | null } = {
  cfg: null,
  klaar: null,
};

/** What follows once that is known. */
export const CONFIG_LOADED = new PartList<RemoteConfig>();

/** Where the configuration lies: on the server that sent this page, else on the maker's sites. */
export function GK_CONFIG_URLS(): string[] {
  const told = globalThis.document?.querySelector<HTMLMetaElement>('meta[name="gk-configuration"]');
  if (told) return [new URL(told.content, document.baseURI).href];
  return [import.meta.env?.VITE_MAKER_URL, import.meta.env?.VITE_RESERVE_URL]
    .filter((site): site is string => typeof site === 'string' && site !== '')
    .map((site) => site.replace(/\/$/, '') + PATH);
}

export interface Reply {
  ok: boolean;
  status: number;
  text: string;
}

/** A request with its whole reply; after `ms` without that it fails. */
export async function gkNetFetch(url: string, options: RequestInit, ms = 0): Promise<Reply> {
  const abort = new AbortController();
  let looks = 0;
  const timer = setInterval(
    () => {
      if (++looks >= LOOKS) abort.abort();
    },
    (ms || WAIT) / LOOKS,
  );
  try {
    const response = await fetch(url, { ...options, signal: abort.signal });
    return { ok: response.ok, status: response.status, text: await response.text() };
  } finally {
    clearInterval(timer);
  }
}

/** Asks one address after the other; null when none has a configuration, or "silence". */
async function fetchConfig(addresses: string[]): Promise<RemoteConfig | 'silence' | null> {
  const slot = `?t=${Math.floor(Date.now() / FRESH)}`;
  let silence = false;
  for (const address of addresses) {
    const reply = await gkNetFetch(address + slot, { cache: 'no-store' }, CONFIG_WAIT).catch(
      () => null,
    );
    // A server that is just starting says so.
    silence ||= !reply || reply.status >= 500;
    try {
      const config: unknown = reply?.ok && JSON.parse(reply.text);
      if (isRecord(config)) return config;
    } catch {
      // the next one
    }
  }
  return silence ? 'silence' : null;
}

/** It is known now what there is. */
function settle(config: RemoteConfig): RemoteConfig {
  GK_NET.cfg = config;
  GK_NET.klaar = Promise.resolve(config);
  CONFIG_LOADED.run(config);
  return config;
}

/** Asks; until an answer comes the game is offline, unless it had one on an earlier visit. */
async function load(tries = AGAIN): Promise<RemoteConfig> {
  const addresses = GK_CONFIG_URLS();
  const config = await fetchConfig(addresses);
  if (config && config !== 'silence') {
    store.write(KEY, JSON.stringify(config));
    return settle(config);
  }
  const kept = addresses.length ? readJson(KEY) : null;
  if (isRecord(kept)) return settle(kept);
  const [wait, ...more] = tries;
  if (!config || !wait) return settle({});
  setTimeout(() => void load(more), wait);
  return {};
}

/** The configuration; it is loaded once a visit, and this never fails. */
export function gkConfig(): Promise<RemoteConfig> {
  GK_NET.klaar ??= load();
  return GK_NET.klaar;
}

/** The parts of an address; null when it isn't one. */
export function readAddress(address: string): URL | null {
  try {
    return new URL(address);
  } catch {
    return null;
  }
}

/** Passwords travel there: by https, or to this machine only. */
function isSafe(address: string): boolean {
  const { protocol, hostname = '' } = readAddress(address) ?? {};
  return (
    protocol === 'https:' ||
    (protocol === 'http:' && ['localhost', '127.0.0.1', '[::1]'].includes(hostname))
  );
}

/** The configuration's online features when they are on, else null. */
export function onlineBlock(config: RemoteConfig | null): OnlineBlock | null {
  const online = config?.online;
  if (!isRecord(online) || online.aan !== true) return null;
  const { supabaseUrl, supabaseKey } = online;
  if (typeof supabaseUrl !== 'string' || typeof supabaseKey !== 'string') return null;
  if (!supabaseKey || !isSafe(supabaseUrl)) return null;
  return { ...online, supabaseUrl: supabaseUrl.replace(/\/$/, ''), supabaseKey };
}

/** The same, once the configuration is there. Every call of the backend asks this first. */
export const gkOnlineAan = async (): Promise<OnlineBlock | null> => onlineBlock(await gkConfig());
