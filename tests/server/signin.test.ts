/*
 * Checks accounts, passwords, sessions and tokens through the HTTP interface of a running server,
 * with SQL where a test needs old rows or a count. A sign-in gives an access token, which is sent
 * with calls, and a refresh token, which is exchanged for a new pair. Both hang on one session, so
 * ending that session must stop them together, even while the access token has time left. Tests
 * about limits call from a place of their own, because attempts are counted per place.
 */
import { createHmac } from 'node:crypto';
import { expect, it } from 'vitest';
import { databaseFolder, openDatabase } from '../../server/database';
import { runningPostgres } from '../../server/postgres';
import { setPassword } from '../../server/signin';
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

const refresh = (refresh_token: string) =>
  call('auth/v1/token?grant_type=refresh_token', { refresh_token });

/**
 * Gives undefined for an answer without an error, which the sign-up limit test counts on.
 */
const codes = (answers: { body: { error_code?: string } }[]) =>
  answers.map(({ body }) => body.error_code);

it('keeps accounts and sign-ins over a restart', async () => {
  const { token, id } = await newPlayer('Ada@Example.com');
  await server.stop();
  await start();
  // A token from before the restart still passes, so what it is checked with has to outlast the
  // process, just as the accounts do.
  expect((await call('auth/v1/user', undefined, { token })).body.id).toBe(id);
  // Capitals and a space at the end make no difference to which account is meant.
  const { status, body } = await signIn('ada@example.com ', PASSWORD);
  expect([status, body.user.id, body.expires_in]).toEqual([200, id, 3600]);
});

it('takes each password and address only as it should be', async () => {
  const { email, token } = await newPlayer();
  const signUp = (body: object) => call('auth/v1/signup', body);
  // In order: an address that is taken, a password of seven characters, two addresses in one
  // string, and a password with one character too many.
  const answers = [
    await signUp({ email, password: PASSWORD }),
    await signUp({ email: 'new@example.com', password: 'seven77' }),
    await signUp({ email: 'a@b.c, d@e.f', password: PASSWORD }),
    await signIn(email, `${PASSWORD}!`),
  ];
  expect(codes(answers)).toEqual([
    'user_already_exists',
    'weak_password',
    'email_address_invalid',
    'invalid_credentials',
  ]);
  await call('auth/v1/user', { password: 'a new one' }, { token, method: 'PUT' });
  expect((await signIn(email, PASSWORD)).status).toBe(400);
  expect((await signIn(email, 'a new one')).status).toBe(200);
});

it('puts everybody else out with a new password', async () => {
  const { email, token } = await newPlayer();
  // A second session of the same account, beside the one that newPlayer opened.
  const { body: other } = await signIn(email, PASSWORD);
  const reads = async (by: string) =>
    (await call('rest/v1/cloud_saves?select=data', undefined, { token: by })).status;
  expect(await reads(other.access_token)).toBe(200);
  await call('auth/v1/user', { password: 'a new one' }, { token, method: 'PUT' });
  // The session that changes the password goes on. The other ends at once, although its access
  // token has not expired.
  expect([await reads(token), await reads(other.access_token)]).toEqual([200, 401]);
  expect((await refresh(other.refresh_token)).status).toBe(400);

  // As `npm run password` does it.
  const running = await runningPostgres(databaseFolder(settings), secrets().database);
  const { pool, close } = await openDatabase({ ...settings, databaseUrl: running!.url }, '');
  // Here no session makes the change, so none is spared: the token that survived the previous
  // change is refused too.
  expect(await setPassword(pool, email, 'the next one')).toBe(true);
  await close();
  expect(await reads(token)).toBe(401);
  expect((await signIn(email, 'the next one')).status).toBe(200);
});

it('makes few accounts for one place, also when they are asked for together', async () => {
  const signUp = (n: number) => {
    const account = { email: `friend${n}@example.com`, password: PASSWORD };
    return call('auth/v1/signup', account, { place: '10.5.0.1' });
  };
  // All thirty are sent before an answer is in, so counting and creating must not come apart:
  // eight succeed and the other twenty-two get the limit's error.
  const answers = await Promise.all(Array.from({ length: 30 }, (_, n) => signUp(n)));
  expect(answers.filter(({ status }) => status === 200)).toHaveLength(8);
  expect(new Set(codes(answers))).toEqual(new Set([undefined, 'over_signup_rate_limit']));
});

it('makes as many as come while the owner says so, and forgets what a wrong clock counted', async () => {
  const signUp = async (name: string) => {
    const account = { email: `${name}@example.com`, password: PASSWORD };
    return (await call('auth/v1/signup', account, { place: '10.8.0.1' })).status;
  };
  const many = (name: string, n: number) =>
    Promise.all(Array.from({ length: n }, (_, i) => signUp(`${name}${i}`)));
  const free = 'sign-up from a place';
  // While this row is valid, for an hour, the limit on sign-ups from a place doesn't hold.
  await sql(`insert into game.uses values ('${free}', '', now() + interval '1 hour')`);
  expect(new Set(await many('pupil', 30))).toEqual(new Set([200]));
  await sql(`delete from game.uses where who = ''`);
  // Eight of nine still succeed, so the thirty accounts made during the free hour were not counted
  // against the place.
  expect((await many('child', 9)).filter((status) => status === 200)).toHaveLength(8);
  // Dates the counts forty days ahead, as a clock that ran fast would have done. The place had
  // used up its eight, yet the next sign-up succeeds.
  await sql(`update game.uses set until = until + interval '40 days'`);
  await sql(`update auth.attempts set kind = 'password', at = at + interval '40 days'`);
  expect(await signUp('later')).toBe(200);
});

it('keeps a few words of what is told about an account', async () => {
  const { token } = await newPlayer();
  const tell = async (data: unknown) =>
    (await call('auth/v1/user', { data }, { token, method: 'PUT' })).body.user_metadata;
  await tell({ naam: 'Ada', leeftijd_ok: true, more: 'x'.repeat(1000) });
  // What is told later is merged with what was there: naam and leeftijd_ok stay although this call
  // leaves them out. The text of 2000 characters is cut to 40, and the object is not kept as such.
  expect(await tell({ taal: 'de'.repeat(1000), spel: { in: 'x' } })).toEqual({
    naam: 'Ada',
    leeftijd_ok: true,
    taal: 'de'.repeat(20),
    spel: '',
  });
  // A string of 1000 characters has as many index keys; none of them may join the four that are
  // stored.
  expect(Object.keys(await tell('x'.repeat(1000)))).toHaveLength(4);
});

it('forgets an account’s oldest sign-ins and tokens when there are very many', async () => {
  const { email, id, token, refresh: first } = await newPlayer();
  let last = first;
  // Each round spends the token that the round before it returned, so these calls can't run
  // together. With the first one that makes 111 tokens, of which 100 remain.
  for (let i = 0; i < 110; i++) last = (await refresh(last)).body.refresh_token;
  // One query serves both tables: the set holds the account's id, which sessions refer to, and the
  // ids of its sessions, which tokens refer to.
  const count = async (table: string) =>
    (
      await sql(
        `select from auth.${table} where ${table === 'sessions' ? 'user_id' : 'session_id'} in
      (select $1::uuid union select id from auth.sessions where user_id = $1)`,
        [id],
      )
    ).rowCount;
  expect(await count('refresh_tokens')).toBe(100);
  // Adds sixty sessions whose tokens are a day old. With the player's own and the sign-in below
  // there are 62, of which 50 stay. The player's own came before the sixty but has newer tokens,
  // and it must be among those that stay.
  await sql(
    `with s as (insert into auth.sessions (user_id) select $1 from generate_series(1, 60) returning id)
    insert into auth.refresh_tokens (digest, session_id, created_at)
      select sha256(id::text::bytea), id, now() - interval '1 day' from s`,
    [id],
  );
  expect((await signIn(email, PASSWORD)).status).toBe(200);
  expect(await count('sessions')).toBe(50);
  expect((await call('auth/v1/user', undefined, { token })).status).toBe(200);
});

it('answers an unknown address like a wrong password, and as slowly', async () => {
  const { email } = await newPlayer();
  const timed = async (address: string) => {
    const begin = performance.now();
    const answer = await signIn(address, 'not the password');
    return { answer, time: performance.now() - begin };
  };
  const wrong = [await timed(email), await timed(email)];
  const unknown = [await timed('nobody@example.com'), await timed('nobody@example.com')];
  // Status and body are equal, so the answer doesn't tell whether an account exists.
  expect(unknown[0].answer).toEqual(wrong[0].answer);
  // The shortest run is the one least disturbed by other work. A quarter of the time for a wrong
  // password leaves room for chance, but not for an answer that skips the slow part.
  const shortest = (runs: { time: number }[]) => Math.min(...runs.map(({ time }) => time));
  expect(shortest(unknown)).toBeGreaterThan(shortest(wrong) / 4);
});

it('stops guesses, also those sent at the same moment, and locks out nobody else', async () => {
  const { email } = await newPlayer();
  const guess = (address: string) => signIn(address, 'a guess', '192.0.2.1');
  const first = await Promise.all(Array.from({ length: 30 }, () => guess(email)));
  // Ten guesses are looked at and the other twenty refused, although all were under way together.
  expect(first.filter(({ status }) => status === 400)).toHaveLength(10);
  // From this place even the right password is refused now, while the owner gets in from another.
  expect((await signIn(email, PASSWORD, '192.0.2.1')).status).toBe(429);
  expect((await signIn(email, PASSWORD, '192.0.2.2')).status).toBe(200);

  const others = Array.from({ length: 60 }, (_, i) => guess(`player${i}@example.org`));
  const refused = (await Promise.all(others)).filter(({ status }) => status === 429);
  // Forty of these sixty are looked at. With the ten above that makes fifty for the place,
  // whichever accounts they name.
  expect(refused).toHaveLength(20);
});

/** Lets eleven seconds pass for all refresh tokens. */
const later = () => sql(`update auth.refresh_tokens set used_at = used_at - interval '11 seconds'`);

it('renews a sign-in for two windows at once, and ends it when an old token comes back', async () => {
  const player = await newPlayer();
  // Two windows share one stored token and may both send it within moments; neither must be signed
  // out for that.
  const both = await Promise.all([refresh(player.refresh), refresh(player.refresh)]);
  expect(both.map(({ status }) => status)).toEqual([200, 200]);
  await later();
  // Using a successor shows that the answer arrived. From then on the first token has no good
  // reason to return, and when it does, the whole session ends: the newest refresh token and the
  // access token stop as well.
  const next = await refresh(both[0].body.refresh_token);
  expect(next.status).toBe(200);
  expect((await refresh(player.refresh)).status).toBe(400);
  expect((await refresh(next.body.refresh_token)).status).toBe(400);
  expect((await call('auth/v1/user', undefined, { token: player.token })).status).toBe(401);
});

it('renews a sign-in whose last answer got lost, and ends it when somebody else heard that', async () => {
  const player = await newPlayer();
  const lost = await refresh(player.refresh);
  await later();
  // The token was used eleven seconds ago, but no successor of it has been used, so it may be
  // exchanged once more.
  const heard = await refresh(player.refresh);
  expect(heard.status).toBe(200);
  await later();
  expect((await refresh(heard.body.refresh_token)).status).toBe(200);
  // Both answers came from the same token. Once the token from the second has been used, the one
  // from the first counts as an old token coming back, and the session ends.
  expect((await refresh(lost.body.refresh_token)).status).toBe(400);
  expect((await call('auth/v1/user', undefined, { token: player.token })).status).toBe(401);
});

it('refuses every token that it didn’t sign, that is too old or that belongs to nobody', async () => {
  const { token } = await newPlayer();
  const claims = JSON.parse(Buffer.from(token.split('.')[1], 'base64url').toString());
  // Starts from the claims of a real token, so that a made one differs from it just in what its
  // case is about.
  const made = (alg: string, change: object, key: string, hash = 'sha256') => {
    const parts = [
      { alg, typ: 'JWT' },
      { ...claims, ...change },
    ];
    const text = parts.map((p) => Buffer.from(JSON.stringify(p)).toString('base64url')).join('.');
    return `${text}.${key && createHmac(hash, key).update(text).digest('base64url')}`;
  };
  const { signing, key } = secrets();
  const bad = {
    forged: made('HS256', {}, 'another key'),
    'signed with the public key': made('HS256', {}, key),
    unsigned: made('none', {}, ''),
    expired: made('HS256', { exp: Date.now() / 1000 - 1 }, signing),
    'of another algorithm': made('HS512', {}, signing, 'sha512'),
    text: 'token',
  };
  for (const [kind, value] of Object.entries(bad)) {
    // The kind is compared along with the status so that a failure names the token.
    expect([kind, (await call('auth/v1/user', undefined, { token: value })).status]).toEqual([
      kind,
      401,
    ]);
  }
  // The same helper with the right key and algorithm gives a token that passes, so the refusals
  // above don't come from the way it builds them.
  expect(
    (await call('auth/v1/user', undefined, { token: made('HS256', {}, signing) })).status,
  ).toBe(200);
  expect((await call('auth/v1/user', undefined, { token, headers: { apikey: '' } })).status).toBe(
    401,
  );

  await call('auth/v1/logout', {}, { token });
  expect((await call('auth/v1/user', undefined, { token })).status).toBe(401);
});

it('leads back only to its own addresses', async () => {
  const signUp = (back: string) =>
    call(`auth/v1/signup?redirect_to=${encodeURIComponent(back)}`, {
      email: 'back@example.com',
      password: PASSWORD,
    });
  // The second begins with the server's own address, so comparing beginnings would let it through.
  // The third has no scheme, and a browser would still go to another host.
  const elsewhere = ['https://evil.example/', `${server.url}.evil.example/`, '//evil.example', 'x'];
  for (const address of elsewhere) expect((await signUp(address)).status).toBe(400);
  // The address for mail is the same as in the refused calls, so those must not have made an
  // account.
  expect((await signUp(`${server.url}/?taal=nl`)).status).toBe(200);
});
