/** Boards behind the rail on the outside of every real bend, which point the way the road turns. */
import * as THREE from 'three';
import { punt, roadPoint } from '../../point';
import type { StuntTrack } from '../../types';
import { hulp } from '../../vectors';
import { tex } from '../surfaces/paint';
import { at3, matrixAt } from '../surfaces/skin';

/** Distances along the road (m): free ends, steps of the search, least room between two boards. */
const ALONG = { ends: 30, step: 3, apart: 11 };
/** A bend is felt over this length (m); a wider one than this radius needs no board (m). */
const FELT = 16;
const RADIUS = 120;
const UPRIGHT = 0.9;
/** Behind the rail, and over the road (m). */
const BEHIND = 1.7;
const HEIGHT = 1.9;

const gk213PijlTex = (): THREE.CanvasTexture =>
  tex(256, 128, (ctx, w, h) => {
    ctx.fillStyle = '#0b1220';
    ctx.fillRect(0, 0, w, h);
    ctx.fillStyle = '#ffffff';
    ctx.fillRect(0, 0, w, 10);
    ctx.fillRect(0, h - 10, w, 10);
    ctx.fillStyle = '#ffd400';
    for (const b of [30, 105, 180]) {
      ctx.beginPath();
      for (const [x, y] of [
        [0, 24],
        [42, 64],
        [0, 104],
        [22, 104],
        [64, 64],
        [22, 24],
      ])
        ctx.lineTo(b + x, y);
      ctx.fill();
    }
  });

export interface BendArrow {
  /** the board's middle, and its foot behind the rail */
  board: THREE.Matrix4;
  post: THREE.Matrix4;
}

/** Where boards stand and how they are turned. */
export function bendArrows(track: StuntTrack): BendArrow[] {
  const arrows: BendArrow[] = [];
  const [before, after] = [roadPoint(), roadPoint()];
  let last = -Infinity;
  for (let s = ALONG.ends; s <= track.lengte - ALONG.ends; s += ALONG.step) {
    const q = punt(track, s);
    if (q.gat || q.el || q.pijp > 0 || q.u[1] < UPRIGHT || !q.rand) continue;
    const a = punt(track, s - FELT / 2, before).t;
    const b = punt(track, s + FELT / 2, after).t;
    // Positive toward r.
    const bend = hulp.dot(hulp.sub(b, a), q.r) / FELT;
    if (Math.abs(bend) < 1 / RADIUS || s - last < ALONG.apart) continue;
    last = s;
    const outside = bend > 0 ? -1 : 1;
    const x = outside * (q.b / 2 + BEHIND);
    // The chevrons point along the picture's width: the way the road turns. Toward r the board looks
    // forward, and its other side, which trucks see, shows the same.
    const way = hulp.mul(q.r, -outside);
    const face = hulp.cross(way, q.u);
    arrows.push({
      board: matrixAt({ p: at3(q, x, HEIGHT), r: way, u: q.u, t: face }),
      post: matrixAt(q, x, HEIGHT - 1.3),
    });
  }
  return arrows;
}

/** Adds the boards to the drawn track; returns how many there are. */
export function gk213Pijlen(group: THREE.Object3D, track: StuntTrack): number {
  const arrows = bendArrows(track);
  if (arrows.length === 0) return 0;
  const draw = (
    geo: THREE.BufferGeometry,
    material: THREE.Material,
    part: keyof BendArrow,
  ): void => {
    const o = new THREE.InstancedMesh(geo, material, arrows.length);
    arrows.forEach((arrow, k) => void o.setMatrixAt(k, arrow[part]));
    o.computeBoundingSphere();
    o.userData.s3baan = true;
    group.add(o);
  };
  const board = new THREE.MeshBasicMaterial({
    map: gk213PijlTex(),
    side: THREE.DoubleSide,
    toneMapped: false,
  });
  board.color.setScalar(1.15);
  const post = new THREE.MeshStandardMaterial({ color: 0x9ca3af, metalness: 0.6, roughness: 0.4 });
  draw(new THREE.PlaneGeometry(2.6, 1.3), board, 'board');
  draw(new THREE.BoxGeometry(0.16, 1.4, 0.16), post, 'post');
  return arrows.length;
}
