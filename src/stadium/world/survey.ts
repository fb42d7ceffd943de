/** What the parts of the stadium's world share while they claim their ground and build. */
import type * as THREE from 'three';
import type { Vec3 } from '../../core/base/math';
import { rng } from '../../core/base/noise';
import { kwaliteit } from '../../core/base/quality';
import type { Along, Frame } from '../../stunt/world/surfaces/skin';
import { maakLandschap, setLandscape } from '../../track/land/landscape';
import { STEP } from '../../track/model/circuits';
import { sampleAt } from '../../track/model/path';
import type { Biome, CircuitDef, Landscape, Theme, TrackPath } from '../../track/model/types';
import { makeRoom, type Room } from '../../world/base/room';
import type { StandingModel } from '../../world/base/standing';
import type { WorldRequest } from '../../world/base/types';
import type { CrowdPerson } from '../../world/models/people';
import { shapesOf } from '../race/run';
import { between, STANDARD_COLOUR, type TrackShapes } from '../shapes/elements';
import { tint } from '../shapes/strips';

/** The lowest road runs so high above the floor (m). */
const HIGH = 24;
/** The stands lie so far outside the track (m). */
const STANDS = 110;

const BIOMES: Readonly<Record<string, Biome>> = {
  dag: 'bos',
  zand: 'duin',
  ijs: 'ijs',
  avond: 'berg',
  nacht: 'stad',
};

/** What the land is like in each light. */
export const biomeOf = (thema: string): Biome => BIOMES[thema] ?? 'bos';

/** A plain road lies between two of these: no gap, loop road or turned road. */
export type PlainStretch = readonly Along[];

/** A track of the stadium over its floor, as races and the menu show it. */
export interface Stadium {
  groep: THREE.Object3D;
  path: TrackPath;
  def: CircuitDef;
  theme: Theme;
  shapes: TrackShapes;
  /** the stretches of plain road, in order */
  road: readonly PlainStretch[];
  /** name of the light */
  thema: string;
  /** colour of the track, and the same in linear light */
  accent: string;
  colour: Vec3;
  /** lamps burn brightly; they also burn at dusk */
  night: boolean;
  dusk: boolean;
  low: boolean;
  /** height of the floor (m) */
  ground: number;
  /** where pillars stand, and half the width of what each carries (m) */
  feet: (Frame & { W: number })[];
}

/** Everything that stands around it in a race. */
export interface StadiumWorld extends Stadium, Pick<WorldRequest, 'engine'> {
  L: Landscape;
  /** the stands stand in a circle of this radius around the field's middle (m) */
  ring: number;
  /** the floor, once it lies there */
  floor?: THREE.Mesh;
  /** the lake in the middle (m); 0 for none */
  lake: number;
  /** height of hills over the floor (m) */
  hill: (x: number, z: number) => number;
  room: Room;
  r: () => number;
  /** everything and everybody that parts have invited */
  guests: { models: StandingModel[]; cheering: CrowdPerson[]; standing: CrowdPerson[] };
}

/** A place of the road, level across. */
export function roadPlace(path: TrackPath, s: number): Along {
  const { x, y, z, heading, right } = sampleAt(path, s);
  return {
    s,
    p: [x, y, z],
    r: [right[0], 0, right[2]],
    u: [0, 1, 0],
    t: [Math.cos(heading), 0, Math.sin(heading)],
  };
}

/** Straight enough to be laid in one piece: turn of the road (rad per sample). */
const STRAIGHT = 0.0015;
const LONGEST = 24;

/** Places from one distance to another: close together in bends, far apart on straights. */
function placesFrom(path: TrackPath, from: number, to: number): Along[] {
  const list = [roadPlace(path, from)];
  let last = from;
  for (let d = STEP * (Math.floor(from / STEP) + 1); d < to - 0.5; d += STEP) {
    const { turn, y } = sampleAt(path, d);
    const rise = sampleAt(path, d + STEP).y - 2 * y + sampleAt(path, d - STEP).y;
    if (Math.abs(turn) < STRAIGHT && Math.abs(rise) < 0.004 && d - last < LONGEST) continue;
    list.push(roadPlace(path, d));
    last = d;
  }
  list.push(roadPlace(path, to));
  return list;
}

/** The plain road, without gaps and rolls. It begins behind one of them, or at the start line. */
function stretchesOf(path: TrackPath, { gaten, rollen }: TrackShapes): PlainStretch[] {
  const lap = path.totalLength;
  const open = [
    ...gaten.map(({ a, b }) => ({ a, b })),
    ...rollen.map(({ d, len }) => ({ a: d, b: d + len })),
  ].sort((p, q) => p.a - q.a);
  if (open.length === 0) return [placesFrom(path, 0, lap)];
  return open.flatMap(({ b }, k) => {
    const next = k + 1 < open.length ? open[k + 1].a : open[0].a + lap;
    return next - b > 0.5 ? [placesFrom(path, b, next)] : [];
  });
}

/** Whether a place of the lap has no plain road, or lies so near to such a place (m). */
export const isOpen = (
  { path, shapes }: Pick<Stadium, 'path' | 'shapes'>,
  d: number,
  margin = 0,
): boolean =>
  shapes.gaten.some(({ a, b }) => between(path, d, a - margin, b + margin)) ||
  shapes.rollen.some((r) => between(path, d, r.d - margin, r.d + r.len + margin));

/** Whether a loop begins so soon behind a place, or so shortly before it (m). */
export const nearLoop = (
  { path, shapes }: Pick<Stadium, 'path' | 'shapes'>,
  d: number,
  before: number,
  behind: number,
): boolean => shapes.loops.some((lp) => between(path, d, lp.d - before, lp.d + behind));

export function trackOver(
  ask: Pick<Stadium, 'groep' | 'path' | 'def' | 'theme'>,
  lowest: number,
): Stadium {
  const { path, def, theme } = ask;
  const shapes = shapesOf(def, path);
  const accent = def.kleur ?? STANDARD_COLOUR;
  return {
    ...ask,
    shapes,
    road: stretchesOf(path, shapes),
    thema: def.theme,
    accent,
    colour: tint(accent),
    night: theme.sterren >= 0.8,
    dusk: theme.sterren >= 0.8 || theme.naam === 'avond',
    low: kwaliteit() === 'laag',
    ground: lowest - HIGH,
    feet: [],
  };
}

export function surveyStadium(ask: WorldRequest): StadiumWorld {
  const { path, def, engine } = ask;
  const L = maakLandschap(path, biomeOf(def.theme));
  const stadium = trackOver(ask, L.minY);
  const { ground } = stadium;
  const { idx } = L;
  L.hoogte = (x, z) => {
    const { d, i } = idx(x, z);
    return { y: ground, d, i };
  };
  L.meshY = () => ground;
  L.zeeNiveau = null;
  L.minY = L.grondY = ground;
  L.stunt = true;
  setLandscape(L);
  return {
    ...stadium,
    engine,
    L,
    ring: L.rMax + STANDS,
    lake: 0,
    hill: () => 0,
    room: makeRoom(),
    r: rng(def.id.length * 977 + 3),
    guests: { models: [], cheering: [], standing: [] },
  };
}

/** The distance from a point to the road (m); far off it is infinite. */
export const toRoad = ({ L }: Pick<StadiumWorld, 'L'>, x: number, z: number, reach = 60): number =>
  L.idx(x, z, reach).d;
