import type * as THREE from 'three';
import type { CameraId, NiveauId } from '../core/settings';
import type { CircuitDef, Theme, TrackPath } from '../track/types';

/** The player's wishes for one physics step, merged from every input device. */
export interface DriveInput {
  /** -1..1, positive to the right on screen */
  stuur: number;
  gas: number;
  rem: number;
  boost: boolean;
}

export interface CarPhysics {
  /** m/s */
  maxSpeed: number;
  /** drive at standstill (m/s2) */
  accel: number;
  brake: number;
  /** largest lateral acceleration (m/s2) */
  grip: number;
  /** speed lost on grass; larger is worse */
  offroad: number;
  /** weight in collisions */
  massa: number;
  lengte: number;
  breedte: number;
  /** set once the circuit scaling has been applied to this record */
  _gk220?: boolean;
}

/** What the player's tuning does to the physics in each step. */
export interface PerfFactors {
  top: number;
  acc: number;
  grip: number;
  rem: number;
  nitro?: number;
  lag?: number;
  lsd1?: number;
  lsd2?: number;
  aero?: number;
  kerb?: number;
}

/** The one message in the middle of the screen. */
export interface RaceMessage {
  tekst: string;
  sub?: string;
  /** seconds left */
  t: number;
  kleur?: string;
  /** first t, set when it is first drawn */
  _d?: number;
}

export interface BoostState {
  /** charges left */
  over: number;
  /** seconds of the running boost */
  actief: number;
  vorige: boolean;
  /** 0..1 toward the next charge */
  laden?: number;
  /** seconds of the "charged" flash */
  klaar?: number;
}

export interface CarWheel {
  pivot: THREE.Object3D;
  spin: THREE.Object3D;
  front: boolean;
}

/** One car of the race. Features may add optional fields of their own here. */
export interface CarState {
  isPlayer: boolean;
  type: string;
  /** 1..6 */
  number: number;
  color: string;
  skill: number;
  /** own offset from the racing line (m) */
  lijn: number;
  /** driven since the start line, over all laps; negative on the grid (m) */
  distance: number;
  /** offset from the centre line, positive to the driver's left (m) */
  lateral: number;
  heading: number;
  yawRate: number;
  /** -1..1 */
  steer: number;
  /** m/s */
  speed: number;
  wheelSpin: number;
  /** current lap, from 1 */
  ronde: number;
  lapStart: number;
  lapTimes: number[];
  lastLap: number;
  finished: boolean;
  finishTime: number;

  // scene, set when the race is built
  group?: THREE.Group;
  wheels?: CarWheel[];
  schijfMat?: { emissiveIntensity: number } | null;
  /** measured body size (m) */
  lengte?: number;
  breedte?: number;

  // drawing
  /** distance, lateral, heading, drift angle and height before the last step */
  _vorig?: [number, number, number, number, number];
  /** brake heat 0..1 */
  hitte?: number;

  // driving, owned by player.ts and opponents.ts
  drift?: boolean;
  driftHoek?: number;
  driftKant?: number;
  driftT?: number;
  latKick?: number;
  doelS?: number;
  hoekS?: number;
  latA?: number;
  latV?: number;
  ontwijk?: number;
  pedaal?: number;
}

/** One race, built by the set-up and replaced whole by the next. */
export interface RaceState {
  path: TrackPath;
  theme: Theme;
  circuitDef: CircuitDef;
  phys: CarPhysics;
  mult: number;
  /** the player is the first */
  cars: CarState[];
  raceTime: number;
  raceDone: boolean;
  countdown: number;
  /** above 0 while the intro card waits */
  introT: number;
  steerVisual: number;
  camMode: CameraId;
  slip: number;
  slide: number;
  shake: number;
  botsFlits: number;
  melding: RaceMessage | null;
  naFinish: number;
  pauze: boolean;
  input: DriveInput | null;
  boost: BoostState;
  /** opponents are see-through ghosts */
  geesten: boolean;
  niveau: NiveauId;
  weer: 'droog' | 'regen';

  /** seconds of the last drawn frame and of the last fixed step */
  _dt?: number;
  _dtS?: number;
  pkF?: PerfFactors | null;
  botsCool?: number;
}
