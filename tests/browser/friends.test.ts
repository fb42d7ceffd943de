/*
 * Follows a challenge from one player to another through the built game. The first test copies
 * laps in one browser page and carries them, as a pasted message and as a link, into pages with a
 * storage of their own. The second puts a lap and its ghost on the test server by its REST calls
 * and lets a player take up the challenge from the list of times. Both give the player stored laps
 * through KEEP_LAP, which has to be registered before the page is opened.
 */
import { join } from 'node:path';
import { expect, it } from 'vitest';
import { store } from '../../src/core/base/storage';
import { maakVriendCode } from '../../src/online/friendcode';
import { call, server, withServer } from '../server/host';
import { address, emptyPage, withGame, without3D } from './game';

withGame();
withServer({}, join(import.meta.dirname, '../../dist'));

const KEEP_LAP = (): void => {
  // 300 rows of four numbers, flattened into one list of 1200; the first number of a row climbs by
  // a thirtieth, from 0 to about 9.97.
  const data = Array.from({ length: 300 }, (_, i) => [i / 30, i, 0, 0]).flat();
  const lap = { ronde: 61.5, auto: 'gt', datum: '2026-01-01' };
  localStorage['mervald-gt-rijmodel'] = '2';
  localStorage['mervald-gt-records'] = JSON.stringify({ 'ronde|kust': lap, 'ronde|duin': lap });
  for (const id of ['kust', 'duin'])
    localStorage[`mervald-gt-geest-${id}`] = JSON.stringify({ lengte: 61.5, data });
};

it('brings a copied lap to a friend, who pastes the message or opens a link', async () => {
  const player = await emptyPage(without3D);
  await player.context().addInitScript(KEEP_LAP);
  // Without this permission the page could not read back what the button copied.
  await player.context().grantPermissions(['clipboard-read', 'clipboard-write']);
  await player.goto(address('?nointro&taal=en'));
  const copyLap = async (circuit: string): Promise<string> => {
    await player.locator('.ti-circuits button', { hasText: circuit }).click();
    // The name holds markup on purpose: the friend's heading further down matches only if the tag
    // is shown as plain text.
    await player.locator('#vriend-dlg input').fill('<b>Noor');
    await player.locator('#vriend-dlg .btn.plaat').click();
    await player.locator('.vd-status', { hasText: '✓' }).waitFor();
    return player.evaluate(() => navigator.clipboard.readText());
  };
  await player.locator('#btn-tijden').click();
  const message = await copyLap('Coastline');
  expect(message).toMatch(/^<b>Noor challenges you in .* Coastline, my fastest lap: 1:01\.50\. /);
  // Only the code is taken from the second message, because the newcomer gets it inside a link.
  const code = /GT1[\w-]+/.exec(await copyLap('Dune'))?.[0];
  await player.close();

  const friend = await emptyPage(without3D);
  await friend.goto(address('?nointro&taal=en'));
  await friend.locator('#btn-tijden').click();
  await friend.locator('.ti-invoer').click();
  // Without its last nine characters the code must be refused, and the same field must then accept
  // the whole message.
  await friend.locator('.vd-code').fill(message.slice(0, -9));
  await friend.locator('#vriend-dlg .btn').click();
  await friend.locator('.vd-status.fout').waitFor();
  await friend.locator('.vd-code').fill(message);
  await friend.locator('#vriend-dlg .btn').click();
  await friend.getByRole('heading', { name: '<b>Noor challenges you!' }).waitFor();
  expect(await friend.locator('.vd-doel').textContent()).toContain('1:01.50');

  await friend.close();

  // Who has never played reads a link's challenge before the welcome, however long it unpacks.
  const newcomer = await emptyPage(without3D, {}, true);
  await newcomer.context().addInitScript(() => {
    // The real method is kept and called on the same blob after 1.5 seconds, which makes the
    // unpacking slow enough for a welcome to get in first.
    const { arrayBuffer } = Blob.prototype;
    Blob.prototype.arrayBuffer = async function () {
      await new Promise((go) => setTimeout(go, 1500));
      return arrayBuffer.call(this);
    };
  });
  await newcomer.goto(address(`?nointro&taal=en#vriend=${code}`));
  const race = newcomer.locator('#vriend-dlg .btn.plaat');
  const welcome = newcomer.locator('#gk-welkom');
  await race.waitFor();
  // count() doesn't wait, so it tells what is there at the very moment the challenge has appeared.
  expect(await welcome.count()).toBe(0);
  // On a circuit that isn't open yet it tells what opens it.
  await race.click();
  expect(await newcomer.locator('#gk-slot').textContent()).toContain('Coastline');
  // The same link once more waits for that window.
  await newcomer.evaluate(() => location.assign(location.href));
  // Longer than the 1.5 seconds of delay above; checked earlier, the missing challenge would prove
  // nothing.
  await newcomer.waitForTimeout(1800);
  expect(await race.count()).toBe(0);
  // It comes by itself: a press that was on its way to the menu doesn't close it.
  await newcomer.evaluate(() => {
    new MutationObserver((_, sight) => {
      const window = document.getElementById('vriend-dlg');
      if (!window) return;
      sight.disconnect();
      window.click();
    }).observe(document.body, { childList: true });
  });
  await newcomer.keyboard.press('Escape');
  await race.waitFor();
  // Whoever is done with it isn't asked again when the page is loaded anew, as by signing in.
  await newcomer.reload();
  await race.waitFor();
  await newcomer.keyboard.press('Escape');
  await welcome.waitFor();
  await newcomer.reload();
  await welcome.waitFor();
  await newcomer.close();
});

it('lists everybody’s laps, and challenges the player with the ghost of one', async () => {
  const [apparaat_id, circuit] = ['00000000-0000-4000-8000-000000000001', 'kust'];
  const data = Array.from({ length: 300 }, (_, i) => [i / 30, i, 0, 0]).flat();
  // maakVriendCode gets only a circuit and a name, so the lap has to be in the store before it is
  // called.
  store.write('mervald-gt-geest-kust', JSON.stringify({ lengte: 59.9, data }));
  const lap = {
    apparaat_id,
    naam: 'Ada',
    circuit,
    niveau: 'hard',
    ronde_ms: 59_900,
    modus: 'oefen',
  };
  // Asks for the stored row in the answer, since the ghost needs the id that the server gave the
  // lap.
  const headers = { prefer: 'return=representation' };
  const { body } = await call('rest/v1/gk_tijden', lap, { headers });
  const ghost = { tijd_id: body[0].id, apparaat_id, data: await maakVriendCode(circuit, 'Ada') };
  expect((await call('rest/v1/gk_geesten', ghost)).status).toBe(201);

  const player = await emptyPage(without3D);
  await player.context().addInitScript(KEEP_LAP);
  // Opened from the test server instead of the preview behind address(), so that the page asks the
  // server that holds Ada's lap.
  await player.goto(`${server.url}/?nointro&taal=en`);
  await player.locator('#btn-tijden').click();
  // 59,900 milliseconds are shown as 0:59.90; textContent joins name and time without a space.
  expect(await player.locator('.ti-online li').textContent()).toContain('Ada0:59.90');
  await player.locator('.ti-online li button').click();
  await player.getByRole('heading', { name: 'Ada challenges you!' }).waitFor();
  await player.close();
});
