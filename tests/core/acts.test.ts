/*
 * Tests how acts take over the screen from the ordinary drawing and give it back, on a clock that
 * moves only when told to. pictures() plays the browser's part: it moves the time on and runs the
 * waiting frame callbacks; press() sends a key to the listener that the module put on the stubbed
 * document. The clock isn't set back between tests, so they count on time passed, not on its
 * value.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { type Act, end, keepDrawing, play, playing } from '../../src/core/acts';

/** A page that draws when it is told to, on a clock of its own. */
let now = 0;
let waiting: FrameRequestCallback[] = [];
let hear: (e: Partial<KeyboardEvent>) => void = () => {};
const app = {
  inert: false,
  setAttribute: () => {
    app.inert = true;
  },
  removeAttribute: () => {
    app.inert = false;
  },
};

function pictures(count: number, ms = 20): void {
  for (let k = 0; k < count; k++) {
    now += ms;
    // splice empties the queue before anything runs. A callback that asks for another frame
    // therefore waits for the next round instead of keeping this loop going forever.
    for (const work of waiting.splice(0)) work(now);
  }
}

/** Presses a key, and tells whether anybody behind the act would hear it. */
function press(code: string): boolean {
  let heard = true;
  hear({
    code,
    target: null,
    preventDefault: () => {},
    stopImmediatePropagation: () => {
      heard = false;
    },
  });
  return heard;
}

beforeEach(() => {
  waiting = [];
  vi.stubGlobal('requestAnimationFrame', (work: FrameRequestCallback) => waiting.push(work));
  // An empty class is enough for an instanceof check on a key's target, where the name would
  // otherwise be unknown.
  vi.stubGlobal('Element', class {});
  vi.stubGlobal('document', {
    getElementById: () => app,
    addEventListener: (_: string, listener: typeof hear) => {
      hear = listener;
    },
  });
  vi.spyOn(performance, 'now').mockImplementation(() => now);
});
afterEach(() => {
  // Acts can lie on top of each other, so this ends them until none is left. The two pictures let
  // the drawing loops run out while requestAnimationFrame is still stubbed.
  for (let act = playing(); act; act = playing()) end(act);
  pictures(2);
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

it('lets the others rest while an act plays, and go on without that time', async () => {
  const race: number[] = [];
  let racing = true;
  keepDrawing('race', (dt) => {
    race.push(dt);
    return racing;
  });
  pictures(3);
  // Times are in seconds, and a first picture has no time before it, hence 0.
  expect(race).toEqual([0, 0.02, 0.02]);

  const order: string[] = [];
  let left = 5;
  const film: Act = {
    name: 'film',
    // Counts down from 5: four pictures ask for more and the fifth ends the act.
    draw: () => --left > 0,
    borrow: [
      () => {
        order.push(`light after ${race.length} pictures`);
        return () => order.push('light back');
      },
      () => () => order.push('fog back'),
    ],
  };
  const over = play(film);
  expect(app.inert).toBe(true);
  pictures(20);
  expect(await over).toBe('');
  // What is borrowed first is given back last. The light was taken before the race could draw a
  // fourth picture.
  expect(order).toEqual(['light after 3 pictures', 'fog back', 'light back']);
  expect(app.inert).toBe(false);
  // What was left of the twenty pictures is the race's again.
  expect(race.slice(3, 5)).toEqual([0, 0.02]);
  racing = false;
  pictures(2);
  // With nobody left to draw, no further frame may be asked for.
  expect(waiting).toEqual([]);
});

it('keeps a fault to what failed: one warning each, and the rest goes on', async () => {
  const warnings = vi.spyOn(console, 'warn').mockImplementation(() => {});
  let drawn = 0;
  const given: string[] = [];
  keepDrawing('race', () => ++drawn < 100);
  const fail = (): never => {
    throw new Error('broken');
  };
  const over = play({
    name: 'film',
    draw: fail,
    borrow: [() => () => given.push('fog'), () => fail],
  });
  pictures(10);
  expect(await over).toBe('');
  expect(given).toEqual(['fog']);
  // One warning for the drawing and one for the give-back that throws. The fog is still given
  // back, although the broken one comes before it in reverse order.
  expect(warnings).toHaveBeenCalledTimes(2);
  expect(drawn).toBeGreaterThan(5);
  // The next picture makes this 100, so the race returns false and its loop ends during the
  // cleanup.
  drawn = 99;
});

it('gives an act every key, and keeps the last press from what comes after it', async () => {
  let skipped = 0;
  const film: Act = {
    name: 'film',
    keys: {
      Enter: () => {
        skipped++;
        end(film, 'result');
      },
    },
  };
  const over = play(film);
  expect(press('ArrowUp')).toBe(false);
  // NumpadEnter is handled as Enter and so ends the film.
  expect(press('NumpadEnter')).toBe(false);
  expect(await over).toBe('result');
  now += 300;
  // 300 ms after the end, the key that ended the act is still held back while other keys pass; at
  // 500 ms it passes too.
  expect([press('Enter'), press('ArrowUp')]).toEqual([false, true]);
  now += 200;
  expect(press('Enter')).toBe(true);
  expect(skipped).toBe(1);
});

it('puts an act before the one that plays, which then goes on', async () => {
  const drawn: string[] = [];
  // push returns the new length, which is at least 1, so these acts never end by themselves.
  const draws = (name: string): Act => ({ name, draw: () => drawn.push(name) > 0 });
  const [below, above] = [draws('below'), draws('above')];
  void play(below);
  pictures(2);
  const over = play(above);
  pictures(2);
  end(above);
  await over;
  expect(playing()).toBe(below);
  pictures(1);
  expect(drawn).toEqual(['below', 'below', 'above', 'above', 'below']);
});
