/** The player's account: who is signed in, and the calls made with their token. */
import { PartList } from '../core/base/parts';
import { isRecord, readJson, store } from '../core/base/storage';
import { type RestOptions, restCall } from './backend';
import { gkNetFetch, gkOnlineAan } from './config';

export interface AccountUser {
  id: string;
  email: string;
  /** how they signed in: "email", "google" */
  provider: string;
}

export interface AccountSession {
  access_token: string;
  refresh_token: string;
  /** from this moment on the token is renewed before its use (ms since 1970) */
  verloopt: number;
  user: AccountUser | null;
}

export interface AccountProfile {
  id?: string;
  weergavenaam: string;
  /** 16 or older */
  leeftijd_ok: boolean;
  /** younger, and a parent agrees */
  ouder_ok: boolean;
}

/** The account of this visit. */
export const GK_ACC = {
  /** null for a guest */
  sessie: null as AccountSession | null,
  /** null until it was read */
  profiel: null as AccountProfile | null,
  /** the progress of this device is agreed with the account's */
  synced: false,
};

/** Another account, or none: what was known of the last one is forgotten. */
function hold(session: AccountSession | null): void {
  if (session?.user?.id !== gkAccUid()) {
    GK_ACC.profiel = null;
    GK_ACC.synced = false;
  }
  GK_ACC.sessie = session;
}

/** Somebody signed in or out, or is called something else. */
export const ACCOUNT_CHANGED = new PartList<void>();
/** The account was signed out, but not here: another device or window did that. */
export const PUT_OUT = new PartList<void>();

export const SESSION_KEY = 'qj-sessie';
/** Longest waits for a call of the sign-in, and for one with an account's token (ms). */
const AUTH_WAIT = 10_000;
const REST_WAIT = 9000;
/** A token that doesn't say so lives this long, and is renewed so much earlier (s). */
const LIFE = 3600;
const EARLIER = 60;

/** The sign-in refused a call. */
export class AuthError extends Error {
  readonly status: number;
  readonly code: string;

  constructor(status: number, reply: Record<string, unknown>) {
    const text = (...names: string[]): string =>
      names
        .map((name) => reply[name])
        .find((v): v is string => typeof v === 'string' && v !== '') ?? '';
    super(text('msg', 'error_description', 'message', 'error') || `http ${status}`);
    this.status = status;
    this.code = text('error_code', 'code');
  }
}

/** The stored session, or null. */
export function gkAccLaad(): AccountSession | null {
  const kept = readJson(SESSION_KEY);
  if (!isRecord(kept)) return null;
  const { access_token, refresh_token, verloopt, user } = kept;
  if (typeof access_token !== 'string' || typeof refresh_token !== 'string') return null;
  if (!access_token || !refresh_token) return null;
  return { access_token, refresh_token, verloopt: Number(verloopt) || 0, user: userOf(user) };
}

/** Holds and stores a session; null signs out on this device. */
export function gkAccBewaar(session: AccountSession | null): void {
  hold(session);
  if (session) store.write(SESSION_KEY, JSON.stringify(session));
  else store.erase(SESSION_KEY);
  ACCOUNT_CHANGED.run();
}

/** The backend takes the account's tokens no more, as after a new password on another device. */
export function putOut(): void {
  gkAccBewaar(null);
  PUT_OUT.run();
}

export const gkAccIn = (): boolean => GK_ACC.sessie !== null;
export const gkAccUid = (): string | undefined => GK_ACC.sessie?.user?.id;

/** The user of a reply, or of a stored session. */
function userOf(value: unknown): AccountUser | null {
  if (!isRecord(value) || typeof value.id !== 'string' || !value.id) return null;
  const told = isRecord(value.app_metadata) ? value.app_metadata.provider : value.provider;
  return { id: value.id, email: String(value.email ?? ''), provider: String(told ?? '') };
}

/**
 * Makes a session from the tokens of a reply and holds it; null, and no change, without tokens. The
 * user is the reply's own: that of the last session may be somebody else.
 */
export function gkAccZetSessie(reply: unknown, user?: AccountUser | null): AccountSession | null {
  if (!isRecord(reply)) return null;
  const { access_token, refresh_token, expires_in } = reply;
  if (typeof access_token !== 'string' || !access_token) return null;
  const session = {
    access_token,
    refresh_token: String(refresh_token ?? ''),
    verloopt: Date.now() + ((Number(expires_in) || LIFE) - EARLIER) * 1000,
    user: userOf(reply.user) ?? user ?? null,
  };
  gkAccBewaar(session);
  return session;
}

export interface AuthOptions {
  method?: string;
  body?: object;
  headers?: Record<string, string>;
}

/** A call of the sign-in, as in "signup"; `withToken` sends the account's own. */
export const gkAuth = (
  path: string,
  options: AuthOptions = {},
  withToken = false,
): Promise<unknown> =>
  withToken
    ? asAccount((session) => callSignIn(path, options, session))
    : callSignIn(path, options, null);

async function callSignIn(
  path: string,
  { method, body, headers }: AuthOptions,
  session: AccountSession | null,
): Promise<unknown> {
  const online = await gkOnlineAan();
  if (!online) throw new Error('offline');
  const reply = await gkNetFetch(
    `${online.supabaseUrl}/auth/v1/${path}`,
    {
      method: method ?? (body ? 'POST' : 'GET'),
      headers: {
        apikey: online.supabaseKey,
        'Content-Type': 'application/json',
        ...(session && { Authorization: `Bearer ${session.access_token}` }),
        ...headers,
      },
      body: body && JSON.stringify(body),
    },
    AUTH_WAIT,
  );
  let answer: unknown = null;
  try {
    answer = reply.text ? JSON.parse(reply.text) : null;
  } catch {
    // no answer to use
  }
  if (!reply.ok) throw new AuthError(reply.status, isRecord(answer) ? answer : {});
  return answer;
}

const isFresh = ({ verloopt }: AccountSession): boolean => Date.now() < verloopt;

/** Takes over what another window stored; answers it while its token is good. */
export function followStored(): AccountSession | null {
  const kept = gkAccLaad();
  const left = gkAccIn() && !kept;
  hold(kept);
  ACCOUNT_CHANGED.run();
  if (left) PUT_OUT.run();
  return kept && isFresh(kept) ? kept : null;
}

/** Renews the session, unless another window has done so or has signed out. */
async function renew(): Promise<AccountSession | null> {
  const held = gkAccLaad();
  if (!held || isFresh(held)) return followStored();
  const { refresh_token, user } = held;
  const still = (): boolean => gkAccLaad()?.refresh_token === refresh_token;
  try {
    const reply = await gkAuth('token?grant_type=refresh_token', { body: { refresh_token } });
    // Meanwhile somebody may have signed out, or in.
    return still() ? gkAccZetSessie(reply, user) : followStored();
  } catch (error) {
    if (!still()) return followStored();
    if (error instanceof AuthError && [400, 401].includes(error.status)) putOut();
    return null;
  }
}

/** Work that only one of the game's windows does at a time. */
export function oneAtATime<T>(name: string, work: () => Promise<T>): Promise<T> {
  const locks = globalThis.navigator?.locks;
  return locks ? (locks.request(name, work) as Promise<T>) : work();
}

let renewing: Promise<AccountSession | null> | null = null;

/** The session with a token that is still good; null for a guest, and while it can't be renewed. */
export async function gkAccVers(): Promise<AccountSession | null> {
  const { sessie } = GK_ACC;
  if (!sessie || isFresh(sessie)) return sessie;
  renewing ??= oneAtATime(SESSION_KEY, renew).finally(() => {
    renewing = null;
  });
  return renewing;
}

/**
 * Makes a call in the name of the account. Its token may count no more, as after a new password on another
 * device, or when this one's clock was wrong: renewing it tells, and the call is made again.
 */
async function asAccount(
  call: (session: AccountSession | null) => Promise<unknown>,
): Promise<unknown> {
  const session = await gkAccVers();
  if (!session && gkAccIn()) throw new Error('uit');
  try {
    return await call(session);
  } catch (error) {
    const held = gkAccLaad();
    const refused = error instanceof Error && 'status' in error && error.status === 401;
    if (!refused || !held || held.access_token !== session?.access_token) throw error;
    gkAccBewaar({ ...held, verloopt: 0 });
    const renewed = await gkAccVers();
    if (renewed) return call(renewed);
    throw gkAccIn() ? new Error('uit') : error;
  }
}

/** Like `gkRest`, in the name of the account. While its token can't be renewed this is offline. */
export const gkRestAcc = (path: string, options: RestOptions = {}): Promise<unknown> =>
  asAccount((session) => restCall(path, options, session?.access_token ?? null, REST_WAIT));

/** What the sign-in knows of the account, and what was told to it at the sign-up. */
export async function readUser(
  headers?: Record<string, string>,
): Promise<{ user: AccountUser | null; told: Record<string, unknown> }> {
  const reply = await gkAuth('user', { headers }, !headers);
  const told = isRecord(reply) && isRecord(reply.user_metadata) ? reply.user_metadata : {};
  return { user: userOf(reply), told };
}

/** Whether a failure means that the account's token counts no more. */
export const isRefused = (error: unknown): boolean =>
  error instanceof Error && 'status' in error && (error.status === 401 || error.status === 403);
