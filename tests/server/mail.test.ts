import { expect, it } from 'vitest';
import {
  call,
  followLink,
  mailedLink,
  mails,
  PASSWORD,
  sendMail,
  server,
  signIn,
  sql,
  withServer,
} from './host';

/** Until then the mail server says nothing about some addresses. */
let speak = (): void => {};
const silence = new Promise<void>((done) => (speak = done));
withServer({ sendMail: (mail) => (mail.to.startsWith('silent') ? silence : sendMail(mail)) });

let places = 0;
const signUp = (email: string, password = PASSWORD, taal = 'nl') =>
  call(
    `auth/v1/signup?redirect_to=${encodeURIComponent(`${server.url}/game`)}`,
    { email, password, data: { taal } },
    { place: `10.7.0.${places++}` },
  );
const recover = (email: string) => call('auth/v1/recover', { email });

/** Opens a mail's link and presses its button; answers where that leads. */
const open = (mail: (typeof mails)[0]): Promise<URL> => followLink(mailedLink(mail));
const told = ({ hash }: URL) => Object.fromEntries(new URLSearchParams(hash.slice(1)));

it('makes the account that the opened mail belongs to, once', async () => {
  const email = 'mia@example.com';
  // A stranger uses her address, before and after she signs up herself.
  await signUp(email, 'the stranger’s own');
  expect((await signUp(email)).body).not.toHaveProperty('access_token');
  const own = mails.at(-1)!;
  await signUp(email, 'the stranger’s own');
  expect([own.to, own.subject]).toEqual([email, 'Bevestig je account']);
  expect(own.html).not.toContain('{{');
  expect((await signIn(email, 'the stranger’s own')).body.error_code).toBe('email_not_confirmed');

  const back = await open(own);
  expect(back.origin + back.pathname).toBe(`${server.url}/game`);
  const { access_token: token, type } = told(back);
  expect(type).toBe('signup');
  expect((await call('auth/v1/user', undefined, { token })).body.email).toBe(email);
  expect((await signIn(email, PASSWORD)).status).toBe(200);

  expect(told(await open(own))).toHaveProperty('error_description');
  expect(told(await open(mails.at(-1)!))).not.toHaveProperty('access_token');
  expect((await signIn(email, 'the stranger’s own')).status).toBe(400);
});

it('mails a link for a new password, and tells nobody who has an account', async () => {
  const email = 'noa@example.com';
  await signUp(email, PASSWORD, 'de');
  await open(mails.at(-1)!);
  const sent = mails.length;
  expect(await recover('nobody@example.com')).toEqual(await recover(email));
  await expect.poll(() => mails.length).toBe(sent + 1);
  const unused = mails.at(-1)!;
  await recover(email);
  await expect.poll(() => mails.length).toBe(sent + 2);
  expect(mails.at(-1)!.subject).toBe('Wähle ein neues Passwort');
  const { access_token: token, type } = told(await open(mails.at(-1)!));
  expect(type).toBe('recovery');
  await call('auth/v1/user', { password: 'the next one' }, { token, method: 'PUT' });
  expect((await signIn(email, 'the next one')).status).toBe(200);
  expect(told(await open(unused))).not.toHaveProperty('access_token');
});

it('sends one address three mails an hour, also when they are asked for together', async () => {
  const answers = await Promise.all(Array.from({ length: 9 }, () => signUp('flood@example.com')));
  expect(answers.filter(({ status }) => status === 200)).toHaveLength(3);
  const refused = answers.filter(({ status }) => status !== 200);
  for (const { body } of refused) expect(body.error_code).toBe('over_email_send_rate_limit');
  expect(mails.filter(({ to }) => to === 'flood@example.com')).toHaveLength(3);
});

it.each<[string, (n: number) => string]>([
  ['one address', () => '10.3.0.1'],
  ['the many networks of one line', (n) => `2001:db8:0:7${n.toString(16).padStart(2, '0')}::1`],
])('sends strangers few mails from %s', async (_, place) => {
  const sent = mails.length;
  const ask = (n: number) => {
    const account = { email: `stranger${n}@example.com`, password: PASSWORD };
    return call('auth/v1/signup', account, { place: place(n) });
  };
  const answers = await Promise.all(Array.from({ length: 30 }, (_, n) => ask(n + 1)));
  expect(answers.filter(({ status }) => status === 200)).toHaveLength(8);
  expect(mails.length - sent).toBe(8);
});

it('uses a link up when somebody presses its button, not when a mail service looks', async () => {
  const email = 'eva@example.com';
  await signUp(email, PASSWORD, 'de');
  const link = mailedLink();
  for (const method of ['HEAD', 'GET', 'GET']) {
    const { status, headers } = await fetch(link, { method, redirect: 'manual' });
    expect([status, headers.get('content-type')]).toEqual([200, 'text/html; charset=utf-8']);
  }
  const html = await (await fetch(link)).text();
  expect(html.match(/<button[^>]*>[^<]*/g)!.map((tag) => tag.split('>')[1])).toEqual([
    'Konto bestätigen',
  ]);
  expect(html).not.toMatch(/<script|<a |\{\{|token/);
  expect((await signIn(email, PASSWORD)).body.error_code).toBe('email_not_confirmed');

  // Many press twice, and a browser shows the second answer alone.
  const answers = await Promise.all([followLink(link), followLink(link)]);
  for (const answer of answers) expect(told(answer)).toHaveProperty('access_token');
  expect((await signIn(email, PASSWORD)).status).toBe(200);
});

it('keeps nobody waiting for a mail server that hangs, but who signs up', async () => {
  const place = '10.5.0.1';
  const waiting = Array.from({ length: 8 }, (_, n) =>
    call('auth/v1/signup', { email: `silent${n}@example.com`, password: PASSWORD }, { place }),
  );
  const counted = `select from auth.mail_links where email like 'silent%'`;
  await expect.poll(async () => (await sql(counted)).rowCount).toBe(8);
  expect((await signIn('nobody@example.com', PASSWORD, place)).status).toBe(400);
  speak();
  await Promise.all(waiting);
});

it('lets nobody use up the mails for new passwords with addresses that have no account', async () => {
  const email = 'kim@example.com';
  await signUp(email);
  await open(mails.at(-1)!);
  const ask = (address: string) =>
    call('auth/v1/recover', { email: address }, { place: '10.6.0.1' });
  for (let n = 0; n < 25; n++) expect((await ask(`nobody${n}@example.com`)).status).toBe(200);
  const sent = mails.length;
  expect((await ask(email)).status).toBe(200);
  await expect.poll(() => mails.length).toBe(sent + 1);
});

it('sends so many sign-up mails a day, and those for new passwords all the same', async () => {
  const email = 'lou@example.com';
  await signUp(email);
  await open(mails.at(-1)!);
  await sql(`select game.may('signup mail', '', 500, '1 day') from generate_series(1, 500)`);
  expect((await signUp('late@example.com')).body.error_code).toBe('over_email_send_rate_limit');
  const sent = mails.length;
  expect((await recover(email)).status).toBe(200);
  await expect.poll(() => mails.length).toBe(sent + 1);
});
