/*
 * Sends laps and their ghosts to a real server and checks what it lists, refuses, trims and hides.
 * `send` stores a lap and answers with its row, whose id `sendGhost` needs; `top` then reads the
 * list as a device or an account sees it. The tests share one database, so those that count places
 * in a list use a circuit of their own, and `send` gives a lap a new place unless told otherwise,
 * to stay under the hourly limits.
 */
import { randomUUID } from 'node:crypto';
import { beforeAll, expect, it } from 'vitest';
import { store } from '../../src/core/base/storage';
import { cleanName } from '../../src/online/backend';
import { maakVriendCode } from '../../src/online/friendcode';
import { call, newPlayer, type Player, sql, withServer } from './host';

withServer();

/**
 * A lap that the server accepts as it stands; `more` replaces single fields, so a refusal comes
 * from that field alone.
 */
const lapOf = (device: string, more: object = {}) => ({
  apparaat_id: device,
  naam: 'Ada',
  circuit: 'kust',
  niveau: 'medium',
  ronde_ms: 60_000,
  tijd_ms: 181_000,
  rondes: 3,
  modus: 'oefen',
  auto: 'gt',
  pk: 300,
  versie: 'v142',
  ...more,
});
let places = 0;
/**
 * The `prefer` header asks for the stored row back, as the tests need its id. A guest sends when
 * `by` is left out.
 */
const send = (lap: object, by?: Player, place = `10.0.0.${places++}`) =>
  call('rest/v1/gk_tijden', lap, {
    token: by?.token,
    place,
    headers: { prefer: 'return=representation' },
  });
const top = async (device: string, by?: Player, p_aantal = 10, p_circuit = 'kust') =>
  (
    await call(
      'rest/v1/rpc/gk_top_ronde',
      { p_circuit, p_apparaat: device, p_aantal },
      { token: by?.token },
    )
  ).body;
const CODE = 'GT1abc-_9';
const sendGhost = (tijd_id: number, device: string, by?: Player, data = CODE) =>
  call('rest/v1/gk_geesten', { tijd_id, apparaat_id: device, data }, { token: by?.token });

let ada: Player;
beforeAll(async () => {
  ada = await newPlayer();
  const profile = { id: ada.id, weergavenaam: 'Ada L', leeftijd_ok: true };
  await call('rest/v1/profiles?on_conflict=id', profile, {
    token: ada.token,
    headers: { prefer: 'resolution=merge-duplicates' },
  });
});

it('lists each player’s best lap once, and the caller wherever they stand', async () => {
  const [guest, ...others] = Array.from({ length: 5 }, randomUUID);
  const circuit = 'duin';
  // Four rivals at 50.000 to 50.003 s take places 1 to 4, so the guest comes fifth.
  for (const [i, device] of others.entries())
    await send(lapOf(device, { circuit, naam: `Rival ${i}`, ronde_ms: 50_000 + i }));
  await send(lapOf(guest, { circuit, ronde_ms: 70_000 }));
  const { status, body } = await send(lapOf(guest, { circuit, ronde_ms: 65_000 }));
  expect([status, body[0].id]).toEqual([201, expect.any(Number)]);
  const list = await top(guest, undefined, 2, circuit);
  // Two rows were asked for; the caller's own is added with its real place.
  expect(list.map((row: { plek: number }) => row.plek)).toEqual([1, 2, 5]);
  expect(list[2]).toEqual({
    plek: 5,
    naam: 'Ada',
    ronde_ms: 65_000,
    ik: true,
    heeft_geest: false,
    id: body[0].id,
    totaal: 5,
  });

  // Signing in takes the guest's laps along, under the account's name.
  await send(lapOf(guest, { circuit, naam: 'Nobody', ronde_ms: 66_000 }), ada);
  // A new device asks, so the laps can only be found through the account. Five players stay five:
  // guest and account have become one, with 65,000 still ahead of the new 66,000.
  const after = await top(randomUUID(), ada, 10, circuit);
  expect(after).toHaveLength(5);
  expect(after[4]).toMatchObject({ naam: 'Ada L', ronde_ms: 65_000, ik: true });
});

// `toString` is a name that plain JavaScript objects inherit, so a bare lookup in a table of
// circuits would find it.
it.each<[string, object]>([
  ['on no circuit', { circuit: 'toString' }],
  ['with markup as a name', { naam: '<b>Ada' }],
  ['faster than any car', { ronde_ms: 27_000 }],
  ['without a time', { ronde_ms: null }],
  ['on no level', { niveau: 'god' }],
  ['in a car with markup', { auto: '<img>' }],
  ['of no device', { apparaat_id: 'me' }],
  ['with a column of the table behind', { account: randomUUID() }],
])('refuses a lap %s', async (_, wrong) => {
  expect((await send(lapOf(randomUUID(), wrong))).status).toBe(400);
});

// The third name is 17 UTF-16 units long, as the emoji takes two; a cut at 16 would leave half of
// it. The last has a backslash and a quote, which need escaping in JSON.
it.each(['😈', 'Äda 🏁', `${'A'.repeat(15)}😈`, 'a\\"b'])(
  'lists a player called %j',
  async (name) => {
    const device = randomUUID();
    const circuit = 'nacht';
    expect((await send(lapOf(device, { circuit, naam: cleanName(name) }))).status).toBe(201);
    const row = (await top(device, undefined, 1, circuit)).find((r: { ik: boolean }) => r.ik);
    expect(row.naam).toBe(cleanName(name));
  },
);

it('keeps a player’s best laps on a circuit', async () => {
  const device = randomUUID();
  for (let i = 0; i < 25; i++)
    await send(lapOf(device, { circuit: 'stad-rio', ronde_ms: 60_000 - i }));
  await send(lapOf(device, { circuit: 'stad-rio', ronde_ms: 70_000 }));
  const { rows } = await sql(
    'select ronde_ms from game.laps where apparaat_id = $1 order by ronde_ms desc',
    [device],
  );
  // The laps ran from 60,000 down to 59,976. The twenty best are 59,995 and below, and the newest
  // lap stays beside them though it is slower, which makes 21 rows.
  expect(rows.map((row) => row.ronde_ms).slice(0, 2)).toEqual([70_000, 59_995]);
  expect(rows).toHaveLength(21);
});

it('gives nobody’s device away', async () => {
  const device = randomUUID();
  const { body } = await send(lapOf(device));
  await sendGhost(body[0].id, device);
  const read = async (path: string) => JSON.stringify((await call(`rest/v1/${path}`)).body);
  expect(await read('gk_tijden?select=*')).toBe('[]');
  expect(await read(`gk_tijden?apparaat_id=eq.${device}`)).toBe('[]');
  expect(await read(`gk_geesten?select=*&tijd_id=eq.${body[0].id}`)).toContain(CODE);
  expect(await read('gk_geesten?select=*')).not.toContain(device);
  expect(await read(`gk_geesten?apparaat_id=eq.${device}`)).toBe('[]');
  expect(JSON.stringify(await top(randomUUID()))).not.toContain(device);
});

it('takes one ghost for a lap, from who drove it, written like a code', async () => {
  const device = randomUUID();
  const [{ id }] = (await send(lapOf(device))).body;
  expect((await sendGhost(id, randomUUID())).status).toBe(401);
  expect((await sendGhost(id, device, ada)).status).toBe(403);
  expect((await sendGhost(id, device, undefined, '<script>')).status).toBe(400);
  // None of the refused tries uses up the lap's one ghost, so the right one still gets 201 and the
  // next 409.
  expect((await sendGhost(id, device)).status).toBe(201);
  expect((await sendGhost(id, device)).status).toBe(409);
  const row = (await top(device)).find((r: { ik: boolean }) => r.ik);
  expect(row).toMatchObject({ id, heeft_geest: true });
});

it('takes the ghost of the wildest lap, and none that is far larger', async () => {
  const device = randomUUID();
  const [{ id }] = (await send(lapOf(device))).body;
  // 100 m/s, all over the road and around itself.
  const data = Array.from({ length: 1800 }, (_, i) => [
    i / 30,
    (i / 30) * 100 + Math.random() * 9,
    Math.random() * 40 - 20,
    Math.random() * 6,
  ]).flat();
  // `maakVriendCode` takes the lap from the store. Its 1800 points, 30 a second for 60 s, hold
  // random numbers, which pack badly and so make a long code.
  store.write('mervald-gt-geest-kust', JSON.stringify({ lengte: 60, data }));
  const code = (await maakVriendCode('kust', 'Ada'))!;
  expect((await sendGhost(id, device, undefined, code.padEnd(3 * code.length, 'a'))).status).toBe(
    400,
  );
  expect((await sendGhost(id, device, undefined, code)).status).toBe(201);
  // A lap that took for ever needs no more either.
  const [slow] = (await send(lapOf(device, { ronde_ms: 2e9 }))).body;
  // The lap lasts 2e9 ms, over 23 days; a limit that simply grew with the time would let this code
  // through.
  const large = `GT1${'a'.repeat(30_000)}`;
  expect((await sendGhost(slow.id, device, undefined, large)).status).toBe(400);
});

it('gives a call one ghost, that of the lap it names', async () => {
  const ids: number[] = [];
  for (const sign of 'ab') {
    const device = randomUUID();
    const [{ id }] = (await send(lapOf(device))).body;
    await sendGhost(id, device, undefined, CODE + sign);
    ids.push(id);
  }
  const read = (query: string) => call(`rest/v1/gk_geesten?${query}`);
  expect((await read(`select=data&tijd_id=eq.${ids[1]}&limit=1`)).body).toEqual([
    { data: `${CODE}b` },
  ]);
  for (const all of ['select=*', 'select=data&order=tijd_id.desc&limit=1', 'circuit=eq.kust'])
    expect([all, (await read(all)).status]).toEqual([all, 400]);
});

it('takes so many laps an hour from a device and from a place, also at once', async () => {
  const device = randomUUID();
  // Each lap has a place of its own here, so the limit of 60 for the device is what stops the last
  // five.
  const all = await Promise.all(Array.from({ length: 65 }, () => send(lapOf(device))));
  expect(all.filter(({ status }) => status === 201)).toHaveLength(60);
  let taken = 0;
  // The server keeps no more calls open than a crowd has.
  for (let batch = 0; batch < 5; batch++) {
    // New devices from one place: 5 x 61 = 305 laps, of which 300 are taken.
    const many = Array.from({ length: 61 }, () => send(lapOf(randomUUID()), undefined, '10.9.9.9'));
    taken += (await Promise.all(many)).filter(({ status }) => status === 201).length;
  }
  expect(taken).toBe(300);
});

it('answers from a thousand players with ten laps each at once', async () => {
  // Written straight into the table, as the hourly limits would stop 10,000 calls. `n % 1000`
  // gives both device and time, so each device has ten equal laps and number 999 is the slowest at
  // 40,999 ms.
  await sql(`insert into game.laps (apparaat_id, naam, circuit, niveau, ronde_ms, modus)
    select ('00000000-0000-4000-8000-' || lpad((n % 1000)::text, 12, '0'))::uuid, 'Driver', 'berg',
      'hard', 40000 + n % 1000, 'oefen' from generate_series(1, 10000) n`);
  // Gives the query planner statistics that match so many new rows before anything is measured.
  await sql('analyze game.laps');
  const slowest = '00000000-0000-4000-8000-000000000999';
  expect(await top(slowest, undefined, 10, 'berg')).toHaveLength(11);
  /** The database's own figure, as calls also wait for whatever else this machine does (ms). */
  const quickest = async (query: string): Promise<number> => {
    const times: number[] = [];
    for (let i = 0; i < 12; i++) {
      const { rows } = await sql(`explain (analyze, format json) ${query}`);
      times.push(rows[0]['QUERY PLAN'][0]['Execution Time']);
    }
    // The smallest of twelve is the one least disturbed by other work.
    return Math.min(...times);
  };
  const list = await quickest(`select * from public.gk_top_ronde('berg', '${slowest}')`);
  const sorted = await quickest(
    "select * from game.laps where circuit = 'berg' order by naam, ronde_ms",
  );
  // Measured against a plain sort of the same rows on the same machine, so that a slow machine
  // alone doesn't fail it.
  expect(list).toBeLessThan(10 * sorted);
});
