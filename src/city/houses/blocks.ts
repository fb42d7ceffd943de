/** Cuts the blocks of a city into plots, and decides which house stands on each. */
import { onLand } from '../../world/base/surface';
import { beforeLetters, beforeRock, beforeTower, underSight } from '../base/farsights';
import {
  BUILD_LINE,
  CANAL_HALF,
  PAVEMENT_W,
  pick,
  QUAY_W,
  type Rect,
  type Site,
  STREET_HALF,
  WATER_TO,
} from '../base/site';
import { offShore } from '../water/shore';
import type { FacadeKind } from './facades';
import { type Front, type House, tintFor, wholeFloors } from './house';
import { farTower, madeRow } from './models';

/** What a city's blocks hold. */
export interface Built {
  houses: House[];
  /** plots left open between the towers of Dubai */
  squares: Rect[];
  /** gardens behind the canal houses */
  gardens: Rect[];
}

/** A track is the street where its middle lies this near to that of a street (m). */
const ON_LINE = 3;
/** Room between two neighbours that aren't built wall to wall (m). */
const GAP = 0.6;
/** The least side of a plot, the step and the most by which one gives way to what is in it (m). */
const LEAST = 6;
const STEP = 1.5;
const GIVE = 16;
/** Rows beside the track are cut into fronts of about this width (m). */
const FRONT_WIDE = 13;
/** Steeper ground than this across a plot stays empty (m). */
const STEEP = 4;
/** Half of the ground around a pit building that stays free (m). */
const PIT = 34;

/**
 * How far the houses of a block keep from the middle of the street along line `k`. The block lies on
 * its side `side`, from line `from` of the others to the next.
 */
function setBack(site: Site, along: 'x' | 'z', k: number, side: 1 | -1, from: number): number {
  if (site.hasWater(along, k, side, from)) return WATER_TO + QUAY_W + 0.4;
  const { gx, gz, road } = site;
  const track =
    site.own &&
    (along === 'x'
      ? road((gx(from) + gx(from + 1)) / 2, gz(k))
      : road(gx(k), (gz(from) + gz(from + 1)) / 2)) < ON_LINE;
  if (track) return BUILD_LINE + 0.3;
  return site.isCanal(along, k) ? CANAL_HALF + QUAY_W + 0.4 : STREET_HALF + PAVEMENT_W;
}

/** The ground of a block between its pavements: x0, z0, x1, z1. */
export const blockAt = (site: Site, i: number, j: number): Rect => [
  site.gx(i) + setBack(site, 'z', i, 1, j),
  site.gz(j) + setBack(site, 'x', j, 1, i),
  site.gx(i + 1) - setBack(site, 'z', i + 1, -1, j),
  site.gz(j + 1) - setBack(site, 'x', j + 1, -1, i),
];

/** Corners and the middles of the sides. */
const edgePoints = ([x0, z0, x1, z1]: Rect): [number, number][] => {
  const [mx, mz] = [(x0 + x1) / 2, (z0 + z1) / 2];
  return [
    [x0, z0],
    [mx, z0],
    [x1, z0],
    [x1, mz],
    [x1, z1],
    [mx, z1],
    [x0, z1],
    [x0, mz],
  ];
};

function isOpen(site: Site, at: Rect): boolean {
  const [x0, z0, x1, z1] = at;
  const points = edgePoints(at);
  if (!points.every(([x, z]) => site.isFree(x, z) && site.inside(x, z))) return false;
  const [x, z] = [(x0 + x1) / 2, (z0 + z1) / 2];
  if (!site.own) {
    const pit = site.L.pitPlek;
    const near = (off: number, side: number): boolean => Math.abs(off) < PIT + side / 2;
    if (pit && near(x - pit.x, x1 - x0) && near(z - pit.z, z1 - z0)) return false;
    const heights = points.map(([px, pz]) => site.ground(px, pz));
    const sea = site.L.zeeNiveau;
    if (!points.every(([px, pz]) => onLand(site.L, px, pz))) return false;
    if (Math.max(...heights) - Math.min(...heights) > STEEP) return false;
    if (sea !== null && Math.min(...heights) < sea + 1) return false;
  }
  return site.room?.isOpenBox({ x, y: 0, z }, x1 - x0, z1 - z0) ?? true;
}

/**
 * The largest part of a plot, stepping back from one side or one corner, that keeps clear of the
 * track and of what has claimed its ground; null when too little remains.
 */
function fitPlot(site: Site, at: Rect): Rect | null {
  if (isOpen(site, at)) return at;
  if (!site.own) return null;
  for (let by = STEP; by <= GIVE; by += STEP) {
    for (const [a, b, c, d] of [
      [1, 0, 0, 0],
      [0, 1, 0, 0],
      [0, 0, 1, 0],
      [0, 0, 0, 1],
      [1, 1, 0, 0],
      [0, 1, 1, 0],
      [0, 0, 1, 1],
      [1, 0, 0, 1],
    ]) {
      const part: Rect = [at[0] + a * by, at[1] + b * by, at[2] - c * by, at[3] - d * by];
      if (part[2] - part[0] >= LEAST && part[3] - part[1] >= LEAST && isOpen(site, part))
        return part;
    }
  }
  return null;
}

/** The sides of a house that lie on the edge of its block. */
function frontsOf([x0, z0, x1, z1]: Rect, block: Rect, reach = 1.5): Front[] {
  const [x, z] = [(x0 + x1) / 2, (z0 + z1) / 2];
  const fronts: Front[] = [];
  if (x0 < block[0] + reach) fronts.push({ x: x0, z, nx: -1, nz: 0, wide: z1 - z0 });
  if (x1 > block[2] - reach) fronts.push({ x: x1, z, nx: 1, nz: 0, wide: z1 - z0 });
  if (z0 < block[1] + reach) fronts.push({ x, z: z0, nx: 0, nz: -1, wide: x1 - x0 });
  if (z1 > block[3] - reach) fronts.push({ x, z: z1, nx: 0, nz: 1, wide: x1 - x0 });
  return fronts;
}

/** Plots up to here from the track stand right beside it (m). */
const FIRST_ROW = 50;

interface Choice {
  kind: FacadeKind;
  high: number;
  tower: boolean;
}

/** Which house a plot gets; `v` is 1 in the middle of the city and 0 at its corners. */
function choose(site: Site, at: Rect, v: number): Choice | 'square' {
  const { r, stijl } = site;
  const some = (chance: number): boolean => r() < chance;
  const high = some(stijl === 'ny' ? 0.04 + 0.32 * v * v : 0.05 + 0.2 * v);
  const house = (kind: FacadeKind, height: number, tower = false): Choice => ({
    kind,
    high: height,
    tower,
  });
  switch (stijl) {
    case 'ny':
      if (!high) return house(some(0.72) ? 'baksteen' : 'steen', 18 + 34 * r() + 20 * v);
      return some(0.55)
        ? house('glas', 90 + 150 * r() * (0.5 + v))
        : house('steen', 90 + 150 * r() * (0.5 + v), true);
    case 'tokio':
      if (high) return house(some(0.6) ? 'glas' : 'steen', 70 + 110 * r() * (0.5 + v));
      return house(some(0.7) ? 'tokio' : some(0.5) ? 'steen' : 'glas', 16 + 40 * r() + 14 * v);
    case 'la': {
      const [dx, dz] = downtown(site);
      const [x, z] = [(at[0] + at[2]) / 2, (at[1] + at[3]) / 2];
      const off = Math.hypot(x - dx, z - dz);
      const t = beforeLetters(site, x, z) ? 0 : Math.max(0, 1 - off / (2.6 * site.B));
      if (some(0.75 * t)) return house(some(0.7) ? 'glas' : 'steen', 70 + 120 * r() * (0.4 + t));
      return house(some(0.85) ? 'stucco' : 'steen', 7 + 12 * r());
    }
    case 'dubai': {
      if (some(0.22)) return 'square';
      // Low houses along the road leave the view to the towers behind them.
      const [x, z] = [(at[0] + at[2]) / 2, (at[1] + at[3]) / 2];
      const low = site.road(x, z) < FIRST_ROW || beforeTower(site, x, z);
      if (some(low ? 0.1 : 0.4 + 0.3 * v))
        return house(some(0.8) ? 'glas' : 'steen', 90 + 200 * r() * (0.4 + v));
      return house('zandsteen', 10 + 16 * r());
    }
    case 'monaco':
      if (some(0.08 + 0.12 * v)) return house(some(0.6) ? 'glas' : 'steen', 45 + 50 * r());
      return house(some(0.85) ? 'stucco' : 'steen', 12 + 22 * r());
    default: {
      const [x, z] = [(at[0] + at[2]) / 2, (at[1] + at[3]) / 2];
      // Glass in the colour of the sky would look like a hole in the rock behind it.
      if (some(0.02 + 0.05 * v) && !beforeRock(site, x, z)) return house('glas', 35 + 35 * r());
      return house('stucco', 6 + 11 * r());
    }
  }
}

/** Where the towers of Los Angeles stand. */
export const downtown = ({ gx, gz, kx1, kz0, B }: Site): readonly [number, number] => [
  gx(kx1) - 1.5 * B,
  gz(kz0) + 1.5 * B,
];

function lowest(site: Site, at: Rect): number {
  if (site.own) return site.ground(at[0], at[1]);
  return Math.min(...edgePoints(at).map(([x, z]) => site.ground(x, z)));
}

function addHouse(site: Site, built: Built, block: Rect, at: Rect, choice: Choice): void {
  const { r, room, road } = site;
  const { kind, high, tower } = choice;
  const [x, z] = [(at[0] + at[2]) / 2, (at[1] + at[3]) / 2];
  const shop = true;
  const fronts = frontsOf(at, block);
  built.houses.push({
    at,
    y: lowest(site, at) - (site.own ? 0 : 0.3),
    high: wholeFloors(high, shop),
    kind,
    tint: tintFor(site, kind),
    shop,
    shape: tower && high > 70 ? 'tower' : 'block',
    fronts,
    // A house beside the track is near it, however deep it is.
    road: Math.min(road(x, z), ...fronts.map((f) => road(f.x, f.z))),
    nr: Math.floor(r() * 9973),
  });
  if (!site.own) room?.claim({ x, z }, Math.max(at[2] - at[0], at[3] - at[1]) / 2, 'slight');
}

/** Plots of a block in rows and columns; those beside the track are cut into narrow fronts. */
function planPlots(site: Site, built: Built, block: Rect, v: number): void {
  const { r, stijl } = site;
  const small = stijl !== 'ny' && stijl !== 'dubai';
  // On hills houses are small: a large one would stand half in the ground.
  const nx = site.own ? (small ? 3 : 2) + Math.floor(2 * r()) : 4;
  const nz = site.own ? (small ? 3 : 2 + Math.floor(2 * r())) : 4;
  const cuts = (a: number, b: number, n: number): number[] =>
    Array.from({ length: n + 1 }, (_, k) =>
      k === 0 ? a : k === n ? b : a + (b - a) * (k / n + 0.12 * (r() - 0.5)),
    );
  const xs = cuts(block[0], block[2], nx);
  const zs = cuts(block[1], block[3], nz);
  for (let a = 0; a < nx; a++) {
    for (let b = 0; b < nz; b++) {
      const cell: Rect = [xs[a] + GAP, zs[b] + GAP, xs[a + 1] - GAP, zs[b + 1] - GAP];
      if (cell[2] - cell[0] < LEAST || cell[3] - cell[1] < LEAST) continue;
      const at = fitPlot(site, cell);
      if (!at) continue;
      const choice = choose(site, at, v);
      if (choice === 'square') {
        built.squares.push(at);
        continue;
      }
      const first = built.houses.length;
      if (choice.high > 60 || !site.own) addHouse(site, built, block, at, choice);
      else row(site, built, block, at, choice);
      giveWay(site, built.houses, first, block, at, choice);
    }
  }
}

/** How far a plot reaches back from a front (m). */
const depthOf = ({ nx }: Front, [x0, z0, x1, z1]: Rect): number => (nx === 0 ? z1 - z0 : x1 - x0);

/** Less than this behind a row of made houses stays empty (m). */
const BEHIND = 8;

/**
 * Puts made houses in the place of the painted ones of a plot, those from number `first` on, where
 * there are any for it; a painted one stands behind them.
 */
function giveWay(
  site: Site,
  houses: House[],
  first: number,
  block: Rect,
  at: Rect,
  { kind, high, tower }: Choice,
): void {
  if (tower && kind === 'steen') return;
  const near = (f: Front) => site.road(f.x, f.z);
  const [front] = frontsOf(at, block, 6).sort((a, b) => near(a) - near(b));
  if (!front) return;
  const across = depthOf(front, at);
  const made = madeRow(site, front, across, high);
  if (!made) return;
  const deep = Math.max(...made.map((h) => depthOf(front, h.at)));
  const old = houses.splice(first, Infinity, ...made);
  if (across - deep < BEHIND || old.length === 0) return;
  const by = deep + 0.4;
  const rest: Rect = [
    at[0] + (front.nx < 0 ? by : 0),
    at[1] + (front.nz < 0 ? by : 0),
    at[2] - (front.nx > 0 ? by : 0),
    at[3] - (front.nz > 0 ? by : 0),
  ];
  houses.push({
    ...old[0],
    at: rest,
    road: site.road((rest[0] + rest[2]) / 2, (rest[1] + rest[3]) / 2),
    fronts: frontsOf(rest, block, 6).filter((f) => f.nx !== front.nx || f.nz !== front.nz),
  });
}

/** A plot as one house, or beside the track as several with fronts of their own. */
function row(site: Site, built: Built, block: Rect, at: Rect, choice: Choice): void {
  const { r, stijl } = site;
  const fronts = frontsOf(at, block, 6).map((f) => ({ ...f, road: site.road(f.x, f.z) }));
  const [first] = fronts.sort((a, b) => a.road - b.road);
  const wide = stijl === 'la' || stijl === 'dubai' ? 1.5 * FRONT_WIDE : FRONT_WIDE;
  const n = first && first.road < 60 ? Math.max(1, Math.round(first.wide / wide)) : 1;
  const alongX = first?.nx === 0;
  for (let k = 0; k < n; k++) {
    const cut = (a: number, b: number, f: number) => a + ((b - a) * f) / n;
    const part: Rect = alongX
      ? [cut(at[0], at[2], k), at[1], cut(at[0], at[2], k + 1), at[3]]
      : [at[0], cut(at[1], at[3], k), at[2], cut(at[1], at[3], k + 1)];
    const other = k > 0 && r() < 0.45 ? choose(site, part, 0) : choice;
    const mine = other === 'square' || other.high > 60 ? choice : other;
    const high = k === 0 ? mine.high : mine.high * (0.75 + 0.5 * r());
    addHouse(site, built, block, part, { ...mine, high });
  }
}

/** So many canal houses in a row give way to made ones together. */
const TOGETHER = 3;

/**
 * Puts made houses between the painted ones of a row, those from number `first` on. The side walls of
 * made ones are blank: at the corners of a block the painted ones stay.
 */
function mixRow(site: Site, houses: House[], first: number, corners: boolean): void {
  const row = houses.splice(corners ? first + 1 : first, Infinity);
  const last = corners ? row.pop() : undefined;
  for (let k = 0; k < row.length; k += TOGETHER) {
    const some = row.slice(k, k + TOGETHER);
    houses.push(...(madeInstead(site, some) ?? some));
  }
  if (last) houses.push(last);
}

/** Made houses that fill the front of some neighbours; null where these don't stand wall to wall. */
function madeInstead(site: Site, some: readonly House[]): House[] | null {
  const [a, b] = [some[0], some[some.length - 1]];
  const { nx, nz } = a.fronts[0];
  const [from, to] = nx === 0 ? [a.at[0], b.at[2]] : [a.at[1], b.at[3]];
  const wide = some.reduce((sum, { fronts: [f] }) => sum + f.wide, 0);
  const deep = Math.min(...some.map(({ at }) => depthOf(a.fronts[0], at)));
  const line = ({ at }: House) => (nx < 0 ? at[0] : nx > 0 ? at[2] : nz < 0 ? at[1] : at[3]);
  if (to - from > wide + 0.1 || some.some((h) => Math.abs(line(h) - line(a)) > 0.01)) return null;
  const middle = (from + to) / 2;
  const [x, z] = nx === 0 ? [middle, line(a)] : [line(a), middle];
  return madeRow(site, { x, z, nx, nz, wide: to - from }, deep, a.high);
}

/** Rows of narrow houses along the edges of a block, with a garden inside. */
function planCanalBlock(site: Site, built: Built, block: Rect): void {
  const { r } = site;
  const [x0, z0, x1, z1] = block;
  const deep = 12 + 4 * r();
  const house = (at: Rect, shape: 'x' | 'z', front: Front): void => {
    const fitting = fitPlot(site, at);
    const high = 13 + 7 * r();
    const kind: FacadeKind = r() < 0.8 ? 'gracht' : 'baksteen';
    const shop = r() > 0.6;
    if (!fitting) return;
    const [x, z] = [(fitting[0] + fitting[2]) / 2, (fitting[1] + fitting[3]) / 2];
    built.houses.push({
      at: fitting,
      y: site.ground(x, z),
      high: wholeFloors(high, shop),
      kind,
      tint: tintFor(site, kind),
      shop,
      shape,
      fronts: [front],
      road: Math.min(site.road(x, z), site.road(front.x, front.z)),
      nr: Math.floor(r() * 9973),
    });
  };
  for (const [z, nz] of [
    [z0, -1],
    [z1, 1],
  ]) {
    const first = built.houses.length;
    for (let x = x0; x < x1 - 5; ) {
      const w = Math.min(6 + 3.5 * r(), x1 - x);
      if (w < 5) break;
      const at: Rect = nz < 0 ? [x, z, x + w, z + deep] : [x, z - deep, x + w, z];
      house(at, 'z', { x: x + w / 2, z, nx: 0, nz, wide: w });
      x += w + (r() < 0.08 ? 3 : 0);
    }
    mixRow(site, built.houses, first, true);
  }
  for (const [x, nx] of [
    [x0, -1],
    [x1, 1],
  ]) {
    const first = built.houses.length;
    for (let z = z0 + deep + 0.5; z < z1 - deep - 5; ) {
      const w = 6 + 3.5 * r();
      if (z + w > z1 - deep) break;
      const at: Rect = nx < 0 ? [x, z, x + deep, z + w] : [x - deep, z, x, z + w];
      house(at, 'x', { x, z: z + w / 2, nx, nz: 0, wide: w });
      z += w + (r() < 0.08 ? 3 : 0);
    }
    mixRow(site, built.houses, first, false);
  }
  const inner: Rect = [x0 + deep + 0.5, z0 + deep + 0.5, x1 - deep - 0.5, z1 - deep - 0.5];
  if (inner[2] - inner[0] > 6 && inner[3] - inner[1] > 6 && isOpen(site, inner))
    built.gardens.push(inner);
}

/** Plans a city block by block, so that a model can be built in pieces. */
export function* planBlocks(site: Site): Generator<void, Built> {
  const built: Built = { houses: [], squares: [], gardens: [] };
  for (let i = site.kx0; i < site.kx1; i++) {
    for (let j = site.kz0; j < site.kz1; j++) {
      const block = blockAt(site, i, j);
      const off = Math.hypot(
        (block[0] + block[2]) / 2 - site.midX,
        (block[1] + block[3]) / 2 - site.midZ,
      );
      if (site.stijl === 'ams') planCanalBlock(site, built, block);
      else planPlots(site, built, block, 1 - Math.min(1, off / site.maxR));
      yield;
    }
  }
  return built;
}

/** Runs slices of work to their end. */
export function finish<T>(work: Generator<void, T>): T {
  for (;;) {
    const step = work.next();
    if (step.done) return step.value;
  }
}

/** Far houses keep so far from the line of the shore, or they would hide the water (m). */
const OPEN_SHORE = 230;

/** Houses that stand around the city, to be seen over the others. */
export function planSkyline(site: Site): House[] {
  const { r, stijl, gx, gz, midX, midZ, maxR } = site;
  const keep: Rect = [gx(site.kx0) - 30, gz(site.kz0) - 30, gx(site.kx1) + 30, gz(site.kz1) + 30];
  const most = stijl === 'ams' ? 220 : 170;
  const ring: House[] = [];
  for (let attempt = 0; attempt < 900 && ring.length < most; attempt++) {
    const a = 2 * Math.PI * r();
    const off = 0.7 * maxR + 180 + 620 * r();
    const x = midX + Math.cos(a) * off;
    const z = midZ + Math.sin(a) * off;
    if (x > keep[0] && x < keep[2] && z > keep[1] && z < keep[3]) continue;
    const wide = stijl === 'ams' ? 8 + 10 * r() : 18 + 30 * r();
    const deep = stijl === 'ams' ? 12 + 6 * r() : 18 + 30 * r();
    if (offShore(site, x, z) > -OPEN_SHORE) continue;
    if (stijl === 'ams' && Math.cos(a) < -0.6) continue;
    if (underSight(site, x, z)) continue;
    if (!site.own && !standsOnLand(site, x, z)) continue;
    const [kind, high] = farHouse(site, x, z);
    const nr = Math.floor(r() * 9973);
    const at: Rect = [x - wide / 2, z - deep / 2, x + wide / 2, z + deep / 2];
    ring.push({
      at,
      y: site.ground(x, z) - 1,
      high: wholeFloors(high, false),
      kind,
      tint: tintFor(site, kind),
      shop: false,
      shape: stijl === 'ams' ? 'z' : kind === 'steen' && high > 90 ? 'tower' : 'block',
      fronts: [],
      road: Number.POSITIVE_INFINITY,
      nr,
      model: farTower(site, high, nr),
    });
  }
  return ring;
}

/** Whether there is dry land under a point that is drawn. */
function standsOnLand({ L, ground }: Site, x: number, z: number): boolean {
  return onLand(L, x, z) && (L.zeeNiveau === null || ground(x, z) > L.zeeNiveau + 1);
}

function farHouse(site: Site, x: number, z: number): [FacadeKind, number] {
  const { r, stijl } = site;
  const second = (high: number, kind: FacadeKind, tower = 40): [FacadeKind, number] => [
    high > tower ? 'glas' : kind,
    high,
  ];
  switch (stijl) {
    case 'ny':
      return [pick(r, ['glas', 'glas', 'steen', 'baksteen'] as const), 40 + 220 * r() * r()];
    case 'tokio':
      return [r() < 0.5 ? 'glas' : 'tokio', 30 + 160 * r() * r()];
    case 'dubai':
      return second(60 + 260 * r() * r(), 'zandsteen', 50);
    case 'la': {
      const [dx, dz] = downtown(site);
      const near = Math.hypot(x - dx, z - dz) < 600 && r() < 0.4;
      return second(near ? 60 + 140 * r() : 8 + 10 * r(), 'stucco');
    }
    case 'ams':
      return [r() < 0.8 ? 'gracht' : 'baksteen', 12 + 9 * r()];
    default:
      return second(stijl === 'rio' ? 8 + 30 * r() : 12 + 26 * r(), 'stucco');
  }
}
