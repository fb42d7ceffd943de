/** Water with waves, and the sea. */
import * as THREE from 'three';
import { chain } from '../../core/base/chain';
import { mixc, mulc, type Vec3 } from '../../core/base/math';
import { rng } from '../../core/base/noise';
import { kwaliteit } from '../../core/base/quality';
import { WATER_ORDER } from '../../core/picture/backdrop';
import { decorAnim, engine } from '../../core/picture/engine';
import { exposureOf, onScreen } from '../../core/picture/tone';
import type { Landscape, Theme } from '../model/types';
import { withPieces } from './groundshader';
import { ijsMeerTextuur } from './ice';
import { SEA_SIZE, type Seabed, seabedOf, seaShapes } from './seabed';

const WAVE_PX = 256;
const SEA = 0x245a8c;
/**
 * A coast has the bright water of the open sea, which keeps its colour out to the horizon: an evening sky
 * mirrored in full, and mist of the same colour over it, make one pale sheet of both.
 */
const COAST_SEA = 0x0b84e8;
/** Under a grey sky it is slate blue, and as misty as the land. */
const RAIN_SEA = 0x4f7d9c;
const COAST_WATER = { envMapIntensity: 0.17, clearcoat: 0.3, specularIntensity: 0.45 };
/** Shares of the mist and, on "laag", of the sky that it takes on. */
const COAST_MIST = 0.15;
const RAIN_MIST = 0.6;
const COAST_SKY = 0.3;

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
export function waveMap(): THREE.DataTexture {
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
uniform sampler2D uWave;
uniform float uTime;
uniform float uMist, uSun;
uniform vec3 uDeep, uShallow;
#ifdef SHORE
uniform sampler2D uDepth;
// Corner (m) and 1 / size of the depth map.
uniform vec4 uBox;
#endif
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
#ifdef SHORE
  vec2 vak = (vPlek.xz - uBox.xy) * uBox.zw;
  float diepte = texture2D(uDepth, vak).r * 8.0;
  float zandig = 1.0 - smoothstep(0.0, 5.0, diepte);
#else
  float zandig = 0.0;
#endif
  diffuseColor.rgb = mix(uDeep, uShallow, max(helder, 0.85 * zandig));
  wSchuim = 0.0;
#ifdef SHORE
  // Foam in bands that roll to the shore, broken by the waves.
  vec2 q = vPlek.xz / 19.0;
  float gaten = helling(q + vec2(0.02, -0.013) * uTime).x + helling(q.yx * 2.3 - 0.03 * uTime).y;
  float band = sin(diepte * 3.4 + 0.9 * uTime + 1.5 * gaten) * 0.5 + 0.5;
  wSchuim = (1.0 - smoothstep(0.2, 2.6, diepte)) * smoothstep(0.72, 0.98, band + 0.35 * gaten);
  wSchuim = max(wSchuim, 1.0 - smoothstep(0.02, 0.4, diepte + 0.25 * gaten));
  diffuseColor.rgb = mix(diffuseColor.rgb, vec3(0.85, 0.9, 0.92), 0.85 * wSchuim);
  diffuseColor.a = smoothstep(-0.05, 0.5, diepte) * 0.35 + 0.65;
#endif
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

/**
 * The same water in a third of the work: two readings of waves in place of four, one of the sky, and
 * no shadows. It takes the place of all light in the renderer's shader.
 */
const SHORT_WATER = /* glsl */ `
const mat2 KLEIN = mat2(-0.42, -0.91, 0.91, -0.42);
const mat2 GROOT = mat2(0.92, -0.39, 0.39, 0.92);
vec3 outgoingLight;
{
  vec3 naarOog = cameraPosition - vPlek;
  float afstand = length(naarOog);
  vec3 kijk = naarOog / afstand;
  vec2 p = vPlek.xz;
  float w = 1.0 / (1.0 + afstand / 220.0);
  vec2 rimpel = helling(KLEIN * p / 17.0 + vec2(-0.02, 0.015) * uTime) * KLEIN;
  vec2 golf = helling(GROOT * p / 97.0 + vec2(0.005, 0.003) * uTime) * GROOT;
  // Seen at a flat angle, the far side of a wave hides behind the next.
  float vlak = 0.1 + 0.9 * smoothstep(0.0, 0.55, kijk.y);
  vec2 schuin = -0.45 * vlak * (0.5 * golf + 0.5 * w * rimpel) +
    0.09 * (1.0 - vlak) * normalize(naarOog.xz);
  vec3 n = normalize(vec3(schuin.x, 1.0, schuin.y));

  float helder = smoothstep(0.05, 0.6, kijk.y) * (1.0 - 0.6 * smoothstep(60.0, 700.0, afstand));
  float schuim = 0.0;
#ifdef SHORE
  float diepte = texture2D(uDepth, (p - uBox.xy) * uBox.zw).r * 8.0;
  helder = max(helder, 0.85 - 0.85 * smoothstep(0.0, 5.0, diepte));
  // Foam in bands that roll to the shore, broken by the waves.
  float gaten = rimpel.x + rimpel.y;
  float band = sin(diepte * 3.4 + 0.9 * uTime + 1.5 * gaten) * 0.5 + 0.5;
  schuim = (1.0 - smoothstep(0.2, 2.6, diepte)) * smoothstep(0.72, 0.98, band + 0.35 * gaten);
  schuim = max(schuim, 1.0 - smoothstep(0.02, 0.4, diepte + 0.25 * gaten));
  diffuseColor.a = smoothstep(-0.05, 0.5, diepte) * 0.35 + 0.65;
#endif
  vec3 kleur = mix(mix(uDeep, uShallow, helder), vec3(0.85, 0.9, 0.92), 0.85 * schuim);

  vec3 rondom = ambientLightColor + vRondom;
#if NUM_HEMI_LIGHTS > 0
  rondom += hemisphereLights[0].skyColor;
#endif
  float kant = 1.0 - saturate(dot(n, kijk));
  float kant2 = kant * kant;
  // Rough water never mirrors the whole sky.
  float spiegel = 0.04 + 0.66 * kant2 * kant2 * kant;
#ifdef USE_CLEARCOAT
  float dubbel = 1.0 + clearcoat * (1.0 - spiegel);
#else
  const float dubbel = 1.0;
#endif
  vec3 glans = vec3(0.0);
#ifdef USE_ENVMAP
  glans = textureLod(envMap, envMapRotation * reflect(-kijk, n), roughnessToMip(0.07)).rgb *
    envMapIntensity;
#endif
#if NUM_DIR_LIGHTS > 0
  vec3 zon = transformDirectionByInverseViewMatrix(directionalLights[0].direction, viewMatrix);
  rondom += saturate(dot(n, zon)) * directionalLights[0].color;
  float midden = saturate(dot(n, normalize(kijk + zon)));
  float spits = SPOT / pow2(midden * midden * (SPOT - 1.0) + 1.0);
  glans += uSun * directionalLights[0].color * min(spits, 400.0) * (0.05 * RECIPROCAL_PI) /
    max(1.0 - kant, 0.1);
#endif
  outgoingLight = 0.95 * RECIPROCAL_PI * kleur * rondom * (1.0 - spiegel) +
    glans * spiegel * dubbel * (1.0 - 0.8 * schuim);
}
`;

/** Mist of which open sea may take on less than land does. */
const MIST = /* glsl */ `
#ifdef USE_FOG
  gl_FragColor.rgb =
    mix(gl_FragColor.rgb, fogColor, uMist * smoothstep(fogNear, fogFar, vFogDepth));
#endif
`;
const withMist = (fragmentShader: string): string =>
  fragmentShader.replace('#include <fog_fragment>', MIST);

const SHORT_HEAD = /* glsl */ `
// width of the sun's spot on the water, to the fourth power
#define SPOT 0.0004
varying vec3 vRondom;
`;

/** The light from all around on level water, read once for each corner. */
const ROUND_LIGHT = /* glsl */ `
vPlek = (modelMatrix * vec4(transformed, 1.0)).xyz;
vRondom = vec3(0.0);
#ifdef USE_ENVMAP
  vRondom = textureLod(envMap, envMapRotation * vec3(0.0, 1.0, 0.0), 20.0).rgb *
    (PI * envMapIntensity);
#endif
`;

const ROUND_HEAD = /* glsl */ `
varying vec3 vPlek;
varying vec3 vRondom;
#ifdef USE_ENVMAP
  uniform samplerCube envMap;
  uniform mat3 envMapRotation;
  uniform float envMapIntensity;
#endif
`;

const LIGHT_LINES = /#include <roughnessmap_fragment>[\s\S]*(?=#include <opaque_fragment>)/;

const shortWater = (fragmentShader: string): string =>
  withPieces(withMist(fragmentShader), { common: SHADER_HEAD + SHORT_HEAD }).replace(
    LIGHT_LINES,
    SHORT_WATER,
  );

const fineWater = (fragmentShader: string): string =>
  withPieces(withMist(fragmentShader), {
    common: SHADER_HEAD,
    color_fragment: WATER_COLOUR,
    roughnessmap_fragment: 'roughnessFactor = mix(roughnessFactor, 0.8, wSchuim);',
    normal_fragment_maps: WAVES,
    clearcoat_normal_fragment_begin: 'clearcoatNormal = normal;',
    lights_fragment_end: 'reflectedLight.directSpecular *= uSun; clearcoatSpecularDirect *= uSun;',
  });

/**
 * Open water of a colour: it mirrors the sky and its waves keep moving while its race runs.
 * userData.nm is its wave map, for other materials that want the same ripples. With a seabed it is
 * the water along the shore: pale over the sand, with rolling foam.
 */
export const waterMateriaal = chain(
  (colour: THREE.ColorRepresentation = 0x1d4f7a, shore: Seabed | null = null) => {
    const nm = waveMap();
    const depth = new THREE.Color(colour);
    const uniforms: Record<string, THREE.IUniform> = {
      uWave: { value: nm },
      uTime: { value: 0 },
      uMist: { value: 1 },
      // No sun glitters in rain.
      uSun: { value: engine?.theme?.regen ? 0 : 1 },
      uDeep: { value: depth.clone().multiplyScalar(0.55) },
      uShallow: { value: depth.clone().lerp(new THREE.Color(0.05, 0.4, 0.42), 0.75) },
    };
    const mat = new THREE.MeshPhysicalMaterial({
      color: colour,
      roughness: 0.06,
      metalness: 0.05,
      clearcoat: 1,
      clearcoatRoughness: 0.08,
      envMap: engine?.waterMap() ?? null,
      envMapIntensity: 1,
      transparent: !!shore,
    });
    Object.assign(mat.userData, { nm, water: uniforms });
    if (shore) Object.assign(uniforms, depthMap(shore));
    const short = kwaliteit() === 'laag' || kwaliteit() === 'middel';
    mat.onBeforeCompile = (s) => {
      Object.assign(s.uniforms, uniforms);
      s.vertexShader = withPieces(s.vertexShader, {
        common: short ? ROUND_HEAD : 'varying vec3 vPlek;',
        project_vertex: short ? ROUND_LIGHT : 'vPlek = (modelMatrix * vec4(transformed, 1.0)).xyz;',
      });
      const own = short ? shortWater(s.fragmentShader) : fineWater(s.fragmentShader);
      s.fragmentShader = shore ? `#define SHORE\n${own}` : own;
    };
    mat.customProgramCacheKey = () => `water ${short} ${!!shore}`;
    mat.addEventListener('dispose', () => {
      nm.dispose();
      uniforms.uDepth?.value.dispose();
    });
    decorAnim.push((t) => {
      uniforms.uTime.value = t;
      nm.offset.set(0.004 * t, 0.0027 * t);
    });
    return mat;
  },
);

/** The depth that counts as deep (m). */
const DEEP = 8;

/** The seabed as the shader reads it. */
function depthMap({ depth, size, x0, z0, dx, dz }: Seabed): Record<string, THREE.IUniform> {
  const data = Uint8Array.from(depth, (d) => 255 * Math.max(0, Math.min(1, d / DEEP)));
  const tex = new THREE.DataTexture(data, size, size, THREE.RedFormat);
  tex.magFilter = tex.minFilter = THREE.LinearFilter;
  tex.needsUpdate = true;
  return {
    uDepth: { value: tex },
    uBox: { value: new THREE.Vector4(x0, z0, 1 / dx, 1 / dz) },
  };
}

/** The water of "laag" mirrors one colour of the sky, more of it far out, and glitters below the sun. */
const PLAIN_SEA = /* glsl */ `
{
  vec3 kijk = normalize(cameraPosition - vPlek);
  float kant = 1.0 - kijk.y;
  float kant2 = kant * kant;
  gl_FragColor.rgb = mix(gl_FragColor.rgb, uSky, uShare * kant2 * kant2 * kant);
  float zon = max(0.0, dot(vec3(-kijk.x, kijk.y, -kijk.z), uSunDir));
  float zon2 = zon * zon;
  float zon8 = zon2 * zon2 * zon2 * zon2;
  gl_FragColor.rgb += uSun * zon8 * zon8 * zon8 * zon8;
}
`;

const coastColour = ({ regen }: Theme): number => (regen ? RAIN_SEA : COAST_SEA);

/** The matt sea of "laag". */
function plainSea(theme: Theme, { bioom }: Landscape): THREE.Material {
  const coast = bioom === 'kust';
  const mat = new THREE.MeshLambertMaterial({ color: coast ? coastColour(theme) : 0x2f6f9c });
  // As on the screen: this is mixed in after everything else.
  const colour = (c: Vec3) => ({
    value: new THREE.Color(...onScreen(c, exposureOf(theme))).convertLinearToSRGB(),
  });
  const uniforms = {
    uSky: colour(mixc(theme.skyBot, theme.skyMid, 0.4)),
    uSun: colour(mulc(theme.sunGlow, 0.4)),
    uSunDir: { value: new THREE.Vector3(...theme.sunDir).normalize() },
    uShare: { value: coast ? COAST_SKY : 0.75 },
  };
  mat.onBeforeCompile = (s) => {
    Object.assign(s.uniforms, uniforms);
    s.vertexShader = withPieces(s.vertexShader, {
      common: 'varying vec3 vPlek;',
      project_vertex: 'vPlek = (modelMatrix * vec4(transformed, 1.0)).xyz;',
    });
    s.fragmentShader = withPieces(s.fragmentShader, {
      common: 'varying vec3 vPlek;\nuniform vec3 uSky, uSun, uSunDir;\nuniform float uShare;',
      fog_fragment: PLAIN_SEA,
    });
  };
  mat.customProgramCacheKey = () => 'plain sea';
  return mat;
}

const frozenSea = (): THREE.Material =>
  new THREE.MeshStandardMaterial({
    map: ijsMeerTextuur(),
    roughness: 0.12,
    metalness: 0.1,
    envMap: engine?.envRT?.texture ?? null,
    envMapIntensity: 1.1,
  });

/**
 * The sea of a landscape, frozen in the land of ice; none without a sea. What is opaque is drawn
 * before the mountains, which mostly lie behind and under it.
 */
export function buildSea(L: Landscape, theme: Theme): THREE.Mesh[] {
  const bed = seabedOf(L);
  if (!bed) return [];
  const add = (shape: THREE.BufferGeometry, mat: THREE.Material): THREE.Mesh => {
    const sea = new THREE.Mesh(shape, mat);
    sea.position.set(L.cx, bed.level, L.cz);
    sea.renderOrder = mat.transparent ? 0 : WATER_ORDER;
    return sea;
  };
  if (L.bioom === 'ijs' || kwaliteit() === 'laag') {
    const plane = new THREE.PlaneGeometry(SEA_SIZE, SEA_SIZE).rotateX(-Math.PI / 2);
    const sea = add(plane, L.bioom === 'ijs' ? frozenSea() : plainSea(theme, L));
    sea.receiveShadow = L.bioom === 'ijs';
    return [sea];
  }
  const { open, shore } = seaShapes(L, bed);
  const coast = L.bioom === 'kust';
  return [open, shore].map((shape) => {
    const water = waterMateriaal(coast ? coastColour(theme) : SEA, shape === shore ? bed : null);
    if (coast) {
      Object.assign(water, COAST_WATER);
      water.userData.water.uMist.value = theme.regen ? RAIN_MIST : COAST_MIST;
    }
    // The clouds over a harbour stand right behind it: mirrored in full, they turn the water white.
    if (L.bioom === 'stad') water.envMapIntensity = 0.18;
    const sea = add(shape, water);
    sea.receiveShadow = true;
    return sea;
  });
}
