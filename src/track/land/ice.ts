/** Northern lights, falling snow and the frozen lake. */
import * as THREE from 'three';
import { rng } from '../../core/base/noise';
import { canvasTex, radialFill } from '../../core/shapes/canvas';
import type { Landscape } from '../model/types';

/** Curtains of northern light: distance (m), height (m), start (rad), length (rad). */
const CURTAINS = [
  [1500, 420, 0.2, 2.2],
  [1700, 520, 1.5, 1.8],
  [1350, 360, 3.4, 1.6],
] as const;
const CURTAIN_HEIGHT = 340;

const AURORA_VERTEX = /* glsl */ `
#include <common>
#include <logdepthbuf_pars_vertex>
uniform float uTime;
varying vec2 vUv;
void main() {
  vUv = uv;
  vec3 p = position;
  p.y += 40.0 * uv.y * sin(9.0 * uv.x + 0.4 * uTime);
  gl_Position = projectionMatrix * modelViewMatrix * vec4(p, 1.0);
  // Parts of a curtain hang farther off than the camera sees.
  gl_Position.z = min(gl_Position.z, 0.9999 * gl_Position.w);
  #include <logdepthbuf_vertex>
}
`;

const AURORA_FRAGMENT = /* glsl */ `
#include <common>
#include <logdepthbuf_pars_fragment>
uniform float uTime;
varying vec2 vUv;
float lot(float x) { return fract(sin(127.1 * x) * 43758.5); }
float ruis(float x) {
  float f = fract(x);
  return mix(lot(floor(x)), lot(floor(x) + 1.0), f * f * (3.0 - 2.0 * f));
}
void main() {
  #include <logdepthbuf_fragment>
  float x = 60.0 * vUv.x + 0.6 * uTime;
  float a = 0.55 + 0.45 * ruis(x) * ruis(0.37 * x + 4.0);
  a *= smoothstep(0.0, 0.18, vUv.y) * (1.0 - smoothstep(0.35, 1.0, vUv.y));
  a *= smoothstep(0.0, 0.12, vUv.x) * (1.0 - smoothstep(0.88, 1.0, vUv.x));
  a *= 0.6 + 0.4 * sin(0.3 * uTime + 5.0 * vUv.x);
  vec3 kleur = mix(vec3(0.15, 1.0, 0.55), vec3(0.6, 0.25, 1.0), smoothstep(0.35, 0.95, vUv.y));
  gl_FragColor = vec4(0.55 * kleur * a, a);
}
`;

/** Three curtains of northern light high over the horizon. */
export function maakNoorderlicht(group: THREE.Object3D, L: Landscape): void {
  const uTime = { value: 0 };
  const mat = new THREE.ShaderMaterial({
    uniforms: { uTime },
    vertexShader: AURORA_VERTEX,
    fragmentShader: AURORA_FRAGMENT,
    transparent: true,
    blending: THREE.AdditiveBlending,
    side: THREE.DoubleSide,
    depthWrite: false,
    fog: false,
  });
  // Behind the mountains, as high in the sky as the table says.
  const scale = Math.max(1, ((L.horizonMax ?? 0) + 60) / 1350);
  for (const [R, H, a0, arc] of CURTAINS) {
    const geo = new THREE.PlaneGeometry(1, 1, 160, 1);
    const { position, uv } = geo.attributes;
    for (let k = 0; k < position.count; k++) {
      const u = uv.getX(k);
      const a = a0 + u * arc;
      const r = scale * (R + 90 * Math.sin(7 * u + a0));
      const y = L.minY + scale * (H + CURTAIN_HEIGHT * uv.getY(k));
      position.setXYZ(k, L.cx + r * Math.cos(a), y, L.cz + r * Math.sin(a));
    }
    const canvas = new THREE.Mesh(geo, mat);
    canvas.frustumCulled = false;
    // Before the stars, behind the clouds.
    canvas.renderOrder = -1.2;
    canvas.onBeforeRender = () => {
      uTime.value = performance.now() / 1000;
    };
    group.add(canvas);
  }
}

const FLAKES = 1800;
/** Half the sides of the box of snow around the camera, and how far its middle lies above it (m). */
const BOX_SIZE = 60;
const BOX_HEIGHT = 30;
const BOX_RAISED = 15;

/** The value moved by whole boxes to within `b` of `c`. */
function wrapInBox(v: number, c: number, b: number): number {
  const rest = (v - c + b) % (2 * b);
  return c - b + (rest < 0 ? rest + 2 * b : rest);
}

/** Lets all flakes fall for `dt` seconds and keeps them around the camera. `now` is in milliseconds. */
export function fallSnow(
  place: Float32Array,
  x: number,
  y: number,
  z: number,
  dt: number,
  now: number,
): void {
  for (let i = 0, o = 0; o < place.length; i++, o += 3) {
    place[o] = wrapInBox(place[o] + 0.8 * dt * Math.sin(now / 900 + i), x, BOX_SIZE);
    place[o + 1] = wrapInBox(
      place[o + 1] - dt * (2.2 + 0.25 * (i % 7)),
      y + BOX_RAISED,
      BOX_HEIGHT,
    );
    place[o + 2] = wrapInBox(place[o + 2], z, BOX_SIZE);
  }
}

/** Snow that falls around the camera, wherever it goes. */
export function maakSneeuwval(group: THREE.Object3D): void {
  const r = rng(77);
  const place = new Float32Array(FLAKES * 3);
  for (let o = 0; o < place.length; o += 3) {
    place[o] = 120 * (r() - 0.5);
    place[o + 1] = 60 * r();
    place[o + 2] = 120 * (r() - 0.5);
  }
  const geo = new THREE.BufferGeometry();
  const attr = new THREE.BufferAttribute(place, 3);
  geo.setAttribute('position', attr);
  const flake = canvasTex(32, 32, (ctx) =>
    radialFill(ctx, 32, 0, [
      [0, 'rgba(255,255,255,1)'],
      [1, 'rgba(255,255,255,0)'],
    ]),
  );
  const snow = new THREE.Points(
    geo,
    new THREE.PointsMaterial({
      size: 0.35,
      map: flake,
      transparent: true,
      opacity: 0.9,
      depthWrite: false,
    }),
  );
  snow.frustumCulled = false;
  let previous = performance.now();
  snow.onBeforeRender = (_r, _s, camera) => {
    const now = performance.now();
    const { x, y, z } = camera.position;
    fallSnow(place, x, y, z, Math.min(0.05, (now - previous) / 1000), now);
    previous = now;
    attr.needsUpdate = true;
  };
  group.add(snow);
}

const LAKE_PX = 512;

/** A frozen lake: pale ice with drifts, dark clear spots and cracks. Repeats over the sea plane. */
export function ijsMeerTextuur(): THREE.Texture {
  const tex = canvasTex(LAKE_PX, LAKE_PX, (ctx) => {
    const r = rng(303);
    ctx.fillStyle = '#bcd3ea';
    ctx.fillRect(0, 0, LAKE_PX, LAKE_PX);
    for (let k = 0; k < 70; k++) {
      const x = LAKE_PX * r();
      const y = LAKE_PX * r();
      const s = 20 + 70 * r();
      const colour = r() < 0.5 ? 'rgba(250,252,255,0.75)' : 'rgba(120,160,200,0.45)';
      // Nine times, so that what sticks out on one side comes in on the other.
      for (const dx of [-LAKE_PX, 0, LAKE_PX]) {
        for (const dy of [-LAKE_PX, 0, LAKE_PX]) {
          const g = ctx.createRadialGradient(x + dx, y + dy, 0, x + dx, y + dy, s);
          g.addColorStop(0, colour);
          g.addColorStop(1, colour.replace(/[\d.]+\)$/, '0)'));
          ctx.fillStyle = g;
          ctx.fillRect(x + dx - s, y + dy - s, 2 * s, 2 * s);
        }
      }
    }
    ctx.strokeStyle = 'rgba(255,255,255,0.7)';
    ctx.lineWidth = 1.2;
    for (let k = 0; k < 26; k++) {
      let x = LAKE_PX * r();
      let y = LAKE_PX * r();
      let a = 6.28 * r();
      ctx.beginPath();
      ctx.moveTo(x, y);
      for (let s = 0; s < 9; s++) {
        a += 1.1 * (r() - 0.5);
        x += 14 * Math.cos(a);
        y += 14 * Math.sin(a);
        ctx.lineTo(x, y);
      }
      ctx.stroke();
    }
  });
  tex.wrapS = tex.wrapT = THREE.RepeatWrapping;
  tex.repeat.set(140, 140);
  return tex;
}
