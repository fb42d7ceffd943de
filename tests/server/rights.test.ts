import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { beforeAll, expect, it } from 'vitest';
import { connect } from '../../server/database';
import { startServer } from '../../server/server';
import { call, newPlayer, type Player, settings, sql, withServer } from './host';

withServer();

let ada: Player;
let bob: Player;
beforeAll(async () => {
  ada = await newPlayer();
  bob = await newPlayer();
});

const UPSERT = { prefer: 'resolution=merge-duplicates,return=representation' };
const saveProfile = (by: Player | null, row: object) =>
  call('rest/v1/profiles?on_conflict=id', row, { token: by?.token, headers: UPSERT });
const readProfile = (by: Player | null, { id }: Player) =>
  call(`rest/v1/profiles?id=eq.${id}&select=weergavenaam,leeftijd_ok`, undefined, {
    token: by?.token,
  });

it('lets each account read and write its own profile alone', async () => {
  const row = { id: ada.id, weergavenaam: 'Ada', leeftijd_ok: true, ouder_ok: false };
  expect(await saveProfile(ada, row)).toEqual({ status: 201, body: [row] });
  expect((await saveProfile(ada, { ...row, weergavenaam: 'Äda 🏁' })).body[0].weergavenaam).toBe(
    'Äda 🏁',
  );
  expect((await readProfile(ada, ada)).body).toEqual([
    { weergavenaam: 'Äda 🏁', leeftijd_ok: true },
  ]);

  expect(await readProfile(bob, ada)).toEqual({ status: 200, body: [] });
  expect((await saveProfile(bob, { ...row, weergavenaam: 'Bob' })).status).toBe(403);
  expect((await readProfile(null, ada)).status).toBe(401);
  expect((await saveProfile(ada, { ...row, weergavenaam: '<b>Ada</b>' })).status).toBe(400);
});

it.each([
  ['a table of the sign-in', 'users?select=*', 404],
  ['a table that is none', 'toString?select=*', 404],
  ['a column that is none', 'profiles?select=id,email', 400],
  ['SQL as a column', 'profiles?select=id,(select password from auth.users limit 1)', 400],
  ['a filter on no column', 'profiles?or=(id.eq.1)', 400],
  ['another filter', 'profiles?id=neq.1', 400],
  ['SQL as a value', "profiles?id=eq.1' or 'a'='a", 400],
])('refuses to read %s', async (_, path, status) => {
  expect((await call(`rest/v1/${path}`, undefined, { token: ada.token })).status).toBe(status);
});

it('refuses procedures and parameters that are none, other methods, and garbage', async () => {
  const token = { token: ada.token };
  const statuses = [
    await call('rest/v1/rpc/pg_sleep', { seconds: 1 }, token),
    await call('rest/v1/rpc/gk_is_beheerder', { id: ada.id }, token),
    await call('rest/v1/rpc/gk_is_beheerder', '[1', token),
    await call('rest/v1/profiles', { 'id") values (1);--': 1 }, token),
    await call('rest/v1/profiles', undefined, { ...token, method: 'DELETE' }),
    await call('auth/v1/admin', {}, token),
  ].map(({ status }) => status);
  expect(statuses).toEqual([404, 404, 400, 400, 405, 404]);
});

it.each([
  ['an account’s progress', 'cloud_saves', 2 ** 20],
  ['any other call', 'rpc/gk_is_beheerder', 2 ** 18],
])('takes a body of %s up to its size and no more', async (_, path, most) => {
  const row = JSON.stringify({ game: 'grimmox-korvel', data: { v: 1 } });
  const send = async (size: number) => {
    const body = (path === 'cloud_saves' ? row : '{}').padEnd(size);
    return (await call(`rest/v1/${path}`, body, { token: ada.token })).status;
  };
  expect(await send(most)).toBeLessThan(300);
  expect(await send(most + 1)).toBe(413);
});

it('keeps no larger progress, wherever it comes from', async () => {
  const save = `insert into public.cloud_saves (user_id, game, data)
    values ($1, 'grimmox-korvel', jsonb_build_object('all', repeat('x', $2)))
    on conflict (user_id, game) do nothing`;
  await expect(sql(save, [bob.id, 2 ** 20])).rejects.toThrow('too large');
});

it('takes only so much a day from one place, all lines of an IPv6 site together', async () => {
  const eva = await newPlayer();
  const save = async (place: string, size = 9e5) => {
    const row = { game: 'grimmox-korvel', data: { all: 'x'.repeat(size) } };
    const path = 'rest/v1/cloud_saves?on_conflict=user_id,game';
    return (await call(path, row, { token: eva.token, headers: UPSERT, place })).status;
  };
  expect(await save('2001:db8:1:100::1')).toBe(201);
  await sql('update game.added set bytes = 67108864');
  expect(await save('2001:db8:1:200::1')).toBe(429);
  expect(await save('2001:db8:2:200::1')).toBe(201);
  // As README.md lifts it for whole classes.
  await sql(`insert into game.uses values ('data from a place', '', now() + interval '1 hour')`);
  expect(await save('2001:db8:1:200::1')).toBe(201);
  await sql(`delete from game.uses where who = ''`);
  await sql(`update game.added set until = now()`);
  expect(await save('2001:db8:1:200::1')).toBe(201);
});

it('lets calls from two places clear away yesterday’s counts together', async () => {
  const eva = await newPlayer();
  const row = { game: 'grimmox-korvel', data: {} };
  const path = 'rest/v1/cloud_saves?on_conflict=user_id,game';
  const save = (place: string) => call(path, row, { token: eva.token, headers: UPSERT, place });
  await sql(`truncate game.added`);
  await save('10.1.1.1');
  await save('10.1.1.2');
  await sql(`update game.added set until = now() - interval '1 hour'`);
  // One is at it, and comes to its own.
  const other = sql(`do $$ begin
    delete from game.added where place =
      (select sha256(convert_to(value || '10.1.1.1', 'UTF8')) from game.secret);
    perform pg_sleep(1), set_config('request.headers', '{"x-forwarded-for": "10.1.1.2"}', true);
    perform game.add_bytes(1);
  end $$`);
  await expect
    .poll(
      async () => (await sql(`select from pg_stat_activity where wait_event = 'PgSleep'`)).rowCount,
    )
    .toBe(1);
  expect((await save('10.1.1.1')).status).toBeLessThan(500);
  await other;
});

it('keeps numbers as short as they were written', async () => {
  const body = `{"game": "grimmox-korvel", "data": {"all": [${Array(50).fill('1e131071')}]}}`;
  const eva = await newPlayer();
  expect((await call('rest/v1/cloud_saves', body, { token: eva.token })).status).toBe(201);
  const size = 'select length(data::text) as n from public.cloud_saves where user_id = $1';
  expect((await sql(size, [eva.id])).rows[0].n).toBeLessThan(body.length);
});

it('reads a column once, however often it is named', async () => {
  const path = `cloud_saves?select=${Array(50).fill('data').join()}`;
  await call(
    'rest/v1/cloud_saves',
    { game: 'grimmox-korvel', data: { v: 'x'.repeat(1000) } },
    { token: bob.token },
  );
  const { body } = await call(`rest/v1/${path}`, undefined, { token: bob.token });
  expect(body).toEqual([{ data: { v: 'x'.repeat(1000) } }]);
});

it('knows administrators from their own table, which no call can write', async () => {
  const isAdmin = async ({ token }: Player) =>
    (await call('rest/v1/rpc/gk_is_beheerder', {}, { token })).body;
  expect(await isAdmin(ada)).toBe(false);
  expect((await call('rest/v1/admins', { id: ada.id }, { token: ada.token })).status).toBe(404);
  expect((await call('rest/v1/rpc/gk_is_beheerder', {})).status).toBe(401);
  await sql('insert into game.admins select id from auth.users where email = $1', [ada.email]);
  expect([await isAdmin(ada), await isAdmin(bob)]).toEqual([true, false]);
});

it('deletes an account with all its rows, and nobody else’s', async () => {
  const eva = await newPlayer();
  await saveProfile(eva, { id: eva.id, weergavenaam: 'Eva', leeftijd_ok: true });
  expect((await call('rest/v1/rpc/qj_verwijder_account', {}, { token: eva.token })).status).toBe(
    204,
  );
  expect((await sql('select from public.profiles where id = $1', [eva.id])).rowCount).toBe(0);
  expect((await readProfile(eva, eva)).status).toBe(401);
  expect((await readProfile(ada, ada)).body).toHaveLength(1);
});

/** A hosted service's database: its own sign-in, and rights for everybody on all that is new. */
const HOSTED = `
  create schema auth;
  create table auth.users (id uuid primary key, email text);
  create function auth.uid() returns uuid language sql return null::uuid;
  alter default privileges in schema public grant all on tables to anon, authenticated;
  alter default privileges in schema public grant all on functions to anon, authenticated;`;

/** What calls without an account may use: the list of times. */
const FOR_GUESTS = ['gk_geesten', 'gk_tijden', 'gk_top_ronde'];

const RIGHTS = `
  select oid::regclass::text as name from pg_class
    where relnamespace = 'public'::regnamespace and relkind in ('r', 'v')
      and has_table_privilege('anon', oid, 'select, insert, update, delete, truncate')
  union select proname from pg_proc
    where pronamespace = 'public'::regnamespace and has_function_privilege('anon', oid, 'execute')`;

const CARELESS = `
  select relname as name from pg_class
    where relnamespace = 'public'::regnamespace and relkind = 'r' and not relrowsecurity
  union select proname from pg_proc
    where pronamespace in ('public'::regnamespace, 'game'::regnamespace) and prosecdef
      and not coalesce(proconfig::text like '%search_path=%', false)`;

it.each([
  ['an empty database', 'own', ''],
  ['a hosted service', 'hosted', HOSTED],
])(
  'the SQL files run on %s, also twice, and leave no right to everybody',
  async (_, name, there) => {
    // Its owner is no superuser, as on a database that one rents.
    await sql(`create role ${name} login createrole password 'host'`);
    await sql(`grant anon, authenticated to ${name} with admin option`);
    await sql(`create database ${name} owner ${name}`);
    const { rows } = await sql('select inet_server_port() as port');
    const databaseUrl = `postgresql://${name}:host@127.0.0.1:${rows[0].port}/${name}`;
    const pool = connect(databaseUrl);
    await pool.query(there);
    const folder = join(import.meta.dirname, '../../server/sql');
    for (const file of [...readdirSync(folder).sort(), ...readdirSync(folder).sort()]) {
      await pool.query(readFileSync(join(folder, file), 'utf8'));
    }
    expect((await pool.query(RIGHTS)).rows.map((row) => row.name).sort()).toEqual(FOR_GUESTS);
    expect((await pool.query(CARELESS)).rows).toEqual([]);
    // All networks of one line are one place there too.
    const { rows: places } = await pool.query(`select game.place_of('2001:db8:0:7ff::1') as place`);
    expect(places).toEqual([{ place: '2001:db8:0:700::' }]);
    await pool.end();

    const second = startServer({ ...settings, databaseUrl });
    if (there) await expect(second).rejects.toThrow('own sign-in');
    else await (await second).stop();
  },
);
