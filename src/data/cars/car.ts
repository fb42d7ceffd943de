/**
 * What a car is made of, from its axles to its price. The tables of the game that go by car type are
 * made from the list of cars (list.ts).
 */
import type { Vec3 } from '../../core/base/math';

/** The four bars of the car picker, 0..1. */
export interface CarBars {
  /** top speed */
  snelheid: number;
  /** acceleration */
  sprint: number;
  /** cornering */
  grip: number;
  /** on grass */
  offroad: number;
}

/** How a car drives, and what the picker tells of it. */
export interface CarType {
  naam: string;
  /** one sentence for the menus, translated when shown */
  kort: string;
  /** factors on the base car's top speed, drive, grip and braking */
  top: number;
  accel: number;
  grip: number;
  brake: number;
  /** speed lost on grass; larger is worse */
  offroad: number;
  /** weight in collisions */
  massa: number;
  /** metres; a race measures the built model instead */
  lengte: number;
  breedte: number;
  bars: CarBars;
}

/** A car that has to be bought. The texts are Dutch source texts, translated when shown. */
export interface SpecialCar {
  naam: string;
  /** tokens */
  prijs: number;
  /** short tag in capitals */
  label: string;
  /** the interior that the cockpit camera shows */
  cockpit: 'hyper' | 'gt' | 'rally';
  /** how much higher interior and eye sit (m) */
  cockpitY?: number;
  /** one or two sentences */
  kort: string;
}

/** Hubs: half track, axles (m from the middle, front positive), and how much larger the wheels are. */
export interface CarAxles {
  x: number;
  front: number;
  /** only on a six-wheeler */
  middle?: number;
  rear: number;
  scale?: number;
  /** hub height, where it isn't just the wheel's radius */
  y?: number;
}

/** Where the emblems sit: heights of their centres and lengths of their sides (m). */
export interface BadgeSpots {
  voor: number;
  /** absent: nothing on the tail, no lettering either */
  achter?: number;
  frontSize: number;
  rearSize: number;
}

/** Where the number plate hangs: height of its middle (m), and its size. */
export interface PlateSpot {
  y: number;
  s: number;
}

/** Colour, style and size of the rims that a car leaves the factory with. */
export type FactoryRim = readonly [kleur: string, stijl: string, maat: number];

/** Colours and spokes of the plain wheel, which serves where no detailed one can be built. */
export interface PlainWheel {
  /** on the sidewall; none when absent */
  stripe?: Vec3;
  rim: Vec3;
  /** what shows between the spokes */
  gaps: Vec3;
  hub: Vec3;
  spokes: number;
}

/** The sound of an engine. */
export type EngineRow = readonly [
  idle: number,
  top: number,
  cylinders: number,
  wave: OscillatorType,
  brightness: number,
  roughness: number,
  weight: number,
  gears: number,
  idleRate: number,
  topRate: number,
];

/** The recorded loops that lie under an engine's sound. */
export type EngineFamily = 'v8' | 'zwaar' | 'v10' | 'v12' | 'i4' | 'i6' | 'f1';

/** A make that came with one car: its name, and colour and letter of its emblem. */
export interface OwnMake {
  /** as it stands on the tail; the same in every language */
  naam: string;
  kleur: string;
  letter: string;
}

export interface Car {
  /** the car type, as it is stored */
  id: string;
  /** the car whose body it has; one with a make of its own only where its model isn't shown */
  base?: string;
  drive: CarType;
  /** absent for the cars that everybody owns */
  shop?: SpecialCar;
  /** asked for while the career holds things back; they don't follow the prices */
  stars: number;
  /** hp before any tuning */
  power: number;
  /** hp by which a start car is stronger than its factors would make it */
  startPower?: number;
  /** made for rough ground: quicker off the line, slower and looser on the road */
  roughTerrain?: true;
  /** a key of MERKEN */
  make: string;
  ownMake?: OwnMake;
  /** the model's name on the tail */
  lettering: string;
  /** absent: as the formula car */
  axles?: CarAxles;
  /** how far its body can come down before it touches a wheel, straight or turned (m) */
  wheelRoom: number;
  badges: BadgeSpots;
  /** how far the words stand from the middle of the tail, and how high (m), where it isn't usual */
  letteringAt?: { x: number; y?: number };
  /** absent: as the GT */
  plate?: PlateSpot;
  /** absent: as the GT */
  rim?: FactoryRim;
  plainWheel?: PlainWheel;
  /** absent: as the formula car */
  engine?: EngineRow;
  electric?: true;
  engineFamily?: EngineFamily;
  /** it takes the workshop's bodykits */
  bodykits?: true;
  /** false: no cap in its flank */
  fuelFiller?: false;
  /** the camera stands higher and farther behind it */
  truck?: true;
}
