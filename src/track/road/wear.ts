/**
 * What years of racing leave on dry asphalt: the tracks of tyres, sealed cracks, joints, mended
 * pieces and oil. One picture, laid along the whole lap at two lengths so that it never repeats.
 */
import * as THREE from 'three';
import { rng } from '../../core/base/noise';
import { canvasTex } from '../../core/shapes/canvas';
import { ROAD_HALF } from '../model/circuits';
import { FILM_LENGTH, filmGeometry, layFilm } from '../model/film';
import type { TrackPath } from '../model/types';

/** Texels across the road and along it, and how far one length of the picture reaches (m). */
const WIDE = 512;
const LONG = 1024;
const REACH = 46;
/** From here to there the wear fades: farther on it would only flicker (m). */
const FADE = [110, 260] as const;

const ACROSS = WIDE / (2 * ROAD_HALF);
const ALONG = LONG / REACH;
/** Between the tyres of one car, and the width of a tyre (m). */
const AXLE = 1.6;
const TYRE = 0.24;

type Draw = (ctx: CanvasRenderingContext2D) => void;

const grey = (strength: number): string => `rgba(255,255,255,${strength.toFixed(3)})`;

/** Where two tyres ran for some metres: it comes and goes softly. */
function tyreTracks(r: () => number, strength: number): Draw {
  const x = WIDE * (0.1 + 0.66 * r());
  const y = LONG * r();
  const long = ALONG * (9 + 28 * r());
  const drift = ACROSS * 0.9 * (r() - 0.5);
  const dark = strength * (0.4 + r());
  return (ctx) => {
    const g = ctx.createLinearGradient(0, y, 0, y + long);
    for (const [at, k] of [
      [0, 0],
      [0.3, 1],
      [0.75, 0.8],
      [1, 0],
    ])
      g.addColorStop(at, grey(dark * k));
    ctx.strokeStyle = g;
    for (const side of [0, AXLE * ACROSS]) {
      // A darker core within a soft rim.
      for (const wide of [1.6, 0.8]) {
        ctx.lineWidth = TYRE * ACROSS * wide;
        ctx.beginPath();
        ctx.moveTo(x + side, y);
        ctx.quadraticCurveTo(x + side, y + long / 2, x + side + drift, y + long);
        ctx.stroke();
      }
    }
  };
}

/** A crack that was filled with tar; it wanders along the road or across it. */
function sealedCrack(r: () => number): Draw {
  const points: [number, number][] = [[WIDE * (0.08 + 0.84 * r()), LONG * r()]];
  const way = r() < 0.6 ? Math.PI / 2 : 0;
  let off = 0;
  for (let k = 14 + Math.floor(26 * r()); k > 0; k--) {
    off = 0.7 * off + 1.5 * (r() - 0.5);
    const [x, y] = points[points.length - 1];
    points.push([x + 7 * Math.cos(way + off), y + 5 * Math.sin(way + off)]);
  }
  const wide = 1.1 + 1.1 * r();
  return (ctx) => {
    ctx.strokeStyle = grey(0.28);
    ctx.lineWidth = wide;
    ctx.beginPath();
    for (const [x, y] of points) ctx.lineTo(x, y);
    ctx.stroke();
  };
}

/** A piece that was cut out and laid anew: darker, with a sealed edge. */
function mendedPiece(r: () => number): Draw {
  const [w, h] = [ACROSS * (1.2 + 2.4 * r()), ALONG * (1.5 + 5 * r())];
  const [x, y] = [(WIDE - w) * r(), LONG * r()];
  return (ctx) => {
    ctx.fillStyle = grey(0.1);
    ctx.fillRect(x, y, w, h);
    ctx.strokeStyle = grey(0.2);
    ctx.lineWidth = 1.4;
    ctx.strokeRect(x, y, w, h);
  };
}

/** A soft spot of oil or dirt. */
function stain(r: () => number, size: number, strength: number): Draw {
  const [x, y] = [WIDE * r(), LONG * r()];
  const radius = size * (0.4 + r());
  return (ctx) => {
    const g = ctx.createRadialGradient(x, y, 0, x, y, radius);
    g.addColorStop(0, grey(strength));
    g.addColorStop(1, grey(0));
    ctx.fillStyle = g;
    ctx.fillRect(x - radius, y - radius, 2 * radius, 2 * radius);
  };
}

/** The joint between two strips that were laid side by side. */
const joint =
  (across: number): Draw =>
  (ctx) => {
    ctx.fillStyle = grey(0.2);
    ctx.fillRect(WIDE / 2 + across * ACROSS, 0, 1.6, LONG);
  };

let picture: THREE.Texture | undefined;

/** How dark each spot is; repeats along the road. */
function wearPicture(): THREE.Texture {
  if (picture) return picture;
  const r = rng(4127);
  const some = (count: number, make: (r: () => number) => Draw) =>
    Array.from({ length: count }, () => make(r));
  const marks: Draw[] = [
    ...some(22, (q) => stain(q, 95, 0.07)),
    ...some(3, mendedPiece),
    ...some(26, (q) => tyreTracks(q, 0.03)),
    ...some(5, (q) => tyreTracks(q, 0.08)),
    joint(3.1),
    ...some(4, sealedCrack),
    ...some(10, (q) => stain(q, 13, 0.16)),
  ];
  picture = canvasTex(WIDE, LONG, (ctx) => {
    ctx.fillStyle = '#000';
    ctx.fillRect(0, 0, WIDE, LONG);
    ctx.lineJoin = 'round';
    // Three times, so that what sticks out at one end comes in at the other.
    for (const shift of [-LONG, 0, LONG]) {
      ctx.setTransform(1, 0, 0, 1, 0, shift);
      for (const draw of marks) draw(ctx);
    }
  });
  picture.wrapT = THREE.RepeatWrapping;
  picture.anisotropy = 8;
  // Read as numbers, not as a colour.
  picture.colorSpace = THREE.NoColorSpace;
  return picture;
}

const FRAGMENT = /* glsl */ `
#include <common>
#include <logdepthbuf_pars_fragment>
uniform sampler2D uWear;
varying vec2 vUv;
varying vec3 vPlek;
varying float vNat;
void main() {
  #include <logdepthbuf_fragment>
  vec2 plaats = vec2(vUv.x, vUv.y * ${(FILM_LENGTH / REACH).toFixed(4)});
  float een = texture2D(uWear, plaats).r;
  float twee = texture2D(uWear, vec2(1.0 - plaats.x, 0.618 * plaats.y + 0.37)).r;
  float ver = smoothstep(${FADE[0].toFixed(1)}, ${FADE[1].toFixed(1)}, distance(vPlek, cameraPosition));
  gl_FragColor = vec4(vec3(0.0), (1.0 - (1.0 - een) * (1.0 - twee)) * vNat * (1.0 - ver));
}`;

/** Lays the wear over the asphalt of a lap. */
export const layWear = (group: THREE.Object3D, path: TrackPath): void =>
  layFilm(group, filmGeometry(path), {
    uniforms: { uWear: { value: wearPicture() } },
    fragmentShader: FRAGMENT,
  });
