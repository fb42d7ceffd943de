/** The records of circuits, paths and landscapes. */
import type { Vec3 } from '../../core/base/math';

export type { Theme, ThemeDef } from '../../core/base/theme';

/** One stretch of a street circuit. */
export interface Section {
  /** length (m) */
  len: number;
  /** bend strength in curve units; positive makes the heading grow */
  curve: number;
  /** height gained over the section (m) */
  hill: number;
}

/** `stadion`: the first stunt tracks, which only an address brings back. */
export type TrackKind = 'straat' | 'gp' | 'stunt' | 'wereld' | 'stad' | 'stadion';

/** What a country road has along its way; every distance is from the start line (m). */
export interface RouteSights {
  /** villages: where each begins, and its length */
  dorpen?: readonly (readonly [start: number, length: number])[];
  /** speed cameras */
  flitsers?: readonly number[];
  /** drift zones: from where to where; one may run on over the start line */
  drift?: readonly (readonly [from: number, to: number])[];
  /** a lighthouse: beside which place, and how far to the driver's left */
  vuurtoren?: readonly [at: number, left: number];
}

/** One track of the menus. It has either `sections` or `punten`; `punten` wins. */
export interface CircuitDef {
  id: string;
  naam: string;
  /** one sentence for the card */
  kort: string;
  label?: string;
  /** absent for a street circuit */
  soort?: TrackKind;
  laps: number;
  /** guide lap time (s) */
  parSeconds: number;
  /** stunt track: the time that its medals are measured by (s) */
  refRonde?: number;
  /** key of THEMES */
  theme: string;
  bochten?: number;
  /** scale of the natural terrain height, 1 when absent */
  relief?: number;
  sections?: Section[];
  /** closed line of points 4 m apart, the first on the start line */
  punten?: Vec3[];
  /** a country road's villages, cameras and drift zones */
  wereld?: RouteSights;
  /** card colour */
  kleur?: string;
  /** the name under which its times are kept, where that isn't its id */
  boek?: string;
  /** it rains there, whatever the weather; the grip stays that of a dry road */
  drizzle?: true;
}

export interface PathSample {
  /** centre of the road surface (m) */
  x: number;
  y: number;
  z: number;
  /** driving direction (rad); forward is (cos h, 0, sin h). Continuous along the list */
  heading: number;
  /** heading of the next sample minus this one */
  turn: number;
  /** (sin h, 0, -cos h): the axis of lateral offsets; it points to the driver's left */
  right: Vec3;
}

/** The closed line a race runs on: one sample every 4 m, sample 0 on the start line. */
export interface TrackPath {
  samples: PathSample[];
  laps: number;
  parSeconds: number;
  naam: string;
  theme: string;
  /** samples x 4 (m) */
  totalLength: number;
  /** heading gained in one lap (rad) */
  headingPerLap: number;
  soort: TrackKind;
  id: string;
  relief: number;
  /** driven once, from its first sample to its last; elsewhere the last leads to the first */
  open?: true;
}

export type Biome = 'bos' | 'kust' | 'duin' | 'berg' | 'ijs' | 'boer' | 'mexico' | 'stad';

/** Answer of a track index: distance to the road (m), road height to follow, nearest sample. */
export interface TrackHit {
  d: number;
  y: number;
  i: number;
}

export type TrackIndex = (x: number, z: number, reach?: number) => TrackHit;

/** Room for the pit building beside the road. */
export interface PitSpot {
  /** middle of the building; y is the road's height beside it (m) */
  x: number;
  y: number;
  z: number;
  /** of the road beside it (rad) */
  heading: number;
  /** side of the road: 1 along `right`, else -1 */
  kant: 1 | -1;
  /** forward direction in x and z */
  fw: readonly [number, number];
  right: Vec3;
}

/** The ground of one built world. */
export interface Landscape {
  idx: TrackIndex;
  /** ground height, distance to the road and nearest sample at a point */
  hoogte: (x: number, z: number) => TrackHit;
  /** the biome's own height, before the relief factor */
  natuur: (x: number, z: number) => number;
  minX: number;
  maxX: number;
  minZ: number;
  maxZ: number;
  minY: number;
  maxY: number;
  cx: number;
  cz: number;
  /** null where there is no sea */
  zeeNiveau: number | null;
  zeeRichting: Vec3;
  /** whether the sea is all around but for a neck of land */
  headland: boolean;
  bioom: Biome;
  straal: number;
  rMax: number;
  /** height of the drawn terrain triangles, set when the terrain is built */
  meshY?: (x: number, z: number) => number;
  horizonMax?: number;
  /** where the pit building stands, or null when there is no room */
  pitPlek?: PitSpot | null;
  /** height of what is drawn at a point, the verge and its slope included (world builder) */
  floor?: (x: number, z: number) => number;
  /** whether a point beside the road lies at a quay, which leaves no verge behind the guardrail */
  atQuay?: (x: number, z: number) => boolean;
  /** lamps that burn, the height of the ground under each, and half its width (world builder) */
  lampen?: { plek: Vec3; voet: number; kleur?: Vec3; half?: number }[];
}
