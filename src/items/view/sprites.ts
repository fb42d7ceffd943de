/**
 * All particles of the items in one draw. Pictures that face the camera are written anew in each
 * frame, the far ones first; light is added to what lies behind it, smoke covers it.
 */
import * as THREE from 'three';
import { shareMaterial } from '../../core/shapes/release';
import { GRID, particleAtlas } from './atlas';
import { fireStrength } from './shaders';

/** Most pictures at a time; what comes on top isn't drawn. */
const MOST = 1600;
/** Numbers per picture: place and turn, size and picture and light, colour and opacity. */
const STRIDE = 12;

const VERTEX = /* glsl */ `
attribute vec4 plek;
attribute vec4 maat;
attribute vec4 kleur;
varying vec2 vKaart;
varying vec4 vKleur;
varying float vLicht;
varying float vVer;
void main() {
  vec4 mv = modelViewMatrix * vec4(plek.xyz, 1.0);
  float c = cos(plek.w);
  float s = sin(plek.w);
  vec2 hoek = position.xy * maat.xy;
  mv.xy += vec2(c * hoek.x - s * hoek.y, s * hoek.x + c * hoek.y);
  // Smoke stands a little nearer than it is, or the ground would cut it off in a straight line;
  // so does a great flash.
  float flits = 0.8 * maat.w * smoothstep(7.0, 11.0, maat.x);
  float dichter = 1.0 - flits - (1.0 - maat.w) * min(0.45 * maat.x, -0.4 * mv.z) / max(0.1, -mv.z);
  gl_Position = projectionMatrix * vec4(mv.xyz * dichter, 1.0);
  vec2 vak = vec2(mod(maat.z, ${GRID.across}.0), floor(maat.z / ${GRID.across}.0));
  vKaart = (vak + vec2(position.x + 0.5, 0.5 - position.y)) / vec2(${GRID.across}.0, ${GRID.down}.0);
  vKaart.y = 1.0 - vKaart.y;
  vKleur = kleur;
  // Nobody looks out from inside a puff.
  vKleur.a *= smoothstep(0.6, 1.2 + 0.5 * maat.x, -mv.z);
  vLicht = maat.w;
  vVer = -mv.z;
}`;

const FRAGMENT = /* glsl */ `
uniform sampler2D atlas;
uniform float daglicht;
uniform float vuurkracht;
#ifdef USE_FOG
uniform vec3 fogColor;
uniform float fogNear;
uniform float fogFar;
#endif
varying vec2 vKaart;
varying vec4 vKleur;
varying float vLicht;
varying float vVer;
void main() {
  vec4 beeld = texture2D(atlas, vKaart);
  float dekking = beeld.a * vKleur.a;
  if (dekking < 0.004) discard;
  vec3 c = beeld.rgb * vKleur.rgb * mix(daglicht, vuurkracht, vLicht);
  #ifdef USE_FOG
  float mist = smoothstep(fogNear, fogFar, vVer);
  c = mix(c, fogColor, mist * (1.0 - vLicht));
  dekking *= 1.0 - mist * vLicht;
  #endif
  gl_FragColor = vec4(c, 1.0);
  #include <tonemapping_fragment>
  #include <colorspace_fragment>
  gl_FragColor = vec4(gl_FragColor.rgb * dekking, dekking * (1.0 - vLicht));
}`;

const data = new Float32Array(MOST * STRIDE);
const depth = new Float32Array(MOST);
const order = new Uint16Array(MOST);
const sorted = new Float32Array(MOST * STRIDE);

export interface SpriteBatch {
  mesh: THREE.Mesh<THREE.InstancedBufferGeometry, THREE.ShaderMaterial>;
  buffer: THREE.InstancedInterleavedBuffer;
  n: number;
}

export function makeSprites(): SpriteBatch {
  const geo = new THREE.InstancedBufferGeometry();
  const corners = [-0.5, -0.5, 0, 0.5, -0.5, 0, 0.5, 0.5, 0, -0.5, 0.5, 0];
  geo.setAttribute('position', new THREE.BufferAttribute(new Float32Array(corners), 3));
  geo.setIndex([0, 1, 2, 0, 2, 3]);
  const buffer = new THREE.InstancedInterleavedBuffer(sorted, STRIDE);
  buffer.setUsage(THREE.DynamicDrawUsage);
  ['plek', 'maat', 'kleur'].forEach((name, k) => {
    geo.setAttribute(name, new THREE.InterleavedBufferAttribute(buffer, 4, 4 * k));
  });
  geo.instanceCount = 0;
  const material = shareMaterial(
    new THREE.ShaderMaterial({
      uniforms: {
        ...THREE.UniformsUtils.clone(THREE.UniformsLib.fog),
        atlas: { value: particleAtlas() },
        daglicht: { value: 1 },
        vuurkracht: fireStrength,
      },
      vertexShader: VERTEX,
      fragmentShader: FRAGMENT,
      fog: true,
      transparent: true,
      depthWrite: false,
      blending: THREE.CustomBlending,
      blendSrc: THREE.OneFactor,
      blendDst: THREE.OneMinusSrcAlphaFactor,
    }),
  );
  const mesh = new THREE.Mesh(geo, material);
  mesh.frustumCulled = false;
  mesh.renderOrder = 7;
  return { mesh, buffer, n: 0 };
}

/** Adds one picture to this frame; `light` 1 adds to what is behind it, 0 covers it. */
export function addSprite(
  batch: SpriteBatch,
  picture: number,
  x: number,
  y: number,
  z: number,
  width: number,
  height: number,
  turn: number,
  { r, g, b }: THREE.Color,
  opacity: number,
  light: number,
): void {
  if (batch.n >= MOST || opacity <= 0.004) return;
  let k = batch.n++ * STRIDE;
  data[k++] = x;
  data[k++] = y;
  data[k++] = z;
  data[k++] = turn;
  data[k++] = width;
  data[k++] = height;
  data[k++] = picture;
  data[k++] = light;
  data[k++] = r;
  data[k++] = g;
  data[k++] = b;
  data[k] = opacity;
}

const farFirst = (a: number, b: number): number => depth[b] - depth[a];

/** Hands this frame's pictures to the graphics card. */
export function showSprites(batch: SpriteBatch, eye: THREE.Vector3): void {
  const { n, mesh, buffer } = batch;
  for (let i = 0; i < n; i++) {
    const k = i * STRIDE;
    order[i] = i;
    depth[i] = (data[k] - eye.x) ** 2 + (data[k + 1] - eye.y) ** 2 + (data[k + 2] - eye.z) ** 2;
  }
  order.subarray(0, n).sort(farFirst);
  for (let i = 0; i < n; i++) {
    const from = order[i] * STRIDE;
    const to = i * STRIDE;
    for (let k = 0; k < STRIDE; k++) sorted[to + k] = data[from + k];
  }
  mesh.geometry.instanceCount = n;
  mesh.visible = n > 0;
  buffer.clearUpdateRanges();
  buffer.addUpdateRange(0, n * STRIDE);
  buffer.needsUpdate = n > 0;
  batch.n = 0;
}
