import { beforeEach, expect, it } from 'vitest';
import type { RaceState } from '../../src/race/model/types';
import { newPlayer, type Player, sql, withServer } from '../server/host';
import { asked, calls, type Game, load, quiet, reloaded, trouble, withWindows } from './window';

withServer();
withWindows();

let ada: Player;
beforeEach(async () => {
  ada = await newPlayer();
});

const balance = async () =>
  (await sql('select tokens from game.wallets where user_id = $1', [ada.id])).rows[0]?.tokens;

/** Drives a race of two minutes that earns so many tokens, or whatever `earn` books at its finish. */
async function race(game: Game, earn: number | (() => void)): Promise<void> {
  const races = async () =>
    (await sql('select from game.races where user_id = $1', [ada.id])).rowCount ?? 0;
  const before = await races();
  const state = { circuitDef: { id: 'kust' }, niveau: 'easy' } as RaceState;
  game.walletRaceBegins(state);
  await expect.poll(races).toBe(before + 1);
  await sql(`update game.races set started_at = now() - interval '2 minutes' where user_id = $1`, [
    ada.id,
  ]);
  if (typeof earn === 'number') game.earn(earn);
  else game.within(earn);
  await game.gk173Verzilver(state, 1).catch(() => {});
}

it('takes over the device’s tokens, pays races, and asks nothing on the other device', async () => {
  let phone = await load('phone');
  phone.earn(900);
  await phone.signIn(ada);
  expect(await balance()).toBe(1000);
  await race(phone, 500);
  expect([await balance(), phone.credits.saldo]).toEqual([1500, 1500]);
  await phone.gkCloudUp();

  await (await load('pc')).signIn(ada);
  const pc = await reloaded('pc');
  expect(await pc.buy('finish:chroom', 500)).toBe(true);
  expect(pc.credits.saldo).toBe(1000);
  await pc.gkCloudUp();

  phone = await load('phone');
  await phone.sync();
  // What was bought comes from the server: no reload brings it.
  expect([phone.credits.saldo, phone.cosBezit.has('finish:chroom'), asked]).toEqual([
    1000,
    true,
    [],
  ]);
});

it.each(['fail', 'lose'] as const)(
  'pays a race once when its answer is a call that %ss',
  async (kind) => {
    const phone = await load('phone');
    await phone.signIn(ada);
    trouble.set('gk_race_klaar', kind);
    await race(phone, 500);
    expect(phone.credits.saldo).toBe(600);
    trouble.clear();
    await race(phone, 70);
    expect([await balance(), phone.credits.saldo]).toEqual([670, 670]);
  },
);

it('loses nothing that was earned or bought while an answer got lost', async () => {
  const phone = await load('phone');
  phone.earn(900);
  trouble.set('gk_pm_overzetten', 'lose');
  await expect(phone.signIn(ada)).rejects.toThrow('fetch');
  trouble.clear();
  // The wallet isn't in force yet: this race has no number.
  phone.earn(500);
  await phone.gk173Sync();
  expect([await balance(), phone.credits.saldo]).toEqual([1000, 1500]);
  trouble.set('gk_koop', 'lose one');
  expect(await phone.buy('finish:chroom', 500)).toBe(true);
  expect([await balance(), phone.credits.saldo, phone.told]).toEqual([500, 1000, []]);
});

it('has the tokens for a level that a race opens as soon as the race is paid', async () => {
  const phone = await load('phone');
  await phone.signIn(ada);
  const { C } = await import('../../src/career/career');
  const { rememberOpen } = await import('../../src/career/openbonus');
  const { carriereNaRace } = await import('../../src/career/reward');
  const { setUpReward } = await import('../../src/layers/reward');
  const { setUpRules } = await import('../../src/layers/step');
  const { newRace } = await import('../../src/race/setup/newrace');
  const { circuitById } = await import('../../src/track/model/circuits');
  phone.within(() => {
    setUpRules();
    setUpReward();
    C().wins = { medium: 1 };
    rememberOpen();
  });
  await race(phone, () => {
    const won = Object.assign(newRace(circuitById('kust')), { niveau: 'medium' });
    expect(carriereNaRace(won, 1, false)?.openBonus?.totaal).toBe(1000);
  });
  expect(await balance()).toBe(phone.credits.saldo);
  expect(await phone.buy('finish:chroom', 500)).toBe(true);
});

it('makes no tokens out of two windows', async () => {
  const one = await load('pc');
  await one.signIn(ada);
  const two = await load('pc');
  await two.sync();
  await sql('update game.wallets set tokens = 1500, bijgewerkt = 9 where user_id = $1', [ada.id]);
  await Promise.all([one.gk173Sync(), two.gk173Sync()]);
  expect([one.credits.saldo, two.credits.saldo]).toEqual([1500, 1500]);
  await race(two, 10);
  expect(await balance()).toBe(1510);
});

it('buys nothing without the server, and says so', async () => {
  const phone = await load('phone');
  phone.earn(900);
  await phone.signIn(ada);
  expect(await phone.buy('finish:chroom', 1)).toBe(true);
  expect(phone.credits.saldo).toBe(500);
  expect(await phone.buy('finish:kameleon', 1)).toBe(false);
  // A trophy, say.
  phone.earn(2000);
  expect(await phone.buy('finish:kameleon', 1)).toBe(false);
  trouble.set('gk_koop', 'fail');
  expect(await phone.buy('finish:mat', 150)).toBe(false);
  expect([phone.credits.saldo, phone.told.map((text) => text.split(/[.:,]/)[0])]).toEqual([
    2500,
    ['Niet genoeg op je account', 'Wat je na je laatste race verdiende', 'Geen verbinding'],
  ]);
});

it('sells nothing from a wallet that couldn’t be read, and reads it when somebody buys', async () => {
  const phone = await load('phone');
  phone.earn(900);
  trouble.set('gk_pm', 'fail');
  await phone.signIn(ada).catch(() => {});
  expect(await phone.buy('finish:chroom', 500)).toBe(false);
  trouble.clear();
  expect(await phone.buy('finish:chroom', 500)).toBe(true);
  expect([phone.credits.saldo, await balance(), phone.told.length]).toEqual([500, 500, 1]);
  // Whoever was put out still has it in front of them, until the menu shows.
  phone.setBusy(true);
  phone.gkAccBewaar(null);
  expect(await phone.buy('finish:mat', 150)).toBe(false);
});

it('tells of the daily limit', async () => {
  const phone = await load('phone');
  await phone.signIn(ada);
  await sql('update game.wallets set day_tokens = 99800 where user_id = $1', [ada.id]);
  await race(phone, 500);
  expect([phone.credits.saldo, phone.told.length]).toEqual([300, 1]);
});

it('makes and loses no token in thirty random steps on two devices', async () => {
  let seed = 7;
  const random = (n: number): number => {
    seed = (seed * 48271) % 2147483647;
    return seed % n;
  };
  /** The game on a device, signed in, after whatever it has to load first. */
  const open = async (device: string): Promise<Game> => {
    let game = await load(device);
    if (game.gkAccIn()) await game.sync();
    else await game.signIn(ada);
    while (!game.GK_ACC.synced) game = await reloaded(device);
    return game;
  };
  const looks = ['finish:mat', 'finish:metallic', 'livery:zijstreep', 'finish:parelmoer'];
  let earned = 100;
  for (let step = 0; step < 30; step++) {
    const device = ['phone', 'pc'][random(2)];
    const game = await open(device);
    const call = ['gk_race_klaar', 'gk_race_start', 'gk_koop', 'cloud_saves', 'none'][random(5)];
    trouble.set(call, random(2) ? 'fail' : 'lose');
    const tokens = 10 + random(300);
    if (random(3)) {
      const state = { circuitDef: { id: 'kust' }, niveau: 'easy' } as RaceState;
      const before = calls.length;
      game.walletRaceBegins(state);
      await expect.poll(() => calls.length).toBeGreaterThan(before);
      await quiet();
      await sql(`update game.races set started_at = now() - interval '1 minute'`);
      game.earn(tokens);
      earned += tokens;
      await game.gk173Verzilver(state, 1).catch(() => {});
    } else await game.buy(looks[random(looks.length)], 150);
    await game.gkCloudUp().catch(() => {});
    trouble.clear();
    if (!random(4)) {
      game.gkAccBewaar(null);
      game.followAccount();
      await reloaded(device);
    }
    // A closed page does nothing more.
    game.GK_ACC.sessie = null;
  }
  for (const device of ['phone', 'pc', 'phone']) {
    const game = await open(device);
    await race(game, 0);
    await game.gkCloudUp();
  }
  const { rows } = await sql(
    `select tokens + (select coalesce(sum(prijs), 0) from game.prices where sleutel = any (bezit))
      as worth from game.wallets where user_id = $1`,
    [ada.id],
  );
  expect(Number(rows[0].worth)).toBe(earned);
});

it('counts a friend’s reward once, which the server has put into the wallet', async () => {
  const phone = await load('phone');
  await phone.signIn(ada);
  await sql(
    `insert into game.rewards (account, tokens, items, soort)
    values ($1, 500, '{vlam:uitdager}', 'vriend_rit')`,
    [ada.id],
  );
  const { setAccounts } = await import('../../src/online/accounts');
  const { gkRest } = await import('../../src/online/backend');
  const { gkBeloningenOphalen } = await import('../../src/online/rides');
  gkRest.extend('account', () => phone.gkRestAcc);
  setAccounts({
    signedIn: phone.gkAccIn,
    id: phone.gkAccUid,
    token: async () => null,
    open() {},
    checkAdmin: async () => false,
    atMenu() {},
    settingChanged() {},
    raceBegins() {},
    raceScored() {},
    walletChanged: phone.walletChanged,
    gift: () => null,
    equipped: async () => {},
  });
  await gkBeloningenOphalen(() => {});
  await expect.poll(() => phone.credits.saldo).toBe(600);
  await race(phone, 10);
  expect([await balance(), phone.cosBezit.has('vlam:uitdager')]).toEqual([610, true]);
});

it('keeps what an administrator gave himself', async () => {
  await sql('insert into game.admins values ($1)', [ada.id]);
  const phone = await load('phone');
  await phone.signIn(ada);
  expect(await phone.gk173Beheer(1000, 50)).toBe(true);
  const { pk, tnZetAlles } = await import('../../src/career/tuning');
  phone.within(() => tnZetAlles(true));
  const tuned = pk('gt');
  await phone.walletFollows();
  await phone.gk173Sync();
  expect([await balance(), phone.credits.saldo, pk('gt')]).toEqual([1100, 1100, tuned]);
});

it.each([
  ['before it is known whether there are accounts', null, false],
  ['when they couldn’t be loaded', { accounts: true }, false],
  ['where the host has none any more', { accounts: false }, true],
])('sells an account’s progress nothing by itself %s', async (_, config, sells) => {
  const pc = await load('pc');
  await pc.signIn(ada);
  const { payHere } = await import('../../src/online/accounts');
  const { GK_NET } = await import('../../src/online/config');
  GK_NET.cfg = config && { ...(await GK_NET.klaar), ...config };
  const told: string[] = [];
  const look = { sleutel: 'finish:mat', prijs: 1, currency: 'tokens', give: () => {} } as const;
  const tell = (text: string) => told.push(text);
  expect(await pc.within(() => payHere(look, async () => true, tell))).toBe(sells);
  expect(told).toHaveLength(sells ? 0 : 1);
});
