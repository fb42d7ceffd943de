/** Draws cars and their wheels simply while they are far away. */
import * as THREE from 'three';
import type { Vec3 } from '../../core/base/math';
import { kwaliteit, type QualityLevel } from '../../core/base/quality';
import { engine } from '../../core/picture/engine';
import { shareMaterial } from '../../core/shapes/release';
import { pack, plainer } from '../../core/shapes/simplify';
import { BADGES } from '../badges/badges';
import { type LathePoint, lathe } from '../base/lathe';
import type { RaceModel, WheelLod } from '../base/types';
import { WHEEL_R } from './mounts';

/** From `far` on a car's wheels are drawn simply, until it comes nearer than `near` (m). */
const SWITCH_AT: Readonly<Record<QualityLevel, { far: number; near: number }>> = {
  // touch devices start with it
  laag: { far: 15, near: 13 },
  middel: { far: 24, near: 21 },
  hoog: { far: 30, near: 26 },
  ultra: { far: 30, near: 26 },
};

/** From here on a car is a few pixels wide (m), and its wheels get plainer by so much (m). */
const TINY_FROM = { laag: 32, middel: 45, hoog: 75, ultra: 90 } as const;
const TINY_OFF = 0.06;

/** Decals smaller than this go together with the detailed wheels (radius, m). */
const SMALL_DECAL = 0.2;

const FAR_WHEEL = 'wiel van ver';
/** What burns is seen from afar. */
export const FIRE = 'fire';

const RUBBER: Vec3 = [0.012, 0.012, 0.013];

let material: THREE.Material | undefined;

/**
 * A wheel as it looks from afar: dark rubber around a disc in the colour of the rim. One draw; it
 * stays hidden until `wielLod` asks for it.
 */
export function makeFarWheel(hw: number, rimR: number, rimColour: string): THREE.Mesh {
  const r = WHEEL_R - 0.03;
  const line: LathePoint[] = [
    [0.001, -hw + 0.03],
    [r, -hw],
    [WHEEL_R, -hw + 0.03],
    [WHEEL_R, hw - 0.03],
    [r, hw],
    [rimR, hw],
    [rimR, hw - 0.03],
    [0.001, hw - 0.05],
  ];
  const geo = lathe(line, 12);
  // Between the spokes it is dark.
  const rim = new THREE.Color(rimColour).multiplyScalar(0.55).toArray();
  const colour = new Float32Array(3 * geo.attributes.position.count);
  for (let i = 0; i < geo.attributes.position.count; i++) {
    colour.set(i % line.length >= line.length - 2 ? rim : RUBBER, 3 * i);
  }
  geo.setAttribute('color', new THREE.BufferAttribute(colour, 3));
  material ??= shareMaterial(
    new THREE.MeshStandardMaterial({
      vertexColors: true,
      roughness: 0.8,
      metalness: 0.1,
      side: THREE.DoubleSide,
    }),
  );
  const mesh = new THREE.Mesh(geo, material);
  mesh.name = FAR_WHEEL;
  mesh.visible = false;
  return mesh;
}

export interface LodCar {
  group?: THREE.Object3D;
  model?: RaceModel;
}

/**
 * A body with its wheels in one draw: fewer triangles, and the wheels stand still. All of it is there
 * twice, plain and plainer; `split` is where the second begins in the index.
 */
function makeFarCar(
  body: THREE.Mesh<THREE.BufferGeometry>,
  wheels: readonly THREE.Mesh[],
): { farCar: THREE.Mesh; split: number } | null {
  const bodies: unknown = body.geometry.userData.far;
  if (!Array.isArray(bodies)) return null;
  const names = ['position', 'normal', 'color', 'lak', 'soort'];
  body.updateWorldMatrix(true, false);
  const back = body.matrixWorld.clone().invert();
  const parts = bodies.flatMap((index: Uint32Array, nr) => [
    { geo: pack(body.geometry, index, names), matrix: new THREE.Matrix4(), nr },
    ...wheels.map((wheel) => {
      wheel.updateWorldMatrix(true, false);
      const geo = nr === 0 ? wheel.geometry : plainer(wheel.geometry, TINY_OFF);
      return { geo, matrix: back.clone().multiply(wheel.matrixWorld), nr };
    }),
  ]);
  const values = names.map((): number[] => []);
  const triangles: number[] = [];
  const v = new THREE.Vector3();
  let split = 0;
  for (const { geo, matrix, nr: step } of parts) {
    if (step === 0) split += geo.index?.count ?? 0;
    const from = values[0].length / 3;
    const { count } = geo.attributes.position;
    for (const [nr, name] of names.entries()) {
      const a = geo.attributes[name];
      for (let k = 0; k < count; k++) {
        if (nr > 2) values[nr].push(a ? a.getX(k) : 0);
        else {
          v.fromBufferAttribute(a, k);
          if (nr === 0) v.applyMatrix4(matrix);
          else if (nr === 1) v.transformDirection(matrix);
          values[nr].push(v.x, v.y, v.z);
        }
      }
    }
    for (const k of geo.index?.array ?? []) triangles.push(from + k);
  }
  const geo = new THREE.BufferGeometry();
  for (const [nr, name] of names.entries())
    geo.setAttribute(name, new THREE.Float32BufferAttribute(values[nr], nr > 2 ? 1 : 3));
  geo.setIndex(triangles);
  geo.computeBoundingSphere();
  const farCar = new THREE.Mesh(geo, body.material);
  farCar.receiveShadow = true;
  farCar.visible = false;
  return { farCar, split };
}

function bouwWielLod({ body, wielen }: RaceModel): WheelLod {
  const lod: WheelLod = { ver: false, limits: SWITCH_AT[kwaliteit()], hi: [], lo: [] };
  const wheels: THREE.Mesh[] = [];
  for (const { spin } of wielen) {
    const far = spin.getObjectByName(FAR_WHEEL);
    if (far instanceof THREE.Mesh) wheels.push(far);
  }
  const made = wheels.length > 0 && makeFarCar(body, wheels);
  if (made) {
    Object.assign(lod, made, { body });
    lod.lo.push(made.farCar);
    lod.hi.push(...wielen.map(({ pivot }) => pivot));
    for (const o of body.children)
      if (o instanceof THREE.Mesh && o.visible && o.name !== FIRE) lod.hi.push(o);
    body.add(made.farCar);
    return lod;
  }
  lod.lo.push(...wheels);
  for (const { pivot, spin } of wielen) {
    const far = spin.getObjectByName(FAR_WHEEL);
    for (const o of [...spin.children, ...pivot.children])
      if (far && o !== far && o !== spin) lod.hi.push(o);
  }
  for (const o of body.children) {
    if (!(o instanceof THREE.Mesh) || !o.visible) continue;
    const geo: THREE.BufferGeometry = o.geometry;
    if (!geo.boundingSphere) geo.computeBoundingSphere();
    if (o.name === BADGES || (geo.boundingSphere?.radius ?? 1) < SMALL_DECAL) lod.hi.push(o);
  }
  return lod;
}

/** The lens of a race at rest: half its angle upward (rad), on a picture so wide by its height. */
const RACE_LENS = { half: (29 * Math.PI) / 180, aspect: 1.78 };

/** How far off a car looks (m): a lens longer than that of a race brings it nearer. */
function looksAway(
  { position, fov, aspect }: THREE.PerspectiveCamera,
  car: THREE.Object3D,
): number {
  // A race on a wider screen shows less above and below, and is no nearer.
  const wide = Math.max(1, aspect / RACE_LENS.aspect);
  const lens = (wide * Math.tan((fov * Math.PI) / 360)) / Math.tan(RACE_LENS.half);
  return position.distanceTo(car.position) * Math.min(1, lens);
}

/** Per frame and car: detailed wheels near the camera, simple ones far from it. */
export function wielLod({ group, model }: LodCar): void {
  if (!group || !model || !engine) return;
  model.lod ??= bouwWielLod(model);
  const { lod } = model;
  if (!lod.lo.length) return;
  const distance = looksAway(engine.camera, group);
  const far = distance > (lod.ver ? lod.limits.near : lod.limits.far);
  if (far !== lod.ver) showAs(lod, far);
  if (!far || !lod.farCar || !lod.split) return;
  if (distance > TINY_FROM[kwaliteit()]) lod.farCar.geometry.setDrawRange(lod.split, Infinity);
  else lod.farCar.geometry.setDrawRange(0, lod.split);
}

function showAs(lod: WheelLod, far: boolean): void {
  lod.ver = far;
  for (const o of lod.hi) o.visible = !far;
  for (const o of lod.lo) o.visible = far;
  if (lod.body) {
    if (far) lod.body.layers.disableAll();
    else lod.body.layers.set(0);
  }
}

/** Shows a car in detail until its distance is looked at again. */
export function showNear({ lod }: RaceModel): void {
  if (lod?.ver) showAs(lod, false);
}

/** Shows a car plainly for a small picture, and tells whether it wasn't already. */
export function showFar({ lod }: RaceModel): boolean {
  if (!lod || lod.ver || lod.lo.length === 0) return false;
  showAs(lod, true);
  if (lod.farCar && lod.split) lod.farCar.geometry.setDrawRange(0, lod.split);
  return true;
}
