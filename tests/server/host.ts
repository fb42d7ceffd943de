/** A real server on a new database for the tests of one file, and calls to it. */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll } from 'vitest';
import type { Mail } from '../../server/mail';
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
}

export const PASSWORD = 'cornering at speed';

let server: GameServer;
let settings: Settings;
let started: Options = {};
let players = 0;
/** What the server mailed, the newest last. */
export const mails: Mail[] = [];

/** Starts a server before the tests of the file that calls this. */
export function withServer(options: Options = {}): void {
  beforeAll(async () => {
    started = options;
    const data = mkdtempSync(join(tmpdir(), 'racer-server-'));
    settings = { port: 0, data, mailFrom: 'game@example.com', proxy: '127.0.0.1' };
    server = await startServer(settings, options);
  });
  afterAll(async () => {
    await server?.stop();
    rmSync(settings.data, { recursive: true, force: true });
  });
}

/** For `withServer`: mails are read in `mails`. */
export const sendMail = async (mail: Mail): Promise<void> => {
  mails.push(mail);
};

export const address = (): string => server.url;
export const dataFolder = (): string => settings.data;

/** Ends the server and starts it again on the same data. */
export async function restart(): Promise<void> {
  await server.stop();
  server = await startServer(settings, started);
}

/** A call as the game sends it; a body makes it a POST. */
export async function call(path: string, body?: unknown, o: CallOptions = {}): Promise<Answer> {
  const response = await fetch(`${server.url}/${path}`, {
    method: o.method ?? (body === undefined ? 'GET' : 'POST'),
    headers: {
      apikey: server.key,
      authorization: `Bearer ${o.token ?? server.key}`,
      'content-type': 'application/json',
      ...o.headers,
    },
    body: typeof body === 'string' ? body : JSON.stringify(body),
  });
  const text = await response.text();
  return { status: response.status, body: text ? JSON.parse(text) : null };
}

/** Makes an account on a server that sends no mails. */
export async function newPlayer(email = `player${players++}@example.com`): Promise<Player> {
  const { body } = await call('auth/v1/signup', { email, password: PASSWORD });
  return { id: body.user.id, email, token: body.access_token, refresh: body.refresh_token };
}
