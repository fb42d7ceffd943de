/**
 * The show over a circuit or a city: a helicopter, a zeppelin and an airliner everywhere, and beams of
 * light over a city; a second helicopter and fireworks except on "laag"; drones and lasers when it's
 * dark besides.
 */
import { kwaliteit } from '../../core/base/quality';
import { isNight } from '../base/light';
import type { World } from '../base/types';
import { type Extent, placeHelicopter, placeZeppelin } from '../dressing/aircraft';
import { placeFireworks } from '../dressing/fireworks';
import { placeDrones, placeLasers } from '../dressing/lightshow';
import { measureRoofs } from '../dressing/roofs';
import { gk218Vliegtuig } from './airliner';
import { gk218Heli } from './helicopter';
import { searchlights } from './level';

/** Drones fly so far above the highest point of the road, and at least so far above roofs (m). */
const DRONES_ABOVE = 95;
const DRONES_CLEAR = 15;
/** Half the width of their formation (m), and its share of a small circuit. */
const FORMATION = 70;
const FORMATION_SHARE = 0.35;

function extentOf({ path }: World): Extent {
  const [x0, x1, z0, z1, maxY] = path.samples.reduce(
    ([a, b, c, d, e], { x, y, z }) => [
      Math.min(a, x),
      Math.max(b, x),
      Math.min(c, z),
      Math.max(d, z),
      Math.max(e, y),
    ],
    [Infinity, -Infinity, Infinity, -Infinity, -Infinity],
  );
  return { cx: (x0 + x1) / 2, cz: (z0 + z1) / 2, half: Math.max(x1 - x0, z1 - z0) / 2, maxY };
}

const isDark = ({ theme, def }: World): boolean =>
  theme.sterren >= 0.25 || ['avond', 'nacht', 'ijs'].includes(def.theme);

export function bouwSpektakel(w: World): void {
  const extent = extentOf(w);
  // Only a town has anything so high that it's in the way.
  const roofs = w.bioom === 'stad' ? measureRoofs(w.groep) : null;
  const { cx, cz, half, maxY } = extent;
  const filming = placeHelicopter(w, extent, roofs);
  placeZeppelin(w, extent, roofs);
  gk218Vliegtuig(w, cx, cz, 1.3 * half);
  if (roofs && w.path.soort === 'stad') searchlights(w, roofs);
  if (kwaliteit() === 'laag') return;
  gk218Heli(w, isNight(w.theme), filming, roofs);
  const dark = isDark(w);
  placeFireworks(w, dark);
  if (!dark) return;
  const size = Math.min(FORMATION, FORMATION_SHARE * half);
  const top = roofs ? roofs(cx, cz, size) + DRONES_CLEAR + size : -Infinity;
  placeDrones(w, [cx, cz], Math.max(maxY + DRONES_ABOVE, top), size);
  placeLasers(w);
}
