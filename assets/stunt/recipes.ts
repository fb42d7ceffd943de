/** The ten stunt tracks: what each looks like, and which stunts it brings in which order. */
import type { StuntBlock, StuntTrackDef } from '../../src/stunt/types';
import type { Plan } from './layout';
import type { Module, Side } from './modules';
import * as M from './modules';

/**
 * All that a `Plan` holds except `opening`, which a recipe can't set. The fields added here are
 * the track's identity and looks, and counts that come on top of the stunt list.
 */
export interface Recipe extends Omit<Plan, 'opening'> {
  id: string;
  /**
   * `startH` and `ref` may be left out; in the table below the first three tracks give them and
   * the others don't.
   */
  def: Pick<StuntTrackDef, 'naam' | 'thema' | 'kleur'> & { startH?: number; ref?: number };
  checkpoints: number;
  /** wide bends without rails, besides what the stunts bring */
  open?: number;
  /** rows of coins, besides what the stunts bring */
  rows?: number;
}

/**
 * A stunt whose measures are settled and whose side is still open. The wrappers below fix the
 * measures, and the caller passes 1 or -1 when the module is built. Each call builds a new module,
 * so one stunt may stand in a list several times and turn a different way each time.
 */
type Stunt = (kant: Side) => Module;

/**
 * The side is ignored, as a jump is straight. Without `how` there is no pad, and the ramp is 16 m
 * at 10 degrees. jump(18, 2) then takes 40 + 20 + 16 + 18 + 100 + 30 = 224 m.
 */
const jump =
  (gap: number, drop: number, how?: Parameters<typeof M.jump>[2]): Stunt =>
  () =>
    M.jump(gap, drop, how);
/**
 * What `how` leaves out keeps its default, so { after: 10 } shortens only the road behind the
 * loop, and the pad still follows from the radius: 6, 20 or 30 for 24, 30 or 40.
 */
const loop =
  (r: 24 | 30 | 40, how?: Parameters<typeof M.loop>[2]): Stunt =>
  (kant) =>
    M.loop(r, kant, how);
/**
 * An `angle` or `r` left out arrives as undefined and so becomes 60 degrees and 90 m. The straight
 * before the bend is what the bend leaves over: for 175 m the bend takes 94, and 175 - 94 - 15 =
 * 66 m. A longer bend eats into that: 150 m with 60 degrees at 110 m leaves 150 - 115 - 15 = 20,
 * and below 10 the module holds it at 10.
 */
const field =
  (soort: string, l: number, angle?: number, r?: number): Stunt =>
  (kant) =>
    M.field(soort, l, kant, angle, r);
const corkscrew: Stunt = (kant) => M.corkscrew(kant);
const glass: Stunt = (kant) => M.corkscrew(kant, true);
/**
 * Leaves 10 m behind the corkscrew instead of 40, so that the next stunt follows sooner; the
 * run-up stays as long as for `corkscrew` and `glass`.
 */
const tight =
  (tunnel: boolean): Stunt =>
  (kant) =>
    M.corkscrew(kant, tunnel, 10);
const wall: Stunt = (kant) => M.wallRide(kant);
/**
 * The two bends don't cancel: 40 degrees to the side and 20 back, so the road leaves 20 degrees
 * off its old heading.
 */
const pipe: Stunt = (kant) => M.halfPipe(kant);
/**
 * Two bends of 30 and -18 degrees on a road 9 m wide, which leaves the heading 12 degrees to the
 * side.
 */
const bridge: Stunt = (kant) => M.bridge(kant);
/**
 * The side picks the fast half, the one without a rail, and also the way of the first bend. The
 * second bend undoes the first, so the heading stays as it was.
 */
const divider: Stunt = (kant) => M.divider(kant);
const hoops: Stunt = () => M.hoops();
/**
 * Each hoop adds 12 + 60 m to the 80 m that the module has anyway: 152 m for one, 296 m for the
 * three of `hoops`.
 */
const hoop: Stunt = () => M.hoops(1);
const launch: Stunt = () => M.launch();
/**
 * 20 m of level road, the slope and 110 m after it, so a slope of 60 makes 190 m. A positive angle
 * goes up.
 */
const climb =
  (l: number, hoek: number): Stunt =>
  () =>
    M.climb(l, hoek);
/**
 * The angle is passed on as it is, so the recipe has to give it a minus sign to go down.
 */
const plunge =
  (l: number, hoek: number): Stunt =>
  () =>
    M.plunge(l, hoek);
/**
 * The recipe fixes whether the road goes up (1) or down (-1), and the caller the side. Whoever
 * lays the track can therefore mirror a clover, but can't turn a climb into a dive.
 */
const clover =
  (up: Side): Stunt =>
  (kant) =>
    M.clover(kant, up);
/**
 * Bends alternate between 27 degrees to the side and 16.2 back. Three of them leave the heading
 * turned by 27 - 16.2 + 27 = 37.8 degrees, four by 21.6 and two by 10.8, so changing `bends` also
 * changes where the road goes next.
 */
const narrow =
  (b: number, bends: number): Stunt =>
  (kant) =>
    M.bridge(kant, { b, bends, angle: 27, r: 180 });
/**
 * Without `l` there are 150 m between the effect and the reset.
 */
const trouble =
  (soort: string, l?: number): Stunt =>
  () =>
    M.trouble(soort, l);
const fast: Stunt = (kant) => M.boulevard(kant);

/**
 * One object shared by all modules that use it, as is the block in `ICE`; changing it in place
 * would change it in each of them.
 */
const gold: StuntBlock = { t: 'ring', goud: true };
const coins = M.coins;
/**
 * Given as `behind`, this comes after the first 100 m of the landing, so cars don't touch down on
 * it.
 */
const ICE = [M.zone('ijs', 150)];

/**
 * The default for most tracks; Spaghetti takes a smaller piece, 1080 by 1120, and Superturbo a
 * larger one, 1600 by 1600.
 */
const LAND = { left: 700, right: 700, deep: 1400 };
/**
 * No recipe gives turns of its own, so a change here reaches all ten tracks.
 */
const TURNS = [40, 60, 75, 90, 110, 130, 155];

/** Tracks that lie near the ground and climb where they can. */
const PLAIN = {
  land: LAND,
  height: { low: -1.7, high: 18 },
  over: 14.5,
  slopes: [9, 12, 15],
  radii: [55, 70, 90],
  turns: TURNS,
  seed: 1,
  // The caller decides the length of the tube's plain part. The rest of the module adds 40 + 20 +
  // 30 + 17 + 95 = 202 m to it.
  finish: (l: number) => M.finishTube(l, false),
};

/**
 * Each recipe spreads `PLAIN` first, so a key written after it wins. Nested objects are replaced
 * whole and not merged: a recipe that changes `height` must give both `low` and `high`.
 * Startschans and Hemelweg name no seed and so share seed 1. A `stunts` entry must be a function
 * of the side, so modules without a wrapper above, such as `M.twoJumps`, stand in an arrow
 * function.
 */
export const RECIPES: Recipe[] = [
  {
    ...PLAIN,
    id: 'stunt-1',
    def: { naam: 'Startschans', thema: 'dag', kleur: '#ff6a1a', startH: 6.7, ref: 205.7 },
    length: 10087.5,
    checkpoints: 14,
    stunts: [
      jump(18, 2, { before: [coins(6)] }),
      loop(24),
      field('gras', 175),
      jump(22, 3),
      wall,
      loop(30),
      jump(30, 2, { pad: 6, over: [gold] }),
      corkscrew,
      bridge,
      loop(24),
      divider,
      hoops,
      jump(23, 4),
      loop(40),
      field('gras', 175),
      pipe,
      jump(36, 3, { pad: 6 }),
      loop(24),
      launch,
      field('gras', 175),
      loop(30),
      hoop,
      jump(24, 4, { before: [coins(8)] }),
      loop(24),
      glass,
      jump(46, 5, { pad: 6, ramp: 18, hoek: 11 }),
    ],
  },
  {
    ...PLAIN,
    id: 'stunt-2',
    seed: 2,
    def: { naam: 'Turboboulevard', thema: 'avond', kleur: '#22d3ee', startH: 10.6, ref: 200.3 },
    length: 10122,
    checkpoints: 14,
    rows: 3,
    stunts: [
      jump(30, 2, { pad: 6 }),
      loop(24),
      loop(30),
      field('plastic', 190),
      jump(22, 3),
      tight(false),
      jump(24, 4, { before: [coins(8)] }),
      field('dirt', 200),
      loop(40),
      (kant) => M.steepBend(kant),
      hoops,
      jump(46, 4, { pad: 6, ramp: 18, hoek: 11, land: 50 }),
      pipe,
      loop(24),
      bridge,
      jump(18, 2),
      tight(true),
      jump(34, 4, { pad: 6 }),
      field('gras', 175),
      loop(30),
      launch,
      divider,
      jump(23, 3, { before: [M.zone('reactor', 20)] }),
      loop(24),
      tight(false),
      hoop,
      loop(24),
      jump(40, 4, { pad: 6 }),
    ],
    // The two wall rides with their straights add 85 + 20 + 85 + 20 = 210 m on top of `l`; the
    // tube is 11 m wide instead of 10.
    finish: (l) => M.finishTube(l, true, 11),
    direct: true,
    height: { low: -5.6, high: 16 },
    radii: [60, 75, 95],
  },
  {
    ...PLAIN,
    id: 'stunt-3',
    seed: 16,
    def: { naam: 'IJspaleis', thema: 'ijs', kleur: '#7dd3fc', startH: 14.7, ref: 212.5 },
    length: 10596,
    checkpoints: 15,
    rows: 3,
    stunts: [
      jump(18, 2, { behind: ICE }),
      tight(false),
      loop(24, { after: 10 }),
      tight(true),
      jump(22, 2, { behind: ICE }),
      tight(false),
      loop(24, { after: 10 }),
      wall,
      jump(30, 2, { pad: 6 }),
      pipe,
      tight(true),
      loop(30, { after: 10 }),
      bridge,
      jump(22, 2, { before: [coins(6)], behind: [M.zone('gras', 175)] }),
      (kant) => M.twoRolls(kant, true),
      loop(40, { after: 10 }),
      jump(38, 2, { pad: 6, behind: ICE }),
      tight(false),
      hoops,
      tight(true),
      jump(18, 2),
      loop(24, { after: 10 }),
      launch,
      tight(false),
      divider,
      loop(24, { after: 10 }),
      jump(22, 2, { behind: ICE }),
      loop(24, { after: 10 }),
    ],
    direct: true,
    radii: [40, 48, 60],
    height: { low: -9.7, high: 12 },
  },
  {
    ...PLAIN,
    id: 'stunt-4',
    seed: 5,
    def: { naam: 'Achtbaan', thema: 'dag', kleur: '#f43f5e' },
    length: 10200,
    checkpoints: 14,
    rows: 3,
    open: 2,
    stunts: [
      climb(60, 16),
      climb(60, 16),
      plunge(60, -18),
      loop(40),
      () => M.wave(50, 12),
      corkscrew,
      climb(60, 16),
      jump(30, 6, { pad: 6 }),
      plunge(60, -18),
      loop(30),
      loop(24),
      bridge,
      climb(60, 18),
      climb(60, 18),
      wall,
      plunge(60, -20),
      loop(40),
      glass,
      jump(24, 4, { before: [coins(8)] }),
      climb(60, 18),
      pipe,
      plunge(60, -20),
      loop(30),
      hoops,
      climb(60, 16),
      jump(46, 6, { pad: 6, ramp: 18, hoek: 11 }),
      loop(24),
      plunge(60, -18),
      loop(40),
    ],
    height: { low: -12, high: 45 },
    slopes: [12, 15, 18],
  },
  {
    ...PLAIN,
    id: 'stunt-5',
    seed: 3,
    def: { naam: 'Dubbele Sprong', thema: 'zand', kleur: '#f59e0b' },
    length: 10150,
    checkpoints: 14,
    rows: 4,
    open: 3,
    stunts: [
      () => M.twoJumps(24, 2, 28, 3),
      loop(30),
      climb(60, 14),
      () => M.twoJumps(30, 3, 34, 4),
      field('dirt', 200),
      corkscrew,
      climb(60, 16),
      () => M.twoJumps(34, 3, 38, 5),
      bridge,
      loop(40),
      wall,
      climb(60, 16),
      () => M.twoJumps(38, 4, 42, 5),
      pipe,
      hoops,
      climb(60, 16),
      () => M.twoJumps(42, 5, 46, 6),
      loop(24),
      glass,
      climb(60, 16),
      () => M.twoJumps(46, 5, 46, 6),
      loop(30),
    ],
    height: { low: -12, high: 25 },
    slopes: [10, 14, 17],
  },
  {
    ...PLAIN,
    id: 'stunt-6',
    seed: 11,
    def: { naam: 'Spaghetti', thema: 'avond', kleur: '#a855f7' },
    length: 10300,
    checkpoints: 14,
    rows: 4,
    open: 4,
    stunts: [
      clover(1),
      loop(24),
      jump(30, 4, { pad: 6 }),
      clover(1),
      corkscrew,
      bridge,
      wall,
      clover(-1),
      loop(30),
      hoops,
      jump(34, 4, { pad: 6 }),
      clover(1),
      glass,
      bridge,
      clover(-1),
      loop(24),
      wall,
      jump(40, 5, { pad: 6 }),
      loop(30),
    ],
    knot: 30,
    over: 14,
    land: { left: 540, right: 540, deep: 1120 },
    height: { low: -5, high: 45 },
    slopes: [14, 18],
    radii: [45, 55, 70],
  },
  {
    ...PLAIN,
    id: 'stunt-7',
    def: { naam: 'Hemelweg', thema: 'dag', kleur: '#38bdf8' },
    length: 10100,
    checkpoints: 15,
    rows: 4,
    open: 4,
    stunts: [
      climb(60, 18),
      narrow(9, 3),
      climb(60, 18),
      jump(30, 2, { pad: 6 }),
      narrow(8.5, 3),
      climb(60, 18),
      loop(30),
      narrow(8, 2),
      climb(60, 18),
      corkscrew,
      narrow(8, 3),
      jump(36, 3, { pad: 6 }),
      climb(60, 18),
      narrow(7.5, 3),
      loop(24),
      wall,
      narrow(8, 2),
      hoops,
      jump(46, 5, { pad: 6, ramp: 18, hoek: 11 }),
      narrow(7.5, 3),
      glass,
      plunge(60, -18),
      narrow(7.5, 4),
      loop(40),
      jump(40, 6, { pad: 6 }),
      narrow(7.5, 2),
    ],
    height: { low: -1, high: 75 },
    slopes: [15, 18],
  },
  {
    ...PLAIN,
    id: 'stunt-8',
    seed: 3,
    def: { naam: 'Chaos', thema: 'nacht', kleur: '#84cc16' },
    length: 10250,
    checkpoints: 15,
    rows: 4,
    open: 5,
    stunts: [
      field('water', 150),
      jump(30, 3, { pad: 6 }),
      trouble('slowmo'),
      loop(24),
      field('ijs', 150, 50, 110),
      corkscrew,
      trouble('geenstuur'),
      field('dirt', 200),
      loop(30),
      jump(34, 4, { pad: 6, before: [M.zone('reactor', 20)] }),
      field('plastic', 190),
      () => M.wave(50, 14, [M.zone('magneet', 200)]),
      divider,
      trouble('motoruit'),
      pipe,
      field('gras', 175),
      loop(40),
      launch,
      wall,
      field('ijs', 150, 60, 110),
      trouble('geenstuur', 180),
      glass,
      field('water', 150),
      hoops,
      jump(46, 5, { pad: 6, ramp: 18, hoek: 11 }),
      trouble('slowmo'),
      loop(30),
    ],
    height: { low: -8, high: 20 },
  },
  {
    ...PLAIN,
    id: 'stunt-9',
    seed: 2,
    def: { naam: 'Superturbo', thema: 'zand', kleur: '#facc15' },
    length: 10900,
    checkpoints: 14,
    rows: 4,
    open: 6,
    stunts: [
      fast,
      loop(40, { pad: 40 }),
      jump(42, 3, { pad: 20 }),
      fast,
      corkscrew,
      hoops,
      loop(40, { pad: 40 }),
      jump(46, 4, { pad: 20, ramp: 18, hoek: 11 }),
      pipe,
      fast,
      (kant) => M.twoRolls(kant),
      divider,
      loop(30, { pad: 40 }),
      fast,
      jump(46, 5, { pad: 20, ramp: 18, hoek: 11 }),
      wall,
      loop(40, { pad: 40 }),
      hoops,
      jump(46, 6, { pad: 20, ramp: 18, hoek: 11 }),
      glass,
      fast,
    ],
    land: { left: 800, right: 800, deep: 1600 },
    height: { low: -10, high: 20 },
    radii: [90, 120, 150],
  },
  {
    ...PLAIN,
    id: 'stunt-10',
    seed: 3,
    def: { naam: 'Meesterproef', thema: 'hel', kleur: '#ef4444' },
    length: 10950,
    checkpoints: 15,
    rows: 4,
    open: 8,
    stunts: [
      () => M.twoJumps(34, 3, 38, 4),
      loop(40),
      narrow(7.5, 3),
      (kant) => M.twoRolls(kant, true),
      trouble('geenstuur'),
      climb(60, 18),
      jump(46, 5, { pad: 6, ramp: 18, hoek: 11 }),
      wall,
      field('ijs', 150, 60, 110),
      loop(24),
      loop(30),
      divider,
      climb(60, 18),
      plunge(60, -20),
      loop(40),
      pipe,
      field('dirt', 200),
      corkscrew,
      climb(60, 18),
      () => M.twoJumps(42, 5, 46, 6),
      narrow(7.5, 4),
      hoops,
      trouble('slowmo'),
      (kant) => M.twoRolls(kant),
      loop(24),
    ],
    // Wall rides as in Turboboulevard, but in a tube only 9 m wide.
    finish: (l) => M.finishTube(l, true, 9),
    height: { low: -12, high: 40 },
    slopes: [12, 16, 18],
  },
];
