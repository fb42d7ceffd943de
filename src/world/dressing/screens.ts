/** Big screens on posts that show the TV channels from both sides, turned toward the cars. */
import * as THREE from 'three';
import { doos, leegMesh, type MeshData, type MeshInstance } from '../../core/shapes/mesh';
import { ROAD_EDGE, STEP } from '../../track/model/circuits';
import { sampleAt } from '../../track/model/path';
import type { Side, Spot } from '../base/beside';
import { Faces } from '../base/faces';
import { placeCopies } from '../base/scatter';
import type { ScreenKind } from '../base/screens';
import { screenColour } from '../base/shapes';
import type { Build, World } from '../base/types';
import { gkKitBanner } from '../models/materials';
import { GK191_POORT_D, REACH } from './gate';
import { BEHIND_RAIL, isDry, onVerge } from './spots';

const START_SCREEN: ScreenKind = { wide: 22, high: 11, middle: 16, deep: 0.8 };
export const GIANT_SCREEN: ScreenKind = { wide: 23, high: 12, middle: 20, deep: 1.6 };

/** Half the distance between the posts (m), and the ground that the foot of one takes. */
const POSTS = 7;
const FOOT = 1.4;
/** The feet of one screen differ at most so much in height (m). */
const LEVEL = 2.5;

/** The cabinet and its posts, which reach into the ground; its front along +z. */
function cabinet({ wide, high, middle, deep }: ScreenKind): MeshData {
  const m = leegMesh();
  const steel = screenColour('#4b5563');
  const dark = screenColour('#1b2028');
  const [w, h, d] = [wide / 2 + 0.75, high / 2 + 0.75, deep / 2];
  doos(m, -w, middle - h, -d, w, middle + h, d, steel, dark);
  for (const x of [-POSTS, POSTS])
    doos(m, x - 0.4, -3, -0.4, x + 0.4, middle - h, 0.4, steel, screenColour('#334155'));
  doos(m, -POSTS, middle - h - 2.2, -0.15, POSTS, middle - h - 1.8, 0.15, steel);
  return m;
}

/** Draws screens of one kind, which all show the same channel. */
export function drawScreens(
  { engine, groep }: World,
  kind: ScreenKind,
  spots: readonly Spot[],
): void {
  if (spots.length === 0) return;
  const pictures = new Faces();
  for (const spot of spots)
    pictures.add({ ...spot, y: spot.y + kind.middle }, kind.wide, kind.high, kind.deep / 2 + 0.06);
  const faces = new THREE.Mesh(
    pictures.shape(),
    new THREE.MeshBasicMaterial({ map: gkKitBanner() }),
  );
  faces.geometry.computeBoundingSphere();
  faces.userData.brok = true;
  groep.add(faces);
  placeCopies(engine, groep, cabinet(kind), spots);
}

/** Two screens of any kind never stand nearer to each other (m). */
const APART = 60;

/** Whether no other screen stands near. */
export const isOnlyScreen = ({ common }: Pick<World, 'common'>, { x, z }: MeshInstance): boolean =>
  common.screens.every((o) => Math.hypot(o.x - x, o.z - z) >= APART);

/** The camera over the road (m), and where the ground may rise into its sight, as shares of the way. */
const EYE = 3;
const HILLS = [0.4, 0.5, 0.6, 0.7, 0.8, 0.9];

type Point = Pick<MeshInstance, 'x' | 'y' | 'z'>;

/** Whether the ground hides a point from who looks at it from the road, such as the dam of a bridge. */
export const behindHill = ({ floor }: World, from: Point, { x, y, z }: Point): boolean =>
  HILLS.some(
    (f) =>
      floor(from.x + (x - from.x) * f, from.z + (z - from.z) * f) >
      from.y + EYE + (y - from.y - EYE) * f,
  );

/** Turns a screen so that its front looks at the road so many metres before sample i. */
export function towardCars({ path }: World, spot: Spot, i: number, before: number): Spot {
  const { x, z } = sampleAt(path, 4 * i - before);
  return { ...spot, rot: Math.atan2(x - spot.x, z - spot.z) };
}

/** Places on the way from a screen to who looks at it (m); what stands at the rail is low. */
const BEFORE = [10, 16, 22];
const AT_RAIL = 16;

/** Whether nothing large stands right before a screen, such as a wall of rock. */
const isInSight = ({ L, room }: World, { x, z, rot }: Spot): boolean =>
  BEFORE.every((ahead) => {
    const p = { x: x + Math.sin(rot) * ahead, z: z + Math.cos(rot) * ahead };
    return L.idx(p.x, p.z, 40).d < AT_RAIL || room.isOpen(p);
  });

/**
 * Whether a screen's posts find free and level ground, all of it keeps clear of every road, and one
 * sees it from there.
 */
export function screenFits(w: World, { x, y, z, rot }: Spot, { wide }: ScreenKind): boolean {
  const at = (along: number) => ({ x: x + Math.cos(rot) * along, z: z - Math.sin(rot) * along });
  const feet = [-POSTS, POSTS].map(at);
  const heights = feet.map((foot) => w.floor(foot.x, foot.z));
  return (
    isOnlyScreen(w, { x, y, z }) &&
    isInSight(w, { x, y, z, rot }) &&
    [-wide / 2 - 1, 0, wide / 2 + 1].map(at).every((p) => w.L.idx(p.x, p.z, 40).d > BEHIND_RAIL) &&
    feet.every((foot) => w.room.isFree(foot, FOOT)) &&
    heights.every((h) => isDry(w, h) && Math.abs(h - y) < LEVEL)
  );
}

/** Takes the ground under a screen. */
export function claimScreen({ room, common }: World, spot: Spot, kind: ScreenKind): void {
  const { x, z, rot } = spot;
  common.screens.push({ ...spot, kind });
  for (const along of [-POSTS, 0, POSTS])
    room.claim({ x: x + Math.cos(rot) * along, z: z - Math.sin(rot) * along }, FOOT + 1);
}

/**
 * Where the two at the start may stand: samples from the line, and metres from the road. Seen from the
 * grid, the nearer ones hide behind the start gate.
 */
const SHIFTS = [0, 3, -3, 6, -6, 9, -9, 12, 15, 18, 21];
const OFFSETS = [ROAD_EDGE + 29, ROAD_EDGE + 33, ROAD_EDGE + 38, ROAD_EDGE + 23, ROAD_EDGE + 18];
/** In a street they stand in the row of houses, which leaves open what lies before them. */
const OFFSETS_TOWN = [ROAD_EDGE + 20, ROAD_EDGE + 21.5, ...OFFSETS];
const OPEN = ROAD_EDGE + 11;

/** From here one looks at the start, and earlier at the screen for those who come round (m along the lap). */
const GRID = -34;
const COMING = -130;
/** What rises more than this hides behind the race display (m per metre ahead). */
const STEEP = 0.22;

/**
 * How well a screen past the line shows from the grid: 2 when all of it stands beside the start gate
 * and below the race display, 1 when only the first, else 0.
 */
function seenFromGrid(w: World, { x, y, z, rot }: Spot, side: Side): 0 | 1 | 2 {
  const { path } = w;
  const eye = sampleAt(path, GRID);
  const gate = sampleAt(path, GK191_POORT_D);
  const [rx, , rz] = eye.right;
  const ahead = (px: number, pz: number): number =>
    Math.max(1, (pz - eye.z) * rx - (px - eye.x) * rz);
  /** how far a point lies to this side, as a share of its distance ahead */
  const out = (px: number, pz: number): number =>
    (side * ((px - eye.x) * rx + (pz - eye.z) * rz)) / ahead(px, pz);
  const tower = out(gate.x + gate.right[0] * side * REACH, gate.z + gate.right[2] * side * REACH);
  const { wide, high, middle } = START_SCREEN;
  const edges = [-wide / 2 - 1, wide / 2 + 1].map((along) =>
    out(x + Math.cos(rot) * along, z - Math.sin(rot) * along),
  );
  if (Math.min(...edges) < tower) return 0;
  const lowest = y + middle - high / 2;
  const hidden = [-wide / 2, 0, wide / 2].some((along) =>
    behindHill(w, eye, {
      x: x + Math.cos(rot) * along,
      y: lowest,
      z: z - Math.sin(rot) * along,
    }),
  );
  if (hidden) return 0;
  return y + middle + high / 2 - eye.y - EYE < STEEP * ahead(x, z) ? 2 : 1;
}

/** On ground so far above the road (m) one would have to look up to it. */
const HILLTOP = 8;

function startScreen(w: World, k: Side): Spot | null {
  let best: Spot | null = null;
  let seen = -1;
  // On the grid, the race display covers more of the left.
  for (const side of [-k, k] as Side[]) {
    for (const off of w.bioom === 'stad' ? OFFSETS_TOWN : OFFSETS) {
      for (const shift of SHIFTS) {
        const i = k * (15 + shift);
        const spot = towardCars(w, onVerge(w, i, side, off), i, 70);
        if (!screenFits(w, spot, START_SCREEN)) continue;
        const high = spot.y - sampleAt(w.path, STEP * i).y > HILLTOP;
        const now = k > 0 ? seenFromGrid(w, spot, side) : high ? 1 : 2;
        if (now === 2) return spot;
        if (now > seen) [best, seen] = [spot, now];
      }
    }
  }
  return best;
}

/** Claims of that radius and that far apart keep a view free (m). */
const VIEW = { radius: 0.5, step: 1.5 };
/** What is kept in sight of its width: between two of these not even a flagpole finds room. */
const SHARES = [-0.5, -0.375, -0.25, -0.125, 0, 0.125, 0.25, 0.375, 0.5];

/**
 * Keeps houses out of the view from a place of the road (m along the lap) to a whole screen or board, so
 * wide, as far as the ground lies so many metres from the middle of the road.
 */
export function keepInSight(
  { L, path, room }: World,
  { x, z, rot }: Spot,
  wide: number,
  from: number,
  clear: number,
): void {
  const eye = sampleAt(path, from);
  for (const share of SHARES) {
    const part = {
      x: x + Math.cos(rot) * share * wide,
      z: z - Math.sin(rot) * share * wide,
    };
    const far = Math.hypot(eye.x - part.x, eye.z - part.z);
    for (let d = 0; d < far; d += VIEW.step) {
      const p = {
        x: part.x + ((eye.x - part.x) * d) / far,
        z: part.z + ((eye.z - part.z) * d) / far,
      };
      if (L.idx(p.x, p.z, 40).d < clear) break;
      room.claim(p, VIEW.radius);
    }
  }
}

/** So much wider is what the grid sees free of flags: their cloths wave to one side of the pole (m). */
const CLOTH = 8;

/** One screen past the line for those on the grid, one before it for those who come round. */
export function startScreens(w: World): Build {
  const spots: Spot[] = [];
  for (const k of [1, -1] as const) {
    const spot = startScreen(w, k);
    if (!spot) continue;
    claimScreen(w, spot, START_SCREEN);
    spots.push(spot);
    if (w.bioom !== 'stad') continue;
    // From the grid nothing stands before it, on the pavement neither.
    if (k > 0) keepInSight(w, spot, START_SCREEN.wide + CLOTH, GRID, BEHIND_RAIL);
    else keepInSight(w, spot, START_SCREEN.wide, COMING, OPEN);
  }
  return () => drawScreens(w, START_SCREEN, spots);
}
