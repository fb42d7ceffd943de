/** The camera drone: a white body with a ball of glass under it, four rotors and four lights. */
import * as THREE from 'three';
import type { Vec3 } from '../../core/base/math';
import type { Engine } from '../../core/picture/engine';
import { bol, cilinder, doos, leegMesh, voegToe } from '../../core/shapes/mesh';
import { screenColour } from '../base/shapes';
import { lvDraai } from '../town/far';

const CORNERS = [
  [1, 1],
  [1, -1],
  [-1, 1],
  [-1, -1],
] as const;
/** Its size against that of the shapes below, and how far its rotors stand out (m). */
const SIZE = 1.25;
const ARM = 0.85;

export interface Drone {
  group: THREE.Group;
  lights: THREE.Mesh;
}

/** Looks along +z. */
export function gk182Drone(engine: Engine): Drone {
  const m = leegMesh();
  const white = screenColour('#e8eaed');
  const dark = screenColour('#1f2329');
  doos(m, -0.45, -0.14, -0.55, 0.45, 0.14, 0.55, white);
  bol(m, 0, 0.13, 0, 0.42, 0.21, 0.5, white, 12, 6);
  bol(m, 0, -0.28, 0.42, 0.2, 0.2, 0.2, dark, 10, 8);
  bol(m, 0, -0.28, 0.6, 0.09, 0.09, 0.06, [0.01, 0.03, 0.09], 8, 4);
  const lamps = leegMesh();
  for (const [a, b] of CORNERS) {
    const arm = leegMesh();
    doos(arm, -0.05, -0.04, -0.5, 0.05, 0.04, 0.5, dark);
    voegToe(m, lvDraai(arm, (a * b * Math.PI) / 4, 0.55 * a, 0.02, 0.55 * b));
    cilinder(m, ARM * a, 0, ARM * b, 0.12, 0.16, 8, dark);
    const colour: Vec3 = b < 0 ? [1.5, 1.5, 1.5] : a > 0 ? [0.1, 1.6, 0.25] : [1.6, 0.1, 0.1];
    bol(lamps, ARM * a, -0.05, ARM * b, 0.09, 0.09, 0.09, colour, 6, 4);
  }
  m.glad = 40;
  const group = new THREE.Group();
  const body = engine.mesh(m);
  const lights = new THREE.Mesh(engine.geometry(lamps), engine.zelfLicht);
  const rotors = new THREE.InstancedMesh(
    new THREE.CircleGeometry(0.55, 16).rotateX(-Math.PI / 2),
    new THREE.MeshBasicMaterial({
      color: '#9aa3ad',
      transparent: true,
      opacity: 0.35,
      depthWrite: false,
      side: THREE.DoubleSide,
      forceSinglePass: true,
    }),
    CORNERS.length,
  );
  const at = new THREE.Matrix4();
  CORNERS.forEach(([a, b], k) => {
    rotors.setMatrixAt(k, at.makeTranslation(ARM * a, 0.18, ARM * b));
  });
  group.add(body, lights, rotors);
  group.scale.setScalar(SIZE);
  return { group, lights };
}
