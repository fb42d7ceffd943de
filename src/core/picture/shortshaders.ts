/** What makes the renderer's own shaders shorter without a difference that one could see. */
import * as THREE from 'three';

/**
 * Short light for everything that mirrors nothing: the renderer's physical light reads tables and
 * weighs reflections that come to nothing without surroundings to reflect. The light of the sky and
 * one highlight of the sun look the same at a third of the work.
 */
const MATT_LIGHT = /* glsl */ `
#if !defined( PHYSICAL ) && !defined( USE_ENVMAP )
// what the surface throws back before the light gets to its colour
#define MATT_LOSS 0.955
void RE_Direct_Matt(const in IncidentLight light, const in vec3 place, const in vec3 normal,
    const in vec3 view, const in vec3 varnish, const in PhysicalMaterial material,
    inout ReflectedLight sum) {
  float towards = saturate(dot(normal, light.direction));
  vec3 falling = towards * light.color;
  float facing = saturate(dot(normal, view));
  vec3 between = normalize(light.direction + view);
  float middle = saturate(dot(normal, between));
  // Along a surface everything shines.
  float along = 1.0 - saturate(dot(view, between));
  vec3 shine = mix(material.specularColorBlended, vec3(1.0), pow2(pow2(along)) * along);
  float rough = pow2(material.roughness);
  float rough2 = pow2(rough);
  float spot = rough2 / pow2(middle * middle * (rough2 - 1.0) + 1.0);
  float open = 0.5 / max(mix(2.0 * towards * facing, towards + facing, rough), 0.001);
  sum.directDiffuse += falling * (MATT_LOSS * RECIPROCAL_PI) * material.diffuseContribution;
  sum.directSpecular += falling * shine * (RECIPROCAL_PI * spot * open);
}
void RE_IndirectDiffuse_Matt(const in vec3 falling, const in vec3 place, const in vec3 normal,
    const in vec3 view, const in vec3 varnish, const in PhysicalMaterial material,
    inout ReflectedLight sum) {
  sum.indirectDiffuse += falling * (MATT_LOSS * RECIPROCAL_PI) * material.diffuseContribution;
}
#undef RE_Direct
#undef RE_IndirectDiffuse
#undef RE_IndirectSpecular
#define RE_Direct RE_Direct_Matt
#define RE_IndirectDiffuse RE_IndirectDiffuse_Matt
#endif
`;

const SCREEN_COLOUR = 'vec4 sRGBTransferOETF( in vec4 value ) {';

/**
 * The curve of screen colours with a root in place of a power, right to half a level. The exact one
 * stays behind it under another name.
 */
const SHORT_SCREEN_COLOUR = /* glsl */ `
vec4 sRGBTransferOETF(in vec4 value) {
  vec3 s = sqrt(max(value.rgb, 0.0));
  vec3 light = ((0.216935 * s - 0.540570) * s + 1.357478) * s - 0.031956;
  return vec4(max(light, min(12.92 * value.rgb, 0.0405)), value.a);
}
vec4 exactTransfer( in vec4 value ) {`;

/** Once, before anything is drawn. */
export function installShortShaders(): void {
  const { colorspace_pars_fragment: text } = THREE.ShaderChunk;
  THREE.ShaderChunk.colorspace_pars_fragment = text.replace(SCREEN_COLOUR, SHORT_SCREEN_COLOUR);
  THREE.ShaderChunk.lights_physical_pars_fragment += MATT_LIGHT;
}
