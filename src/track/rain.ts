import * as THREE from 'three';
import { canvasTex } from '../core/canvas';
import { decorAnim, type Engine } from '../core/engine';
import { mixc, mulc, type Vec3 } from '../core/math';
import { rng } from '../core/noise';
import { kwaliteit } from '../core/quality';
import type { Theme } from '../core/theme';
import { KERB_W, ROAD_HALF } from './circuits';
import { huidigLandschap } from './landscape';
import { BERM, bruggen, dwarslijnen, isRond, kring } from './roadtables';
import type { TrackPath } from './types';

/** Metres of road that one length of the puddle mask covers. */
const PLAS_LENGTE = 26;
const MASKER = 256;
/** Across the road: offset (m), height above it (m) and how wet. The film ends softly on the kerb. */
const FILM = [
  [-ROAD_HALF - 0.6 * KERB_W, 0.06, 0],
  [-ROAD_HALF, 0.03, 1],
  [ROAD_HALF, 0.03, 1],
  [ROAD_HALF + 0.6 * KERB_W, 0.06, 0],
] as const;

let masker: THREE.Texture | undefined;

/** Where water stands: white puddles on the grey of a thin film. Repeats both ways. */
export function plassenTextuur(): THREE.Texture {
  if (masker) return masker;
  masker = canvasTex(MASKER, MASKER, (ctx) => {
    ctx.fillStyle = 'rgb(150,150,150)';
    ctx.fillRect(0, 0, MASKER, MASKER);
    const r = rng(717);
    for (let k = 0; k < 46; k++) {
      const x = r() * MASKER;
      const y = r() * MASKER;
      const rx = 10 + r() * 40;
      const ry = 6 + r() * 22;
      // Nine times, so that what sticks out on one side comes in on the other.
      for (const dx of [-MASKER, 0, MASKER]) {
        for (const dy of [-MASKER, 0, MASKER]) {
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

function filmVorm(path: TrackPath): THREE.BufferGeometry {
  const { samples: s } = path;
  const rond = isRond(path);
  const lijnen = dwarslijnen(s, rond);
  const rijen = rond ? s.length + 1 : s.length;
  const breed = FILM.length;
  const p: number[] = [];
  const n: number[] = [];
  const uv: number[] = [];
  const natheid: number[] = [];
  const index: number[] = [];
  let afstand = 0;
  for (let i = 0; i < rijen; i++) {
    const { x, y, z, right, helling } = lijnen[i % s.length];
    if (i > 0) {
      const vorig = lijnen[i - 1];
      afstand += Math.hypot(x - vorig.x, z - vorig.z);
    }
    const lang = Math.hypot(helling, 1);
    FILM.forEach(([o, hoog, nat], k) => {
      p.push(x + right[0] * o, y + hoog, z + right[2] * o);
      n.push((helling * right[2]) / lang, 1 / lang, (-helling * right[0]) / lang);
      uv.push(o / (2 * ROAD_HALF) + 0.5, afstand / PLAS_LENGTE);
      natheid.push(nat);
      if (i === 0 || k === 0) return;
      const d = i * breed + k;
      const b = d - breed;
      index.push(b - 1, d - 1, b, b, d - 1, d);
    });
  }
  const geo = new THREE.BufferGeometry();
  geo.setAttribute('position', new THREE.Float32BufferAttribute(p, 3));
  geo.setAttribute('normal', new THREE.Float32BufferAttribute(n, 3));
  geo.setAttribute('uv', new THREE.Float32BufferAttribute(uv, 2));
  geo.setAttribute('nat', new THREE.Float32BufferAttribute(natheid, 1));
  geo.setIndex(index);
  return geo;
}

const FILM_VERTEX = /* glsl */ `
#include <common>
#include <logdepthbuf_pars_vertex>
attribute float nat;
varying vec2 vUv;
varying vec3 vPlek;
varying vec3 vNormaal;
varying float vNat;
void main() {
  vUv = uv;
  vNat = nat;
  vNormaal = normal;
  vPlek = position;
  gl_Position = projectionMatrix * viewMatrix * vec4(position, 1.0);
  #include <logdepthbuf_vertex>
}`;

/** What is mirrored is worked out from the theme: no picture of the surroundings, and no lights. */
const FILM_PIXEL = /* glsl */ `
#include <common>
#include <logdepthbuf_pars_fragment>
uniform sampler2D uMasker;
uniform vec3 uLand;
uniform vec3 uLaag;
uniform vec3 uMidden;
uniform vec3 uTop;
uniform float uRand;
uniform vec2 uMist;
uniform float uTijd;
varying vec2 vUv;
varying vec3 vPlek;
varying vec3 vNormaal;
varying float vNat;
#ifdef KRINGEN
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
  float plas = smoothstep(0.62, 0.95, texture2D(uMasker, vUv).r);
  vec3 n = normalize(vNormaal);
  #ifdef KRINGEN
  float dichtbij = 1.0 - smoothstep(10.0, 28.0, ver);
  if (dichtbij > 0.0) {
    vec2 golf = kring(vPlek.xz * 1.7, uTijd * 1.9) + kring(vPlek.zx * 2.3 + 7.3, uTijd * 2.3);
    n.xz += golf * dichtbij * mix(0.05, 0.16, plas);
    n = normalize(n);
  }
  #endif
  vec3 terug = reflect(kijk, n);
  float hoog = max(0.0, terug.y);
  vec3 lucht = mix(uLaag, uMidden, smoothstep(0.0, 0.12, hoog));
  lucht = mix(lucht, uTop, smoothstep(0.12, 0.6, hoog));
  // Rough wet asphalt smears what stands beside the road; a puddle mirrors it.
  float zacht = mix(0.9, 0.35, plas) * uRand;
  lucht = mix(uLand, lucht, smoothstep(uRand - zacht, uRand + zacht, hoog));
  float schuin = pow(1.0 - clamp(dot(-kijk, n), 0.0, 1.0), 3.0);
  float spiegel = (0.04 + 0.96 * schuin) * mix(0.45, 1.0, plas);
  float donker = mix(0.3, 0.5, plas);
  float zicht = vNat * (1.0 - smoothstep(uMist.x, uMist.y, ver));
  gl_FragColor = vec4(lucht, 1.0);
  #include <tonemapping_fragment>
  #include <colorspace_fragment>
  gl_FragColor = vec4(gl_FragColor.rgb * spiegel, 1.0 - (1.0 - donker) * (1.0 - spiegel)) * zicht;
}`;

const kleur = (k: Vec3): THREE.Color => new THREE.Color(...k);

/** How high what stands beside the road reaches in its mirror (sine of the angle). */
const RAND_LAND = 0.07;
const RAND_STAD = 0.3;

/** A dark film of water over the asphalt, in which the sky shines. */
function maakNatteWeg(groep: THREE.Object3D, path: TrackPath, theme: Theme): void {
  const stad = huidigLandschap?.bioom === 'stad';
  const uTijd = { value: 0 };
  const rijk = kwaliteit() === 'hoog' || kwaliteit() === 'ultra';
  const film = new THREE.Mesh(
    filmVorm(path),
    new THREE.ShaderMaterial({
      uniforms: {
        uMasker: { value: plassenTextuur() },
        uLand: { value: kleur(mixc(mulc(theme.fogCol, 0.5), mulc(theme.grass[0], 0.4), 0.5)) },
        uLaag: { value: kleur(theme.skyBot) },
        uMidden: { value: kleur(theme.skyMid) },
        uTop: { value: kleur(theme.skyTop) },
        uRand: { value: stad ? RAND_STAD : RAND_LAND },
        uMist: { value: new THREE.Vector2(theme.fogNear ?? 160, theme.fogFar ?? 900) },
        uTijd,
      },
      defines: rijk ? { KRINGEN: '' } : {},
      vertexShader: FILM_VERTEX,
      fragmentShader: FILM_PIXEL,
      transparent: true,
      premultipliedAlpha: true,
      depthWrite: false,
      polygonOffset: true,
      polygonOffsetFactor: -2,
      polygonOffsetUnits: -2,
    }),
  );
  // Below the shadows of the cars, the light of their lamps and the marks of their tyres.
  film.renderOrder = -0.5;
  film.frustumCulled = false;
  groep.add(film);
  if (rijk) decorAnim.push((t) => (uTijd.value = t % 3600));
}

/** Sides of the box of rain around the camera, and how far its middle lies above it (m). */
const DOOS = [50, 28, 50] as const;
const DOOS_OP = 5;
/** Fall of a drop, and its drift toward +x (m/s). */
const VAL = 24;
const DRIFT = 3;
/** A streak is what a drop passes in this time (s), as the eye sees it from a moving car. */
const BELICHTING = 0.0375;
/** Faster than this is a camera that jumps, not one that drives (m/s). */
const SNELSTE = 130;

const DRUPPEL_VERTEX = /* glsl */ `
#include <common>
#include <logdepthbuf_pars_vertex>
attribute vec3 hoek; // side of the streak, end of the streak, speed of the drop
uniform vec3 uOog;
uniform vec3 uVeeg;
uniform float uTijd;
uniform float uPixel;
uniform vec4 uDak;
uniform vec3 uDakMaat;
varying vec2 vStreep;
varying float vZicht;
void main() {
  vec3 doos = vec3(${DOOS.map((v) => v.toFixed(1)).join(', ')});
  vec3 hoekpunt = uOog + vec3(0.0, ${DOOS_OP.toFixed(1)}, 0.0) - 0.5 * doos;
  vec3 val = vec3(${DRIFT.toFixed(1)}, -${VAL.toFixed(1)} * hoek.z, 0.0);
  vec3 p = hoekpunt + mod(position * doos + val * uTijd - hoekpunt, doos);
  vec3 q = p - val * ${BELICHTING} + uVeeg;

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
  vec2 d = p.xz - uDak.xy;
  vec2 onder = abs(vec2(dot(d, uDak.zw), dot(d, vec2(-uDak.w, uDak.z))));
  if (all(lessThan(onder, uDakMaat.xy)) && p.y < uDakMaat.z) gl_Position = vec4(0.0, 0.0, 2.0, 1.0);
  #include <logdepthbuf_vertex>
}`;

const DRUPPEL_PIXEL = /* glsl */ `
#include <common>
#include <logdepthbuf_pars_fragment>
uniform vec3 uKleur;
uniform float uSterkte;
varying vec2 vStreep;
varying float vZicht;
void main() {
  #include <logdepthbuf_fragment>
  float rand = (1.0 - vStreep.x * vStreep.x) * (1.0 - smoothstep(0.6, 1.0, vStreep.y));
  gl_FragColor = vec4(uKleur, uSterkte * rand * vZicht);
  #include <colorspace_fragment>
}`;

/** A bridge deck as a roof: its middle and direction on the map, half sizes and height (m). */
interface Dak {
  plek: THREE.Vector4;
  maat: THREE.Vector3;
}

/** Every stretch of road that passes over another. */
export function bruggenAlsDak(path: TrackPath): Dak[] {
  const { samples: s } = path;
  const onder = bruggen(path);
  const daken: Dak[] = [];
  const n = s.length;
  for (let i = 0; i < n; i++) {
    if (onder[i] === null || onder[kring(i - 1, n)] !== null) continue;
    let eind = i;
    while (eind - i < n && onder[(eind + 1) % n] !== null) eind++;
    const a = s[i];
    const b = s[eind % n];
    const dx = b.x - a.x;
    const dz = b.z - a.z;
    const lang = Math.hypot(dx, dz);
    const [cx, cz] = lang > 0 ? [dx / lang, dz / lang] : [-a.right[2], a.right[0]];
    daken.push({
      plek: new THREE.Vector4((a.x + b.x) / 2, (a.z + b.z) / 2, cx, cz),
      maat: new THREE.Vector3(lang / 2 + 4, BERM, Math.min(a.y, b.y)),
    });
  }
  return daken;
}

function druppelVorm(aantal: number): THREE.BufferGeometry {
  const r = rng(55);
  const plek = new Float32Array(aantal * 12);
  const hoek = new Float32Array(aantal * 12);
  const index = new Uint16Array(aantal * 6);
  for (let k = 0; k < aantal; k++) {
    const x = r();
    const y = r();
    const z = r();
    const f = 0.75 + r() * 0.5;
    for (let h = 0; h < 4; h++) {
      plek.set([x, y, z], 12 * k + 3 * h);
      hoek.set([h % 2 ? 1 : -1, h >> 1, f], 12 * k + 3 * h);
    }
    index.set([4 * k, 4 * k + 1, 4 * k + 2, 4 * k + 2, 4 * k + 1, 4 * k + 3], 6 * k);
  }
  const geo = new THREE.BufferGeometry();
  geo.setAttribute('position', new THREE.BufferAttribute(plek, 3));
  geo.setAttribute('hoek', new THREE.BufferAttribute(hoek, 3));
  geo.setIndex(new THREE.BufferAttribute(index, 1));
  return geo;
}

/** Rain that falls around the camera, wherever it goes. The graphics card moves the drops. */
function maakDruppels(e: Engine, groep: THREE.Object3D, path: TrackPath, theme: Theme): void {
  const nacht = theme.naam === 'nacht';
  const oog = new THREE.Vector3().copy(e.camera.position);
  const veeg = new THREE.Vector3();
  const daken = bruggenAlsDak(path);
  const uniforms = {
    uOog: { value: oog },
    uVeeg: { value: veeg },
    uTijd: { value: 0 },
    uPixel: { value: 0.001 },
    uDak: { value: daken[0]?.plek ?? new THREE.Vector4(0, 0, 1, 0) },
    uDakMaat: { value: daken[0]?.maat ?? new THREE.Vector3() },
    uKleur: { value: new THREE.Color(nacht ? '#8090b0' : '#c4ced8') },
    uSterkte: { value: nacht ? 0.5 : 0.62 },
  };
  const regen = new THREE.Mesh(
    druppelVorm(kwaliteit() === 'laag' ? 700 : 1800),
    new THREE.ShaderMaterial({
      uniforms,
      vertexShader: DRUPPEL_VERTEX,
      fragmentShader: DRUPPEL_PIXEL,
      transparent: true,
      depthWrite: false,
      side: THREE.DoubleSide,
    }),
  );
  regen.frustumCulled = false;
  regen.renderOrder = 3;
  groep.add(regen);

  const nieuw = new THREE.Vector3();
  let vorige = 0;
  decorAnim.push((t) => {
    const dt = vorige ? Math.min(0.05, t - vorige) : 0;
    vorige = t;
    uniforms.uTijd.value += dt;
    const { position, projectionMatrix } = e.camera;
    // The picture's own speed, smoothed: frames don't last equally long.
    if (dt > 0.001) {
      nieuw.subVectors(position, oog).divideScalar(dt);
      if (nieuw.lengthSq() < SNELSTE * SNELSTE) veeg.lerp(nieuw.multiplyScalar(BELICHTING), 0.25);
    }
    oog.copy(position);
    uniforms.uPixel.value = 0.9 / (projectionMatrix.elements[5] * Math.max(1, e._lastH));
    let dichtst = Number.POSITIVE_INFINITY;
    for (const { plek, maat } of daken) {
      const d = (plek.x - oog.x) ** 2 + (plek.y - oog.z) ** 2;
      if (d >= dichtst) continue;
      dichtst = d;
      uniforms.uDak.value = plek;
      uniforms.uDakMaat.value = maat;
    }
  });
}

/** Falling rain over a road that is wet, unless told otherwise; the theme is the rainy one. */
export function maakRegen(
  e: Engine,
  groep: THREE.Object3D,
  path: TrackPath,
  theme: Theme,
  wetRoad = true,
): void {
  if (wetRoad) maakNatteWeg(groep, path, theme);
  maakDruppels(e, groep, path, theme);
}
