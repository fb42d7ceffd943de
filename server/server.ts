/** The game's server: page, configuration and backend at one address. */

import { Resolver } from 'node:dns/promises';
import { existsSync, readFileSync } from 'node:fs';
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import type { AddressInfo, Socket } from 'node:net';
import { join } from 'node:path';
import { callAsOwner, openDatabase } from './database';
import { mailer, type SendMail } from './mail';
import { CONFIGURATION, filesOf } from './page';
import { placeOf, roomFor } from './places';
import { makeDataFolder } from './postgres';
import { Refusal } from './refusal';
import { answerRest, type Catalog, readCatalog } from './rest';
import { type Claims, readSecrets, readToken, writeFirst } from './secrets';
import type { Settings } from './settings';
import {
  answerSignin,
  deadLink,
  forgetOld,
  linkPage,
  pressLink,
  type Signin,
  stillSignedIn,
} from './signin';
import { takingTurns } from './turns';
import { invite } from './uitnodiging';

/**
 * The largest bodies (bytes): those about signing in, and all others, where a friend's lap is the longest.
 * How large an account's progress can be says the database.
 */
const LARGEST = { signin: 2 ** 13, other: 2 ** 18 };
/**
 * Signs outside quotes in a body. The game sends text in quotes; ten million brackets would take seconds
 * to read, and gigabytes.
 */
const MOST_SIGNS = 10_000;
/** Codes of invitations an hour from one place: each takes its time to read. */
const INVITES = 100;
const HOUR = 3_600_000;
const MINUTE = 60_000;
/** A call has this long to arrive; the game waits 10 s at most (ms). */
const ARRIVES = 30_000;
/** What nobody takes anything of for so long is given up; a film that was paused asks for the rest (ms). */
const STANDS_STILL = 120_000;
/**
 * What is open at once: calls with their bodies and answers, connections, and answers on each of them. A
 * browser asks for one after the other, but the next call can come before the last answer counts as gone.
 */
const MOST = { calls: 250, connections: 1000, answers: 2 };
/**
 * Connections that wait to be taken. Where no more fit, the system leaves a new one out, and its browser
 * tries again only after seconds.
 */
const WAITING = 4096;
/** Files that the server keeps open for itself. */
const OWN_FILES = 100;
/** Names under which a browser reaches its own machine. */
const THIS_MACHINE = ['localhost', '127.0.0.1', '[::1]'];

export interface GameServer {
  /** address on this machine */
  url: string;
  /** the public key of its calls */
  key: string;
  stop(): Promise<void>;
}

/** What tests choose beside the settings. */
export interface Options {
  sendMail?: SendMail;
  /** life of an access token (s) */
  tokenLife?: number;
  /** whether a mail address can exist, by its domain */
  domainExists?(domain: string): Promise<boolean>;
}

/** Whether a body has more signs outside quotes than the game ever sends; white space costs nothing. */
function isDense(body: string): boolean {
  let signs = 0;
  let quoted = false;
  for (let i = 0; i < body.length; i++) {
    const sign = body.charCodeAt(i);
    if (sign === 34) quoted = !quoted;
    else if (quoted && sign === 92) i++;
    else if (!quoted && sign > 32 && ++signs > MOST_SIGNS) return true;
  }
  return false;
}

function readBody(request: IncomingMessage, most: number): Promise<string> {
  return new Promise((done, failed) => {
    const broken = (): void => failed(new Refusal(400, 'broken_off', 'the body was broken off'));
    // Of one that ended before, nothing more is told.
    if (request.destroyed) return broken();
    const parts: Buffer[] = [];
    let size = 0;
    request.on('data', (part: Buffer) => {
      size += part.length;
      if (size <= most) {
        parts.push(part);
        return;
      }
      parts.length = 0;
      failed(new Refusal(413, 'too_large', 'the body is too large'));
    });
    request.on('end', () => {
      const body = Buffer.concat(parts).toString();
      if (isDense(body)) failed(new Refusal(400, 'too_dense', 'the body must be text in quotes'));
      else done(body);
    });
    for (const event of ['error', 'close']) request.on(event, broken);
  });
}

function readAddress({ url }: IncomingMessage): { path: string; query: URLSearchParams } {
  try {
    const { pathname, searchParams } = new URL(`http://game${url}`);
    return { path: decodeURIComponent(pathname), query: searchParams };
  } catch {
    throw new Refusal(400, 'bad_address', 'this is no address');
  }
}

function parseBody(body: string): Record<string, unknown> {
  try {
    const value: unknown = JSON.parse(body || '{}');
    if (typeof value === 'object' && value !== null) return value as Record<string, unknown>;
  } catch {
    // told below
  }
  throw new Refusal(400, 'bad_json', 'the body must be a JSON object');
}

/** The caller's account; null for a guest, who sends the public key alone. */
async function claimsOf(
  { pool, secrets }: Signin,
  request: IncomingMessage,
): Promise<Claims | null> {
  if (request.headers.apikey !== secrets.key) {
    throw new Refusal(401, 'no_api_key', 'the header "apikey" must hold the public key');
  }
  const token = request.headers.authorization?.replace(/^Bearer /i, '') ?? secrets.key;
  if (token === secrets.key) return null;
  const claims = readToken(token, secrets.signing);
  if (claims && (await stillSignedIn(pool, claims))) return claims;
  throw new Refusal(401, 'bad_jwt', 'the access token is not valid');
}

/** How many connections there can be: a system allows a process only so many open files. */
function mostConnections(): number {
  const { userLimits } = process.report.getReport() as {
    userLimits?: { open_files: { soft: number | 'unlimited' } };
  };
  const files = Number(userLimits?.open_files.soft) || Number.POSITIVE_INFINITY;
  return Math.min(MOST.connections, Math.floor((files - OWN_FILES) / (1 + MOST.answers)));
}

/** False only when nobody knows the domain; a name server that is away proves nothing. */
const domainExists = (domain: string): Promise<boolean> =>
  new Resolver({ timeout: 1500, tries: 1 }).resolveMx(domain).then(
    () => true,
    ({ code }) => code !== 'ENOTFOUND',
  );

interface Configuration {
  online?: Record<string, unknown>;
}

/**
 * Reads the configuration as the server's owner wrote it, who begins with the example. While it is being
 * written, or has a slip, the last one counts.
 */
function configurationOf(data: string): () => Configuration {
  const file = join(data, 'configuration.json');
  const example = readFileSync(join(import.meta.dirname, 'configuration.json'), 'utf8');
  if (!existsSync(file)) writeFirst(file, example);
  let last: Configuration = JSON.parse(example);
  return () => {
    try {
      last = JSON.parse(readFileSync(file, 'utf8'));
    } catch (error) {
      tellFault('configuration.json', error as Error);
    }
    return last;
  };
}

/** For a page that needs nothing else, and that nobody shows inside another. */
const PAGE_ALONE = {
  'content-type': 'text/html; charset=utf-8',
  'cache-control': 'no-store',
  'content-security-policy':
    "default-src 'none'; style-src 'unsafe-inline'; frame-ancestors 'none'; base-uri 'none'",
  'referrer-policy': 'no-referrer',
};

/** Long answers go in pieces, which show how much of them was taken (bytes). */
const PIECE = 2 ** 14;

function sendJson(response: ServerResponse, status: number, body: string): void {
  response.writeHead(status, { 'content-type': 'application/json', 'cache-control': 'no-store' });
  const bytes = Buffer.from(body);
  const sendFrom = (at: number): void => {
    const next = at + PIECE;
    if (next >= bytes.length) response.end(bytes.subarray(at));
    else response.write(bytes.subarray(at, next), (gone) => gone || sendFrom(next));
  };
  sendFrom(0);
}

/** What was wrong last, and when (ms): while the database is away every call says the same. */
const lastFault = { text: '', at: 0 };

function tellFault(where: string, { message }: Error): void {
  if (message === lastFault.text && performance.now() - lastFault.at < MINUTE) return;
  Object.assign(lastFault, { text: message, at: performance.now() });
  console.error(`${where}:`, message);
}

function refuse(request: IncomingMessage, response: ServerResponse, error: Error): void {
  const known = error instanceof Refusal;
  if (!known) tellFault(`${request.method} ${request.url?.split('?')[0]}`, error);
  const { status, code, message } = known
    ? error
    : new Refusal(500, 'unexpected_failure', 'something went wrong here');
  if (response.headersSent) response.destroy();
  else
    sendJson(response, status, JSON.stringify({ code, error_code: code, msg: message, message }));
}

export async function startServer(settings: Settings, options: Options = {}): Promise<GameServer> {
  makeDataFolder(settings.data);
  const secrets = readSecrets(settings.data);
  const configuration = configurationOf(settings.data);
  const { pool, close } = await openDatabase(settings, secrets.database, true);
  const { page, smtpUrl, mailFrom, publicUrl, proxy } = settings;
  const sendFile = filesOf(page);

  /** The addresses of this server: nowhere else does a sign-in lead back to. */
  const origins = new Set<string>();
  const signin: Signin = {
    pool,
    secrets,
    sendMail: options.sendMail ?? (smtpUrl ? mailer(smtpUrl, mailFrom) : undefined),
    tokenLife: options.tokenLife,
    mayReturnTo: (address) => URL.canParse(address) && origins.has(new URL(address).origin),
  };

  const progressInTurn = takingTurns({ one: 4, all: 64, patience: 2000 });
  // A place, or an account, has fewer than there are connections to the database.
  const callsInTurn = takingTurns({ one: 8, all: 100 });
  // These may wait for a mail server or a name server, and nobody else waits for them.
  const mailsInTurn = takingTurns({ one: 16, all: 100 });
  const callsOpen = roomFor(MOST.calls);
  const connectionsOpen = roomFor(mostConnections());

  /** A browser opens a mail's link, so it brings no key; then somebody presses the button there. */
  const answerLink = async (
    response: ServerResponse,
    token: string,
    pressed: boolean,
    origin: string,
  ): Promise<void> => {
    const html = pressed ? null : await linkPage(pool, token);
    if (html) {
      response.writeHead(200, PAGE_ALONE).end(html);
      return;
    }
    const location = pressed ? await pressLink(signin, token, origin) : deadLink(`${origin}/`);
    response.writeHead(303, { location, 'referrer-policy': 'no-referrer' }).end();
  };

  const answer = async (request: IncomingMessage, response: ServerResponse): Promise<void> => {
    const { method = 'GET', headers } = request;
    const { path: pathname, query } = readAddress(request);
    const asked = `http://${headers.host}`;
    const origin = publicUrl ?? (origins.has(asked) ? asked : [...origins][0]);

    const [, part, path] = /^\/(auth|rest|functions)\/v1\/(.*)$/.exec(pathname) ?? [];
    if (!part && pathname !== CONFIGURATION) {
      if (method !== 'GET' && method !== 'HEAD') throw new Refusal(405, 'method', 'only GET');
      sendFile(pathname, request, response);
      return;
    }
    // A page from elsewhere, such as the app's, may call too: nothing here relies on cookies.
    response.setHeader('access-control-allow-origin', '*');
    if (method === 'OPTIONS') {
      response.setHeader('access-control-allow-methods', 'GET, POST, PUT');
      response.setHeader(
        'access-control-allow-headers',
        headers['access-control-request-headers'] ?? '',
      );
      response.writeHead(204).end();
      return;
    }
    if (!part) {
      const told = configuration();
      const here = { supabaseUrl: origin, supabaseKey: secrets.key };
      // Without mails friends are invited by message only.
      const online = { ...told.online, ...here, ...(!signin.sendMail && { uitnodigingen: false }) };
      sendJson(response, 200, JSON.stringify({ ...told, online }));
      return;
    }
    const place = placeOf(request, proxy);
    callsOpen(place, response);
    if (part === 'auth' && path === 'verify') {
      const token = query.get('token') ?? '';
      const pressed = method === 'POST';
      await callsInTurn([place], response, () => answerLink(response, token, pressed, origin));
      return;
    }
    const claims = await claimsOf(signin, request);
    const work = async (body: string): Promise<void> => {
      if (part === 'rest') {
        const prefer = String(headers.prefer ?? '');
        const call = { method, path, query, body, prefer, claims, place };
        const { status, body: result } = await answerRest(pool, catalog, call);
        sendJson(response, status, result);
        return;
      }
      if (part === 'functions') {
        if (path !== 'uitnodiging') throw new Refusal(404, 'no_function', `no function "${path}"`);
        const { rows } = await pool.query('select game.may($1, $2, $3, $4) as may', [
          'invite from a place',
          place,
          INVITES,
          '1 hour',
        ]);
        if (!rows[0].may) {
          sendJson(response, 200, JSON.stringify({ ok: false, reden: 'druk' }));
          return;
        }
        const reply = await invite(new Request(origin, { method: 'POST', body }), {
          account: claims?.sub ?? null,
          place,
          page: `${origin}/`,
          ask: async (procedure, args) => (await callAsOwner(pool, procedure, args)) ?? null,
          domainExists: options.domainExists ?? domainExists,
          send: async (mail) => signin.sendMail?.(mail),
        });
        sendJson(response, reply.status, await reply.text());
        return;
      }
      const name = `${method} ${path}`;
      const call = { name, query, body: parseBody(body), claims, place, origin };
      const result = await answerSignin(signin, call);
      sendJson(response, result ? 200 : 204, result ? JSON.stringify(result) : '');
    };
    // How large the answer to a question is shows too late.
    const short = method === 'POST' && Number(headers['content-length']) <= LARGEST.other;
    if (claims && part === 'rest' && path === 'cloud_saves' && !short) {
      await progressInTurn([claims.sub, place], response, async () => {
        const { rows } = await pool.query('select game.most_progress($1) as most', [claims.sub]);
        await work(await readBody(request, rows[0].most));
      });
    } else {
      const body = await readBody(request, part === 'auth' ? LARGEST.signin : LARGEST.other);
      const mails = part === 'functions' || (path === 'signup' && !!signin.sendMail);
      const whose = [claims?.sub ?? place, place];
      await (mails ? mailsInTurn : callsInTurn)(whose, response, () => work(body));
    }
  };

  /** The calls of each connection: the one that is being answered, then those behind it. */
  const unanswered = new WeakMap<Socket, (() => void)[]>();
  const server = createServer(
    { requestTimeout: ARRIVES, connectionsCheckingInterval: 5000 },
    (request, response) => {
      const { socket } = request;
      connectionsOpen(placeOf(request, proxy), socket);
      const calls = unanswered.get(socket) ?? [];
      unanswered.set(socket, calls);
      const begin = (): void => {
        // An answer has its connection when it is the first there. Of any other nobody would hear that
        // its caller has left, and whatever is held for it would never be given back.
        if (!response.socket) return;
        response.once('close', () => {
          calls.shift();
          calls[0]?.();
        });
        answer(request, response).catch((e) => refuse(request, response, e));
      };
      if (calls.push(begin) > MOST.answers) socket.destroy();
      else if (calls.length === 1) begin();
    },
  );
  server.timeout = STANDS_STILL;
  server.on('connection', (socket) =>
    connectionsOpen(placeOf({ socket, headers: {} }, proxy), socket),
  );

  let catalog: Catalog;
  const cleaning = setInterval(() => forgetOld(pool).catch(() => {}), HOUR);
  const stop = async () => {
    clearInterval(cleaning);
    // None may come between the two.
    const closed = new Promise((done) => server.close(done));
    server.closeAllConnections();
    await closed;
    await close();
  };
  try {
    const { rows } = await pool.query(`select to_regclass('auth.mail_links') is not null as own`);
    if (!rows[0].own) throw new Error('This database belongs to a service with its own sign-in.');
    await forgetOld(pool);
    catalog = await readCatalog(pool);
    await new Promise<void>((done, failed) => {
      server.once('error', failed);
      server.listen({ port: settings.port, backlog: WAITING }, done);
    });
  } catch (error) {
    await stop();
    throw error;
  }
  const { port } = server.address() as AddressInfo;
  for (const name of THIS_MACHINE) origins.add(`http://${name}:${port}`);
  if (publicUrl) origins.add(publicUrl);
  return { url: `http://localhost:${port}`, key: secrets.key, stop };
}
