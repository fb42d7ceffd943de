/** Upright pictures with a front and a back, none of them mirrored, in one shape. */
import * as THREE from 'three';
import type { MeshInstance } from '../../core/shapes/mesh';

export class Faces {
  private readonly p: number[] = [];
  private readonly uv: number[] = [];
  private readonly index: number[] = [];

  /** Both faces lie `out` from the middle; the picture repeats `times` over the height. */
  add(
    { x, y, z, rot = 0 }: MeshInstance,
    wide: number,
    high: number,
    out: number,
    times = 1,
  ): void {
    for (const turn of [rot, rot + Math.PI]) {
      const [c, d] = [Math.cos(turn), Math.sin(turn)];
      const first = this.p.length / 3;
      for (const [u, v] of [
        [0, 0],
        [1, 0],
        [1, 1],
        [0, 1],
      ]) {
        const along = (u - 0.5) * wide;
        this.p.push(x + c * along + d * out, y + (v - 0.5) * high, z - d * along + c * out);
        this.uv.push(u, v * times);
      }
      this.index.push(first, first + 1, first + 2, first, first + 2, first + 3);
    }
  }

  shape(): THREE.BufferGeometry {
    const g = new THREE.BufferGeometry();
    g.setAttribute('position', new THREE.Float32BufferAttribute(this.p, 3));
    g.setAttribute('uv', new THREE.Float32BufferAttribute(this.uv, 2));
    g.setIndex(this.index);
    return g;
  }
}
