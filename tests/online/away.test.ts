import { afterEach, expect, it, vi } from 'vitest';
import { gkAccGoogleKan, gkAccTerugUrl, rememberMail, wasAskedFor } from '../../src/online/away';

afterEach(() => {
  vi.unstubAllGlobals();
  vi.unstubAllEnvs();
});

it.each([
  ['https://maker.example/spelen/', true],
  ['https://play.maker.example/', true],
  ['https://reserve.example/', true],
  ['https://www.reserve.example/', false],
  ['http://maker.example/', false],
  ['https://evil-maker.example/', false],
  ['https://maker.example.evil.example/', false],
])('on %s Google can sign in: %s', (address, can) => {
  vi.stubEnv('VITE_MAKER_URL', 'https://maker.example/');
  vi.stubEnv('VITE_RESERVE_URL', 'https://reserve.example');
  vi.stubGlobal('window', {});
  vi.stubGlobal('location', new URL(`${address}?taal=de#x`));
  expect(gkAccGoogleKan()).toBe(can);
  expect(gkAccTerugUrl()).toBe(address);
});

it('knows a return that was asked for here, once', () => {
  const own = { id: '1', email: 'ada@example.com', provider: 'email' };
  expect(wasAskedFor(own)).toBe(false);
  rememberMail('Ada@example.com');
  expect(wasAskedFor(own)).toBe(true);
  expect(wasAskedFor(own)).toBe(false);
  rememberMail('ada@example.com');
  expect(wasAskedFor({ ...own, email: 'eve@example.com', provider: 'google' })).toBe(false);
});
