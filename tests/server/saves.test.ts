/*
 * Writes a new player's cloud saves over HTTP and checks which are accepted and what is then
 * stored. Whole saves are merged on user and game, parts go through a database function, and
 * `vorige` names the `tijd` of the save that each goes on from.
 */
import { beforeEach, expect, it } from 'vitest';
import { call, newPlayer, type Player, withServer } from './host';

withServer();

let ada: Player;
beforeEach(async () => {
  ada = await newPlayer();
});

const save = async (data: object) => {
  const row = { user_id: ada.id, game: 'grimmox-korvel', data };
  const headers = { prefer: 'resolution=merge-duplicates,return=minimal' };
  const path = 'rest/v1/cloud_saves?on_conflict=user_id,game';
  return (await call(path, row, { token: ada.token, headers })).status;
};
const savePart = async (p_data: object) =>
  (await call('rest/v1/rpc/gk_bewaar_deel', { p_data }, { token: ada.token })).status;
const saved = async () =>
  (await call('rest/v1/cloud_saves?select=data', undefined, { token: ada.token })).body[0].data;

it('puts the part that a closing page sends into the save that it goes on from', async () => {
  const part = { v: 1, apparaat: 'phone', tijd: 2, vorige: 1, keys: { a: 'new', b: null } };
  // There is no save yet for the part to go on from.
  expect(await savePart(part)).toBe(409);
  expect(await save({ v: 1, apparaat: 'pc', tijd: 1, keys: { a: 'old', b: 'b', c: 'c' } })).toBe(
    201,
  );
  expect(await savePart({ ...part, vorige: 0 })).toBe(409);
  expect(await savePart(part)).toBeLessThan(300);
  // A null removes its key: b is gone, while c, which the part doesn't name, stays.
  expect(await saved()).toEqual({ ...part, keys: { a: 'new', c: 'c' } });
});

// The stored save is the phone's, with time 2, and each case names 1 as its predecessor. The same
// device passes with 3, but not with 1.5.
it.each([
  ['a device’s later save before it heard of the last', 'phone', 3, 201],
  ['one that was overtaken by it', 'phone', 1.5, 409],
  ['another device’s that knows neither', 'pc', 3, 409],
])('answers %s', async (_, apparaat, tijd, status) => {
  await save({ apparaat: 'pc', tijd: 1, keys: {} });
  await save({ apparaat: 'phone', tijd: 2, vorige: 1, keys: {} });
  expect(await save({ apparaat, tijd, vorige: 1, keys: {} })).toBe(status);
});
