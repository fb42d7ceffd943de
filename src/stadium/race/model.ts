/** What a race in the stadium adds to the records of a race and its cars. */
import { PartList } from '../../core/base/parts';
import { showMessage } from '../../race/model/feedback';
import type { CarState, RaceState } from '../../race/model/types';
import { wrapDistance } from '../../track/model/along';
import type { PadKind, StuntGap, TrackShapes } from '../shapes/elements';
import type { LoopElement } from '../shapes/loop';
import type { RollElement } from '../shapes/roll';

/** A car in a loop. Distances are those driven since the start line (m), speeds in m/s. */
export interface LoopRide {
  lp: LoopElement;
  /** where the loop begins */
  d: number;
  v0: number;
  v: number;
  /** covered of the loop's road, now and before the last step */
  s: number;
  before: number;
}

/** A car in a corkscrew or on a wall ride. */
export interface RollRide {
  r: RollElement;
  d: number;
  v0: number;
  v: number;
  s: number;
  before: number;
  /** so far to the driver's left of the turned road's middle (m) */
  lat: number;
}

/** A jump over a gap, or off the road itself: then there is nothing to clear. */
export interface Flight {
  /** where it began in the lap, and how much air lies ahead (m) */
  from: number;
  gap: number;
  /** race time of the take-off (s), and the speed that it holds (m/s) */
  since: number;
  v: number;
}

declare module '../../race/model/types' {
  interface CarState {
    /** stadium: the loop or roll that it's in */
    loop?: LoopRide | null;
    rol?: RollRide | null;
    /** the jump, and its speed upward (m/s) */
    vliegt?: Flight | null;
    vy?: number;
    /** stadium: pace and lane of an opponent */
    rivaal?: RivalPace;
  }
  interface RaceState {
    /** a race in the stadium, from its first step on */
    stunt?: StuntRunState;
  }
}

export interface RivalPace {
  /** m/s */
  v: number;
  /** its own lane, and where it is now (m to the driver's left) */
  baan: number;
  lat: number;
  /** phase of its varying pace */
  wiebel: number;
}

/** Everything below fires once a lap; `ronde` is the lap in which it last did, -1 never. */
export interface StuntPad {
  soort: PadKind;
  d: number;
  ronde: number;
}

export interface IceStrip {
  d: number;
  len: number;
}

export interface StuntObstacle {
  soort: 'blok' | 'kegel' | 'hamer' | 'schuifmuur' | 'draaibalk';
  d: number;
  /** where it stands, or has moved to (m to the driver's left) */
  lat: number;
  /** how far a hammer or a bar has swung (rad), and the phase of what moves */
  hoek: number;
  fase: number;
  /** race time before which another hit is ignored (s) */
  koel: number;
  /** a cone in the air: since when (s), and its speed (m/s): ahead, up, to the driver's left */
  weg: { t: number; v: [number, number, number] } | null;
}

export interface StuntCoin {
  d: number;
  lat: number;
  h: number;
  ronde: number;
}

export interface StuntRing {
  d: number;
  /** height of its middle above the road, and its radius (m) */
  h: number;
  r: number;
  goud: boolean;
  ronde: number;
}

/** What holds for the player, until which race time (s). */
export interface StuntEffects {
  /** he is on ice in this very step */
  ijs: boolean;
  slowmo: number;
  geenstuur: number;
  motoruit: number;
}

export interface StuntRunState extends TrackShapes {
  gaten: readonly StuntGap[];
  eff: StuntEffects;
  /** checkpoints (m along the lap), and the last one passed, by lap and number */
  cps: readonly number[];
  cpLaatst: number;
  /** where the player is put back (m since the start) */
  cpD: number;
  vakken: StuntPad[];
  ijs: IceStrip[];
  obst: StuntObstacle[];
  munten: StuntCoin[];
  ringen: StuntRing[];
  /** stunts in a row, 1 to 5, and the race time at which they no longer count (s) */
  combo: number;
  comboT: number;
  /** the net caught the player in this lap */
  valRonde: boolean;
  /** laps that he had completed after the last step */
  rondes: number;
  /** keeps the lap that has just ended when it is his fastest; whoever shows the ghost sets it */
  lapDone?: () => void;
}

/** What happens to the player; sounds, fireworks and gates answer. */
export type StadiumMoment =
  { kind: 'bang'; colour: string } | { kind: 'checkpoint'; nr: number } | { kind: 'back' };

export const STADIUM_MOMENTS = new PartList<StadiumMoment, RaceState>();

/** Texts in the middle of the screen stand so long (s). */
const READ = 1.4;
export const tellStadium = (race: RaceState, tekst: string, sub: string, kleur: string): void =>
  showMessage(race, { tekst, sub, t: READ, kleur });

/** The same for what passes: news of a lap that is being read stays, with the small line added. */
export const praise = (race: RaceState, tekst: string, sub: string, kleur: string): void =>
  showMessage(race, { tekst, sub, t: READ, kleur, kind: 'moment' }, true);

/** The lap that a car is in, from 0. */
export const lapOf = ({ path }: RaceState, car: CarState): number =>
  Math.floor(Math.max(0, car.distance) / path.totalLength);

/** Metres from one place of the lap to another, the short way; negative is behind. */
export const aheadOnLap = ({ path }: RaceState, car: CarState, d: number): number =>
  wrapDistance(d - car.distance, path.totalLength);

/** Puts a car elsewhere at once: the picture doesn't draw it on the way. */
export function jumpTo(car: CarState, distance: number, lateral: number, heading: number): void {
  car.distance = distance;
  car.lateral = lateral;
  car.heading = heading;
  if (!car._vorig) return;
  car._vorig[0] = distance;
  car._vorig[1] = lateral;
  car._vorig[2] = heading;
  car._vorig[4] = car.lucht ?? 0;
}
