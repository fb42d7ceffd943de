import { createHash } from 'node:crypto';
import { beforeEach, describe, expect, it, vi } from 'vitest';

/** A page start on a device that holds these texts: fresh modules, and the storage they write. */
async function begin(content: Record<string, string> = {}) {
  const storage = new Map(Object.entries(content));
  vi.stubGlobal('localStorage', {
    getItem: (k: string) => storage.get(k) ?? null,
    setItem: (k: string, v: string) => storage.set(k, v),
    removeItem: (k: string) => storage.delete(k),
  });
  vi.resetModules();
  const career = await import('../../src/career/career');
  const wallet = await import('../../src/career/wallet');
  const gems = await import('../../src/career/gems');
  career.carriereInit();
  return { opslag: storage, ...career, ...wallet, ...gems };
}

beforeEach(() => vi.unstubAllGlobals());

describe('the first start', () => {
  it('gives 100 tokens and a new career, and stores both', async () => {
    const s = await begin();
    expect(s.opslag.get('tijdrit-demo')).toBe('{"saldo":100,"bezit":[]}');
    expect(JSON.parse(s.opslag.get('gt-carriere') ?? '')).toEqual(s.nieuweCarriere());
    expect(s.gkEdel()).toEqual({ n: 0, pk: {}, totaal: 0 });
  });

  it('gives them also when something asks for the career before anything is loaded', async () => {
    vi.resetModules();
    const { C } = await import('../../src/career/career');
    const { credits } = await import('../../src/career/wallet');
    C();
    expect(credits.saldo).toBe(100);
  });
});

describe('what was stored', () => {
  const wallet = '{"saldo":250,"bezit":["finish:chroom"]}';

  it.each([
    ['a newer career', '{"versie":2,"xp":900}'],
    ['a broken career', '{"versie":1,"xp":9'],
  ])('keeps %s aside and leaves the wallet alone', async (_, old) => {
    const s = await begin({ 'gt-carriere': old, 'tijdrit-demo': wallet });
    expect(s.C().xp).toBe(0);
    expect(s.opslag.get('gt-carriere-reserve')).toBe(old);
    expect(s.credits.saldo).toBe(250);
    expect([...s.cosBezit]).toEqual(['finish:chroom']);
  });

  it('keeps a broken wallet and a broken gem record aside', async () => {
    const s = await begin({ 'gt-carriere': '{"versie":1}', 'tijdrit-demo': '{', 'gk-edel': '[5]' });
    s.bewaarDemo();
    s.gkEdelBewaar();
    expect(s.credits.saldo).toBe(400);
    expect(s.opslag.get('tijdrit-demo-reserve')).toBe('{');
    expect(s.opslag.get('gk-edel-reserve')).toBe('[5]');
  });

  it('checks the fields it knows and passes on those it does not', async () => {
    const s = await begin({
      'gt-carriere': JSON.stringify({
        versie: 1,
        xp: 'veel',
        sterren: { 'kust|easy': 3, 'duin|easy': 'x' },
        upg: { motor: 3 },
        iets: { dag: 'x' },
      }),
      'gk-edel': '{"n":12,"pk":{"gt":40}}',
    });
    s.bewaarCarriere();
    expect(JSON.parse(s.opslag.get('gt-carriere') ?? '')).toMatchObject({
      xp: 0,
      sterren: { 'kust|easy': 3 },
      upg: { motor: 3, turbo: 0, banden: 0, remmen: 0, gewicht: 0 },
      iets: { dag: 'x' },
    });
    expect(s.gkEdel()).toEqual({ n: 12, pk: { gt: 10 }, totaal: 0 });
  });
});

describe('admin settings', () => {
  const stand = '{"multi":5,"carriere":false,"baanItems":false,"pin":"1234"}';

  it('count only for an admin, except for what lies on the road', async () => {
    const s = await begin({ 'gt-beheer': stand });
    expect(s.B()).toMatchObject({ multi: 1, carriere: true, baanItems: false });
    s.isAdmin.extend('accounts', () => () => true);
    expect(s.B()).toMatchObject({ multi: 5, carriere: false, baanItems: false });
  });

  it('draws a damaged day of missions anew', async () => {
    const { vandaag } = await import('../../src/career/career');
    const missie = { dag: vandaag(), lijst: [{ id: 'races', n: 2 }, { id: 5 }], geclaimd: [] };
    await begin({ 'gt-carriere': JSON.stringify({ versie: 1, missie }) });
    const { missionList } = await import('../../src/career/missions');
    expect(missionList()).toHaveLength(3);
  });

  it('take an old PIN in digits and store only its digest', async () => {
    const s = await begin({ 'gt-beheer': stand });
    s.isAdmin.extend('accounts', () => () => true);
    expect([s.pinMatches('1234'), s.pinMatches('12345'), s.pinMatches('')]).toEqual([
      true,
      false,
      false,
    ]);
    s.bewaarBeheer();
    expect(s.opslag.get('gt-beheer')).not.toContain('1234"');
    expect([s.pinMatches('1234'), s.pinMatches('4321')]).toEqual([true, false]);
    expect([s.setPin('123'), s.setPin('4321'), s.pinMatches('4321')]).toEqual([false, true, true]);
  });

  it('digest as everybody else does', async () => {
    const { sha256 } = await import('../../src/career/pin');
    for (const text of ['', 'admin-pin:8062', 'é'.repeat(28), 'x'.repeat(64)]) {
      expect(sha256(text)).toBe(createHash('sha256').update(text).digest('hex'));
    }
  });
});
