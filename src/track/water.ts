/** Water with waves, and the sea. */
import * as THREE from 'three';
import { chain } from '../core/chain';
import { decorAnim, engine } from '../core/engine';
import { rng } from '../core/noise';
import { kwaliteit } from '../core/quality';
import { withPieces } from './groundshader';
import { ijsMeerTextuur } from './ice';
import type { Landscape } from './types';

const WAVE_PX = 256;

let wavePixels: Uint8Array<ArrayBuffer> | undefined;

/** Normals of 14 waves that run on over the edges. */
function waveNormals(): Uint8Array<ArrayBuffer> {
  const n = WAVE_PX;
  const r = rng(4242);
  const whole = () => Math.floor(1 + 7 * r()) * (r() < 0.5 ? -1 : 1);
  const list = Array.from({ length: 14 }, () => ({
    fx: whole(),
    fz: whole(),
    fase: 6.283 * r(),
    amp: 0.4 + r(),
  }));
  const h = new Float32Array(n * n);
  for (const { fx, fz, fase, amp } of list) {
    for (let y = 0, k = 0; y < n; y++)
      for (let x = 0; x < n; x++, k++)
        h[k] += amp * Math.sin(((fx * x + fz * y) / n) * 2 * Math.PI + fase);
  }
  const out = new Uint8Array(n * n * 4);
  for (let y = 0, k = 0; y < n; y++) {
    for (let x = 0; x < n; x++, k += 4) {
      const dx = h[y * n + ((x + 1) % n)] - h[y * n + ((x + n - 1) % n)];
      const dy = h[((y + 1) % n) * n + x] - h[((y + n - 1) % n) * n + x];
      const l = Math.hypot(0.35 * dx, 0.35 * dy, 1);
      out[k] = ((-0.35 * dx) / l) * 127.5 + 127.5;
      out[k + 1] = ((-0.35 * dy) / l) * 127.5 + 127.5;
      out[k + 2] = 127.5 / l + 127.5;
      out[k + 3] = 255;
    }
  }
  return out;
}

/** A wave normal map of one's own; the pixels are shared. */
function waveMap(): THREE.DataTexture {
  wavePixels ??= waveNormals();
  const tex = new THREE.DataTexture(wavePixels, WAVE_PX, WAVE_PX);
  tex.wrapS = tex.wrapT = THREE.RepeatWrapping;
  tex.repeat.set(60, 60);
  tex.magFilter = THREE.LinearFilter;
  tex.minFilter = THREE.LinearMipmapLinearFilter;
  tex.generateMipmaps = true;
  tex.anisotropy = 8;
  tex.needsUpdate = true;
  return tex;
}

const SHADER_HEAD = /* glsl */ `
varying vec3 vPlek;
uniform sampler2D uWave, uDepth;
uniform float uTime;
uniform vec3 uDeep, uShallow;
// Corner (m) and 1 / size of the depth map.
uniform vec4 uBox;
float wSchuim, wAfstand, wVlak;

vec2 helling(vec2 p) { return texture2D(uWave, p).rg * 2.0 - 1.0; }
// Waves of a size that run at an angle to the others.
vec2 golf(vec2 p, float maat, vec2 stroom, float hoek) {
  mat2 m = mat2(cos(hoek), -sin(hoek), sin(hoek), cos(hoek));
  return helling(m * p / maat + stroom * uTime) * m;
}
`;

/** Deep blue at a flat angle, lighter where one looks down or where the ground is near. */
const WATER_COLOUR = /* glsl */ `
{
  vec3 naarOog = cameraPosition - vPlek;
  wAfstand = length(naarOog);
  float k = clamp(naarOog.y / wAfstand, 0.0, 1.0);
  // Seen at a flat angle, the far side of a wave hides behind the next.
  wVlak = 0.1 + 0.9 * smoothstep(0.0, 0.55, k);
  float helder = smoothstep(0.05, 0.6, k) * (1.0 - 0.6 * smoothstep(60.0, 700.0, wAfstand));
  vec2 vak = (vPlek.xz - uBox.xy) * uBox.zw;
  float diepte = texture2D(uDepth, vak).r * 8.0;
  float zandig = 1.0 - smoothstep(0.0, 5.0, diepte);
  diffuseColor.rgb = mix(uDeep, uShallow, max(helder, 0.85 * zandig));
  // Foam in bands that roll to the shore, broken by the waves.
  vec2 q = vPlek.xz / 19.0;
  float gaten = helling(q + vec2(0.02, -0.013) * uTime).x + helling(q.yx * 2.3 - 0.03 * uTime).y;
  float band = sin(diepte * 3.4 + 0.9 * uTime + 1.5 * gaten) * 0.5 + 0.5;
  wSchuim = (1.0 - smoothstep(0.2, 2.6, diepte)) * smoothstep(0.72, 0.98, band + 0.35 * gaten);
  wSchuim = max(wSchuim, 1.0 - smoothstep(0.02, 0.4, diepte + 0.25 * gaten));
  diffuseColor.rgb = mix(diffuseColor.rgb, vec3(0.85, 0.9, 0.92), 0.85 * wSchuim);
  diffuseColor.a = smoothstep(-0.05, 0.5, diepte) * 0.35 + 0.65;
}
`;

/**
 * Layers of waves in world measures; the finer ones calm down with the distance. Far water leans a
 * little toward the eye, so that it mirrors the sky and not the land.
 */
const WAVES = /* glsl */ `
{
  vec2 p = vPlek.xz;
  float w = 1.0 / (1.0 + wAfstand / 220.0);
  vec2 s = golf(p, 42.0, vec2(0.011, 0.006), 0.4) * 0.5 * (0.4 + 0.6 * w) +
    golf(p, 13.0, vec2(-0.021, 0.015), 2.0) * 0.35 * w +
    golf(p, 4.7, vec2(0.04, 0.03), 4.1) * 0.25 * w * w +
    golf(p, 160.0, vec2(0.003, -0.0045), 1.1) * 0.4;
  vec2 naarOog = normalize(cameraPosition.xz - p);
  vec2 n = -0.45 * wVlak * s + 0.09 * (1.0 - wVlak) * naarOog;
  normal = normalize((viewMatrix * vec4(n.x, 1.0, n.y, 0.0)).xyz);
}
`;

let deepWaterTex: THREE.DataTexture | undefined;

/** One texel: deep water everywhere. */
function deepEverywhere(): THREE.DataTexture {
  if (!deepWaterTex) {
    deepWaterTex = new THREE.DataTexture(new Uint8Array([255, 255, 255, 255]), 1, 1);
    deepWaterTex.needsUpdate = true;
  }
  return deepWaterTex;
}

/**
 * Open water of a colour: it mirrors the sky and its waves keep moving while its race runs.
 * userData.nm is its wave map, for other materials that want the same ripples.
 */
export const waterMateriaal = chain((colour: THREE.ColorRepresentation = 0x1d4f7a) => {
  const nm = waveMap();
  const depth = new THREE.Color(colour);
  const uniforms = {
    uWave: { value: nm },
    uTime: { value: 0 },
    uDeep: { value: depth.clone().multiplyScalar(0.55) },
    uShallow: { value: depth.clone().lerp(new THREE.Color(0.05, 0.4, 0.42), 0.75) },
    uDepth: { value: deepEverywhere() },
    uBox: { value: new THREE.Vector4(0, 0, 0, 0) },
  };
  const mat = new THREE.MeshPhysicalMaterial({
    color: colour,
    roughness: 0.06,
    metalness: 0.05,
    clearcoat: 1,
    clearcoatRoughness: 0.08,
    envMap: engine?.envRT?.texture ?? null,
    envMapIntensity: 1,
  });
  Object.assign(mat.userData, { nm, water: uniforms });
  mat.onBeforeCompile = (s) => {
    Object.assign(s.uniforms, uniforms);
    s.vertexShader = withPieces(s.vertexShader, {
      common: 'varying vec3 vPlek;',
      project_vertex: 'vPlek = (modelMatrix * vec4(transformed, 1.0)).xyz;',
    });
    s.fragmentShader = withPieces(s.fragmentShader, {
      common: SHADER_HEAD,
      color_fragment: WATER_COLOUR,
      roughnessmap_fragment: 'roughnessFactor = mix(roughnessFactor, 0.8, wSchuim);',
      normal_fragment_maps: WAVES,
      clearcoat_normal_fragment_begin: 'clearcoatNormal = normal;',
    });
  };
  mat.customProgramCacheKey = () => 'water';
  mat.addEventListener('dispose', () => {
    nm.dispose();
    uniforms.uDepth.value.dispose();
  });
  decorAnim.push((t) => {
    uniforms.uTime.value = t;
    nm.offset.set(0.004 * t, 0.0027 * t);
  });
  return mat;
});

/** Side of the depth map (texels) and the depth that counts as deep (m). */
const DEPTH_MAP_PX = 256;
const DEEP = 8;

/** Shows a landscape's shore through the water: pale over the sand, with rolling foam. */
function setCoast(mat: THREE.Material, L: Landscape, sea: number): void {
  const ground = L.meshY ?? ((x: number, z: number) => L.hoogte(x, z).y);
  const n = DEPTH_MAP_PX;
  const edge = 500;
  const x0 = L.minX - edge;
  const z0 = L.minZ - edge;
  const bx = L.maxX + edge - x0;
  const bz = L.maxZ + edge - z0;
  const data = new Uint8Array(n * n);
  for (let j = 0, k = 0; j < n; j++) {
    for (let i = 0; i < n; i++, k++) {
      const depth = sea - ground(x0 + ((i + 0.5) / n) * bx, z0 + ((j + 0.5) / n) * bz);
      data[k] = 255 * Math.max(0, Math.min(1, depth / DEEP));
    }
  }
  const tex = new THREE.DataTexture(data, n, n, THREE.RedFormat);
  tex.magFilter = tex.minFilter = THREE.LinearFilter;
  tex.needsUpdate = true;
  const { water } = mat.userData;
  water.uDepth.value = tex;
  water.uBox.value.set(x0, z0, 1 / bx, 1 / bz);
  mat.transparent = true;
}

/** The sea of a landscape as a plane at its level, frozen in the land of ice; null without a sea. */
export function buildSea(L: Landscape): THREE.Mesh | null {
  if (L.zeeNiveau === null) return null;
  let mat: THREE.Material;
  if (L.bioom === 'ijs') {
    mat = new THREE.MeshStandardMaterial({
      map: ijsMeerTextuur(),
      roughness: 0.12,
      metalness: 0.1,
      envMap: engine?.envRT?.texture ?? null,
      envMapIntensity: 1.1,
    });
  } else if (kwaliteit() === 'laag') {
    mat = new THREE.MeshStandardMaterial({ color: 0x4a92c4, roughness: 0.3, metalness: 0 });
  } else {
    mat = waterMateriaal(0x245a8c);
    setCoast(mat, L, L.zeeNiveau);
  }
  const sea = new THREE.Mesh(new THREE.PlaneGeometry(9000, 9000).rotateX(-Math.PI / 2), mat);
  sea.position.set(L.cx, L.zeeNiveau, L.cz);
  sea.receiveShadow = true;
  return sea;
}
