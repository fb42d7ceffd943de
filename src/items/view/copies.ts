/** One shape of the items in one draw, however many there are: written anew in each frame. */
import * as THREE from 'three';
import { sendFirst } from '../../core/shapes/geometry';

const WHITE = new THREE.Color(1, 1, 1);

/** Writes the numbers of one copy, and tells whether they were others before. */
function differs(a: THREE.BufferAttribute, nr: number, ...values: number[]): boolean {
  let other = false;
  for (let k = 0; k < values.length; k++) {
    const value = Math.fround(values[k]);
    const at = nr * a.itemSize + k;
    other ||= a.array[at] !== value;
    a.array[at] = value;
  }
  return other;
}

export class Copies {
  readonly mesh: THREE.InstancedMesh;
  private readonly life: THREE.InstancedBufferAttribute;
  private n = 0;
  /** what the graphics card doesn't know yet */
  private readonly fresh = { colour: false, life: false };

  constructor(
    geo: THREE.BufferGeometry,
    material: THREE.Material | THREE.Material[],
    private readonly most: number,
    order = 0,
  ) {
    this.mesh = new THREE.InstancedMesh(geo, material, most);
    this.mesh.instanceColor = new THREE.InstancedBufferAttribute(
      new Float32Array(3 * most).fill(1),
      3,
    );
    this.life = new THREE.InstancedBufferAttribute(new Float32Array(most), 1);
    geo.setAttribute('leven', this.life);
    this.mesh.frustumCulled = false;
    this.mesh.renderOrder = order;
    this.mesh.count = 0;
  }

  /** `life` is a number of its own for the shape's shader: opacity, or how far it has burnt. */
  add(matrix: THREE.Matrix4, colour: THREE.Color = WHITE, strength = 1, life = 1): void {
    const { n, mesh, fresh } = this;
    if (n >= this.most) return;
    this.n++;
    mesh.setMatrixAt(n, matrix);
    const { r, g, b } = colour;
    if (
      mesh.instanceColor &&
      differs(mesh.instanceColor, n, r * strength, g * strength, b * strength)
    )
      fresh.colour = true;
    if (differs(this.life, n, life)) fresh.life = true;
  }

  /** Hands this frame's copies over, and begins the next. Colours seldom change. */
  show(): void {
    const { mesh, n, fresh } = this;
    mesh.count = n;
    mesh.visible = n > 0;
    this.n = 0;
    if (n === 0) return;
    sendFirst(mesh.instanceMatrix, n);
    if (fresh.colour && mesh.instanceColor) sendFirst(mesh.instanceColor, n);
    if (fresh.life) sendFirst(this.life, n);
    fresh.colour = fresh.life = false;
  }
}

/** Lets a material of the renderer fade each copy by its life. */
export function fadeByLife<M extends THREE.Material>(m: M): M {
  m.onBeforeCompile = (shader) => {
    shader.vertexShader = shader.vertexShader
      .replace(
        '#include <common>',
        '#include <common>\nattribute float leven;\nvarying float vLeven;',
      )
      .replace('#include <begin_vertex>', '#include <begin_vertex>\nvLeven = leven;');
    shader.fragmentShader = shader.fragmentShader
      .replace('#include <common>', '#include <common>\nvarying float vLeven;')
      .replace('#include <color_fragment>', '#include <color_fragment>\ndiffuseColor.a *= vLeven;');
  };
  m.customProgramCacheKey = () => 'item-leven';
  return m;
}
