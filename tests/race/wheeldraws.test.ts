/*
 * Builds the four wheels of one car, lets `drawWheelsTogether` put them into instanced meshes, and
 * compares the world matrix of every drawn copy with those of the wheels. The car is moved and one
 * wheel hidden only after that call, so the copies have to follow through `updateMatrixWorld`.
 */
import * as THREE from 'three';
import { expect, it } from 'vitest';
import type { Engine } from '../../src/core/picture/engine';
import { placeOnlyShown } from '../../src/core/picture/quick/scene';
import type { RaceState } from '../../src/race/model/types';
import { drawWheelsTogether } from '../../src/race/view/wheeldraws';

it('draws wheels where they turn, with their outsides out, and none that are hidden', () => {
  const tyre = new THREE.BoxGeometry();
  const rubber = new THREE.MeshBasicMaterial();
  const wheels = [-1, 1].flatMap((side) =>
    [-1, 1].map((z) => {
      const pivot = new THREE.Group();
      pivot.position.set(side, 0.4, z);
      // Those of one side are mirrored.
      const spin = new THREE.Group().add(new THREE.Mesh(tyre, rubber));
      spin.scale.x = side;
      pivot.add(spin);
      return { pivot, spin };
    }),
  );
  const raceGroup = new THREE.Group();
  const scene = new THREE.Scene().add(raceGroup);
  placeOnlyShown(scene);
  const group = new THREE.Group().add(...wheels.map(({ pivot }) => pivot));
  raceGroup.add(group);
  const race = { cars: [{ model: { wielen: wheels } }] } as unknown as RaceState;
  drawWheelsTogether(race, { raceGroup } as Engine);
  const drawn = raceGroup.children.filter((o) => o instanceof THREE.InstancedMesh);
  // Four wheels share one geometry and material but need two meshes: three.js picks the front side
  // for a whole mesh, so the mirrored pair can't be drawn with the other.
  expect(drawn).toHaveLength(2);

  group.position.set(50, 2, -30);
  group.rotation.y = 1;
  wheels[0].pivot.visible = false;
  scene.updateMatrixWorld();
  scene.updateMatrixWorld();
  const at = new THREE.Matrix4();
  const places = drawn.flatMap((o) =>
    Array.from({ length: o.count }, (_, k) => {
      o.getMatrixAt(k, at);
      // A mirrored copy would be seen from inside.
      expect(at.determinant()).toBeGreaterThan(0);
      at.premultiply(o.matrixWorld);
      expect(
        o.boundingSphere
          ?.clone()
          .applyMatrix4(o.matrixWorld)
          .containsPoint(new THREE.Vector3().setFromMatrixPosition(at)),
      ).toBe(true);
      return at
        .toArray()
        .map((value) => value.toFixed(3))
        .join();
    }),
  );
  // The first wheel is hidden, so three copies should be left.
  const shown = wheels.slice(1).map(({ spin }) =>
    spin.children[0].matrixWorld
      .toArray()
      .map((value) => value.toFixed(3))
      .join(),
  );
  // The copies come grouped by mesh and not in the order of `wheels`, hence the sorting.
  expect(places.toSorted()).toEqual(shown.toSorted());
});
