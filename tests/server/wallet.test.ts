/*
 * Checks that the server, not the device, decides what a wallet holds, by calling the database
 * functions as a player and comparing balances. A wallet starts with `transfer`, after which `buy`
 * takes from it and `race` followed by `finish` adds to it. Many tests send the same call several
 * times at once, because repeats must neither pay nor charge twice. SQL sets what a player can't:
 * start times, days, rewards and administrators.
 */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { beforeEach, expect, it } from 'vitest';
import { priceList } from '../../server/prices';
import { call, newPlayer, type Player, sql, withServer } from './host';

withServer();

let ada: Player;
beforeEach(async () => {
  ada = await newPlayer();
});

/**
 * The default is read at each call, so after a test puts a new player in `ada`, the calls that
 * follow are that player's.
 */
const rpc = async (name: string, args: object = {}, { token } = ada) =>
  (await call(`rest/v1/rpc/${name}`, args, { token })).body;

const transfer = (p_tokens: number, p_gems = 0, p_bezit: string[] = []) =>
  rpc('gk_pm_overzetten', { p_tokens, p_gems, p_bezit });
const buy = (p_sleutel: string, p_prijs = 0, p_munt = 'tokens', p_ook: string[] = []) =>
  rpc('gk_koop', { p_sleutel, p_prijs, p_munt, p_ook });

/** A race that began so many seconds ago. */
async function race(seconds: number): Promise<string> {
  const id = await rpc('gk_race_start', { p_circuit: 'kust', p_niveau: 'easy' });
  // Moves the start back in the table, so that a race of hours needs no waiting.
  await sql(`update game.races set started_at = now() - $2 * interval '1 second' where id = $1`, [
    id,
    seconds,
  ]);
  return id;
}
const finish = (p_race: string, p_tokens: number, p_gems = 0, by = ada) =>
  rpc('gk_race_klaar', { p_race, p_tokens, p_gems, p_info: { pos: 1 } }, by);

it('has the price list that the game’s tables give', () => {
  const file = join(import.meta.dirname, '../../server/prices.sql');
  expect(readFileSync(file, 'utf8'), 'run: node assets/prices.mjs').toBe(priceList());
});

it('takes over a device’s balance once, also when it is sent ten times together', async () => {
  expect(await rpc('gk_pm')).toBeNull();
  // Each call names another balance, so the answers agree only if one call won and the rest
  // returned its result. Which one wins is left open.
  const sent = Array.from({ length: 10 }, (_, i) =>
    transfer(1000 + i, 5, ['velg:mesh', 'velg:x y']),
  );
  const answers = await Promise.all(sent);
  expect(new Set(answers.map(({ tokens }) => tokens)).size).toBe(1);
  // The key with a space in it is dropped without failing the rest.
  expect(answers[0].bezit).toEqual(['velg:mesh']);
  expect(await transfer(9_000_000)).toEqual(answers[0]);

  ada = await newPlayer();
  // Larger amounts are cut to a million tokens and ten thousand gems, not refused.
  expect(await transfer(9_000_000, 90_000)).toMatchObject({ tokens: 1_000_000, gems: 10_000 });
  await sql('insert into game.admins values ($1)', [ada.id]);
  // An administrator's transfer replaces the wallet, even one that was taken over before and even
  // with less.
  expect(await transfer(100)).toMatchObject({ tokens: 100, gems: 0, bezit: [] });
});

it('takes over what nobody can buy only from who earned it, and from administrators', async () => {
  const named = ['gloed:hel', 'tune:gt:motor-5', 'velg:mesh', 'vlam:uitdager'];
  expect((await transfer(0, 0, named)).bezit).toEqual(['velg:mesh']);
  // A takeover counts once, so the next case needs a new player. The last case can reuse this one,
  // because it becomes an administrator.
  ada = await newPlayer();
  await sql(
    `insert into game.rewards (account, items, soort) values ($1, '{vlam:uitdager}', 'x')`,
    [ada.id],
  );
  expect((await transfer(0, 0, named)).bezit).toEqual(['velg:mesh', 'vlam:uitdager']);
  await sql('insert into game.admins values ($1)', [ada.id]);
  expect((await transfer(0, 0, named)).bezit).toContain('gloed:hel');
});

it('sells at its own price what may be bought', async () => {
  await transfer(10_000, 100);
  // There is money enough, but motor-2 can't be had before motor-1.
  expect(await buy('tune:gt:motor-2', 600)).toMatchObject({ ok: false, reden: 'onbekend' });
  // The device says 1 and pays 200, then 600 for the next step: 10,000 becomes 9800 and then 9200.
  // Buying the same step again costs nothing.
  expect((await buy('tune:gt:motor-1', 1)).pm.tokens).toBe(9800);
  expect((await buy('tune:gt:motor-2', 1)).pm.tokens).toBe(9200);
  expect((await buy('tune:gt:motor-2')).pm.tokens).toBe(9200);
  expect((await buy('edel:gt-1', 0, 'gems')).pm.gems).toBe(98);
  for (const key of ['vlam:uitdager', 'velg:none', 'tune:gt:motor-5', 'edel:gt-2']) {
    expect([key, (await buy(key)).ok]).toEqual([key, false]);
  }
  // What is named as coming along must belong to the purchase; a finish can't bring a car.
  expect((await buy('finish:chroom', 500, 'tokens', ['auto:hyper'])).ok).toBe(false);
});

it('charges for one to all of a car’s missing stars, as the device says', async () => {
  const { rows } = await sql(`select a.prijs, v.sterren from game.prices a, game.prices v
    where a.sleutel = 'auto:hyper' and v.sleutel = 'vrij:hyper' and v.munt = 'tokens'`);
  const { prijs, sterren } = rows[0];
  const costs = async (said: number) => {
    ada = await newPlayer();
    // The wallet holds the car's price and 150 for each star. What is missing from the star money
    // afterwards is therefore what was charged above the car's price.
    await transfer(prijs + 150 * sterren);
    const { pm } = await buy('auto:hyper', said, 'tokens', ['vrij:hyper']);
    expect(pm.bezit).toEqual(['auto:hyper', 'vrij:hyper']);
    return 150 * sterren - pm.tokens;
  };
  // A price that is too low still costs one star, 300 above the car's price costs two, and a huge
  // one costs no more than all stars.
  expect([await costs(0), await costs(prijs + 300), await costs(1e9)]).toEqual([
    150,
    300,
    150 * sterren,
  ]);
  ada = await newPlayer();
  // One token less than a single star costs.
  await transfer(149);
  expect(await buy('vrij:gt', 0)).toMatchObject({ ok: false });
  expect(await buy('vrij:rally', 0)).toMatchObject({ ok: false, reden: 'saldo' });
});

it('sells once, however often and fast one taps', async () => {
  await transfer(600);
  const taps = await Promise.all(Array.from({ length: 12 }, () => buy('finish:chroom')));
  // 600 less one price of 500 leaves 100. The later taps are answered with ok as well, so a
  // repeated tap doesn't look like a failure.
  expect(taps.every(({ ok, pm }) => ok && pm.tokens === 100)).toBe(true);
});

it('pays a race once, and only one that was driven', async () => {
  await transfer(0);
  const bob = await newPlayer();
  await rpc('gk_pm_overzetten', { p_tokens: 0, p_gems: 0, p_bezit: [] }, bob);
  // A race of 29 seconds is too short and one of a second over three hours too long, while 60
  // seconds will do.
  expect((await finish(await race(29), 500)).ok).toBe(false);
  expect((await finish(await race(3 * 3600 + 1), 500)).ok).toBe(false);
  expect((await finish('1', 500)).ok).toBe(false);
  const driven = await race(60);
  // Somebody else's attempt is refused and doesn't use the race up: its owner is paid below.
  expect((await finish(driven, 500, 0, bob)).ok).toBe(false);
  const answers = await Promise.all(Array.from({ length: 8 }, () => finish(driven, 99_999, 99)));
  // The amounts are cut to 16,000 and 40. Each of the eight answers names them, but the wallet
  // receives them once.
  expect(answers.every(({ tokens, gems }) => tokens === 16_000 && gems === 40)).toBe(true);
  expect(await rpc('gk_pm')).toMatchObject({ tokens: 16_000, gems: 40 });
});

it('remembers a hundred races, and pays whoever began many and drove the last', async () => {
  await transfer(0);
  const paid = await race(60);
  await finish(paid, 500);
  // None of these is finished, so they would pile up if starting a race didn't clear away others.
  const begun = Array.from({ length: 250 }, () =>
    rpc('gk_race_start', { p_circuit: 'kust', p_niveau: 'easy' }),
  );
  await Promise.all(begun);
  expect((await finish(await race(60), 300)).pm.tokens).toBe(800);
  const { rowCount } = await sql('select from game.races where user_id = $1', [ada.id]);
  expect(rowCount).toBeLessThanOrEqual(102);
  // The paid race is still known after 251 later starts: it answers with its old 500, and the
  // balance stays at 800.
  expect(await finish(paid, 500)).toMatchObject({ ok: true, tokens: 500, pm: { tokens: 800 } });
});

it('pays 100,000 tokens a day, also when all races end together', async () => {
  await transfer(0);
  // Nine times 16,000 is 144,000. Six races fit whole, a seventh can add 4000, and nothing is left
  // for the rest.
  const races = await Promise.all(Array.from({ length: 9 }, () => race(60)));
  await Promise.all(races.map((id) => finish(id, 16_000, 40)));
  expect((await rpc('gk_pm')).tokens).toBe(100_000);
  // Makes the day's count yesterday's, so that the next race is paid in full.
  await sql(`update game.wallets set day = day - 1 where user_id = $1`, [ada.id]);
  expect((await finish(await race(60), 500)).tokens).toBe(500);
});

it('gives to administrators alone', async () => {
  await transfer(0);
  const give = () =>
    call('rest/v1/rpc/gk_beheer_geef', { p_tokens: 1000, p_gems: 0 }, { token: ada.token });
  expect((await give()).status).toBe(403);
  await sql('insert into game.admins values ($1)', [ada.id]);
  // The token is the same as before, so the right is looked up at the call and not carried in the
  // token.
  expect((await give()).body.pm.tokens).toBe(1000);
});
