/** What a city is known by and dressed up with, and where its sights stand. */
import { guarded } from '../../core/base/guard';
import type { Build } from '../../world/base/types';
import { gk216Rechte, gk216Vooruit } from '../../world/dressing/straights';
import type { CityWorld, Plot } from '../base/site';

/** Draws from the city's one random stream while it plans; returns what builds it. */
export type Plan = (w: CityWorld) => Build | undefined;
/** By name, in the order in which they draw. */
export type Plans = Readonly<Record<string, Plan>>;

export interface Place {
  /** ground on which no house stands; claimed before there are any */
  ground(w: CityWorld): readonly Plot[];
  landmarks: Plans;
  festival: Plans;
}

/** Plans everything of a list; a fault costs one warning and the thing itself. */
export function planAll(plans: Plans, w: CityWorld): Build {
  const { children } = w.groep;
  const built = Object.entries(plans).flatMap(([name, plan]) => {
    const build = guarded(name, () => plan(w));
    return build ? [[name, build] as const] : [];
  });
  return () => {
    for (const [name, build] of built) {
      const before = children.length;
      guarded(name, build);
      for (const o of children.slice(before)) o.userData.sight = name;
    }
  };
}

/** A place straight ahead of one of the longest straights, and the way in which one looks at it. */
export interface Ahead {
  x: number;
  z: number;
  dx: number;
  dz: number;
}

/** So many metres beyond the city, ahead of its straight `nr`; the longest is 0. */
export function ahead({ path, site }: CityWorld, nr: number, extra: number): Ahead {
  const { gx, gz, kx0, kx1, kz0, kz1, midZ } = site;
  const straights = gk216Rechte(path, 8);
  const straight = straights[nr % Math.max(1, straights.length)];
  if (!straight) return { x: gx(kx1) + extra, z: midZ, dx: 1, dz: 0 };
  const grid = { x0: gx(kx0), x1: gx(kx1), z0: gz(kz0), z1: gz(kz1) };
  const [x, z] = gk216Vooruit(grid, straight, extra);
  return { x, z, dx: Math.round(straight.dx), dz: Math.round(straight.dz) };
}

/** Every so many metres before a far sight, ground stays free of far houses. */
const VIEW_STEP = 40;

/** The ground of a far sight with the view to it, from so far before it (m). */
export const withView = ({ x, z, dx, dz }: Ahead, r: number, from: number): Plot[] =>
  Array.from({ length: 1 + Math.ceil(from / VIEW_STEP) }, (_, k) => ({
    x: x - dx * VIEW_STEP * k,
    z: z - dz * VIEW_STEP * k,
    r: k === 0 ? r : Math.max(30, r - 12 * k),
  }));
