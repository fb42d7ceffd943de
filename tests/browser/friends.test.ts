import { expect, it } from 'vitest';
import { address, emptyPage, withGame, without3D } from './game';

withGame();

const KEEP_LAP = (): void => {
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
  await player.context().grantPermissions(['clipboard-read', 'clipboard-write']);
  await player.goto(address('?nointro&taal=en'));
  const copyLap = async (circuit: string): Promise<string> => {
    await player.locator('.ti-circuits button', { hasText: circuit }).click();
    await player.locator('#vriend-dlg input').fill('<b>Noor');
    await player.locator('#vriend-dlg .btn.plaat').click();
    await player.locator('.vd-status', { hasText: '✓' }).waitFor();
    return player.evaluate(() => navigator.clipboard.readText());
  };
  await player.locator('#btn-tijden').click();
  const message = await copyLap('Coastline');
  expect(message).toMatch(/^<b>Noor challenges you in .* Coastline, my fastest lap: 1:01\.50\. /);
  const code = /GT1[\w-]+/.exec(await copyLap('Dune'))?.[0];
  await player.close();

  const friend = await emptyPage(without3D);
  await friend.goto(address('?nointro&taal=en'));
  await friend.locator('#btn-tijden').click();
  await friend.locator('.ti-invoer').click();
  await friend.locator('.vd-code').fill(message.slice(0, -9));
  await friend.locator('#vriend-dlg .btn').click();
  await friend.locator('.vd-status.fout').waitFor();
  await friend.locator('.vd-code').fill(message);
  await friend.locator('#vriend-dlg .btn').click();
  await friend.getByRole('heading', { name: '<b>Noor challenges you!' }).waitFor();
  expect(await friend.locator('.vd-doel').textContent()).toContain('1:01.50');

  // On a circuit that isn't open yet the link tells what opens it.
  await friend.goto('about:blank');
  await friend.goto(address(`?nointro&taal=en#vriend=${code}`));
  await friend.locator('#vriend-dlg .btn.plaat').click();
  expect(await friend.locator('#gk-slot').textContent()).toContain('Coastline');
  await friend.close();
});
