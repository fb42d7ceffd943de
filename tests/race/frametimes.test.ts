import { describe, expect, it } from 'vitest';
import {
  beginRace,
  judgeFrame,
  newJudge,
  type PictureNow,
  rest,
  seeDisplay,
} from '../../src/race/frametimes';

/** A visit of several races, on a device and a display that exist only here. */
interface Visit {
  /** pictures a second, by the second of the race */
  hz: number | ((s: number) => number);
  /** what a picture takes at this scale (ms) */
  takes?: (scale: number, s: number, race: number) => number;
  /** a picture that comes too late waits for the display's next turn, and nothing is drawn meanwhile */
  waits?: boolean;
  /** frames come so much too early or too late (ms) */
  jitter?: number;
  /** one frame takes so long (ms), every so many seconds */
  hitch?: [ms: number, every: number];
  phone?: boolean;
  races?: number;
}

interface Seen {
  /** scale at the start, the smallest one, and that at the end */
  scales: [number, number, number];
  /** when it first became smaller (s) */
  firstDrop: number;
  /** how often it grew while the race ran */
  rises: number;
  tooHeavy: boolean;
}

const LASTS = 180;

function race(visit: Visit, judge: ReturnType<typeof newJudge>, now: PictureNow, nr: number): Seen {
  const { hz, takes = () => 6, waits, jitter = 0.1, hitch } = visit;
  const period = (s: number): number => 1000 / (typeof hz === 'number' ? hz : hz(s));
  // Between heavy pieces of work the display shows its pace.
  for (let k = 0; k < 40; k++) seeDisplay(judge, period(0) * (k % 4 ? 1 : 7));
  now.scale = beginRace(judge, now);
  const seen: Seen = { scales: [now.scale, 1, 1], firstDrop: 0, rises: 0, tooHeavy: false };
  let t = 0;
  let ready = 0;
  let hitches = 0;
  for (let frame = 0; t < 1000 * LASTS; frame++) {
    const s = t / 1000;
    const p = period(s);
    const work = takes(now.scale, s, nr) * (1 + 0.1 * Math.sin(s / 5) + 0.03 * Math.sin(frame));
    ready = Math.max(waits ? t : ready, t - p) + work;
    let ms = Math.max(1, Math.ceil((ready - t) / p - 0.01)) * p;
    if (hitch && s > (hitches + 1) * hitch[1]) {
      hitches++;
      ms += hitch[0];
    }
    t += ms;
    const answer = judgeFrame(judge, ms + jitter * Math.sin(frame * 2.1), now);
    if (answer === 'too heavy') seen.tooHeavy = true;
    else if (answer !== null) {
      if (answer > now.scale) seen.rises++;
      else seen.firstDrop ||= s;
      now.scale = answer;
      seen.scales[1] = Math.min(seen.scales[1], answer);
    }
  }
  seen.scales[2] = now.scale;
  return seen;
}

function play(visit: Visit): Seen[] {
  const judge = newJudge();
  const phone = !!visit.phone;
  const now: PictureNow = { scale: 1, level: phone ? 'laag' : 'hoog', phone };
  return Array.from({ length: visit.races ?? 1 }, (_, nr) => race(visit, judge, now, nr + 1));
}

/** So many ms at full scale, a quarter of them whatever the scale is. */
const draws = (ms: number) => (scale: number) => ms * (0.25 + 0.75 * scale * scale);

describe.each([30, 50, 60, 75, 90, 120, 144])('on a display of %i Hz', (hz) => {
  it.each<[string, Partial<Visit>]>([
    ['that keeps its pace', {}],
    ['whose frames come early and late', { jitter: 3 }],
    ['with a hitch now and then', { hitch: [300, 4] }],
    ['after an absence', { hitch: [10000, 50] }],
    ['of a phone', { phone: true, hitch: [300, 4] }],
  ])('a picture %s stays sharp', (_, more) => {
    for (const { scales, tooHeavy } of play({ hz, races: 2, ...more }))
      expect([...scales, tooHeavy]).toEqual([1, 1, 1, false]);
  });

  it.each([false, true])(
    'a slow device soon gets a smaller one that stays (phone: %s)',
    (phone) => {
      const visit = play({ hz, takes: draws(90), phone, races: 4 });
      expect(visit[0].firstDrop).toBeLessThan(7);
      expect(visit.some(({ tooHeavy }) => tooHeavy)).toBe(true);
      for (const { scales, rises } of visit) {
        expect(scales[2]).toBeLessThan(0.9);
        expect(rises).toBeLessThan(phone ? 1 : 2);
      }
    },
  );
});

/** From the second second to the other it takes so long, else little. */
const hot = (from: number, to: number, ms: number, only?: number) => {
  const slow = draws(ms);
  return (scale: number, s: number, race: number): number =>
    s > from && s < to && (!only || race === only) ? slow(scale) : 6;
};

/** Frames of 22 to 40 ms by turns, of which the picture's scale may change some share. */
const uneven =
  (share: (scale: number) => number = () => 1) =>
  (scale: number, s: number): number =>
    (22 + 18 * Math.abs(Math.sin(1e4 * s)) + 4 * Math.sin(s / 9)) * share(scale);

it.each<[string, Visit, Partial<Seen>[]]>([
  [
    'a device that was hot for a while is sharp again',
    { hz: 60, takes: hot(60, 90, 30) },
    [{ scales: [1, 0.72, 1], tooHeavy: false }],
  ],
  [
    'a phone grows again before its next race',
    { hz: 60, takes: hot(60, 90, 30, 1), phone: true, races: 2 },
    [{ scales: [1, 0.62, 0.62], rises: 0 }, { scales: [1, 1, 1] }],
  ],
  [
    'the battery saver halves the pace: a smaller picture is in vain',
    { hz: (s) => (s < 60 ? 60 : 30) },
    [{ scales: [1, 0.72, 1], rises: 1, tooHeavy: false }],
  ],
  [
    'a processor holds every frame up: only a lower level helps, once the display has shown its pace',
    { hz: 60, takes: () => 26, waits: true, races: 2 },
    [
      { scales: [1, 0.72, 1], rises: 1, tooHeavy: false },
      { scales: [1, 1, 1], tooHeavy: true },
    ],
  ],
  [
    'a processor holds frames up at an uneven pace: sharp again within the race, and from then on',
    { hz: 60, takes: uneven(), races: 3 },
    [
      { scales: [1, 0.72, 1], rises: 1 },
      { scales: [1, 1, 1], rises: 0 },
      { scales: [1, 1, 1], rises: 0 },
    ],
  ],
  [
    'on a phone it is so from the next race on, which no change stalls',
    { hz: 60, takes: uneven(), phone: true, races: 3 },
    [
      { scales: [1, 0.62, 0.62], rises: 0 },
      { scales: [1, 1, 1], rises: 0 },
      { scales: [1, 1, 1], rises: 0 },
    ],
  ],
  [
    'a picture that is drawn at an uneven pace stays small where that helps',
    { hz: 60, takes: uneven(draws(1)), races: 3 },
    [1, 0.72, 0.72].map((from) => ({ scales: [from, from === 1 ? 0.72 : 1, 0.72], rises: 0 })),
  ],
  [
    "the picture holds every frame up: the steady pace was not the display's",
    { hz: 60, takes: draws(24), waits: true },
    [{ tooHeavy: false }],
  ],
])('%s', (_, visit, wanted) => {
  expect(play(visit)).toMatchObject(wanted);
});

it('a pause leaves no trace, and a scale that somebody else sets is judged anew', () => {
  const judge = newJudge();
  const now: PictureNow = { scale: 1, level: 'hoog', phone: false };
  now.scale = beginRace(judge, now);
  const slowFrames = (count: number): number => {
    for (let k = 0; k < count; k++) {
      const answer = judgeFrame(judge, k % 2 ? 17 : 33, now);
      if (typeof answer === 'number') now.scale = answer;
    }
    return now.scale;
  };
  for (let k = 0; k < 10; k++) {
    expect(slowFrames(70)).toBe(1);
    rest(judge);
  }
  expect(slowFrames(140)).toBeLessThan(1);
  now.scale = 1;
  expect(slowFrames(70)).toBe(1);
  expect(slowFrames(70)).toBeLessThan(1);
});
