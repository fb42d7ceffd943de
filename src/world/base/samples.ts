import type { PathSample } from '../../track/types';

/** Side of the ground cells into which the samples are sorted (m). */
const CEL = 16;

/** Whether a test holds for any road sample whose cell comes within r metres of a point. */
export type Monsters = (
  x: number,
  z: number,
  r: number,
  test: (s: PathSample, i: number) => boolean,
) => boolean;

/** Finds the samples of a track near a point, those of a bridge and of the road below it alike. */
export function zoekMonsters(samples: readonly PathSample[]): Monsters {
  const sleutel = (cx: number, cz: number) => cx * 65536 + cz;
  const cellen = new Map<number, number[]>();
  samples.forEach((s, i) => {
    const k = sleutel(Math.floor(s.x / CEL), Math.floor(s.z / CEL));
    const lijst = cellen.get(k);
    if (lijst) lijst.push(i);
    else cellen.set(k, [i]);
  });
  return (x, z, r, test) => {
    const x1 = Math.floor((x + r) / CEL);
    const z1 = Math.floor((z + r) / CEL);
    for (let cx = Math.floor((x - r) / CEL); cx <= x1; cx++) {
      for (let cz = Math.floor((z - r) / CEL); cz <= z1; cz++) {
        const lijst = cellen.get(sleutel(cx, cz));
        if (lijst?.some((i) => test(samples[i], i))) return true;
      }
    }
    return false;
  };
}
