/** Browser windows: each has the game's modules to itself, those of one device share its storage. */
import { afterEach, beforeEach, expect, vi } from 'vitest';
import type { CloudScreens } from '../../src/online/cloud';
import { PASSWORD, type Player, server } from '../server/host';

let kept: Map<string, string>;
let devices: Map<string, Map<string, string>>;

/** The device on which the next window opens. */
export function useDevice(name: string): void {
  if (!devices.has(name)) devices.set(name, new Map());
  kept = devices.get(name)!;
  const own = kept;
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => own.get(key) ?? null,
    setItem: (key: string, value: string) => own.set(key, value),
    removeItem: (key: string) => own.delete(key),
    key: (i: number) => [...own.keys()][i] ?? null,
    get length() {
      return own.size;
    },
  });
}

/** What happens to a call whose address holds the text: "fail" before it arrives, or "lose" after. */
export const trouble = new Map<string, 'fail' | 'lose' | 'lose one' | 500>();
/** The paths of all calls, as they were made. */
export const calls: string[] = [];

/** Calls that wait for their answer. */
let underWay = 0;
/**
 * Waits until windows that were left have nothing more to do: what they still wrote would land in the
 * storage of the next one's device.
 */
export async function quiet(): Promise<void> {
  for (let calm = 0; calm < 5; calm++) {
    if (underWay > 0) calm = 0;
    await new Promise((done) => setTimeout(done, 2));
  }
}

/** Gives each test of a file a storage of its own, and a network that can be disturbed. */
export function withWindows(): void {
  const real = globalThis.fetch;
  beforeEach(() => {
    devices = new Map();
    useDevice('first');
    trouble.clear();
    calls.length = 0;
    asked.length = 0;
    answer.next = 'account';
    reload.mockClear();
    vi.stubGlobal('location', { reload });
    vi.stubGlobal('fetch', async (url: string, options: RequestInit) => {
      const path = new URL(url).pathname + new URL(url).search;
      calls.push(path);
      const [part, kind] = [...trouble].find(([part]) => path.includes(part)) ?? [];
      if (part && kind === 'lose one') trouble.delete(part);
      if (kind === 500) return new Response('{}', { status: 500 });
      if (kind === 'fail') throw new TypeError('Failed to fetch');
      underWay++;
      const response = await real(url, options).finally(() => underWay--);
      if (kind === 'lose' || kind === 'lose one') throw new TypeError('Failed to fetch');
      return response;
    });
  });
  afterEach(() => {
    // A closed window does nothing more: its timers would write into the next test's storage.
    for (const account of opened.splice(0)) account.sessie = null;
    vi.unstubAllGlobals();
    vi.useRealTimers();
  });
}

/** The accounts of all windows that a test opened. */
const opened: { sessie: unknown }[] = [];

/** Opens the game in another window, with the session that the last one left. */
export async function openWindow() {
  vi.resetModules();
  const { GK_NET } = await import('../../src/online/config');
  const online = { aan: true, supabaseUrl: server.url, supabaseKey: server.key };
  GK_NET.klaar = Promise.resolve({ online });
  const session = await import('../../src/online/session');
  session.followStored();
  opened.push(session.GK_ACC);
  const profile = await import('../../src/online/profile');
  const admin = await import('../../src/online/admin');
  return { ...session, ...profile, ...admin };
}

/** The stars of account and device, each time that the player was asked which to keep. */
export const asked: number[][] = [];
/** What the player answers then. */
export const answer = { next: 'account' as 'account' | 'device' };
/** What happens while the game waits for the menu. */
export const during = { next: (): void => {} };
const reload = vi.fn();

const screens: CloudScreens = {
  async free() {
    during.next();
    during.next = () => {};
  },
  async choose(account, device) {
    asked.push([account.sterren, device.sterren]);
    return answer.next;
  },
};

/** Loads the game with its saves and wallets on a device, as that device left it. */
export async function load(device: string) {
  await quiet();
  useDevice(device);
  const listener = { addEventListener: () => {} };
  vi.stubGlobal('window', listener);
  vi.stubGlobal('document', listener);
  const nothing = { getItem: () => null, setItem: () => {}, removeItem: () => {} };
  vi.stubGlobal('sessionStorage', nothing);

  const session = await openWindow();
  const cloud = await import('../../src/online/cloud');
  const online = await import('../../src/online/wallet');
  const { bewaarCarriere, C, carriereInit } = await import('../../src/career/career');
  const { bewaarDemo, cosBezit, credits } = await import('../../src/career/wallet');
  carriereInit();
  cloud.startCloud(screens);
  const told: string[] = [];
  online.startWallet({ tell: (text) => told.push(text), redraw: () => {} });
  const game = {
    ...session,
    ...cloud,
    ...online,
    credits,
    cosBezit,
    /** lines that the player read */
    told,
    stars: () => Object.values(C().sterren).reduce((n, v) => n + v, 0),
    /** Wins a star on a circuit. */
    win(circuit: string) {
      C().sterren[`${circuit}|easy`] = 1;
      bewaarCarriere();
      cloud.gkCloudVuil();
    },
    earn(tokens: number) {
      credits.saldo += tokens;
      bewaarDemo();
      cloud.gkCloudVuil();
    },
    /** What follows a sign-in, and each load while signed in. */
    async sync() {
      await cloud.gkCloudSync(screens);
      await online.gk173Sync();
    },
    async signIn({ email }: Player) {
      const path = 'token?grant_type=password';
      session.gkAccZetSessie(await session.gkAuth(path, { body: { email, password: PASSWORD } }));
      await game.sync();
    },
  };
  return game;
}

/** Waits for the game's own reload, then loads it. */
export async function reloaded(device: string) {
  await expect.poll(() => reload.mock.calls.length).toBeGreaterThan(0);
  reload.mockClear();
  const game = await load(device);
  await game.sync();
  return game;
}
