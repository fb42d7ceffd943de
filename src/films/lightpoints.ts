/**
 * The maker's name out of points of light: they fly together from a loose ring, shimmer for a while,
 * and rise away. The recorded logo is filmed from this one.
 */
import * as THREE from 'three';
import { clamp, smooth01 } from '../core/base/math';
import { canvasTex, radialFill } from '../core/shapes/canvas';

const MAKER = 'P3lmora';
export const MAKER_FONT = '"Baloo 2"';
/** From the scattered points to the last glow (s). */
export const LIGHT_TIME = 6;
const BACKDROP = '#04060d';

/** The surface on which the name is written (px), how much of it the name takes, its letters. */
const SHEET = { w: 640, h: 140, most: 600 };
const LETTERS = { size: 112, least: 40, step: 6 };
/** Every so many-th pixel of a letter is a point. */
const EVERY = 3;
/** Width of the surface in the scene, and the camera's distance. */
const WIDTH = 9.6;
const AWAY = 9;
/** A picture narrower than this is seen from farther away. */
const ASPECT = 1.3;
/** The height of a picture whose points are as large as they are told (px). */
const HEIGHT = 640;
const SEED = 808;

interface Points {
  from: Float32Array;
  to: Float32Array;
  seeds: Float32Array;
}

/** The published 32-bit shift generator: the name scatters in the same way on every device. */
function shifts(seed: number): () => number {
  let s = seed;
  return () => {
    s = (s ^ (s << 13)) >>> 0;
    s = (s ^ (s >>> 17)) >>> 0;
    s = (s ^ (s << 5)) >>> 0;
    return s / 4294967296;
  };
}

/** Writes the name and takes its points. */
function sampleName(name: string): Points {
  const sheet = document.createElement('canvas');
  sheet.width = SHEET.w;
  sheet.height = SHEET.h;
  const ctx = sheet.getContext('2d', { willReadFrequently: true });
  if (!ctx) throw new Error('no 2D drawing surface');
  let { size } = LETTERS;
  const font = (): string => `900 ${size}px ${MAKER_FONT}, system-ui, sans-serif`;
  ctx.font = font();
  while (size > LETTERS.least && ctx.measureText(name).width > SHEET.most) {
    size -= LETTERS.step;
    ctx.font = font();
  }
  ctx.fillStyle = '#fff';
  ctx.textAlign = 'center';
  ctx.textBaseline = 'middle';
  ctx.fillText(name, SHEET.w / 2, SHEET.h / 2 + 4);
  const { data } = ctx.getImageData(0, 0, SHEET.w, SHEET.h);

  const random = shifts(SEED);
  const from: number[] = [];
  const to: number[] = [];
  const seeds: number[] = [];
  for (let y = 0; y < SHEET.h; y += EVERY)
    for (let x = 0; x < SHEET.w; x += EVERY) {
      if (data[4 * (y * SHEET.w + x) + 3] <= 128) continue;
      const a = 6.28 * random();
      const d = 4 + 6 * random();
      from.push(d * Math.cos(a), 0.6 * d * Math.sin(a) - 1, -2 + 4 * random());
      to.push(
        ((x - SHEET.w / 2) / SHEET.w) * WIDTH + 0.05 * (random() - 0.5),
        (-(y - SHEET.h / 2) / SHEET.w) * WIDTH + 0.05 * (random() - 0.5),
        0.1 * (random() - 0.5),
      );
      seeds.push(random());
    }
  return {
    from: new Float32Array(from),
    to: new Float32Array(to),
    seeds: new Float32Array(seeds),
  };
}

const VERTEX = `
attribute float seed;
uniform float uT;
uniform float uHeight;
varying vec3 light;
varying float shine;
void main() {
  vec4 at = modelViewMatrix * vec4(position, 1.0);
  shine = 0.55 + 0.45 * sin(uT * (3.0 + 4.0 * seed) + 40.0 * seed);
  light = mix(vec3(1.0, 0.9, 0.45), vec3(0.7, 1.0, 0.55), seed);
  gl_PointSize = (9.0 + 6.0 * seed) * 9.0 / -at.z * uHeight;
  gl_Position = projectionMatrix * at;
}`;
const FRAGMENT = `
uniform sampler2D map;
uniform float uFade;
varying vec3 light;
varying float shine;
void main() {
  vec4 glow = texture2D(map, gl_PointCoord);
  gl_FragColor = vec4(glow.rgb * light, glow.a) * shine * uFade;
}`;

export interface LightPoints {
  /** draws the name so long after its beginning (s) */
  draw: (t: number) => void;
  count: number;
  free: () => void;
}

/** Makes the points for a renderer; its letters have been loaded by then. */
export function makeLightPoints(r: THREE.WebGLRenderer, name = MAKER): LightPoints {
  const { from, to, seeds } = sampleName(name);
  const scene = new THREE.Scene();
  scene.background = new THREE.Color(BACKDROP);
  const camera = new THREE.PerspectiveCamera(45, 1, 0.1, 100);
  const map = canvasTex(64, 64, (ctx) =>
    radialFill(ctx, 64, 0, [
      [0, '#fff'],
      [0.25, 'rgba(255,240,170,0.9)'],
      [1, 'rgba(0,0,0,0)'],
    ]),
  );
  map.colorSpace = THREE.NoColorSpace;
  const uniforms = {
    map: { value: map },
    uT: { value: 0 },
    uFade: { value: 1 },
    uHeight: { value: 1 },
  };
  const material = new THREE.ShaderMaterial({
    uniforms,
    vertexShader: VERTEX,
    fragmentShader: FRAGMENT,
    transparent: true,
    depthWrite: false,
    depthTest: false,
    blending: THREE.AdditiveBlending,
  });
  const places = new THREE.BufferAttribute(from.slice(), 3).setUsage(THREE.DynamicDrawUsage);
  const geometry = new THREE.BufferGeometry();
  geometry.setAttribute('position', places);
  geometry.setAttribute('seed', new THREE.BufferAttribute(seeds, 1));
  const points = new THREE.Points(geometry, material);
  points.frustumCulled = false;
  scene.add(points);
  const size = new THREE.Vector2();

  const move = (t: number): void => {
    const now = places.array;
    for (let i = 0; i < seeds.length; i++) {
      const seed = seeds[i];
      const k = smooth01(0.5 + 0.8 * seed, 2.4 + 0.8 * seed, t);
      const sway = 0.35 * (1 - k) + 0.02;
      const beat = t * (1 + 2 * seed);
      for (let j = 0; j < 3; j++) {
        const at = 3 * i + j;
        now[at] = from[at] + (to[at] - from[at]) * k + sway * Math.sin(beat + i * (j + 1));
      }
      now[3 * i + 1] += smooth01(4.6 + 0.3 * seed, 5.6, t) * (2 + 3 * seed);
    }
    places.needsUpdate = true;
  };
  return {
    count: seeds.length,
    draw: (t) => {
      move(t);
      uniforms.uT.value = t;
      uniforms.uFade.value = 1 - clamp((t - 5) / 0.8, 0, 1);
      r.getDrawingBufferSize(size);
      // A large screen has larger points, or the name would fall apart.
      uniforms.uHeight.value = size.y / HEIGHT;
      camera.aspect = size.x / size.y;
      camera.position.z = Math.max(AWAY, (AWAY * ASPECT) / camera.aspect);
      camera.updateProjectionMatrix();
      r.render(scene, camera);
    },
    free: () => {
      geometry.dispose();
      material.dispose();
      map.dispose();
    },
  };
}
