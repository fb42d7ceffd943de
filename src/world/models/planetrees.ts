/** Trees made of pictures: three upright planes through the trunk, for all that stand farther off. */
import * as THREE from 'three';
import { kwaliteit } from '../../core/base/quality';
import { instances } from '../../core/shapes/geometry';
import type { MeshInstance } from '../../core/shapes/mesh';
import { shareMaterial } from '../../core/shapes/release';
import { shareOut, softTint } from './copies';
import { lightBothSidesAlike } from './kit';
import { GFX2_BOMEN, pictureOf } from './library';

/** Squares of a plane, across and up: enough for the light to follow the crown's round shape. */
const ACROSS = 2;
const UP = 3;
const UP_LOW = 1;

const shapes = new Map<string, THREE.BufferGeometry>();

/** The planes of a kind of tree, so many metres high. Their light is that of a round crown. */
function gfx2BoomGeo(kind: string, height: number): THREE.BufferGeometry {
  const up = kwaliteit() === 'laag' ? UP_LOW : UP;
  const name = `${kind} ${height.toFixed(2)} ${up}`;
  const known = shapes.get(name);
  if (known) return known;
  const { breed, hoog, maat } = GFX2_BOMEN[kind];
  const scale = height / maat[1];
  const high = hoog * scale;
  const p: number[] = [];
  const n: number[] = [];
  const uv: number[] = [];
  const index: number[] = [];
  const normal = new THREE.Vector3();
  for (let k = 0; k < 3; k++) {
    const a = (k * Math.PI) / 3;
    const first = p.length / 3;
    for (let j = 0; j <= up; j++) {
      for (let i = 0; i <= ACROSS; i++) {
        const off = (i / ACROSS - 0.5) * breed * scale;
        const [x, y, z] = [Math.cos(a) * off, (j / up) * high, -Math.sin(a) * off];
        normal.set(0.55 * x, 0.35 * (y - 0.3 * high) + 0.55 * high, 0.55 * z).normalize();
        p.push(x, y, z);
        n.push(...normal.toArray());
        uv.push((k + i / ACROSS) / 3, 1 - j / up);
        if (i === ACROSS || j === up) continue;
        const v = first + j * (ACROSS + 1) + i;
        index.push(v, v + 1, v + ACROSS + 2, v, v + ACROSS + 2, v + ACROSS + 1);
      }
    }
  }
  const geo = new THREE.BufferGeometry();
  geo.setAttribute('position', new THREE.Float32BufferAttribute(p, 3));
  geo.setAttribute('normal', new THREE.Float32BufferAttribute(n, 3));
  geo.setAttribute('uv', new THREE.Float32BufferAttribute(uv, 2));
  geo.setIndex(index);
  geo.computeBoundingSphere();
  shapes.set(name, geo);
  return geo;
}

const materials = new Map<string, THREE.MeshLambertMaterial>();

/** The material of a kind; `userData.diepte` holds the one for its shadow. */
function gfx2BoomMat(kind: string): THREE.MeshLambertMaterial {
  let m = materials.get(kind);
  if (!m) {
    const map = pictureOf(GFX2_BOMEN[kind].img);
    const cut = { map, alphaTest: 0.42, side: THREE.DoubleSide };
    m = shareMaterial(
      new THREE.MeshLambertMaterial({
        ...cut,
        color: new THREE.Color(1.22, 1.25, 1.15),
        // A little light of their own, so that they don't turn black against the sun.
        emissive: new THREE.Color(0.2, 0.22, 0.16),
        emissiveMap: map,
      }),
    );
    lightBothSidesAlike(m);
    m.userData.diepte = new THREE.MeshDepthMaterial({
      ...cut,
      depthPacking: THREE.RGBADepthPacking,
    });
    materials.set(kind, m);
  }
  return m;
}

/** Copies of picture trees, shared out over the kinds; `height`: how high one of scale 1 is (m). */
export function pictureTrees(
  kinds: readonly string[],
  list: readonly MeshInstance[],
  height: number,
): THREE.InstancedMesh[] {
  const drawn: THREE.InstancedMesh[] = [];
  for (const [kind, share] of shareOut(list, kinds, 5, 7, 13)) {
    if (!Object.hasOwn(GFX2_BOMEN, kind)) continue;
    const material = gfx2BoomMat(kind);
    const copies = share.map((k) => ({ ...k, y: k.y - 0.1, tint: softTint(k.tint, 0.5) }));
    const o = instances(gfx2BoomGeo(kind, height), material, copies);
    o.customDepthMaterial = material.userData.diepte;
    o.receiveShadow = false;
    o.computeBoundingSphere();
    drawn.push(o);
  }
  return drawn;
}
