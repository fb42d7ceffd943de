/*
 * Tests how an account session lives on over reloads, windows and devices, against the test
 * server. A window from openWindow finds the session that an earlier one stored on the same
 * device. The tests move the clock with later, count requests in calls and break them through
 * trouble. The administrator question serves as a plain signed-in request: false means that the
 * server knew the account, a rejection that the call could not be made or was refused.
 */
import { expect, it, vi } from 'vitest';
import { call, newPlayer, PASSWORD, sql, withServer } from '../server/host';
import { calls, openWindow, trouble, useDevice, withWindows } from './window';

withServer();
withWindows();

type Window = Awaited<ReturnType<typeof openWindow>>;

async function signIn(window: Window, email: string): Promise<void> {
  // Signing in takes two steps: the server hands out a session, and only gkAccZetSessie makes the
  // window hold it.
  const path = 'token?grant_type=password';
  window.gkAccZetSessie(await window.gkAuth(path, { body: { email, password: PASSWORD } }));
}

const callAsAdmin = ({ gkRestAcc }: Window) =>
  gkRestAcc('rpc/gk_is_beheerder', { method: 'POST', body: '{}' });

/** Moves every clock but the database’s. */
function later(minutes: number): void {
  // Only Date is replaced, so real timers and requests go on. The new time starts from the current
  // one, moved or not, so calls add up: 58.9 and 0.2 make 59.1 minutes.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + minutes * 60_000 });
}

const refreshes = () => calls.filter((path) => path.includes('refresh_token')).length;

it('stays signed in over a reload, and renews its token once after 59 minutes', async () => {
  const { email, id } = await newPlayer();
  await signIn(await openWindow(), email);
  // A second window stands for the reload: it has to find the session in storage.
  const window = await openWindow();
  expect(window.gkAccUid()).toBe(id);
  later(58.9);
  await callAsAdmin(window);
  expect(refreshes()).toBe(0);
  later(0.2);
  expect(
    await Promise.all([callAsAdmin(window), callAsAdmin(window), window.gkAccVers()]),
  ).toMatchObject([false, false, { user: { id } }]);
  expect(refreshes()).toBe(1);
});

it('keeps both windows signed in when both renew', async () => {
  const { email } = await newPlayer();
  const one = await openWindow();
  await signIn(one, email);
  const two = await openWindow();
  for (let hour = 0; hour < 4; hour++) {
    later(61);
    // After 61 minutes both windows need a new token at once, and neither may lose its session to
    // the renewal of the other.
    expect(await Promise.all([callAsAdmin(one), callAsAdmin(two)])).toEqual([false, false]);
    // Long after, an old token would end the sign-in.
    await sql(`update auth.refresh_tokens set used_at = used_at - interval '1 hour'`);
  }
  // A sign-out in one window ends the session for the other too: its next call is refused and it
  // lets go of the account.
  one.gkAccBewaar(null);
  later(61);
  await expect(callAsAdmin(two)).rejects.toThrow('http 401');
  expect(two.gkAccIn()).toBe(false);
});

it('never calls as a guest while an account is held', async () => {
  const { email, id } = await newPlayer();
  const window = await openWindow();
  await signIn(window, email);
  later(61);
  // A lost connection and a server error are treated alike: the call fails, the account stays, and
  // no request goes out without it.
  for (const kind of ['fail', 500] as const) {
    trouble.set('refresh_token', kind);
    await expect(callAsAdmin(window)).rejects.toThrow('uit');
    expect(window.gkAccUid()).toBe(id);
  }
  expect(calls.filter((path) => path.includes('rpc'))).toEqual([]);

  trouble.clear();
  // Now the server itself says that the session is gone. That, unlike trouble on the way, signs
  // the window out.
  await sql('delete from auth.sessions where user_id = $1', [id]);
  expect(await window.gkAccVers()).toBeNull();
  expect(window.gkAccIn()).toBe(false);
});

it('is a guest’s again as soon as another device has a new password', async () => {
  const { email } = await newPlayer();
  const tablet = await openWindow();
  await signIn(tablet, email);
  const told = vi.fn();
  // The listener must run once when the server puts the tablet out.
  tablet.PUT_OUT.set([{ name: 'words', run: told }]);
  useDevice('phone');
  const phone = await openWindow();
  await signIn(phone, email);
  // The new password ends the sessions on other devices, but the phone that set it stays signed
  // in.
  await phone.gkAuth('user', { method: 'PUT', body: { password: 'a new one' } }, true);
  expect(await callAsAdmin(phone)).toBe(false);
  useDevice('first');
  await expect(callAsAdmin(tablet)).rejects.toThrow('http 401');
  expect([tablet.gkAccIn(), phone.gkAccIn()]).toEqual([false, true]);
  expect(told).toHaveBeenCalledTimes(1);
});

it('stays signed in when the clock was days ahead at the sign-in', async () => {
  const { email, id } = await newPlayer();
  const window = await openWindow();
  await signIn(window, email);
  // The token is refused by the server while the stored expiry is still three days off. The clock
  // gives no reason to renew, so the refusal itself has to.
  const spoilt = { ...window.GK_ACC.sessie!, access_token: 'one that ran out' };
  window.gkAccBewaar({ ...spoilt, verloopt: Date.now() + 3 * 86_400_000 });
  expect((await window.readUser()).user?.id).toBe(id);
  // Nobody is signed out because the renewal doesn't get through.
  window.gkAccBewaar({ ...window.GK_ACC.sessie!, access_token: 'another one' });
  trouble.set('refresh_token', 'fail');
  await expect(window.readUser()).rejects.toThrow('uit');
  expect(window.gkAccUid()).toBe(id);
});

it('drops a new token that comes after a sign-out', async () => {
  const { email } = await newPlayer();
  const window = await openWindow();
  await signIn(window, email);
  later(61);
  // Not awaited, so that the sign-out on the next line happens while the renewal is still under
  // way. Storing its result would sign the player in again.
  const late = window.gkAccVers();
  window.gkAccBewaar(null);
  expect(await late).toBeNull();
  expect((await openWindow()).gkAccIn()).toBe(false);
});

it('gives a new account the answers of its own sign-up, not those of this device', async () => {
  const data = { naam: 'Noa', leeftijd_ok: false, ouder_ok: true };
  const email = 'noa@example.com';
  await call('auth/v1/signup', { email, password: PASSWORD, data });
  const window = await openWindow();
  // These answers contradict those of the sign-up on each point, so a mix-up would show in the
  // profile.
  window.keepAnswer({ oud: true, ouder: false, naam: 'Brother' });
  await signIn(window, email);
  const { told } = await window.readUser();
  expect(await window.completeProfile(told)).toBe(true);
  expect(window.GK_ACC.profiel).toMatchObject({ weergavenaam: 'Noa', leeftijd_ok: false });

  // The next one to sign in here is asked.
  const next = await newPlayer();
  await signIn(window, next.email);
  // This account signed up without answers, and neither the profile before it nor the answers kept
  // on the device may fill the gap.
  expect(window.GK_ACC.profiel).toBeNull();
  expect(await window.completeProfile({})).toBe(false);
});

it('asks once for each session whether the account is an administrator’s', async () => {
  const window = await openWindow();
  const asked = () => calls.filter((path) => path.includes('beheerder')).length;
  // A guest gets false without any request.
  expect([await window.askAdmin(), asked()]).toEqual([false, 0]);
  const admin = await newPlayer();
  await sql('insert into game.admins values ($1)', [admin.id]);
  await signIn(window, admin.email);
  // A lost answer gives false but isn't remembered, so the next call asks again. The one after
  // that uses the remembered answer, which makes two requests in all.
  trouble.set('beheerder', 'lose');
  expect(await window.askAdmin()).toBe(false);
  trouble.clear();
  expect([await window.askAdmin(), await window.askAdmin(), asked()]).toEqual([true, true, 2]);
  expect(window.GK172_BEHEER()).toBe(true);
  // The answer belongs to the session, so another account signing in must not inherit it.
  await signIn(window, (await newPlayer()).email);
  expect([window.GK172_BEHEER(), await window.askAdmin()]).toEqual([false, false]);
});
