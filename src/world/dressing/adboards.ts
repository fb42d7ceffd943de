/** Low advertising boards along the straights, by turns left and right. */
import * as THREE from 'three';
import { merkId } from '../../core/base/brand';
import { canvasTex } from '../../core/shapes/canvas';
import { fitText } from '../../core/shapes/lettering';
import { doos, leegMesh, type MeshData } from '../../core/shapes/mesh';
import { ROAD_EDGE } from '../../track/model/circuits';
import type { Side, Spot } from '../base/beside';
import { placeCopies } from '../base/scatter';
import { beforeScreen } from '../base/screens';
import { screenColour } from '../base/shapes';
import { onWall } from '../base/surface';
import type { Build, World } from '../base/types';
import { isDry, onVerge } from './spots';

/** Samples to the first board and between two, and how straight the road must be (rad a sample). */
const FIRST = 30;
const EVERY = 40;
const STRAIGHT = 0.02;
/** Where something stands, a board moves on by so many samples. */
const SHIFTS = [0, 3, -3, 6, -6, 9, -9];
/** From the middle of the road, and how deep its posts reach (m). */
const OFF = ROAD_EDGE + 7.6;
const DEEP = 1;
/** Size of a board and where its middle hangs (m). */
const WIDE = 7;
const HIGH = 1.3;
const MIDDLE = 1.1;

const BOARDS = (): readonly (readonly [text: string, letters: string, ground: string])[] => [
  [merkId() === 'mervald' ? 'Mervald' : 'ZELVO BRAKK', '#ff6600', '#0b1020'],
  ['P3lmora', '#ffffff', '#1f2a44'],
  ['TURBO OIL', '#111111', '#f2c14e'],
  ['FAST TYRES', '#ffffff', '#c0262b'],
  ['RACE FUEL', '#ffffff', '#1f7a3a'],
];

/** All boards below each other in one picture. */
function boardPicture(): THREE.Texture {
  const boards = BOARDS();
  return canvasTex(512, 96 * boards.length, (ctx) => {
    boards.forEach(([text, letters, ground], k) => {
      ctx.fillStyle = ground;
      ctx.fillRect(0, 96 * k, 512, 96);
      ctx.fillStyle = letters;
      fitText(ctx, text, 62, 460, 'italic');
      ctx.fillText(text, 256, 96 * k + 50);
    });
  });
}

/** The faces of all boards, front and back, each with its row of the picture. */
function boardFaces(spots: readonly Spot[]): THREE.BufferGeometry {
  const p: number[] = [];
  const n: number[] = [];
  const uv: number[] = [];
  const index: number[] = [];
  const rows = BOARDS().length;
  spots.forEach(({ x, y, z, rot }, nr) => {
    for (const turn of [rot, rot + Math.PI]) {
      const [c, d] = [Math.cos(turn), Math.sin(turn)];
      const first = p.length / 3;
      for (const [u, v] of [
        [0, 0],
        [1, 0],
        [1, 1],
        [0, 1],
      ]) {
        const along = (u - 0.5) * WIDE;
        p.push(x + c * along + 0.05 * d, y + MIDDLE + (v - 0.5) * HIGH, z - d * along + 0.05 * c);
        n.push(d, 0, c);
        uv.push(u, 1 - ((nr % rows) + 1 - v) / rows);
      }
      index.push(first, first + 1, first + 2, first, first + 2, first + 3);
    }
  });
  const geo = new THREE.BufferGeometry();
  geo.setAttribute('position', new THREE.Float32BufferAttribute(p, 3));
  geo.setAttribute('normal', new THREE.Float32BufferAttribute(n, 3));
  geo.setAttribute('uv', new THREE.Float32BufferAttribute(uv, 2));
  geo.setIndex(index);
  geo.computeBoundingSphere();
  return geo;
}

function frame(): MeshData {
  const m = leegMesh();
  const black = screenColour('#16171a');
  doos(m, -WIDE / 2 - 0.05, 0.4, -0.04, WIDE / 2 + 0.05, 1.8, 0.04, black);
  for (const x of [-3, 0, 3]) doos(m, x - 0.05, -DEEP, -0.05, x + 0.05, 0.5, 0.05, black);
  return m;
}

export function adBoards(w: World): Build {
  const { engine, groep, path, L, room, floor, common } = w;
  const spots: Spot[] = [];
  const n = path.samples.length;
  const find = (i: number, side: Side): Spot | undefined => {
    const spot = onVerge(w, i, side, OFF);
    const clear = L.idx(spot.x, spot.z, 30).d > ROAD_EDGE + 7;
    if (!clear || !isDry(w, spot.y) || onWall(floor, spot.x, spot.z)) return undefined;
    const parts = [-3, 0, 3].map((ahead) => onVerge(w, i, side, OFF, ahead));
    // Both ends reach the ground; across the verge it may slope.
    const fits = parts.every((p) => {
      const rise = p.y - spot.y;
      return rise < 0.5 && rise > 0.2 - DEEP && room.isFree(p, 1) && !beforeScreen(w, p);
    });
    return fits ? spot : undefined;
  };
  let wanted = 0;
  for (let i = FIRST, nr = 0; i < n; i += EVERY, nr++) {
    if (Math.abs(path.samples[i].turn) > STRAIGHT) continue;
    wanted++;
    const sides: readonly Side[] = nr % 2 ? [-1, 1] : [1, -1];
    for (const [side, shift] of sides.flatMap((k) => SHIFTS.map((shift) => [k, shift] as const))) {
      const at = i + shift;
      if (at >= n || Math.abs(path.samples[at].turn) > STRAIGHT) continue;
      const spot = find(at, side);
      if (!spot) continue;
      room.claim(spot, 3.4, 'slight');
      spots.push(spot);
      break;
    }
  }
  common.fixed['boards along straights'] = [wanted, spots.length];
  return () => {
    if (spots.length === 0) return;
    const boards = new THREE.Mesh(
      boardFaces(spots),
      new THREE.MeshStandardMaterial({ map: boardPicture(), roughness: 0.6 }),
    );
    boards.userData.brok = true;
    groep.add(boards);
    placeCopies(engine, groep, frame(), spots);
  };
}
