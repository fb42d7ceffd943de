/** Thin films over the asphalt of a lap, such as water or wear: their shape and how they are drawn. */
import * as THREE from 'three';
import { KERB_W, ROAD_HALF } from './circuits';
import { longPieces, ON_ROAD, pointsAt } from './longpieces';
import { crossLines, isClosed } from './roadtables';
import type { TrackPath } from './types';

/** Metres of road over which a film's picture goes once from end to end. */
export const FILM_LENGTH = 26;
/** Half way to the edge the asphalt has corners too (m): there the film is surely above it. */
const SEAM = 3.6;
/**
 * Across the road: offset (m), height above it (m) and strength. A film ends softly on the kerb. In a
 * steep bend the road is twisted: with fewer points between its edges the film would sink into it.
 */
const FILM = [
  [-ROAD_HALF - 0.6 * KERB_W, 0.06, 0],
  [-ROAD_HALF, 0.03, 1],
  [-SEAM, 0.03, 1],
  [0, 0.03, 1],
  [SEAM, 0.03, 1],
  [ROAD_HALF, 0.03, 1],
  [ROAD_HALF + 0.6 * KERB_W, 0.06, 0],
] as const;

/** A skin over the asphalt: `nat` fades it out over the kerb, `uv` runs along the lap. */
export function filmGeometry(path: TrackPath): THREE.BufferGeometry {
  const { samples: s } = path;
  const round = isClosed(path);
  const lines = crossLines(s, round);
  const width = FILM.length;
  const p: number[] = [];
  const n: number[] = [];
  const uv: number[] = [];
  const strength: number[] = [];
  const left: number[] = [];
  const index: number[] = [];
  const points = lines.map((line) =>
    pointsAt(
      line,
      [-ROAD_HALF, ROAD_HALF].map((o) => [o, 0]),
    ),
  );
  const pieces = longPieces(points, [0, round ? s.length : s.length - 1], ON_ROAD);
  const rows = [0, ...pieces.map(([, end]) => end)];
  let distance = 0;
  for (const [row, i] of rows.entries()) {
    const { x, y, z, right, steepness: slope } = lines[i % s.length];
    if (row > 0) {
      const previous = lines[rows[row - 1]];
      distance += Math.hypot(x - previous.x, z - previous.z);
    }
    const long = Math.hypot(slope, 1);
    FILM.forEach(([o, height, strong], k) => {
      p.push(x + right[0] * o, y + height, z + right[2] * o);
      n.push((slope * right[2]) / long, 1 / long, (-slope * right[0]) / long);
      uv.push(o / (2 * ROAD_HALF) + 0.5, distance / FILM_LENGTH);
      strength.push(strong);
      left.push(right[0], right[2]);
      if (row === 0 || k === 0) return;
      const d = row * width + k;
      const b = d - width;
      index.push(b - 1, d - 1, b, b, d - 1, d);
    });
  }
  const geo = new THREE.BufferGeometry();
  geo.setAttribute('position', new THREE.Float32BufferAttribute(p, 3));
  geo.setAttribute('normal', new THREE.Float32BufferAttribute(n, 3));
  geo.setAttribute('uv', new THREE.Float32BufferAttribute(uv, 2));
  geo.setAttribute('nat', new THREE.Float32BufferAttribute(strength, 1));
  geo.setAttribute('links', new THREE.Float32BufferAttribute(left, 2));
  geo.setIndex(index);
  return geo;
}

const VERTEX = /* glsl */ `
#include <common>
#include <logdepthbuf_pars_vertex>
attribute float nat;
attribute vec2 links;
varying vec2 vLinks;
varying vec2 vUv;
varying vec3 vPlek;
varying vec3 vNormaal;
varying float vNat;
void main() {
  vUv = uv;
  vNat = nat;
  vLinks = links;
  vNormaal = normal;
  vPlek = position;
  gl_Position = projectionMatrix * viewMatrix * vec4(position, 1.0);
  #include <logdepthbuf_vertex>
}`;

/** Lays a film over the road; `look` has its fragment shader, which is handed all that varies here. */
export function layFilm(
  group: THREE.Object3D,
  shape: THREE.BufferGeometry,
  look: THREE.ShaderMaterialParameters,
): void {
  const film = new THREE.Mesh(
    shape,
    new THREE.ShaderMaterial({
      vertexShader: VERTEX,
      transparent: true,
      depthWrite: false,
      polygonOffset: true,
      polygonOffsetFactor: -2,
      polygonOffsetUnits: -2,
      ...look,
    }),
  );
  // Below the shadows of the cars, the light of their lamps and the marks of their tyres.
  film.renderOrder = -0.5;
  film.frustumCulled = false;
  group.add(film);
}
