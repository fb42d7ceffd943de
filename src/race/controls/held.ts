/** What the player holds down now: keys, and fingers on the touch controls. */
import { clamp } from '../../core/base/math';
import { holdAt } from './buttons';
import type { Surface } from './surface';
import { inZone } from './touchzones';

/** Keys that are down now. */
export const keys = new Set<string>();

/** A finger on the screen; places in units of the race display. */
interface Finger {
  x: number;
  y: number;
  /** where it went down */
  sx: number;
  sy: number;
  /** it drives the stick until it is lifted, wherever it slides */
  stick: boolean;
}
/** In the order in which they went down. */
const fingers = new Map<number, Finger>();

/** What the fingers ask for. */
export interface Touch {
  steer: number;
  gas: boolean;
  rem: boolean;
  boost: boolean;
  analoog: boolean;
  /** the finger on the stick, for drawing */
  stick: Finger | null;
}
export const touch: Touch = {
  steer: 0,
  gas: false,
  rem: false,
  boost: false,
  analoog: false,
  stick: null,
};

/** Slides smaller than this share of the stick's radius don't steer. */
const DEAD_ZONE = 0.07;
/** A finger that lay beside the stick takes it, once it is free, by a slide of this share. */
const TAKES_OVER = 0.5;

/** The display under the fingers, as it was when the last one came down. */
let under: Surface | null = null;

function recomputeTouch(): void {
  touch.steer = 0;
  touch.gas = touch.rem = touch.boost = touch.analoog = false;
  touch.stick = null;
  if (!under) return;
  const { stick } = under.zones;
  for (const v of fingers.values()) {
    const hold = v.stick ? undefined : holdAt(under, v.x, v.y);
    if (hold === 'left') touch.steer -= 1;
    else if (hold === 'right') touch.steer += 1;
    else if (hold) touch[hold] = true;
    else if (stick && v.stick) {
      const d = (v.x - v.sx) / (0.85 * stick.R);
      touch.steer = Math.abs(d) < DEAD_ZONE ? 0 : clamp(d, -1, 1);
      touch.analoog = true;
      touch.stick = v;
    }
  }
  touch.steer = clamp(touch.steer, -1, 1);
}

/**
 * Whether a finger that went down here gets the stick. Who has it keeps it: beside the thumb the ball
 * of the hand comes down too.
 */
function getsStick(on: Surface, x: number, y: number): boolean {
  if (!inZone(on.zones.stick, x, y) || holdAt(on, x, y)) return false;
  for (const v of fingers.values()) if (v.stick) return false;
  return true;
}

/** A finger goes down on a display. */
export function fingerDown(id: number, x: number, y: number, on: Surface): void {
  under = on;
  // It may have been lifted where nobody heard of it.
  fingers.delete(id);
  fingers.set(id, { x, y, sx: x, sy: y, stick: getsStick(on, x, y) });
  recomputeTouch();
}

/** True when the finger is one that drives. */
export function fingerMoves(id: number, x: number, y: number): boolean {
  const v = fingers.get(id);
  if (!v) return false;
  v.x = x;
  v.y = y;
  const stick = under?.zones.stick;
  if (under && stick && !v.stick && Math.abs(x - v.sx) > TAKES_OVER * stick.R) {
    v.stick = getsStick(under, v.sx, v.sy);
    if (v.stick) v.sx = x;
  }
  recomputeTouch();
  return true;
}

export function fingerUp(id: number): void {
  if (fingers.delete(id)) recomputeTouch();
}

/** Nothing is held any more, as when the pause opens. */
export function letGo(): void {
  keys.clear();
  fingers.clear();
  recomputeTouch();
}
