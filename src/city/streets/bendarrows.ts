/**
 * Boards on the outside of every corner of a city that point the way the road turns: between its houses one
 * street looks like the next, and the lap takes none of them straight on.
 */
import * as THREE from 'three';
import type { Vec3 } from '../../core/base/math';
import { canvasTex } from '../../core/shapes/canvas';
import { STEP } from '../../track/model/circuits';
import { RAIL } from '../../track/model/roadtables';
import type { PathSample } from '../../track/model/types';
import { beside, type Spot } from '../../world/base/beside';
import type { Build } from '../../world/base/types';
import { towardCars } from '../../world/dressing/screens';
import { CityLayer, type Stad2Mesh, WHOLE_PICTURE } from '../base/mesh';
import type { CityWorld } from '../base/site';

/** A corner turns more than this at every sample, and so much altogether (rad). */
const TURNING = 0.06;
const CORNER = 0.7;
/** Boards stand between these shares of it, so far apart along the guardrail, and this far behind that (m). */
const SHARES = [0.12, 0.88] as const;
const APART = 7.5;
const BEHIND = 0.7;
/** They look at cars that are still so far before them (m). */
const READ_FROM = 45;
/** Half their width, their edges over the ground, and half a post (m). */
const HALF = 2;
const EDGES = [1, 2.6] as const;
const POST = 0.08;

const FACE: Vec3 = [1.15, 1.15, 1.15];
const STEEL: Vec3 = [0.09, 0.1, 0.12];
/** A white place in the picture, for what has none. */
const PLAIN = [0.5, 0.02] as const;

const chevrons = (): THREE.Texture =>
  canvasTex(256, 102, (ctx, w, h) => {
    ctx.fillStyle = '#fff';
    ctx.fillRect(0, 0, w, h);
    ctx.fillStyle = '#0b1220';
    ctx.fillRect(0, 7, w, h - 14);
    ctx.fillStyle = '#ffd400';
    for (const x of [22, 96, 170]) {
      ctx.beginPath();
      for (const [dx, y] of [
        [0, 16],
        [30, 16],
        [64, h / 2],
        [30, h - 16],
        [0, h - 16],
        [34, h / 2],
      ])
        ctx.lineTo(x + dx, y);
      ctx.fill();
    }
  });

interface Corner {
  /** its first sample, and how many it has */
  from: number;
  count: number;
  /** how far the road turns (rad); positive to the driver's right */
  turn: number;
}

/** The corners of a lap, in order. */
export function cornersOf(samples: readonly PathSample[]): Corner[] {
  const list: Corner[] = [];
  samples.forEach(({ turn }, i) => {
    if (Math.abs(turn) < TURNING) return;
    const last = list.at(-1);
    if (last && last.from + last.count === i && last.turn * turn > 0) {
      last.count++;
      last.turn += turn;
    } else list.push({ from: i, count: 1, turn });
  });
  return list.filter(({ turn }) => Math.abs(turn) > CORNER);
}

/** A board with its posts; `way` is 1 where its arrows point to the right of who reads it. */
function layBoard(m: Stad2Mesh, { x, y, z, rot }: Spot, way: 1 | -1): void {
  const [c, s] = [Math.cos(rot), Math.sin(rot)];
  const at = (along: number, up: number, out: number): Vec3 => [
    x + c * along + s * out,
    y + up,
    z - s * along + c * out,
  ];
  const panel = (
    [a0, a1]: readonly [number, number],
    [y0, y1]: readonly [number, number],
    out: 1 | -1,
    picture: boolean,
  ): void => {
    const d = picture ? 0.05 : 0.02 * out;
    const uv = WHOLE_PICTURE.map(([u, v]) =>
      picture ? ([way > 0 ? u : 1 - u, v] as const) : PLAIN,
    );
    const [p, q, r, t] = uv;
    m.quad(
      at(a0, y0, d),
      at(a1, y0, d),
      at(a1, y1, d),
      at(a0, y1, d),
      [s * out, 0, c * out],
      [p, q, r, t],
      picture ? FACE : STEEL,
    );
  };
  panel([-HALF, HALF], EDGES, 1, true);
  panel([-HALF, HALF], EDGES, -1, false);
  for (const side of [-0.7, 0.7]) {
    const post = [side * HALF - POST, side * HALF + POST] as const;
    for (const out of [1, -1] as const) panel(post, [-0.5, EDGES[0]], out, false);
  }
}

export function cityBendArrows(w: CityWorld): Build {
  const { path, L, groep } = w;
  const boards = new CityLayer(300);
  for (const { from, count, turn } of cornersOf(path.samples)) {
    const outside = turn > 0 ? 1 : -1;
    const inner = STEP * count;
    const row = (SHARES[1] - SHARES[0]) * (inner + Math.abs(turn) * (RAIL + BEHIND));
    const many = Math.round(row / APART);
    for (let k = 0; k <= many; k++) {
      const d = STEP * from + inner * (SHARES[0] + ((SHARES[1] - SHARES[0]) * k) / many);
      const spot = beside(w, d, outside, RAIL + BEHIND, '+z');
      // Where the lap comes by again, a board would stand on that road.
      if (L.idx(spot.x, spot.z, 40).d < RAIL) continue;
      layBoard(
        boards.at(spot.x, spot.z),
        towardCars(w, spot, d / STEP, READ_FROM),
        turn > 0 ? 1 : -1,
      );
    }
  }
  return () => {
    boards.place(groep, () => new THREE.MeshBasicMaterial({ map: chevrons(), vertexColors: true }));
  };
}
