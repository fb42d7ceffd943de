/** Leaves out of each picture what houses hide from the road there. */
import * as THREE from 'three';
import { sights as choosers } from '../core/picture/engine';
import { CELL } from '../core/shapes/flock';
import { AREA, areaOf, isSeen, type Sights, sightPlace } from './base/sightlines';
import type { CityWorld } from './base/site';

/** Where in a ground cell of copies one looks, as shares of its side. */
const QUARTERS = [0.25, 0.75];

/** Tells the copies of a city which of their ground cells are hidden. */
export function hideCopies(w: CityWorld, sights: Sights): void {
  w.site.sights = sights;
  const from = new THREE.Vector3(Infinity, 0, 0);
  let place = -1;
  w.hides = ({ x, y, z }, cellX, cellZ, top) => {
    if (x !== from.x || y !== from.y || z !== from.z) {
      from.set(x, y, z);
      place = sightPlace(sights, x, y, z);
    }
    if (place < 0) return false;
    for (const a of QUARTERS)
      for (const b of QUARTERS)
        if (isSeen(sights, place, areaOf(sights, cellX + a * CELL, cellZ + b * CELL), top))
          return false;
    return true;
  };
}

/** How high a mesh reaches in each area that its triangles touch; -1 is everywhere else. */
function reachOf(
  p: ArrayLike<number>,
  index: ArrayLike<number> | undefined,
  sights: Sights,
): [area: number, top: number][] {
  const tops = new Map<number, number>();
  const count = index?.length ?? p.length / 3;
  for (let t = 0; t < count; t += 3) {
    const a = 3 * (index ? index[t] : t);
    const b = 3 * (index ? index[t + 1] : t + 1);
    const c = 3 * (index ? index[t + 2] : t + 2);
    const x1 = Math.max(p[a], p[b], p[c]);
    const z1 = Math.max(p[a + 2], p[b + 2], p[c + 2]);
    const top = Math.max(p[a + 1], p[b + 1], p[c + 1]);
    for (let x = Math.min(p[a], p[b], p[c]); ; x = Math.min(x + AREA, x1)) {
      for (let z = Math.min(p[a + 2], p[b + 2], p[c + 2]); ; z = Math.min(z + AREA, z1)) {
        const area = areaOf(sights, x, z);
        if (top > (tops.get(area) ?? -Infinity)) tops.set(area, top);
        if (z >= z1) break;
      }
      if (x >= x1) break;
    }
  }
  return [...tops];
}

/** Hides what was cut into ground cells, wherever houses stand before all of it. */
export function hideCells({ groep, site: { sights } }: CityWorld): void {
  if (!sights) return;
  const cells: { mesh: THREE.Mesh; seen: Uint8Array }[] = [];
  for (const o of groep.children) {
    const { brok, joined, whole } = o.userData;
    if (!(o instanceof THREE.Mesh) || o instanceof THREE.InstancedMesh || !(brok || joined))
      continue;
    if (whole) continue;
    const { attributes, index } = o.geometry;
    const reach = reachOf(attributes.position.array, index?.array, sights);
    const seen = Uint8Array.from(sights.places, (_, k) =>
      Number(reach.some(([area, top]) => isSeen(sights, k, area, top))),
    );
    if (seen.includes(0)) cells.push({ mesh: o, seen });
  }
  // After everything that shows them by their distance.
  choosers.push(({ matrixWorld: { elements: at } }) => {
    const place = sightPlace(sights, at[12], at[13], at[14]);
    if (place < 0) return;
    for (const { mesh, seen } of cells) if (!seen[place]) mesh.visible = false;
  });
}
