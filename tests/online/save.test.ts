/*
 * Tests what happens when the stored values are too big for one cloud save. gkCloudPak packs them
 * from localStorage and names in lang what it left out; readSave and valuesOf turn such a pack
 * back into values. The storage is a new Map for each test.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { GK_CLOUD_SLEUTELS } from '../../src/core/base/storedkeys';
import { gkCloudPak, readSave, valuesOf } from '../../src/online/save';
import { call, newPlayer, withServer } from '../server/host';

withServer();

let kept: Map<string, string>;
beforeEach(() => {
  kept = new Map();
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => kept.get(key) ?? null,
    setItem: (key: string, value: string) => kept.set(key, value),
    removeItem: (key: string) => kept.delete(key),
  });
});

const CAREER = 'gt-carriere';

it('leaves out what an account has no room for, friends first, and never the career', async () => {
  const { token } = await newPlayer();
  const send = async () =>
    (await call('rest/v1/cloud_saves', { game: 'grimmox-korvel', data: gkCloudPak() }, { token }))
      .status;
  // Each pair is two characters but four bytes as JSON in UTF-8, so this text is some 296,000
  // bytes. Counting characters would put it at half that.
  const long = JSON.stringify({ versie: 1, name: '"ü'.repeat(74_000) });
  for (const key of GK_CLOUD_SLEUTELS) kept.set(key, key === CAREER ? long : 'short');
  kept.set('gk-vrienden', long);
  kept.set('tijdrit-demo', long);
  expect(gkCloudPak().lang).toEqual(['gk-vrienden']);
  // The server's own limit decides whether the pack was small enough.
  expect(await send()).toBe(201);
});

it('goes on with the device’s own value of what had no room', () => {
  for (const key of GK_CLOUD_SLEUTELS) kept.set(key, 'x'.repeat(290_000));
  kept.set(CAREER, JSON.stringify({ versie: 1 }));
  kept.set('tijdrit-keuze', 'x'.repeat(300_000));
  const save = readSave(gkCloudPak())!;
  expect(save.lang).toEqual(expect.arrayContaining(['tijdrit-keuze', 'gk-vrienden']));
  const values = valuesOf(save);
  // A key that was left out must not appear among the values, or restoring would overwrite what
  // the device still has.
  expect(save.lang!.filter((key) => key in values)).toEqual([]);
});
