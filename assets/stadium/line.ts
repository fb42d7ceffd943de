/** Lays a closed line from straights and bends, by making the straights as long as it needs. */

import type { Vec3 } from '../../src/core/base/math';
import type { StuntElement } from '../../src/stadium/shapes/elements';
import { STEP } from '../../src/track/model/circuits';

/** An element at a distance from where its piece begins. */
export type Put = (begin: number, length: number) => StuntElement[];

export interface Piece {
  /** a straight's least length (m) */
  l?: number;
  /** a bend: how far it turns, positive to the right (degrees), and its tightest radius (m) */
  a?: number;
  r?: number;
  /** height at its end (m); absent: it's level */
  y?: number;
  put?: Put[];
}

export const straight = (l: number, ...put: Put[]): Piece => ({ l, put });
export const climb = (l: number, y: number, ...put: Put[]): Piece => ({ l, y, put });
export const bend = (a: number, r: number, ...put: Put[]): Piece => ({ a, r, put });

/** Share of a bend over which it gets tighter, and over which it opens again. */
const EASE = 0.2;
const FINE = 0.25;

const turnOf = ({ a = 0 }: Piece): number => (a * Math.PI) / 180;
const bendLength = (p: Piece): number => (Math.abs(turnOf(p)) * (p.r ?? 50)) / (1 - EASE);

/** How far a bend has turned at a share of its length. */
function turned(u: number): number {
  const rise = (v: number): number => (v * v) / (2 * EASE);
  const whole = 1 - EASE;
  if (u < EASE) return rise(u) / whole;
  if (u > 1 - EASE) return 1 - rise(1 - u) / whole;
  return (u - EASE / 2) / whole;
}

/** Solves a small linear system. */
function solve(m: number[][], v: number[]): number[] {
  const n = v.length;
  const a = m.map((row, i) => [...row, v[i]]);
  for (let i = 0; i < n; i++) {
    const best = a
      .slice(i)
      .reduce((p, row, k) => (Math.abs(row[i]) > Math.abs(a[p][i]) ? k + i : p), i);
    [a[i], a[best]] = [a[best], a[i]];
    if (Math.abs(a[i][i]) < 1e-9) throw new Error('too short for what stands on its straights');
    for (let k = 0; k < n; k++) {
      if (k === i) continue;
      const f = a[k][i] / a[i][i];
      for (let j = i; j <= n; j++) a[k][j] -= f * a[i][j];
    }
  }
  return a.map((row, i) => row[n] / row[i]);
}

/** What each straight gets besides its least length, as even as can be. */
function stretch(directions: [number, number][], missing: number[]): number[] {
  const free = directions.map(() => true);
  for (;;) {
    const rows = [0, 1, 2].map((k) => directions.map((d, i) => (free[i] ? (k < 2 ? d[k] : 1) : 0)));
    const square = rows.map((p) => rows.map((q) => p.reduce((sum, v, i) => sum + v * q[i], 0)));
    const w = solve(square, missing);
    const more = directions.map((_, i) => rows.reduce((sum, row, k) => sum + row[i] * w[k], 0));
    const negative = more.findIndex((v, i) => free[i] && v < -1e-6);
    if (negative < 0) return more;
    const worst = more.reduce((p, v, i) => (v < more[p] ? i : p), 0);
    free[worst] = false;
  }
}

export interface Laid {
  punten: Vec3[];
  stunt: StuntElement[];
  /** bends of the line */
  bochten: number;
}

/** Lays the pieces into a line of a given length that ends where it began. */
export function layLine(pieces: readonly Piece[], length: number, low: number): Laid {
  if (length % STEP) throw new Error(`${length} m is no whole number of steps`);
  let h = 0;
  const at = [0, 0];
  let along = 0;
  const straights: { piece: number; way: [number, number] }[] = [];
  pieces.forEach((p, i) => {
    if (p.l !== undefined) {
      const way: [number, number] = [Math.cos(h), Math.sin(h)];
      straights.push({ piece: i, way });
      at[0] += way[0] * p.l;
      at[1] += way[1] * p.l;
      along += p.l;
      return;
    }
    const long = bendLength(p);
    const n = Math.ceil(long / FINE);
    for (let k = 0; k < n; k++) {
      const g = h + turnOf(p) * turned((k + 0.5) / n);
      at[0] += (Math.cos(g) * long) / n;
      at[1] += (Math.sin(g) * long) / n;
    }
    h += turnOf(p);
    along += long;
  });
  if (Math.abs(Math.abs(h) - 2 * Math.PI) > 1e-6)
    throw new Error(`it turns ${Math.round((h * 180) / Math.PI)} degrees`);
  const more = stretch(
    straights.map(({ way }) => way),
    [-at[0], -at[1], length - along],
  );
  const lengths = pieces.map((p) => p.l ?? bendLength(p));
  straights.forEach(({ piece }, k) => {
    lengths[piece] += more[k];
  });

  const punten: Vec3[] = [];
  const stunt: StuntElement[] = [];
  const spot: Vec3 = [0, low, 0];
  h = 0;
  let s = 0;
  let next = 0;
  pieces.forEach((p, i) => {
    const long = lengths[i];
    const from = spot[1];
    const to = p.y ?? from;
    for (const put of p.put ?? []) stunt.push(...put(s, long));
    const n = Math.ceil(long / FINE);
    const d = long / n;
    for (let k = 0; k < n; k++) {
      const u = (k + 0.5) / n;
      const g = h + (p.a ? turnOf(p) * turned(u) : 0);
      while (next <= s + 1e-6 && punten.length * STEP < length) {
        const back = s - next;
        punten.push([spot[0] - back * Math.cos(g), spot[1], spot[2] - back * Math.sin(g)]);
        next += STEP;
      }
      spot[0] += Math.cos(g) * d;
      spot[2] += Math.sin(g) * d;
      const v = (k + 1) / n;
      spot[1] = from + (to - from) * v * v * (3 - 2 * v);
      s += d;
    }
    h += turnOf(p);
  });
  if (Math.abs(spot[1] - low) > 0.01) throw new Error(`it ends ${spot[1] - low} m too high`);
  return {
    punten,
    stunt: stunt.map((e) => onLap(e, length)).sort((a, b) => a.d - b.d),
    bochten: pieces.filter(({ a }) => a).length,
  };
}

const round = (v: number): number => Math.round(v * 10) / 10;

/** Everything lies within one lap; only ice runs on over the start line. */
function onLap(e: StuntElement, lap: number): StuntElement {
  const d = round(((e.d % lap) + lap) % lap);
  return e.soort === 'ijs' ? { ...e, d, eind: round(((e.eind % lap) + lap) % lap) } : { ...e, d };
}
