/**
 * The pit building of a city, with its paddock: it takes a piece of a block beside the start, and the
 * houses that would stand there step back. They are planned first, so that all others stay where they are.
 */
import type { PitSpot } from '../../track/model/types';
import { beforeScreen } from '../../world/base/screens';
import type { Build } from '../../world/base/types';
import { pitBuilding } from '../../world/trackside/startline';
import type { CityWorld, Rect, Site } from '../base/site';
import { type Built, blockAt } from './blocks';
import type { House } from './house';
import type { Signs } from './signs';

/** Samples from the start line at which it is tried, from the grid outward both ways. */
const FIRST = -8;
const FARTHEST = 50;
/** From the middle of the road to that of the building (m). */
const OFF = 31;
/**
 * Its ground, from the middle of the building: along the road, toward it and away from it, flags and
 * lorries included (m). It is felt at points so far apart.
 */
const ALONG = 26.5;
const BEFORE = 11;
const BEHIND = 29;
const EVERY = 3;
/** Its floor lies a step over the paving, which would show through it from afar (m). */
const STEP = 0.14;
/** A part of a house that is smaller than this goes altogether (m). */
const LEAST = 7;
const GAP = 0.6;
/** So far behind a sign there is wall (m). */
const WALL = 1.2;

function groundOf({ x, z, fw, right, kant }: PitSpot): Rect {
  const xs: number[] = [];
  const zs: number[] = [];
  for (const along of [-ALONG, ALONG])
    for (const out of [-BEFORE, BEHIND]) {
      xs.push(x + fw[0] * along + right[0] * kant * out);
      zs.push(z + fw[1] * along + right[2] * kant * out);
    }
  return [Math.min(...xs), Math.min(...zs), Math.max(...xs), Math.max(...zs)];
}

/** Whether a rectangle lies in one block, and nothing has taken any of it. */
function isFree({ site, room, common }: CityWorld, [x0, z0, x1, z1]: Rect): boolean {
  const i = Math.floor((x0 - site.gx(0)) / site.B);
  const j = Math.floor((z0 - site.gz(0)) / site.B);
  const block = blockAt(site, i, j);
  if (x0 < block[0] || z0 < block[1] || x1 > block[2] || z1 > block[3]) return false;
  for (let x = x0; x < x1 + EVERY; x += EVERY)
    for (let z = z0; z < z1 + EVERY; z += EVERY) {
      const at = { x: Math.min(x, x1), z: Math.min(z, z1) };
      if (!room.isFree(at, EVERY / 3) || beforeScreen({ common }, at)) return false;
      if (site.sightPlots.some((p) => Math.hypot(p.x - at.x, p.z - at.z) < p.r)) return false;
    }
  return true;
}

/** The place nearest to the grid; null where no block has room. */
function findPlace(w: CityWorld): PitSpot | null {
  const { samples } = w.path;
  const n = samples.length;
  for (let k = 0; k <= 2 * FARTHEST; k++) {
    const i = FIRST + (k % 2 ? 1 : -1) * Math.ceil(k / 2);
    const { x, y, z, heading, right } = samples[(i + n) % n];
    for (const kant of [-1, 1] as const) {
      const off = OFF * kant;
      const pit: PitSpot = {
        ...{ x: x + right[0] * off, y, z: z + right[2] * off },
        ...{ heading, kant, right, fw: [Math.cos(heading), Math.sin(heading)] },
      };
      if (isFree(w, groundOf(pit))) return pit;
    }
  }
  return null;
}

export function cityPit(w: CityWorld): Build | undefined {
  w.L.pitPlek = findPlace(w);
  w.common.fixed['pit building'] = [1, w.L.pitPlek ? 1 : 0];
  return pitBuilding(w, STEP);
}

const meets = (a: Rect, b: Rect): boolean =>
  a[0] < b[2] && b[0] < a[2] && a[1] < b[3] && b[1] < a[3];

/** Whether a piece of ground is the pit building's, or a part of it. */
export const inPit = ({ L }: Pick<Site, 'L'>, at: Rect): boolean =>
  !!L.pitPlek && meets(at, groundOf(L.pitPlek));

/** What a house keeps of its ground beside a piece that it gives up; null when that is too little. */
function besides(house: House, [x0, z0, x1, z1]: Rect): House | null {
  // Made ones have one size.
  if (house.model) return null;
  const [a0, b0, a1, b1] = house.at;
  const parts: Rect[] = [
    [a0, b0, x0 - GAP, b1],
    [x1 + GAP, b0, a1, b1],
    [a0, b0, a1, z0 - GAP],
    [a0, z1 + GAP, a1, b1],
  ];
  const area = ([c0, d0, c1, d1]: Rect) =>
    Math.min(c1 - c0, d1 - d0) < LEAST ? 0 : (c1 - c0) * (d1 - d0);
  const [at] = parts.sort((a, b) => area(b) - area(a));
  if (area(at) === 0) return null;
  const [mx, mz] = [(at[0] + at[2]) / 2, (at[1] + at[3]) / 2];
  const fronts = house.fronts
    .map((f) =>
      f.nx === 0 ? { ...f, x: mx, wide: at[2] - at[0] } : { ...f, z: mz, wide: at[3] - at[1] },
    )
    .filter((f) => (f.nx === 0 ? at.includes(f.z) : at.includes(f.x)));
  return { ...house, at, fronts };
}

/** Takes houses, parks and signs off the ground of the pit building, once everything is planned. */
export function leavePit({ L }: Pick<Site, 'L'>, built: Built, signs: Signs): void {
  if (!L.pitPlek) return;
  const pit = groundOf(L.pitPlek);
  const gone = built.houses.filter(({ at }) => meets(at, pit));
  built.houses = built.houses.flatMap((house) =>
    gone.includes(house) ? (besides(house, pit) ?? []) : house,
  );
  built.squares = built.squares.filter((at) => !meets(at, pit));
  /** whether the wall behind it has moved */
  const hangs = ({ x, z, nx, nz }: Signs['neon'][0] | Signs['screens'][0]): boolean =>
    gone.every(({ at: [x0, z0, x1, z1] }) => {
      const [px, pz] = [x - WALL * nx, z - WALL * nz];
      return px < x0 || px > x1 || pz < z0 || pz > z1;
    });
  signs.neon = signs.neon.filter(hangs);
  signs.screens = signs.screens.filter(hangs);
}
