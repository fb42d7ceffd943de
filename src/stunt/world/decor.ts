/**
 * The event ground: stands, crowds, boards, tents and flags where something happens along a stunt
 * track, and a stadium around its start. Everything claims its ground; the same track always gets the
 * same.
 */

import { hex2rgb3, type Vec3 } from '../../core/base/math';
import { rng } from '../../core/base/noise';
import { gk199LichtMob, kwaliteit } from '../../core/base/quality';
import { decorAnim } from '../../core/picture/engine';
import type { StandingModel } from '../../world/base/standing';
import { drawModels, fitHeight, modelExists } from '../../world/models/merged';
import {
  asModels,
  type CrowdPerson,
  gk184Persoon,
  peopleExist,
  type Thing,
} from '../../world/models/people';
import { DS, punt } from '../point';
import type { StuntTrackPoint } from '../types';
import { type Foot, measure, type StuntWorld, settle } from './land/survey';
import { nearRoad, roadDistance } from './road/near';

/** A list of models that stand for one kind of thing, and its height at scale 1 (m). */
interface Kind {
  keys: readonly string[];
  height: number;
}

const KINDS = {
  covered: { keys: ['k_grandStandCovered', 'k_grandStandAwning'], height: 10 },
  round: { keys: ['k_grandStandRound'], height: 9 },
  large: { keys: ['k_grandStandCovered'], height: 10 },
  board: { keys: ['k_billboard', 'k_billboardDouble_exclusive', 'k_billboardLow'], height: 8 },
  back: { keys: ['k_billboard', 'k_billboardDouble_exclusive'], height: 11 },
  tower: { keys: ['k_bannerTowerRed', 'k_bannerTowerGreen'], height: 9 },
  mast: { keys: ['k_lightPostLarge'], height: 13 },
  lights: { keys: ['k_lightColored'], height: 7 },
  spot: { keys: ['p_spot'], height: 2.4 },
  flag: { keys: ['k_flagCheckers', 'k_flagRed', 'k_flagGreen'], height: 6.5 },
  parasol: { keys: ['p_parasol'], height: 2.7 },
  tent: { keys: ['k_tent', 'k_tentLong'], height: 4.2 },
  speaker: { keys: ['p_speaker'], height: 2.6 },
  balloons: { keys: ['p_ballonnen'], height: 2.4 },
} satisfies Record<string, Kind>;

const STANDS: ReadonlySet<Kind> = new Set([KINDS.covered, KINDS.round, KINDS.large]);

/** A spot every 22 m, in points, where the road isn't steeper than this (level share of its way). */
const EVERY = 44;
const STEEP = 0.3;
/** How far around a place the crowds gather, before and after it (m). */
const AROUND = { ends: 320, checkpoint: [50, 40], stunt: [60, 40] } as const;
const STUNTS = ['looping', 'kurk', 'gat'];
/** The stadium stands only so far from the start (m), one thing every so many metres. */
const STADIUM = { reach: 420, every: 34, beyond: 70 };
/** A helicopter keeps so far above the highest road (m). */
const HELI = { above: 20, least: 95 };

/** Share of the crowds that this device shows. */
export function density(): number {
  if (kwaliteit() === 'laag') return 0.35;
  if (gk199LichtMob()) return 0.5;
  return kwaliteit() === 'middel' ? 0.75 : 1;
}

type Flat = readonly [x: number, z: number];

const turnTo = ([x, z]: Flat, [tx, tz]: Flat): number => Math.atan2(tx - x, tz - z);

interface Ground {
  w: StuntWorld;
  r: () => number;
  shirt: Vec3;
  tents: readonly Vec3[];
  /** whether a thing of this radius may stand so far from the road */
  free: (spot: Flat, margin: number, radius: number) => boolean;
}

/** So many people beside a thing, spread along it, who look the same way. */
function fans(
  { w, r, shirt }: Ground,
  [x, z]: Flat,
  turn: number,
  count: number,
  wide: number,
  before: number,
): CrowdPerson[] {
  const people: CrowdPerson[] = [];
  for (let k = 0; k < Math.round(count); k++) {
    const aside = (r() - 0.5) * wide;
    const px = x + Math.cos(turn) * aside + Math.sin(turn) * before;
    const pz = z - Math.sin(turn) * aside + Math.cos(turn) * before;
    people.push(gk184Persoon(r, px, w.floor(px, pz), pz, turn, shirt));
  }
  return people;
}

function thing(
  { w }: Ground,
  kind: Kind,
  [x, z]: Flat,
  rot: number,
  scale: number,
  more: Partial<Thing> = {},
): StandingModel[] {
  const keys = kind.keys.filter(modelExists);
  const put = { x, y: w.floor(x, z), z, rot, scale, ...more };
  const models = asModels(keys, [put], kind.height);
  // Stands get a foot of their own.
  return STANDS.has(kind) ? models : models.flatMap((m) => settle(w.floor, m));
}

const behind = ([x, z]: Flat, turn: number, metres: number): Flat => [
  x - Math.sin(turn) * metres,
  z - Math.cos(turn) * metres,
];

/**
 * How far behind a board another one looks the other way (m, as modelled): any nearer, and its back
 * would lie before the picture. Those with two pictures need none.
 */
const BACK_TO_BACK: Readonly<Record<string, number>> = { k_billboard: 0.52, k_billboardLow: 0.75 };

function boardPair(g: Ground, kind: Kind, spot: Flat, turn: number, scale: number, k: number) {
  const front = thing(g, kind, spot, turn, scale, { k });
  return front.flatMap((board) => {
    const gap = BACK_TO_BACK[board.key];
    if (!gap) return board;
    const [x, z] = behind(spot, turn, gap * board.scale);
    return [board, { ...board, x, z, rot: turn + Math.PI }];
  });
}

/** A board right behind a stand, so that nobody sees its bare back. */
function coverBack(g: Ground, spot: Flat, turn: number, scale: number): void {
  const back = behind(spot, turn, 7 * scale - 0.45);
  // The one that would look at the stand is left out.
  g.w.invite({ models: boardPair(g, KINDS.back, back, turn, 0.9 * scale, 0).slice(-1) });
}

function backWall(model: StandingModel, turn: number): Foot {
  const { x, y, z } = model;
  const { height, half } = measure(model);
  const [wide, deep] = half;
  const [px, pz] = behind([x, z], turn, deep + 0.2);
  return { x: px, z: pz, turn, half: [wide, 0.15], low: y - 1, top: y + 0.8 * height };
}

/**
 * A stand with its fans. It stands on the ground at its front edge; where that falls away farther
 * back, a foot carries it.
 */
function stand(
  g: Ground,
  kind: Kind,
  spot: Flat,
  turn: number,
  scale: number,
  cheering: readonly CrowdPerson[],
): void {
  const models = thing(g, kind, spot, turn, scale);
  const feet = models.flatMap((m): Foot[] => {
    const { half } = fitHeight(m.key, kind.height * scale);
    const lowest = (z: number): number =>
      Math.min(
        ...[-1, -0.5, 0, 0.5, 1].map((x) =>
          g.w.floor(
            m.x + Math.cos(turn) * x * half[0] + Math.sin(turn) * z * half[1],
            m.z - Math.sin(turn) * x * half[0] + Math.cos(turn) * z * half[1],
          ),
        ),
      );
    m.y = lowest(1);
    const low = Math.min(lowest(0), lowest(-1));
    return m.y - low < 0.1 ? [] : [{ x: m.x, z: m.z, turn, half, top: m.y, low: low - 0.5 }];
  });
  // Plain devices see a wall in place of two boards.
  if (kwaliteit() === 'laag' && kind !== KINDS.round)
    for (const m of models) feet.push(backWall(m, turn));
  if (!g.w.invite({ models, feet, cheering })) return;
  if (kwaliteit() !== 'laag' && kind !== KINDS.round) coverBack(g, spot, turn, scale);
}

type Place = (g: Ground, at: Roadside) => void;

/** A spot beside the road: which way the road runs there, and to which side the spot lies. */
interface Roadside {
  q: StuntTrackPoint;
  /** the road's level direction, and across it */
  along: Flat;
  across: Flat;
  side: number;
  /** distance from the road's middle (m) */
  away: number;
}

const spotAt = ({ q, across, side }: Roadside, away: number): Flat => [
  q.p[0] + side * away * across[0],
  q.p[2] + side * away * across[1],
];

const toRoad = (spot: Flat, { q }: Roadside): number => turnTo(spot, [q.p[0], q.p[2]]);

/** One thing at a spot, if it's free. */
const single =
  (kind: Kind | ((g: Ground) => Kind), margin: number, radius: number, scale: number, turned = 0) =>
  (g: Ground, at: Roadside): void => {
    const spot = spotAt(at, at.away);
    if (!g.free(spot, margin, radius)) return;
    const what = typeof kind === 'function' ? kind(g) : kind;
    if (g.w.invite({ models: thing(g, what, spot, toRoad(spot, at) + turned, scale) }))
      g.w.room.claim({ x: spot[0], z: spot[1] }, radius);
  };

const roadsideStand: Place = (g, at) => {
  const spot = spotAt(at, at.away + 9);
  if (!g.free(spot, 14, 9)) return;
  const kind = g.r() < 0.75 ? KINDS.covered : KINDS.round;
  const turn = toRoad(spot, at);
  g.w.room.claim({ x: spot[0], z: spot[1] }, 9);
  stand(g, kind, spot, turn, 1.15, fans(g, spot, turn, 18 * density(), 11, 3.4));
};

const boards: Place = (g, at) => {
  const spot = spotAt(at, at.away);
  if (!g.free(spot, 9, 3)) return;
  const k = Math.floor(3 * g.r());
  const models = boardPair(g, KINDS.board, spot, toRoad(spot, at), 1.2, k);
  if (g.w.invite({ models })) g.w.room.claim({ x: spot[0], z: spot[1] }, 3);
};

const tent: Place = (g, at) => {
  const spot = spotAt(at, at.away + 5);
  if (!g.free(spot, 12, 3.5)) return;
  const kind = g.r() < 0.5 ? KINDS.tent : KINDS.parasol;
  const turn = toRoad(spot, at) + 0.4 * (g.r() - 0.5);
  const tint = g.tents[Math.floor(g.r() * g.tents.length)];
  const models = thing(g, kind, spot, turn, 1.2, kind === KINDS.tent ? { tint } : {});
  if (g.w.invite({ models })) g.w.room.claim({ x: spot[0], z: spot[1] }, 3.5);
};

const byNight = ({ w }: Ground): boolean => ['nacht', 'hel'].includes(w.thema);
const light = single(
  (g) => (byNight(g) ? KINDS.lights : g.r() < 0.5 ? KINDS.tower : KINDS.mast),
  9,
  2,
  1.2,
);
const flag = single(KINDS.flag, 9, 1, 1.1, Math.PI / 2);
const spotlight = single(KINDS.spot, 9, 1.5, 1.3);

/** What stands at a spot; the kinds take turns. */
const TURNS: readonly Place[] = [
  roadsideStand,
  tent,
  boards,
  (g, at) => (byNight(g) ? spotlight : flag)(g, at),
  light,
  tent,
  boards,
  flag,
];

/** A loose row of people who found a place of their own. */
function spectators(g: Ground, at: Roadside): void {
  const { w, r, shirt } = g;
  const { q, along, across, side } = at;
  const [x, z] = spotAt(at, at.away);
  const count = Math.round((5 + 7 * r()) * density() * (q.p[1] < 40 ? 1 : 0.5));
  for (let k = 0; k < count; k++) {
    const ahead = (r() - 0.5) * 16;
    const out = side * (r() - 0.4) * 4;
    const spot: Flat = [
      x + along[0] * ahead + across[0] * out,
      z + along[1] * ahead + across[1] * out,
    ];
    if (!g.free(spot, 7, 0.4)) continue;
    const cheers = r() < 0.65;
    const turn = toRoad(spot, at) + 0.5 * (r() - 0.5);
    const person = gk184Persoon(r, spot[0], w.floor(...spot), spot[1], turn, shirt);
    w.invite({ models: [], [cheers ? 'cheering' : 'standing']: [person] });
  }
}

/** Whether something happens at a distance along the track. */
function hotspots({ track }: StuntWorld): (s: number) => boolean {
  const { lengte, extra } = track;
  const ranges = [
    [0, AROUND.ends],
    [lengte - AROUND.ends, lengte + 10],
    ...extra.cp.map((s) => [s - AROUND.checkpoint[0], s + AROUND.checkpoint[1]]),
    ...extra.elementen
      .filter(({ soort }) => STUNTS.includes(soort))
      .map(({ s0, s1 }) => [s0 - AROUND.stunt[0], s1 + AROUND.stunt[1]]),
  ];
  return (s) => ranges.some(([from, to]) => s >= from && s <= to);
}

/** The level direction of the road and across it, or null where it runs up or down a wall. */
function directions({ t }: StuntTrackPoint): { along: Flat; across: Flat } | null {
  const level = Math.hypot(t[0], t[2]);
  if (level < STEEP) return null;
  const along: Flat = [t[0] / level, t[2] / level];
  return { along, across: [-along[1], along[0]] };
}

function alongTrack(g: Ground): void {
  const { pts } = g.w.track;
  const hot = hotspots(g.w);
  for (let i = 0, step = 0; i < pts.length; i += EVERY, step++) {
    const q = pts[i];
    const way = q.gat || !hot(i * DS) ? null : directions(q);
    if (!way) continue;
    for (const [n, side] of [-1, 1].entries()) {
      const at = { q, ...way, side, away: q.b / 2 + 10 + 6 * g.r() };
      TURNS[(step + 3 * n) % TURNS.length](g, at);
      spectators(g, at);
    }
  }
}

/** Large stands on both sides of the start and of the finish. */
function bothEnds(g: Ground): void {
  const { track, room } = g.w;
  for (const s of [2, track.lengte - 6]) {
    const q = punt(track, s);
    const way = directions(q) ?? { along: [1, 0] as Flat, across: [0, 1] as Flat };
    for (const side of [-1, 1]) {
      const at = { q, ...way, side, away: q.b / 2 };
      const shifted = (away: number, ahead: number): Flat => {
        const [x, z] = spotAt(at, away);
        return [x + ahead * way.along[0], z + ahead * way.along[1]];
      };
      for (const j of [-1, 0, 1]) {
        const spot = shifted(at.away + 22, 24 * j);
        if (!g.free(spot, 12, 10)) continue;
        const turn = turnTo(spot, shifted(0, 24 * j));
        room.claim({ x: spot[0], z: spot[1] }, 12);
        stand(g, KINDS.covered, spot, turn, 1.7, fans(g, spot, turn, 30 * density(), 16, 5));
      }
      const spot = shifted(at.away + 8, 0);
      if (!g.free(spot, 6, 2)) continue;
      const models = [
        ...thing(g, KINDS.speaker, spot, toRoad(spot, at), 1.4),
        ...thing(g, KINDS.balloons, shifted(at.away + 8, 4), 0, 1.5),
      ];
      if (g.w.invite({ models })) room.claim({ x: spot[0], z: spot[1] }, 3);
    }
  }
}

/** A rim of large stands and light masts around the track, where it's near the start. */
function stadium(g: Ground): void {
  const { box, track, room } = g.w;
  const [cx, cz] = [(box.minX + box.maxX) / 2, (box.minZ + box.maxZ) / 2];
  const ex = (box.maxX - box.minX) / 2 + STADIUM.beyond;
  const ez = (box.maxZ - box.minZ) / 2 + STADIUM.beyond;
  const count = Math.round((2 * Math.PI * Math.sqrt((ex * ex + ez * ez) / 2)) / STADIUM.every);
  const [start] = track.pts;
  for (let k = 0; k < count; k++) {
    const a = (2 * Math.PI * k) / count;
    const spot: Flat = [cx + ex * Math.cos(a), cz + ez * Math.sin(a)];
    if (Math.hypot(spot[0] - start.p[0], spot[1] - start.p[2]) > STADIUM.reach) continue;
    if (!g.free(spot, 16, 12)) continue;
    const turn = turnTo(spot, [cx, cz]);
    const mast = k % 4 === 2;
    room.claim({ x: spot[0], z: spot[1] }, mast ? 4 : 15);
    if (mast) g.w.invite({ models: thing(g, KINDS.mast, spot, turn, 2.4) });
    else stand(g, KINDS.large, spot, turn, 2.3, fans(g, spot, turn, 26 * density(), 22, 7));
  }
}

/** Circles above the ground, clear of the highest road. */
function helicopter({ w }: Ground): void {
  const { box, track, groep } = w;
  const { scale } = fitHeight('p_heli', 3.8);
  const [heli] = drawModels([{ key: 'p_heli', x: 0, y: 0, z: 0, scale, shadow: false }], Infinity);
  if (!heli) return;
  const highest = track.pts.reduce((top, { p }) => Math.max(top, p[1]), 0);
  const height = Math.max(HELI.least, highest + HELI.above + 4);
  const [cx, cz] = [(box.minX + box.maxX) / 2, (box.minZ + box.maxZ) / 2];
  const radius = 0.8 * (Math.max(box.maxX - box.minX, box.maxZ - box.minZ) / 2 + STADIUM.beyond);
  // It moves, so nobody measures from where it was built.
  heli.userData.brok = false;
  heli.userData.gk213Laat = true;
  heli.rotation.order = 'YXZ';
  groep.add(heli);
  decorAnim.push(function fly(t) {
    const a = 0.05 * t;
    heli.position.set(
      cx + radius * Math.cos(a),
      height + 4 * Math.sin(0.3 * t),
      cz + radius * Math.sin(a),
    );
    heli.rotation.set(0, -a, 0.16);
  });
}

/** Claims the event ground and decides who and what will be there. */
export function s3Decor(w: StuntWorld): (() => void) | undefined {
  if (!peopleExist()) return undefined;
  const near = nearRoad(w.track.pts, 3);
  const toEdge = roadDistance(near, 32, true);
  const shirt = hex2rgb3(w.accent);
  const g: Ground = {
    w,
    r: rng(w.track.def.naam.length * 977 + 13),
    shirt,
    tents: [
      [1, 0.45, 0.15],
      [0.25, 0.5, 1],
      [1, 1, 1],
      [1, 0.85, 0.2],
      [1.2 * shirt[0], 1.2 * shirt[1], 1.2 * shirt[2]],
      [0.9, 0.2, 0.3],
    ],
    free: ([x, z], margin, radius) => w.room.isFree({ x, z }, radius) && toEdge(x, z) >= margin,
  };
  alongTrack(g);
  bothEnds(g);
  stadium(g);
  return () => helicopter(g);
}
