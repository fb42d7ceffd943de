/** What the parts of a stunt world share while they claim their ground and build. */

import type { Vec3 } from '../../../core/base/math';
import { rng } from '../../../core/base/noise';
import type { MeshInstance } from '../../../core/shapes/mesh';
import { maakLandschap, setLandscape } from '../../../track/land/landscape';
import type { Landscape } from '../../../track/model/types';
import { makeRoom, type Room } from '../../../world/base/room';
import type { StandingModel } from '../../../world/base/standing';
import type { WorldRequest } from '../../../world/base/types';
import { fitHeight } from '../../../world/models/merged';
import type { CrowdPerson } from '../../../world/models/people';
import type { StuntTrack } from '../../types';
import { type NearRoad, nearRoad } from '../road/near';
import { type DrivingSpace, drivingSpace } from '../road/space';
import { ACCENT } from '../surfaces/paint';
import { Structures } from '../surfaces/structures';
import { isDarkTheme, type Land, landOf } from './lands';
import { boxOf, type StuntBox, type StuntTerrain } from './terrain';

declare module '../../../track/model/types' {
  interface Landscape {
    /** a stunt world, whose landscape is flat; the true ground lies in `s3grond` */
    stunt?: true;
    grondY?: number;
    s3grond?: (x: number, z: number) => number;
  }
}

/** A block of concrete under a stand, from its ground up: half its width and depth, its turn and height (m). */
export interface Foot {
  x: number;
  z: number;
  turn: number;
  half: readonly [number, number];
  low: number;
  top: number;
}

/** Things and people that stand or fall together. */
export interface Party {
  models: readonly StandingModel[];
  feet?: readonly Foot[];
  /** people who clap, and who just stand */
  cheering?: readonly CrowdPerson[];
  standing?: readonly CrowdPerson[];
  /** stands at which the player stirs the whole crowd */
  stands?: readonly MeshInstance[];
}

/** A look from the road at a screen, on the ground, and half the screen's width (m). */
export interface ScreenView {
  from: readonly [x: number, z: number];
  to: readonly [x: number, z: number];
  half: number;
}

export interface StuntWorld extends WorldRequest {
  track: StuntTrack;
  L: Landscape;
  /** name of the land, and the land itself */
  thema: string;
  land: Land;
  accent: string;
  night: boolean;
  box: StuntBox;
  /** null until the land is planned, or when that failed */
  terrain: StuntTerrain | null;
  space: DrivingSpace;
  /** the road from the ground, gaps included */
  near: NearRoad;
  room: Room;
  /** height of the ground (m) */
  floor: (x: number, z: number) => number;
  /** places a party, unless one of its things would reach into the driving space */
  invite: (party: Party) => boolean;
  /** everybody and everything that was invited */
  guests: {
    models: StandingModel[];
    feet: Foot[];
    cheering: CrowdPerson[];
    standing: CrowdPerson[];
    stands: MeshInstance[];
  };
  /** how one looks at each large screen from the road; boards stand aside */
  views: ScreenView[];
  /** what the show builds */
  structures: Structures;
  /** the one generator of the far surroundings; only their plans draw from it, in their order */
  r: () => number;
}

/** Height of a model as it stands, and its half width and depth (m). */
export function measure({ key, scale }: Pick<StandingModel, 'key' | 'scale'>): {
  height: number;
  half: [number, number];
} {
  const height = scale / fitHeight(key, 1).scale;
  return { height, half: fitHeight(key, height).half };
}

/** The box around a model on its place. */
export function boxAround({ key, x, y, z, scale, rot = 0 }: StandingModel): [Vec3, Vec3] {
  const { height, half } = measure({ key, scale });
  const [hx, hz] = half;
  const c = Math.abs(Math.cos(rot));
  const s = Math.abs(Math.sin(rot));
  const [wide, deep] = [hx * c + hz * s, hx * s + hz * c];
  return [
    [x - wide, y, z - deep],
    [x + wide, y + height, z + deep],
  ];
}

/** How far an edge may hang over the ground (m). */
const HANGS = 0.8;

/**
 * Sets a thing down on uneven ground so that none of its edges floats. At most a share of it is sunk;
 * where that isn't enough, it stays away.
 */
export function settle(floor: StuntWorld['floor'], m: StandingModel, share = 0.4): StandingModel[] {
  const { height, half } = measure(m);
  const [c, s] = [Math.cos(m.rot ?? 0), Math.sin(m.rot ?? 0)];
  let low = m.y;
  for (const a of [-0.9, 0, 0.9])
    for (const b of [-0.9, 0, 0.9]) {
      const [x, z] = [a * half[0], b * half[1]];
      low = Math.min(low, floor(m.x + c * x + s * z, m.z - s * x + c * z));
    }
  const y = Math.max(low, m.y - share * height);
  return y - low > HANGS ? [] : [{ ...m, y }];
}

export function surveyStunt(ask: WorldRequest): StuntWorld {
  const { path } = ask;
  const { s3: track, s3def } = path;
  if (!track || !s3def) throw new Error(`${path.id} has no stunt track`);
  const land = landOf(s3def.thema);
  const L = maakLandschap(path, land.bioom);
  const { idx } = L;
  // Others read a flat land, high above which the road runs.
  L.hoogte = (x, z) => ({ y: 0, d: idx(x, z, 80).d, i: -1 });
  L.meshY = () => 0;
  L.zeeNiveau = null;
  L.minY = L.grondY = 0;
  L.stunt = true;
  setLandscape(L);

  const space = drivingSpace(track);
  const guests: StuntWorld['guests'] = {
    models: [],
    feet: [],
    cheering: [],
    standing: [],
    stands: [],
  };
  const w: StuntWorld = {
    ...ask,
    track,
    L,
    thema: s3def.thema ?? 'dag',
    land,
    accent: s3def.kleur ?? ACCENT,
    night: isDarkTheme(s3def.thema),
    box: boxOf(track),
    terrain: null,
    space,
    near: nearRoad(track.pts, 3, () => true),
    room: makeRoom(),
    floor: (x, z) => w.terrain?.hoogte(x, z) ?? 0,
    invite({ models, feet = [], cheering = [], standing = [], stands = [] }) {
      if (models.some((m) => space(...boxAround(m)))) return false;
      const free = ({ x, y, z }: CrowdPerson) =>
        !space([x - 0.4, y, z - 0.4], [x + 0.4, y + 1.8, z + 0.4]);
      guests.models.push(...models);
      guests.feet.push(...feet);
      guests.cheering.push(...cheering.filter(free));
      guests.standing.push(...standing.filter(free));
      guests.stands.push(...stands);
      return true;
    },
    guests,
    views: [],
    structures: new Structures(),
    r: rng(ask.def.id.length * 7717 + 3),
  };
  return w;
}
