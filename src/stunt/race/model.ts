/** What a stunt race adds to the records of a race and its cars. */
import type * as THREE from 'three';
import type { Vec3 } from '../../core/base/math';
import { PartList } from '../../core/base/parts';
import { showMessage } from '../../race/model/feedback';
import type { CarState, RaceMessage, RaceState } from '../../race/model/types';
import type { StuntCarParams, StuntCarState } from '../car';
import type { StuntTrack } from '../types';
import '../path';

/** Where a truck stands and how it is turned: its axes are side, up and forward. */
export interface TruckPose {
  p: Vec3;
  q: THREE.Quaternion;
}

declare module '../../race/model/types' {
  interface CarState {
    /** stunt race: the truck on its track */
    s3a?: StuntCarState;
    /** opponents: what their truck can do, and how good it is, as a share of the plain car */
    s3auto?: StuntCarParams;
    _form?: number;
    /** how much better they drive by now than on the grid, and how far behind a faster player (m) */
    _warm?: number;
    _settles?: number;
    /** opponents: the line they hold, and their own (m beside the middle) */
    _lijn?: number;
    _lijnBasis?: number;
    /** checkpoints passed */
    _cpI?: number;
    /** the checkpoint it was last put back at after a fall (m), and falls in a row from there */
    _fellS?: number;
    _fellN?: number;
    /** seconds that the truck hardly moves */
    _vastT?: number;
    /** rolled beyond the track's end (m) */
    _beyond?: number;
    /** how far a landing still presses the body down, 0..1 */
    landVering?: number;
    /** before the last step and after it; pictures lie between them */
    _pose?: [TruckPose, TruckPose];
  }
  interface RaceState {
    /** stunt race: hoops in a row, and the race time of the last one (s) */
    _hoepelN?: number;
    _hoepelT?: number;
    /** race time until which contacts of the player go untold (s) */
    _botsT?: number;
    /** the picture lies this far between the last two steps, 0..1 */
    _alfa?: number;
  }
}

/** A truck that races on a stunt track. */
export type Truck = CarState & { s3a: StuntCarState };
export const isTruck = (car: CarState): car is Truck => car.s3a !== undefined;

/** The track of a stunt race. */
export function trackOf(race: Pick<RaceState, 'path'>): StuntTrack {
  const { s3 } = race.path;
  if (!s3) throw new Error(`"${race.path.id}" is no stunt track`);
  return s3;
}

/** What happens to the player; sounds, fireworks, dust and the camera answer. */
export type Moment =
  | { kind: 'boost' | 'launch' | 'back' | 'fall' | 'hoop' | 'bump' }
  | { kind: 'checkpoint' | 'finish'; s: number }
  | { kind: 'landing'; air: number; hit: number }
  | { kind: 'wall'; side: 1 | -1; hit: number };

export const MOMENTS = new PartList<Moment, RaceState>();

/** Shows a message in the middle of the screen. */
export const tell = (
  race: RaceState,
  tekst: string,
  sub: string,
  t: number,
  kleur?: string,
  kind?: RaceMessage['kind'],
): void => showMessage(race, { tekst, sub, t, kleur, kind });
