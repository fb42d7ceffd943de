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
}
