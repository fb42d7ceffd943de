/** The colours of one track's structures, and the materials that each piece of it is sorted by. */

import type { Sheet } from '../surfaces/sheet';
import { MOST_GLOW, type Skin, type Tone, tone } from '../surfaces/skin';
import type { Detail } from './plan';

export type PieceSkins = Record<'road' | 'concrete' | 'paint' | 'pads', Skin>;

export type TrackLook = Record<
  | 'plain'
  | 'road'
  | 'deck'
  | 'band'
  | 'side'
  | 'pipe'
  | 'ad'
  | 'cap'
  | 'wall'
  | 'dark'
  | 'pillar'
  | 'rib'
  | 'light'
  | 'hoop'
  | 'white'
  | 'pad'
  | 'lane',
  Tone
> & {
  sheet: Sheet;
  detail: Detail;
  /** fewer faces, for plain devices, from afar and for models */
  simple: boolean;
};

/** Pads have no glow: their corners tell how much of them is seen. */
const seen = (share: number): Tone => tone('#ffffff', share * MOST_GLOW);

/** At night what is lit shines stronger; under a low sun the road does, to look as bright as by day. */
export function trackLook(
  accent: string,
  night: boolean,
  sheet: Sheet,
  detail: Detail = 'fine',
  lowSun = false,
): TrackLook {
  const glow = (dark: number, light: number): number => (night ? dark : light);
  return {
    sheet,
    detail,
    simple: detail !== 'fine',
    plain: tone('#ffffff', glow(0.12, 0)),
    // Also upside down and in the shade one sees where it goes.
    road: tone('#ffffff', lowSun ? 0.8 : glow(0.3, 0.45)),
    deck: tone('#c9ccd2', 0.22),
    band: tone(accent, glow(1, 0.55)),
    side: tone('#ffffff', glow(0.5, 0.08)),
    pipe: tone('#ffffff', glow(0.25, 0.03)),
    ad: tone('#ffffff', glow(0.9, 0.35)),
    cap: tone(accent, glow(0.8, 0.55)),
    wall: tone('#ffffff', glow(0.35, 0.06)),
    dark: tone('#2b2f38'),
    pillar: tone('#e4e6ea', 0.2),
    rib: tone('#4b515d', 0.1),
    light: tone(accent, 1),
    hoop: tone(accent, glow(1.1, 0.7)),
    white: tone('#ffffff', 1.4),
    pad: seen(0.95),
    lane: seen(0.55),
  };
}
