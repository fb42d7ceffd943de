import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { RaceResult } from '../../src/race/rules/finish';

/** The website's functions, played here: what each answers, and what it was asked. */
let answers: Record<string, { status?: number; body?: unknown }>;
let asked: [string, unknown][];

async function onSite() {
  vi.resetModules();
  vi.stubGlobal('window', {
    supabase: {
      createClient: () => ({
        auth: { getSession: async () => ({ data: { session: { access_token: 'token' } } }) },
      }),
    },
  });
  vi.stubEnv('VITE_BACKEND_URL', 'https://site.example');
  vi.stubEnv('VITE_BACKEND_KEY', 'key');
  vi.stubGlobal('fetch', async (url: string, { body }: RequestInit) => {
    const name = url.split('/').at(-1)!;
    asked.push([name, body && JSON.parse(String(body))]);
    const answer = answers[name];
    if (!answer) throw new TypeError('Failed to fetch');
    return new Response(JSON.stringify(answer.body), { status: answer.status ?? 200 });
  });
  (await import('../../src/online/client')).startClient();
  const site = await import('../../src/online/site');
  const { account } = await import('../../src/race/setup/settings');
  const { credits, cosBezit } = await import('../../src/career/wallet');
  const { keuze } = await import('../../src/core/base/settings');
  await site.initUser();
  return { ...site, account, credits, cosBezit, keuze };
}

beforeEach(() => {
  asked = [];
  answers = {
    'gt-sessie': {
      body: {
        circuits: ['kust', 'onbekend'],
        max_pogingen: 3,
        pogingen_deze_maand: 2,
        prijs_circuit: 'duin',
        tokens: 700,
        bezit: ['auto:hyper'],
      },
    },
  };
});
afterEach(() => {
  vi.unstubAllGlobals();
  vi.unstubAllEnvs();
});

it('takes rules, tokens and cars from the site', async () => {
  const { account, credits, cosBezit, siteOpens, siteCircuits, keuze } = await onSite();
  expect([credits.demo, credits.saldo, [...cosBezit]]).toEqual([false, 700, ['auto:hyper']]);
  expect([account.attemptsUsed, siteOpens('kust'), siteOpens('duin')]).toEqual([2, true, false]);
  expect([siteOpens('w-kust'), siteCircuits()?.map(({ id }) => id)]).toEqual([true, ['kust']]);
  keuze.modus = 'officieel';
  keuze.klasse = 'prijs';
  expect([siteOpens('kust'), siteOpens('duin'), siteOpens('w-kust')]).toEqual([false, true, false]);
});

it('starts official races only with the site, and practice always', async () => {
  const { siteAllows, account, keuze, site } = await onSite();
  expect(await siteAllows('kust')).toBe(true);
  keuze.modus = 'officieel';
  keuze.klasse = 'prijs';
  expect([await siteAllows('duin'), site.refused]).toEqual([
    false,
    expect.stringMatching('server'),
  ]);
  answers['gt-start'] = { body: { race_id: 'r1' } };
  expect([await siteAllows('duin'), account.attemptsUsed]).toEqual([true, 3]);
  const calls = asked.length;
  expect([await siteAllows('duin'), asked.length]).toEqual([false, calls]);

  account.attemptsUsed = 0;
  answers['gt-start'] = { status: 403, body: { fout: 'limiet' } };
  expect([await siteAllows('duin'), account.attemptsUsed]).toEqual([false, 3]);
});

it('reports a race once, and takes the balance from the answer', async () => {
  const { siteAllows, siteResult, gtUitslag, credits } = await onSite();
  answers['gt-start'] = { body: { race_id: 'r1' } };
  answers['gt-uitslag'] = { body: { tokens_erbij: 40, nieuw_saldo: 740 } };
  await siteAllows('kust');
  const race = { cars: [{ lapTimes: [31.23456, 30.5] }], path: { laps: 2 } };
  const result = { race, tijd: 61.73456, positie: 1, fastestLap: 30.5 } as unknown as RaceResult;
  await siteResult(result);
  await siteResult(result);
  expect(asked.filter(([name]) => name === 'gt-uitslag')).toEqual([
    [
      'gt-uitslag',
      {
        race_id: 'r1',
        tijd: 61.735,
        positie: 1,
        snelste_ronde: 30.5,
        rondes: 2,
        rondetijden: [31.235, 30.5],
        laatste_ronde_snelst: true,
      },
    ],
  ]);
  expect([credits.saldo, gtUitslag.tekst]).toEqual([740, expect.stringContaining('+40')]);
});

it('buys with the site’s tokens', async () => {
  const { paySite, credits } = await onSite();
  const give = vi.fn();
  const buy = () =>
    paySite({ sleutel: 'velg:mesh', prijs: 100, currency: 'tokens', give }, async () => true);
  expect(await buy()).toBe(false);
  answers['gt-koop'] = { status: 400, body: { fout: 'saldo' } };
  expect(await buy()).toBe(false);
  answers['gt-koop'] = { body: { nieuw_saldo: 600 } };
  expect([await buy(), credits.saldo]).toEqual([true, 600]);
  answers['gt-koop'] = { status: 409, body: { fout: 'al_bezit' } };
  expect([await buy(), give.mock.calls.length]).toEqual([true, 2]);
});
