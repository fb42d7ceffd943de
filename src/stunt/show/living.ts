/** What lives along a stunt track: waving devils, bursts of confetti, an airliner, masts with live television. */
import { kwaliteit } from '../../core/base/quality';
import type { MeshInstance } from '../../core/shapes/mesh';
import type { Build } from '../../world/base/types';
import { gk218Vliegtuig } from '../../world/living/airliner';
import { gk218Momenten } from '../../world/living/moments';
import { type ClearWay, gk182Start } from '../../world/screens/drone';
import { gk218LiveMasten } from '../../world/screens/livemasts';
import { gk217TvMasten, type MastSpot } from '../../world/screens/masts';
import { punt } from '../point';
import type { StuntTrackPoint } from '../types';
import type { StuntWorld } from '../world/land/survey';
import { gk218Grimmox } from './devil';
import { MARGINS } from './parties';
import { besideDeck, type Clear, clearOf, groundUnder, inSight, toPoint } from './spots';

/** Devils stand beside the longest loops: how many, how far out (m), and how much room each needs (m). */
const DEVILS = 2;
const LOOPS = 3;
const DEVIL_OUT = [70, 85, 100, 115];
const DEVIL_ROOM = 14;
const DEVIL_HIGH = 42;
/** Its face, above its foot (m). */
const FACE = 28;

export function planDevils(w: StuntWorld): Build {
  const { track, room, floor } = w;
  const clear = clearOf(w, MARGINS);
  const spots: MeshInstance[] = [];
  const loops = track.extra.elementen
    .filter(({ soort }) => soort === 'looping')
    .sort((a, b) => b.s1 - b.s0 - (a.s1 - a.s0));
  const free = (x: number, z: number): boolean =>
    clear(x, z, DEVIL_ROOM, floor(x, z), floor(x, z) + DEVIL_HIGH) &&
    room.isFree({ x, z }, DEVIL_ROOM);
  for (const { s0, s1 } of loops.slice(0, LOOPS)) {
    if (spots.length === DEVILS) break;
    const q = punt(track, (s0 + s1) / 2);
    const tries = DEVIL_OUT.flatMap((out) => [besideDeck(q, out), besideDeck(q, -out)]);
    const open = tries.filter(([x, z]) => free(x, z));
    // Best where one sees his face on the way to the loop.
    const seen = open.find(([x, z]) => inSight(w, s0, [x, floor(x, z) + FACE, z]));
    const spot = seen ?? open[0];
    if (!spot) continue;
    const [x, z] = spot;
    room.claim({ x, z }, DEVIL_ROOM);
    const [y] = groundUnder(w, { x, z }, 7, 7);
    spots.push({ x, y, z, rot: toPoint(spot, punt(track, Math.max(0, s0 - 40))) });
  }
  return () => gk218Grimmox(w.groep, spots, w.night);
}

/** How near the player comes to a moment (m), and how far before the end the last one is (m). */
const NEAR = 35;
const NEAR_END = 30;
const END = 10;

export function placeMoments({ track, groep }: StuntWorld): void {
  const at = (s: number, r: number) => {
    const [x, y, z] = punt(track, s).p;
    return { x, y, z, r };
  };
  const stunts = track.extra.elementen.filter(({ soort }) => ['looping', 'kurk'].includes(soort));
  gk218Momenten(groep, [...stunts.map(({ s0 }) => at(s0, NEAR)), at(track.lengte - END, NEAR_END)]);
}

export function placeAirliner(w: StuntWorld): void {
  const { minX, maxX, minZ, maxZ } = w.box;
  gk218Vliegtuig(w, (minX + maxX) / 2, (minZ + maxZ) / 2, Math.hypot(maxX - minX, maxZ - minZ) / 2);
}

/**
 * A mast's screen hangs at least so high over the ground; beside a high road it hangs over the road
 * instead, in steps, up to the highest (m).
 */
const LOW = 10;
const RAISE = 8;
const HIGHEST = 34;
const SCREEN = 8;
const MAST_ROOM = 10;

/** A mast at the first of these distances where there is room, turned toward who comes. */
function mast(
  w: StuntWorld,
  q: StuntTrackPoint,
  side: number,
  outs: readonly number[],
  turn: number,
  clear: Clear,
): MastSpot[] {
  for (const out of outs) {
    const spot = besideDeck(q, side * (q.b / 2 + out));
    const [x, z] = spot;
    const [y] = groundUnder(w, { x, z }, 3, 3);
    const steps = Math.max(0, Math.ceil((q.p[1] + 1 - y - LOW) / RAISE));
    const hoog = LOW + steps * RAISE;
    if (hoog > HIGHEST || !w.room.isFree({ x, z }, 8)) continue;
    if (!clear(x, z, MAST_ROOM, y, y + hoog + SCREEN)) continue;
    w.room.claim({ x, z }, 8);
    return [{ x, y, z, kijk: toPoint(spot, q) - side * turn, hoog }];
  }
  return [];
}

const TV_OUT = [22, 30, 38, 46, 54];

/** A mast beside every checkpoint, with TV channels. */
export function planTvMasts(w: StuntWorld): Build | undefined {
  if (kwaliteit() === 'laag') return undefined;
  const clear = clearOf(w, MARGINS);
  const spots = w.track.extra.cp.flatMap((s, n) =>
    mast(w, punt(w.track, s), n % 2 ? 1 : -1, TV_OUT, 0.5, clear),
  );
  return () => gk217TvMasten(w, spots, 14, 7.9);
}

const LIVE_OUT = [26, 34, 42, 50, 58];
const LIVE_MOST = 5;

/** Beside every second checkpoint, across the road from its other mast. */
export function planLiveMasts(w: StuntWorld): Build {
  const clear = clearOf(w, MARGINS);
  const spots: MastSpot[] = [];
  for (const [n, s] of w.track.extra.cp.entries())
    if (n % 2 === 0 && spots.length < LIVE_MOST)
      spots.push(...mast(w, punt(w.track, s), 1, LIVE_OUT, 0.4, clear));
  return () => gk218LiveMasten(w, spots);
}

/** Where a drone is tried beside the road (m), so high over it, and how much room it needs (m). */
const FLIES = [8, 10, 12, 14, 16, 18, 20];
const ABOVE = 6.5;
const DRONE = 1.5;

/** The drone's picture, once all masts stand. */
export function stuntTelevision(w: StuntWorld): void {
  const { engine, groep, def, path, accent, space, floor } = w;
  const along = (side: number): Float32Array =>
    Float32Array.from(path.samples, ({ x, y, z, right: [rx, , rz] }) => {
      let free = 0;
      for (const off of FLIES) {
        const [px, py, pz] = [x + rx * side * off, y + ABOVE, z + rz * side * off];
        const min = [px - DRONE, py - DRONE, pz - DRONE] as const;
        const blocked = space([...min], [px + DRONE, py + DRONE, pz + DRONE]);
        // Right beside the rail it is still over its own road.
        if ((blocked && off > 14) || floor(px, pz) > py - 2) break;
        free = off;
      }
      return free;
    });
  const clear: ClearWay = { 1: along(1), [-1]: along(-1) } as ClearWay;
  gk182Start(engine, groep, def, accent, path, clear);
}
