/** Smoke, steam and sparks: points that move in their shader, all of a kind in one draw. */
import * as THREE from 'three';
import { rng } from '../../core/base/noise';
import { decorAnim } from '../../core/picture/engine';
import { zachteGloed } from '../../core/shapes/canvas';

/** Along one ellipse over the circuit flies every plane, so many radians behind another. */
export const FLIGHT = { speed: 0.35, behind: 0.25, high: 95, sway: 18 };

/**
 * How each kind moves: `f` is the part of its life that a point has lived, `s` four numbers between
 * 0 and 1 of its own, `nr` its source. It sets where the point is, `fade` and `grow`.
 */
const MOTIONS = {
  volcano: /* glsl */ `
    float f = fract(0.05 * uTime + s.x);
    float out_ = 10.0 + 90.0 * f;
    transformed += vec3(cos(6.28 * s.y) * out_ + 120.0 * f, 380.0 * f, sin(6.28 * s.y) * out_);
    fade = min(1.0, 9.0 * f) * (1.0 - f);
    grow = 0.5 + 1.3 * f;`,
  flare: /* glsl */ `
    float f = fract(0.25 * uTime + s.x);
    float out_ = 0.4 + 3.5 * f;
    transformed += vec3(cos(6.28 * s.y) * out_ + 6.0 * f, 0.4 + 22.0 * f, sin(6.28 * s.y) * out_);
    fade = min(1.0, 8.0 * f) * (1.0 - f);
    grow = 0.5 + 1.6 * f;`,
  geyser: /* glsl */ `
    float turn = fract(0.12 * uTime + 0.276 * nr);
    float force = turn < 0.25 ? sin(turn * 12.566) : 0.0;
    float f = fract(0.8 * uTime + s.x);
    float out_ = 0.6 + 3.2 * f * s.z;
    transformed += vec3(cos(6.28 * s.y) * out_, 0.5 + 38.0 * force * f, sin(6.28 * s.y) * out_);
    fade = min(1.0, 3.0 * force) * (1.0 - 0.75 * f);
    grow = 0.7 + f;`,
  burst: /* glsl */ `
    float f = fract(0.35 * uTime + 0.595 * nr);
    float up = 2.0 * s.x - 1.0;
    float level = sqrt(1.0 - up * up);
    transformed += vec3(level * cos(6.28 * s.y), up, level * sin(6.28 * s.y)) * 38.0 * f;
    transformed.y += 95.0 - 30.0 * f * f;
    fade = max(0.0, 1.0 - 1.15 * f);`,
  trail: /* glsl */ `
    float age = 2.2 * s.x;
    float a = ${FLIGHT.speed} * (uTime - age) + ${FLIGHT.behind} * nr;
    transformed.x += cos(a) * uReach.x;
    transformed.y += sin(0.9 * (uTime - age) + nr) * ${FLIGHT.sway.toFixed(1)} - 2.0 * age;
    transformed.z += sin(a) * uReach.y;
    fade = 1.0 - s.x;
    grow = 0.6 + 1.4 * s.x;`,
} as const;

export interface Cloud {
  /** its sources */
  at: readonly { x: number; y: number; z: number }[];
  /** by source, in turn */
  colours: readonly THREE.ColorRepresentation[];
  /** points of each source */
  count: number;
  size: number;
  opacity: number;
  /** half the width of the planes' ellipse, in x and z (m) */
  reach?: readonly [number, number];
}

export function placeCloud(
  group: THREE.Object3D,
  kind: keyof typeof MOTIONS,
  { at, colours, count, size, opacity, reach = [0, 0] }: Cloud,
): void {
  if (at.length === 0) return;
  const r = rng(7 * at.length + count);
  const places: number[] = [];
  const seeds: number[] = [];
  const paint: number[] = [];
  at.forEach(({ x, y, z }, nr) => {
    const colour = new THREE.Color(colours[nr % colours.length]);
    for (let k = 0; k < count; k++) {
      places.push(x, y, z);
      seeds.push((k + r()) / count, r(), r(), nr);
      paint.push(colour.r, colour.g, colour.b);
    }
  });
  const shape = new THREE.BufferGeometry();
  shape.setAttribute('position', new THREE.Float32BufferAttribute(places, 3));
  shape.setAttribute('seed', new THREE.Float32BufferAttribute(seeds, 4));
  shape.setAttribute('color', new THREE.Float32BufferAttribute(paint, 3));
  const material = new THREE.PointsMaterial({
    map: zachteGloed(),
    size,
    opacity,
    vertexColors: true,
    transparent: true,
    depthWrite: false,
  });
  const time = { value: 0 };
  material.onBeforeCompile = (shader) => {
    shader.uniforms.uTime = time;
    shader.uniforms.uReach = { value: new THREE.Vector2(...reach) };
    shader.vertexShader = shader.vertexShader
      .replace(
        '#include <common>',
        `#include <common>
attribute vec4 seed;
uniform float uTime;
uniform vec2 uReach;
varying float vFade;`,
      )
      .replace(
        '#include <begin_vertex>',
        `#include <begin_vertex>
float fade = 1.0;
float grow = 1.0;
{
  vec3 s = seed.xyz;
  float nr = seed.w;
  ${MOTIONS[kind]}
}
vFade = fade;`,
      )
      .replace('gl_PointSize = size;', 'gl_PointSize = size * grow;');
    shader.fragmentShader = shader.fragmentShader
      .replace('#include <common>', '#include <common>\nvarying float vFade;')
      .replace('#include <color_fragment>', '#include <color_fragment>\ndiffuseColor.a *= vFade;');
  };
  material.customProgramCacheKey = () => `cloud ${kind}`;
  const points = new THREE.Points(shape, material);
  points.frustumCulled = false;
  group.add(points);
  decorAnim.push(function drift(t) {
    time.value = t;
  });
}
