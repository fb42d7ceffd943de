/**
 * What a part wants to grow and to build, gathered while it plans: buildings claim their ground at
 * once, plants give way to everything that was claimed by the time they are placed.
 */

import type { MeshInstance } from '../../core/shapes/mesh';
import { footprint, type Placer } from './scatter';
import { treeBeforeScreen } from './screens';
import type { Build, World } from './types';

/** Share of its radius that a building keeps clear of others. */
const CROWDS_APART = 0.7;

/** A shape that is higher than this is a tree, which also gives way to the view of a screen (m). */
const TREE = 3.5;

export interface Collected {
  /** plants and stones */
  grow: Placer;
  /** buildings, level on their foundations */
  build: Placer;
  /** draws them all */
  place: Build;
}

export function collect({ room, floor, zet, common }: World): Collected {
  const wanted: Build[] = [];
  return {
    grow(m, list, mat, far) {
      const high = m.p.reduce((top, v, k) => (k % 3 === 1 ? Math.max(top, v) : top), 0);
      const wide = Math.max(...footprint(m).map(([x]) => x));
      const hides = (k: MeshInstance): boolean =>
        high * (k.scale || 1) > TREE && treeBeforeScreen({ common }, k, wide * (k.scale || 1));
      wanted.push(() => {
        const standing = list.filter((k) => room.isOpen(k));
        zet(
          m,
          standing.map((k) => (hides(k) ? { ...k, gone: true } : k)),
          mat,
          far,
        );
      });
    },
    build(m, list, mat) {
      const [, ...corners] = footprint(m);
      let deep = 0;
      for (let k = 1; k < m.p.length; k += 3) deep = Math.max(deep, -m.p[k]);
      const radius = Math.max(...corners.map(([x, z]) => Math.hypot(x, z)));
      const spots: MeshInstance[] = [];
      for (const k of list) {
        const scale = k.scale || 1;
        if (!room.isOpen(k, radius * scale * CROWDS_APART)) continue;
        const c = Math.cos(k.rot ?? 0) * scale;
        const d = Math.sin(k.rot ?? 0) * scale;
        const heights = corners.map(([x, z]) => floor(k.x + x * c + z * d, k.z - x * d + z * c));
        // On a slope it stands a little into the hill; what lies under its floor reaches the rest.
        const low = Math.min(...heights);
        const rise = Math.min(Math.max(...heights) - low, deep * scale);
        spots.push({ ...k, y: low + 0.6 * rise - 0.1 });
        room.claim(k, radius * scale + 1);
      }
      wanted.push(() => zet(m, spots, mat));
    },
    place() {
      for (const work of wanted) work();
    },
  };
}
