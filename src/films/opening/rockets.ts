/** When and where the opening film's rockets burst; picture and sound both go by it. */
import { clamp } from '../../core/base/math';

/** The music's steps (s): every rocket bursts on one. */
const BEAT = { first: 0.09, step: 0.2325 };
const RISES = 1.05;
/** Those that burst before this stand far away, over the city (s). */
const FAR_UNTIL = 3;

export type BurstKind = 'ball' | 'ring' | 'willow';

export interface FilmRocket {
  /** when it rises, and when it bursts (film seconds) */
  start: number;
  bang: number;
  big: boolean;
  far: boolean;
  /** where it bursts (m) */
  x: number;
  y: number;
  z: number;
  /** place in the film's palette */
  colour: number;
  kind: BurstKind;
  /** how far to the side one hears it (-0.8..0.8) */
  pan: number;
}

/** About when each bursts (s). */
const SMALL = [0.9, 1.7, 6, 6.5, 7.4, 7.8, 8.2, 8.6, 9, 9.3, 9.6, 10, 10.9, 11.1, 11.5] as const;
const BIG = [7, 10.4, 10.6, 11.3, 11.7] as const;
/** The last ones double four big bursts. */
const FINALE: readonly (readonly [number, BurstKind])[] = [
  [10.33, 'willow'],
  [10.8, 'ring'],
  [11.27, 'ball'],
  [11.74, 'willow'],
];

function generator(seed: number): () => number {
  let x = seed;
  return () => {
    x = (x * 16807) % 2147483647;
    return x / 2147483647;
  };
}

export function planRockets(): FilmRocket[] {
  const next = generator(97);
  const rocket = (
    time: number,
    big: boolean,
    kind: BurstKind,
    [wide, low, high, near, deep]: readonly number[],
  ): FilmRocket => {
    const bang = BEAT.first + BEAT.step * Math.round((time - BEAT.first) / BEAT.step);
    const [x, y, z] = [(next() - 0.5) * wide, low + high * next(), near - deep * next()];
    const colour = Math.floor(7 * next());
    const pan = clamp(x / 30, -0.8, 0.8);
    return { start: bang - RISES, bang, big, far: time < FAR_UNTIL, x, y, z, colour, kind, pan };
  };
  const show = [...SMALL, ...BIG]
    .sort((a, b) => a - b)
    .map((time, i) => {
      const kind = i % 4 === 3 ? 'willow' : i % 5 === 1 ? 'ring' : 'ball';
      const room = time < FAR_UNTIL ? [120, 60, 20, -200, 50] : [56, 17, 10, -48, 16];
      return rocket(
        time,
        BIG.some((b) => b === time),
        kind,
        room,
      );
    });
  return [...show, ...FINALE.map(([time, kind]) => rocket(time, true, kind, [50, 22, 8, -52, 12]))];
}
