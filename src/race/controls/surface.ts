/** The surface of the race display, as fingers meet it and drawings fill it. */

import { clamp } from '../../core/base/math';
import { safeArea } from '../../core/picture/fit';
import { inRace, onStartCard } from '../model/phase';
import type { RaceState } from '../model/types';
import { isMakkelijk, toonTouch } from '../setup/settings';
import { gkKantelAan } from './tilt';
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
  /** the phone itself steers: there is neither stick nor pad */
  tilt: boolean;
  /** where the touch controls lie */
  zones: TouchZones;
  /** the start card waits; the cars race or wait for green */
  intro: boolean;
  racing: boolean;
  /** the player can have his car put back on the road */
  back: boolean;
}

const DESIGN = { w: 1280, h: 720 };

/** Page pixels per unit. With touch controls always 1: their places follow the fingers. */
export const displayScale = (w: number, h: number, touch: boolean): number =>
  touch ? 1 : 1 + 0.6 * clamp(Math.min(w / DESIGN.w, h / DESIGN.h) - 1, 0, 3);

/** The part of the page that the display uses: its corner (px), its size in units, px per unit. */
export interface DisplayArea {
  left: number;
  top: number;
  w: number;
  h: number;
  scale: number;
}
const area: DisplayArea = { left: 0, top: 0, w: 0, h: 0, scale: 1 };

/** Where the display lies on a canvas of so many page pixels: clear of notch and corners. */
export function displayArea(width: number, height: number): DisplayArea {
  const w = width - safeArea.left - safeArea.right;
  const h = height - safeArea.top - safeArea.bottom;
  area.scale = displayScale(w, h, toonTouch());
  area.left = safeArea.left;
  area.top = safeArea.top;
  area.w = w / area.scale;
  area.h = h / area.scale;
  return area;
}

/** The surface of a display of w by h units, with the controls that are chosen now. */
export function surfaceOf(race: RaceState, w: number, h: number): Surface {
  const easy = isMakkelijk();
  const tilt = gkKantelAan();
  const zones = controlZones(w, h, easy);
  if (tilt) zones.stick = zones.links = zones.rechts = undefined;
  return {
    w,
    h,
    touch: toonTouch(),
    easySteering: easy,
    tilt,
    zones,
    intro: onStartCard(race),
    racing: inRace(race),
    back: race.kind.back !== undefined,
  };
}
