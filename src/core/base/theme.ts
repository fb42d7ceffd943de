/** What a light theme holds: sky, fog, sun and the colours of the ground. */
import type { Vec3 } from './math';

/** A light theme as stored: colours as hex texts. */
export interface ThemeDef {
  skyTop: string;
  skyMid: string;
  skyBot: string;
  /** toward the sun; normalised on resolution */
  sunDir: Vec3;
  sunCol: Vec3;
  sunGlow: Vec3;
  ambTop: Vec3;
  ambBot: Vec3;
  fogCol: string;
  /** linear fog (m) */
  fogNear: number;
  fogFar: number;
  grass: [string, string];
  road: string;
  lane: string;
  /** cloud tint */
  wolken: Vec3;
  /** 0..1: star strength, read elsewhere as how dark it is */
  sterren: number;
  /** intensities of sun and sky light */
  zonI: number;
  luchtI: number;
}

/** What grows in patches on the land: its colour, from which noise value on (0..1), and their size (m). */
interface Patch {
  colour: Vec3;
  from: number;
  size: number;
}

/** A ring of far hills: with the rocks and the snow of high mountains, or wooded. */
interface HillRing {
  high: number;
  alpine?: true;
}

/** What tells a circuit's land from all others, whatever its light. */
export interface Region {
  /** the blocks of its kerbs, by turns */
  kerbs: readonly Vec3[];
  /** paint of its guardrail */
  rail: Vec3;
  /** its verges are mown in bands */
  mown?: true;
  patches?: readonly Patch[];
  /** tints of the plants beside the road, by their picture */
  plants?: Readonly<Record<string, Vec3>>;
  /** the hills on its horizon, near and far, against those of its landscape */
  hills?: readonly [HillRing, HillRing];
  /** dark and light of those that are wooded */
  woods?: readonly [Vec3, Vec3];
  /** how high mist hangs before them (m) */
  mist?: number;
  /** a lone volcano behind them: the way to it (rad), how high it is and the radius of its foot (m) */
  volcano?: { way: number; high: number; foot: number };
}

/** A theme as the builders use it: every colour an rgb triple. */
export interface Theme {
  naam: string;
  skyTop: Vec3;
  skyMid: Vec3;
  skyBot: Vec3;
  sunDir: Vec3;
  sunCol: Vec3;
  sunGlow: Vec3;
  ambTop: Vec3;
  ambBot: Vec3;
  fogCol: Vec3;
  fogNear?: number;
  fogFar?: number;
  grass: [Vec3, Vec3];
  road: Vec3;
  lane: Vec3;
  wolken: Vec3;
  sterren: number;
  zonI?: number;
  luchtI?: number;
  /** name of the photo sky that replaces the painted one */
  gfx2?: string;
  /** the city whose light this is: its key in THEMES */
  stad?: string;
  /** only on a rainy theme */
  regen?: true;
  /** only on circuits whose land is unlike that of others */
  region?: Region;
}
