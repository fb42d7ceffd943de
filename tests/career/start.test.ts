import { createHash } from 'node:crypto';
import { beforeEach, describe, expect, it, vi } from 'vitest';

/** A page start on a device that holds these texts: fresh modules, and the storage they write. */
async function begin(inhoud: Record<string, string> = {}) {
  const opslag = new Map(Object.entries(inhoud));
  vi.stubGlobal('localStorage', {
    getItem: (k: string) => opslag.get(k) ?? null,
    setItem: (k: string, v: string) => opslag.set(k, v),
    removeItem: (k: string) => opslag.delete(k),
  });
  vi.resetModules();
  const career = await import('../../src/career/career');
  const wallet = await import('../../src/career/wallet');
  const gems = await import('../../src/career/gems');
  career.carriereInit();
  return { opslag, ...career, ...wallet, ...gems };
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
  ])('keeps %s aside and leaves the wallet alone', async (_, oud) => {
    const s = await begin({ 'gt-carriere': oud, 'tijdrit-demo': wallet });
    expect(s.C().xp).toBe(0);
    expect(s.opslag.get('gt-carriere-reserve')).toBe(oud);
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
        missie: { dag: 'x' },
      }),
      'gk-edel': '{"n":12,"pk":{"gt":40}}',
    });
    s.bewaarCarriere();
    expect(JSON.parse(s.opslag.get('gt-carriere') ?? '')).toMatchObject({
      xp: 0,
      sterren: { 'kust|easy': 3 },
      upg: { motor: 3, turbo: 0, banden: 0, remmen: 0, gewicht: 0 },
      missie: { dag: 'x' },
    });
    expect(s.gkEdel()).toEqual({ n: 12, pk: { gt: 10 }, totaal: 0 });
  });
});

describe('admin settings', () => {
  const stand = '{"multi":5,"carriere":false,"baanItems":false,"pin":"1234"}';

  it('count only for an admin, except for what lies on the road', async () => {
    const s = await begin({ 'gt-beheer': stand });
    expect(s.B()).toMatchObject({ multi: 1, carriere: true, baanItems: false });
    s.isBeheerder.extend('accounts', () => () => true);
    expect(s.B()).toMatchObject({ multi: 5, carriere: false, baanItems: false });
  });

  it('take an old PIN in digits and store only its digest', async () => {
    const s = await begin({ 'gt-beheer': stand });
    s.isBeheerder.extend('accounts', () => () => true);
    expect([s.pinKlopt('1234'), s.pinKlopt('12345'), s.pinKlopt('')]).toEqual([true, false, false]);
    s.bewaarBeheer();
    expect(s.opslag.get('gt-beheer')).not.toContain('1234"');
    expect([s.pinKlopt('1234'), s.pinKlopt('4321')]).toEqual([true, false]);
    expect([s.zetPin('123'), s.zetPin('4321'), s.pinKlopt('4321')]).toEqual([false, true, true]);
  });

  it('digest as everybody else does', async () => {
    const { sha256 } = await import('../../src/career/pin');
    for (const tekst of ['', 'admin-pin:8062', 'é'.repeat(28), 'x'.repeat(64)]) {
      expect(sha256(tekst)).toBe(createHash('sha256').update(tekst).digest('hex'));
    }
  });
});
