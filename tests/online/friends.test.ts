/*
 * Tests sending laps, racing ghosts and paying for friends' rides against the test server, with
 * several players taking turns in one process. Each turn starts with openDevice, which clears four
 * stored keys, stores a session if there is a player, opens a window and returns its freshly
 * imported modules. The tests read the log in calls to see what was sent, and set trouble to make
 * chosen requests go wrong.
 */
import { expect, it } from 'vitest';
import { call, newPlayer, PASSWORD, type Player, signIn, sql, withServer } from '../server/host';
import { calls, openWindow, trouble, withWindows } from './window';

withServer();
withWindows();

const GHOST = 'mervald-gt-geest-';
/** A lap along the middle of the road. */
const ghostOf = (lengte: number) => ({
  lengte,
  data: Array.from({ length: 300 }, (_, i) => [i / 30, i, 0, 0]).flat(),
});
const lapOf = (ronde: number, circuit = 'kust') => ({
  circuit,
  niveau: 'medium',
  ronde,
  tijd: 190,
  rondes: 3,
  modus: 'oefen',
  auto: 'gt',
  pk: 300.4,
});

/** Another device, with a session of its own. */
async function openDevice(player?: Player) {
  // Otherwise the next player would go on with what the device before had stored, its session
  // included.
  for (const key of ['gk-apparaat', 'gk-online-best', 'gk-online-wacht', 'qj-sessie'])
    localStorage.removeItem(key);
  if (player) {
    const { body } = await signIn(player.email, PASSWORD);
    // The expiry lies 3,000,000 ms ahead, which is fifty minutes and far more than a test takes.
    const session = { ...body, verloopt: Date.now() + 3_000_000 };
    localStorage.setItem('qj-sessie', JSON.stringify(session));
  }
  const session = await openWindow();
  const { gkRest } = await import('../../src/online/backend');
  // The choice is made at each request, so a sign-out takes effect at once: signed in it goes
  // through the account, otherwise through the inner one.
  gkRest.extend(
    'account',
    (inner) => (path, o) => (session.gkAccIn() ? session.gkRestAcc(path, o) : inner(path, o)),
  );
  const { setAccounts } = await import('../../src/online/accounts');
  // Only the first two members follow the real session; the rest do nothing, so no other part of
  // the accounts plays along.
  setAccounts({
    signedIn: session.gkAccIn,
    id: session.gkAccUid,
    token: async () => null,
    open() {},
    atMenu() {},
    settingChanged() {},
    raceBegins() {},
    raceScored() {},
    walletChanged() {},
    gift: () => null,
    equipped: async () => {},
    checkAdmin: async () => false,
  });
  return {
    ...(await import('../../src/online/laps')),
    ...(await import('../../src/online/rides')),
    ...(await import('../../src/online/friendcode')),
    wallet: await import('../../src/career/wallet'),
    gems: await import('../../src/career/gems'),
  };
}

it('sends a lap that is faster, with its ghost, and another player races it', async () => {
  localStorage.setItem(`${GHOST}kust`, JSON.stringify(ghostOf(61.234)));
  const ada = await openDevice(await newPlayer());
  expect(await ada.gkOnlineInsturen(lapOf(61.234))).toMatchObject({ nieuw: true });
  // 61.2336 rounds to the same 61,234 ms as the lap already sent, so it is no improvement and
  // causes no request.
  calls.length = 0;
  expect(await ada.gkOnlineInsturen(lapOf(61.2336))).toEqual({ nieuw: false });
  expect(calls).toEqual([]);

  const bob = await openDevice();
  // openDevice doesn't remove the ghost stored for 61.234, but that is no ghost of a lap of 70, so
  // this row must come without one.
  expect(await bob.gkOnlineInsturen(lapOf(70))).toMatchObject({ nieuw: true });
  const rows = (await bob.gkOnlineTop('kust'))!;
  expect(rows.map(({ ik, heeft_geest, totaal }) => [ik, heeft_geest, totaal])).toEqual([
    [false, true, 2],
    [true, false, 2],
  ]);
  const ghost = await bob.gkOnlineGeest('kust', rows[0]);
  // Racing a stranger is no friend's ride.
  expect(ghost).toMatchObject({ circuit: 'kust', lengte: 61.234, naam: rows[0].naam, van: null });
  // A ghost is found only by a row that fits it: not by a row without one, nor on another circuit,
  // nor with a changed time.
  await expect(bob.gkOnlineGeest('kust', rows[1])).rejects.toThrow('geen geest');
  await expect(bob.gkOnlineGeest('berg', rows[0])).rejects.toThrow('geen geest');
  await expect(bob.gkOnlineGeest('kust', { ...rows[0], ronde_ms: 61_000 })).rejects.toThrow();
  expect(JSON.stringify((await call('rest/v1/gk_geesten')).body)).not.toContain('"u"');
});

it('sends a record that never arrived with the next lap, however slow or wherever that is', async () => {
  const { gkOnlineInsturen, gkOnlineTop, sendWaiting } = await openDevice();
  // Both records of 63 fail to arrive and have to wait on the device.
  trouble.set('gk_tijden', 'fail');
  for (const circuit of ['duin', 'berg']) {
    await expect(gkOnlineInsturen(lapOf(63, circuit))).rejects.toThrow();
  }
  trouble.clear();
  // This lap is slower than the one still waiting for the same circuit. The list must show 63,000
  // ms in the end, so 71 may not take the place of the waiting record.
  expect(await gkOnlineInsturen(lapOf(71, 'duin'))).toMatchObject({ nieuw: true });
  await sendWaiting();
  for (const circuit of ['duin', 'berg']) {
    expect(await gkOnlineTop(circuit)).toMatchObject([{ ik: true, ronde_ms: 63_000 }]);
  }
  // One that nobody can drive is asked for once.
  await expect(gkOnlineInsturen(lapOf(6, 'stad'))).rejects.toThrow();
  // A lap the server refuses is not kept for later as one that failed to arrive is, so the log
  // stays empty.
  calls.length = 0;
  await sendWaiting();
  expect(calls).toEqual([]);
});

it('pays challenger and rider, also when the ride was a guest’s and an answer gets lost', async () => {
  const [ada, bob] = [await newPlayer(), await newPlayer()];
  const ride = { van: ada.id, naam: 'Ada', circuit: 'kust' };
  const guest = await openDevice();
  // A guest has no account to report the ride with, so the answer is false, but the ride stays on
  // the device for whoever signs in there next.
  expect(await guest.gkVriendRitMelden(ride)).toBe(false);

  const rider = await openDevice(bob);
  const before = rider.wallet.credits.saldo;
  const told: string[] = [];
  const celebrate = ({ soort }: { soort: string }): void => void told.push(soort);
  // Bob signs in where the guest rode, so the ride is now reported as his and he gets the 250 for
  // a welcome.
  await rider.gkBeloningenOphalen(celebrate);
  expect(told).toEqual(['welkom_vriend']);
  expect(rider.wallet.credits.saldo).toBe(before + 250);

  const challenger = await openDevice(ada);
  // The server handles the request but its answer gets lost. Nothing may be celebrated yet, and
  // the reward must still be there at the next try.
  trouble.set('gk_beloning_ophalen', 'lose');
  await challenger.gkBeloningenOphalen(celebrate);
  trouble.clear();
  expect(told).toHaveLength(1);
  const tokens = challenger.wallet.credits.saldo;
  const gems = challenger.gems.gkEdel().n;
  await challenger.gkBeloningenOphalen(celebrate);
  // The second call in a row must add nothing: the totals below are 500 and 3 higher, not twice
  // that.
  await challenger.gkBeloningenOphalen(celebrate);
  expect(told).toEqual(['welkom_vriend', 'vriend_rit']);
  expect(challenger.wallet.credits.saldo).toBe(tokens + 500);
  expect(challenger.gems.gkEdel().n).toBe(gems + 3);
  expect(challenger.wallet.cosBezit.has('vlam:uitdager')).toBe(true);
  expect((await sql('select from game.rides')).rowCount).toBe(1);
});
