/**
 * What the stunt tracks are put together from. A module is a row of blocks that begins and ends on
 * level road of 12 m with rails; each stunt brings the straight over which one sees it coming.
 */
import type { StuntBlock } from '../../src/stunt/types';

export interface Module {
  name: string;
  blocks: StuntBlock[];
  /** roads may pass over and under it */
  plain?: boolean;
  /** turns by itself, so that no bend is needed before or after it */
  turns?: boolean;
}

export type Side = 1 | -1;

/** Straight before a stunt, and the least after one (m). */
const SEEN = 60;
const AFTER = 40;

export const recht = (l: number): StuntBlock => ({ t: 'recht', l });
export const boost = (l?: number): StuntBlock => (l ? { t: 'boost', l } : { t: 'boost' });
export const breedte = (b: number): StuntBlock => ({ t: 'breedte', b });
const rand = (aan: boolean): StuntBlock => ({ t: 'rand', aan });
export const zone = (soort: string, l: number): StuntBlock => ({ t: 'effect', soort, l });
export const coins = (n = 6, l = 40, x = 0): StuntBlock =>
  x ? { t: 'munten', n, l, x } : { t: 'munten', n, l };

const wide = (
  name: string,
  pad: number,
  lead: number,
  stunt: StuntBlock,
  after = AFTER,
): Module => ({
  name,
  blocks: [
    recht(20),
    breedte(15),
    recht(SEEN - 20),
    ...(pad ? [boost(pad)] : []),
    recht(lead),
    stunt,
    breedte(12),
    recht(after),
  ],
});

/** The least run-up to a gap that opponents at the end of their tether clear: with a pad or without. */
interface Jump {
  pad?: number;
  ramp?: number;
  hoek?: number;
  /** straight on, beyond the first 100 m; who boosts comes down 120 m behind the gap */
  land?: number;
  /** what lies before the ramp, over the gap, and from the end of the landing on */
  before?: StuntBlock[];
  over?: StuntBlock[];
  behind?: StuntBlock[];
}

const flight = (
  gap: number,
  drop: number,
  { ramp = 16, hoek = 10, land = 30, over = [], behind = [] }: Jump,
) => [
  { t: 'schans', l: ramp, hoek },
  ...over,
  { t: 'gat', l: gap, val: drop },
  recht(100),
  ...behind,
  recht(land),
];

export const jump = (gap: number, drop: number, how: Jump = {}): Module => ({
  name: `jump ${gap}`,
  blocks: [
    recht(SEEN - 20),
    ...(how.before ?? []),
    ...(how.pad ? [boost(how.pad)] : []),
    recht(20),
    ...flight(gap, drop, how),
  ],
});

/** Two gaps in a row. */
export const twoJumps = (gap: number, drop: number, gap2: number, drop2: number): Module => ({
  name: `jumps ${gap}, ${gap2}`,
  blocks: [
    recht(SEEN - 20),
    boost(),
    recht(20),
    ...flight(gap, drop, { land: 40 }),
    boost(),
    recht(20),
    ...flight(gap2, drop2, {}),
  ],
});

const LOOP_PAD = { 24: 6, 30: 20, 40: 30 };
export const loop = (
  r: 24 | 30 | 40,
  kant: Side = 1,
  { pad = LOOP_PAD[r], after = AFTER } = {},
): Module =>
  wide(
    `loop ${r}`,
    pad,
    20,
    { t: 'looping', r, schuif: 20, kant, ...(r === 24 && { bank: 28 }) },
    after,
  );

const tube = (tunnel: boolean): Partial<StuntBlock> => (tunnel ? { tunnel } : {});

export const corkscrew = (kant: Side = 1, tunnel = false, after = AFTER): Module =>
  wide('corkscrew', 40, 10, { t: 'kurk', l: 230, r: 13, kant, ...tube(tunnel) }, after);

export const twoRolls = (kant: Side = 1, tunnel = false): Module =>
  wide('two rolls', 160, 10, { t: 'kurk', l: 380, r: 13, hoek: 720, kant, ...tube(tunnel) });

export const wallRide = (kant: Side = 1, hoek = 80): Module =>
  wide('wall ride', 6, 20, { t: 'wand', l: 85, hoek, kant });

/** A half-pipe through two long bends. */
export const halfPipe = (kant: Side = 1, h = 5, angle = 40): Module => ({
  name: 'half-pipe',
  turns: true,
  blocks: [
    recht(SEEN),
    breedte(16),
    rand(false),
    { t: 'pijp', h },
    recht(40),
    { t: 'bocht', hoek: angle * kant, r: 161 },
    recht(10),
    { t: 'bocht', hoek: -angle * kant * 0.5, r: 161 },
    { t: 'pijp', h: 0 },
    recht(35),
    rand(true),
    breedte(12),
    recht(AFTER),
  ],
});

/** A narrow bridge without rails, in gentle bends. */
export const bridge = (kant: Side = 1, { b = 9, angle = 30, r = 140, bends = 2 } = {}): Module => {
  const row: StuntBlock[] = [];
  for (let i = 0; i < bends; i++)
    row.push({ t: 'bocht', hoek: angle * kant * (i % 2 ? -0.6 : 1), r, bank: 10 }, recht(15));
  return {
    name: 'bridge',
    plain: true,
    turns: true,
    blocks: [
      recht(SEEN - 15),
      breedte(b),
      recht(15),
      rand(false),
      ...row,
      rand(true),
      breedte(12),
      recht(20),
    ],
  };
};

/** A road in two halves; the fast one has no rail. */
export const divider = (snel: Side = 1, angle = 16): Module => ({
  name: 'divider',
  blocks: [
    recht(SEEN - 20),
    breedte(17),
    recht(20),
    { t: 'deler', aan: true, snel },
    recht(40),
    { t: 'bocht', hoek: angle * snel, r: 240, bank: 6 },
    recht(20),
    { t: 'bocht', hoek: -angle * snel, r: 240, bank: 6 },
    recht(20),
    { t: 'deler', aan: false },
    breedte(12),
    recht(AFTER),
  ],
});

/** Hoops over the road, each with a pad behind it. */
export const hoops = (n = 3): Module => ({
  name: 'hoops',
  plain: true,
  blocks: [
    recht(SEEN),
    ...Array.from({ length: n }, () => [{ t: 'poortring' }, recht(12), boost(), recht(60)]).flat(),
    recht(20),
  ],
});

/** Throws every car up from a long straight. */
export const launch = (): Module => ({
  name: 'launch pad',
  blocks: [recht(SEEN), zone('lanceer', 6), recht(206)],
});

/** A surface on level road, around a bend. */
export const field = (soort: string, l: number, kant: Side = 1, angle = 60, r = 90): Module => {
  const bend = Math.round((angle * Math.PI * r) / 180);
  return {
    name: soort,
    plain: true,
    turns: true,
    blocks: [
      recht(20),
      zone(soort, l),
      recht(Math.max(10, l - bend - 15)),
      { t: 'bocht', hoek: angle * kant, r, bank: 20 },
      recht(25),
    ],
  };
};

/** Pads on both straights of a wide, leaning bend. */
export const boulevard = (kant: Side = 1, angle = 70): Module => ({
  name: 'boulevard',
  plain: true,
  turns: true,
  blocks: [
    recht(50),
    boost(),
    recht(70),
    { t: 'bocht', hoek: angle * kant, r: 150, bank: 40 },
    recht(50),
    boost(),
    recht(60),
  ],
});

/** A long bend that stands almost on its side. */
export const steepBend = (kant: Side = 1): Module => ({
  name: 'steep bend',
  turns: true,
  blocks: [recht(10), { t: 'bocht', hoek: 120 * kant, r: 60, bank: 75 }, recht(20)],
});

/** An effect that takes something away until the reset at the end of a long straight. */
export const trouble = (soort: string, l = 150): Module => ({
  name: soort,
  plain: true,
  blocks: [recht(SEEN), zone(soort, 8), recht(l), zone('reset', 8), recht(AFTER)],
});

/** Down a steep hill, on wide road: who is fast flies part of it. */
export const plunge = (l = 60, hoek = -18): Module => ({
  name: 'plunge',
  blocks: [
    recht(SEEN - 20),
    breedte(15),
    recht(20),
    { t: 'helling', l, hoek },
    recht(80),
    breedte(12),
    recht(30),
  ],
});

/** A wave in wide road; `on` lies on it, so that fast cars keep to the ground. */
export const wave = (l = 50, hoek = 10, on: StuntBlock[] = []): Module => ({
  name: 'wave',
  plain: true,
  blocks: [
    recht(SEEN - 20),
    breedte(15),
    ...on,
    recht(20),
    { t: 'helling', l, hoek },
    recht(30),
    { t: 'helling', l, hoek: -hoek },
    recht(60),
    breedte(12),
    recht(30),
  ],
});

/** Three bends to one side, up or down, until the road passes over or under itself. */
export const clover = (kant: Side = 1, up: Side = 1, r = 60): Module => {
  const bend: StuntBlock = { t: 'bocht', hoek: 90 * kant, r, bank: 34 };
  return {
    name: 'clover',
    plain: true,
    turns: true,
    blocks: [
      recht(r + 80),
      bend,
      recht(10),
      { t: 'helling', l: 68, hoek: 18 * up },
      recht(75),
      bend,
      recht(20),
      bend,
      recht(r + 170),
    ],
  };
};

/** Up a steep hill. */
export const climb = (l = 60, hoek = 14): Module => ({
  name: 'climb',
  plain: true,
  blocks: [recht(20), { t: 'helling', l, hoek }, recht(110)],
});

/** The tube before the finish, with a wall ride to each side where there is room. */
export const finishTube = (length: number, walls: boolean, b = 10): Module => {
  const ride = (kant: Side): StuntBlock => ({ t: 'wand', l: 85, hoek: 70, kant });
  const rides = walls ? [ride(1), recht(20), ride(-1), recht(20)] : [];
  return {
    name: 'tube',
    blocks: [
      recht(SEEN - 20),
      breedte(b),
      recht(20),
      { t: 'koker', aan: true, h: 3.5 },
      recht(30),
      ...rides,
      recht(length),
      { t: 'koker' },
      breedte(12),
      recht(17),
      recht(95),
    ],
  };
};
