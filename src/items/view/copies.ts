/** One shape of the items in one draw, however many there are: written anew in each frame. */
import * as THREE from 'three';

export class Copies {
  readonly mesh: THREE.InstancedMesh;
  private readonly life: THREE.InstancedBufferAttribute;
  private n = 0;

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
  add(matrix: THREE.Matrix4, colour?: THREE.Color, strength = 1, life = 1): void {
    if (this.n >= this.most) return;
    this.mesh.setMatrixAt(this.n, matrix);
    const c = this.mesh.instanceColor;
    if (colour) c?.setXYZ(this.n, colour.r * strength, colour.g * strength, colour.b * strength);
    else c?.setXYZ(this.n, strength, strength, strength);
    this.life.setX(this.n, life);
    this.n++;
  }

  /** Hands this frame's copies over, and begins the next. */
  show(): void {
    const { mesh, n } = this;
    mesh.count = n;
    mesh.visible = n > 0;
    this.n = 0;
    if (n === 0) return;
    mesh.instanceMatrix.needsUpdate = true;
    if (mesh.instanceColor) mesh.instanceColor.needsUpdate = true;
    this.life.needsUpdate = true;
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
