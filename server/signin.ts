/** Accounts and signing in: the calls under "/auth/v1/". */
import type { Pool, PoolClient } from 'pg';
import { inOne } from './database';
import { buttonPage, type LinkKind, linkMail, type SendMail } from './mail';
import { Refusal } from './refusal';
import {
  type Claims,
  digest,
  isPassword,
  keepPassword,
  keyedDigest,
  randomText,
  type Secrets,
  signToken,
} from './secrets';

/** Life of an access token (s). */
const TOKEN_LIFE = 3600;
/**
 * How long a used refresh token still counts, for two windows that refresh at once (s). After that it does
 * so only while none that came for it has been used: then that answer never arrived.
 */
const REUSE = 10;
const SHORTEST_PASSWORD = 8;
/** Links in mails work for a day, and a second press does what the first did for a moment (ms). */
const LINK_LIFE = 86_400_000;
const PRESSED_TWICE = 10_000;
/**
 * Passwords in ten minutes: wrong ones for one address from one place, wrong ones from one place, and
 * all from there, since each takes its time to check.
 */
const TRIES = { one: 10, wrong: 50, all: 200 };
/** New passwords an hour for one account. */
const PASSWORDS = 10;
/** Mails of a kind: an hour to one address, and a day to all together. */
const MAILS = { one: 3, all: 500 };
/** Mails for a new password to one address in a day: few accounts can't use up those for everybody. */
const PASSWORD_MAILS = 6;
/** New passwords that are asked for by mail in an hour from one place, also without an account. */
const ASKED = 60;
/** Sign-ups an hour from one place: enough for several children behind one router. */
const SIGNUPS = 8;
/** What an account keeps: the sign-ins used last, and the last tokens of each. */
const SESSIONS = 50;
const TOKENS = 100;
/** What the game tells of an account: a name, two answers, the language of its mails, and which game. */
const TOLD = ['naam', 'leeftijd_ok', 'ouder_ok', 'taal', 'spel'];
const LONGEST_WORD = 40;

export interface SigninCall {
  /** such as "POST token", the path being what follows "/auth/v1/" */
  name: string;
  query: URLSearchParams;
  body: Record<string, unknown>;
  /** null without an account's token */
  claims: Claims | null;
  /** network address of the caller */
  place: string;
  /** where the server is reached, for links in mails */
  origin: string;
}

export interface Signin {
  pool: Pool;
  secrets: Secrets;
  /** without it accounts need no confirmation, and nobody gets a new password by mail */
  sendMail?: SendMail;
  /** life of an access token (s) */
  tokenLife?: number;
  /** whether a sign-in may lead back to this address */
  mayReturnTo(address: string): boolean;
}

interface User {
  id: string;
  email: string;
  raw_user_meta_data: Record<string, unknown>;
  created_at: Date;
}

const USER = 'id, email, raw_user_meta_data, created_at';

const userAnswer = (user: User) => ({
  id: user.id,
  aud: 'authenticated',
  role: 'authenticated',
  email: user.email,
  app_metadata: { provider: 'email', providers: ['email'] },
  user_metadata: user.raw_user_meta_data,
  created_at: user.created_at.toISOString(),
});

/** A text, or its beginning, without what the database can't keep. */
const text = (value: unknown, most?: number): string =>
  typeof value === 'string'
    ? Buffer.from(value.slice(0, most)).toString().replaceAll('\0', '')
    : '';

function emailOf(body: Record<string, unknown>): string {
  const email = text(body.email).trim().toLowerCase();
  if (
    !/^[^\s@<>"(),:;]+@[^\s@<>"(),:;.]+(\.[^\s@<>"(),:;.]+)+$/.test(email) ||
    email.length > 254
  ) {
    throw new Refusal(400, 'email_address_invalid', 'This is no mail address');
  }
  return email;
}

function newPassword(value: unknown): string {
  const password = text(value);
  if (password.length < SHORTEST_PASSWORD) {
    throw new Refusal(
      422,
      'weak_password',
      `Password should have at least ${SHORTEST_PASSWORD} characters`,
    );
  }
  return password;
}

const dataOf = (value: unknown): object =>
  Object.fromEntries(
    Object.entries<unknown>(Object(value))
      .filter(([name]) => TOLD.includes(name))
      .map(([name, v]) => [name, typeof v === 'boolean' ? v : text(v, LONGEST_WORD)]),
  );

/** Answers with the tokens of a session, which it adds a refresh token to. */
async function tokens(
  { secrets, tokenLife = TOKEN_LIFE }: Signin,
  client: PoolClient,
  user: User,
  session: string,
) {
  const refresh = randomText();
  await client.query('insert into auth.refresh_tokens (digest, session_id) values ($1, $2)', [
    digest(refresh),
    session,
  ]);
  await client.query(
    `delete from auth.refresh_tokens where digest = any (array(
      select digest from auth.refresh_tokens where session_id = $1
        order by created_at desc offset ${TOKENS}))`,
    [session],
  );
  const exp = Math.floor(Date.now() / 1000) + tokenLife;
  const claims: Claims = {
    sub: user.id,
    session_id: session,
    exp,
    role: 'authenticated',
    aud: 'authenticated',
    email: user.email,
  };
  return {
    access_token: signToken(claims, secrets.signing),
    token_type: 'bearer',
    expires_in: tokenLife,
    expires_at: exp,
    refresh_token: refresh,
    user: userAnswer(user),
  };
}

async function newSession(signin: Signin, client: PoolClient, user: User) {
  const { rows } = await client.query(
    'insert into auth.sessions (user_id) values ($1) returning id',
    [user.id],
  );
  const answer = await tokens(signin, client, user, rows[0].id);
  await client.query(
    `delete from auth.sessions where id = any (array(
      select s.id from auth.sessions s join auth.refresh_tokens t on t.session_id = s.id
        where s.user_id = $1 group by s.id order by max(t.created_at) desc offset ${SESSIONS}))`,
    [user.id],
  );
  return answer;
}

/** Refuses what `what` tells when `who` has done it as often as they may in an hour, or in a day. */
async function countUse(
  client: PoolClient,
  what: string,
  who: string,
  most: number,
  no: Refusal,
  span: 'hour' | 'day' = 'hour',
) {
  const { rows } = await client.query('select game.may($1, $2, $3, $4) as may', [
    what,
    who,
    most,
    `1 ${span}`,
  ]);
  if (!rows[0].may) throw no;
}

const TOO_MANY = 'Too many wrong passwords: try again in ten minutes';

/**
 * Counts a password as wrong before it is looked at, so that guesses sent together count too; the
 * answer forgives the right one.
 */
async function countGuess({ pool, secrets }: Signin, email: string, from: string) {
  const who = keyedDigest(secrets.signing, email);
  const place = keyedDigest(secrets.signing, from);
  const id = await inOne(pool, async (client) => {
    await client.query('select pg_advisory_xact_lock($1)', [place.readInt32BE()]);
    const { rows } = await client.query(
      `select count(*)::int as all, count(*) filter (where kind = 'password')::int as wrong,
          count(*) filter (where kind = 'password' and who = $1)::int as one
        from auth.attempts where place = $2
          and at between now() - interval '10 minutes' and now() + interval '1 minute'`,
      [who, place],
    );
    const { one, wrong, all } = rows[0];
    if (one >= TRIES.one || wrong >= TRIES.wrong || all >= TRIES.all) {
      throw new Refusal(429, 'over_request_rate_limit', TOO_MANY);
    }
    const made = await client.query(
      `insert into auth.attempts (kind, who, place) values ('password', $1, $2) returning id`,
      [who, place],
    );
    return made.rows[0].id;
  });
  return () => pool.query(`update auth.attempts set kind = 'right' where id = $1`, [id]);
}

async function signIn(signin: Signin, { body, place }: SigninCall) {
  const email = text(body.email).trim().toLowerCase();
  const forgive = await countGuess(signin, email, place);
  const { rows } = await signin.pool.query(
    `select ${USER}, password from auth.users where email = $1`,
    [email],
  );
  const waiting = rows.length
    ? null
    : await signin.pool.query(
        `select password from auth.mail_links where email = $1 and kind = 'signup'
          order by created_at desc limit 1`,
        [email],
      );
  const kept = rows[0]?.password ?? waiting?.rows[0]?.password;
  if (!(await isPassword(text(body.password), kept))) {
    throw new Refusal(400, 'invalid_credentials', 'Invalid login credentials');
  }
  await forgive();
  if (!rows.length) throw new Refusal(400, 'email_not_confirmed', 'Email not confirmed');
  return inOne(signin.pool, (client) => newSession(signin, client, rows[0]));
}

async function refresh(signin: Signin, { body }: SigninCall) {
  const given = digest(text(body.refresh_token));
  const answer = await inOne(signin.pool, async (client) => {
    const { rows } = await client.query(
      `select t.session_id, extract(epoch from now() - t.used_at)::float as age, u.*,
          exists (select from auth.refresh_tokens later
            where later.session_id = t.session_id and later.used_at > t.used_at) as followed
        from auth.refresh_tokens t join auth.sessions s on s.id = t.session_id
        join auth.users u on u.id = s.user_id
        where t.digest = $1 for update of s`,
      [given],
    );
    if (!rows.length) return null;
    const { session_id, age, followed } = rows[0];
    const late = Math.abs(age) > REUSE;
    if (late && followed) {
      // Two hold the same token, and one of them stole it.
      await client.query('delete from auth.sessions where id = $1', [session_id]);
      return null;
    }
    if (late) {
      // The answer got lost. Whoever comes with what it held after all isn't the same player.
      await client.query(
        `update auth.refresh_tokens set used_at = now() - interval '1 day'
          where session_id = $1 and used_at is null`,
        [session_id],
      );
    }
    await client.query(
      `update auth.refresh_tokens set used_at = now()
        where digest = $1 and (used_at is null or $2)`,
      [given, late],
    );
    return tokens(signin, client, rows[0], session_id);
  });
  if (!answer) throw new Refusal(400, 'refresh_token_not_found', 'Invalid refresh token');
  return answer;
}

/** Sends a link that leads back to the game; `also` is kept with it. */
async function sendLink(
  signin: Signin,
  sendMail: SendMail,
  call: SigninCall,
  link: { kind: LinkKind; email: string; password?: string; data?: object },
): Promise<void> {
  const token = randomText();
  await signin.pool.query(
    `insert into auth.mail_links (digest, kind, email, password, data, return_to)
      values ($1, $2, $3, $4, $5, $6)`,
    [digest(token), link.kind, link.email, link.password, link.data, returnAddress(signin, call)],
  );
  const address = `${call.origin}/auth/v1/verify?token=${token}`;
  const language = (link.data as { taal?: unknown } | undefined)?.taal;
  await sendMail(linkMail(link.kind, link.email, address, language));
}

function returnAddress(signin: Signin, { query, origin }: SigninCall): string {
  const address = text(query.get('redirect_to')) || `${origin}/`;
  if (!signin.mayReturnTo(address)) {
    throw new Refusal(400, 'validation_failed', 'No sign-in leads back to this address');
  }
  return address;
}

const TOO_MANY_MAILS = new Refusal(429, 'over_email_send_rate_limit', 'Email rate limit exceeded');

/** Counts a mail to its address. */
const countTo = (client: PoolClient, kind: LinkKind, email: string): Promise<void> =>
  countUse(client, `${kind} mail to`, email, MAILS.one, TOO_MANY_MAILS);

/** Counts a mail from the place that has it sent, and among all of its kind. */
async function countFrom(client: PoolClient, kind: LinkKind, place: string): Promise<void> {
  const { rows } = await client.query('select game.may_mail($1) as may', [place]);
  if (!rows[0].may) throw TOO_MANY_MAILS;
  await countUse(client, `${kind} mail`, '', MAILS.all, TOO_MANY_MAILS, 'day');
}

/** Makes an account; undefined when the address has one. */
async function addUser(
  client: PoolClient,
  email: string,
  password: string,
  data: object,
): Promise<User | undefined> {
  const { rows } = await client.query(
    `insert into auth.users (email, password, raw_user_meta_data) values ($1, $2, $3)
      on conflict do nothing returning ${USER}`,
    [email, password, data],
  );
  return rows[0];
}

const HAS_ACCOUNT = new Refusal(422, 'user_already_exists', 'User already registered');

const TOO_MANY_SIGNUPS = new Refusal(
  429,
  'over_signup_rate_limit',
  'Too many accounts were made from here: try again in an hour',
);

async function signUp(signin: Signin, call: SigninCall) {
  const email = emailOf(call.body);
  const chosen = newPassword(call.body.password);
  const data = dataOf(call.body.data);
  returnAddress(signin, call);
  // Asking for one address after the other would tell who plays here.
  const forgive = await countGuess(signin, email, call.place);
  const { rows } = await signin.pool.query('select from auth.users where email = $1', [email]);
  if (rows.length) throw HAS_ACCOUNT;
  await forgive();
  // What is refused counts nowhere.
  await inOne(signin.pool, async (client) => {
    await countUse(client, 'sign-up from a place', call.place, SIGNUPS, TOO_MANY_SIGNUPS);
    if (!signin.sendMail) return;
    await countTo(client, 'signup', email);
    await countFrom(client, 'signup', call.place);
  });
  const password = await keepPassword(chosen);
  if (!signin.sendMail) {
    return inOne(signin.pool, async (client) => {
      const user = await addUser(client, email, password, data);
      if (!user) throw HAS_ACCOUNT;
      return newSession(signin, client, user);
    });
  }
  await sendLink(signin, signin.sendMail, call, { kind: 'signup', email, password, data });
  return { email, user_metadata: data, confirmation_sent_at: new Date().toISOString() };
}

async function recover(signin: Signin, call: SigninCall) {
  const { sendMail } = signin;
  if (!sendMail) throw new Refusal(400, 'email_provider_disabled', 'This server sends no mails');
  const email = emailOf(call.body);
  returnAddress(signin, call);
  const rows = await inOne(signin.pool, async (client) => {
    // These count without an account too: whether there is one is nobody's business.
    await countUse(client, 'password asked for', call.place, ASKED, TOO_MANY_MAILS);
    await countTo(client, 'recovery', email);
    const perDay = 'recovery mail of a day to';
    await countUse(client, perDay, email, PASSWORD_MAILS, TOO_MANY_MAILS, 'day');
    // Those for everybody count what is sent alone, or a stranger would use them up with no account.
    await client.query('savepoint asked');
    await countFrom(client, 'recovery', call.place);
    const found = await client.query(
      'select raw_user_meta_data as data from auth.users where email = $1',
      [email],
    );
    if (!found.rows.length) await client.query('rollback to asked');
    return found.rows;
  });
  // Nobody waits for the mail: the time of the answer would tell whether there is an account.
  if (rows.length) {
    sendLink(signin, sendMail, call, { kind: 'recovery', email, data: rows[0].data }).catch(
      (error) => console.error('A mail couldn’t be sent:', error.message),
    );
  }
  return {};
}

/** The page that a mail's link shows, which changes nothing; null when the link leads nowhere. */
export async function linkPage(pool: Pool, token: string): Promise<string | null> {
  const { rows } = await pool.query(
    `select kind, data ->> 'taal' as language from auth.mail_links
      where digest = $1 and created_at > $2`,
    [digest(token), new Date(Date.now() - LINK_LIFE)],
  );
  return rows.length ? buttonPage(rows[0].kind, rows[0].language) : null;
}

/** Where a browser goes on whose link leads nowhere any more. */
export const deadLink = (address: string): string =>
  `${address}#${new URLSearchParams({ error: 'access_denied', error_code: 'otp_expired', error_description: 'Email link is invalid or has expired' })}`;

/** Uses a mail's link up: answers where the browser goes on, with the tokens or an error. */
const useLink = (signin: Signin, token: string, origin: string): Promise<string> =>
  inOne(signin.pool, async (client) => {
    const found = await client.query('delete from auth.mail_links where digest = $1 returning *', [
      digest(token),
    ]);
    const link = found.rows[0];
    if (!link || Date.now() - link.created_at > LINK_LIFE) return deadLink(`${origin}/`);
    const { kind, email, password, data, return_to } = link;
    const user =
      kind === 'signup'
        ? await addUser(client, email, password, data)
        : (await client.query(`select ${USER} from auth.users where email = $1`, [email])).rows[0];
    if (!user) return deadLink(return_to);
    const answer = await newSession(signin, client, user);
    const { access_token, refresh_token, expires_in, token_type } = answer;
    const back = { access_token, refresh_token, expires_in, token_type, type: kind };
    return `${return_to}#${new URLSearchParams(back as unknown as Record<string, string>)}`;
  });

/** Where the links lead whose buttons were pressed just now. */
const pressed = new Map<string, Promise<string>>();

/** Somebody pressed the button. Many press twice, and would read that the link was used. */
export function pressLink(signin: Signin, token: string, origin: string): Promise<string> {
  const name = digest(token).toString('hex');
  const before = pressed.get(name);
  if (before) return before;
  const answer = useLink(signin, token, origin);
  pressed.set(name, answer);
  const forget = (): boolean => pressed.delete(name);
  answer.then(() => setTimeout(forget, PRESSED_TWICE).unref(), forget);
  return answer;
}

/** The account that calls; refuses guests. */
function own({ claims }: SigninCall): Claims {
  if (!claims) throw new Refusal(401, 'no_authorization', 'This call needs an account');
  return claims;
}

/**
 * Gives an account a new password; false when there is no such account. Whoever is signed in has to
 * sign in again, except for one session, and links for a new password lead nowhere.
 */
export async function setPassword(
  pool: Pool,
  email: string,
  password: string,
  session?: string,
): Promise<boolean> {
  const kept = await keepPassword(password);
  return inOne(pool, async (client) => {
    const { rows } = await client.query(
      'update auth.users set password = $1 where email = $2 returning id',
      [kept, email],
    );
    if (!rows.length) return false;
    await client.query('delete from auth.sessions where user_id = $1 and id is distinct from $2', [
      rows[0].id,
      session,
    ]);
    await client.query(`delete from auth.mail_links where email = $1 and kind = 'recovery'`, [
      email,
    ]);
    return true;
  });
}

async function changeUser({ pool }: Signin, call: SigninCall) {
  const { sub, email, session_id } = own(call);
  const { password, data } = call.body;
  if (password !== undefined) {
    const chosen = newPassword(password);
    const no = new Refusal(429, 'over_request_rate_limit', TOO_MANY);
    await inOne(pool, (client) => countUse(client, 'new password', sub, PASSWORDS, no));
    await setPassword(pool, email, chosen, session_id);
  }
  const { rows } = await pool.query(
    `update auth.users set raw_user_meta_data = raw_user_meta_data || $2
      where id = $1 returning ${USER}`,
    [sub, dataOf(data)],
  );
  return userAnswer(rows[0]);
}

async function readUser({ pool }: Signin, call: SigninCall) {
  const { rows } = await pool.query(`select ${USER} from auth.users where id = $1`, [
    own(call).sub,
  ]);
  return userAnswer(rows[0]);
}

async function signOut({ pool }: Signin, call: SigninCall) {
  await pool.query('delete from auth.sessions where id = $1', [own(call).session_id]);
  return null;
}

const CALLS: Record<string, (signin: Signin, call: SigninCall) => Promise<object | null>> = {
  'POST token': (signin, call) => {
    const kind = call.query.get('grant_type');
    if (kind === 'password') return signIn(signin, call);
    if (kind === 'refresh_token') return refresh(signin, call);
    throw new Refusal(400, 'unsupported_grant_type', 'unsupported grant type');
  },
  'POST signup': signUp,
  'POST recover': recover,
  'GET user': readUser,
  'PUT user': changeUser,
  'POST logout': signOut,
};

export function answerSignin(signin: Signin, call: SigninCall): Promise<object | null> {
  if (!Object.hasOwn(CALLS, call.name)) {
    throw new Refusal(404, 'not_found', `no call "${call.name}"`);
  }
  return CALLS[call.name](signin, call);
}

/** Whether a token's sign-in still lasts: it ends with a sign-out and with the account. */
export async function stillSignedIn(pool: Pool, claims: Claims): Promise<boolean> {
  const { rowCount } = await pool.query(
    'select from auth.sessions where id = $1 and user_id = $2',
    [claims.session_id, claims.sub],
  );
  return rowCount === 1;
}

/** Forgets what is kept for a day only, and what a clock that ran ahead has dated in the future. */
export const forgetOld = (pool: Pool): Promise<unknown> =>
  pool.query(
    `delete from auth.attempts
      where at not between now() - interval '1 day' and now() + interval '1 minute';
    delete from auth.mail_links
      where created_at not between now() - interval '1 day' and now() + interval '1 day';
    update auth.refresh_tokens set created_at = now() where created_at > now() + interval '1 minute';
    update game.rides set at = now() - interval '1 day' where at > now() + interval '1 minute'`,
  );
