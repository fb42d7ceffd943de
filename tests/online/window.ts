/** Browser windows of one player: each has the game's modules to itself, all share the storage. */
import { afterEach, beforeEach, vi } from 'vitest';
import { server } from '../server/host';

let kept: Map<string, string>;

/** What happens to a call whose address holds the text: "fail" before it arrives, or "lose" after. */
export const trouble = new Map<string, 'fail' | 'lose' | 500>();
/** The paths of all calls, as they were made. */
export const calls: string[] = [];

/** Gives each test of a file a storage of its own, and a network that can be disturbed. */
export function withWindows(): void {
  const real = globalThis.fetch;
  beforeEach(() => {
    kept = new Map();
    vi.stubGlobal('localStorage', {
      getItem: (key: string) => kept.get(key) ?? null,
      setItem: (key: string, value: string) => kept.set(key, value),
      removeItem: (key: string) => kept.delete(key),
    });
    trouble.clear();
    calls.length = 0;
    vi.stubGlobal('fetch', async (url: string, options: RequestInit) => {
      const path = new URL(url).pathname + new URL(url).search;
      calls.push(path);
      const kind = [...trouble].find(([part]) => path.includes(part))?.[1];
      if (kind === 500) return new Response('{}', { status: 500 });
      if (kind === 'fail') throw new TypeError('Failed to fetch');
      const response = await real(url, options);
      if (kind === 'lose') throw new TypeError('Failed to fetch');
      return response;
    });
  });
  afterEach(() => {
    vi.unstubAllGlobals();
    vi.useRealTimers();
  });
}

/** Opens the game in another window, with the session that the last one left. */
export async function openWindow() {
  vi.resetModules();
  const { GK_NET } = await import('../../src/online/config');
  const online = { aan: true, supabaseUrl: server.url, supabaseKey: server.key };
  GK_NET.klaar = Promise.resolve({ online });
  const session = await import('../../src/online/session');
  session.followStored();
  const profile = await import('../../src/online/profile');
  const admin = await import('../../src/online/admin');
  return { ...session, ...profile, ...admin };
}
