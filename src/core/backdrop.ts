/** What lies behind everything else, such as the dome of a sky. */
import type * as THREE from 'three';

/** After everything solid: only what is still open is filled in. */
const LAST = 9;

const FARTHEST = /* glsl */ `#include <logdepthbuf_vertex>
gl_Position.z = gl_Position.w;
#ifdef USE_LOGARITHMIC_DEPTH_BUFFER
  vIsPerspective = 0.0;
#endif`;

/** Draws a mesh of one material last and behind everything, whatever its size. */
export function asBackdrop(mesh: THREE.Mesh<THREE.BufferGeometry, THREE.Material>): void {
  mesh.renderOrder = LAST;
  mesh.material.depthWrite = false;
  mesh.material.onBeforeCompile = (shader) => {
    shader.vertexShader = shader.vertexShader.replace('#include <logdepthbuf_vertex>', FARTHEST);
  };
  mesh.material.customProgramCacheKey = () => 'backdrop';
}
