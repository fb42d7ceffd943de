/**
 * Fireworks: a few bursts that are used over and over, all in one draw. The card works out where each spark
 * is. Those above a stunt track answer what the player does; others have bursts of their own.
 */
import * as THREE from 'three';
import type { Vec3 } from '../../core/base/math';
import { decorAnim } from '../../core/picture/engine';
import { gloeiKaart } from '../../core/shapes/canvas';

/** How bursts fly that are drawn together. */
interface Flight {
  /** bursts that can be seen at once, and the sparks of each */
  count: number;
  sparks: number;
  /** how long a burst lives (s), how soon its sparks slow down, and how they fall */
  lives: number;
  slows: number;
  falls: number;
  /** size of a spark in a burst of size 1 (m), and time between two points of its tail (s) */
  size: number;
  tail: number;
}

const ABOVE_TRACK: Flight = {
  ...{ count: 6, sparks: 160, lives: 2, slows: 3, falls: 4 },
  ...{ size: 2.2, tail: 0.035 },
};
/** Each spark draws a tail of so many points. */
const TAIL = 8;
/** Seconds between two bursts of one salvo. */
const APART = 0.22;
const COLOURS = ['#ff3b6b', '#ffc21a', '#19c2ff', '#3ddc5a', '#a855f7', '#ffffff'];

export interface Bursts extends Flight {
  /** where each is, with its age (s) */
  places: THREE.Vector4[];
  /** its colour, with its size */
  tints: THREE.Vector4[];
  /** page time at which it goes off (s) */
  from: number[];
}

export const burstsOf = (flight: Flight): Bursts => {
  const each = <T>(make: () => T): T[] => Array.from({ length: flight.count }, make);
  return {
    ...flight,
    places: each(() => new THREE.Vector4(0, 0, 0, -99)),
    tints: each(() => new THREE.Vector4(1, 1, 1, 1)),
    from: each(() => -99),
  };
};

const aboveTrack = burstsOf(ABOVE_TRACK);
let fired = 0;

const now = (): number => performance.now() / 1000;

const head = ({ count }: Flight): string => /* glsl */ `
uniform vec4 places[${count}];
uniform vec4 tints[${count}];
attribute vec2 nr;
varying vec4 vTint;
varying float vHot;
`;

/** A tail is where its spark was a moment ago. The first point of a burst is its flash. */
const flown = ({ lives, slows, falls, tail }: Flight): string => /* glsl */ `
vec4 place = places[int(nr.x)];
vec4 look = tints[int(nr.x)];
float age = place.w;
float left = age < 0.0 ? 0.0 : max(0.0, 1.0 - age / ${lives.toFixed(1)});
float was = max(0.0, age - ${tail.toFixed(3)} * nr.y);
bool flash = nr.y < 0.0;
transformed *= 13.0 * look.w * (1.0 - exp(-${slows.toFixed(1)} * was));
transformed += place.xyz - vec3(0.0, flash ? 0.0 : ${falls.toFixed(1)} * was * was, 0.0);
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

function light(bursts: Bursts): THREE.PointsMaterial {
  const { places, tints, size } = bursts;
  const m = new THREE.PointsMaterial({
    size,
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
      .replace('#include <common>', `#include <common>${head(bursts)}`)
      .replace('#include <begin_vertex>', `#include <begin_vertex>${flown(bursts)}`)
      .replace('gl_PointSize = size;', 'gl_PointSize = size * big;');
    shader.fragmentShader = shader.fragmentShader
      .replace('#include <common>', '#include <common>\nvarying vec4 vTint;\nvarying float vHot;')
      .replace('#include <map_particle_fragment>', `#include <map_particle_fragment>${LIGHT}`);
  };
  m.customProgramCacheKey = () => `bursts ${head(bursts)} ${flown(bursts)}`;
  return m;
}

/** Ways of all sparks, with the number of their burst and of the point in their tail. */
function ways({ count, sparks }: Flight): THREE.BufferGeometry {
  const way: number[] = [];
  const nr: number[] = [];
  for (let burst = 0; burst < count; burst++) {
    way.push(0, 0, 0);
    nr.push(burst, -1);
    for (let i = 0; i < sparks; i++) {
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

/** Draws bursts in a group, as long as its race lasts. */
export function showBursts(group: THREE.Object3D, bursts: Bursts): void {
  const cloud = new THREE.Points(ways(bursts), light(bursts));
  cloud.frustumCulled = false;
  cloud.visible = false;
  // Nobody measures the world by it.
  cloud.userData.joined = true;
  group.add(cloud);
  decorAnim.push(function fireworks() {
    const t = now();
    cloud.visible = false;
    for (const [k, place] of bursts.places.entries()) {
      place.w = t - bursts.from[k];
      if (place.w >= 0 && place.w <= bursts.lives) cloud.visible = true;
    }
  });
}

/** Made with the race, so that the first burst finds its shader ready. */
export function makeBursts(group: THREE.Object3D): void {
  aboveTrack.from.fill(-99);
  fired = 0;
  showBursts(group, aboveTrack);
}

const colour = new THREE.Color();

/** Fires one of the bursts at a place, so many seconds from now; `size` 1 is 26 m wide. */
export function fireBurst(
  { places, tints, from }: Bursts,
  nr: number,
  [x, y, z]: Vec3,
  look: string,
  size: number,
  wait: number,
): void {
  from[nr] = now() + wait;
  places[nr].set(x, y, z, -1);
  colour.set(look);
  tints[nr].set(colour.r, colour.g, colour.b, size);
}

/** Fires the next one above the track. */
export const burst = (at: Vec3, look: string, size = 1, wait = 0): void =>
  fireBurst(aboveTrack, fired++ % aboveTrack.count, at, look, size, wait);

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
