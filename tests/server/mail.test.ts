import { expect, it } from 'vitest';
import { call, mails, PASSWORD, sendMail, server, signIn, withServer } from './host';

withServer({ sendMail });

const signUp = (email: string, password = PASSWORD, taal = 'nl') =>
  call(`auth/v1/signup?redirect_to=${encodeURIComponent(`${server.url}/game`)}`, {
    email,
    password,
    data: { taal },
  });
const recover = (email: string) => call('auth/v1/recover', { email });

/** Opens a mail's link as a browser does; answers where it leads. */
async function open({ html }: { html: string }): Promise<URL> {
  const link = /href="([^"]*)"/.exec(html)![1].replaceAll('&amp;', '&');
  const { headers } = await fetch(link, { redirect: 'manual' });
  return new URL(headers.get('location')!);
}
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
  ['the many addresses of one line', (n) => `2001:db8:0:7::${n.toString(16)}`],
])('sends strangers few mails from %s', async (_, place) => {
  const sent = mails.length;
  const ask = async (path: string, n: number) => {
    const email = `stranger${n}@example.com`;
    return (await call(`auth/v1/${path}`, { email, password: PASSWORD }, { place: place(n) }))
      .status;
  };
  const all = (path: string) => Promise.all(Array.from({ length: 30 }, (_, n) => ask(path, n + 1)));
  const taken = (statuses: number[]) => statuses.filter((status) => status === 200).length;
  expect(taken(await all('signup'))).toBe(8);
  expect(mails.length - sent).toBe(8);
  expect(taken(await all('recover'))).toBe(12);
});
