/** The gleam of sky that asphalt takes on toward the horizon, and in the path of a low sun. */
import * as THREE from 'three';
import type { Engine } from '../../core/picture/engine';

/** What shines: the colour of the sky low over the land, as light. */
const uGleam: THREE.IUniform<THREE.Color> = { value: new THREE.Color() };
export const gleamUniforms = { uGleam };

export const GLEAM_HEAD = 'uniform vec3 uGleam;';

/** Adds the gleam to the light on a surface; `share` tells how much of it is asphalt. */
export const gleam = (share: string): string => /* glsl */ `
{
  float schuin = pow(1.0 - clamp(dot(normal, normalize(vViewPosition)), 0.0, 1.0), 6.0);
  reflectedLight.indirectSpecular += uGleam * (schuin * 0.5 * ${share});
}`;

/** Takes the colour from the fog of the race, which is that of its horizon. */
export function setGleam({ scene: { fog } }: Pick<Engine, 'scene'>): void {
  if (fog instanceof THREE.Fog) uGleam.value.copy(fog.color);
}
