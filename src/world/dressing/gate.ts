/**
 * The lit gate over the road just past the start line: two towers, a board with the title and the
 * circuit's name, start lights, flags and searchlights. Few draws, on every level.
 */
import * as THREE from 'three';
import { addressValue, layerOn } from '../../core/base/address';
import { guarded } from '../../core/base/guard';
import type { Vec3 } from '../../core/base/math';
import { kwaliteit } from '../../core/base/quality';
import { decorAnim } from '../../core/picture/engine';
import { zachteGloed } from '../../core/shapes/canvas';
import { doos, leegMesh, type MeshData, push3 } from '../../core/shapes/mesh';
import { ROAD_EDGE } from '../../track/model/circuits';
import { sampleAt } from '../../track/model/path';
import type { PathSample } from '../../track/model/types';
import { beamMaterial, beamShape } from '../base/beam';
import { Faces } from '../base/faces';
import { isDusk } from '../base/light';
import { block, screenColour, staaf } from '../base/shapes';
import type { Build, World } from '../base/types';
import { placeGantry } from '../trackside/startline';
import { gk191BordTex, gk191VlagTex } from './gatepictures';

/** How far past the start line it stands (m). */
export const GK191_POORT_D = 38;

/** Middle of a tower from the middle of the road, half a tower's width, and its top (m). */
const X = ROAD_EDGE + 7.2;
const HALF = 1.4;
const TOP = 19;
/** Bottom and top of the board, and half its length. */
const B0 = 10.2;
const B1 = 16.4;
export const REACH = X + HALF;
/** Radius of a start light (m). */
const LAMP = 0.34;
/** The towers' ground (radius, m). */
const FOOT = 3.2;

const SIDES = [-1, 1] as const;

const RED = screenColour('#a3161a');
const STEEL = screenColour('#c9ced6');
const DARK = screenColour('#0b0b0e');
const PENNANTS = ['#ff3b1f', '#ffc21a', '#19c2ff', '#3ddc5a', '#ff5bd0', '#ffffff'].map(
  screenColour,
);

/** All that doesn't shine; `deep` tells how far the feet reach down at each side. */
function frameOfGate(deep: (k: number) => number): MeshData {
  const m = leegMesh();
  for (const k of SIDES) {
    const y0 = deep(k);
    doos(m, k * X - 2, y0, -2, k * X + 2, y0 + 1.2, 2, RED);
    doos(m, k * X - HALF, y0, -HALF, k * X + HALF, TOP, HALF, RED);
    block(m, [k * X, TOP + 0.3, 0, 3.6, 0.6, 3.6], STEEL);
    block(m, [k * X, TOP + 4, 0, 0.18, 7, 0.18], STEEL);
    for (const q of SIDES) block(m, [k * X, TOP + 0.9, q, 0.7, 0.7, 0.9], STEEL);
  }
  doos(m, -REACH, B0, -0.8, REACH, B1, 0.8, RED);
  for (const z of [-0.9, 0.9]) {
    block(m, [0, B1 + 2.2, z, 2 * REACH, 0.35, 0.35], STEEL);
    for (let v = 0; v < 12; v++) {
      const x = -REACH + (v * REACH) / 6;
      const [low, high] = [B1, B1 + 2.2];
      const [from, to] = v % 2 ? [high, low] : [low, high];
      staaf(m, [x, from, z], [x + REACH / 6, to, z], 0.11, 0.11, 4, STEEL);
    }
  }
  for (let f = 0; f < 22; f++) {
    const x = -REACH + 1 + (f * (2 * REACH - 2)) / 21;
    const colour = PENNANTS[f % PENNANTS.length];
    for (const z of SIDES) {
      const corner = (u: number, y: number): Vec3 => [x + u, y, 0.02 * z];
      push3(m, corner(-0.55, B0), corner(0.55, B0), corner(0, B0 - 1.3), [0, 0, z], colour);
    }
  }
  block(m, [0, B0 - 0.35, 0, 7.6, 0.25, 0.25], STEEL);
  for (let k = -2; k <= 2; k++) block(m, [1.4 * k, B0 - 1.35, 0, 1.05, 1.6, 0.7], DARK);
  return m;
}

/** All that shines by itself. */
function lampsOfGate(deep: (k: number) => number, dark: boolean): MeshData {
  const m = leegMesh();
  const bright = (colour: Vec3, by: number): Vec3 => [
    colour[0] * by,
    colour[1] * by,
    colour[2] * by,
  ];
  const glow = bright([1, 0.36, 0.05], dark ? 2.2 : 1.6);
  const red = bright([1, 0.08, 0.04], dark ? 2 : 1.4);
  for (const k of SIDES) {
    const [low, high] = [deep(k) + 1, TOP - 1];
    for (const x of [-1.45, 1.45])
      for (const z of [-1.45, 1.45])
        block(m, [k * X + x, (low + high) / 2, z, 0.22, high - low, 0.22], glow);
    for (let c = 0; c < 6; c++)
      block(m, [k * (X - 1.47), 2.2 + 1.45 * c, 0, 0.12, 0.42, 2], c % 2 ? red : glow);
  }
  for (const z of [-0.9, 0.9])
    for (const y of [B0 + 0.14, B1 - 0.14]) block(m, [0, y, z, 2 * REACH, 0.28, 0.3], glow);
  const lamp = bright([1, 0.06, 0.04], 2.2);
  for (let k = -2; k <= 2; k++) {
    for (const y of [B0 - 0.96, B0 - 1.74]) {
      for (const side of SIDES) {
        const z = 0.37 * side;
        const edge = (a: number): Vec3 => [1.4 * k + LAMP * Math.cos(a), y + LAMP * Math.sin(a), z];
        for (let q = 0; q < 12; q++) {
          const a = (q * Math.PI) / 6;
          push3(m, [1.4 * k, y, z], edge(a), edge(a + Math.PI / 6), [0, 0, side], lamp);
        }
      }
    }
  }
  return m;
}

/** Both faces of the board. */
function boardFaces(map: THREE.Texture, dark: boolean): THREE.Mesh {
  const faces = new Faces();
  faces.add({ x: 0, y: (B0 + B1) / 2, z: 0 }, 2 * REACH - 1.4, B1 - B0 - 0.9, 0.83);
  const m = new THREE.MeshBasicMaterial({ map, toneMapped: false });
  m.color.setScalar(dark ? 1.25 : 1.1);
  return new THREE.Mesh(faces.shape(), m);
}

/** Cells of a flag's cloth, along and up, and its size (m). */
const CLOTH = { along: 12, up: 4, wide: 4.2, high: 2.6 };

/** Both flags in one draw; they fly backward from the masts and wave. */
function flags(): THREE.Mesh {
  const { along, up, wide, high } = CLOTH;
  const p: number[] = [];
  const uv: number[] = [];
  const index: number[] = [];
  for (const [nr, k] of SIDES.entries()) {
    const first = p.length / 3;
    for (let j = 0; j <= up; j++) {
      for (let i = 0; i <= along; i++) {
        p.push(k * X, TOP + 4.8 + (high * j) / up, (-wide * i) / along);
        uv.push((nr + i / along) / 2, j / up);
        if (i === along || j === up) continue;
        const a = first + j * (along + 1) + i;
        index.push(a, a + 1, a + along + 2, a, a + along + 2, a + along + 1);
      }
    }
  }
  const g = new THREE.BufferGeometry();
  const place = new THREE.Float32BufferAttribute(p, 3);
  g.setAttribute('position', place);
  g.setAttribute('uv', new THREE.Float32BufferAttribute(uv, 2));
  g.setIndex(index);
  g.computeVertexNormals();
  const cloth = new THREE.Mesh(
    g,
    new THREE.MeshLambertMaterial({ map: gk191VlagTex(), side: THREE.DoubleSide }),
  );
  decorAnim.push(function gateFlags(t) {
    for (let k = 0; k < place.count; k++) {
      const u = -p[3 * k + 2];
      place.setX(k, p[3 * k] + 0.45 * (u / wide) * Math.sin(5 * t - 1.6 * u));
    }
    place.needsUpdate = true;
  });
  return cloth;
}

const BEAM = 46;

/** Four searchlights that sweep the sky, brightest where they begin. */
function beams(dark: boolean): THREE.InstancedMesh {
  const o = new THREE.InstancedMesh(
    beamShape(BEAM, 0.3, 5),
    beamMaterial('#ffe6b0', dark ? 0.3 : 0.07),
    4,
  );
  // Wherever they point, they are in here.
  o.boundingSphere = new THREE.Sphere(new THREE.Vector3(0, TOP, 0), X + BEAM + 6);
  const pose = new THREE.Object3D();
  const aim = (t: number | null): void => {
    let nr = 0;
    for (const k of SIDES) {
      for (const q of SIDES) {
        const swing = t === null ? [0, 0] : [Math.sin(0.7 * t + k + q), Math.cos(0.5 * t + q)];
        pose.position.set(k * X, TOP + 1, q);
        pose.rotation.set(0.5 * q + 0.35 * swing[0], 0, -0.35 * k + 0.25 * swing[1]);
        pose.updateMatrix();
        o.setMatrixAt(nr++, pose.matrix);
      }
    }
    o.instanceMatrix.needsUpdate = true;
  };
  aim(null);
  if (addressValue('stil') === null)
    decorAnim.push(function searchlights(t) {
      aim(t);
    });
  return o;
}

/** The shine around the board; the board itself covers its middle. */
function halo(): THREE.Mesh {
  return new THREE.Mesh(
    new THREE.PlaneGeometry(2.7 * REACH, 22).translate(0, (B0 + B1) / 2, 0),
    new THREE.MeshBasicMaterial({
      map: zachteGloed(),
      color: '#ff7a2a',
      transparent: true,
      opacity: 0.4,
      blending: THREE.AdditiveBlending,
      depthWrite: false,
      side: THREE.DoubleSide,
      forceSinglePass: true,
    }),
  );
}

/** A point in the gate's own directions: to the driver's left of the road's middle. */
const across = ({ x, z, right }: PathSample, by: number) => ({
  x: x + right[0] * by,
  z: z + right[2] * by,
});

function gk191Startpoort({ engine, groep, path, def, theme, floor }: World): void {
  const s = sampleAt(path, GK191_POORT_D);
  const dark = isDusk(theme);
  // A tower reaches down to lower ground, but never begins above the road.
  const feet = SIDES.map((k) => {
    const { x, z } = across(s, k * X);
    return Math.min(0, floor(x, z) - s.y) - 0.6;
  });
  const deep = (k: number): number => feet[k < 0 ? 0 : 1];
  const gate = engine.mesh(frameOfGate(deep));
  const lamps = new THREE.MeshBasicMaterial({ vertexColors: true, toneMapped: false });
  gate.add(
    new THREE.Mesh(engine.geometry(lampsOfGate(deep, dark)), lamps),
    boardFaces(gk191BordTex(def), dark),
    flags(),
    beams(dark),
  );
  if (dark && kwaliteit() !== 'laag') gate.add(halo());
  gate.position.set(s.x, s.y, s.z);
  gate.rotation.y = Math.PI / 2 - s.heading;
  // The winner's film hides it by this mark.
  gate.userData.gk191 = 'poort';
  groep.add(gate);
}

/** Takes the towers' ground. Where the gate is left out or fails, the plain gantry stands. */
export function startGate(w: World): Build {
  if (!layerOn('v191')) return () => placeGantry(w);
  const s = sampleAt(w.path, GK191_POORT_D);
  for (const k of SIDES) w.room.claim(across(s, k * X), FOOT);
  return () => {
    const stands = guarded('v191 poort', () => {
      gk191Startpoort(w);
      return true;
    });
    if (!stands) placeGantry(w);
  };
}
