/**
 * The country around a circuit: hamlets and farms near the road, lamps and benches along the verge,
 * turbines and mountains far off. Where what stands is told by a plan (data/surroundings.ts).
 */

import * as THREE from 'three';
import type { Vec3 } from '../core/base/math';
import { rng } from '../core/base/noise';
import { decorDichtheid } from '../core/base/quality';
import { ownValue } from '../core/base/storage';
import { gfx2Aan } from '../core/picture/photolayer';
import { canvasTex, radialFill } from '../core/shapes/canvas';
import type { MeshInstance } from '../core/shapes/mesh';
import { GFX2_OMG_HOOGTE, type PlanRow, type SurroundingsPlan } from '../data/surroundings';
import { ROAD_HALF } from '../track/model/circuits';
import { sampleAt } from '../track/model/path';
import type { Landscape, TrackPath } from '../track/model/types';
import { isNight } from './base/light';
import { plotsMeet, type TurnedPlot } from './base/plots';
import type { Room } from './base/room';
import type { StandingModel } from './base/standing';
import { onLand } from './base/surface';
import type { Build, World } from './base/types';
import { placeTurbines } from './landmarks';
import { fitHeight, modelExists } from './models/merged';
import { planFor, TURBINE } from './models/plan';
import { fillTurbines, ROW_APART, TURBINE_CLEAR } from './turbinerows';

/** No part of a thing stands nearer to the middle of the road than this (m). */
const CLEAR = ROAD_HALF + 5;
/** Things along the verge stand behind the guardrail, in a strip so wide (m). */
const VERGE = CLEAR + 0.7;
const VERGE_WIDE = 1.2;
const SEA_CLEAR = 0.8;
/** Groups of so many, spread over so much of the lap (m). */
const GROUP = 3;
const GROUP_LONG = 120;
/** Lap length for which the counts are told (m), and the most they grow with a longer one. */
const LAP = 2400;
const LAP_MOST = 2.4;
/** Tries for everything that is wanted, and how many in a row before the next place is looked at. */
const TRIES = 30;
const PATIENCE = 12;
/**
 * The foot of a far mountain ends so far from the road (m), behind everything that grows and stands
 * there, and lies so much below it. One that would have to be much smaller for that isn't placed.
 */
const MOUNTAIN_CLEAR = 420;
const MOUNTAIN_LOW = 30;
const MOUNTAIN_LEAST = 0.5;
/** Ground that rises more than this share of a thing's height under it is too steep. */
const STEEP = 0.25;
/** Share of its size that a thing keeps free for itself, since none stands quite straight. */
const SPACE = 1.1;
/** What is flat or small casts no shadow. */
const NO_SHADOW = new Set(['hooi', 'fontein', 'krat', 'tonnen']);
const BUILDINGS = /^(k_gebouw|k_toren|k_huis|flat|stadsgebouw|gebouwen)/;
const LAMPS = new Set(['lantaarn', 'lamp2']);
/** Where on a lamp's height it glows. */
const GLOW = 0.97;

export interface SurroundingsAsk {
  /** names the circuit, and is the seed of everything in it */
  id: string;
  path: TrackPath;
  L: Landscape;
  plan: SurroundingsPlan;
  /** height of each model (m) */
  heights?: Readonly<Record<string, number>>;
  /** ground that is taken; what is placed claims its own */
  room?: Room;
}

export interface Surroundings {
  models: StandingModel[];
  turbines: MeshInstance[];
  /** where lamps glow at night */
  lamps: Vec3[];
}

/** The ground under a thing. */
const plotOf = (
  x: number,
  z: number,
  rot: number,
  [wide, deep]: readonly number[],
): TurnedPlot => ({
  x,
  z,
  way: [Math.cos(rot), -Math.sin(rot)],
  half: [SPACE * wide, SPACE * deep],
});

/** Decides where everything of a plan stands. Rows without a model are passed over. */
export function gfx2Omgeving(ask: SurroundingsAsk): Surroundings {
  const r = rng(ask.id.length * 131 + 5);
  const out: Surroundings = { models: [], turbines: [], lamps: [] };
  const taken: TurnedPlot[] = [];
  for (const row of ask.plan) {
    if (row[0] === TURBINE || modelExists(row[0])) layRow(ask, row, r, taken, out);
  }
  // Among themselves they stand closer than others may come.
  for (const plot of taken) ask.room?.claim(plot, Math.max(...plot.half));
  return out;
}

/** Everything a row wants, from its one generator. */
function layRow(
  { path, L, heights = GFX2_OMG_HOOGTE, room }: SurroundingsAsk,
  [key, count, from, to, kind]: PlanRow,
  r: () => number,
  taken: TurnedPlot[],
  out: Surroundings,
): void {
  const lap = path.totalLength;
  const longer = Math.min(LAP_MOST, Math.max(1, lap / LAP));
  const density = Math.max(0.5, decorDichtheid());
  const n = Math.round(count * (kind === 'weg' ? density : kind === 'ver' ? 1 : longer));
  const high = ownValue(heights, key) ?? 1;
  const { scale: size, half } = key === TURBINE ? { scale: 1, half: [4, 4] } : fitHeight(key, high);
  const wide = Math.max(...half);
  const radius = 0.9 * wide;
  const sea = L.zeeNiveau === null ? -Infinity : L.zeeNiveau + SEA_CLEAR;
  const ground = L.floor ?? ((x: number, z: number) => L.hoogte(x, z).y);
  const begin = r() * lap;
  const firstSide = r() < 0.5 ? 1 : -1;

  let standing = 0;
  // Where nothing fits, the row goes on at its next place.
  let passed = 0;
  let failed = 0;
  for (let attempt = 0; attempt < TRIES * n && standing + passed < n; attempt++) {
    if (failed >= PATIENCE && kind && kind !== 'ver') {
      passed++;
      failed = 0;
    }
    failed++;
    const nr = standing + passed;
    let d: number;
    let side: number;
    let off: number;
    if (kind === 'weg') {
      d = ((nr + r() * 0.3) / n) * lap;
      side = nr % 2 ? -1 : 1;
      off = VERGE + r() * VERGE_WIDE;
    } else if (kind === 'cluster') {
      const group = Math.floor(nr / GROUP);
      d = begin + (group * lap) / GROUP + (r() - 0.5) * GROUP_LONG;
      side = group % 2 ? -firstSide : firstSide;
      off = from + r() * (to - from);
    } else if (kind === 'rij') {
      d = begin + nr * ROW_APART + (r() - 0.5) * 10;
      side = firstSide;
      off = from + r() * 40;
    } else {
      d = r() * lap;
      side = r() < 0.5 ? 1 : -1;
      off = from + r() * (to - from);
    }
    const s = sampleAt(path, ((d % lap) + lap) % lap);
    const x = s.x + s.right[0] * side * off;
    const z = s.z + s.right[2] * side * off;
    // The front looks at the road.
    const facing = Math.atan2(-s.right[0] * side, -s.right[2] * side);
    const plot = plotOf(x, z, facing, half);
    // A row beside one stretch of the road may reach another.
    if (key === TURBINE && L.idx(x, z, TURBINE_CLEAR).d < TURBINE_CLEAR) continue;
    const built = kind !== 'ver' && taken.some((other) => plotsMeet(other, plot));
    let y: number;
    let most = Infinity;

    if (kind === 'ver') {
      let near = Infinity;
      for (let i = 0; i < path.samples.length; i += 3)
        near = Math.min(near, Math.hypot(path.samples[i].x - x, path.samples[i].z - z));
      most = (near - MOUNTAIN_CLEAR) / wide;
      if (most < MOUNTAIN_LEAST) continue;
      y = Math.min(L.hoogte(x, z).y, L.minY) - MOUNTAIN_LOW;
    } else if (kind === 'weg') {
      if (built || L.idx(x, z, 40).d < CLEAR || (room && !room.isFree({ x, z }, 0.5))) continue;
      y = ground(x, z);
      if (y < sea) continue;
    } else {
      const around = [
        [0, 0],
        [radius, 0],
        [-radius, 0],
        [0, radius],
        [0, -radius],
      ];
      if (!onLand(L, x, z)) continue;
      if (around.some(([a, b]) => L.idx(x + a, z + b, 60).d < CLEAR)) continue;
      const corner = 0.8 * radius;
      const feet = [
        ...around.map(([a, b]) => ground(x + 0.7 * a, z + 0.7 * b)),
        ...[1, -1].flatMap((a) => [1, -1].map((b) => ground(x + a * corner, z + b * corner))),
      ];
      y = Math.min(...feet);
      if (y < sea || Math.max(...feet) - y > Math.max(1, STEEP * high)) continue;
      if (built) continue;
      if (room && !room.isFree({ x, z }, radius)) continue;
    }

    const turn = kind === 'weg' ? 0 : (r() - 0.5) * 0.5;
    const scale =
      kind === 'ver' ? Math.min(0.8 + r() * 0.7, most) : kind === 'weg' ? 1 : 0.85 + r() * 0.3;
    const spot = {
      x,
      y,
      z,
      rot: facing + turn,
      tint: [0.92 + r() * 0.16, 0.92 + r() * 0.16, 0.92 + r() * 0.16] as Vec3,
    };
    const sides = half.map((side) => side * scale);
    if (kind === 'weg') room?.claim(spot, radius, 'slight');
    else if (kind !== 'ver') taken.push(plotOf(x, z, spot.rot, sides));
    if (key === TURBINE) out.turbines.push({ ...spot, y: y - 1, rot: spot.rot + Math.PI });
    else {
      const shadow = kind !== 'ver' && kind !== 'weg' && !NO_SHADOW.has(key);
      out.models.push({ ...spot, key, scale: size * scale, shadow });
    }
    if (LAMPS.has(key)) {
      // The lamp hangs at the front end of its mast.
      const front = 0.85 * half[1];
      const { rot } = spot;
      out.lamps.push([x + Math.sin(rot) * front, y + GLOW * high, z + Math.cos(rot) * front]);
    }
    standing++;
    failed = 0;
  }
}

/** The glow of all lamps, in one draw. */
function lampGlow(lamps: readonly Vec3[]): THREE.Points {
  const geo = new THREE.BufferGeometry();
  geo.setAttribute('position', new THREE.Float32BufferAttribute(lamps.flat(), 3));
  const map = canvasTex(64, 64, (c) =>
    radialFill(c, 64, 1, [
      [0, 'rgba(255,240,200,1)'],
      [0.25, 'rgba(255,200,120,0.7)'],
      [1, 'rgba(255,160,60,0)'],
    ]),
  );
  return new THREE.Points(
    geo,
    new THREE.PointsMaterial({
      map,
      size: 4.5,
      transparent: true,
      depthWrite: false,
      fog: false,
      blending: THREE.AdditiveBlending,
    }),
  );
}

/** What stands in the country around a circuit. */
export function surroundings(w: World): Build | undefined {
  if (!gfx2Aan()) return undefined;
  const { engine, groep, path, def, L, theme, bioom, room, common } = w;
  // A town has its own street lights, which light the road, and by night only its own windows are lit.
  const foreign = ([key]: PlanRow): boolean =>
    bioom === 'stad' && (LAMPS.has(key) || (isNight(theme) && BUILDINGS.test(key)));
  const plan = planFor(def.id, bioom).filter((row) => !foreign(row));
  const ask = { id: def.id, path, L, plan, room };
  const { models, turbines: row, lamps } = gfx2Omgeving(ask);
  const turbines = fillTurbines(ask, row);
  const wanted = plan.find(([key]) => key === TURBINE)?.[1];
  if (wanted) common.fixed['wind turbines'] = [wanted, turbines.length];
  common.models.push(...models);
  return () => {
    placeTurbines(engine, groep, turbines);
    if (lamps.length > 0 && isNight(theme)) groep.add(lampGlow(lamps));
  };
}
