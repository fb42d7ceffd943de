/** What can be put on a piece of a track. Distances are from where the piece begins (m). */
import type { PadKind, StuntElement } from '../../src/stadium/shapes/elements';
import type { Put } from './line';

type Element = StuntElement['soort'];
type Plain = PadKind | Extract<Element, 'hamer' | 'schuifmuur' | 'draaibalk'>;

export const thing =
  (soort: Plain, at: number): Put =>
  (s) => [{ soort, d: s + at }];

export const loop =
  (at: number, r = 13): Put =>
  (s) => [{ soort: 'looping', d: s + at, r }];

export const corkscrew =
  (at: number, kant = 1, len = 70): Put =>
  (s) => [{ soort: 'kurk', d: s + at, len, kant }];

/** A wall ride as long as its bend. */
export const wall: Put = (s, long) => {
  const len = Math.round(Math.max(60, long + 8));
  return [{ soort: 'wand', d: s + (long - len) / 2, len, kant: 1 }];
};

/** Ice over a whole piece, and a little more. */
export const ice: Put = (s, long) => [{ soort: 'ijs', d: s - 6, eind: s + long + 6 }];

/** Blocks at alternating sides; the middle stays free. */
export const slalom =
  (at: number, count: number, first = 1): Put =>
  (s) =>
    Array.from({ length: count }, (_, i) => ({
      soort: 'blok' as const,
      d: s + at + 20 * i,
      lat: (i % 2 ? -3.6 : 3.6) * first,
    }));

/** A slanting row of cones from one side of the road to its middle. */
export const cones =
  (at: number, count: number, side = 1): Put =>
  (s) =>
    Array.from({ length: count }, (_, i) => ({
      soort: 'kegel' as const,
      d: s + at + 8 * i,
      lat: Math.round(side * (4.8 - (3.4 * i) / (count - 1)) * 10) / 10,
    }));

const coin = (d: number, lat: number, h?: number): StuntElement => ({
  soort: 'munt',
  d,
  lat: Math.round(lat * 10) / 10,
  ...(h === undefined ? {} : { h: Math.round(h * 10) / 10 }),
});

/** Eight coins that weave a little, or twelve over one full weave of the road. */
export const coins =
  (at: number, count: 8 | 12 = 8, side = 1): Put =>
  (s) =>
    Array.from({ length: count }, (_, i) =>
      coin(
        s + at + 7 * i,
        side * (count === 12 ? 3.5 * Math.sin((2 * Math.PI * i) / 11) : 2.4 * Math.sin(0.7 * i)),
      ),
    );

/** A ramp with its gap, and nine coins over it. */
export const ramp =
  (at: number, gat = 24): Put =>
  (s) => [
    { soort: 'schans', d: s + at, gat },
    ...Array.from({ length: 9 }, (_, i) =>
      coin(s + at + 3 + 4.4 * i, 0, 5.2 + 4.8 * Math.sin((Math.PI * i) / 8)),
    ),
  ];
