/** Keys, passwords and tokens: what makes them, and what checks them. */
import {
  createHash,
  createHmac,
  randomBytes,
  type ScryptOptions,
  scrypt,
  timingSafeEqual,
} from 'node:crypto';
import { existsSync, linkSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';

export interface Secrets {
  /** signs the access tokens and keys the digests of callers */
  signing: string;
  /** password of the server's own database */
  database: string;
  /** the public key: every page of the game sends it */
  key: string;
}

export const randomText = (): string => randomBytes(32).toString('base64url');

/**
 * Writes a file that isn't there yet, for its owner alone: whole, or not at all when the disk is full. Of
 * two servers that begin together the first one's stays.
 */
export function writeFirst(file: string, text: string): void {
  const beside = `${file}-${process.pid}`;
  try {
    writeFileSync(beside, text, { mode: 0o600, flush: true });
    try {
      linkSync(beside, file);
    } catch {
      // It is there already, or this disk knows no links.
      if (!existsSync(file)) renameSync(beside, file);
    }
  } finally {
    rmSync(beside, { force: true });
  }
}

/** The secrets of a data folder, made at the first start; only its owner may read them. */
export function readSecrets(data: string): Secrets {
  const file = join(data, 'secrets.json');
  if (!existsSync(file)) {
    const made = { signing: randomText(), database: randomText(), key: `public-${randomText()}` };
    writeFirst(file, JSON.stringify(made, null, 2));
  }
  const text = readFileSync(file, 'utf8');
  try {
    return JSON.parse(text);
  } catch {
    throw new Error(
      `${file} is broken. Put it back from a copy of the folder; where nobody has played yet, delete the whole folder.`,
    );
  }
}

export const digest = (token: string): Buffer => createHash('sha256').update(token).digest();

export const keyedDigest = (key: string, text: string): Buffer =>
  createHmac('sha256', key).update(text).digest();

/** 32 MB and some 80 ms for each password. */
const SCRYPT: ScryptOptions = { N: 2 ** 15, r: 8, p: 1, maxmem: 64 * 2 ** 20 };

/**
 * The same password from every keyboard. That puts the marks on a letter in order, which takes seconds when
 * there are thousands: no letter has thirty.
 */
const plain = (password: string): string =>
  password.replace(/(\p{M}{30})\p{M}+/gu, '$1').normalize('NFKC');

const derive = (password: string, salt: Buffer): Promise<Buffer> =>
  new Promise((done, failed) =>
    scrypt(plain(password), salt, 32, SCRYPT, (error, key) => (error ? failed(error) : done(key))),
  );

export async function keepPassword(password: string): Promise<string> {
  const salt = randomBytes(16);
  return `${salt.toString('hex')}.${(await derive(password, salt)).toString('hex')}`;
}

/** Takes as long without a kept password as with one. */
export async function isPassword(password: string, kept?: string): Promise<boolean> {
  const [salt, key] = (kept ?? `${'0'.repeat(32)}.${'0'.repeat(64)}`).split('.');
  const same = timingSafeEqual(
    await derive(password, Buffer.from(salt, 'hex')),
    Buffer.from(key, 'hex'),
  );
  return same && kept !== undefined;
}

/** What an access token says. */
export interface Claims {
  /** the account */
  sub: string;
  session_id: string;
  /** end of its life, in seconds since 1970 */
  exp: number;
  role: string;
  aud: string;
  email: string;
}

const part = (value: object): string => Buffer.from(JSON.stringify(value)).toString('base64url');
const HEADER = part({ alg: 'HS256', typ: 'JWT' });

export function signToken(claims: Claims, key: string): string {
  const text = `${HEADER}.${part(claims)}`;
  return `${text}.${keyedDigest(key, text).toString('base64url')}`;
}

/** What a token says, or null unless this server signed it and it is still alive. */
export function readToken(token: string, key: string): Claims | null {
  const [header, body, signature = ''] = token.split('.');
  const right = keyedDigest(key, `${header}.${body}`);
  const given = Buffer.from(signature, 'base64url');
  if (header !== HEADER || given.length !== right.length || !timingSafeEqual(given, right)) {
    return null;
  }
  const claims: Claims = JSON.parse(Buffer.from(body, 'base64url').toString());
  return claims.exp > Date.now() / 1000 ? claims : null;
}
