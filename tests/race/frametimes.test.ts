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
  /** when it is the processor that takes so long, two thirds of it for the script */
  busy?: (race: number, s: number) => boolean;
  /** otherwise it is the graphics, for which the script has to wait while it draws */
  blocks?: boolean;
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
  const { hz, takes = () => 6, busy = () => false, blocks, waits, jitter = 0.1, hitch } = visit;
  const frame = { lasts: 0, script: 0, drawing: 0 };
  const period = (s: number): number => 1000 / (typeof hz === 'number' ? hz : hz(s));
  // Between heavy pieces of work the display shows its pace.
  for (let k = 0; k < 40; k++) seeDisplay(judge, period(0) * (k % 4 ? 1 : 7));
  now.scale = beginRace(judge, now);
  const seen: Seen = { scales: [now.scale, 1, 1], firstDrop: 0, rises: 0, tooHeavy: false };
  let t = 0;
  let ready = 0;
  let hitches = 0;
  for (let k = 0; t < 1000 * LASTS; k++) {
    const s = t / 1000;
    const p = period(s);
    const work = takes(now.scale, s, nr) * (1 + 0.1 * Math.sin(s / 5) + 0.03 * Math.sin(k));
    ready = Math.max(waits ? t : ready, t - p) + work;
    let ms = Math.max(1, Math.ceil((ready - t) / p - 0.01)) * p;
    if (hitch && s > (hitches + 1) * hitch[1]) {
      hitches++;
      ms += hitch[0];
    }
    t += ms;
    frame.lasts = ms + jitter * Math.sin(k * 2.1);
    frame.script = busy(nr, s) ? 0.67 * work : 4;
    frame.drawing = frame.script / 2;
    if (blocks) {
      frame.script += work;
      frame.drawing += work;
    }
    const answer = judgeFrame(judge, frame, now);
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
    'a device that was hot for a while is sharp again, as often as that happens',
    { hz: 60, takes: hot(60, 90, 30), races: 2 },
    Array(2).fill({ scales: [1, 0.72, 1], tooHeavy: false }),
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
    'on a phone, which each change stalls, the full one comes back with the next race',
    { hz: (s) => (s < 60 ? 60 : 30), phone: true, races: 2 },
    [{ scales: [1, 0.62, 0.62], rises: 0 }, { scales: [1, 1, 1] }],
  ],
  [
    'without the battery saver the picture has to keep up with a faster display',
    { hz: (s) => (s < 60 ? 30 : 60), takes: hot(90, 180, 30) },
    [{ scales: [1, 0.72, 0.72] }],
  ],
  [
    'a processor holds every frame up: only a lower level helps, once the display has shown its pace',
    { hz: 60, takes: () => 26, busy: () => true, waits: true, races: 2 },
    [
      { scales: [1, 0.72, 1], rises: 1, tooHeavy: false },
      { scales: [1, 1, 1], tooHeavy: true },
    ],
  ],
  [
    'a processor holds frames up at an uneven pace: the picture stays sharp',
    { hz: 60, takes: uneven(), busy: () => true, races: 3 },
    Array(3).fill({ scales: [1, 1, 1] }),
  ],
  [
    'on a phone too',
    { hz: 60, takes: uneven(), busy: () => true, phone: true, races: 3 },
    Array(3).fill({ scales: [1, 1, 1] }),
  ],
  [
    'a processor that was busy once: where the picture is slow later, it becomes smaller',
    {
      hz: 60,
      takes: (scale, s, nr) => uneven(nr === 1 ? undefined : draws(1.3))(scale, s),
      busy: (nr) => nr === 1,
      races: 3,
    },
    [{ scales: [1, 1, 1] }, { scales: [1, 0.72, 0.72] }, { scales: [0.72, 1, 0.72] }],
  ],
  [
    'another program holds a slow processor up for a moment: the picture is sharp again',
    {
      hz: 60,
      takes: (_, s) => (s > 60 && s < 67 ? 80 : 26),
      busy: (_, s) => s < 60 || s > 67,
    },
    [{ scales: [1, 0.72, 1], rises: 1 }],
  ],
  [
    'a processor that manages 45 to 56 pictures a second: no race becomes coarse in vain',
    { hz: 60, takes: (_, s) => 20 + 2 * Math.sin(s / 9), busy: () => true, races: 3 },
    Array(3).fill({ scales: [1, 1, 1], tooHeavy: false }),
  ],
  [
    'graphics that hold the script up where it draws: the picture becomes smaller',
    { hz: 60, takes: draws(40), blocks: true },
    [{ scales: [1, 0.72, 0.72] }],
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

it('a pause leaves no trace; another scale or level is judged anew', () => {
  const judge = newJudge();
  const now: PictureNow = { scale: 1, level: 'hoog', phone: false };
  now.scale = beginRace(judge, now);
  const slowFrames = (looks: number): number => {
    for (let k = 0; k < 70 * looks; k++) {
      const lasts = k % 2 || now.scale < 1 ? 17 : 33;
      const answer = judgeFrame(judge, { lasts, script: 4, drawing: 2 }, now);
      if (typeof answer === 'number') now.scale = answer;
    }
    return now.scale;
  };
  for (let k = 0; k < 10; k++) {
    expect(slowFrames(2)).toBe(1);
    rest(judge);
  }
  expect(slowFrames(3)).toBeLessThan(1);
  now.scale = 1;
  expect(slowFrames(2)).toBe(1);
  expect(slowFrames(1)).toBeLessThan(1);
  slowFrames(9);
  expect(beginRace(judge, now)).toBeLessThan(1);
  expect(beginRace(judge, { ...now, level: 'middel' })).toBe(1);
});
