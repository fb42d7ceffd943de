/** Mud on a car: over paint, stickers and wheels alike, and the lower the thicker. */
import * as THREE from 'three';
import { insertShader } from './paintshader';

/** How dirty a car is, shared by everything on it that gets dirty. */
export interface Mud {
  /** 0 clean, 1 covered */
  uMud: { value: number };
  /** height up to which it lies thickest, and over how much it thins out above (m) */
  uMudFoot: { value: THREE.Vector2 };
}

export const cleanMud = (): Mud => ({
  uMud: { value: 0 },
  uMudFoot: { value: new THREE.Vector2(0.25, 1) },
});

/** Set on a material that gets dirty: the share of the mud that stays on it, in the shader. */
export const MUD = 'MODDER';

export const MUD_VERTEX: Readonly<Record<string, string>> = {
  common: 'varying vec3 vModderPlek;',
  begin_vertex: 'vModderPlek = position;',
};

/** Pieces for any lit material, behind the lines that they name. */
export const MUD_FRAGMENT: Readonly<Record<string, string>> = {
  common: /* glsl */ `
uniform float uMud;
uniform vec2 uMudFoot;
varying vec3 vModderPlek;
float modderHash(vec3 p) {
  p = fract(p * 0.3183099 + 0.1);
  p *= 17.0;
  return fract(p.x * p.y * p.z * (p.x + p.y + p.z));
}
float modderKorrel(vec3 p) {
  vec3 i = floor(p);
  vec3 f = fract(p);
  f = f * f * (3.0 - 2.0 * f);
  return mix(
    mix(mix(modderHash(i), modderHash(i + vec3(1, 0, 0)), f.x),
        mix(modderHash(i + vec3(0, 1, 0)), modderHash(i + vec3(1, 1, 0)), f.x), f.y),
    mix(mix(modderHash(i + vec3(0, 0, 1)), modderHash(i + vec3(1, 0, 1)), f.x),
        mix(modderHash(i + vec3(0, 1, 1)), modderHash(i + vec3(1, 1, 1)), f.x), f.y),
    f.z);
}
`,
  color_fragment: /* glsl */ `
float modderGrof = modderKorrel(vModderPlek * vec3(7.0, 9.0, 4.5));
float modderFijn = modderKorrel(vModderPlek * 38.0);
float modderHoog = clamp((vModderPlek.y - uMudFoot.x) / uMudFoot.y, 0.0, 1.0);
float modder = MODDER * smoothstep(0.0, 0.28,
  uMud * (1.5 - 0.85 * modderHoog) - 0.62 * modderGrof - 0.25 * modderFijn);
// One still sees which paint and which stickers lie under it.
float modderDekt = 0.42 * modder;
diffuseColor.rgb = mix(
  diffuseColor.rgb, vec3(0.21, 0.122, 0.056) * (0.65 + 0.6 * modderFijn), modderDekt);
`,
  roughnessmap_fragment: 'roughnessFactor = min(1.0, roughnessFactor + 0.45 * modder);',
  metalnessmap_fragment: 'metalnessFactor *= 1.0 - modderDekt;',
  emissivemap_fragment: 'totalEmissiveRadiance *= 1.0 - modderDekt;',
  lights_physical_fragment: /* glsl */ `
#ifdef USE_CLEARCOAT
material.clearcoat *= 1.0 - 0.8 * modder;
#endif
`,
};

/** Lays mud over whatever a shader draws. */
export function layMud(shader: THREE.WebGLProgramParametersWithUniforms, mud: Mud): void {
  Object.assign(shader.uniforms, mud);
  shader.vertexShader = insertShader(shader.vertexShader, MUD_VERTEX);
  shader.fragmentShader = insertShader(shader.fragmentShader, MUD_FRAGMENT);
}
