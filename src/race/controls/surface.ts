/** The surface of the race display, as fingers meet it and drawings fill it. */
import { clamp } from '../../core/math';
import { inRace, onStartCard } from '../model/phase';
import type { RaceState } from '../model/types';
import { isMakkelijk, toonTouch } from '../setup/settings';
import { controlZones, type TouchZones } from './touchzones';

/**
 * The race display as fingers meet it and drawings fill it. Its unit is a page pixel, larger on a
 * large screen.
 */
export interface Surface {
  w: number;
  h: number;
  /** touch controls are on, and in their easy style */
  touch: boolean;
  easySteering: boolean;
  /** where the touch controls lie */
  zones: TouchZones;
  /** the start card waits; the cars race or wait for green */
  intro: boolean;
  racing: boolean;
}

const DESIGN = { w: 1280, h: 720 };

/** Page pixels per unit. With touch controls always 1: their places follow the fingers. */
export const displayScale = (w: number, h: number, touch: boolean): number =>
  touch ? 1 : 1 + 0.6 * clamp(Math.min(w / DESIGN.w, h / DESIGN.h) - 1, 0, 3);

/** The surface of a display of w by h units, with the controls that are chosen now. */
export function surfaceOf(race: RaceState, w: number, h: number): Surface {
  const easy = isMakkelijk();
  return {
    w,
    h,
    touch: toonTouch(),
    easySteering: easy,
    zones: controlZones(w, h, easy),
    intro: onStartCard(race),
    racing: inRace(race),
  };
}
