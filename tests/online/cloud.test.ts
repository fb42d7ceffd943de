import { beforeEach, expect, it } from 'vitest';
import { call, newPlayer, type Player, sql, withServer } from '../server/host';
import {
  answer,
  asked,
  calls,
  GHOST,
  load,
  quiet,
  reloaded,
  trouble,
  useDevice,
  withWindows,
} from './window';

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
  calls.length = 0;
  const pc = await reloaded('pc');
  // What has just come isn't sent back.
  expect([pc.stars(), calls.filter((path) => path.includes('on_conflict'))]).toEqual([1, []]);
  pc.win('duin');
  await pc.gkCloudUp();

  // A setting changed in between is no race.
  phone = await load('phone');
  const { changeSettings } = await import('../../src/core/base/settings');
  phone.within(() => changeSettings({ kwaliteit: 'laag', naam: 'Ada' }));
  await phone.sync();
  phone = await reloaded('phone');
  expect([phone.stars(), asked]).toEqual([2, []]);
  expect(JSON.parse(localStorage.getItem('tijdrit-keuze')!).kwaliteit).toBe('laag');
});

it.each([10, 70_000])(
  'sends a race although the tab is closed at once, with %i signs of friends’ laps',
  async (length) => {
    useDevice('phone');
    localStorage.setItem('gk-vrienden', JSON.stringify(['x'.repeat(length)]));
    const phone = await load('phone');
    await phone.signIn(ada);
    // The last save is still on its way.
    phone.win('kust');
    phone.passTime();
    phone.win('duin');
    await phone.close();
    await (await load('pc')).signIn(ada);
    expect((await reloaded('pc')).stars()).toBe(2);
    expect(localStorage.getItem('gk-vrienden')).toHaveLength(length + 4);
  },
);

it('sends a long save whole where the server takes no parts', async () => {
  useDevice('phone');
  localStorage.setItem('gk-vrienden', JSON.stringify(['x'.repeat(70_000)]));
  const phone = await load('phone');
  await phone.signIn(ada);
  phone.win('kust');
  trouble.set('gk_bewaar_deel', 404);
  phone.show(false);
  await quiet();
  await (await load('pc')).signIn(ada);
  expect((await reloaded('pc')).stars()).toBe(1);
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
    `update public.cloud_saves set data = jsonb_set(
        jsonb_set(data::jsonb, '{vorige}', data::jsonb -> 'tijd'), '{keys,gt-carriere}', to_jsonb($2::text))
      || '{"tijd": 5, "apparaat": "pc"}' where user_id = $1`,
    [ada.id, '{"versie":1,"sterren":{"berg|easy":2}}'],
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

it('keeps a race for the account that began it while another window signs out', async () => {
  const racing = await load('pc');
  await racing.signIn(ada);
  const other = await load('pc');
  racing.setBusy(true);
  await other.signOut();
  expect([await other.reloads(), await racing.reloads()]).toEqual([true, false]);
  racing.win('kust');
  racing.earn(70);
  racing.setBusy(false);
  const guest = await reloaded('pc');
  expect([guest.stars(), guest.credits.saldo]).toEqual([0, 100]);
  await guest.signIn(ada);
  const again = await reloaded('pc');
  expect([again.stars(), again.credits.saldo, asked]).toEqual([1, 170, []]);
});

it('keeps that race in a full browser too, and gives up what somebody else left there', async () => {
  const racing = await load('pc');
  await racing.signIn(ada);
  const other = await load('pc');
  racing.setBusy(true);
  await other.signOut();
  const guest = await reloaded('pc');
  const bob = await newPlayer();
  await guest.signIn(bob);
  await guest.signOut();
  expect(await guest.reloads()).toBe(true);
  const { setItem } = localStorage;
  localStorage.setItem = (key, value) => {
    if (localStorage.getItem(`gk-acc-rest-${bob.id}`)) throw new Error('full');
    setItem(key, value);
  };
  racing.win('kust');
  racing.setBusy(false);
  localStorage.setItem = setItem;
  await (await reloaded('pc')).signIn(ada);
  expect([(await reloaded('pc')).stars(), asked]).toEqual([1, []]);
});

it('takes along the race that a guest drives while their account is made in another window', async () => {
  const racing = await load('pc');
  racing.win('kust');
  racing.setBusy(true);
  const other = await load('pc');
  await other.signIn(ada);
  racing.win('duin');
  racing.earn(70);
  racing.setBusy(false);
  expect(await racing.reloads()).toBe(false);
  await racing.gkCloudUp();
  await (await load('phone')).signIn(ada);
  const phone = await reloaded('phone');
  expect([phone.stars(), asked]).toEqual([2, []]);
  useDevice('pc');
  await other.signOut();
  expect((await reloaded('pc')).stars()).toBe(1);
});

it('finds what an account left with an earlier version of the game', async () => {
  const phone = await load('phone');
  phone.win('kust');
  await phone.signIn(ada);
  const { data } = (await sql('select data from public.cloud_saves where user_id = $1', [ada.id]))
    .rows[0];
  useDevice('pc');
  const career = '{"versie":1,"sterren":{"kust|easy":1,"duin|easy":1}}';
  const save = { ...data, keys: { ...data.keys, 'gt-carriere': career } };
  const meta = { eigenaar: ada.id, tijd: data.tijd, alles: 'x.y', gespeeld: 'x.y' };
  localStorage.setItem(`gk-acc-rest-${ada.id}`, JSON.stringify({ save, meta }));
  localStorage.setItem(`gk173-rest-${ada.id}`, '{"tokens":70,"gems":0}');
  await (await load('pc')).signIn(ada);
  const pc = await reloaded('pc');
  expect([pc.stars(), pc.credits.saldo, asked]).toEqual([2, 170, []]);
});

it('asks nothing that an earlier version of the game knew', async () => {
  const phone = await load('phone');
  phone.win('kust');
  await phone.signIn(ada);
  const { tijd } = (await sql('select data from public.cloud_saves where user_id = $1', [ada.id]))
    .rows[0].data;
  const career = (stars: object) => JSON.stringify({ versie: 1, sterren: stars });
  const [guest, account] = [career({ 'duin|easy': 3 }), career({ 'kust|easy': 1 })];

  useDevice('pc');
  localStorage.setItem('gt-carriere', account);
  localStorage.setItem('gk-gast-kopie', JSON.stringify({ 'gt-carriere': guest }));
  const agreed = { eigenaar: ada.id, tijd, alles: 'qt5drq.1iy7tjq', gespeeld: '17bbo9m.1m17l9w' };
  localStorage.setItem('gk-cloud', JSON.stringify(agreed));
  localStorage.setItem('tijdrit-demo', '{"saldo":100,"bezit":[]}');
  localStorage.setItem('qj-sessie', JSON.stringify(phone.GK_ACC.sessie));
  useDevice('phone');
  phone.startOver();
  await phone.gkCloudUp();
  let pc = await load('pc');
  await pc.sync();
  pc = await reloaded('pc');
  expect(pc.stars()).toBe(0);
  await pc.signOut();
  pc = await reloaded('pc');
  expect(pc.stars()).toBe(3);
  await pc.signIn(ada);
  expect((await reloaded('pc')).stars()).toBe(0);

  useDevice('tablet');
  localStorage.setItem('gt-carriere', guest);
  localStorage.setItem('tijdrit-demo', '{"saldo":100,"bezit":[]}');
  const left = { gast: { van: ada.id, gespeeld: 'fpat13.6ugdj3' } };
  localStorage.setItem('gk-cloud', JSON.stringify(left));
  await (await load('tablet')).signIn(ada);
  expect([(await reloaded('tablet')).stars(), asked]).toEqual([0, []]);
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
  pc.setBusy(true);
  const session = pc.signIn(ada);
  await quiet();
  pc.win('duin');
  pc.setBusy(false);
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

it('goes on with the account when there is room again in a browser that was full', async () => {
  const phone = await load('phone');
  phone.win('kust');
  const { setItem } = localStorage;
  localStorage.setItem = () => {
    throw new Error('full');
  };
  await phone.signIn(ada);
  localStorage.setItem = setItem;
  phone.win('duin');
  await phone.gkCloudUp();
  phone.win('stad');
  await phone.gkCloudUp();
  await (await load('pc')).signIn(ada);
  expect((await reloaded('pc')).stars()).toBe(3);
});

it('brings everything back when a host who lost his data lets his players sign up again', async () => {
  let phone = await load('phone');
  phone.win('kust');
  phone.earn(900);
  await phone.signIn(ada);
  phone.win('duin');
  await phone.gkCloudUp();
  await (await load('pc')).signIn(ada);
  let pc = await reloaded('pc');
  await sql('delete from auth.users where id = $1', [ada.id]);
  for (const page of [phone, pc]) await expect(page.gkCloudUp()).rejects.toThrow('401');
  phone = await reloaded('phone');
  pc = await reloaded('pc');
  expect([phone.stars(), pc.stars()]).toEqual([1, 0]);

  const again = await newPlayer(ada.email);
  await phone.signIn(again);
  phone = await reloaded('phone');
  expect([phone.stars(), phone.credits.saldo]).toEqual([2, 1000]);
  phone.win('stad');
  await phone.gkCloudUp();
  await pc.signIn(again);
  expect([(await reloaded('pc')).stars(), asked]).toEqual([3, []]);
});

it('loses nothing when a host goes back to an older copy of his data', async () => {
  const phone = await load('phone');
  phone.win('kust');
  await phone.signIn(ada);
  const older = (await sql('select data from public.cloud_saves where user_id = $1', [ada.id]))
    .rows[0];
  phone.win('duin');
  await phone.gkCloudUp();
  await sql('delete from public.cloud_saves where user_id = $1', [ada.id]);
  await sql(
    `insert into public.cloud_saves (user_id, game, data) values ($1, 'grimmox-korvel', $2)`,
    [ada.id, older.data],
  );
  await phone.sync();
  await (await load('pc')).signIn(ada);
  expect([phone.stars(), (await reloaded('pc')).stars(), asked]).toEqual([2, 2, []]);
});

it('lets a new beginning reach the other device', async () => {
  const phone = await load('phone');
  phone.win('kust');
  await phone.signIn(ada);
  await (await load('pc')).signIn(ada);
  const pc = await reloaded('pc');
  phone.startOver();
  await phone.gkCloudUp();
  await pc.sync();
  expect([(await reloaded('pc')).stars(), asked]).toEqual([0, []]);
});

it('begins anew once, also when the answer to that gets lost', async () => {
  let phone = await load('phone');
  phone.win('kust');
  await phone.signIn(ada);
  phone.startOver();
  trouble.set('cloud_saves?on', 'lose');
  await expect(phone.gkCloudUp()).rejects.toThrow();
  trouble.clear();
  await phone.close();
  await (await load('pc')).signIn(ada);
  const pc = await reloaded('pc');
  pc.win('duin', 2);
  await pc.gkCloudUp();
  phone = await load('phone');
  await phone.sync();
  phone = await reloaded('phone');
  expect([phone.stars(), asked]).toEqual([2, []]);
});

it('gives the guest theirs back when an account from elsewhere is deleted, else begins anew', async () => {
  const phone = await load('phone');
  phone.win('kust');
  await phone.signIn(ada);
  let pc = await load('pc');
  pc.win('duin', 3);
  await pc.signIn(ada);
  pc = await reloaded('pc');
  expect([pc.stars(), asked]).toEqual([1, [[1, 3]]]);
  await pc.deleteAccount();
  expect((await reloaded('pc')).stars()).toBe(3);

  await expect(phone.gkCloudUp()).rejects.toThrow('401');
  const tablet = await load('tablet');
  tablet.win('kust');
  await tablet.signIn(await newPlayer());
  await tablet.deleteAccount();
  expect((await reloaded('tablet')).stars()).toBe(0);
});

/** Ada plays on a computer where a guest has left a ghost. */
async function adaAfterGuest(): ReturnType<typeof load> {
  // Otherwise the guest's progress becomes the account's.
  await (await load('phone')).signIn(ada);
  const pc = await load('pc');
  localStorage.setItem(GHOST, 'guest');
  await pc.signIn(ada);
  return reloaded('pc');
}

it('lets each player of a device race only their own ghost', async () => {
  let pc = await adaAfterGuest();
  expect(localStorage.getItem(GHOST)).toBeNull();
  localStorage.setItem(GHOST, 'Ada');
  await pc.signOut();
  pc = await reloaded('pc');
  expect(localStorage.getItem(GHOST)).toBe('guest');
  pc.startOver();
  await pc.signIn(ada);
  pc = await reloaded('pc');
  expect(localStorage.getItem(GHOST)).toBe('Ada');
  await pc.deleteAccount();
  await reloaded('pc');
  expect(localStorage.getItem(GHOST)).toBeNull();
});

it('leaves a guest the ghost they had when their account began, and a new beginning none', async () => {
  let pc = await load('pc');
  localStorage.setItem(GHOST, 'guest');
  await pc.signIn(ada);
  expect(localStorage.getItem(GHOST)).toBe('guest');
  localStorage.setItem(GHOST, 'Ada');
  pc.win('kust');
  await pc.gkCloudUp();
  await pc.signOut();
  pc = await reloaded('pc');
  expect(localStorage.getItem(GHOST)).toBe('guest');
  // The account goes on from the guest's progress again, and then from none.
  pc.win('duin', 3);
  answer.next = 'device';
  await pc.signIn(ada);
  expect(await pc.reloads()).toBe(false);
  pc.startOver();
  await pc.gkCloudUp();
  await pc.signOut();
  pc = await reloaded('pc');
  answer.next = 'account';
  await pc.signIn(ada);
  await reloaded('pc');
  expect(localStorage.getItem(GHOST)).toBeNull();
});

it('keeps a lap for who began it, and a full browser gives up the laps of who plays there now', async () => {
  const pc = await adaAfterGuest();
  const { store } = await import('../../src/core/base/storage');
  const { dropGhost } = await import('../../src/race/rules/records');
  pc.setBusy(true);
  const other = await load('pc');
  await other.signOut();
  await reloaded('pc');
  expect(pc.within(() => store.read(GHOST))).toBeNull();
  pc.within(() => store.write(GHOST, 'Ada'));
  expect(localStorage.getItem(GHOST)).toBe('guest');
  expect(pc.within(dropGhost)).toBe(true);
  expect(localStorage.getItem(GHOST)).toBeNull();
  expect(pc.within(() => store.read(GHOST))).toBe('Ada');
  pc.setBusy(false);
  expect(await pc.reloads()).toBe(true);
});

it('refuses a save for another account', async () => {
  const bob = await newPlayer();
  const row = { user_id: ada.id, game: 'grimmox-korvel', data: {} };
  expect((await call('rest/v1/cloud_saves', row, { token: bob.token })).status).toBe(403);
});
