/** Grain and wear on walls, stands and everything else of one plain colour. */
import type * as THREE from 'three';
import { WORLD_PLACE, withPieces, withWorldPlace } from './groundshader';

const HEAD = `${WORLD_PLACE}\nuniform sampler2D uDetail;`;

/** The noise is laid on the side that a surface faces most; from afar only its blotches remain. */
const DETAIL = /* glsl */ `
{
  vec3 n = abs(vWNormaal);
  vec2 p = n.y > max(n.x, n.z) ? vPlek.xz : n.x > n.z ? vPlek.zy : vPlek.xy;
  float nabij = 1.0 - smoothstep(25.0, 90.0, distance(vPlek, cameraPosition));
  float korrel = texture2D(uDetail, p / 3.1).r - 0.5;
  float vlek = texture2D(uDetail, p / 29.0).a - 0.5;
  diffuseColor.rgb *= 1.0 + 0.36 * korrel * nabij + 0.3 * vlek;
}`;

/** Lays the detail over the world's material, or takes it away. */
export function grafiekDetail(mat: THREE.Material, detail: THREE.Texture | null): void {
  if (mat.userData.detail === detail) return;
  mat.userData.detail = detail;
  mat.onBeforeCompile = (s) => {
    if (!detail) return;
    s.uniforms.uDetail = { value: detail };
    s.vertexShader = withWorldPlace(s.vertexShader);
    s.fragmentShader = withPieces(s.fragmentShader, { common: HEAD, color_fragment: DETAIL });
  };
  mat.customProgramCacheKey = () => (detail ? 'world-detail' : 'world');
  mat.needsUpdate = true;
}
