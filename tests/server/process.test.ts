import { existsSync, readdirSync, statSync, writeFileSync } from 'node:fs';
import { request } from 'node:http';
import { join } from 'node:path';
import { expect, it } from 'vitest';
import { databaseFolder } from '../../server/database';
import { runningPostgres, startPostgres } from '../../server/postgres';
import { startServer } from '../../server/server';
import { newPlayer, PASSWORD, secrets, server, settings, signIn, start, withServer } from './host';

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

it('keeps its secrets to its owner', () => {
  expect(statSync(join(settings.data, 'secrets.json')).mode & 0o077).toBe(0);
  expect(statSync(databaseFolder(settings)).mode & 0o077).toBe(0);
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
