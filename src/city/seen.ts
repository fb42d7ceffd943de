/**
 * Which houses one sees from the road: most stand behind others, and are only drawn for a camera that
 * looks down on the city.
 */
import type { PathSample } from '../track/types';
import type { House } from './house';

/** Side of the squares in which houses are looked up (m). */
const SQUARE = 8;
/** One looks around from every so many samples, in so many directions, so far (m). */
const EVERY = 6;
const WAYS = 360;
const FAR = 900;
/** The highest that a camera behind a car gets over the road (m). */
export const EYE = 5;
/** A house counts as seen from this much below what hides it (tangent of the angle). */
const SLACK = 0.02;

type Place = Pick<PathSample, 'x' | 'y' | 'z'>;

/** The houses that stand out between or over those before them, seen from anywhere on the road. */
export function seenHouses(
  houses: readonly House[],
  samples: readonly Place[],
): ReadonlySet<House> {
  const xs = houses.flatMap(({ at }) => [at[0], at[2]]);
  const zs = houses.flatMap(({ at }) => [at[1], at[3]]);
  const least = (list: readonly number[]) => list.reduce((a, b) => Math.min(a, b), Infinity);
  const most = (list: readonly number[]) => list.reduce((a, b) => Math.max(a, b), -Infinity);
  const [x0, z0] = [least(xs) - SQUARE, least(zs) - SQUARE];
  const wide = Math.ceil((most(xs) - x0) / SQUARE) + 2;
  const deep = Math.ceil((most(zs) - z0) / SQUARE) + 2;
  const tallest = most(houses.map(({ y, high }) => y + high));

  /** what stands in each square, and how high it hides what lies behind */
  const inside = new Map<number, number[]>();
  const walls = new Float32Array(wide * deep);
  houses.forEach(({ at, y, high }, nr) => {
    for (let a = Math.floor((at[0] - x0) / SQUARE); a <= (at[2] - x0) / SQUARE; a++) {
      for (let b = Math.floor((at[1] - z0) / SQUARE); b <= (at[3] - z0) / SQUARE; b++) {
        const k = a * deep + b;
        const here = inside.get(k);
        if (here) here.push(nr);
        else inside.set(k, [nr]);
        const [mx, mz] = [x0 + (a + 0.5) * SQUARE, z0 + (b + 0.5) * SQUARE];
        if (mx > at[0] && mx < at[2] && mz > at[1] && mz < at[3])
          walls[k] = Math.max(walls[k], y + high);
      }
    }
  });

  const seen = new Uint8Array(houses.length);
  const look = (s: Place, way: number): void => {
    const dx = Math.cos(way) * SQUARE;
    const dz = Math.sin(way) * SQUARE;
    const eye = s.y + EYE;
    let hidden = -1;
    for (let step = 1; step < FAR / SQUARE; step++) {
      const far = step * SQUARE;
      if ((tallest - eye) / far < hidden) return;
      const a = Math.floor((s.x + dx * step - x0) / SQUARE);
      const b = Math.floor((s.z + dz * step - z0) / SQUARE);
      if (a < 0 || b < 0 || a >= wide || b >= deep) continue;
      const k = a * deep + b;
      const here = inside.get(k);
      if (!here) continue;
      for (const nr of here) {
        const { y, high } = houses[nr];
        if ((y + high - eye) / far > hidden - SLACK) seen[nr] = 1;
      }
      hidden = Math.max(hidden, (walls[k] - eye) / far);
    }
  };
  for (let i = 0; i < samples.length; i += EVERY)
    for (let k = 0; k < WAYS; k++) look(samples[i], (2 * Math.PI * k) / WAYS);
  return new Set(houses.filter((_, nr) => seen[nr]));
}
