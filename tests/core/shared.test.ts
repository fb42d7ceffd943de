import { beforeEach, expect, it, vi } from 'vitest';

/** One device with as many windows of the game as asked for; a save is heard by the others. */
async function openWindows(count: number, content: Record<string, string> = {}) {
  const storage = new Map(Object.entries(content));
  vi.stubGlobal('localStorage', {
    getItem: (k: string) => storage.get(k) ?? null,
    setItem: (k: string, v: string) => storage.set(k, v),
    removeItem: (k: string) => storage.delete(k),
    key: (nr: number) => [...storage.keys()][nr] ?? null,
    get length() {
      return storage.size;
    },
  });
  const windows = [];
  for (let i = 0; i < count; i++) {
    vi.resetModules();
    const career = await import('../../src/career/career');
    const wallet = await import('../../src/career/wallet');
    const gems = await import('../../src/career/gems');
    const { takeInStored } = await import('../../src/core/base/shared');
    const settings = await import('../../src/core/base/settings');
    const { gkHelemaalOpnieuw } = await import('../../src/career/startover');
    career.carriereInit();
    gems.gkEdel();
    windows.push({ ...career, ...wallet, ...gems, ...settings, takeInStored, gkHelemaalOpnieuw });
  }
  return { storage, windows };
}

beforeEach(() => vi.unstubAllGlobals());

it('keeps what two windows earn and buy, in both, without a reload', async () => {
  const { storage, windows } = await openWindows(2);
  const [a, b] = windows;
  for (const [w, bought] of [
    [a, 'velg:mesh'],
    [b, 'auto:hyper'],
  ] as const) {
    w.credits.saldo += 975;
    w.C().xp += 100;
    w.C().wins.easy = (w.C().wins.easy ?? 0) + 1;
    w.C().sterren['kust|easy'] = 3;
    w.bewaarDemo();
    w.bewaarCarriere();
    w.credits.saldo -= 300;
    w.cosBezit.add(bought);
    w.bewaarDemo();
  }
  a.takeInStored('tijdrit-demo');
  a.takeInStored('gt-carriere');
  for (const w of [a, b]) {
    expect(w.credits.saldo).toBe(100 + 2 * 675);
    expect([...w.cosBezit].sort()).toEqual(['auto:hyper', 'velg:mesh']);
    expect(w.C()).toMatchObject({ xp: 200, wins: { easy: 2 }, sterren: { 'kust|easy': 3 } });
  }
  expect(JSON.parse(storage.get('tijdrit-demo') ?? '').saldo).toBe(1450);
});

it('has one set of missions a day, however many windows draw it', async () => {
  const { windows } = await openWindows(2);
  const [a, b] = windows;
  const day = () => ({
    dag: '2026-01-01',
    lijst: ['races', 'wins', 'drifts'].map((id) => ({ id, n: 2 })),
    basis: {},
    geclaimd: [],
    kist: false,
  });
  for (const w of [a, b]) {
    w.C().missie = day();
    w.bewaarCarriere();
  }
  a.takeInStored('gt-carriere');
  for (const w of [a, b]) expect(w.C().missie).toEqual(day());
});

it('takes in what others stored without losing what is not saved yet', async () => {
  const { windows } = await openWindows(2);
  const [a, b] = windows;
  a.credits.saldo += 50;
  a.bewaarDemo();
  b.C().xp += 7;
  a.C().xp += 10;
  a.bewaarCarriere();
  b.takeInStored('gt-carriere');
  expect(b.C().xp).toBe(17);
  b.bewaarCarriere();
  a.takeInStored('gt-carriere');
  expect(a.C().xp).toBe(17);
});

it('writes only the settings that were changed here', async () => {
  const { storage, windows } = await openWindows(2, {
    'tijdrit-keuze': '{"later":[1],"kleur":"#16a34a"}',
  });
  const [a, b] = windows;
  for (const w of [a, b]) w.rememberSaved();
  a.changeSettings({ kleur: '#e11d48' });
  b.changeSettings({ camera: 'ver' });
  expect(JSON.parse(storage.get('tijdrit-keuze') ?? '')).toEqual({
    later: [1],
    kleur: '#e11d48',
    camera: 'ver',
  });
});

it('gives up ghosts before progress when the storage is full, and tells when nothing helps', async () => {
  let room = 2;
  const kept = new Map<string, string>();
  vi.stubGlobal('localStorage', {
    getItem: (k: string) => kept.get(k) ?? null,
    setItem: (k: string, v: string) => {
      if (!kept.has(k) && kept.size >= room) throw new Error('QuotaExceededError');
      kept.set(k, v);
    },
    removeItem: (k: string) => kept.delete(k),
    key: (i: number) => [...kept.keys()][i] ?? null,
    get length() {
      return kept.size;
    },
  });
  vi.resetModules();
  const { store, storageHelp } = await import('../../src/core/base/storage');
  const { dropGhost } = await import('../../src/race/rules/records');
  const tell = vi.fn();
  Object.assign(storageHelp, { makeRoom: dropGhost, tell });
  store.write('mervald-gt-geest-kust', 'x'.repeat(50));
  store.write('tijdrit-demo', 'a');
  store.write('gt-carriere', 'b');
  expect([...kept.keys()]).toEqual(['tijdrit-demo', 'gt-carriere']);
  expect(tell).not.toHaveBeenCalled();
  room = 0;
  store.write('gk-edel', 'c');
  expect(store.read('gk-edel')).toBe('c');
  expect(tell).toHaveBeenCalledTimes(1);
  // A ghost that only this visit remembers takes no room, so it stays.
  store.write('mervald-gt-geest-berg', 'x');
  store.write('gk-edel', 'd');
  expect(store.read('mervald-gt-geest-berg')).toBe('x');
});

it('starts over for good, also while another window still holds the old progress', async () => {
  const { storage, windows } = await openWindows(2, {
    'gt-carriere': '{"versie":1,"xp":900,"wins":{"easy":4}}',
    'tijdrit-demo': '{"saldo":5000,"bezit":["auto:hyper"]}',
    'gk-edel': '{"n":9,"pk":{"gt":2},"totaal":20}',
    'gk222-split-kust': '{"0":12}',
    'gt-flits-w-kust-0': '212',
    'mervald-gt-geest-kust': '{}',
    'gk-v154': '{"welkom":1}',
    'gk-sturen': 'kantel',
  });
  const [a, b] = windows;
  a.gkHelemaalOpnieuw();
  b.bewaarDemo();
  b.bewaarCarriere();
  b.gkEdelBewaar();
  for (const w of [a, b]) {
    expect([w.credits.saldo, w.cosBezit.size]).toEqual([100, 0]);
    expect([w.C().xp, w.C().wins, w.gkEdel().n, w.gkEdel().pk]).toEqual([0, {}, 0, {}]);
  }
  const left = [...storage.keys()].filter((key) => /split|flits|geest|v154|sturen/.test(key));
  expect(left).toEqual(['gk-sturen']);
});
