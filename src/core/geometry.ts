import * as THREE from 'three';
import type { MeshData, MeshInstance } from './mesh';
import { gladNormalen, herstel } from './smooth';

/** GPU geometry of a mesh record. Changes the record: it is smoothed once and repaired. */
export function geometry(m: MeshData): THREE.BufferGeometry {
  if (m.glad) gladNormalen(m);
  herstel(m);
  const g = new THREE.BufferGeometry();
  g.setAttribute('position', new THREE.BufferAttribute(new Float32Array(m.p), 3));
  g.setAttribute('normal', new THREE.BufferAttribute(new Float32Array(m.n), 3));
  g.setAttribute('color', new THREE.BufferAttribute(new Float32Array(m.c), 3));
  const Lijst = m.p.length / 3 > 65535 ? Uint32Array : Uint16Array;
  g.setIndex(new THREE.BufferAttribute(new Lijst(m.i), 1));
  return g;
}

const OMHOOG = new THREE.Vector3(0, 1, 0);

/** One draw of many copies of a geometry. */
export function instanties(
  geo: THREE.BufferGeometry,
  materiaal: THREE.Material,
  kopieen: readonly MeshInstance[],
): THREE.InstancedMesh {
  const im = new THREE.InstancedMesh(geo, materiaal, Math.max(1, kopieen.length));
  im.count = kopieen.length;
  const plek = new THREE.Vector3();
  const draai = new THREE.Quaternion();
  const schaal = new THREE.Vector3();
  const matrix = new THREE.Matrix4();
  const tint = new THREE.Color();
  kopieen.forEach((k, nr) => {
    plek.set(k.x, k.y, k.z);
    draai.setFromAxisAngle(OMHOOG, k.rot ?? 0);
    schaal.setScalar(k.scale || 1);
    im.setMatrixAt(nr, matrix.compose(plek, draai, schaal));
    if (k.tint) tint.setRGB(k.tint[0], k.tint[1], k.tint[2]);
    else tint.setRGB(1, 1, 1);
    im.setColorAt(nr, tint);
  });
  im.instanceMatrix.needsUpdate = true;
  if (im.instanceColor) im.instanceColor.needsUpdate = true;
  im.castShadow = true;
  im.receiveShadow = true;
  return im;
}
