/*
 * Tests the lap list kept by a page that hosts the game. The inPage helper puts a database and a
 * user service, both in memory, on window.gameHost and then imports the module anew. The docs
 * object is the database itself, so a test can fill it beforehand and look in it afterwards. All
 * tests share one race, and only the lap time handed to sendToHost differs.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { setUpRules } from '../../src/layers/step';
import { newRace } from '../../src/race/setup/newrace';
import { circuitById } from '../../src/track/model/circuits';

afterEach(() => vi.unstubAllGlobals());

/** A page around the game that keeps these documents; "me" plays. */
async function inPage(docs: Record<string, { b: Record<string, object> }>) {
  const db = {
    read: async (path: string) => ({ exists: path in docs, data: docs[path] }),
    // Replaces the whole document, whereas update below merges into its entries and throws when
    // there is no document. A first lap therefore has to be written and a later one merged.
    write: async (path: string, whole: { b: Record<string, object> }) => void (docs[path] = whole),
    update: async (path: string, { b }: { b: Record<string, object> }) =>
      void Object.assign(docs[path].b, b),
    // The id is what follows the collection and its slash: 'scores/p0' gives 'p0'.
    readAll: async (collection: string) =>
      Object.entries(docs).map(([path, data]) => ({ id: path.slice(collection.length + 1), data })),
  };
  const user = {
    current: async () => 'me',
    profiles: async (ids: string[]) => Object.fromEntries(ids.map((id) => [id, { name: id }])),
  };
  vi.stubGlobal('window', { gameHost: { service: async (name: string) => ({ db, user })[name] } });
  // The import has to come after the window is in place and the registry is empty, or an earlier
  // test's host could live on in the module.
  vi.resetModules();
  return import('../../src/online/hosted');
}
setUpRules();
const race = newRace(circuitById('kust'), {});
// Stored with three decimals, this becomes the 181.235 expected below.
race.cars[0].finishTime = 181.23456;
const KEY = `kust|${race.niveau}`;

it('keeps the player’s fastest lap beside those of other circuits', async () => {
  const docs = { 'scores/me': { b: { 'berg|easy': { r: 71 } } as Record<string, object> } };
  const { sendToHost, gkOnLijst } = await inPage(docs);
  // 60.5004 and 61 are both slower than the first lap, so neither may replace it.
  for (const lap of [60.5, 60.5004, 61]) {
    // This isn't awaited, yet the list asked for on the next line must already contain the lap.
    sendToHost(race, lap);
    expect((await gkOnLijst(race))?.rijen.map(({ r }) => r)).toEqual([60.5]);
  }
  expect(docs['scores/me'].b).toMatchObject({
    'berg|easy': { r: 71 },
    [KEY]: { r: 60.5, t: 181.235, n: race.path.laps, auto: race.cars[0].type },
  });
});

it('lists everybody with a lap there, and names the first eight and the player', async () => {
  const docs = Object.fromEntries(
    Array.from({ length: 9 }, (_, i) => [`scores/p${i}`, { b: { [KEY]: { r: 50 + i } } }]),
  );
  // A time that is text and a lap on another circuit both stay off the list, which leaves nine
  // players and 'me'.
  const { sendToHost, gkOnLijst } = await inPage({
    ...docs,
    'scores/broken': { b: { [KEY]: { r: '1' } } },
    'scores/elsewhere': { b: { 'berg|easy': { r: 1 } } },
  });
  sendToHost(race, 99);
  const list = await gkOnLijst(race);
  expect(list?.rijen).toHaveLength(10);
  expect(list?.rijen[9]).toMatchObject({ id: 'me', r: 99 });
  // Ten rows but nine names: the first eight and the player in tenth place. The ninth row goes
  // without.
  expect(Object.keys(list?.namen ?? {})).toHaveLength(9);
});

it('does nothing anywhere else', async () => {
  // A window without gameHost means there is no host to ask.
  vi.stubGlobal('window', {});
  vi.resetModules();
  const { gkOnLijst } = await import('../../src/online/hosted');
  expect(await gkOnLijst(race)).toBeNull();
});
