/*
 * Checks the rewards for riding a friend's challenge against a real server and its database. A
 * `ride` books a reward for the challenger and, the first time, one for the rider; `waiting` lists
 * the ids not yet collected, and `collect` pays one out. The tests share eleven riders and the
 * rides these leave behind, so whatever is counted is checked on a new challenger, who starts with
 * no friends.
 */
import { beforeAll, expect, it } from 'vitest';
import { call, newPlayer, type Player, sql, withServer } from './host';

withServer();

/**
 * The name goes out with angle brackets, and the reward shows it as `Rider`.
 */
const ride = (rider: Player, p_uitdager: string, p_circuit = 'kust') =>
  call(
    'rest/v1/rpc/gk_vriend_rit',
    { p_uitdager, p_circuit, p_naam: '<Rider>' },
    { token: rider.token },
  );
const waiting = async ({ token }: Player): Promise<number[]> =>
  (
    await call(
      'rest/v1/gk_beloningen?opgehaald=eq.false&select=id&order=id.asc&limit=20',
      undefined,
      { token },
    )
  ).body.map(({ id }: { id: number }) => id);
const collect = async (p_id: number, { token }: Player) =>
  (await call('rest/v1/rpc/gk_beloning_ophalen', { p_id }, { token })).body;

let riders: Player[];
beforeAll(async () => {
  riders = [];
  // One rider more than the ten that count in a day.
  for (let i = 0; i < 11; i++) riders.push(await newPlayer());
});

it('pays challenger and rider once, whatever is sent together', async () => {
  const [challenger, rider] = [await newPlayer(), riders[0]];
  const rides = await Promise.all(Array.from({ length: 5 }, () => ride(rider, challenger.id)));
  expect(rides.filter(({ body }) => body === true)).toHaveLength(1);
  const [id, ...more] = await waiting(challenger);
  expect(more).toEqual([]);
  // Someone else's reward gives null and stays there for its owner.
  expect(await collect(id, rider)).toBeNull();
  const reward = {
    tokens: 500,
    gems: 3,
    items: ['vlam:uitdager'],
    soort: 'vriend_rit',
    info: { vriend: 'Rider', aantal: 1 },
  };
  expect(await collect(id, challenger)).toEqual(reward);
  expect(await waiting(challenger)).toEqual([]);
  // A device that never heard the answer asks again.
  expect(await collect(id, challenger)).toEqual(reward);

  const [welcome] = await waiting(rider);
  expect(await collect(welcome, rider)).toMatchObject({ tokens: 250, soort: 'welkom_vriend' });
  await ride(rider, riders[1].id);
  // The welcome is for a rider's first ride alone: a second challenger brings no new one.
  expect(await waiting(rider)).toEqual([]);
});

it('books a reward once into a wallet that is kept here', async () => {
  const [challenger, rider] = [await newPlayer(), riders[3]];
  const { token } = challenger;
  const wallet = { p_tokens: 100, p_gems: 0, p_bezit: [] };
  await call('rest/v1/rpc/gk_pm_overzetten', wallet, { token });
  await ride(rider, challenger.id);
  const [id] = await waiting(challenger);
  const booked = { tokens: 600, gems: 3, bezit: ['vlam:uitdager'] };
  // 100 + 500 tokens and 0 + 3 gems. Asking again answers the same wallet, not 1100 tokens.
  expect((await collect(id, challenger)).pm).toMatchObject(booked);
  expect((await collect(id, challenger)).pm).toMatchObject(booked);
});

it('counts no ride for oneself, for nobody, or from a guest', async () => {
  const [rider] = riders;
  expect((await ride(rider, rider.id)).body).toBe(false);
  expect((await ride(rider, '00000000-0000-4000-8000-000000000000')).body).toBe(false);
  expect((await ride(rider, riders[2].id, 'nowhere')).body).toBe(false);
  expect((await ride({ ...rider, token: '' }, riders[2].id)).status).toBe(401);
  expect((await call('rest/v1/gk_beloningen', { tokens: 9 }, { token: rider.token })).status).toBe(
    400,
  );
});

it('gives things at one, five and ten friends, and counts ten a day', async () => {
  const challenger = await newPlayer();
  const counted = await Promise.all(riders.map((rider) => ride(rider, challenger.id)));
  expect(counted.filter(({ body }) => body === true)).toHaveLength(10);
  const items: string[][] = [];
  for (const id of await waiting(challenger)) items.push((await collect(id, challenger)).items);
  // The ids ascend, so this list runs from the first friend to the tenth: one thing at 1 and at 5,
  // two at 10.
  expect(items.map((list) => list.length)).toEqual([1, 0, 0, 0, 1, 0, 0, 0, 0, 2]);

  // The eleven went out together, so which one was turned away may differ from run to run.
  const left = riders[counted.findIndex(({ body }) => body === false)];
  // Puts the rides outside the day that is counted; they still add to the total, 10 + 1 = 11.
  await sql(`update game.rides set at = at - interval '25 hours'`);
  expect((await ride(left, challenger.id)).body).toBe(true);
  const { token } = challenger;
  expect((await call('rest/v1/rpc/gk_vrienden_aantal', {}, { token })).body).toBe(11);
});
