/*
 * Sends challenges by mail through a real server and checks which are mailed and with what reason
 * the others are refused. `codeOf` packs a challenge, `invite` posts it, and the mails end up in
 * `mails` instead of going out. Several limits run side by side, by address, account and place, so
 * `invite` uses a new address and place unless a test sets its own; otherwise one test would use
 * up what another needs.
 */
import { expect, it } from 'vitest';
import { call, followLink, mails, PASSWORD, sendMail, withServer } from './host';

/**
 * Looked at with each mail, so a test can make sending fail while the server runs.
 */
let broken = false;
withServer({
  sendMail: async (mail) => {
    if (broken) throw new Error('no mail today');
    await sendMail(mail);
  },
  domainExists: async (domain) => domain !== 'nowhere.example',
});

/** A challenge as the game writes it. */
async function codeOf(circuit = 'kust', l = 61.239): Promise<string> {
  const header = new TextEncoder().encode(
    JSON.stringify({ v: 1, c: circuit, n: 'Ada', l, t: 'gt' }),
  );
  const all = new Blob([new Uint8Array([header.length, 0]), header, new Uint8Array(40).fill(2)]);
  const packed = all.stream().pipeThrough(new CompressionStream('deflate-raw'));
  return `GT1${Buffer.from(await new Response(packed).arrayBuffer()).toString('base64url')}`;
}
let places = 0;
let friends = 0;
const friend = (): string => `friend${friends++}@example.com`;
const invite = async (more: object = {}, token?: string, place = `10.1.0.${places++}`) =>
  (
    await call(
      'functions/v1/uitnodiging',
      { email: friend(), code: await codeOf(), naam: 'Ada', taal: 'en', ...more },
      { token, place },
    )
  ).body;

it('mails the challenge in the player’s language, with its own words and link', async () => {
  const email = friend();
  const code = await codeOf();
  const baan = 'https://spam.example';
  // The address is trimmed and put in small letters. `baan` has no effect, which the check on
  // `spam` below shows.
  expect(await invite({ email: ` ${email.toUpperCase()} `, taal: 'de', baan, code })).toEqual({
    ok: true,
  });
  const { to, subject, html } = mails.at(-1)!;
  expect([to, subject]).toEqual([email, 'Ada fordert dich in Grimmox Korvel 868 heraus!']);
  // 61.239 s is one minute and 1.239 s, rounded to 1:01.24.
  expect(html).toContain('Küstenring: 1:01.24.');
  expect(html).toContain(`/#vriend=${code}"`);
  expect(html).not.toContain('spam');
});

it.each([
  ['<a href=x>Win', 'a href=x Win challenges'],
  ['Buy\nnow', 'Buy now challenges'],
  ['www.spam.example', 'A friend challenges'],
  ['spam.example now!!', 'A friend challenges'],
  ['http://a', 'A friend challenges'],
])('takes %j for a name that leads nowhere', async (naam, begins) => {
  await invite({ naam });
  expect(mails.at(-1)!.subject.startsWith(begins)).toBe(true);
});

it.each<[string, object, string]>([
  ['an address that is none', { email: 'ada@example' }, 'adres'],
  ['two addresses', { email: 'ada@example.com,bob@example.com' }, 'adres'],
  ['a domain that is none', { email: 'ada@nowhere.example' }, 'domein'],
  ['a code that is none', { code: 'GT1abcdefghijklmnopqrstuvwxyz' }, 'code'],
  ['no code', { code: null }, 'code'],
])('refuses %s', async (_, wrong, reden) => {
  expect(await invite(wrong)).toEqual({ ok: false, reden });
});

it('refuses laps that nobody drove', async () => {
  expect(await invite({ code: await codeOf('nowhere') })).toEqual({ ok: false, reden: 'code' });
  // Nine seconds is too short for this circuit, though the code itself can be read.
  expect(await invite({ code: await codeOf('kust', 9) })).toEqual({ ok: false, reden: 'code' });
});

it('mails an address once, unless the mail never left', async () => {
  const email = friend();
  broken = true;
  // A failed mail must not use up the address, or the three below would all get `al`.
  expect(await invite({ email })).toEqual({ ok: false, reden: 'fout' });
  broken = false;
  const sent = await Promise.all([invite({ email }), invite({ email }), invite({ email })]);
  expect(sent.filter(({ ok }) => ok)).toHaveLength(1);
  expect(sent.find(({ ok }) => !ok)).toEqual({ ok: false, reden: 'al' });
});

/** The token of a new account: on a server that sends mails its link is opened first. */
async function signedUp(): Promise<string> {
  await call('auth/v1/signup', { email: friend(), password: PASSWORD });
  // This opens the last mail, so nothing else may be mailed between the signup and here.
  const { hash } = await followLink();
  return new URLSearchParams(hash.slice(1)).get('access_token')!;
}

it('lets an account, or a guest’s place, send five a day', async () => {
  const ada = await signedUp();
  const count = async (token?: string, place?: string): Promise<number> => {
    // All seven leave together, so a server that counted first and booked later could let more
    // than five through. An undefined `place` falls back to a new one for each call, which leaves
    // the account's own limit to stop them.
    const all = await Promise.all(Array.from({ length: 7 }, () => invite({}, token, place)));
    expect(all.find(({ ok }) => !ok)).toEqual({ ok: false, reden: 'limiet' });
    return all.filter(({ ok }) => ok).length;
  };
  expect(await count(ada)).toBe(5);
  expect(await count(undefined, '10.2.0.1')).toBe(5);
});

it('reads no more than a hundred codes an hour from one place', async () => {
  const answers = await Promise.all(
    Array.from({ length: 103 }, () => invite({ code: 'GT1none' }, undefined, '10.3.0.1')),
  );
  // Codes that can't be read count too: 103 - 100 = 3 are turned away unread.
  expect(answers.filter(({ reden }) => reden === 'druk')).toHaveLength(3);
  expect(answers.filter(({ reden }) => reden === 'code')).toHaveLength(100);
});

it('sends no more than twenty mails an hour from one place, whoever asks there', async () => {
  const answers: object[] = [];
  for (let child = 0; child < 5; child++) {
    const token = await signedUp();
    // Five accounts with five mails each stay within their own limits, but 25 from one place
    // don't, so the fifth account gets `druk` for all of its mails. Sending one at a time keeps
    // the answers in order.
    for (let i = 0; i < 5; i++) answers.push(await invite({}, token, '10.4.0.1'));
  }
  expect(answers.slice(0, 20)).toEqual(Array(20).fill({ ok: true }));
  expect(answers.slice(20)).toEqual(Array(5).fill({ ok: false, reden: 'druk' }));
});
