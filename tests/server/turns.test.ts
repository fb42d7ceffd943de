/*
 * Checks who gets a turn, in which order and for how long, with event emitters in place of HTTP
 * responses. `ask` hands a call to `inTurn`, its name lands in `begun` when its work starts, and
 * the function it returns emits 'close' as a caller who leaves does. `now` lets waiting callbacks
 * run, then returns and clears the names. The tests share one `inTurn`, so turns left open would
 * count in the next test.
 */
import { EventEmitter } from 'node:events';
import type { ServerResponse } from 'node:http';
import { afterEach, expect, it, vi } from 'vitest';
import { takingTurns } from '../../server/turns';

/**
 * At most four turns at a time for an account or a place and eight in all; the letters expected
 * below follow from these numbers.
 */
const inTurn = takingTurns({ one: 4, all: 8, patience: 2000 });
let begun: string[] = [];
const open = new Set<() => void>();

/** An answer of which its caller takes nothing. */
const untaken = () =>
  Object.assign(new EventEmitter(), {
    headersSent: true,
    socket: { bytesRead: 0, bytesWritten: 0 },
    // No 'close' follows here, unlike in `ask`, so a turn with this response can't end through its
    // caller leaving.
    destroy: () => {},
  });

/** A call whose work is done at once; answers how its caller leaves. */
function ask(
  name: string,
  account: string,
  place: string,
  work = async () => {},
  more: object = {},
): () => void {
  // Destroying the response makes its caller leave. `more` comes last, so a test can replace this
  // or any other field.
  const response = Object.assign(untaken(), { destroy: () => leave() }, more);
  const leave = (): void => void response.emit('close');
  open.add(leave);
  void inTurn([account, place], response as unknown as ServerResponse, () => {
    begun.push(name);
    return work();
  });
  return leave;
}

const now = async (): Promise<string> => {
  // setImmediate fires after the promise callbacks that are ready, so whoever may begin has begun.
  // The tests with fake timers leave it real, or this would never return.
  await new Promise(setImmediate);
  const names = begun.join('');
  begun = [];
  return names;
};

afterEach(async () => {
  vi.useRealTimers();
  for (const leave of open) leave();
  await now();
});

it.each<[string, (n: number) => [string, string], string]>([
  ['an account, wherever it calls from', (n) => ['ada', `place ${n}`], 'abcd'],
  ['a place, whoever calls there', (n) => [`account ${n}`, 'school'], 'abcd'],
  ['everybody', (n) => [`account ${n}`, `place ${n}`], 'abcdefgh'],
])('takes only so many calls at a time of %s', async (_, whose, first) => {
  // With a limit of four, a to d begin. Then e leaves while waiting, which frees nothing, and when
  // a leaves the turn goes to f.
  const leave = [...'abcdefghijk'].map((name, n) => ask(name, ...whose(n)));
  expect(await now()).toBe(first);
  // One that waits leaves without having had its turn.
  leave[first.length]();
  expect(await now()).toBe('');
  leave[0]();
  expect(await now()).toBe('abcdefghijk'[first.length + 1]);
});

it('begins with whoever had no turn yet', async () => {
  // `n >> 2` puts four letters under each stranger: a to d, e to h, i to l. Of the two turns that
  // come free, the third stranger gets one, and P goes before j.
  const leave = [...'abcdefghijkl'].map((name, n) => ask(name, `stranger ${n >> 2}`, `place ${n}`));
  ask('P', 'player', 'home');
  expect(await now()).toBe('abcdefgh');
  leave[0]();
  leave[1]();
  // A third stranger came before the player, but only once.
  expect(await now()).toBe('iP');
});

it('begins in one place with the account that had no turn yet', async () => {
  // Four of the six begin; e and f wait longer than P but belong to an account that had turns.
  const [leave] = [...'abcdef'].map((name) => ask(name, 'ada', 'school'));
  ask('P', 'player', 'school');
  await now();
  leave();
  expect(await now()).toBe('P');
});

it('gives no turn to callers who have left before they ask', async () => {
  const response = Object.assign(new EventEmitter(), { closed: true }) as unknown as ServerResponse;
  // Four turns would fill the account's limit, so if one of these calls took and kept any, a might
  // have to wait.
  for (let n = 0; n < 4; n++) await inTurn(['ada', 'home'], response, async () => {});
  ask('a', 'ada', 'home');
  expect(await now()).toBe('a');
});

it('keeps a turn until its work is done, also when its caller has left', async () => {
  let done = (): void => {};
  const long = new Promise<void>((resolve) => (done = resolve));
  // All five share one promise. Resolving it ends just a's turn, since the callers of b, c and d
  // are still there, so a single turn comes free.
  const leave = [...'abcde'].map((name) => ask(name, 'ada', 'home', () => long));
  await now();
  leave[0]();
  expect(await now()).toBe('');
  done();
  expect(await now()).toBe('e');
});

it('ends a turn by itself when nothing tells that it is over', async () => {
  // The clock is faked together with the interval, so that time measured with it moves along when
  // the timers are advanced.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'performance'] });
  for (let n = 0; n < 8; n++) {
    void inTurn([`${n}`], untaken() as unknown as ServerResponse, () => new Promise(() => {}));
  }
  ask('P', 'player', 'home');
  expect(await now()).toBe('');
  await vi.advanceTimersByTimeAsync(31_000);
  expect(await now()).toBe('P');
});

it('lets nobody wait for callers who take nothing of their answers', async () => {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'performance'] });
  // Eight of these hold the turns and eight more wait before P. The second eight show up as x in
  // the same string, hence toContain.
  for (let n = 0; n < 16; n++) ask('x', `stranger ${n}`, `place ${n}`);
  ask('P', 'player', 'home');
  await vi.advanceTimersByTimeAsync(7000);
  expect(await now()).toContain('P');
});

it.each<[string, object]>([
  [
    'a caller who goes on',
    {
      socket: {
        bytesRead: 0,
        // Grows by 100 bytes per millisecond, so each look finds that the caller has taken more.
        get bytesWritten() {
          return 100 * performance.now();
        },
      },
    },
  ],
  ['a server that is slow itself', { headersSent: false, req: { complete: true } }],
])('has patience with %s', async (_, more) => {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'performance'] });
  for (let n = 0; n < 8; n++) ask('x', `${n}`, `place ${n}`, async () => {}, more);
  ask('P', 'player', 'home');
  await now();
  await vi.advanceTimersByTimeAsync(20_000);
  expect(await now()).toBe('');
});

it('ends only turns that others wait for', async () => {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'performance'] });
  const ended = vi.fn();
  ask('P', 'player', 'home', async () => {}, { destroy: ended });
  // Five turns are taken, fewer than eight: e waits just for ada's limit of four. Ending P's turn
  // would not help e, so one of a to d has to go.
  for (const name of 'abcde') ask(name, 'ada', 'school');
  expect(await now()).toBe('Pabcd');
  await vi.advanceTimersByTimeAsync(7000);
  expect(await now()).toBe('e');
  expect(ended).not.toHaveBeenCalled();
});
