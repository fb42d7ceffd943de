/** What an assembled car consists of. */
import type * as THREE from 'three';
import type { Vec3 } from '../../core/base/math';

/** One wheel hub of a car type, in the car frame: +x left, y up from the ground, +z forward (m). */
export interface WheelMount {
  x: number;
  y: number;
  z: number;
  /** true on the steered axle */
  front: boolean;
  /** wheel radius is 0.42 x schaal; absent counts as 1 */
  schaal?: number;
}

export interface CarModelWheel {
  /** at the hub; steering turns it, the brake hangs here */
  pivot: THREE.Group;
  /** the turning wheel; rolls about x */
  spin: THREE.Group;
  front: boolean;
  /** brake-disc material, glows when hot */
  schijf: THREE.Material;
}

/** The complete car, as every screen shows it. */
export interface CarModel {
  body: THREE.Mesh;
  wielen: CarModelWheel[];
  /** one handle for the glow of all brake discs */
  schijfMat: { emissiveIntensity: number };
  /** how far the body can still come down over its wheels (m); absent where nothing covers them */
  room?: number;
  /** the ends of its exhausts (m); absent where they aren't known */
  pijpen?: readonly Vec3[];
}

/** What shows near and far, and which of the two shows now. */
export interface WheelLod {
  ver: boolean;
  limits: { far: number; near: number };
  /** the detailed body: what hangs below it may still show */
  body?: THREE.Object3D;
  hi: THREE.Object3D[];
  lo: THREE.Object3D[];
  /** the car in one draw: first its triangles for far away, then those for farther still */
  farCar?: THREE.Mesh;
  split?: number;
}

/** What one sees of a car in a race. The devil mode puts another in its place. */
export interface RaceModel extends CarModel {
  /** the glows behind its brake lamps */
  remlichten: THREE.Sprite[];
  /** 0..1, on a car that gets dirty */
  mud?: { value: number };
  /** its plainer builds, from its first drawn frame on */
  lod?: WheelLod;
  /** size of the body (m) */
  lengte: number;
  breedte: number;
}
