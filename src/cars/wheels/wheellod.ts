/** Draws cars and their wheels simply while they are far away. */
import * as THREE from 'three';
import { engine } from '../../core/engine';
import type { Vec3 } from '../../core/math';
import { kwaliteit } from '../../core/quality';
import { shareMaterial } from '../../core/release';
import { pack } from '../../core/simplify';
import { BADGES } from '../badges/badges';
import { type LathePoint, lathe } from '../base/lathe';
import { WHEEL_R } from './mounts';

/** From `far` on a car's wheels are drawn simply, until it comes nearer than `near` (m). */
const SWITCH_AT = { far: 30, near: 26 };
/** On "laag", which touch devices start with. */
const SWITCH_AT_LOW = { far: 15, near: 13 };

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
  const geo = lathe(line, 16);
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

/** What shows near and far, and which of the two shows now. */
export interface WheelLod {
  ver: boolean;
  limits: typeof SWITCH_AT;
  /** the detailed body: what hangs below it may still show */
  body?: THREE.Object3D;
  hi: THREE.Object3D[];
  lo: THREE.Object3D[];
}

export interface LodCar {
  group?: THREE.Object3D;
  wheels?: readonly { pivot: THREE.Object3D; spin: THREE.Object3D }[];
  _lod?: WheelLod;
}

/** A body with its wheels in one draw: fewer triangles, and the wheels stand still. */
function makeFarCar(
  body: THREE.Mesh<THREE.BufferGeometry>,
  wheels: readonly THREE.Mesh[],
): THREE.Mesh | null {
  const index: unknown = body.geometry.userData.far;
  if (!(index instanceof Uint32Array)) return null;
  const names = ['position', 'normal', 'color', 'lak', 'soort'];
  const parts = [{ geo: pack(body.geometry, index, names), matrix: new THREE.Matrix4() }];
  body.updateWorldMatrix(true, false);
  const back = body.matrixWorld.clone().invert();
  for (const wheel of wheels) {
    wheel.updateWorldMatrix(true, false);
    parts.push({ geo: wheel.geometry, matrix: back.clone().multiply(wheel.matrixWorld) });
  }
  const values = names.map((): number[] => []);
  const triangles: number[] = [];
  const v = new THREE.Vector3();
  for (const { geo, matrix } of parts) {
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
  const far = new THREE.Mesh(geo, body.material);
  far.receiveShadow = true;
  far.visible = false;
  return far;
}

function bouwWielLod(auto: LodCar): WheelLod {
  const limits = kwaliteit() === 'laag' ? SWITCH_AT_LOW : SWITCH_AT;
  const lod: WheelLod = { ver: false, limits, hi: [], lo: [] };
  const wheels: THREE.Mesh[] = [];
  for (const { spin } of auto.wheels ?? []) {
    const far = spin.getObjectByName(FAR_WHEEL);
    if (far instanceof THREE.Mesh) wheels.push(far);
  }
  const body = auto.group?.children[0];
  const farCar = body instanceof THREE.Mesh && wheels.length > 0 && makeFarCar(body, wheels);
  if (farCar) {
    lod.body = body;
    lod.lo.push(farCar);
    lod.hi.push(...(auto.wheels ?? []).map(({ pivot }) => pivot));
    for (const o of body.children)
      if (o instanceof THREE.Mesh && o.visible && o.name !== FIRE) lod.hi.push(o);
    body.add(farCar);
    return lod;
  }
  lod.lo.push(...wheels);
  for (const { pivot, spin } of auto.wheels ?? []) {
    const far = spin.getObjectByName(FAR_WHEEL);
    for (const o of [...spin.children, ...pivot.children])
      if (far && o !== far && o !== spin) lod.hi.push(o);
  }
  for (const o of body?.children ?? []) {
    if (!(o instanceof THREE.Mesh) || !o.visible) continue;
    const geo: THREE.BufferGeometry = o.geometry;
    if (!geo.boundingSphere) geo.computeBoundingSphere();
    if (o.name === BADGES || (geo.boundingSphere?.radius ?? 1) < SMALL_DECAL) lod.hi.push(o);
  }
  return lod;
}

/** Per frame and car: detailed wheels near the camera, simple ones far from it. */
export function wielLod(auto: LodCar): void {
  if (!auto.group || !engine) return;
  auto._lod ??= bouwWielLod(auto);
  const lod = auto._lod;
  if (!lod.lo.length) return;
  const distance = engine.camera.position.distanceTo(auto.group.position);
  const far = distance > (lod.ver ? lod.limits.near : lod.limits.far);
  if (far !== lod.ver) showAs(lod, far);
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
export function showNear({ _lod }: LodCar): void {
  if (_lod?.ver) showAs(_lod, false);
}
