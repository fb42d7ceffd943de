import {
  cpSync,
  existsSync,
  readdirSync,
  readFileSync,
  rmSync,
  statSync,
  writeFileSync,
} from 'node:fs';
import { request } from 'node:http';
import { connect, type Socket } from 'node:net';
import { join } from 'node:path';
import { expect, it, vi } from 'vitest';
import { databaseFolder } from '../../server/database';
import { runningPostgres, startPostgres } from '../../server/postgres';
import { startServer } from '../../server/server';
import {
  call,
  newPlayer,
  PASSWORD,
  secrets,
  server,
  settings,
  signIn,
  sql,
  start,
  withServer,
} from './host';

withServer();

/** A path exactly as written, which a browser would tidy up first. */
const get = (path: string): Promise<{ status?: number; text: string }> =>
  new Promise((done, failed) => {
    request({ port: new URL(server.url).port, path }, (response) => {
      let text = '';
      response.on('data', (part) => (text += part));
      response.on('end', () => done({ status: response.statusCode, text }));
    })
      .on('error', failed)
      .end();
  });

it('serves the page, which it tells where the configuration lies, and nothing beside it', async () => {
  const { text } = await get('/?taal=nl');
  expect(text).toContain('the game');
  const told = /name="gk-configuration" content="([^"]*)"/.exec(text)![1];
  const { online } = JSON.parse((await get(new URL(told, server.url).pathname)).text);
  expect(online).toMatchObject({ aan: true, supabaseUrl: server.url, supabaseKey: server.key });

  for (const path of [
    '/../secrets.json',
    '/%2e%2e/secrets.json',
    '/..%2fsecrets.json',
    '/..%5csecrets.json',
    '/./..//secrets.json',
    '/page/../../secrets.json',
    '//secrets.json',
    '/%00',
    '/%',
  ]) {
    const answer = await get(path);
    expect([path, answer.status! >= 400, answer.text.includes('signing')]).toEqual([
      path,
      true,
      false,
    ]);
  }
});

it.each([
  ['film.mp4', 'video/mp4'],
  ['film.webm', 'video/webm'],
])('sends %s in pieces, as Safari asks for it', async (name, kind) => {
  writeFileSync(join(settings.page, name), 'a film');
  const piece = await fetch(`${server.url}/${name}`, { headers: { range: 'bytes=0-1' } });
  expect([piece.status, await piece.text()]).toEqual([206, 'a ']);
  expect(piece.headers.get('content-type')).toBe(kind);
  expect(piece.headers.get('content-range')).toBe('bytes 0-1/6');
});

it.each([
  ['bytes=4-', 206, 'lm'],
  ['bytes=-2', 200, 'a film'],
  ['bytes=9-', 416, ''],
  ['bytes=4-2', 416, ''],
  ['bytes=0-99999999999999999999', 416, ''],
  ['all', 416, ''],
])('answers the range "%s" without a message', async (range, status, text) => {
  const told = vi.spyOn(console, 'error');
  writeFileSync(join(settings.page, 'film.mp4'), 'a film');
  const piece = await fetch(`${server.url}/film.mp4`, { headers: { range } });
  expect([piece.status, await piece.text()]).toEqual([status, text]);
  expect(told).not.toHaveBeenCalled();
  told.mockRestore();
});

const OPEN_FILES = '/proc/self/fd';
it.skipIf(!existsSync(OPEN_FILES))('closes a film that nobody watches to its end', async () => {
  writeFileSync(join(settings.page, 'long.mp4'), Buffer.alloc(2e7));
  const before = readdirSync(OPEN_FILES).length;
  for (let i = 0; i < 40; i++) {
    const { body } = await fetch(`${server.url}/long.mp4`);
    await body!.cancel();
  }
  await expect.poll(() => readdirSync(OPEN_FILES).length).toBeLessThan(before + 20);
});

it.skipIf(!existsSync(OPEN_FILES))('opens no hundred films for one connection', async () => {
  writeFileSync(join(settings.page, 'long.mp4'), Buffer.alloc(2e7));
  const before = readdirSync(OPEN_FILES).length;
  const socket = connect(Number(new URL(server.url).port), '127.0.0.1').pause();
  socket.on('error', () => {});
  socket.write('GET /long.mp4 HTTP/1.1\r\nhost: x\r\n\r\n'.repeat(100));
  expect((await get('/')).status).toBe(200);
  expect(readdirSync(OPEN_FILES).length).toBeLessThan(before + 20);
  socket.destroy();
});

const save = (token: string, size: number) =>
  call(
    'rest/v1/cloud_saves?on_conflict=user_id,game',
    { game: 'grimmox-korvel', data: { all: 'x'.repeat(size) } },
    { token, headers: { prefer: 'resolution=merge-duplicates' } },
  );

/** An account from before there was a limit to its progress. */
async function oldPlayer() {
  const player = await newPlayer();
  await sql(`set session_replication_role = replica;
    insert into public.cloud_saves (user_id, game, data)
      values ('${player.id}', 'grimmox-korvel', json_build_object('all', repeat('x', 7900000)))`);
  return player;
}

/** Asks for an account's progress so many times at once and takes no more than the first answer's beginning. */
function ask(token: string, place: string, begun: () => void, times = 1): Socket {
  const socket = connect(Number(new URL(server.url).port), '127.0.0.1');
  socket.on('error', () => {});
  socket.once('data', () => {
    socket.pause();
    begun();
  });
  const head = { apikey: server.key, authorization: token, 'x-forwarded-for': place };
  const lines = Object.entries(head).map((entry) => `${entry.join(': ')}\r\n`);
  const call = `GET /rest/v1/cloud_saves HTTP/1.1\r\nhost: x\r\n${lines.join('')}\r\n`;
  socket.write(call.repeat(times));
  return socket;
}

it('goes on loading after callers have left with a call behind another', async () => {
  const { token } = await newPlayer();
  for (let n = 0; n < 4; n++) {
    const sockets: Socket[] = [];
    await new Promise<void>((begun) => {
      for (let i = 0; i < 8; i++) sockets.push(ask(token, `10.1.${n}.1`, begun, 2));
    });
    for (const socket of sockets) socket.destroy();
  }
  expect((await save(token, 5e5)).status).toBe(201);
  expect((await call('rest/v1/cloud_saves', undefined, { token })).body).toHaveLength(1);
});

it('lets others save while an account takes nothing of all that it asks for', async () => {
  const { token } = await oldPlayer();
  let begun = 0;
  const sockets = Array.from({ length: 40 }, (_, n) => ask(token, `10.${n}.0.1`, () => begun++));
  await expect.poll(() => begun).toBe(4);
  const other = await newPlayer();
  expect((await save(other.token, 5e5)).status).toBe(201);
  expect((await call('rest/v1/cloud_saves', undefined, other)).body).toHaveLength(1);
  // They came between those who still wait.
  expect(begun).toBeLessThan(sockets.length);
  for (const socket of sockets) socket.destroy();
});

it('leaves others a connection to the database, from however many places one account calls', async () => {
  const { id, token } = await newPlayer();
  const other = await newPlayer();
  // Whoever reads the table meanwhile keeps a connection.
  let isLocked = true;
  const lock = sql('begin; lock table profiles; select pg_sleep(3); commit').then(() => {
    isLocked = false;
  });
  await new Promise((done) => setTimeout(done, 500));
  const path = `rest/v1/profiles?id=eq.${id}`;
  const calls = Array.from({ length: 26 }, (_, n) =>
    call(path, undefined, { token, place: `10.3.${n >> 1}.1` }),
  );
  await new Promise((done) => setTimeout(done, 500));
  expect((await call('rest/v1/cloud_saves', undefined, other)).status).toBe(200);
  expect(isLocked).toBe(true);
  await Promise.all([lock, ...calls]);
});

it('keeps the room of an account that had more than others may have now', async () => {
  const { token } = await oldPlayer();
  expect((await save(token, 7.95e6)).status).toBe(201);
  const { body } = await call('rest/v1/cloud_saves', undefined, { token });
  expect(body[0].data.all).toHaveLength(7.95e6);
  expect((await save((await newPlayer()).token, 2e6)).status).toBe(413);
});

it('keeps what it acknowledged and goes on when the database is killed', async () => {
  const connection = async (): Promise<number> =>
    (
      await sql(`select pid from pg_stat_activity
        where application_name = 'game server' and pid <> pg_backend_pid()`)
    ).rows[0].pid;
  const head = async (): Promise<number> =>
    (await runningPostgres(databaseFolder(settings), secrets().database))!.pid;
  let over = false;
  const players = await Promise.all(
    Array.from({ length: 4 }, async () => ({ ...(await newPlayer()), saved: 0 })),
  );
  const name = (n: number): string => `save ${n}`;
  const saving = players.map(async (player) => {
    const { id, token } = player;
    const headers = { prefer: 'resolution=merge-duplicates' };
    for (let n = 1; !over; n++) {
      const row = { id, weergavenaam: name(n), leeftijd_ok: true };
      const answer = await call('rest/v1/profiles?on_conflict=id', row, { token, headers });
      if (answer.status === 201) player.saved = n;
      else await new Promise((done) => setTimeout(done, 20));
    }
  });
  for (const victim of [connection, head, connection]) {
    process.kill(await victim(), 'SIGKILL');
    await new Promise((done) => setTimeout(done, 300));
    const before = players.map(({ saved }) => saved);
    await expect.poll(() => players.every(({ saved }, i) => saved > before[i])).toBe(true);
  }
  over = true;
  await Promise.all(saving);
  for (const { id, token, saved } of players) {
    const { body } = await call(`rest/v1/profiles?id=eq.${id}`, undefined, { token });
    expect(body[0].weergavenaam).toBe(name(saved));
  }
});

it('keeps its secrets to its owner', () => {
  expect(statSync(join(settings.data, 'secrets.json')).mode & 0o077).toBe(0);
  expect(statSync(databaseFolder(settings)).mode & 0o077).toBe(0);
});

it('runs beside a server on a copy of its folder, each with a database of its own', async () => {
  const copy = `${settings.data}-copy`;
  const { email } = await newPlayer();
  await server.stop();
  cpSync(settings.data, copy, { recursive: true });
  await start();
  // Copied while a server runs, a folder names the database of that one.
  const [running, copied] = [settings.data, copy].map((data) =>
    join(data, 'database/postmaster.pid'),
  );
  const before = readFileSync(running, 'utf8');
  writeFileSync(copied, before);
  const second = await startServer({ ...settings, data: copy });
  expect(readFileSync(running, 'utf8')).toBe(before);
  expect((await signIn(email, PASSWORD)).status).toBe(200);
  await second.stop();
  rmSync(copy, { recursive: true });
});

it('finds a database that a killed server left over, but lets a running server alone', async () => {
  const { email } = await newPlayer();
  await expect(startServer(settings)).rejects.toThrow('running already');
  expect((await signIn(email, PASSWORD)).status).toBe(200);

  await server.stop();
  const folder = databaseFolder(settings);
  await startPostgres(folder, secrets().database);
  const { pid } = (await runningPostgres(folder, secrets().database))!;
  await start();
  expect(() => process.kill(pid, 0)).toThrow();
  expect((await signIn(email, PASSWORD)).status).toBe(200);
});
