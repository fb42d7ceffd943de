/**
 * Builds a stunt track from its blocks: a point every half metre, each with a frame of its own, and
 * what lies along the road. Needs no page; the same definition always gives the same track.
 */
import { smooth01, type Vec3 } from '../core/base/math';
import { DS } from './point';
import type {
  StuntBlock,
  StuntExtras,
  StuntTrack,
  StuntTrackDef,
  StuntTrackElement,
  StuntTrackPoint,
} from './types';
import { hulp } from './vectors';

const { add, sub, mul, cross, norm, rot } = hulp;

/** Size of a cell of the landing index (m). */
const CELL = 16;
/** How fast width and walls grow, per point (m). */
const GROW = { width: 0.22, pipe: 0.15, tube: 0.1 };
/** Walls lower than this aren't there (m). */
const LOW = 0.05;
/** Cosines of the turns that the smoothing makes: smaller ones don't show, larger ones are meant. */
const TURNS = { least: 0.99999, most: 0.8 };

const rad = (degrees = 0): number => (degrees * Math.PI) / 180;
const smooth = (x: number): number => smooth01(0, 1, x);
const round = (x: number): number => Math.floor(x + 0.5);
const steps = (metres = 0): number => round(metres / DS);
const toward = (now: number, goal: number, most: number): number =>
  now < goal ? Math.min(goal, now + most) : Math.max(goal, now - most);
const level = (v: Vec3): Vec3 => norm([v[0], 0, v[2]]);

/** Key of a cell in the landing index, from its whole numbers along x, y and z. */
export const cellKey = (x: number, y: number, z: number): number => (x * 1024 + y) * 1024 + z;

/** What the road is like where the builder stands. */
interface Pen {
  pts: StuntTrackPoint[];
  extra: StuntExtras;
  s: number;
  p: Vec3;
  t: Vec3;
  /** up before the lean */
  u: Vec3;
  /** the side vector that belongs to t and u */
  side: { t: Vec3; u: Vec3; r: Vec3 };
  /** lean about t (rad); positive raises the r side */
  bank: number;
  width: number;
  widthGoal: number;
  rails: boolean;
  fastSide: number;
  pipe: number;
  pipeGoal: number;
  tube: number;
  tubeGoal: number;
  /** flags of the points that the present block lays */
  el: boolean;
  lus: boolean;
  schans: boolean;
  gat: boolean;
  /** tubes and dividers that wait for their end */
  open: { koker?: StuntTrackElement; deler?: StuntTrackElement };
}

function lay(pen: Pen): void {
  pen.pipe = toward(pen.pipe, pen.pipeGoal, GROW.pipe);
  pen.tube = toward(pen.tube, pen.tubeGoal, GROW.tube);
  pen.width = toward(pen.width, pen.widthGoal, GROW.width);
  const { s, p, t, u, bank } = pen;
  const last = pen.side;
  // Vectors are replaced, never changed: points on a straight share theirs.
  const r = last.t === t && last.u === u ? last.r : norm(cross(u, t));
  if (r !== last.r) pen.side = { t, u, r };
  pen.pts.push({
    s,
    p,
    t,
    u: bank ? rot(u, t, bank) : u,
    r: bank ? rot(r, t, bank) : r,
    b: pen.width,
    rand: pen.rails,
    gat: pen.gat,
    el: pen.el,
    lus: pen.lus,
    pijp: pen.pipe > LOW ? pen.pipe : 0,
    schans: pen.schans,
    deler: pen.fastSide !== 0,
    randUit: pen.fastSide,
    koker: pen.tube > LOW ? pen.tube : 0,
  });
}

/** Lays n points; `shape` may turn, move or lean the road before each. */
function go(pen: Pen, n: number, shape?: (i: number) => void): void {
  for (let i = 0; i < n; i++) {
    shape?.(i);
    const { p, t } = pen;
    pen.p = [p[0] + t[0] * DS, p[1] + t[1] * DS, p[2] + t[2] * DS];
    pen.s += DS;
    lay(pen);
  }
}

/** Raises the nose by an angle, about the road's own side or a fixed axis. */
function pitch(pen: Pen, angle: number, side = norm(cross(pen.u, pen.t))): void {
  pen.t = norm(rot(pen.t, side, -angle));
  pen.u = norm(rot(pen.u, side, -angle));
}

/** Pitches along a curve that tells the angle reached after each step. */
function pitchAlong(pen: Pen, n: number, reached: (i: number) => number): void {
  let now = 0;
  go(pen, n, (i) => {
    const next = reached(i);
    pitch(pen, next - now);
    now = next;
  });
}

function element(pen: Pen, soort: string, build: () => void, more?: object): void {
  const s0 = pen.s;
  build();
  pen.extra.elementen.push({ soort, s0, s1: pen.s, ...more });
}

/** Opens or closes a stretch that runs from one block to another of its kind. */
function stretch(pen: Pen, soort: 'koker' | 'deler', on: boolean, more?: object): void {
  const { open, extra, s } = pen;
  if (on) {
    open[soort] = { soort, s0: s, s1: s, ...more };
    extra.elementen.push(open[soort]);
  } else if (open[soort]) {
    open[soort].s1 = s;
    open[soort] = undefined;
  }
}

function loop(pen: Pen, { r, schuif, kant, bank }: StuntBlock): void {
  const radius = r || 9;
  const shift = (schuif || 9) * (kant || 1);
  const side = norm(cross(pen.u, pen.t));
  const n = round((2 * Math.PI * radius) / DS);
  const share = (x: number): number => x - Math.sin(2 * Math.PI * x) / (2 * Math.PI);
  pen.el = pen.lus = true;
  go(pen, n, (i) => {
    pitch(pen, (2 * Math.PI) / n, side);
    pen.p = add(pen.p, mul(side, shift * (share((i + 1) / n) - share(i / n))));
    if (bank) pen.bank = rad(bank) * Math.sin((Math.PI * (i + 1)) / n);
  });
  pen.bank = 0;
  pen.t = level(pen.t);
  pen.u = [0, 1, 0];
}

function corkscrew(pen: Pen, b: StuntBlock): void {
  const radius = b.r || 7;
  const turn = rad(b.hoek || 360) * (b.kant || 1);
  const n = steps(b.l);
  const { p, t: axis, u } = pen;
  const centre = add(p, mul(u, radius));
  pen.el = true;
  go(pen, n, (i) => {
    const f = (i + 1) / n;
    const arm = rot(mul(u, -radius), axis, turn * smooth(f));
    const next = add(add(centre, arm), mul(axis, (b.l ?? 0) * f));
    pen.t = norm(sub(next, pen.p));
    pen.u = norm(mul(arm, -1));
    // one step back, so that the step forward ends there
    pen.p = sub(next, mul(pen.t, DS));
  });
  pen.t = axis;
  pen.u = (b.hoek || 360) % 360 === 0 ? u : rot(u, axis, turn);
}

/** What each kind of block does. A kind that isn't here adds nothing. */
const BLOCKS: Record<string, (pen: Pen, b: StuntBlock) => void> = {
  recht: (pen, { l }) => go(pen, steps(l)),
  bocht(pen, { hoek = 0, r, bank = 0 }) {
    const angle = rad(hoek);
    const n = Math.max(2, round((Math.abs(angle) * (r || 30)) / DS));
    const lean = rad(hoek > 0 ? -bank : bank);
    go(pen, n, (i) => {
      pen.t = norm(rot(pen.t, pen.u, angle / n));
      pen.bank = lean * Math.sin((Math.PI * i) / (n - 1));
    });
    pen.bank = 0;
  },
  helling(pen, { l, hoek }) {
    const n = Math.max(4, steps(l));
    const m = round(n / 3);
    pitchAlong(pen, n, (i) => {
      const share = i < m ? (i + 1) / m : i >= n - m ? (n - i - 1) / m : 1;
      return rad(hoek) * smooth(share);
    });
  },
  schans(pen, { l, hoek }) {
    const n = Math.max(4, steps(l));
    pen.schans = true;
    element(pen, 'schans', () => pitchAlong(pen, n, (i) => rad(hoek) * smooth((i + 1) / n)));
  },
  gat(pen, { l, val = 0, zij = 0 }) {
    pitch(pen, -Math.asin(Math.max(-1, Math.min(1, pen.t[1]))));
    const n = steps(l);
    const move = sub([0, -val / n, 0], mul(norm(cross(pen.u, pen.t)), zij / n));
    pen.gat = true;
    element(pen, 'gat', () =>
      go(pen, n, () => {
        pen.p = add(pen.p, move);
      }),
    );
  },
  looping: (pen, b) => element(pen, 'looping', () => loop(pen, b)),
  kurk: (pen, b) =>
    element(pen, 'kurk', () => corkscrew(pen, b), {
      r: b.r || 7,
      kant: b.kant || 1,
      tunnel: b.tunnel ?? false,
    }),
  wand(pen, { l, hoek, kant }) {
    const n = steps(l);
    const lean = rad(hoek || 85) * (kant || 1);
    pen.el = true;
    element(pen, 'wand', () =>
      go(pen, n, (i) => {
        pen.bank = lean * Math.sin(Math.PI * smooth((i + 1) / n));
      }),
    );
    pen.bank = 0;
  },

  breedte(pen, { b }) {
    pen.widthGoal = b || pen.widthGoal;
  },
  rand(pen, { aan }) {
    pen.rails = aan ?? false;
  },
  koker(pen, { aan = false, h }) {
    pen.tubeGoal = aan ? h || 3 : 0;
    stretch(pen, 'koker', aan);
  },
  pijp(pen, { h = 0 }) {
    pen.pipeGoal = h;
    if (h) pen.extra.elementen.push({ soort: 'pijp', s0: pen.s, s1: pen.s });
  },
  deler(pen, { aan = false, snel }) {
    pen.fastSide = aan ? snel || 1 : 0;
    stretch(pen, 'deler', aan, { snel: snel || 1 });
  },

  boost: ({ extra, s }, { l }) => extra.boost.push({ s, l: l || 6 }),
  cp: ({ extra, s }) => extra.cp.push(s),
  effect: ({ extra, s }, { l, soort = '' }) => extra.effecten.push({ s, l: l || 8, soort }),
  ring: ({ extra, s }, { h, goud = false, x = 0 }) => extra.ringen.push({ s, h: h || 3, goud, x }),
  munten({ extra, s }, { n, l, x = 0 }) {
    const count = n || 6;
    for (let k = 0; k < count; k++) extra.munten.push({ s: s + (k * (l || 30)) / count, x });
  },
  poortring: ({ extra, s }) => extra.poortringen.push(s),
};

/** Turns points whose direction isn't that of the road there, as where a loop moves sideways. */
function smoothFrames(pts: StuntTrackPoint[]): void {
  for (let i = 1; i < pts.length - 1; i++) {
    const a = pts[i - 1];
    const q = pts[i];
    const b = pts[i + 1];
    if (a.gat || q.gat || b.gat) continue;
    const x = b.p[0] - a.p[0];
    const y = b.p[1] - a.p[1];
    const z = b.p[2] - a.p[2];
    const length = Math.sqrt(x * x + y * y + z * z);
    const d = (q.t[0] * x + q.t[1] * y + q.t[2] * z) / length;
    // Most points end here, and so make no vectors.
    if (!(d >= TURNS.most && d <= TURNS.least)) continue;
    const chord: Vec3 = [x / length, y / length, z / length];
    const axis = norm(cross(q.t, chord));
    const angle = Math.acos(d);
    q.t = chord;
    q.u = norm(rot(q.u, axis, angle));
    q.r = norm(rot(q.r, axis, angle));
  }
}

function landingIndex(pts: readonly StuntTrackPoint[]): Map<number, number[]> {
  const grid = new Map<number, number[]>();
  for (let i = 0; i < pts.length; i += 2) {
    if (pts[i].gat) continue;
    const [x, y, z] = pts[i].p;
    const key = cellKey(Math.floor(x / CELL), Math.floor(y / CELL), Math.floor(z / CELL));
    const cell = grid.get(key);
    if (cell) cell.push(i);
    else grid.set(key, [i]);
  }
  return grid;
}

/** Points that are laid in one go while a menu builds a track. */
const PIECE = 500;

/** Builds a track and stops often on the way, so that a menu stays quick meanwhile. */
export function* bouwInStukken(def: StuntTrackDef): Generator<void, StuntTrack> {
  const width = def.breedte || 12;
  const extra: StuntExtras = {
    boost: [],
    cp: [],
    ringen: [],
    munten: [],
    elementen: [],
    effecten: [],
    poortringen: [],
  };
  const t: Vec3 = [0, 0, 1];
  const u: Vec3 = [0, 1, 0];
  const pen: Pen = {
    pts: [],
    extra,
    s: 0,
    p: [0, def.startH || 30, 0],
    t,
    u,
    side: { t, u, r: [1, 0, 0] },
    bank: 0,
    width,
    widthGoal: width,
    rails: def.rand !== false,
    fastSide: 0,
    pipe: 0,
    pipeGoal: 0,
    tube: 0,
    tubeGoal: 0,
    el: false,
    lus: false,
    schans: false,
    gat: false,
    open: {},
  };
  lay(pen);
  let laid = 0;
  for (const block of def.baan ?? []) {
    if (Object.hasOwn(BLOCKS, block.t)) BLOCKS[block.t](pen, block);
    pen.el = pen.lus = pen.schans = pen.gat = false;
    if (pen.pts.length < laid + PIECE) continue;
    laid = pen.pts.length;
    yield;
  }
  smoothFrames(pen.pts);
  yield;
  return {
    pts: pen.pts,
    lengte: (pen.pts.length - 1) * DS,
    extra,
    grid: landingIndex(pen.pts),
    cel: CELL,
    def,
  };
}

export function bouw(def: StuntTrackDef): StuntTrack {
  const work = bouwInStukken(def);
  for (;;) {
    const step = work.next();
    if (step.done) return step.value;
  }
}
