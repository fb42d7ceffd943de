/** Rain: falling drops and a road that mirrors the sky. */
import * as THREE from 'three';
import { mixc, mulc, type Vec3 } from '../../core/base/math';
import { rng } from '../../core/base/noise';
import { kwaliteit } from '../../core/base/quality';
import type { Theme } from '../../core/base/theme';
import { decorAnim, type Engine } from '../../core/picture/engine';
import { canvasTex } from '../../core/shapes/canvas';
import { huidigLandschap } from '../land/landscape';
import { ROAD_HALF } from '../model/circuits';
import { FILM_LENGTH, filmGeometry, layFilm } from '../model/film';
import { bruggen, ringIndex, VERGE_END } from '../model/roadtables';
import type { TrackPath } from '../model/types';

const MASK_PX = 256;

let masker: THREE.Texture | undefined;

/** Where water stands: white puddles on the grey of a thin film. Repeats both ways. */
export function plassenTextuur(): THREE.Texture {
  if (masker) return masker;
  masker = canvasTex(MASK_PX, MASK_PX, (ctx) => {
    ctx.fillStyle = 'rgb(150,150,150)';
    ctx.fillRect(0, 0, MASK_PX, MASK_PX);
    const r = rng(717);
    for (let k = 0; k < 46; k++) {
      const x = r() * MASK_PX;
      const y = r() * MASK_PX;
      const rx = 10 + r() * 40;
      const ry = 6 + r() * 22;
      // Nine times, so that what sticks out on one side comes in on the other.
      for (const dx of [-MASK_PX, 0, MASK_PX]) {
        for (const dy of [-MASK_PX, 0, MASK_PX]) {
          ctx.setTransform(rx, 0, 0, ry, x + dx, y + dy);
          const g = ctx.createRadialGradient(0, 0, 0, 0, 0, 1);
          g.addColorStop(0, 'rgba(255,255,255,1)');
          g.addColorStop(0.7, 'rgba(255,255,255,0.8)');
          g.addColorStop(1, 'rgba(255,255,255,0)');
          ctx.fillStyle = g;
          ctx.fillRect(-1, -1, 2, 2);
        }
      }
    }
  });
  masker.wrapS = masker.wrapT = THREE.RepeatWrapping;
  // Read as numbers, not as a colour.
  masker.colorSpace = THREE.NoColorSpace;
  return masker;
}

/** The roadside as the wet road mirrors it: how far away it stands and how high it reaches (m). */
export const ROADSIDE = { away: 11, high: 8 } as const;

/** A picture of the roadside along the whole lap; empty until someone takes it. */
export const roadside = {
  uRoadside: { value: null as THREE.Texture | null },
  /** length of the lap (m) */
  uLap: { value: 1 },
};

/** Sky and land are worked out from the theme; on the higher levels what stands beside comes to it. */
const FILM_FRAGMENT = /* glsl */ `
#include <common>
#include <logdepthbuf_pars_fragment>
uniform sampler2D uMask;
uniform vec3 uLand;
uniform vec3 uLow;
uniform vec3 uMiddle;
uniform vec3 uTop;
uniform float uEdge;
uniform vec2 uFog;
uniform float uTime;
varying vec2 vUv;
varying vec3 vPlek;
varying vec3 vNormaal;
varying float vNat;
#ifdef KRINGEN
uniform sampler2D uRoadside;
uniform float uLap;
varying vec2 vLinks;
// What stands beside the road where a mirrored ray meets it: a picture of the whole lap, left half
// and right half one over the other.
// Rough ground also mirrors what stands above and below: lamps are drawn out toward the eye.
vec4 berm(vec3 terug, float ruw, float zacht) {
  float opzij = dot(terug.xz, vLinks);
  float kant = opzij < 0.0 ? -1.0 : 1.0;
  float weg = (kant * ${ROADSIDE.away.toFixed(1)} - (vUv.x - 0.5) * ${(2 * ROAD_HALF).toFixed(1)}) /
    (abs(opzij) < 0.001 ? 0.001 * kant : opzij);
  float langs = vUv.y * ${FILM_LENGTH.toFixed(1)} + weg * dot(terug.xz, vec2(-vLinks.y, vLinks.x));
  float hoog = weg * terug.y / ${ROADSIDE.high.toFixed(1)};
  float breed = max(0.15, weg * ruw / ${ROADSIDE.high.toFixed(1)});
  vec4 som = vec4(0.0);
  for (float h = 0.1; h < 1.0; h += 0.2) {
    float af = (h - hoog) / breed;
    som += exp(-af * af) *
      texture2D(uRoadside, vec2(kant * langs / uLap, 0.25 + 0.25 * kant + 0.5 * h), zacht);
  }
  // As a share of all that lies above the ground.
  som *= 0.2 / (1.77 * breed * clamp(0.5 + 0.45 * hoog / breed, 0.5, 1.0));
  // Farther on the road has bent away.
  return som * (1.0 - smoothstep(15.0, 70.0, weg));
}
float lot(vec2 p) { return fract(sin(dot(p, vec2(12.9898, 78.233))) * 43758.5453); }
// The slope of the ring that a drop leaves in each cell of the ground.
vec2 kring(vec2 p, float tijd) {
  vec2 cel = floor(p);
  float begin = lot(mod(cel, 97.0));
  float t = fract(tijd + begin);
  float keer = floor(tijd + begin);
  vec2 midden = 0.3 + 0.4 * vec2(lot(mod(cel, 89.0) + keer), lot(mod(cel, 83.0) - keer));
  vec2 d = fract(p) - midden;
  float r = length(d) + 1e-4;
  float golf = r - 0.3 * t;
  return d / r * sin(70.0 * golf) * (1.0 - smoothstep(0.0, 0.07, abs(golf))) * (1.0 - t);
}
#endif
void main() {
  #include <logdepthbuf_fragment>
  vec3 kijk = vPlek - cameraPosition;
  float ver = length(kijk);
  kijk /= ver;
  float plas = smoothstep(0.62, 0.95, texture2D(uMask, vUv).r);
  vec3 n = normalize(vNormaal);
  #ifdef KRINGEN
  float dichtbij = 1.0 - smoothstep(10.0, 28.0, ver);
  if (dichtbij > 0.0) {
    vec2 golf = kring(vPlek.xz * 1.7, uTime * 1.9) + kring(vPlek.zx * 2.3 + 7.3, uTime * 2.3);
    n.xz += golf * dichtbij * mix(0.05, 0.16, plas);
    n = normalize(n);
  }
  #endif
  vec3 terug = reflect(kijk, n);
  float hoog = max(0.0, terug.y);
  vec3 lucht = mix(uLow, uMiddle, smoothstep(0.0, 0.12, hoog));
  lucht = mix(lucht, uTop, smoothstep(0.12, 0.6, hoog));
  // Rough wet asphalt smears what stands beside the road; a puddle mirrors it.
  float zacht = mix(0.9, 0.35, plas) * uEdge;
  lucht = mix(uLand, lucht, smoothstep(uEdge - zacht, uEdge + zacht, hoog));
  #ifdef KRINGEN
  // The rings of the drops would tear it to shreds.
  vec4 naast = berm(reflect(kijk, normalize(vNormaal + 0.15 * (n - vNormaal))), mix(0.22, 0.1, plas),
    mix(4.0, 3.0, plas));
  lucht = lucht * (1.0 - min(1.0, naast.a)) + naast.rgb;
  #endif
  float schuin = pow(1.0 - clamp(dot(-kijk, n), 0.0, 1.0), 3.0);
  float spiegel = (0.04 + 0.96 * schuin) * mix(0.45, 1.0, plas);
  float donker = mix(0.3, 0.5, plas);
  float zicht = vNat * (1.0 - smoothstep(uFog.x, uFog.y, ver));
  gl_FragColor = vec4(lucht, 1.0);
  #include <tonemapping_fragment>
  #include <colorspace_fragment>
  gl_FragColor = vec4(gl_FragColor.rgb * spiegel, 1.0 - (1.0 - donker) * (1.0 - spiegel)) * zicht;
}`;

const colour = (k: Vec3): THREE.Color => new THREE.Color(...k);

/** How high what stands beside the road reaches in its mirror (sine of the angle). */
const EDGE_COUNTRY = 0.07;
const EDGE_CITY = 0.3;

/** A dark film of water over the asphalt, in which the sky shines. */
function makeWetRoad(group: THREE.Object3D, path: TrackPath, theme: Theme): void {
  const city = huidigLandschap?.bioom === 'stad';
  const uTime = { value: 0 };
  const rich = kwaliteit() === 'hoog' || kwaliteit() === 'ultra';
  const geo = filmGeometry(path);
  const { uv } = geo.attributes;
  const haze = mulc(theme.fogCol, 0.5);
  roadside.uRoadside.value = null;
  roadside.uLap.value = uv.getY(uv.count - 1) * FILM_LENGTH;
  layFilm(group, geo, {
    uniforms: {
      uMask: { value: plassenTextuur() },
      // No grass lies beside a street.
      uLand: { value: colour(city ? haze : mixc(haze, mulc(theme.grass[0], 0.4), 0.5)) },
      uLow: { value: colour(theme.skyBot) },
      uMiddle: { value: colour(theme.skyMid) },
      uTop: { value: colour(theme.skyTop) },
      uEdge: { value: city ? EDGE_CITY : EDGE_COUNTRY },
      uFog: { value: new THREE.Vector2(theme.fogNear ?? 160, theme.fogFar ?? 900) },
      uTime,
      ...(rich ? roadside : {}),
    },
    defines: rich ? { KRINGEN: '' } : {},
    fragmentShader: FILM_FRAGMENT,
    premultipliedAlpha: true,
  });
  if (rich) decorAnim.push((t) => (uTime.value = t % 3600));
}

/** Sides of the box of rain around the camera, and how far its middle lies above it (m). */
const BOX_SIZE = [50, 28, 50] as const;
const BOX_RAISED = 5;
/** Fall of a drop, and its drift toward +x (m/s). */
const FALL_SPEED = 24;
const DRIFT = 3;
/** A streak is what a drop passes in this time (s), as the eye sees it from a moving car. */
const EXPOSURE = 0.0375;
/** Faster than this is a camera that jumps, not one that drives (m/s). */
const FASTEST = 130;

const DROP_VERTEX = /* glsl */ `
#include <common>
#include <logdepthbuf_pars_vertex>
attribute vec3 hoek; // side of the streak, end of the streak, speed of the drop
uniform vec3 uEye;
uniform vec3 uStreak;
uniform float uTime;
uniform float uPixel;
uniform vec4 uRoof;
uniform vec3 uRoofSize;
varying vec2 vStreep;
varying float vZicht;
void main() {
  vec3 doos = vec3(${BOX_SIZE.map((v) => v.toFixed(1)).join(', ')});
  vec3 hoekpunt = uEye + vec3(0.0, ${BOX_RAISED.toFixed(1)}, 0.0) - 0.5 * doos;
  vec3 val = vec3(${DRIFT.toFixed(1)}, -${FALL_SPEED.toFixed(1)} * hoek.z, 0.0);
  vec3 p = hoekpunt + mod(position * doos + val * uTime - hoekpunt, doos);
  vec3 q = p - val * ${EXPOSURE} + uStreak;

  vec3 a = (viewMatrix * vec4(p, 1.0)).xyz;
  vec3 b = (viewMatrix * vec4(q, 1.0)).xyz;
  vec3 hier = mix(a, b, hoek.y);
  float ver = length(hier);
  vec3 opzij = normalize(cross(b - a, a + b) + vec3(1e-5, 0.0, 0.0));
  // Never thinner than a pixel: it would flicker.
  hier += opzij * hoek.x * max(0.007, uPixel * ver);
  vStreep = hoek.xy;
  vZicht = smoothstep(1.5, 5.0, ver) * (1.0 - smoothstep(15.0, 24.0, ver));
  gl_Position = projectionMatrix * vec4(hier, 1.0);

  // Dry under the nearest bridge.
  vec2 d = p.xz - uRoof.xy;
  vec2 onder = abs(vec2(dot(d, uRoof.zw), dot(d, vec2(-uRoof.w, uRoof.z))));
  if (all(lessThan(onder, uRoofSize.xy)) && p.y < uRoofSize.z) gl_Position = vec4(0.0, 0.0, 2.0, 1.0);
  #include <logdepthbuf_vertex>
}`;

const DROP_FRAGMENT = /* glsl */ `
#include <common>
#include <logdepthbuf_pars_fragment>
uniform vec3 uColour;
uniform float uStrength;
varying vec2 vStreep;
varying float vZicht;
void main() {
  #include <logdepthbuf_fragment>
  float rand = (1.0 - vStreep.x * vStreep.x) * (1.0 - smoothstep(0.6, 1.0, vStreep.y));
  gl_FragColor = vec4(uColour, uStrength * rand * vZicht);
  #include <colorspace_fragment>
}`;

/** A bridge deck as a roof: its middle and direction on the map, half sizes and height (m). */
interface RainRoof {
  place: THREE.Vector4;
  size: THREE.Vector3;
}

/** Every stretch of road that passes over another. */
export function bridgesAsRoofs(path: TrackPath): RainRoof[] {
  const { samples: s } = path;
  const below = bruggen(path);
  const roofs: RainRoof[] = [];
  const n = s.length;
  for (let i = 0; i < n; i++) {
    if (below[i] === null || below[ringIndex(i - 1, n)] !== null) continue;
    let end = i;
    while (end - i < n && below[(end + 1) % n] !== null) end++;
    const a = s[i];
    const b = s[end % n];
    const dx = b.x - a.x;
    const dz = b.z - a.z;
    const long = Math.hypot(dx, dz);
    const [cx, cz] = long > 0 ? [dx / long, dz / long] : [-a.right[2], a.right[0]];
    roofs.push({
      place: new THREE.Vector4((a.x + b.x) / 2, (a.z + b.z) / 2, cx, cz),
      size: new THREE.Vector3(long / 2 + 4, VERGE_END, Math.min(a.y, b.y)),
    });
  }
  return roofs;
}

function dropGeometry(count: number): THREE.BufferGeometry {
  const r = rng(55);
  const place = new Float32Array(count * 12);
  const angle = new Float32Array(count * 12);
  const index = new Uint16Array(count * 6);
  for (let k = 0; k < count; k++) {
    const x = r();
    const y = r();
    const z = r();
    const f = 0.75 + r() * 0.5;
    for (let h = 0; h < 4; h++) {
      place.set([x, y, z], 12 * k + 3 * h);
      angle.set([h % 2 ? 1 : -1, h >> 1, f], 12 * k + 3 * h);
    }
    index.set([4 * k, 4 * k + 1, 4 * k + 2, 4 * k + 2, 4 * k + 1, 4 * k + 3], 6 * k);
  }
  const geo = new THREE.BufferGeometry();
  geo.setAttribute('position', new THREE.BufferAttribute(place, 3));
  geo.setAttribute('hoek', new THREE.BufferAttribute(angle, 3));
  geo.setIndex(new THREE.BufferAttribute(index, 1));
  return geo;
}

/** Rain that falls around the camera, wherever it goes. The graphics card moves the drops. */
function makeDrops(e: Engine, group: THREE.Object3D, path: TrackPath, theme: Theme): void {
  const night = theme.naam === 'nacht';
  const eye = new THREE.Vector3().copy(e.camera.position);
  const sweep = new THREE.Vector3();
  const roofs = bridgesAsRoofs(path);
  const uniforms = {
    uEye: { value: eye },
    uStreak: { value: sweep },
    uTime: { value: 0 },
    uPixel: { value: 0.001 },
    uRoof: { value: roofs[0]?.place ?? new THREE.Vector4(0, 0, 1, 0) },
    uRoofSize: { value: roofs[0]?.size ?? new THREE.Vector3() },
    uColour: { value: new THREE.Color(night ? '#8090b0' : '#c4ced8') },
    uStrength: { value: night ? 0.5 : 0.62 },
  };
  const rain = new THREE.Mesh(
    dropGeometry(kwaliteit() === 'laag' ? 700 : 1800),
    new THREE.ShaderMaterial({
      uniforms,
      vertexShader: DROP_VERTEX,
      fragmentShader: DROP_FRAGMENT,
      transparent: true,
      depthWrite: false,
      side: THREE.DoubleSide,
    }),
  );
  rain.frustumCulled = false;
  rain.renderOrder = 3;
  group.add(rain);

  const fresh = new THREE.Vector3();
  let previous = 0;
  decorAnim.push((t) => {
    const dt = previous ? Math.min(0.05, t - previous) : 0;
    previous = t;
    uniforms.uTime.value += dt;
    const { position, projectionMatrix } = e.camera;
    // The picture's own speed, smoothed: frames don't last equally long.
    if (dt > 0.001) {
      fresh.subVectors(position, eye).divideScalar(dt);
      if (fresh.lengthSq() < FASTEST * FASTEST) sweep.lerp(fresh.multiplyScalar(EXPOSURE), 0.25);
    }
    eye.copy(position);
    uniforms.uPixel.value = 0.9 / (projectionMatrix.elements[5] * Math.max(1, e._lastH));
    let nearest = Number.POSITIVE_INFINITY;
    for (const { place, size } of roofs) {
      const d = (place.x - eye.x) ** 2 + (place.y - eye.z) ** 2;
      if (d >= nearest) continue;
      nearest = d;
      uniforms.uRoof.value = place;
      uniforms.uRoofSize.value = size;
    }
  });
}

/** Falling rain over a road that is wet, unless told otherwise; the theme is the rainy one. */
export function maakRegen(
  e: Engine,
  group: THREE.Object3D,
  path: TrackPath,
  theme: Theme,
  wetRoad = true,
): void {
  if (wetRoad) makeWetRoad(group, path, theme);
  makeDrops(e, group, path, theme);
}
