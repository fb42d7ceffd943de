/**
 * A burst of paper that shoots up, spreads and flutters down. The card works out where each piece is,
 * so a burst costs one draw and nothing else.
 */
import * as THREE from 'three';
import { isTouchDevice } from '../../core/base/device';
import { decorAnim } from '../../core/picture/engine';

const PIECES = 1100;
const PIECES_PHONE = 500;
/** A burst lasts so long, and at its end the pieces shrink away (s). */
const LASTS = 6;
const SHRINKS = 0.7;
/** Side of a piece (m). */
const SIZE = 0.45;
const COLOURS = [
  [1, 0.2, 0.3],
  [1, 0.85, 0.1],
  [0.2, 0.8, 0.3],
  [0.2, 0.5, 1],
  [1, 1, 1],
  [1, 0.4, 0.9],
];

/** Throws the paper up from a point (m); a burst that is still in the air begins anew there. */
export type Confetti = (x: number, y: number, z: number) => void;

const HEAD = /* glsl */ `
uniform float age;
uniform float shrink;
attribute vec3 speed;
attribute float nr;
varying float vTurn;
varying float vTilt;
`;

/** Gravity, the air that slows what flies sideways, and the steady fall of paper. */
const FLIGHT = /* glsl */ `
float slowed = (1.0 - exp(-0.9 * age)) / 0.9;
float falls = (speed.y + 3.0) / 9.0;
float rising = min(age, falls);
transformed += vec3(speed.x, 0.0, speed.z) * slowed;
transformed.y += speed.y * rising - 4.5 * rising * rising - 3.0 * (age - rising);
transformed.x += 0.5 * sin(3.0 * age + nr);
transformed.y += 0.2 * sin(6.0 * age + nr);
vTurn = 4.0 * age * sin(nr) + nr;
vTilt = cos(9.0 * age + 2.0 * nr);`;

/** Each point is a strip of paper that tumbles. */
const PAPER = /* glsl */ `
vec2 q = gl_PointCoord - 0.5;
q = mat2(cos(vTurn), sin(vTurn), -sin(vTurn), cos(vTurn)) * q;
if (abs(q.x) > 0.42 || abs(q.y) > 0.05 + 0.22 * abs(vTilt)) discard;
diffuseColor.rgb *= 0.75 + 0.35 * vTilt;`;

/** Pieces grow smaller toward the camera (m), which drives through them: one could fill the picture. */
const NEARBY = 'gl_PointSize = size * shrink * smoothstep(2.0, 7.0, -mvPosition.z);';

function paper(age: { value: number }, shrink: { value: number }): THREE.PointsMaterial {
  const m = new THREE.PointsMaterial({ size: 2 * SIZE, vertexColors: true, toneMapped: false });
  m.onBeforeCompile = (shader) => {
    Object.assign(shader.uniforms, { age, shrink });
    shader.vertexShader = shader.vertexShader
      .replace('#include <common>', `#include <common>${HEAD}`)
      .replace('#include <begin_vertex>', `#include <begin_vertex>${FLIGHT}`)
      .replace('gl_PointSize = size;', NEARBY);
    shader.fragmentShader = shader.fragmentShader
      .replace('#include <common>', '#include <common>\nvarying float vTurn;\nvarying float vTilt;')
      .replace('#include <color_fragment>', `#include <color_fragment>${PAPER}`);
  };
  m.customProgramCacheKey = () => 'confetti';
  return m;
}

/** Paper for one burst at a time; it lies ready in the group and is seen only while it flies. */
export function gk218Confetti(group: THREE.Object3D): Confetti {
  const count = isTouchDevice() ? PIECES_PHONE : PIECES;
  const place: number[] = [];
  const speed: number[] = [];
  const colour: number[] = [];
  const spread = () => 6 * (Math.random() - 0.5);
  for (let i = 0; i < count; i++) {
    const a = 2 * Math.PI * Math.random();
    const out = 0.5 * (6 + 14 * Math.random());
    place.push(spread(), 3 * Math.random(), spread());
    speed.push(out * Math.cos(a), 12 + 16 * Math.random(), out * Math.sin(a));
    colour.push(...COLOURS[i % COLOURS.length]);
  }
  const numbers = Array.from({ length: count }, (_, i) => i);
  const geo = new THREE.BufferGeometry();
  geo.setAttribute('position', new THREE.Float32BufferAttribute(place, 3));
  geo.setAttribute('speed', new THREE.Float32BufferAttribute(speed, 3));
  geo.setAttribute('color', new THREE.Float32BufferAttribute(colour, 3));
  geo.setAttribute('nr', new THREE.Float32BufferAttribute(numbers, 1));
  // All that a burst ever reaches.
  geo.boundingSphere = new THREE.Sphere(new THREE.Vector3(0, 18, 0), 36);
  const age = { value: LASTS };
  const shrink = { value: 1 };
  const cloud = new THREE.Points(geo, paper(age, shrink));
  cloud.visible = false;
  // Nobody measures the world by it.
  cloud.userData.joined = true;
  group.add(cloud);
  let began = -1;
  decorAnim.push(function confetti(t) {
    if (!cloud.visible) return;
    if (began < 0) began = t;
    age.value = t - began;
    shrink.value = Math.min(1, (LASTS - age.value) / SHRINKS);
    if (age.value >= LASTS) cloud.visible = false;
  });
  return (x, y, z) => {
    cloud.position.set(x, y, z);
    cloud.visible = true;
    age.value = 0;
    shrink.value = 1;
    began = -1;
  };
}
