/** Upright pictures with a front and a back, none of them mirrored, in one shape. */
import * as THREE from 'three';
import type { MeshInstance } from '../../core/shapes/mesh';

const WHOLE = [0, 0, 1, 1];

export class Faces {
  private readonly p: number[] = [];
  private readonly uv: number[] = [];
  private readonly index: number[] = [];

  /** One face that looks along its spot's +z, `out` before it; `part` is what it shows of the picture. */
  one(
    { x, y, z, rot = 0 }: MeshInstance,
    wide: number,
    high: number,
    out = 0,
    [u0, v0, u1, v1]: readonly number[] = WHOLE,
  ): void {
    const [c, d] = [Math.cos(rot), Math.sin(rot)];
    const first = this.p.length / 3;
    for (const [u, v] of [
      [0, 0],
      [1, 0],
      [1, 1],
      [0, 1],
    ]) {
      const along = (u - 0.5) * wide;
      this.p.push(x + c * along + d * out, y + (v - 0.5) * high, z - d * along + c * out);
      this.uv.push(u0 + u * (u1 - u0), v0 + v * (v1 - v0));
    }
    this.index.push(first, first + 1, first + 2, first, first + 2, first + 3);
  }

  /** Both faces lie `out` from the middle; the picture repeats `times` over the height. */
  add(spot: MeshInstance, wide: number, high: number, out: number, times = 1): void {
    for (const turn of [0, Math.PI])
      this.one({ ...spot, rot: (spot.rot ?? 0) + turn }, wide, high, out, [0, 0, 1, times]);
  }

  isEmpty(): boolean {
    return this.index.length === 0;
  }

  shape(): THREE.BufferGeometry {
    const g = new THREE.BufferGeometry();
    g.setAttribute('position', new THREE.Float32BufferAttribute(this.p, 3));
    g.setAttribute('uv', new THREE.Float32BufferAttribute(this.uv, 2));
    g.setIndex(this.index);
    g.computeBoundingSphere();
    return g;
  }
}
