/** What a world is made from, and what its parts share while they plan and build. */

import type * as THREE from 'three';
import type { Engine } from '../../core/picture/engine';
import type { FlockView } from '../../core/shapes/flock';
import type { MeshData, MeshInstance } from '../../core/shapes/mesh';
import type { Biome, CircuitDef, Landscape, Theme, TrackPath } from '../../track/model/types';
import type { Room } from './room';
import type { NearSamples } from './samples';
import type { Placer, Scatter } from './scatter';
import type { BigScreen } from './screens';
import type { Person, StandingModel } from './standing';
import type { Floor } from './surface';

export interface WorldRequest {
  engine: Engine;
  /** the race group, just emptied */
  groep: THREE.Object3D;
  path: TrackPath;
  def: CircuitDef;
  theme: Theme;
}

/**
 * Things of which several parts want some. Every part adds its spots while it plans; one part per
 * kind then draws them all.
 */
export interface Common {
  /** by the three kinds of brand boards */
  boards: [MeshInstance[], MeshInstance[], MeshInstance[]];
  /** blocks of spectators, by the three variants, and the fences before them */
  crowds: [MeshInstance[], MeshInstance[], MeshInstance[]];
  fences: MeshInstance[];
  /** in two colours of the country, by turns */
  flags: [MeshInstance[], MeshInstance[]];
  /** screens of all kinds, so that they keep their distance and nothing stands before them */
  screens: BigScreen[];
  /** large boards, which nothing hides either */
  billboards: BigScreen[];
  /** walls with writing on them, which nobody hides with a board, and how long each is (m) */
  walls: (MeshInstance & { wide: number })[];
  /** made models of all kinds */
  models: StandingModel[];
  /** what throws the shadows of the models, and where */
  shadows: { shape: THREE.BufferGeometry; at: THREE.Matrix4 }[];
  /** by name, what belongs at fixed places around a lap: how many are wanted, and how many found ground */
  fixed: Record<string, readonly [wanted: number, standing: number]>;
  /** people from the models, who clap or who just stand, and the stands at which the player stirs them */
  people: { cheering: Person[]; standing: Person[]; stands: MeshInstance[] };
}

/** Where a world is wooded. Single trees and fields go by it. */
export interface Woods {
  /** how wooded a place is, 0 to about 1; from `dicht` on it is wood */
  masker: (x: number, z: number) => number;
  dicht: number;
  /** to the middle of the road (m) */
  afst: (x: number, z: number) => number;
}

/** The world of a circuit whose ground is known. */
export interface World extends WorldRequest {
  bioom: Biome;
  L: Landscape;
  /** what is drawn of the land and of the road with its verges */
  land: MeshData;
  road: MeshData;
  /** the material of both */
  soil: THREE.Material;
  floor: Floor;
  /** samples of the road near a point */
  near: NearSamples;
  /** the ground that is taken */
  room: Room;
  common: Common;
  /** the world's one generator for everything scattered; only plans draw from it */
  r: () => number;
  strooi: Scatter;
  /** draws copies, less those that stand on the road */
  zet: Placer;
  woods: Woods | null;
  /** whether houses hide all that stands in a ground cell of copies, up to a height, from a camera */
  hides?: FlockView['hides'];
}

/** Builds what a part has planned. */
export type Build = () => void;
