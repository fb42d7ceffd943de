/*
 * Tests packing a ghost lap into a text code and reading it back. One lap is driven before all
 * tests, and beforeEach puts it back in storage, because some tests store a shortened one. The
 * maker takes its lap from that storage, while codeOf builds codes by hand, with headers and bytes
 * of the test's choosing. The last test sends damaged codes the whole way: reading, taking up and
 * placing the ghost in a race.
 */
import { beforeAll, beforeEach, expect, it } from 'vitest';
import { player } from '../../dev/players/driver';
import { driveRace } from '../../dev/players/races';
import { keuze } from '../../src/core/base/settings';
import { store } from '../../src/core/base/storage';
import { setAccounts } from '../../src/online/accounts';
import {
  bytesNaarGeest,
  geestNaarBytes,
  leesVriendCode,
  maakVriendCode,
} from '../../src/online/friendcode';
import { ghostPlace } from '../../src/race/rules/flow';
import { type FriendChallenge, takeUp } from '../../src/race/rules/friend';
import { GHOST_KEY, type GhostLap, laadGeest } from '../../src/race/rules/records';
import { newRace } from '../../src/race/setup/newrace';
import { circuitById } from '../../src/track/model/circuits';
import { fixChance } from '../chance';

fixChance();

let lap: GhostLap;
beforeAll(() => {
  driveRace('kust', { readInput: player() });
  lap = laadGeest('kust')!;
});
/**
 * What isn't given comes from the driven lap, so an empty object stores that whole lap under the
 * circuit named.
 */
const keep = (circuit: string, { lengte, data }: Partial<GhostLap>): void =>
  store.write(
    `${GHOST_KEY}${circuit}`,
    JSON.stringify({ lengte: lengte ?? lap.lengte, data: data ?? lap.data }),
  );
beforeEach(() => keep('kust', {}));

/** A code with any header and any bytes of a lap. */
async function codeOf(header: unknown, bytes = geestNaarBytes(lap.data)): Promise<string> {
  // The length of the header goes first in two bytes, the low one in front: 300 would become 44
  // and 1.
  const text = new TextEncoder().encode(JSON.stringify(header));
  const all = new Blob([
    new Uint8Array([text.length & 255, text.length >> 8]),
    text,
    new Uint8Array(bytes),
  ]);
  // Raw deflate carries no checksum, so unpacking alone doesn't notice every damaged byte.
  const packed = await new Response(
    all.stream().pipeThrough(new CompressionStream('deflate-raw')),
  ).arrayBuffer();
  return `GT1${Buffer.from(packed).toString('base64url')}`;
}
const HEADER = { v: 1, c: 'kust', n: 'Sam', l: 60, t: 'gt' };

it('carries a driven lap to a friend, in a message of any kind', async () => {
  const code = (await maakVriendCode('kust', 'Sam'))!;
  expect(code.length).toBeLessThan(3000);
  // The message holds 'GT1' twice before the real code, so taking the first match would fail.
  const read = await leesVriendCode(
    `GT1racer GT1 daagt je uit! Ga naar https://race.example/#vriend=${code}\nTot zo!`,
  );
  expect(read).toMatchObject({ circuit: 'kust', naam: 'Sam', type: keuze.type, van: null });
  expect(read.lengte).toBeCloseTo(lap.lengte, 3);
  // A sample is four numbers, and the code keeps one sample in three: values 0 to 3, then 12 to
  // 15, and so on.
  const kept = lap.data.filter((_, i) => Math.floor(i / 4) % 3 === 0);
  expect(read.data).toHaveLength(kept.length);
  const finest = [0.0051, 0.026, 0.0051, 0.00051];
  for (const [i, value] of read.data.entries()) {
    const off = value - kept[i];
    // The fourth number is an angle, for which 3.14 and -3.14 are almost the same. Sine and cosine
    // bring the difference back within half a turn before it is measured.
    const apart = i % 4 === 3 ? Math.abs(Math.atan2(Math.sin(off), Math.cos(off))) : Math.abs(off);
    expect(apart).toBeLessThan(finest[i % 4]);
  }
});

it('writes small steps in few bytes, and a heading that runs on over a full turn', () => {
  // The eight nines are the two samples that get skipped. In the next one -0.15 is -3 steps of
  // 0.05, written as 5, and 3 is 300 steps of 0.01, written as 600 in the two bytes 0xd8 and 4.
  const steps = [0, 0, 0, 0, ...Array(8).fill(9), 0, -0.15, 3, 0];
  expect([...geestNaarBytes(steps)]).toEqual([0, 0, 0, 0, 0, 5, 0xd8, 4, 0]);
  // From 3.13 to -3.13 the short way is 0.023 onward, so the heading reads back as 3.153 and the
  // ghost doesn't spin round.
  const turned = [0, 0, 0, 3.13, ...Array(8).fill(9), 0, 0, 0, -3.13];
  expect(bytesNaarGeest(geestNaarBytes(turned))[7]).toBeCloseTo(3.153, 3);
});

it('makes no code of a lap that nobody could race', async () => {
  // 108 numbers are 27 samples, of which 9 are kept; 112 are 28 samples, of which 10 are kept. Ten
  // is the least that makes a code.
  keep('kust', { data: lap.data.slice(0, 108) });
  expect(await maakVriendCode('kust', 'Sam')).toBeNull();
  keep('kust', { data: lap.data.slice(0, 112) });
  expect((await leesVriendCode((await maakVriendCode('kust', ''))!)).naam).toBe('Een vriend');
  // The lap itself is good here, so it is the circuit that gets refused.
  keep('stunt-1', {});
  expect(await maakVriendCode('stunt-1', 'Sam')).toBeNull();
});

it('names the account of whoever is signed in', async () => {
  const id = 'aaaaaaaa-bbbb-4ccc-8ddd-eeeeeeeeeeee';
  setAccounts({
    signedIn: () => true,
    id: () => id,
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
  expect((await leesVriendCode((await maakVriendCode('kust', 'Sam'))!)).van).toBe(id);
  // The accounts are shared by the whole module, and the tests after this one expect a guest.
  setAccounts(null);
});

// 'toString' is found on any plain object, so a lookup that accepts inherited names would take it
// for a circuit.
it.each<[string, object]>([
  ['a circuit that is none', { c: 'toString' }],
  ['a circuit without ghosts', { c: 'stunt-1' }],
  ['no time', { l: 0 }],
  ['a time that is text', { l: '60' }],
  ['a name that is no text', { n: { toString: 1 } }],
])('refuses a code with %s', async (_, wrong) => {
  await expect(leesVriendCode(await codeOf({ ...HEADER, ...wrong }))).rejects.toThrow();
});

it('unpacks no more than a lap can hold', async () => {
  // Fifty megabytes of zeros pack into fewer than 100,000 characters, so the limit has to hold for
  // the unpacked size.
  const bomb = await codeOf(HEADER, new Uint8Array(50 * 2 ** 20));
  expect(bomb.length).toBeLessThan(100_000);
  await expect(leesVriendCode(bomb)).rejects.toThrow('ongeldig');
});

it('takes over no car and no account that can’t be', async () => {
  // The name is cut to 18 characters. 'constructor' is another inherited name, and 36 letters have
  // the length of an account id but not its form.
  const read = await leesVriendCode(
    await codeOf({ ...HEADER, n: 'x'.repeat(99), t: 'constructor', u: 'A'.repeat(36) }),
  );
  expect(read).toMatchObject({ naam: 'x'.repeat(18), type: '', van: null });
});

it('refuses a damaged code, or races it', async () => {
  const bytes = geestNaarBytes(lap.data.slice(0, 4000));
  let seed = 7;
  // A fixed seed gives the same damage on every run, so a failure can be repeated. The product
  // stays far below 2 ** 53 and is exact.
  const random = (n: number): number => (seed = (seed * 48271) % 2147483647) % n;
  const race = newRace(circuitById('kust'), { readInput: player(), finishRace: () => {} });
  Object.assign(race, { introT: 0, countdown: 0 });
  let raced = 0;
  const tryOne = async (code: string): Promise<void> => {
    // Refusing a code is a good outcome; only codes that are accepted have to prove themselves
    // below.
    const read = await leesVriendCode(code).catch((): FriendChallenge | null => null);
    if (!read) return;
    raced++;
    takeUp(read);
    // Each code gets its own copy, so a field that is set on the race doesn't reach the next one.
    const fresh = { ...race };
    for (let t = 0; t < read.lengte; t += 7.3) {
      fresh.raceTime = t;
      const at = ghostPlace(fresh);
      if (at) expect([at.distance, at.lateral, at.heading].every(Number.isFinite)).toBe(true);
    }
  };
  const whole = await codeOf(HEADER, bytes);
  for (let i = 0; i < 2000; i++) {
    // Odd rounds damage the text after its 'GT1': one character is added, replaced, or put in
    // place of two. Even rounds damage the bytes before packing, so that the damage gets through
    // unpacking and reaches the lap decoder.
    if (i % 2) {
      const at = 3 + random(whole.length - 3);
      await tryOne(whole.slice(0, at) + 'Az09-_'[random(6)] + whole.slice(at + random(3)));
    } else {
      const broken = bytes.slice(0, bytes.length - random(200));
      for (let k = 0; k < 3; k++) broken[random(broken.length)] = random(256);
      await tryOne(await codeOf(HEADER, broken));
    }
  }
  // If nearly every code were refused, the check on finite places would prove little.
  expect(raced).toBeGreaterThan(50);
});
