import * as THREE from 'three';
import { canvasTex, straal } from '../core/canvas';
import { rng } from '../core/noise';
import type { Landscape } from './types';

/** Curtains of northern light: distance (m), height (m), start (rad), length (rad). */
const GORDIJNEN = [
  [1500, 420, 0.2, 2.2],
  [1700, 520, 1.5, 1.8],
  [1350, 360, 3.4, 1.6],
] as const;
const GORDIJN_HOOG = 340;

const LICHT_VERTEX = /* glsl */ `
#include <common>
#include <logdepthbuf_pars_vertex>
uniform float uTijd;
varying vec2 vUv;
void main() {
  vUv = uv;
  vec3 p = position;
  p.y += 40.0 * uv.y * sin(9.0 * uv.x + 0.4 * uTijd);
  gl_Position = projectionMatrix * modelViewMatrix * vec4(p, 1.0);
  #include <logdepthbuf_vertex>
}
`;

const LICHT_PIXEL = /* glsl */ `
#include <common>
#include <logdepthbuf_pars_fragment>
uniform float uTijd;
varying vec2 vUv;
float lot(float x) { return fract(sin(127.1 * x) * 43758.5); }
float ruis(float x) {
  float f = fract(x);
  return mix(lot(floor(x)), lot(floor(x) + 1.0), f * f * (3.0 - 2.0 * f));
}
void main() {
  #include <logdepthbuf_fragment>
  float x = 60.0 * vUv.x + 0.6 * uTijd;
  float a = 0.55 + 0.45 * ruis(x) * ruis(0.37 * x + 4.0);
  a *= smoothstep(0.0, 0.18, vUv.y) * (1.0 - smoothstep(0.35, 1.0, vUv.y));
  a *= smoothstep(0.0, 0.12, vUv.x) * (1.0 - smoothstep(0.88, 1.0, vUv.x));
  a *= 0.6 + 0.4 * sin(0.3 * uTijd + 5.0 * vUv.x);
  vec3 kleur = mix(vec3(0.15, 1.0, 0.55), vec3(0.6, 0.25, 1.0), smoothstep(0.35, 0.95, vUv.y));
  gl_FragColor = vec4(0.55 * kleur * a, a);
}
`;

/** Three curtains of northern light high over the horizon. */
export function maakNoorderlicht(groep: THREE.Object3D, L: Landscape): void {
  const uTijd = { value: 0 };
  const mat = new THREE.ShaderMaterial({
    uniforms: { uTijd },
    vertexShader: LICHT_VERTEX,
    fragmentShader: LICHT_PIXEL,
    transparent: true,
    blending: THREE.AdditiveBlending,
    side: THREE.DoubleSide,
    depthWrite: false,
    fog: false,
  });
  // Behind the mountains, as high in the sky as the table says.
  const schaal = Math.max(1, ((L.horizonMax ?? 0) + 60) / 1350);
  for (const [R, H, a0, boog] of GORDIJNEN) {
    const geo = new THREE.PlaneGeometry(1, 1, 160, 1);
    const { position, uv } = geo.attributes;
    for (let k = 0; k < position.count; k++) {
      const u = uv.getX(k);
      const a = a0 + u * boog;
      const r = schaal * (R + 90 * Math.sin(7 * u + a0));
      const y = L.minY + schaal * (H + GORDIJN_HOOG * uv.getY(k));
      position.setXYZ(k, L.cx + r * Math.cos(a), y, L.cz + r * Math.sin(a));
    }
    const doek = new THREE.Mesh(geo, mat);
    doek.frustumCulled = false;
    // Before the stars, behind the clouds.
    doek.renderOrder = -1.2;
    doek.onBeforeRender = () => {
      uTijd.value = performance.now() / 1000;
    };
    groep.add(doek);
  }
}

const VLOKKEN = 1800;
/** Half the sides of the box of snow around the camera, and how far its middle lies above it (m). */
const DOOS = 60;
const DOOS_HOOG = 30;
const DOOS_OP = 15;

/** The value moved by whole boxes to within `b` of `c`. */
function inDoos(v: number, c: number, b: number): number {
  const rest = (v - c + b) % (2 * b);
  return c - b + (rest < 0 ? rest + 2 * b : rest);
}

/** Lets all flakes fall for `dt` seconds and keeps them around the camera. `nu` is in milliseconds. */
export function valSneeuw(
  plek: Float32Array,
  x: number,
  y: number,
  z: number,
  dt: number,
  nu: number,
): void {
  for (let i = 0, o = 0; o < plek.length; i++, o += 3) {
    plek[o] = inDoos(plek[o] + 0.8 * dt * Math.sin(nu / 900 + i), x, DOOS);
    plek[o + 1] = inDoos(plek[o + 1] - dt * (2.2 + 0.25 * (i % 7)), y + DOOS_OP, DOOS_HOOG);
    plek[o + 2] = inDoos(plek[o + 2], z, DOOS);
  }
}

/** Snow that falls around the camera, wherever it goes. */
export function maakSneeuwval(groep: THREE.Object3D): void {
  const r = rng(77);
  const plek = new Float32Array(VLOKKEN * 3);
  for (let o = 0; o < plek.length; o += 3) {
    plek[o] = 120 * (r() - 0.5);
    plek[o + 1] = 60 * r();
    plek[o + 2] = 120 * (r() - 0.5);
  }
  const geo = new THREE.BufferGeometry();
  const attr = new THREE.BufferAttribute(plek, 3);
  geo.setAttribute('position', attr);
  const vlok = canvasTex(32, 32, (ctx) =>
    straal(ctx, 32, 0, [
      [0, 'rgba(255,255,255,1)'],
      [1, 'rgba(255,255,255,0)'],
    ]),
  );
  const sneeuw = new THREE.Points(
    geo,
    new THREE.PointsMaterial({
      size: 0.35,
      map: vlok,
      transparent: true,
      opacity: 0.9,
      depthWrite: false,
    }),
  );
  sneeuw.frustumCulled = false;
  let vorige = performance.now();
  sneeuw.onBeforeRender = (_r, _s, camera) => {
    const nu = performance.now();
    const { x, y, z } = camera.position;
    valSneeuw(plek, x, y, z, Math.min(0.05, (nu - vorige) / 1000), nu);
    vorige = nu;
    attr.needsUpdate = true;
  };
  groep.add(sneeuw);
}

const MEER = 512;

/** A frozen lake: pale ice with drifts, dark clear spots and cracks. Repeats over the sea plane. */
export function ijsMeerTextuur(): THREE.Texture {
  const tex = canvasTex(MEER, MEER, (ctx) => {
    const r = rng(303);
    ctx.fillStyle = '#bcd3ea';
    ctx.fillRect(0, 0, MEER, MEER);
    for (let k = 0; k < 70; k++) {
      const x = MEER * r();
      const y = MEER * r();
      const s = 20 + 70 * r();
      const kleur = r() < 0.5 ? 'rgba(250,252,255,0.75)' : 'rgba(120,160,200,0.45)';
      // Nine times, so that what sticks out on one side comes in on the other.
      for (const dx of [-MEER, 0, MEER]) {
        for (const dy of [-MEER, 0, MEER]) {
          const g = ctx.createRadialGradient(x + dx, y + dy, 0, x + dx, y + dy, s);
          g.addColorStop(0, kleur);
          g.addColorStop(1, kleur.replace(/[\d.]+\)$/, '0)'));
          ctx.fillStyle = g;
          ctx.fillRect(x + dx - s, y + dy - s, 2 * s, 2 * s);
        }
      }
    }
    ctx.strokeStyle = 'rgba(255,255,255,0.7)';
    ctx.lineWidth = 1.2;
    for (let k = 0; k < 26; k++) {
      let x = MEER * r();
      let y = MEER * r();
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
