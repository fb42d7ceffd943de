/** The order in which things are drawn. */
import type * as THREE from 'three';

/** What lies under and behind other things comes after them, in this order. */
export const ROAD_ORDER = 1;
export const LAND_ORDER = 2;
export const WATER_ORDER = 3;
export const MOUNTAIN_ORDER = 4;
/** After everything solid: only what is still open is filled in. */
const LAST = 9;

/** What the renderer knows of a thing that it is about to draw. */
export interface Drawn {
  id: number;
  material: THREE.Material;
  /** what its program adds to the material's: copies, for one */
  materialVariant: number;
  groupOrder: number;
  renderOrder: number;
  /** how far into the picture its middle lies */
  z: number;
}

/** Sorts solid things: those that look alike together, since each other look takes time, near ones first. */
export const alikeTogether = (a: Drawn, b: Drawn): number =>
  a.groupOrder - b.groupOrder ||
  a.renderOrder - b.renderOrder ||
  a.materialVariant - b.materialVariant ||
  a.material.id - b.material.id ||
  a.z - b.z ||
  a.id - b.id;

/** Sorts what one sees through: far things first. */
export const farFirst = (a: Drawn, b: Drawn): number =>
  a.groupOrder - b.groupOrder || a.renderOrder - b.renderOrder || b.z - a.z || a.id - b.id;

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
