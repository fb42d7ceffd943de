/**
 * Fireworks above a stunt track: a few bursts that are used over and over, all in one draw. The card works
 * out where each spark is.
 */
import * as THREE from 'three';
import type { Vec3 } from '../../core/base/math';
import { decorAnim } from '../../core/picture/engine';
import { gloeiKaart } from '../../core/shapes/canvas';

const BURSTS = 6;
const SPARKS = 160;
/** Each spark draws a tail of so many points. */
const TAIL = 8;
/** Seconds that a burst lives, and between two of one salvo. */
const LIVES = 2;
const APART = 0.22;
const COLOURS = ['#ff3b6b', '#ffc21a', '#19c2ff', '#3ddc5a', '#a855f7', '#ffffff'];

/** Where each burst is, with its age (s), and its colour with its size. */
const places = Array.from({ length: BURSTS }, () => new THREE.Vector4(0, 0, 0, -99));
const tints = Array.from({ length: BURSTS }, () => new THREE.Vector4(1, 1, 1, 1));
const began = places.map(() => -99);

let fired = 0;

const now = (): number => performance.now() / 1000;

const HEAD = /* glsl */ `
uniform vec4 places[${BURSTS}];
uniform vec4 tints[${BURSTS}];
attribute vec2 nr;
varying vec4 vTint;
varying float vHot;
`;

/** A tail is where its spark was a moment ago. The first point of a burst is its flash. */
const FLIGHT = /* glsl */ `
vec4 place = places[int(nr.x)];
vec4 look = tints[int(nr.x)];
float age = place.w;
float left = age < 0.0 ? 0.0 : max(0.0, 1.0 - age / ${LIVES.toFixed(1)});
float was = max(0.0, age - 0.035 * nr.y);
bool flash = nr.y < 0.0;
transformed *= 13.0 * look.w * (1.0 - exp(-3.0 * was));
transformed += place.xyz - vec3(0.0, flash ? 0.0 : 4.0 * was * was, 0.0);
float thin = 1.0 - max(0.0, nr.y) / ${TAIL.toFixed(1)};
float glitter = 0.8 + 0.2 * sin(40.0 * age + 17.0 * position.x + 29.0 * position.z);
vHot = flash ? -1.0 : thin * exp(-9.0 * age);
vTint = vec4(look.rgb, flash ? max(0.0, 1.0 - 5.0 * age) * ceil(left) : sqrt(left) * thin * glitter);
float big = (flash ? 11.0 * look.w : sqrt(look.w) * (0.3 + 0.7 * thin)) * ceil(left);
`;

/** Light with a white core, which also covers a bright sky; the flash is softer. */
const LIGHT = /* glsl */ `
float core = diffuseColor.a;
bool flash = vHot < 0.0;
float white = flash ? smoothstep(0.2, 0.8, core) : 0.4 * smoothstep(0.75, 1.0, core) + vHot;
diffuseColor.rgb = mix(vTint.rgb, vec3(1.0), min(1.0, white));
diffuseColor.a = (flash ? core * core : smoothstep(0.05, 0.5, core)) * vTint.a;
`;

function sparks(): THREE.PointsMaterial {
  const m = new THREE.PointsMaterial({
    size: 2.2,
    map: gloeiKaart(),
    transparent: true,
    // Light that is only added would not show before a bright sky.
    depthWrite: false,
    toneMapped: false,
    fog: false,
  });
  m.onBeforeCompile = (shader) => {
    Object.assign(shader.uniforms, { places: { value: places }, tints: { value: tints } });
    shader.vertexShader = shader.vertexShader
      .replace('#include <common>', `#include <common>${HEAD}`)
      .replace('#include <begin_vertex>', `#include <begin_vertex>${FLIGHT}`)
      .replace('gl_PointSize = size;', 'gl_PointSize = size * big;');
    shader.fragmentShader = shader.fragmentShader
      .replace('#include <common>', '#include <common>\nvarying vec4 vTint;\nvarying float vHot;')
      .replace('#include <map_particle_fragment>', `#include <map_particle_fragment>${LIGHT}`);
  };
  m.customProgramCacheKey = () => 'bursts';
  return m;
}

/** Ways of all sparks, with the number of their burst and of the point in their tail. */
function ways(): THREE.BufferGeometry {
  const way: number[] = [];
  const nr: number[] = [];
  for (let burst = 0; burst < BURSTS; burst++) {
    way.push(0, 0, 0);
    nr.push(burst, -1);
    for (let i = 0; i < SPARKS; i++) {
      const y = 2 * Math.random() - 1;
      const a = 2 * Math.PI * Math.random();
      const fast = 0.6 + 0.4 * Math.random();
      const flat = fast * Math.sqrt(1 - y * y);
      for (let k = 0; k < TAIL; k++) {
        way.push(flat * Math.cos(a), fast * y, flat * Math.sin(a));
        nr.push(burst, k);
      }
    }
  }
  const geo = new THREE.BufferGeometry();
  geo.setAttribute('position', new THREE.Float32BufferAttribute(way, 3));
  geo.setAttribute('nr', new THREE.Float32BufferAttribute(nr, 2));
  return geo;
}

/** Made with the race, so that the first burst finds its shader ready. */
export function makeBursts(group: THREE.Object3D): void {
  const cloud = new THREE.Points(ways(), sparks());
  cloud.frustumCulled = false;
  cloud.visible = false;
  // Nobody measures the world by it.
  cloud.userData.joined = true;
  group.add(cloud);
  began.fill(-99);
  fired = 0;
  decorAnim.push(function fireworks() {
    const t = now();
    cloud.visible = false;
    for (const [k, place] of places.entries()) {
      place.w = t - began[k];
      if (place.w >= 0 && place.w <= LIVES) cloud.visible = true;
    }
  });
}

const colour = new THREE.Color();

/** Fires one burst at a place, so many seconds from now; `size` 1 is 26 m wide. */
export function burst([x, y, z]: Vec3, look: string, size = 1, wait = 0): void {
  const next = fired++ % BURSTS;
  began[next] = now() + wait;
  places[next].set(x, y, z, -1);
  colour.set(look);
  tints[next].set(colour.r, colour.g, colour.b, size);
}

/** Fires a salvo above a place of the road, in these colours or in any. */
export function s3Knal(
  { p, u }: { p: Vec3; u: Vec3 },
  count: number,
  colours: readonly string[] = [],
): void {
  for (let k = 0; k < count; k++) {
    const beside = (): number => 24 * (Math.random() - 0.5);
    const [x, z] = [p[0] + beside() + 12 * u[0], p[2] + beside() + 12 * u[2]];
    const any = COLOURS[(k + Math.floor(COLOURS.length * Math.random())) % COLOURS.length];
    burst([x, p[1] + 12 + 6 * Math.random(), z], colours[k] ?? any, 1, APART * k);
  }
}
