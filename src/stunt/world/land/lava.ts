/** Molten rock in the low ground of hell. It keeps away from everybody and everything that stands there. */
import * as THREE from 'three';
import type { StuntWorld } from './survey';
import type { StuntTerrain } from './terrain';

/** So high the ground may be where it flows (m). */
const HIGHEST = 3;

/** Seams of molten rock, with plates of crust on what flows. `koel` tells where the rock is cold. */
const SEAMS = /* glsl */ `
{
  vec2 q = vPlek.xz / 37.0;
  q += 0.35 * vec2(sin(2.1 * q.y + 1.7 * sin(0.9 * q.x)), cos(1.9 * q.x + 1.3 * sin(1.1 * q.y)));
  float seam = abs(sin(q.x + 1.4 * sin(0.7 * q.y)) * cos(q.y - 1.2 * sin(0.6 * q.x)));
  float hot = smoothstep(0.11, 0.0, seam) * smoothstep(${HIGHEST.toFixed(1)}, 0.4, vPlek.y);
  hot *= smoothstep(0.6, 0.1, texture2D(koel, (vPlek.xz - koelVan) / koelMaat).r);
  vec2 p = 0.55 * vPlek.xz;
  p += vec2(1.3 * sin(0.7 * p.y), 1.1 * sin(0.8 * p.x));
  float crack = min(abs(sin(p.x + 0.9 * sin(p.y))), abs(sin(0.9 * p.y - 0.8 * sin(p.x))));
  hot *= mix(1.0, 0.34, smoothstep(0.08, 0.45, crack + 0.5 * grond.r));
  totalEmissiveRadiance += hot * mix(vec3(0.9, 0.08, 0.0), vec3(2.4, 0.75, 0.06), hot * hot);
}
`;

export const LAVA = {
  common: /* glsl */ `
uniform sampler2D koel;
uniform vec2 koelVan;
uniform vec2 koelMaat;
`,
  emissivemap_fragment: SEAMS,
};

/** 255 at the nodes of the land between which something stands. */
export function coldNodes(
  { heights, nx, nz, x0, z0, cel }: StuntTerrain,
  { room, guests }: Pick<StuntWorld, 'room' | 'guests'>,
): Uint8Array {
  const cold = new Uint8Array(nx * nz);
  for (let j = 0, k = 0; j < nz; j++)
    for (let i = 0; i < nx; i++, k++)
      if (heights[k] < HIGHEST && !room.isFree({ x: x0 + i * cel, z: z0 + j * cel })) cold[k] = 255;
  // Not everybody has claimed the ground under his feet.
  for (const { x, z } of [...guests.cheering, ...guests.standing, ...guests.models]) {
    const i = Math.floor((x - x0) / cel);
    const j = Math.floor((z - z0) / cel);
    if (i < 0 || j < 0 || i >= nx - 1 || j >= nz - 1) continue;
    const k = j * nx + i;
    cold[k] = cold[k + 1] = cold[k + nx] = cold[k + nx + 1] = 255;
  }
  return cold;
}

export type LavaUniforms = ReturnType<typeof lavaUniforms>;

/** What the shader asks, for a land on which everything has its place. */
export function lavaUniforms(t: StuntTerrain, w: Pick<StuntWorld, 'room' | 'guests'>) {
  const { nx, nz, x0, z0, cel } = t;
  const map = new THREE.DataTexture(coldNodes(t, w), nx, nz, THREE.RedFormat);
  map.minFilter = map.magFilter = THREE.LinearFilter;
  map.needsUpdate = true;
  return {
    koel: { value: map },
    // A node lies in the middle of its pixel.
    koelVan: { value: new THREE.Vector2(x0 - cel / 2, z0 - cel / 2) },
    koelMaat: { value: new THREE.Vector2(nx * cel, nz * cel) },
  };
}
