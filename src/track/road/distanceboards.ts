/** Boards that count down to a braking point. */
import * as THREE from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import { canvasTex } from '../../core/shapes/canvas';
import { ROAD_EDGE } from '../model/circuits';
import type { PathSample, TrackPath } from '../model/types';

/** A bend sharper than this is braked for (rad per sample). */
const BRAKING_BEND = 0.11;
/** What counts as straight before it. */
const STRAIGHT = 0.06;
/** Samples before the bend that must be straight, and between two bends with boards. */
const RUN_UP = [26, 79] as const;
const BETWEEN = 40;
/** The boards and how many samples before the bend each stands. */
const BOARDS = [
  ['100', 25],
  ['200', 50],
  ['300', 75],
] as const;
const BOARD_OFFSET = ROAD_EDGE + 5.4;

export const bordTextuur = (text: string): THREE.CanvasTexture =>
  canvasTex(128, 96, (ctx) => {
    ctx.fillStyle = '#f5f5f2';
    ctx.fillRect(0, 0, 128, 96);
    ctx.fillStyle = '#111';
    ctx.fillRect(6, 6, 116, 84);
    ctx.fillStyle = '#f5f5f2';
    ctx.font = "900 58px 'IBM Plex Mono', monospace";
    ctx.textAlign = 'center';
    ctx.textBaseline = 'middle';
    ctx.fillText(text, 64, 50);
  });

/** Samples at which a sharp bend begins after a real straight. */
export function brakingZones(s: readonly PathSample[]): number[] {
  const n = s.length;
  const bend = (i: number) => Math.abs(s[(i + n) % n].turn);
  const list: number[] = [];
  for (let i = 0; i < n; i++) {
    if (bend(i) <= BRAKING_BEND || bend(i - 1) > BRAKING_BEND) continue;
    if (list.length && i - list[list.length - 1] < BETWEEN) continue;
    let straight = true;
    for (let k = RUN_UP[0]; k <= RUN_UP[1]; k++) straight &&= bend(i - k) <= STRAIGHT;
    if (straight) list.push(i);
  }
  return list;
}

/** 300, 200 and 100 on the outside of the road before heavy braking. */
export function plaatsAfstandsborden(group: THREE.Object3D, path: TrackPath): void {
  const s = path.samples;
  const n = s.length;
  const zones = brakingZones(s);
  if (!zones.length) return;
  const face = new THREE.PlaneGeometry(1.5, 1.1);
  // The back is bare steel, just behind the board: the cameras of the replay look at it.
  const post = mergeGeometries([
    new THREE.BoxGeometry(0.12, 2, 0.12),
    face.clone().rotateY(Math.PI).translate(0, 1.3, 0.07),
  ]);
  const steel = new THREE.MeshStandardMaterial({ color: '#3a3d44', roughness: 0.8 });
  for (const [text, inFront] of BOARDS) {
    const paint = new THREE.MeshStandardMaterial({ map: bordTextuur(text), roughness: 0.7 });
    for (const i of zones) {
      const p = s[(i - inFront + n) % n];
      const o = s[i].turn > 0 ? BOARD_OFFSET : -BOARD_OFFSET;
      const board = new THREE.Mesh(face, paint);
      board.rotation.y = Math.PI / 2 - p.heading + Math.PI;
      const foot = new THREE.Mesh(post, steel);
      board.position.set(p.x + p.right[0] * o, p.y + 2.3, p.z + p.right[2] * o);
      // the post stands behind its board
      foot.position.set(
        board.position.x - p.right[2] * 0.08,
        p.y + 1,
        board.position.z + p.right[0] * 0.08,
      );
      foot.rotation.y = board.rotation.y;
      for (const o3 of [board, foot]) o3.castShadow = true;
      group.add(board, foot);
    }
  }
}
