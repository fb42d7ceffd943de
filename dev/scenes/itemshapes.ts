/*
 * Sets out the solid item shapes in one shared metal and takes a single picture. The colours come
 * from the geometry itself, as the material reads vertex colours.
 */
import * as THREE from 'three';
import { cubeEdges, rocketShape, spikedHub, spikeMatShape } from '../../src/items/view/shapes';
import { layFloor, podium } from '../page/stage';

/** The solid shapes of the items beside each other. Query: theme, kwaliteit. */
export default function itemshapes(query: URLSearchParams): void {
  const p = podium(query);
  layFloor(p, '#6d7076', 200);
  const metal = new THREE.MeshStandardMaterial({
    vertexColors: true,
    roughness: 0.28,
    metalness: 0.35,
    envMap: p.engine.envRT?.texture ?? null,
  });
  const hub = spikedHub();
  const put = (geo: THREE.BufferGeometry, x: number, y: number, z: number, turn = 0): void => {
    const m = new THREE.Mesh(geo, metal);
    m.position.set(x, y, z);
    m.rotation.y = turn;
    p.groep.add(m);
  };
  put(rocketShape(false), -2.6, 1.6, 0, 1.1);
  put(rocketShape(true), -0.4, 1.6, 0, 1.1);
  put(spikeMatShape(), 0, 0, 1.6);
  // The hub comes as two geometries that fit together, so both need the same place and turn.
  put(hub.metal, 1.6, 1.5, 0, -0.7);
  put(hub.glow, 1.6, 1.5, 0, -0.7);
  put(cubeEdges(1.3, 0.07), 3.6, 1.4, 0, 0.5);
  p.foto([0, 2.2, 7], [0.3, 1.1, 0]);
}
