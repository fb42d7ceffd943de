/**
 * Browser windows: each has the game's modules to itself, those of one device share its storage and its
 * locks. What a window does, now or later, happens on its own device; once closed it does nothing more.
 */
import { AsyncLocalStorage } from 'node:async_hooks';
import { afterEach, beforeEach, expect, vi } from 'vitest';
import type { CloudScreens } from '../../src/online/cloud';
import { type Player, server } from '../server/host';

interface Device {
  stored: Map<string, string>;
  /** by name, the end of the queue for a lock */
  locks: Map<string, Promise<unknown>>;
}

interface Page {
  device: Device;
  visit: Map<string, string>;
  hidden: boolean;
  /** closing pages get no more locks, and only calls that outlive them are sent */
  state: 'open' | 'closing' | 'closed';
  /** ends what the page holds */
  gone: Promise<void>;
  end: () => void;
  listeners: [type: string, hear: (event: object) => void][];
  timers: Map<number, { ms: number; run: () => void }>;
  wantsReload: boolean;
  /** bytes of its calls that outlive it and are under way */
  outliving: number;
  /** the player is in a race, or in a window over the menu */
  busy: boolean;
  game?: { reloads(): Promise<boolean> };
}

const inside = new AsyncLocalStorage<Page>();
let devices: Map<string, Device>;
let pages: Page[] = [];
/** What a test itself reads and stores is on this device. */
let outside: Device;

const deviceOf = (name: string): Device => {
  if (!devices.has(name)) devices.set(name, { stored: new Map(), locks: new Map() });
  return devices.get(name)!;
};

/** The device on which the next window opens. */
export function useDevice(name: string): void {
  outside = deviceOf(name);
}

/**
 * What happens to a call whose address holds the text: "fail" before it arrives, "lose" after, or an
 * answer of that status.
 */
export const trouble = new Map<string, 'fail' | 'lose' | 'lose one' | number>();
/** The paths of all calls, as they were made. */
export const calls: string[] = [];

/** So much later than here it is in the windows (ms). */
let ahead = 0;

/** Calls that wait for their answer. */
let underWay = 0;
const turn = (): Promise<void> => new Promise((done) => setImmediate(done));
/** Waits until no window has anything more to do but to wait for the player, or for its timers. */
export async function quiet(): Promise<void> {
  for (let calm = 0; calm < 8; calm++) {
    if (underWay > 0) calm = 0;
    await turn();
  }
}

/** Most that all of a closed page's calls carry (bytes). */
const OUTLIVING = 65_536;

async function send(real: typeof fetch, url: string, options: RequestInit): Promise<Response> {
  const page = inside.getStore();
  const path = new URL(url).pathname + new URL(url).search;
  const never = new Promise<Response>(() => {});
  if (page && page.state !== 'open' && !options.keepalive) return never;
  const bytes = options.keepalive ? Buffer.byteLength(String(options.body ?? '')) : 0;
  if (page && page.outliving + bytes > OUTLIVING) throw new TypeError('Failed to fetch');
  calls.push(path);
  const [part, kind] = [...trouble].find(([part]) => path.includes(part)) ?? [];
  if (part && kind === 'lose one') trouble.delete(part);
  if (typeof kind === 'number') return new Response('{}', { status: kind });
  if (kind === 'fail') throw new TypeError('Failed to fetch');
  underWay++;
  if (page) page.outliving += bytes;
  try {
    const [status, text] = await inside.exit(async () => {
      const response = await real(url, options);
      return [response.status, await response.text()] as const;
    });
    if (page?.state === 'closed') return never;
    if (kind === 'lose' || kind === 'lose one') throw new TypeError('Failed to fetch');
    return new Response(text || null, { status });
  } finally {
    underWay--;
    if (page) page.outliving -= bytes;
  }
}

/** A storage of texts; what a closed page still writes goes nowhere. */
const storageIn = (texts: () => Map<string, string>, tell?: (key: string) => void) => {
  const change = (key: string, work: (all: Map<string, string>) => void): void => {
    if (inside.getStore()?.state === 'closed') return;
    work(texts());
    tell?.(key);
  };
  return {
    getItem: (key: string) => texts().get(key) ?? null,
    setItem: (key: string, value: string) => change(key, (all) => all.set(key, value)),
    removeItem: (key: string) => change(key, (all) => all.delete(key)),
    key: (i: number) => [...texts().keys()][i] ?? null,
    get length() {
      return texts().size;
    },
  };
};

const here = (): Device => inside.getStore()?.device ?? outside;

function hear(page: Page, type: string, event: object = {}): void {
  for (const [name, listener] of page.listeners)
    if (name === type) inside.run(page, () => listener(event));
}

/** The other windows of a device hear what one has stored, a moment later. */
function tellOthers(key: string): void {
  const from = inside.getStore();
  for (const page of pages) {
    if (!from || page === from || page.device !== from.device) continue;
    inside.exit(() => setImmediate(() => page.state === 'open' && hear(page, 'storage', { key })));
  }
}

/** Node has no locks. A page gets one only while it lives, and gives it back when it is gone. */
const locks = {
  request(name: string, work: () => Promise<unknown>): Promise<unknown> {
    const page = inside.getStore()!;
    const { locks } = page.device;
    const held = (locks.get(name) ?? Promise.resolve()).then(async () => {
      await turn();
      return page.state === 'open' ? work() : new Promise(() => {});
    });
    locks.set(name, Promise.race([held.catch(() => {}), page.gone]));
    return held;
  },
};

/** Gives each test of a file devices of its own, and a network that can be disturbed. */
export function withWindows(): void {
  const real = globalThis.fetch;
  const { setTimeout, clearTimeout, setInterval } = globalThis;
  const { now } = Date;
  let timers = 1e9;
  beforeEach(() => {
    devices = new Map();
    useDevice('first');
    ahead = 0;
    trouble.clear();
    calls.length = 0;
    asked.length = 0;
    answer.next = 'account';
    vi.stubGlobal(
      'localStorage',
      storageIn(() => here().stored, tellOthers),
    );
    vi.stubGlobal('navigator', { locks });
    vi.stubGlobal('fetch', (url: string, options: RequestInit) => send(real, url, options));
    vi.spyOn(Date, 'now').mockImplementation(() => now() + (inside.getStore() ? ahead : 0));
    // Time passes in a window when the test says so: see `passTime`.
    vi.stubGlobal('setTimeout', (run: () => void, ms = 0, ...more: []) => {
      const page = inside.getStore();
      if (!page) return setTimeout(run, ms, ...more);
      page.timers.set(++timers, { ms, run });
      return timers;
    });
    vi.stubGlobal('clearTimeout', (timer: number) => {
      for (const page of pages) if (page.timers.delete(timer)) return;
      clearTimeout(timer);
    });
    vi.stubGlobal('setInterval', (run: () => void, ms: number) =>
      inside.getStore() ? 0 : setInterval(run, ms),
    );
  });
  afterEach(() => {
    for (const page of pages) shut(page);
    pages = [];
    vi.unstubAllGlobals();
    vi.restoreAllMocks();
    vi.useRealTimers();
  });
}

function shut(page: Page): void {
  page.state = 'closed';
  page.end();
}

function newPage(device: Device): Page {
  let end = (): void => {};
  const gone = new Promise<void>((done) => {
    end = done;
  });
  const page: Page = {
    device,
    visit: new Map(),
    hidden: false,
    state: 'open',
    gone,
    end,
    listeners: [],
    timers: new Map(),
    wantsReload: false,
    outliving: 0,
    busy: false,
  };
  pages.push(page);
  return page;
}

/** Makes the functions of a window run in it, from wherever they are called. */
function runIn<T extends object>(page: Page, game: T): T {
  const apply = (work: () => unknown, self: unknown, args: []): unknown =>
    inside.run(page, () => Reflect.apply(work, self, args));
  const bound = Object.entries(game).map(([name, value]) => [
    name,
    typeof value === 'function' ? new Proxy(value, { apply }) : value,
  ]);
  return Object.fromEntries(bound) as T;
}

async function modules() {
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

/** Opens the game in another window, with the session that the last one left. */
export async function openWindow() {
  const page = newPage(outside);
  return runIn(page, await inside.run(page, modules));
}

/** The stars of account and device, each time that the player was asked which to keep. */
export const asked: number[][] = [];
type Choice = 'account' | 'device';
/** What the player answers then. */
export const answer: { next: Choice | ((account: number, device: number) => Choice) } = {
  next: 'account',
};

const screensOf = (page: Page): CloudScreens => ({
  isFree: () => !page.busy,
  async free() {
    while (page.busy && page.state === 'open') await turn();
  },
  async choose(account, device) {
    const stars = [account.sterren, device.sterren] as const;
    asked.push([...stars]);
    return typeof answer.next === 'function' ? answer.next(...stars) : answer.next;
  },
});

/** Where the lap lies that the player races. */
export const GHOST = 'mervald-gt-geest-kust';

async function start(page: Page) {
  const session = await modules();
  const cloud = await import('../../src/online/cloud');
  const online = await import('../../src/online/wallet');
  const { dropShelf, forgetAccount, gkCloudMeta } = await import('../../src/online/shelf');
  const { storageHelp, store } = await import('../../src/core/base/storage');
  const { takeInStored } = await import('../../src/core/base/shared');
  const { bewaarCarriere, C, carriereInit } = await import('../../src/career/career');
  const { bewaarDemo, cosBezit, credits } = await import('../../src/career/wallet');
  const { gkEdelBewaar } = await import('../../src/career/gems');
  const { pay } = await import('../../src/career/purchase');
  const { gkHelemaalOpnieuw } = await import('../../src/career/startover');
  carriereInit();
  for (const save of [bewaarDemo, bewaarCarriere, gkEdelBewaar]) {
    save.extend('cloud save', (inner) => () => {
      inner();
      cloud.gkCloudVuil();
    });
  }
  pay.extend('account wallet', (inner) => (purchase) => online.payOnline(purchase, inner));
  session.ACCOUNT_CHANGED.set([{ name: 'whose progress', run: cloud.followAccount }]);
  page.listeners.push([
    'storage',
    ({ key }: { key?: string }) => {
      if (key === session.SESSION_KEY) session.followStored();
      else takeInStored(key ?? null);
    },
  ]);
  cloud.startCloud(screensOf(page));
  storageHelp.makeRoom = dropShelf;
  const told: string[] = [];
  online.startWallet({ tell: (text) => told.push(text), redraw: () => {} });
  cloud.followAccount();
  const game = {
    ...session,
    ...cloud,
    ...online,
    credits,
    cosBezit,
    /** lines that the player read */
    told,
    stars: () => Object.values(C().sterren).reduce((n, v) => n + v, 0),
    /** Wins a star on a circuit, or more. */
    win(circuit: string, stars = 1) {
      C().sterren[`${circuit}|easy`] = stars;
      bewaarCarriere();
    },
    /** The lap that the player races, and a faster one of theirs. */
    ghost: () => store.read(GHOST),
    drive: (lap: string) => store.write(GHOST, lap),
    /** Whether the account that plays has gone on from the guest's progress. */
    began: () => !!gkCloudMeta().began,
    earn(tokens: number) {
      credits.saldo += tokens;
      bewaarDemo();
    },
    buy: (sleutel: string, prijs: number) =>
      pay({ sleutel, prijs, currency: 'tokens', give: () => cosBezit.add(sleutel) }),
    /** What follows a sign-in, and each load while signed in. */
    async sync() {
      await cloud.gkCloudSync();
      await online.gk173Sync();
    },
    async signIn({ id, email, token, refresh }: Player) {
      session.gkAccZetSessie({ access_token: token, refresh_token: refresh, user: { id, email } });
      await game.sync();
    },
    /** The sign-out of the account's window. */
    async signOut() {
      await cloud.sendLast();
      session.gkAccBewaar(null);
    },
    startOver() {
      gkHelemaalOpnieuw();
      cloud.startOverOnline();
      online.walletStartsOver();
    },
    async deleteAccount() {
      const uid = session.gkAccUid()!;
      await session.gkRestAcc('rpc/qj_verwijder_account', { method: 'POST', body: '{}' });
      session.gkAccBewaar(null);
      if (forgetAccount(uid, 0)) return;
      gkHelemaalOpnieuw();
      location.reload();
    },
    /** The player is in a race or reads something; or is back in the menu. */
    setBusy(busy: boolean) {
      page.busy = busy;
    },
    /** Does what the test asks of the game's modules as this window. */
    within: <T>(work: () => T): T => work(),
    isOpen: () => page.state === 'open',
    /** The page is covered, or looked at again. */
    show(visible: boolean) {
      page.hidden = !visible;
      hear(page, 'visibilitychange');
      // An account that couldn't be reached is asked again.
      if (visible && session.gkAccIn() && !cloud.isOwn()) game.sync().catch(() => {});
    },
    /** Who left a page in sight is back, and moves the mouse over it. */
    moveMouse() {
      ahead += 61_000;
      hear(page, 'pointermove');
    },
    /** So much time passes that everything runs that waited for it. */
    passTime() {
      for (const [timer, { run }] of page.timers) {
        page.timers.delete(timer);
        run();
      }
    },
    /** The tab is closed: what it began in this moment still has to come through. */
    async close() {
      page.state = 'closing';
      game.show(false);
      await turn();
      shut(page);
      await quiet();
    },
    /** Whether it is about to load itself anew; it does no more then. */
    async reloads(): Promise<boolean> {
      await quiet();
      for (const { ms, run } of page.timers.values()) if (ms < RELOADS) run();
      if (page.wantsReload) shut(page);
      return page.wantsReload;
    },
  };
  return game;
}

/** The game loads itself anew within this time, and does nothing else so soon (ms). */
const RELOADS = 3000;

export type Game = Awaited<ReturnType<typeof start>>;

async function open(device: Device): Promise<Game> {
  const page = newPage(device);
  const game = runIn(page, await inside.run(page, start, page));
  page.game = game;
  return game;
}

/** Loads the game with its saves and wallets on a device, as that device left it. */
export async function load(device: string): Promise<Game> {
  await quiet();
  useDevice(device);
  const window = {
    addEventListener(type: string, hear: () => void) {
      inside.getStore()?.listeners.push([type, hear]);
    },
    get hidden() {
      return inside.getStore()?.hidden;
    },
  };
  vi.stubGlobal('window', window);
  vi.stubGlobal('document', window);
  vi.stubGlobal(
    'sessionStorage',
    storageIn(() => inside.getStore()!.visit),
  );
  vi.stubGlobal('location', {
    reload() {
      inside.getStore()!.wantsReload = true;
    },
  });
  return open(outside);
}

/** Waits for the game's own reload, then loads it. */
export async function reloaded(device: string): Promise<Game> {
  const page = pages.findLast((page) => page.device === deviceOf(device) && page.state === 'open')!;
  expect(await page.game!.reloads()).toBe(true);
  const game = await load(device);
  await game.sync();
  return game;
}
