/*
 * Checks two decisions made when the page opens: whether the game may begin without a click, and
 * which client answers when the real one is not to be had.
 */
import { expect, it } from 'vitest';
import { makeClient } from '../../src/online/client';
import { type Arrival, mayBeginAlone } from '../../src/ui/pageboot';

/**
 * The plainest arrival, which does not begin by itself. Each row below changes a few fields of it,
 * so the outcome can be put down to those alone.
 */
const FRESH: Arrival = {
  app: false,
  zoek: '',
  hash: '',
  referrer: '',
  adres: 'https://race.example/game.html',
  touched: false,
  snelmenu: false,
};

it.each<[string, Partial<Arrival>, boolean]>([
  ['a first visit', {}, false],
  ['a link from another page of the site', { referrer: 'https://race.example/garage' }, true],
  ['the same page again', { referrer: 'https://race.example/game.html?x=1' }, false],
  ['a link from elsewhere', { referrer: 'https://other.example/' }, false],
  ['the way back from signing in', { hash: '#access_token=a' }, true],
  ['the way back, while debugging', { hash: '#access_token=a', zoek: '?debug' }, false],
  ['a click already made', { touched: true }, true],
  ['an address that asks for it', { zoek: '?autostart=1' }, true],
  ['a click already made, in the app', { touched: true, app: true }, false],
])('begins by itself for %s: %s', (_, part, byItself) =>
  expect(mayBeginAlone({ ...FRESH, ...part })).toBe(byItself),
);

it('answers every query with nothing where no backend is built in', async () => {
  const { client, echt } = makeClient({ url: '', anonKey: '' }, undefined);
  expect(echt).toBe(false);
  expect(await client.auth.getSession()).toEqual({ data: { session: null } });
  // The steps of a query can be chained and awaited as usual, so callers need no separate path for
  // playing offline.
  expect(await client.from('t').select('*').eq('a', 1).single()).toEqual({
    data: null,
    error: null,
    count: 0,
  });
});

it('stays offline when the real client cannot be made', () => {
  const piece = {
    createClient: () => {
      throw new Error('no');
    },
  };
  // The error from createClient must not reach the caller; with either key makeClient returns a
  // client marked as not real.
  const fill = makeClient({ url: 'https://a.example', anonKey: 'VUL_HIER' }, piece);
  expect(fill.echt).toBe(false);
  expect(makeClient({ url: 'https://a.example', anonKey: 'key' }, piece).echt).toBe(false);
});
