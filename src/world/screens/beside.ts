/**
 * Where big screens stand beside a circuit or in the streets of a city: turned toward the cars, on level
 * ground that nobody has taken, and never two close together. The live ones choose first.
 */

import { doos, leegMesh, type MeshData } from '../../core/shapes/mesh';
import { GRASS_W, ROAD_EDGE, STEP } from '../../track/model/circuits';
import { sampleAt } from '../../track/model/path';
import type { Side, Spot } from '../base/beside';
import type { ScreenKind } from '../base/screens';
import { screenColour } from '../base/shapes';
import type { Build, World } from '../base/types';
import { gk217Licht } from '../dressing/festivities';
import { behindHill, claimScreen, screenFits, towardCars } from '../dressing/screens';
import { onVerge, standsBetween } from '../dressing/spots';
import { type ClearWay, gk182Start } from './drone';
import { gk218LiveMasten, liveScreen } from './livemasts';
import { gk217TvMasten, type MastSpot, placeShining } from './masts';

/** A screen looks at the road so many metres before it, less far where it would reach over the rail. */
const LOOKS = [70, 45, 30, 20];
/** In a street large ones fit only when they look nearly across it. */
const CLOSE_LOOKS = [...LOOKS, 12, 8];
/** A spot that is taken or uneven moves on by so much (m), this often. */
const NEXT = 12;
const TRIES = 12;

/** So far before where a screen looks one should see it coming (m), and how far a stand reaches (m). */
const COMING = 40;
const STAND = 14;

const inTown = ({ bioom }: Pick<World, 'bioom'>): boolean => bioom === 'stad';

/** From the middle of the road: right behind the pavement in a town, else so far from the kerb (m). */
export const standsOut = (w: World, out: number): number =>
  inTown(w) ? ROAD_EDGE + GRASS_W + 1.8 : ROAD_EDGE + out;

/** A free place for a screen so far from the road, at a distance along the lap or soon after it (m). */
export function findScreen(
  w: World,
  d: number,
  side: Side,
  off: number,
  kind: ScreenKind,
  tries = TRIES,
): Spot | null {
  for (const [looks, most] of [
    [LOOKS, tries],
    [CLOSE_LOOKS, 2 * tries],
  ] as const) {
    for (let k = 0; k < most; k++) {
      const i = Math.round((d + NEXT * k) / STEP);
      const place = onVerge(w, i, k % 2 ? (-side as Side) : side, off);
      for (const before of looks) {
        const spot = towardCars(w, place, i, before);
        if (!screenFits(w, spot, kind)) continue;
        const eye = sampleAt(w.path, STEP * i - before);
        if (behindHill(w, eye, { ...spot, y: spot.y + kind.middle })) continue;
        const coming = sampleAt(w.path, STEP * i - before - COMING);
        if (w.common.people.stands.some((at) => standsBetween(coming, spot, at, STAND))) continue;
        claimScreen(w, spot, kind);
        return spot;
      }
    }
  }
  return null;
}

/** The two largest: where they are tried, as shares of the lap and metres more, and on which side. */
const BIG: readonly (readonly [number, number, Side])[] = [
  [0.03, 24, 1],
  [0.03, 24, -1],
  [0.5, 0, 1],
  [0.5, 0, -1],
  [0.25, 0, 1],
  [0.75, 0, -1],
];
const BIG_MOST = 2;
const BIG_OUT = 29;
/** Their scale, and that in a street; how high their middle is (m). */
const BIG_SCALE = { open: 0.72, street: 0.45 };
const BIG_MIDDLE = { open: 19, street: 14 };

/** Three on masts, by their shares of the lap. */
const MASTS = [0.04, 0.37, 0.7];
const MAST: ScreenKind = { wide: 15.2, high: 5.9, middle: 12, deep: 1 };
const MAST_OUT = 22;

const asMast = ({ x, y, z, rot }: Spot): MastSpot => ({ x, y, z, kijk: rot });

function bigFrame({ wide, high, middle }: ScreenKind): MeshData {
  const m = leegMesh();
  const steel = screenColour('#1b1e24');
  const [w, h] = [wide / 2 + 0.7, high / 2 + 0.5];
  doos(m, -w, middle - h, -1.3, w, middle + h, -0.1, steel);
  for (const k of [-0.35, 0.35])
    doos(m, k * wide - 0.5, -3, -1.3, k * wide + 0.5, middle - h, -0.3, steel);
  return m;
}

/** The largest screens that show the drone's picture. */
export function bigLiveScreens(w: World): Build {
  const { path, groep } = w;
  const size = inTown(w) ? 'street' : 'open';
  const scale = BIG_SCALE[size];
  const kind: ScreenKind = {
    wide: 36 * scale,
    high: 14 * scale,
    middle: BIG_MIDDLE[size],
    deep: 1.2,
  };
  const spots: Spot[] = [];
  for (const [share, more, side] of BIG) {
    if (spots.length === BIG_MOST) break;
    const d = share * path.totalLength + more;
    const spot = findScreen(w, d, side, standsOut(w, BIG_OUT), kind, 1);
    if (spot) spots.push(spot);
  }
  return () => {
    placeShining(w, bigFrame(kind), spots);
    for (const spot of spots) groep.add(liveScreen({ ...spot, y: spot.y + kind.middle }, scale));
  };
}

/** Smaller ones on masts, whose backs show a channel. */
export function liveMasts(w: World): Build {
  const spots = MASTS.flatMap((share, k) => {
    const side = k % 2 ? 1 : -1;
    return findScreen(w, share * w.path.totalLength, side, standsOut(w, MAST_OUT), MAST) ?? [];
  });
  w.common.fixed['live masts'] = [MASTS.length, spots.length];
  return () => gk218LiveMasten(w, spots.map(asMast));
}

/** TV masts around the whole lap: metres between two, and size; those of a street are smaller. */
const TV = {
  open: { every: 300, start: 68, wide: 14, high: 7.9 },
  street: { every: 260, start: 44, wide: 11, high: 6.2 },
};

/** Then it is nearly as far to the next one. */
const TV_TRIES = 9;

export function tvMasts(w: World): Build {
  const { every, start, wide, high } = TV[inTown(w) ? 'street' : 'open'];
  const step = gk217Licht() ? 2 * every : every;
  const kind: ScreenKind = { wide, high, middle: 9 + high / 2, deep: 0.9 };
  const spots: Spot[] = [];
  let nr = 0;
  for (let d = start; d < w.path.totalLength - 40; d += step, nr++) {
    const spot = findScreen(w, d, nr % 2 ? -1 : 1, standsOut(w, MAST_OUT), kind, TV_TRIES);
    if (spot) spots.push(spot);
  }
  w.common.fixed['TV masts'] = [nr, spots.length];
  return () => gk217TvMasten(w, spots.map(asMast), wide, high);
}

/** Where a drone is tried beside the road, from near to far (m), and how much room it needs. */
const FLIES = [8, 10, 12, 14, 16, 18, 20];
const ROOM = 1.5;
/** Ground that rises so far over the road is in its way (m). */
const HILL = 5;

function clearWay({ path: { samples }, room, floor }: World): ClearWay {
  const along = (side: Side): Float32Array =>
    Float32Array.from(samples, ({ x, y, z, right: [rx, , rz] }) => {
      let free = 0;
      for (const off of FLIES) {
        const spot = { x: x + rx * side * off, z: z + rz * side * off, y: 0 };
        if (!room.isOpen(spot, ROOM) || floor(spot.x, spot.z) > y + HILL) break;
        free = off;
      }
      return free;
    });
  return { 1: along(1), [-1]: along(-1) } as Record<Side, Float32Array>;
}

/** The drone and its picture, once all screens stand. */
export const liveTelevision = (w: World): void =>
  gk182Start(w.engine, w.groep, w.def, '#ff6600', w.path, clearWay(w));
