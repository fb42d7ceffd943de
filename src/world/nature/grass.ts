/** Grass along the road: a dense field where the device can draw it, tufts and flowers anywhere. */

import { smooth01 } from '../../core/base/math';
import { fbm } from '../../core/base/noise';
import { kwaliteit } from '../../core/base/quality';
import type { MeshInstance } from '../../core/shapes/mesh';
import { bouwGrasVeld, grassGrows } from '../../track/land/grass';
import { collect } from '../base/collect';
import { onWall } from '../base/surface';
import type { Build, World } from '../base/types';
import { bloemen, graspol } from './trees';

/** Above this the ground of a town is a lawn; the terrain's colours use the same noise. */
const PARK = 0.74;

export function grass(w: World): Build {
  const { groep, path, theme, bioom, L, floor, strooi } = w;
  const { grow, place } = collect(w);
  // Not on gravel nor on the face of a wall; in town it only grows in the parks.
  const green = (p: MeshInstance): boolean => {
    if (bioom === 'stad' && fbm(p.x / 90, p.z / 90, 61, 2) <= PARK) return false;
    return grassGrows(path.samples, L.idx, p) && !onWall(floor, p.x, p.z);
  };
  const field = strooi(
    kwaliteit() === 'ultra' ? 26000 : 18000,
    7.6,
    46,
    (_x, _z, { d }) => 1 - smooth01(16, 46, d) * 0.7,
    { schaal: [0.9, 1.6] },
  ).filter(green);
  const tufts = strooi(bioom === 'stad' ? 500 : 1600, 7, 40, null, { schaal: [0.8, 1.5] });
  grow(graspol(theme), tufts.filter(green));
  if (bioom === 'bos' || bioom === 'berg' || bioom === 'kust') {
    const meadow = strooi(500, 11, 60, null, { schaal: [0.8, 1.3] });
    grow(bloemen(), meadow.filter(green));
  }
  return () => {
    bouwGrasVeld(groep, path, field, theme, bioom);
    place();
  };
}
