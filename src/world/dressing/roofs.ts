/** How high a world reaches, so that what flies keeps above its roofs. */
import * as THREE from 'three';

/** Side of the ground cells (m). */
const CELL = 32;
/** Larger things, such as mountains and sky, are no buildings (m). */
const LARGEST = 900;

/** The highest point that stands within so many metres of a place (m), or -Infinity. */
export type Roofs = (x: number, z: number, r: number) => number;

/** Measures everything that stands in a group by now. */
export function measureRoofs(group: THREE.Object3D): Roofs {
  const tops = new Map<number, number>();
  const key = (cx: number, cz: number) => cx * 65536 + cz;
  const rise = (x: number, y: number, z: number): void => {
    const k = key(Math.floor(x / CELL), Math.floor(z / CELL));
    if (y > (tops.get(k) ?? -Infinity)) tops.set(k, y);
  };
  const matrix = new THREE.Matrix4();
  const box = new THREE.Box3();
  group.updateMatrixWorld(true);
  group.traverse((o) => {
    if (!(o instanceof THREE.Mesh) || !o.visible || o.userData.drawnFor) return;
    const geo: THREE.BufferGeometry = o.geometry;
    const { position } = geo.attributes;
    if (!position) return;
    if (o instanceof THREE.InstancedMesh) {
      if (!geo.boundingBox) geo.computeBoundingBox();
      for (let k = 0; k < o.count; k++) {
        o.getMatrixAt(k, matrix);
        if (!geo.boundingBox) return;
        const { min, max } = box
          .copy(geo.boundingBox)
          .applyMatrix4(matrix.premultiply(o.matrixWorld));
        if (max.x - min.x > LARGEST) continue;
        for (let x = min.x; x < max.x + CELL; x += CELL)
          for (let z = min.z; z < max.z + CELL; z += CELL)
            rise(Math.min(x, max.x), max.y, Math.min(z, max.z));
      }
      return;
    }
    const e = o.matrixWorld.elements;
    const { array } = position;
    // Only turned about the vertical, so the height of a corner is its own.
    for (let k = 0; k < array.length; k += 3) {
      const [x, y, z] = [array[k], array[k + 1], array[k + 2]];
      rise(
        e[0] * x + e[4] * y + e[8] * z + e[12],
        e[1] * x + e[5] * y + e[9] * z + e[13],
        e[2] * x + e[6] * y + e[10] * z + e[14],
      );
    }
  });
  return (x, z, r) => {
    let top = -Infinity;
    for (let cx = Math.floor((x - r) / CELL); cx <= Math.floor((x + r) / CELL); cx++)
      for (let cz = Math.floor((z - r) / CELL); cz <= Math.floor((z + r) / CELL); cz++)
        top = Math.max(top, tops.get(key(cx, cz)) ?? -Infinity);
    return top;
  };
}
