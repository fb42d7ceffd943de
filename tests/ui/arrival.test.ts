import { expect, it } from 'vitest';
import { maakClient } from '../../src/online/client';
import { type Aankomst, beginVanzelf } from '../../src/ui/pageboot';

const NIEUW: Aankomst = {
  app: false,
  zoek: '',
  hash: '',
  verwijzer: '',
  adres: 'https://race.example/game.html',
  aangeraakt: false,
  snelmenu: false,
};

it.each<[string, Partial<Aankomst>, boolean]>([
  ['a first visit', {}, false],
  ['a link from another page of the site', { verwijzer: 'https://race.example/garage' }, true],
  ['the same page again', { verwijzer: 'https://race.example/game.html?x=1' }, false],
  ['a link from elsewhere', { verwijzer: 'https://other.example/' }, false],
  ['the way back from signing in', { hash: '#access_token=a' }, true],
  ['the way back, while debugging', { hash: '#access_token=a', zoek: '?debug' }, false],
  ['a click already made', { aangeraakt: true }, true],
  ['a click already made, in the app', { aangeraakt: true, app: true }, false],
])('begins by itself for %s: %s', (_, deel, vanzelf) =>
  expect(beginVanzelf({ ...NIEUW, ...deel })).toBe(vanzelf),
);

it('answers every query with nothing where no backend is built in', async () => {
  const { client, echt } = maakClient({ url: '', anonKey: '' }, undefined);
  expect(echt).toBe(false);
  expect(await client.auth.getSession()).toEqual({ data: { session: null } });
  expect(await client.from('t').select('*').eq('a', 1).single()).toEqual({
    data: null,
    error: null,
    count: 0,
  });
});

it('stays offline when the real client cannot be made', () => {
  const stuk = {
    createClient: () => {
      throw new Error('no');
    },
  };
  const vul = maakClient({ url: 'https://a.example', anonKey: 'VUL_HIER' }, stuk);
  expect(vul.echt).toBe(false);
  expect(maakClient({ url: 'https://a.example', anonKey: 'key' }, stuk).echt).toBe(false);
});
