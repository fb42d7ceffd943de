/**
 * Finds a way for a row of stunts over a piece of land: between two stunts it tries bends and
 * slopes until the next one has room, and goes back when nothing fits.
 */
import { rng } from '../../src/core/base/noise';
import { bouw } from '../../src/stunt/builder';
import { DS } from '../../src/stunt/point';
import type { StuntBlock } from '../../src/stunt/types';
import { BOXES, boxSpot } from './check';
import { type Module, recht, type Side } from './modules';

export interface Plan {
  /** whole length (m) */
  length: number;
  /** the stunts in order; each may be laid to either side */
  stunts: ((kant: Side) => Module)[];
  /** the stretch before the finish, of any length it is given */
  finish: (length: number) => Module;
  opening: StuntBlock[];
  /** land to either side of the start, and ahead of it (m) */
  land: { left: number; right: number; deep: number };
  /** heights of the road between stunts, against the start (m) */
  height: { low: number; high: number };
  /** height that a road keeps over another (m) */
  over: number;
  /** slopes to choose from (degrees) */
  slopes: number[];
  /** radii to choose from (m) */
  radii: number[];
  /** turns to choose from (degrees) */
  turns: number[];
  /** how much it likes to cross itself */
  knot?: number;
  /** stunts may follow each other without a bend */
  direct?: boolean;
  seed: number;
}

interface Spot {
  x: number;
  y: number;
  z: number;
  /** driving direction (rad); forward is (sin, cos) in x and z */
  h: number;
  s: number;
  /** the same without the loops, which end where they began */
  flat: number;
}

interface Mark extends Spot {
  plain: boolean;
}

interface Shape {
  marks: Omit<Mark, 'plain'>[];
  end: Spot;
  lowest: number;
  /** stretches on which item boxes may stand (m along it) */
  boxes: [number, number][];
}

const CELL = 48;
/** Room between two stretches side by side (m). */
const ROOM = { plain: 30, stunt: 40 };
/** Road this close along the track doesn't count (m). */
const NEAR = 160;
const EVERY = 6;
const UP = 500;

const shapes = new Map<string, Shape>();

/** Where a row of blocks goes from (0, 0, 0), looking along z. */
function shapeOf(blocks: StuntBlock[]): Shape {
  const key = JSON.stringify(blocks);
  let shape = shapes.get(key);
  if (!shape) {
    const track = bouw({ naam: '', startH: UP, baan: blocks });
    const { pts, lengte } = track;
    const marks: Shape['marks'] = [];
    let lowest = 0;
    let flat = 0;
    pts.forEach(({ p, s, lus }, i) => {
      if (!lus) flat += DS;
      lowest = Math.min(lowest, p[1] - UP);
      if (i % (EVERY / DS) === 0) marks.push({ x: p[0], y: p[1] - UP, z: p[2], h: 0, s, flat });
    });
    const { p, t } = pts[pts.length - 1];
    const end = { x: p[0], y: p[1] - UP, z: p[2], h: Math.atan2(t[0], t[2]), s: lengte, flat };
    const boxes: Shape['boxes'] = [];
    for (let s = 16; s <= lengte - 16; s++) {
      if (!boxSpot(track, s)) continue;
      const last = boxes.at(-1);
      if (last?.[1] === s - 1) last[1] = s;
      else boxes.push([s, s]);
    }
    shape = { marks, end, lowest, boxes };
    shapes.set(key, shape);
  }
  return shape;
}

function move(to: Spot, { x, y, z, h, s, flat }: Spot): Spot {
  const c = Math.cos(to.h);
  const d = Math.sin(to.h);
  return {
    x: to.x + x * c + z * d,
    y: to.y + y,
    z: to.z - x * d + z * c,
    h: to.h + h,
    s: to.s + s,
    flat: to.flat + flat,
  };
}

/** The same for a connection, whose blocks each begin and end level. */
function shapeOfLink(blocks: StuntBlock[]): Shape {
  let end: Spot = { x: 0, y: 0, z: 0, h: 0, s: 0, flat: 0 };
  const marks: Shape['marks'] = [];
  const boxes: Shape['boxes'] = [];
  let lowest = 0;
  for (const block of blocks) {
    const part = shapeOf([block]);
    for (const [a, b] of part.boxes) boxes.push([end.s + a, end.s + b]);
    for (const m of part.marks) marks.push(move(end, m));
    lowest = Math.min(lowest, end.y + part.lowest);
    end = move(end, part.end);
  }
  return { marks, end, lowest, boxes };
}

/** Rows of item boxes that were sure of a place by `from` or find none by `to` (m). */
function rowsFit(boxes: readonly [number, number][], from: number, to: number): boolean {
  const far = (BOXES.tries - 1) * BOXES.step;
  const first = Math.max(0, Math.ceil((from - far - BOXES.first) / BOXES.every));
  for (let s = BOXES.first + first * BOXES.every; s + far < to; s += BOXES.every) {
    const fits = boxes.some(([a, b]) => {
      const k = Math.max(0, Math.ceil((a - s) / BOXES.step));
      return k < BOXES.tries && s + k * BOXES.step <= b;
    });
    if (!fits) return false;
  }
  return true;
}

class Land {
  private cells = new Map<number, Mark[]>();

  /** `over`: height that a road keeps over another (m) */
  constructor(private over: number) {}

  private key = (x: number, z: number): number =>
    Math.floor(x / CELL) * 4096 + Math.floor(z / CELL);

  add(marks: Mark[]): void {
    for (const m of marks) {
      const k = this.key(m.x, m.z);
      const cell = this.cells.get(k);
      if (cell) cell.push(m);
      else this.cells.set(k, [m]);
    }
  }

  remove(marks: Mark[]): void {
    for (let i = marks.length - 1; i >= 0; i--)
      this.cells.get(this.key(marks[i].x, marks[i].z))?.pop();
  }

  /** The marks within reach of a place that aren't the road just before it. */
  *near({ x, z, flat }: Spot): Generator<Mark> {
    for (let i = -1; i <= 1; i++)
      for (let j = -1; j <= 1; j++)
        for (const m of this.cells.get(this.key(x + i * CELL, z + j * CELL)) ?? [])
          if (flat - m.flat > NEAR) yield m;
  }

  /** How many of the marks lie right over or under another road. */
  crossed(marks: Mark[]): number {
    let n = 0;
    for (const m of marks)
      for (const o of this.near(m)) if (Math.hypot(o.x - m.x, o.z - m.z) < EVERY) n++;
    return n;
  }

  free(m: Mark): boolean {
    for (const o of this.near(m)) {
      const d = Math.hypot(o.x - m.x, o.z - m.z);
      if (d > ROOM.stunt) continue;
      if (o.plain && m.plain) {
        if (d < ROOM.plain && Math.abs(o.y - m.y) < this.over) return false;
      } else return false;
    }
    return true;
  }
}

/** Straights between the parts of a connection (m). */
const LINK = { between: 12, most: 140, afterSlope: 75 };
/** Road that must be left over before a connection takes a slope or a second bend (m). */
const SPARE = { slope: 190, bend: 150 };
const LINKS = 50;
/** How far the stunts may shift along the track from one seed to the next (m). */
const LOOSE = 160;

/** Some ways to the next stunt, with about the length that is left over for them. */
function links(
  plan: Plan,
  random: () => number,
  missing: number,
  needless: boolean,
): StuntBlock[][] {
  const list: StuntBlock[][] = needless ? [[]] : [];
  const pick = <T>(from: readonly T[]): T => from[Math.floor(random() * from.length)];
  const bend = (angle: number): StuntBlock => {
    const r = pick(plan.radii);
    return { t: 'bocht', hoek: angle, r, bank: Math.round(Math.min(40, 1800 / r + 4)) };
  };
  for (let k = 0; k < LINKS; k++) {
    const turn = pick(plan.turns) * (random() < 0.5 ? -1 : 1);
    const blocks: StuntBlock[] = [];
    if (random() < (missing > SPARE.slope ? 0.6 : 0.2)) {
      const hoek = pick(plan.slopes) * (random() < 0.4 ? -1 : 1);
      blocks.push({ t: 'helling', l: pick([50, 60]), hoek }, recht(LINK.afterSlope));
    }
    blocks.push(bend(turn));
    if (random() < (missing - shapeOfLink(blocks).end.s > SPARE.bend ? 0.7 : 0.1)) {
      const second = pick(plan.turns) * (random() < 0.75 ? -1 : 1) * Math.sign(turn);
      blocks.push(recht(LINK.between), bend(second));
    }
    const fill = Math.min(LINK.most, missing - shapeOfLink(blocks).end.s);
    if (fill >= 10) blocks.push(recht(Math.round(fill / 10) * 10));
    list.push(blocks);
  }
  return list;
}

export interface Layout {
  blocks: StuntBlock[];
  /** where each stunt's module begins (m) and its place in the list of blocks */
  stunts: { name: string; s: number; at: number }[];
}

/** A stretch before the finish of this length tells what the rest of it needs (m). */
const FINISH = { sample: 80, least: 20, most: 420, spare: 100 };

/** How far along each stunt should end: its own length and a share of what connections may take. */
function schedule(plan: Plan, random: () => number) {
  const lengthOf = (blocks: StuntBlock[]): number => shapeOf(blocks).end.s;
  const modules = plan.stunts.map((stunt) => stunt(1));
  const count = modules.length;
  const lengths = modules.map(({ blocks }) => lengthOf(blocks));
  const needless = (n: number): boolean =>
    plan.direct || n === count || !!modules[n]?.turns || !!modules[n - 1]?.turns;
  const shares: number[] = [...lengths, 0].map((_, n) => (needless(n) ? 0.3 : 1));
  const finishNeeds = lengthOf(plan.finish(FINISH.sample).blocks) - FINISH.sample;
  const sum = (list: number[]): number => list.reduce((a, b) => a + b, 0);
  let s = lengthOf(plan.opening);
  const left = plan.length - s - sum(lengths) - finishNeeds - FINISH.sample - FINISH.spare;
  const goals = lengths.map((l, n) => {
    s += l + (shares[n] * left) / sum(shares);
    return s + (random() - 0.5) * LOOSE;
  });
  return { count, lengths, goals, finishNeeds, needless };
}

/** Lays a track, or gives up after so many tries. */
export function layOut(plan: Plan, tries = 700): Layout | null {
  const random = rng(plan.seed);
  const land = new Land(plan.over);
  const { left, right, deep } = plan.land;
  const { low, high } = plan.height;
  let triesLeft = tries;
  let deepest = 0;

  const inside = ({ x, z }: Spot): boolean => x > -right && x < left && z > 30 && z < deep;

  const marksOf = (at: Spot, { marks }: Shape, plain: boolean): Mark[] =>
    marks.map((m) => ({ ...move(at, m), plain }));

  const boxes: [number, number][] = [...shapeOf(plan.opening).boxes];

  interface Step {
    boxes: [number, number][];
    link: StuntBlock[];
    module: Module;
    marks: Mark[];
    end: Spot;
    cost: number;
  }

  const { count, lengths, goals, finishNeeds, needless } = schedule(plan, random);

  function steps(at: Spot, n: number): Step[] {
    const last = n === count;
    const goal = last ? 0 : goals[n];
    const found: Step[] = [];
    const side: Side = random() < 0.5 ? 1 : -1;
    const sample = last ? null : plan.stunts[n](side);
    const missing = last
      ? plan.length - at.s - finishNeeds - FINISH.sample
      : goal - at.s - lengths[n];
    for (const link of links(plan, random, missing, needless(n))) {
      const way = shapeOfLink(link);
      const a = move(at, way.end);
      if (!inside(a) || a.y < low || a.y > high || at.y + way.lowest < low - 0.01) continue;
      let module: Module;
      if (last) {
        const rest = plan.length - a.s - finishNeeds;
        if (rest < FINISH.least || rest > FINISH.most) continue;
        module = plan.finish(rest);
      } else module = random() < 0.5 ? sample! : plan.stunts[n](side === 1 ? -1 : 1);
      const shape = shapeOf(module.blocks);
      const end = move(a, shape.end);
      if (!inside(end) || end.y < low || end.y > high || a.y + shape.lowest < low - 0.01) continue;
      const places: [number, number][] = [
        ...way.boxes.map(([p, q]): [number, number] => [at.s + p, at.s + q]),
        ...shape.boxes.map(([p, q]): [number, number] => [a.s + p, a.s + q]),
      ];
      const near = boxes.slice(-12);
      if (!rowsFit([...near, ...places], at.s, end.s - (last ? BOXES.end : 0))) continue;
      const marks = [...marksOf(at, way, true), ...marksOf(a, shape, module.plain ?? false)];
      if (last) {
        // the plaza behind the finish
        for (let d = 0; d <= 80; d += 10)
          marks.push({ ...move(end, { x: 0, y: 0, z: d, h: 0, s: d, flat: d }), plain: false });
      }
      if (!marks.every((m) => inside(m))) continue;
      if (!marks.every((m) => land.free(m))) continue;
      const ahead = move(end, { x: 0, y: 0, z: 170, h: 0, s: 170, flat: 170 });
      let cost = random() * 30;
      if (!inside(ahead)) cost += 25;
      for (const _ of land.near(ahead)) cost += 0.7;
      if (!last) cost += (end.s > goal ? 0.35 : 0.15) * Math.abs(end.s - goal);
      if (plan.knot) cost -= plan.knot * land.crossed(marks);
      found.push({ boxes: places, link, module, marks, end, cost });
    }
    return found.sort((p, q) => p.cost - q.cost).slice(0, 5);
  }

  function go(at: Spot, n: number): Step[] | null {
    deepest = Math.max(deepest, n);
    if (n > count) return [];
    for (const step of steps(at, n)) {
      if (triesLeft-- < 0) return null;
      land.add(step.marks);
      boxes.push(...step.boxes);
      const rest = go(step.end, n + 1);
      if (rest) return [step, ...rest];
      land.remove(step.marks);
      boxes.length -= step.boxes.length;
    }
    return null;
  }

  const start: Spot = { x: 0, y: 0, z: 0, h: 0, s: 0, flat: 0 };
  const before: Mark[] = [];
  for (let d = -60; d < 0; d += 10) before.push({ ...start, z: d, plain: false, flat: -NEAR });
  land.add(before);
  land.add(marksOf(start, shapeOf(plan.opening), false));
  const way = go(move(start, shapeOf(plan.opening).end), 0);
  if (!way) {
    console.log(`seed ${plan.seed}: got to ${deepest} of ${count}`);
    return null;
  }

  const blocks = [...plan.opening];
  const stunts: Layout['stunts'] = [];
  for (const { link, module, end } of way) {
    blocks.push(...link);
    stunts.push({ name: module.name, s: end.s - shapeOf(module.blocks).end.s, at: blocks.length });
    blocks.push(...module.blocks);
  }
  return { blocks, stunts };
}
