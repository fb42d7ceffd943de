/** A real server on a new database for the tests of one file, and calls to it. */
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { QueryResult } from 'pg';
import { afterAll, beforeAll } from 'vitest';
import { databaseFolder, openDatabase } from '../../server/database';
import type { Mail } from '../../server/mail';
import { runningPostgres } from '../../server/postgres';
import { readSecrets, type Secrets } from '../../server/secrets';
import { type GameServer, type Options, startServer } from '../../server/server';
import type { Settings } from '../../server/settings';

export interface Answer {
  status: number;
  // biome-ignore lint/suspicious/noExplicitAny: each call answers in its own way
  body: any;
}

export interface Player {
  id: string;
  email: string;
  token: string;
  refresh: string;
}

export interface CallOptions {
  /** an account's token; without it a guest calls */
  token?: string;
  method?: string;
  headers?: Record<string, string>;
  /** network address that the call seems to come from */
  place?: string;
}

export const PASSWORD = 'cornering at speed';

export let server: GameServer;
export let settings: Settings;
let started: Options = {};
let players = 0;
/** What the server mailed, the newest last. */
export const mails: Mail[] = [];

/** Starts a server before the tests of the file that calls this; `page` is a built page's folder. */
export function withServer(options: Options = {}, builtPage?: string): void {
  beforeAll(async () => {
    started = options;
    const data = mkdtempSync(join(tmpdir(), 'racer-server-'));
    const page = builtPage ?? join(data, 'page');
    if (!builtPage) {
      mkdirSync(page);
      writeFileSync(join(page, 'index.html'), '<head></head>the game');
    }
    settings = { port: 0, data, page, mailFrom: 'game@example.com', proxy: '127.0.0.1' };
    server = await startServer(settings, options);
  });
  afterAll(async () => {
    await server?.stop();
    if (settings) rmSync(settings.data, { recursive: true, force: true });
  });
}

/** For `withServer`: what is sent can be read in `mails`. */
export const sendMail = async (mail: Mail): Promise<void> => {
  mails.push(mail);
};

/** Starts a server that was stopped again, on the same data. */
export async function start(): Promise<void> {
  server = await startServer(settings, started);
}

export const secrets = (): Secrets => readSecrets(settings.data);

/** Runs a statement as the database's owner. */
export async function sql(statement: string, values?: unknown[]): Promise<QueryResult> {
  const running = await runningPostgres(databaseFolder(settings), secrets().database);
  const { pool, close } = await openDatabase({ ...settings, databaseUrl: running!.url }, '');
  try {
    return await pool.query(statement, values);
  } finally {
    await close();
  }
}

/** The link of a mail, by default of the last one. */
export const mailedLink = ({ html } = mails.at(-1)!): string =>
  /href="([^"]*)"/.exec(html)![1].replaceAll('&amp;', '&');

/** Opens a mail's link and presses its button, as a player does; answers where that leads. */
export async function followLink(link = mailedLink()): Promise<URL> {
  const opened = await fetch(link, { redirect: 'manual' });
  const { headers } =
    opened.status === 200 ? await fetch(link, { method: 'POST', redirect: 'manual' }) : opened;
  return new URL(headers.get('location')!);
}

/** A call as the game sends it; a body makes it a POST. */
export async function call(path: string, body?: unknown, o: CallOptions = {}): Promise<Answer> {
  const response = await fetch(`${server.url}/${path}`, {
    method: o.method ?? (body === undefined ? 'GET' : 'POST'),
    headers: {
      apikey: server.key,
      authorization: `Bearer ${o.token ?? server.key}`,
      'content-type': 'application/json',
      ...(o.place && { 'x-forwarded-for': o.place }),
      ...o.headers,
    },
    body: typeof body === 'string' ? body : JSON.stringify(body),
  });
  const text = await response.text();
  return { status: response.status, body: text ? JSON.parse(text) : null };
}

export const signIn = (email: string, password: string, place?: string): Promise<Answer> =>
  call('auth/v1/token?grant_type=password', { email, password }, { place });

/** Makes an account on a server that sends no mails; each player lives in a place of their own. */
export async function newPlayer(email = `player${players}@example.com`): Promise<Player> {
  const place = `10.200.${players >> 8}.${players++ & 255}`;
  const { body } = await call('auth/v1/signup', { email, password: PASSWORD }, { place });
  return { id: body.user.id, email, token: body.access_token, refresh: body.refresh_token };
}
