/** The six lands of the stunt tracks: what covers the ground, how it rises, and what grows there. */
import type { Vec3 } from '../../../core/base/math';
import type { Biome } from '../../../track/model/types';
import type { S3TEX } from '../surfaces/photos';

/** Uneven ground, some -1.4 to 1.4. */
export const ruis = (x: number, z: number): number =>
  Math.sin(0.012 * x + 1.3 * Math.sin(0.009 * z)) *
    Math.cos(0.011 * z - 1.1 * Math.sin(0.007 * x)) +
  0.4 * Math.sin(0.031 * x + 0.027 * z);

/** Powers of what may lie below nothing. */
export const s3Pow = (a: number, b: number): number => Math.max(0, a) ** b;

/** Noise of hills of this size, 0 to 1.2. */
const swell = (x: number, z: number, size: number): number => 0.5 * ruis(size * x, size * z) + 0.5;

export interface Land {
  bioom: Biome;
  /** picture of the ground, and its size (m) */
  photo: keyof typeof S3TEX;
  tile: number;
  /** multiplies it */
  tint: Vec3;
  /** molten rock in low ground */
  lava?: true;
  /** height of the hills far from the road (m) */
  hill: (x: number, z: number) => number;
  /** colour of the mountains' rock, and from which height they wear snow (m) */
  mountain: Vec3;
  snow?: number;
  /** tints of rocks and trees; absent for their own colours */
  rock?: Vec3;
  tree?: Vec3;
  /** models: woods far and near, what grows beyond the stadium, groups of rocks, tufts */
  woods: readonly string[];
  grove: readonly string[];
  rocks: readonly string[];
  tufts: readonly string[];
  /** share of the woods that grows here */
  wooded: number;
}

const ROCKS = ['s_Rock_Medium_1', 's_Rock_Medium_2', 's_Rock_Medium_3'];
const TUFTS = [
  's_Grass_Common_Tall',
  's_Grass_Wispy_Tall',
  's_Flower_3_Group',
  's_Flower_4_Group',
  's_Bush_Common_Flowers',
  's_Fern_1',
];

const GREEN = {
  photo: 'gras',
  tile: 5.6,
  hill: (x, z) => s3Pow(swell(x, z, 0.7), 1.5) * 34 + swell(x, z, 2.3) * 5,
  rocks: ROCKS,
  tufts: TUFTS,
  wooded: 1,
} satisfies Partial<Land>;

const DAY: Land = {
  ...GREEN,
  bioom: 'bos',
  tint: [2.3, 2.3, 2.4],
  mountain: [0.82, 0.8, 0.78],
  snow: 150,
  woods: ['s_CommonTree_1', 's_CommonTree_3', 'q_loof3', 'q_loof4', 's_Pine_1'],
  grove: ['s_CommonTree_1', 's_CommonTree_3', 'q_loof3', 'q_loof4', 's_Bush_Common_Flowers'],
};

const LANDS: Readonly<Record<string, Land>> = {
  dag: DAY,
  avond: {
    ...GREEN,
    bioom: 'berg',
    tint: [3.4, 2.8, 1.9],
    mountain: [1.3, 1.15, 1.05],
    snow: 150,
    woods: ['s_Pine_1', 's_Pine_3', 'q_den4', 'q_den5', 's_TwistedTree_1'],
    grove: ['s_Pine_1', 's_Pine_3', 's_TwistedTree_1', 'q_den4'],
  },
  ijs: {
    bioom: 'ijs',
    photo: 'sneeuw',
    tile: 6.9,
    tint: [1.4, 1.45, 1.55],
    hill: (x, z) => s3Pow(swell(x, z, 0.8), 1.8) * 40 + 4,
    mountain: [1.6, 1.65, 1.75],
    snow: 40,
    rock: [1.35, 1.4, 1.5],
    tree: [1.12, 1.18, 1.25],
    woods: ['s_Pine_1', 's_Pine_3', 'q_den2', 'q_den5'],
    grove: ['s_Pine_1', 's_Pine_3', 'q_den2', 'q_den5'],
    rocks: ROCKS,
    tufts: [],
    wooded: 1,
  },
  zand: {
    bioom: 'duin',
    photo: 'zand',
    tile: 9,
    tint: [1, 1, 1],
    hill: (x, z) => {
      const dune = Math.abs(
        Math.sin(0.016 * x + 2.2 * Math.sin(0.006 * z) + 0.6 * ruis(0.5 * x, 0.5 * z)),
      );
      return s3Pow(dune, 1.4) * 26 + swell(x, z, 1) * 10;
    },
    mountain: [0.85, 0.58, 0.38],
    rock: [1.25, 0.9, 0.62],
    tree: [1.1, 1, 0.85],
    woods: ['k_cactus_tall', 's_DeadTree_1', 'k_cactus_short'],
    grove: ['k_cactus_tall', 'k_cactus_short', 's_DeadTree_1', 'n_rock_tallB'],
    rocks: ['n_rock_tallA', 'n_rock_tallB', 'n_stone_tallA', 's_Rock_Medium_1', 's_Rock_Medium_3'],
    tufts: ['k_cactus_short'],
    wooded: 0.35,
  },
  nacht: {
    ...GREEN,
    bioom: 'stad',
    photo: 'gras',
    tint: [0.85, 1, 1.5],
    mountain: [0.32, 0.36, 0.45],
    rock: [0.7, 0.72, 0.8],
    woods: ['s_Pine_3', 'q_den4', 's_CommonTree_1', 'q_den2'],
    grove: ['s_Pine_3', 's_CommonTree_1', 'q_den4'],
  },
  hel: {
    bioom: 'duin',
    photo: 'rots',
    tile: 9,
    tint: [0.75, 0.32, 0.22],
    lava: true,
    hill: (x, z) => s3Pow(swell(x, z, 1.3), 2.5) * 45 + swell(x, z, 3) * 6,
    mountain: [0.25, 0.08, 0.06],
    rock: [0.55, 0.28, 0.22],
    tree: [0.45, 0.3, 0.26],
    woods: ['s_DeadTree_1', 's_DeadTree_3', 's_TwistedTree_1'],
    grove: ['s_DeadTree_1', 's_DeadTree_3', 'n_rock_tallA', 'n_rock_tallC'],
    rocks: ROCKS,
    tufts: [],
    wooded: 0.35,
  },
};

/** An unknown land looks like the day. */
export const landOf = (thema = 'dag'): Land => (Object.hasOwn(LANDS, thema) ? LANDS[thema] : DAY);

/** Where structures are lit: also the evening needs it. */
export const isDarkTheme = (thema = 'dag'): boolean => ['nacht', 'hel', 'avond'].includes(thema);
