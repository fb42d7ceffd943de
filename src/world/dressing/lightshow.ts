/** What lights the sky once it's dark: drones that fly in shapes, and laser beams over the start. */
import * as THREE from 'three';
import { decorAnim } from '../../core/picture/engine';
import { zachteGloed } from '../../core/shapes/canvas';
import { ROAD_EDGE } from '../../track/model/circuits';
import type { World } from '../base/types';
import { onVerge } from './spots';

const DRONES = 220;
/** Each shape is held and then turns into the next (s). */
const SHAPE_LASTS = 6;
const TURN = 0.12;
const SHAPES = 5;
const COLOURS = [
  [1, 0.4, 0],
  [0.13, 0.83, 0.93],
  [0.96, 0.25, 0.37],
  [0.98, 0.8, 0.08],
  [0.2, 0.83, 0.6],
] as const;

/** The corners of a star with five points, from the first back to the first. */
const STAR = Array.from({ length: 11 }, (_, nr) => {
  const r = nr % 2 ? 0.45 : 1;
  const g = (nr * Math.PI) / 5 + Math.PI / 2;
  return [r * Math.cos(g), r * Math.sin(g)] as const;
});
/** So far away nobody sees that they fly in steps (s). */
const STEP = 1 / 30;

/** Where drone i flies in shape k at time t; the shapes are about 2 wide and high. */
function vorm(k: number, i: number, t: number): readonly [number, number] {
  const u = i / DRONES;
  const a = 2 * Math.PI * u;
  switch (k) {
    case 0:
      return [Math.cos(a), 0.6 * Math.sin(a) + 0.2 * Math.sin(3 * a + t)];
    case 1: {
      const side = Math.floor(10 * u);
      const part = 10 * u - side;
      const [x0, y0] = STAR[side];
      const [x1, y1] = STAR[side + 1];
      return [x0 + (x1 - x0) * part, y0 + (y1 - y0) * part];
    }
    case 2:
      return [
        (16 * Math.sin(a) ** 3) / 17,
        (13 * Math.cos(a) - 5 * Math.cos(2 * a) - 2 * Math.cos(3 * a) - Math.cos(4 * a)) / 17,
      ];
    case 3: {
      const x = ((i % 22) / 21) * 2 - 1;
      const row = (Math.floor(i / 22) / 9) * 2 - 1;
      return [x, 0.5 * row + 0.25 * Math.sin(4 * x + 2 * t)];
    }
    default:
      return [
        Math.cos(a) * (0.6 + 0.4 * Math.sin(t + 12 * u)),
        Math.sin(a) * (0.6 + 0.4 * Math.cos(t + 12 * u)),
      ];
  }
}

/** A formation in the middle of a circuit, at this height; `size` is half its width (m). */
export function placeDrones(
  { groep }: Pick<World, 'groep'>,
  middle: readonly [number, number],
  high: number,
  size: number,
): void {
  const place = new THREE.BufferAttribute(new Float32Array(3 * DRONES), 3);
  const colour = new THREE.BufferAttribute(new Float32Array(3 * DRONES), 3);
  const geo = new THREE.BufferGeometry();
  geo.setAttribute('position', place);
  geo.setAttribute('color', colour);
  const drones = new THREE.Points(
    geo,
    new THREE.PointsMaterial({
      map: zachteGloed(),
      size: 5,
      vertexColors: true,
      transparent: true,
      depthWrite: false,
      blending: THREE.AdditiveBlending,
      fog: false,
    }),
  );
  drones.frustumCulled = false;
  groep.add(drones);
  const [cx, cz] = middle;
  let last = -1;
  decorAnim.push(function droneShow(t) {
    const step = Math.floor(t / STEP);
    if (step === last) return;
    last = step;
    const phase = t / SHAPE_LASTS;
    const k = Math.floor(phase) % SHAPES;
    const next = (k + 1) % SHAPES;
    const m = Math.min(1, Math.max(0, 4 * ((phase % 1) - 0.75)));
    const f = m * m * (3 - 2 * m);
    const c = Math.cos(TURN * t) * size;
    const d = Math.sin(TURN * t) * size;
    const [r0, g0, b0] = COLOURS[k];
    const [r1, g1, b1] = COLOURS[next];
    for (let i = 0; i < DRONES; i++) {
      const [x0, y0] = vorm(k, i, t);
      const [x1, y1] = f > 0 ? vorm(next, i, t) : [x0, y0];
      const x = x0 + (x1 - x0) * f;
      place.setXYZ(i, cx + x * c, high + (y0 + (y1 - y0) * f) * size, cz + x * d);
      const glow = 0.75 + 0.25 * Math.sin(5 * t + i);
      colour.setXYZ(
        i,
        glow * (r0 + (r1 - r0) * f),
        glow * (g0 + (g1 - g0) * f),
        glow * (b0 + (b1 - b0) * f),
      );
    }
    place.needsUpdate = colour.needsUpdate = true;
  });
}

const LASERS = ['#ff2bd6', '#22d3ee', '#34d399', '#facc15', '#ff6600', '#a855f7'];
const BEAM = 420;

/** Six beams that sweep the sky around the start line, by turns left and right of the road. */
export function placeLasers(w: World): void {
  const geo = new THREE.CylinderGeometry(0.55, 0.06, BEAM, 6, 4, true).translate(0, BEAM / 2, 0);
  // They fade toward the sky.
  const { position } = geo.attributes;
  const fade = Array.from({ length: position.count }, (_, k) => 1 - position.getY(k) / BEAM);
  geo.setAttribute(
    'color',
    new THREE.Float32BufferAttribute(
      fade.flatMap((v) => [v, v, v]),
      3,
    ),
  );
  const beams = new THREE.InstancedMesh(
    geo,
    new THREE.MeshBasicMaterial({
      vertexColors: true,
      transparent: true,
      opacity: 0.55,
      blending: THREE.AdditiveBlending,
      depthWrite: false,
      fog: false,
    }),
    LASERS.length,
  );
  beams.frustumCulled = false;
  const spots = LASERS.map((hex, k) => {
    beams.setColorAt(k, new THREE.Color(hex));
    return onVerge(w, Math.round((22 * (k - 2.5)) / 4), k % 2 ? 1 : -1, ROAD_EDGE + 9);
  });
  w.groep.add(beams);
  const pose = new THREE.Object3D();
  pose.rotation.order = 'YXZ';
  decorAnim.push(function lasers(t) {
    spots.forEach(({ x, y, z }, k) => {
      const f = 1.1 * k;
      pose.position.set(x, y + 1, z);
      pose.rotation.set(0.5 + 0.35 * Math.sin(0.8 * t + f), 0.6 * t + f, 0);
      pose.scale.setScalar((1.5 * t + k) % 5 < 4 ? 1 : 0);
      pose.updateMatrix();
      beams.setMatrixAt(k, pose.matrix);
    });
    beams.instanceMatrix.needsUpdate = true;
  });
}
