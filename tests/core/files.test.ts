import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { fetchJson, Shelf, shareWait } from '../../src/core/base/files';

type Answer = () => Response | Promise<Response>;

/** What the connection does with each file, and how each was asked for. */
let answers: Record<string, Answer>;
let asked: string[];
const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});

beforeEach(() => {
  vi.useFakeTimers();
  warn.mockClear();
  asked = [];
  vi.stubGlobal('fetch', (path: string, { signal, cache }: RequestInit) => {
    asked.push(`${path} ${cache}`);
    return new Promise((ok, no) => {
      signal?.addEventListener('abort', () => no(signal.reason));
      void Promise.resolve(answers[path]()).then(ok, no);
    });
  });
});
afterEach(() => {
  shareWait(false);
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

const hang: Answer = () => new Promise<Response>(() => {});
const shelf = (): Shelf<unknown> => new Shelf('things', fetchJson);

/** Seconds until work is done, at most so many. */
async function seconds(work: Promise<unknown>, most = 60): Promise<number> {
  let done = false;
  void work.then(() => (done = true));
  let t = 0;
  for (; t < most && !done; t += 0.1) await vi.advanceTimersByTimeAsync(100);
  return t;
}

it('goes on without a file that never comes, and with one that comes late the next time', async () => {
  let send: (r: Response) => void = () => {};
  answers = {
    fine: () => new Response('1'),
    late: () => new Promise((ok) => (send = ok)),
    never: hang,
  };
  const things = shelf();
  const first = things.want(['fine', 'late', 'never']);
  expect(await seconds(first)).toBeCloseTo(10, 0);
  expect([...(await first)]).toEqual([['fine', 1]]);
  expect(warn.mock.calls).toEqual([['things late, never', 'still on its way']]);
  send(new Response('2'));
  await vi.advanceTimersByTimeAsync(100);
  // The one that never came was given up by now.
  await vi.advanceTimersByTimeAsync(20000);
  answers.never = () => new Response('3');
  const next = things.want(['fine', 'late', 'never']);
  expect(await seconds(next)).toBeLessThan(1);
  expect([...(await next).values()]).toEqual([1, 2, 3]);
  expect(asked.map((a) => a.split(' ')[0])).toEqual(['fine', 'late', 'never', 'never']);
});

it.each<[string, Answer]>([
  ['refused', () => Promise.reject(new TypeError('Failed to fetch'))],
  ['missing', () => new Response('', { status: 404 })],
  ['a login page', () => new Response('<!doctype html>')],
  ['cut off', () => new Response('{"half":')],
])('asks again for what was %s, and not the browser’s own copy', async (_, answer) => {
  answers = { a: answer };
  const things = shelf();
  expect((await things.want(['a'])).size).toBe(0);
  answers.a = () => new Response('{"whole":1}');
  expect((await things.want(['a'])).get('a')).toEqual({ whole: 1 });
  expect(asked).toEqual(['a default', 'a reload']);
  expect(warn).toHaveBeenCalledOnce();
});

it('lets a race wait once for everything', async () => {
  answers = { a: hang, b: hang, c: hang };
  const things = shelf();
  shareWait(true);
  const all = async (): Promise<void> => {
    await Promise.all([things.want(['a']), things.want(['b'])]);
    await things.want(['c']);
  };
  expect(await seconds(all())).toBeLessThan(12);
});

it('leaves a race its whole wait, whatever the menu still waited for', async () => {
  const slow: Answer = () => new Promise((ok) => setTimeout(() => ok(new Response('1')), 5000));
  answers = { menu: hang, race: slow };
  const things = shelf();
  void things.want(['menu']);
  await vi.advanceTimersByTimeAsync(8000);
  shareWait(true);
  // The menu's wait ends meanwhile.
  await vi.advanceTimersByTimeAsync(3000);
  const wanted = things.want(['race']);
  await seconds(wanted);
  expect((await wanted).size).toBe(1);
});
