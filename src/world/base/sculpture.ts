/** Puts the many shapes of a landmark together into two draws: what the sun lights, and what shines by itself. */
import * as THREE from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import type { Vec3 } from '../../core/base/math';
import type { Engine } from '../../core/picture/engine';
import type { MeshInstance } from '../../core/shapes/mesh';

export interface How {
  /** turned about x, y and z, in this order from the inside out (rad) */
  turn?: Vec3;
  size?: Vec3 | number;
  /** light of its own, as a share of its colour; from 1 on a lamp, below it a floodlit wall */
  glow?: number;
}

/** From where floodlight falls on walls. */
const KEY = new THREE.Vector3(0.4, 0.5, 0.75).normalize();

export class Sculpture {
  private readonly lit: THREE.BufferGeometry[] = [];
  private readonly shining: THREE.BufferGeometry[] = [];

  /** A shape with colours of its own keeps them. */
  add(
    shape: THREE.BufferGeometry,
    colour: THREE.ColorRepresentation,
    [x, y, z]: Readonly<Vec3> = [0, 0, 0],
    { turn = [0, 0, 0], size = 1, glow = 0 }: How = {},
  ): this {
    const g = shape.index ? shape.toNonIndexed() : shape.clone();
    shape.dispose();
    g.deleteAttribute('uv');
    const [sx, sy, sz] = typeof size === 'number' ? [size, size, size] : size;
    g.applyMatrix4(
      new THREE.Matrix4().compose(
        new THREE.Vector3(x, y, z),
        new THREE.Quaternion().setFromEuler(new THREE.Euler(...turn, 'ZYX')),
        new THREE.Vector3(sx, sy, sz),
      ),
    );
    const n = g.getAttribute('normal');
    const own = g.hasAttribute('color') ? g.getAttribute('color') : null;
    const paint = new THREE.Color(colour);
    const out = new THREE.Vector3();
    const colours = new Float32Array(3 * n.count);
    for (let k = 0; k < n.count; k++) {
      if (own) paint.fromBufferAttribute(own, k);
      const wall = glow > 0 && glow < 1 ? 0.62 + 0.38 * out.fromBufferAttribute(n, k).dot(KEY) : 1;
      const f = (glow || 1) * wall;
      colours.set([paint.r * f, paint.g * f, paint.b * f], 3 * k);
    }
    g.setAttribute('color', new THREE.BufferAttribute(colours, 3));
    (glow > 0 ? this.shining : this.lit).push(g);
    return this;
  }

  /** Adds a copy of another one, which stands at a spot of the world. */
  join(other: Sculpture, { x, y, z, rot = 0 }: MeshInstance): this {
    const there = new THREE.Matrix4().makeRotationY(rot).setPosition(x, y, z);
    this.lit.push(...other.lit.map((g) => g.clone().applyMatrix4(there)));
    this.shining.push(...other.shining.map((g) => g.clone().applyMatrix4(there)));
    return this;
  }

  /** All that the sun lights, as one shape for copies. */
  shape(): THREE.BufferGeometry {
    return mergeGeometries(this.lit);
  }

  /** Adds it to the world; its shapes stand around the point. */
  place(
    { material, zelfLicht }: Pick<Engine, 'material' | 'zelfLicht'>,
    group: THREE.Object3D,
    { x, y, z, rot = 0, scale = 1 }: MeshInstance,
    shadow = false,
  ): THREE.Group {
    const whole = new THREE.Group();
    whole.position.set(x, y, z);
    whole.rotation.y = rot;
    whole.scale.setScalar(scale);
    for (const [shapes, mat] of [
      [this.lit, material],
      [this.shining, zelfLicht],
    ] as const) {
      if (shapes.length === 0) continue;
      const mesh = new THREE.Mesh(mergeGeometries(shapes), mat);
      mesh.castShadow = shadow && mat === material;
      whole.add(mesh);
    }
    group.add(whole);
    return whole;
  }
}

/** A mountain from its outline of [radius, height], with folds; `colour` is told the angle, the height and how level it is. */
export function mountain(
  outline: readonly (readonly [number, number])[],
  around: number,
  fold: (a: number, y: number) => number,
  colour: (a: number, y: number, level: number) => Vec3,
): THREE.BufferGeometry {
  const shape = new THREE.LatheGeometry(
    outline.map(([r, y]) => new THREE.Vector2(r, y)),
    around,
  );
  const p = shape.getAttribute('position');
  for (let k = 0; k < p.count; k++) {
    const f = fold(Math.atan2(p.getZ(k), p.getX(k)), p.getY(k));
    p.setXYZ(k, p.getX(k) * f, p.getY(k), p.getZ(k) * f);
  }
  shape.computeVertexNormals();
  const n = shape.getAttribute('normal');
  const colours: number[] = [];
  for (let k = 0; k < p.count; k++)
    colours.push(...colour(Math.atan2(p.getZ(k), p.getX(k)), p.getY(k), n.getY(k)));
  shape.setAttribute('color', new THREE.Float32BufferAttribute(colours, 3));
  return shape;
}

export const box = (wide: number, high: number, deep: number): THREE.BufferGeometry =>
  new THREE.BoxGeometry(wide, high, deep);
export const drum = (
  top: number,
  foot: number,
  high: number,
  sides: number,
): THREE.BufferGeometry => new THREE.CylinderGeometry(top, foot, high, sides);
export const dome = (radius: number, around = 16, up = 6): THREE.BufferGeometry =>
  new THREE.SphereGeometry(radius, around, up, 0, 2 * Math.PI, 0, Math.PI / 2);

/** A bar from one point to another. */
export function bar(
  to: Sculpture,
  from: Vec3,
  end: Vec3,
  thick: number,
  colour: THREE.ColorRepresentation,
  glow = 0,
): void {
  const [a, b] = [new THREE.Vector3(...from), new THREE.Vector3(...end)];
  const way = b.clone().sub(a);
  const shape = new THREE.CylinderGeometry(thick, thick, way.length(), 4, 1, true);
  shape.applyQuaternion(
    new THREE.Quaternion().setFromUnitVectors(new THREE.Vector3(0, 1, 0), way.normalize()),
  );
  to.add(shape, colour, a.add(b).multiplyScalar(0.5).toArray(), { glow });
}
