/** The camera drone: a white body with a ball of glass under it, four rotors and four lights. */
import * as THREE from 'three';
import type { Vec3 } from '../../core/base/math';
import type { Engine } from '../../core/picture/engine';
import { geometry } from '../../core/shapes/geometry';
import { bol, cilinder, doos, leegMesh, type MeshData, voegToe } from '../../core/shapes/mesh';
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
  /** its lamps, on or off */
  shine: (on: boolean) => void;
}

/** How much one sees of a turning rotor. */
const BLUR = 0.35;

/** The rotors, which one sees through, and then the lamps: one draw for both. */
function rotorsAndLamps(m: MeshData, lamps: MeshData): [THREE.Mesh, Drone['shine']] {
  const rotors = m.i.length;
  const corners = m.p.length / 3;
  voegToe(m, lamps);
  const geo = geometry(m);
  const colours = new Float32Array((4 * m.c.length) / 3);
  for (let k = 0; k < colours.length / 4; k++)
    colours.set([...m.c.slice(3 * k, 3 * k + 3), k < corners ? BLUR : 1], 4 * k);
  geo.setAttribute('color', new THREE.BufferAttribute(colours, 4));
  const look = { vertexColors: true, transparent: true, depthWrite: false };
  return [
    new THREE.Mesh(geo, new THREE.MeshBasicMaterial(look)),
    (on) => geo.setDrawRange(0, on ? Infinity : rotors),
  ];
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
  const rotors = leegMesh();
  const grey = screenColour('#9aa3ad');
  for (const [a, b] of CORNERS) {
    const arm = leegMesh();
    doos(arm, -0.05, -0.04, -0.5, 0.05, 0.04, 0.5, dark);
    voegToe(m, lvDraai(arm, (a * b * Math.PI) / 4, 0.55 * a, 0.02, 0.55 * b));
    cilinder(m, ARM * a, 0, ARM * b, 0.12, 0.16, 8, dark);
    const colour: Vec3 = b < 0 ? [1.5, 1.5, 1.5] : a > 0 ? [0.1, 1.6, 0.25] : [1.6, 0.1, 0.1];
    bol(lamps, ARM * a, -0.05, ARM * b, 0.09, 0.09, 0.09, colour, 6, 4);
    bol(rotors, ARM * a, 0.18, ARM * b, 0.55, 0.01, 0.55, grey, 16, 2);
  }
  m.glad = 40;
  const group = new THREE.Group();
  const body = engine.mesh(m);
  // A speck beside the road, which would cost a draw in each picture.
  body.castShadow = false;
  const [around, shine] = rotorsAndLamps(rotors, lamps);
  group.add(body, around);
  group.scale.setScalar(SIZE);
  return { group, shine };
}
