/** The records of a race: cars, physics, input and messages. */
import type * as THREE from 'three';
import type { RaceModel } from '../../cars/base/types';
import type { Cockpit } from '../../cars/cockpit/cockpit';
import type { Vec3 } from '../../core/base/math';
import type { CameraId, LevelId } from '../../core/base/settings';
import type { Engine } from '../../core/picture/engine';
import type { CircuitDef, Theme, TrackPath } from '../../track/model/types';

/** The player's wishes for one physics step, merged from every input device. */
export interface DriveInput {
  /** -1..1, left negative; a target that the car's own steering moves toward */
  steer: number;
  /** 0..1; both pedals may be down at once */
  gas: number;
  rem: number;
  /** -rem while braking, else gas; for readers that want one value */
  forward: number;
  /** a boost control is held now */
  boost: boolean;
  /** steer comes from a stick or from tilting and is followed directly */
  analoog: boolean;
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

/** The one message in the middle of the screen; `showMessage` puts it there. */
export interface RaceMessage {
  tekst: string;
  sub?: string;
  /** seconds left */
  t: number;
  kleur?: string;
  /** first t, set when it is first drawn */
  _d?: number;
  /**
   * "lap" is news of a lap or the finish, "moment" something that passes; absent shows at once.
   * showMessage tells which goes before which.
   */
  kind?: 'lap' | 'moment';
  /** where it can stand small, when the middle is kept free */
  at?: AsideNote['at'];
}

/** A few words on the boost meter or the item slot. */
export interface AsideNote {
  at: 'boost' | 'slot';
  tekst: string;
  /** seconds left */
  t: number;
  kleur: string;
}

export interface BoostState {
  /** most charges, and seconds per boost; tuning changes both per race */
  aantal: number;
  duur: number;
  /** charges left */
  over: number;
  /** seconds of the running boost */
  actief: number;
  /** the boost control was held in the last step */
  vorige: boolean;
  /** asked for by a press, however short; the next race step clears it */
  vraag: boolean;
  /** 0..1 toward the next charge */
  laden: number;
  /** seconds of the "charged" flash */
  klaar: number;
}

/** What happened to the player in this race. Features count their own events here. */
export interface SpectacleTally {
  /** hard hits against cars and guardrails */
  botsingen: number;
  perfectStart: boolean;
  /** coins earned while racing: all of them, and by what earned them */
  munten: number;
  muntLijst: Record<string, number>;
  /** how often each reason for coins came about, whether they were paid or not */
  tel: Record<string, number>;
  /** gems picked up from the road */
  edel: number;
  /** coins picked up from the road, and mystery boxes opened */
  mMunt: number;
  boxTel: number;
  /** the last of them, and the race time at which they came (s) */
  muntBij: number;
  muntOp: number;
  /** race time until which coins count double (s) */
  dubbelTot: number;
}

/** What an item box may give, in the order of the wheel; last what only the devil's box gives. */
export type ItemId =
  | 'stekels'
  | 'raket'
  | 'koplopers'
  | 'olie'
  | 'spijker'
  | 'rook'
  | 'schild'
  | 'ster'
  | 'nitro'
  | 'mega'
  | 'duivel';

/** What one car holds, uses and suffers; times are seconds left, 0 when it's over. */
export interface CarItemState {
  slot: ItemId | null;
  /** the wheel spins, and what it will give */
  rad: number;
  gekozen: ItemId | null;
  /** a hit spins the car; the whole time of the spin, the hop's height factor, and one roll-over */
  spin: number;
  spinDuur: number;
  hop: number;
  koprol: boolean;
  schild: number;
  stekels: number;
  ster: number;
  nitro: number;
  mega: number;
  /** the power of the devil's box */
  duivel: number;
  /** flat tyre, the stay in a smoke curtain, and smoking tyres after oil */
  lek: number;
  rook: number;
  olieRook: number;
  /** the car's size, and how fast it changes (1/s) */
  schaal: number;
  sv: number;
  /** race time until which new hits are ignored */
  immuunT: number;
  /** a computer car looks again, and has to use what it holds */
  aiWacht: number;
  aiMax: number;
  /** it may take what is in a box: the maker can switch that off for computer cars */
  aiBox: boolean;
  /** race time of the last word about a full slot */
  volMelding: number;
  /** chances left to stop the wheel on the devil */
  duivelKans: number;
  /** the wheel that spins now has the devil on it, since this moment of the page (ms) */
  duivelRad: boolean;
  radT0: number;
}

/** A place beside the middle of the track (m): how far along it, and how far to the driver's left. */
export interface TrackPlace {
  d: number;
  lat: number;
}

export interface ItemBox extends TrackPlace {
  /** seconds until it stands again; 0 while it stands */
  weg: number;
  /** its one colour; absent: all of them in turn */
  kleur?: number;
}

/** What a car left on the road. */
export interface DroppedItem extends TrackPlace {
  soort: 'olie' | 'spijker' | 'rook';
  /** reach along and across the road (m) */
  r: number;
  b: number;
  /** seconds left, and since it was dropped */
  t: number;
  leeftijd: number;
  eigenaar: CarState;
  /** the cars that it has hit */
  gehad: Set<CarState>;
  /** 0..1, its own for as long as it lies: size and turn */
  toeval: number;
}

export interface Rocket extends TrackPlace {
  soort: 'raket' | 'koplopers';
  /** height above the road (m), and how steeply it dives (m per m) */
  hoogte: number;
  duik: number;
  /** m/s; 1 flies forward, -1 backward */
  v: number;
  ri: 1 | -1;
  doel: CarState;
  eigenaar: CarState;
  /** seconds left */
  t: number;
  /** the player has been warned of it */
  gewaarschuwd: boolean;
}

/** The items of one race. */
export interface ItemRaceState {
  boxen: ItemBox[];
  /** the devil's box, until it's taken: there is one in a career */
  duivelBox?: TrackPlace | null;
  obj: DroppedItem[];
  raketten: Rocket[];
  /** seconds left of the smoke before the player's eyes */
  rookT: number;
  /** a flash over the whole picture: css colour, and strength that dies out */
  flits: { kleur: string; w: number };
}

/** A coin, a boost pad or a mystery box on the road. */
export interface TrackItem extends TrackPlace {
  soort: 'munt' | 'pad' | 'box';
  /** the player's lap in which it was taken; -1 never */
  genomen: number;
}

/** The cameras and drift zones of a country road, and how the player fares at them. */
export interface WorldRouteEvents {
  flitsers: {
    /** m along the lap */
    d: number;
    /** its number in the road's list, by which its record is kept */
    i: number;
    /** speed record (km/h), 0 without one */
    rec: number;
    /** race time of its last flash (s); -1 before the first */
    flits: number;
  }[];
  drift: {
    /** from where to where (m along the lap) */
    a: number;
    b: number;
    /** points of this pass */
    score: number;
    /** the player is inside */
    bezig: boolean;
  }[];
  /** how far the player has been (m) */
  vorigeD: number;
}

/** A point of the track in the world: on or above the road, with its driving direction and its up. */
export interface TrackSpot {
  p: Vec3;
  vooruit: Vec3;
  op: Vec3;
}

/** What a road may be made of, besides asphalt. */
export type RoadSurface = 'gras' | 'dirt' | 'water' | 'plastic' | 'ijs';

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
  /** road behind it that the distance doesn't count, as in a loop (m): its place in the race does */
  extra?: number;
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

  // scene, set when the car is built
  group?: THREE.Group;
  /** what one sees of it now, in its group */
  model?: RaceModel;
  /** the interior that the player sits in, in the car's group */
  cockpit?: Cockpit;
  /** the dark patch under it, in the car's group */
  schaduw?: THREE.Object3D;

  /** its items, in a race that has them */
  it?: CarItemState;

  /**
   * What lies under it, on a track that tells: null for asphalt, and in the air. Elsewhere its place
   * beside the middle tells.
   */
  surface?: RoadSurface | null;
  /** how much the road under it curves up ahead and behind, as in a loop (1/m); 0 in the air */
  hollow?: number;

  // drawing
  /** height above the road (m) and nose-up angle (rad) while in the air */
  lucht?: number;
  luchtPitch?: number;
  /** distance, lateral, heading, drift angle and height before the last step */
  _vorig?: [number, number, number, number, number];
  /** brake heat 0..1 */
  hitte?: number;
  /** 0 clean, 1 covered with mud; only the player's car */
  dirt?: number;

  // driving, owned by player.ts and opponents.ts
  drift: boolean;
  /** body against the heading (rad), its side (-1 or 1), and seconds since the drift began */
  driftHoek: number;
  driftKant: number;
  driftT: number;
  /** the brake was down in the last step */
  _remVorig: boolean;
  /** weight transfer as a share of the grip */
  _w9: number;
  /** sideways push of a collision (m/s) */
  latKick: number;
  /** smoothed lateral target (m) and heading offset (rad) of a computer-driven car */
  doelS: number;
  hoekS: number;
  /** its sideways speed (m/s) and acceleration (m/s2) */
  latV: number;
  latA: number;
  /** -1 brake .. 1 throttle */
  pedaal: number;
  /** the car it passes, on which side, and seconds since the way was clear */
  ontwijk: { wie: CarState | null; kant: number; vrij: number };
}

/** What every camera of the game returns. */
export interface CameraPose {
  /** nearest thing that is drawn (m) */
  near?: number;
  eye: Vec3;
  target: Vec3;
  up: Vec3;
  /** vertical field of view (degrees) */
  fov: number;
  /** used as it is, without smoothing */
  vast: boolean;
}

/** What a kind of race has. Features ask for these, never for the sort of track. */
export interface KindTraits {
  /** a guardrail that holds the cars, and sparks along it */
  rail: boolean;
  /** tuning, handling modes and their tempo count */
  tuning: boolean;
  brakeLine: boolean;
  /** beams of light before the cars by night */
  headlights: boolean;
  /** what they light of the road by night, laid flat before the cars */
  roadLight: boolean;
  /** wet asphalt and what it mirrors, in the rain */
  wetRoad: boolean;
  /** laps, level and weather are the player's choice */
  choices: boolean;
  /** it is driven in laps, and the best of them counts */
  laps: boolean;
  /** a medal for the time counts in place of the place */
  medals: boolean;
  /** stars, trophies, missions and locks go by it */
  career: boolean;
  /** a film follows the finish */
  film: boolean;
}

/**
 * How a sort of track is raced. Chosen once, when the race is made; everything that differs between
 * circuits, stunt tracks and cities stands here.
 */
export interface RaceKind {
  name: string;
  /** the tracks that are raced this way */
  fits: (def: CircuitDef) => boolean;
  has: KindTraits;
  /** the line that is raced, with its laps */
  path: (def: CircuitDef) => TrackPath;
  /** the cars on their starting places, the player's first */
  grid: (path: TrackPath) => CarState[];
  /** one physics step of one car */
  step: (race: RaceState, car: CarState, dt: number) => void;
  /** contacts between the cars, after all have moved */
  contacts: (race: RaceState) => void;
  /** what gets through of the player's wishes; absent: all of them */
  controls?: (race: RaceState, input: DriveInput) => DriveInput;
  /** rules of its own, after the contacts */
  rules?: (race: RaceState, dt: number) => void;
  /** puts the player back where he last was on his way */
  back?: (race: RaceState) => void;
  /** the metres along the track from one distance to another; negative is behind */
  apart: (path: TrackPath, from: number, to: number) => number;
  /** fills in the point at a distance, so far to the driver's left and so high above the road (m) */
  spot: (path: TrackPath, d: number, lat: number, up: number, out: TrackSpot) => void;
  /** where item boxes stand; without it there are no items */
  itemBoxes?: (path: TrackPath) => TrackPlace[];
  /** coins, pads and mystery boxes on the road */
  trackItems?: (path: TrackPath) => TrackItem[];
  /** places for red stones, the hardest bends first; `taken` are distances to keep clear of */
  stonePlaces?: (path: TrackPath, taken: readonly number[]) => TrackPlace[];
  /** fetches the models of its world, where that isn't the one of a circuit */
  models?: (def: CircuitDef) => Promise<unknown>;
  /** puts a car's scene group where the car is */
  place: (car: CarState) => void;
  /** its cars are drawn at this share of their size; absent: as they are */
  size?: number;
  camera: (race: RaceState, car: CarState) => CameraPose;
  /** checkpoints that the player has passed, of how many; absent: the race is counted in laps */
  checkpoints?: (race: RaceState) => { passed: number; all: number };
  /**
   * The road ahead needs the eyes: messages stand before it for this share of their time, and those
   * that can stand aside. Absent: as long as they are told.
   */
  brief?: number;
  /** the modes in which its camera differs; absent: all of them */
  cameras?: readonly CameraId[];
  /** builds what stands around the track into the emptied race group, once its code is here */
  world: (race: RaceState, engine: Engine) => void | Promise<void>;
}

/** A red stone; `genomen` is the race time at which it was taken, -1 while it stands. */
export interface DevilStone extends TrackPlace {
  genomen: number;
}

/** The red stones of a race, and what comes of them. */
export interface DevilStones {
  lijst: DevilStone[];
  /** taken so far */
  rood: number;
  /** the player was told of them */
  verteld: boolean;
  /** seconds until the word about a missed chance; 0 when there is none to come */
  misT: number;
}

/** A gem on the road, worth 1 or 3; `genomen` is the race time at which it was taken, -1 before. */
export interface TrackGem extends TrackPlace {
  w: 1 | 3;
  genomen: number;
}

/** What a race as the devil car is worth. */
export interface DevilRide {
  /** how often the mode began, and opponents that flew off */
  n: number;
  raak: number;
  /** tokens that it paid */
  betaald?: number;
}

/** The minute in which the player's car is the devil car. */
export interface DevilModeState {
  /** race time at which it ends (s) */
  eind: number;
  /** seconds driven of it */
  t: number;
  /** race times of the laughs still to come */
  lachen: number[];
  /** how many opponents flew off, and the race time of the last; absent before the first */
  raak?: { n: number; op: number };
}

/** One race, built by the set-up and replaced whole by the next. */
export interface RaceState {
  kind: RaceKind;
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
  /** the newest of each place; `noteAside` writes them */
  aside: AsideNote[];
  naFinish: number;
  pauze: boolean;
  input: DriveInput | null;
  boost: BoostState;
  /** merges the player's devices, once per step */
  readInput: () => DriveInput;
  /** books what the race brought, once, when the player crosses the line for the last time */
  scoreRace: (race: RaceState) => void;
  scored: boolean;
  /** ends the race; false when the player didn't make it */
  finishRace: (race: RaceState, finished: boolean) => void;
  /** 1 while the player drifts */
  drift: 0 | 1;
  /** gas and brake both down at speed */
  linksRem: boolean;
  /** the computer drives the player's car, as in films and tests */
  selfDriving: boolean;
  /** it did so at some moment of this race: nothing of the race is kept as a record */
  droveItself: boolean;
  /** the player's performance factors; null makes the next step ask again */
  pkF: PerfFactors | null;
  /** what the computer cars drive on; null makes the next step build it again */
  _aiPh: CarPhysics | null;
  /** seconds until another hard hit may shake and flash */
  botsCool: number;
  _sp: SpectacleTally;
  /** the faster cars of the sprung handling modes have been given to phys */
  _gk220: boolean;
  /** opponents are see-through ghosts */
  geesten: boolean;
  /** while it runs nothing slows the player: grass, guardrails and contacts */
  duivel?: DevilModeState | null;
  niveau: LevelId;
  weer: 'droog' | 'regen';
  /** item boxes and what came out of them; null in a race without */
  items: ItemRaceState | null;
  /** what else lies on the road; only in free races */
  _items: TrackItem[] | null;
  /** null in a race without gems on the road */
  _edel?: { lijst: TrackGem[] } | null;
  /** what the player did as the devil; absent before the first time */
  _duivelRit?: DevilRide;
  /** the player beat the ghost that he raced, which is the new lap from now on */
  fasterGhost?: boolean;
  /** null in a race without the devil mode */
  _rood?: DevilStones | null;
  /** the events of a country road; null on every other track */
  wereld: WorldRouteEvents | null;
  /** the car shows its driver the way to the devil: it steers to stones and boxes, and misses none */
  _proef154?: true;

  /** smoothed camera eye and target; null makes the next picture jump */
  camEye?: Vec3 | null;
  camTarget?: Vec3 | null;
  /** extra field of view (degrees) that items and boosts give */
  fovKick?: number;
  /** seconds of the last drawn frame and of the last fixed step */
  _dt?: number;
  _dtS?: number;
}
