import type * as THREE from 'three';
import type { Engine } from '../../core/engine';
import type { Bioom, CircuitDef, Landscape, Theme, TrackPath } from '../../track/types';
import type { Bezet } from './room';
import type { Monsters } from './samples';
import type { Strooi, Zet } from './scatter';
import type { Vloer } from './surface';

/** What a world is built from. */
export interface WereldVraag {
  engine: Engine;
  /** the race group, just emptied */
  groep: THREE.Object3D;
  path: TrackPath;
  def: CircuitDef;
  theme: Theme;
  bioom: Bioom;
}

/** A world whose ground lies: what the builders of its decor share. */
export interface Wereld extends WereldVraag {
  L: Landscape;
  vloer: Vloer;
  /** samples of the road near a point */
  bij: Monsters;
  /** the world's one generator for everything scattered */
  r: () => number;
  strooi: Strooi;
  /** places plants and stones; they make room for what is built */
  zet: Zet;
  /** places buildings, level on their foundations */
  bouwOp: Zet;
  /** ground that is taken; nothing grows there */
  bezet: Bezet[];
}
