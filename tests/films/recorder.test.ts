/*
 * Hands a PageClock the timers of a plain object that stands for a page, moves time by hand and
 * reads back what ran and when. The clock counts on from the page's own 100 ms, so each expected
 * time is 100 plus the milliseconds stepped, until set puts it elsewhere.
 */
import { expect, it } from 'vitest';
import { PageClock } from '../../src/films/recorder/clock';

type Wait = (work: () => void, ms?: unknown) => number;

/** A page's timers, as far as a clock takes them over. */
function makePage() {
  const page = {
    performance: { now: () => 100 },
    setTimeout: setTimeout as unknown as Wait,
    setInterval: setInterval as unknown as Wait,
    clearTimeout: (_: number) => {},
    clearInterval: (_: number) => {},
    requestAnimationFrame: (_: (now: number) => void) => 0,
    cancelAnimationFrame: (_: number) => {},
  };
  return { page, clock: new PageClock(page) };
}

it('runs timers by their due time, and pictures asked for in a picture with the next', () => {
  const { page, clock } = makePage();
  const heard: string[] = [];
  const note = (what: string) => () =>
    void heard.push(`${what} ${Math.round(page.performance.now())}`);
  const turn = page.setInterval(note('every 10'), 10);
  page.setTimeout(note('text'), '15');
  // At 112 this asks for a timer without a delay, which must still run within the same step, ahead
  // of the text due at 115.
  page.setTimeout(() => page.setTimeout(note('at once')), 12);
  const gone = page.setTimeout(note('never'), 5);
  page.clearTimeout(gone);
  page.requestAnimationFrame(() => {
    note('picture')();
    page.requestAnimationFrame(note('next picture'));
  });
  clock.step(20);
  expect(heard.splice(0)).toEqual([
    'every 10 110',
    'at once 112',
    'text 115',
    'every 10 120',
    'picture 120',
  ]);
  page.clearInterval(turn);
  clock.step(20);
  expect(heard).toEqual(['next picture 140']);
});

it('stands at another time without anything falling due by it', () => {
  const { page, clock } = makePage();
  const heard: number[] = [];
  page.setTimeout(() => void heard.push(page.performance.now()), 30);
  clock.step(10);
  // The jump leaves the rest of the wait as it was: 10 + 19 ms is 1 short of 30, and the last step
  // ends at 5000 + 19 + 1.
  clock.set(5000);
  clock.step(19);
  expect(heard).toEqual([]);
  clock.step(1);
  expect(heard).toEqual([5020]);
});
