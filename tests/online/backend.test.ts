import { afterEach, expect, it, vi } from 'vitest';
import { keuze } from '../../src/core/base/settings';
import { store } from '../../src/core/base/storage';
import { gkApparaat, gkRest, gkSpelerNaam } from '../../src/online/backend';
import { GK_NET } from '../../src/online/config';
import { newPlayer, server, withServer } from '../server/host';

withServer();

afterEach(() => {
  GK_NET.klaar = null;
});

it('calls the backend that the configuration names, as a guest', async () => {
  GK_NET.klaar = Promise.resolve({});
  await expect(gkRest('rpc/gk_is_beheerder')).rejects.toThrow('uit');
  const online = { aan: true, supabaseUrl: `${server.url}/`, supabaseKey: server.key };
  GK_NET.klaar = Promise.resolve({ online });
  const asAdmin = (headers?: Record<string, string>) =>
    gkRest('rpc/gk_is_beheerder', { method: 'POST', body: '{}', headers });
  await expect(asAdmin()).rejects.toMatchObject({ message: 'http 401', status: 401 });
  const { token } = await newPlayer();
  expect(await asAdmin({ Authorization: `Bearer ${token}` })).toBe(false);
  // An empty reply.
  expect(
    await gkRest('rpc/qj_verwijder_account', {
      method: 'POST',
      headers: { Authorization: `Bearer ${token}` },
    }),
  ).toBeNull();
});

it('gives each device an id that stays', () => {
  store.write('gk-apparaat', 'ABCDEF12-0000-4000-8000-000000000000');
  const id = gkApparaat();
  expect(id).toMatch(/^[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$/);
  expect(gkApparaat()).toBe(id);
  vi.stubGlobal('crypto', { getRandomValues: (list: Uint8Array) => list.fill(0x2c) });
  store.erase('gk-apparaat');
  expect(gkApparaat()).toBe('cccccccc-cccc-4ccc-8ccc-cccccccccccc');
  vi.unstubAllGlobals();
});

it.each([
  ['  <Max>  ', 'Max'],
  ['<b>', 'Driver 3FA2'],
  [undefined, 'Driver 3FA2'],
  ['a name of twenty chars', 'a name of twenty'],
  ['fifteen letters🏁🏁', 'fifteen letters'],
])('lists the player %j as %j', (name, listed) => {
  store.write('gk-apparaat', '3fa2c0de-0000-4000-8000-000000000000');
  keuze.naam = name;
  expect(gkSpelerNaam()).toBe(listed);
});
