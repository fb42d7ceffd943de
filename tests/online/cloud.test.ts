import { beforeEach, expect, it } from 'vitest';
import { call, newPlayer, type Player, sql, withServer } from '../server/host';
import { answer, asked, during, load, reloaded, trouble, useDevice, withWindows } from './window';

withServer();
withWindows();

let ada: Player;
beforeEach(async () => {
  ada = await newPlayer();
});

it('carries progress from device to device without a question', async () => {
  let phone = await load('phone');
  phone.win('kust');
  await phone.signIn(ada);
  await (await load('pc')).signIn(ada);
  const pc = await reloaded('pc');
  expect(pc.stars()).toBe(1);
  pc.win('duin');
  await pc.gkCloudUp();

  // A setting changed in between is no race.
  phone = await load('phone');
  const { changeSettings } = await import('../../src/core/base/settings');
  changeSettings({ kwaliteit: 'laag', naam: 'Ada' });
  await phone.sync();
  phone = await reloaded('phone');
  expect([phone.stars(), asked]).toEqual([2, []]);
  expect(JSON.parse(localStorage.getItem('tijdrit-keuze')!).kwaliteit).toBe('laag');
});

it.each(['account', 'device'] as const)(
  'asks when both played, and keeps the %s',
  async (choice) => {
    const phone = await load('phone');
    phone.win('kust');
    await phone.signIn(ada);
    await (await load('pc')).signIn(ada);
    let pc = await reloaded('pc');
    useDevice('phone');
    phone.win('duin');
    phone.win('stad');
    await phone.gkCloudUp();
    useDevice('pc');
    pc.win('berg');
    answer.next = choice;
    await pc.sync();
    expect(asked).toEqual([[3, 2]]);
    if (choice === 'account') pc = await reloaded('pc');
    expect(pc.stars()).toBe(choice === 'account' ? 3 : 2);
  },
);

it('never writes over what another device saved meanwhile, nor asks about its own lost answer', async () => {
  const phone = await load('phone');
  phone.win('kust');
  await phone.signIn(ada);
  trouble.set('cloud_saves', 'lose');
  phone.win('duin');
  await expect(phone.gkCloudUp()).rejects.toThrow('fetch');
  trouble.clear();
  await phone.sync();
  expect([phone.GK_ACC.synced, asked]).toEqual([true, []]);

  await sql(
    `update public.cloud_saves set data = jsonb_set(data::jsonb, '{vorige}', data::jsonb -> 'tijd')
    || '{"tijd": 5}' where user_id = $1`,
    [ada.id],
  );
  phone.win('stad');
  await phone.gkCloudUp();
  expect(asked).toEqual([[2, 3]]);
  await reloaded('phone');
});

it.each(['a guest’s first save', 'a later save'])(
  'asks nobody with one device to choose when the answer to %s gets lost',
  async (which) => {
    const phone = await load('phone');
    phone.win('kust');
    if (which === 'a later save') await phone.signIn(ada);
    trouble.set('cloud_saves?on', 'lose');
    phone.win('duin');
    await expect(phone.GK_ACC.synced ? phone.gkCloudUp() : phone.signIn(ada)).rejects.toThrow();
    // This one doesn't even arrive.
    trouble.set('cloud_saves?on', 'fail');
    phone.win('stad');
    await expect(phone.gkCloudUp()).rejects.toThrow();
    // The next may be refused, and what would tell why doesn't come.
    trouble.clear();
    trouble.set('cloud_saves?game', 'fail');
    phone.win('berg');
    await phone.gkCloudUp().catch(() => {});
    expect(phone.GK_ACC.synced).toBe(true);
    trouble.clear();
    await phone.gkCloudUp();
    expect([phone.GK_ACC.synced, phone.stars(), asked]).toEqual([true, 4, []]);
    await (await load('pc')).signIn(ada);
    expect((await reloaded('pc')).stars()).toBe(4);
  },
);

it('knows a save whose answer got lost when another device has gone on from it', async () => {
  let phone = await load('phone');
  phone.win('kust');
  await phone.signIn(ada);
  phone.win('duin');
  // The page closes while it sends.
  trouble.set('cloud_saves', 'lose');
  await expect(phone.gkCloudUp()).rejects.toThrow();
  trouble.clear();
  await (await load('pc')).signIn(ada);
  const pc = await reloaded('pc');
  for (const circuit of ['stad', 'berg']) {
    pc.win(circuit);
    await pc.gkCloudUp();
  }
  phone = await load('phone');
  await phone.sync();
  phone = await reloaded('phone');
  expect([phone.stars(), asked]).toEqual([4, []]);
});

it('gives the guest their own progress back, and the account its unsent rest', async () => {
  let page = await load('tablet');
  page.win('kust');
  await page.signIn(ada);
  page.win('duin');
  page.gkAccBewaar(null);
  page.followAccount();
  page = await reloaded('tablet');
  expect(page.stars()).toBe(1);

  await page.signIn(ada);
  page = await reloaded('tablet');
  expect([page.stars(), asked]).toEqual([2, []]);
  const { body } = await call('rest/v1/cloud_saves?select=data', undefined, {
    token: page.GK_ACC.sessie!.access_token,
  });
  expect(body[0].data.samen.sterren).toBe(2);
});

it('keeps one player’s unsent progress from the next who signs in on the same device', async () => {
  const bob = await newPlayer();
  let page = await load('tablet');
  await page.signIn(ada);
  page.win('kust');
  // Before anything was put away.
  await page.signIn(bob);
  page = await reloaded('tablet');
  expect([page.gkAccUid(), page.stars(), asked]).toEqual([bob.id, 0, []]);
  page.gkAccBewaar(null);
  page.followAccount();
  page = await reloaded('tablet');
  await page.signIn(ada);
  expect((await reloaded('tablet')).stars()).toBe(1);
});

it('doesn’t replace a race that was driven while it waited for the menu', async () => {
  const phone = await load('phone');
  phone.win('kust');
  await phone.signIn(ada);
  const pc = await load('pc');
  const session = pc.signIn(ada);
  during.next = () => pc.win('duin');
  await session;
  expect(asked).toEqual([[1, 1]]);
});

it.each([
  ['no record', []],
  ['a career that can’t be read', { v: 1, keys: { 'gt-carriere': '{"sterren":' }, tijd: 1 }],
  ['keys that are none', { v: 1, keys: 'all', tijd: 'now' }],
])('keeps the device’s progress when the account holds %s', async (_, data) => {
  await sql(
    `insert into public.cloud_saves (user_id, game, data) values ($1, 'grimmox-korvel', $2)`,
    [ada.id, JSON.stringify(Array.isArray(data) ? {} : data)],
  );
  const page = await load('pc');
  page.win('kust');
  await page.signIn(ada);
  expect([page.GK_ACC.synced, page.stars(), asked]).toEqual([true, 1, []]);
});

it('takes all of a save or nothing when the browser is full', async () => {
  const phone = await load('phone');
  phone.win('kust');
  await phone.signIn(ada);
  const pc = await load('pc');
  const before = localStorage.getItem('gt-carriere');
  const { setItem } = localStorage;
  localStorage.setItem = (key, value) => {
    if (key === 'gk-cloud') throw new Error('full');
    setItem(key, value);
  };
  await expect(pc.signIn(ada)).rejects.toThrow('storage');
  expect(localStorage.getItem('gt-carriere')).toBe(before);
});

it('refuses a save for another account', async () => {
  const bob = await newPlayer();
  const row = { user_id: ada.id, game: 'grimmox-korvel', data: {} };
  expect((await call('rest/v1/cloud_saves', row, { token: bob.token })).status).toBe(403);
});
