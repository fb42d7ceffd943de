import * as THREE from 'three';
import { describe, expect, it } from 'vitest';
import { Flock } from '../../src/core/shapes/flock';
import { geometry, instances } from '../../src/core/shapes/geometry';
import { doos, leegMesh } from '../../src/core/shapes/mesh';
import { simplify } from '../../src/core/shapes/simplify';

/** A square sheet of n by n cells, red up to x = 0.5 and blue beyond. */
function sheet(n: number): THREE.BufferGeometry {
  const geo = new THREE.PlaneGeometry(1, 1, n, n).translate(0.5, 0.5, 0).toNonIndexed();
  const { position } = geo.attributes;
  const colour = new Float32Array(3 * position.count);
  for (let i = 0; i < position.count; i += 3) {
    const x = (position.getX(i) + position.getX(i + 1) + position.getX(i + 2)) / 3;
    for (let k = i; k < i + 3; k++) colour[3 * k + (x < 0.5 ? 0 : 2)] = 1;
  }
  geo.setAttribute('color', new THREE.BufferAttribute(colour, 3));
  geo.deleteAttribute('uv');
  return geo;
}

describe('simplify', () => {
  it('keeps the outline and the edge between two colours', () => {
    const plain = simplify(sheet(12), { triangles: 0, error: 0.001 });
    const { position, color } = plain.attributes;
    const index = plain.index?.array ?? [];
    expect(index.length / 3).toBeLessThan(12);
    const area = { red: 0, blue: 0 };
    const triangle = new THREE.Triangle();
    for (let t = 0; t < index.length; t += 3) {
      triangle.setFromAttributeAndIndices(position, index[t], index[t + 1], index[t + 2]);
      area[color.getX(index[t]) ? 'red' : 'blue'] += triangle.getArea();
    }
    expect(area.red).toBeCloseTo(0.5);
    expect(area.blue).toBeCloseTo(0.5);
  });
});

describe('a flock', () => {
  const box = leegMesh();
  doos(box, -1, 0, -1, 1, 2, 1, [1, 1, 1]);
  const near = new THREE.SphereGeometry(1, 32, 16);
  const far = geometry(box);
  const copies = [10, 300, -300, 900].map((z) => ({ x: 0, y: 0, z }));
  const source = instances(near, new THREE.MeshBasicMaterial(), copies);
  source.castShadow = false;
  const made = (shape: THREE.BufferGeometry) =>
    new Flock(
      [source],
      [
        { shape, from: 0 },
        { shape: far, from: 100 },
      ],
    );
  const flock = made(near);
  const camera = new THREE.PerspectiveCamera(60, 1, 0.1, 2000);
  camera.lookAt(0, 0, 1);
  camera.updateMatrixWorld();
  const seen = camera.projectionMatrix.clone().multiply(camera.matrixWorldInverse);
  const view = {
    eye: camera.position,
    frustum: new THREE.Frustum().setFromProjectionMatrix(seen),
    limit: 600,
  };
  const drawn = (of = flock) =>
    of.children.map((o) => (o instanceof THREE.InstancedMesh && o.visible ? o.count : 0));

  it('draws what is in view, plainer far away and nothing in the fog', () => {
    flock.look(view);
    expect(drawn()).toEqual([1, 1]);
  });

  it('spares a draw for a few copies that are hardly plainer', () => {
    const boxes = made(geometry(box));
    boxes.look(view);
    expect(drawn(boxes)).toEqual([2, 0]);
  });

  it('shows a copy no more once it is taken out', () => {
    flock.look(view);
    const gone = new THREE.Matrix4().makeScale(0, 0, 0);
    for (let k = 0; k < flock.count; k++) flock.setMatrixAt(k, gone);
    flock.instanceMatrix.needsUpdate = true;
    flock.look(view);
    const [o] = flock.children;
    const matrix = new THREE.Matrix4();
    if (o instanceof THREE.InstancedMesh) o.getMatrixAt(0, matrix);
    expect(matrix.determinant()).toBe(0);
  });
});
