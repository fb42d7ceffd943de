/** Measures a loaded body, for whatever is put on it: the plate, wings, skirts, stickers. */
import * as THREE from 'three';
import type { CarShape } from '../body/bodygen';

/** A ray's answer serves every question within this (m). */
const GRID = 0.02;
/** How far outside the body a ray begins (m). */
const OUTSIDE = 2;

type Axis = 'x' | 'y' | 'z';

const shapes = new Map<string, CarShape>();

/** The shape of a scaled body, measured once for all that share its name. */
export function gfx2Vorm(name: string, geo: THREE.BufferGeometry): CarShape {
  let shape = shapes.get(name);
  if (!shape) shapes.set(name, (shape = measure(geo)));
  return shape;
}

function measure(geo: THREE.BufferGeometry): CarShape {
  geo.computeBoundingBox();
  const { min, max } = geo.boundingBox ?? new THREE.Box3();
  const height = max.y - min.y;
  const body = new THREE.Mesh(geo, new THREE.MeshBasicMaterial({ side: THREE.DoubleSide }));
  const ray = new THREE.Raycaster();
  const known = new Map<string, number>();
  /** Where a ray along an axis first meets the body; `miss` where it doesn't. */
  const look = (from: THREE.Vector3, axis: Axis, way: 1 | -1, miss: number): number => {
    const question = `${from.toArray().map((v) => Math.round(v / GRID))}${axis}${way}`;
    let answer = known.get(question);
    if (answer === undefined) {
      ray.set(from, new THREE.Vector3().setComponent('xyz'.indexOf(axis), way));
      answer = ray.intersectObject(body, false)[0]?.point[axis] ?? miss;
      known.set(question, answer);
    }
    return answer;
  };
  const at = (x: number, y: number, z: number) => new THREE.Vector3(x, y, z);
  const zijX = (y: number, z: number) => look(at(max.x + OUTSIDE, y, z), 'x', -1, 0.85 * max.x);
  const bovenY = (x: number, z: number) =>
    look(at(x, max.y + OUTSIDE, z), 'y', -1, min.y + 0.4 * height);
  return {
    z0: min.z,
    z1: max.z,
    zijX,
    bovenY,
    voorZ: (x, y) => look(at(x, y, max.z + OUTSIDE), 'z', -1, max.z),
    achterZ: (x, y) => look(at(x, y, min.z - OUTSIDE), 'z', 1, min.z),
    breed: (z) =>
      Math.max(0, ...[1, 2, 3, 4, 5, 6].map((k) => zijX(min.y + (height * k) / 8, z))) || max.x,
    gordel: () => min.y + 0.55 * height,
    dak: (z) => bovenY(0, z),
  };
}
