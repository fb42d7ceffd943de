import { clamp } from '../../core/math';
import { isMakkelijk, toonTouch } from '../setup/settings';
import { controlZones, inZone } from './touchzones';

/** Keys that are down now. */
export const keys = new Set<string>();

/** A finger on the screen; places in page pixels of the race display. */
interface Vinger {
  x: number;
  y: number;
  /** where it went down */
  sx: number;
  sy: number;
  /** it drives the stick until it is lifted, wherever it slides */
  stick: boolean;
}
/** In the order in which they went down. */
const vingers = new Map<number, Vinger>();

/** What the fingers ask for. */
export interface Touch {
  steer: number;
  gas: boolean;
  rem: boolean;
  boost: boolean;
  analoog: boolean;
  /** the finger on the stick, for drawing */
  stick: Vinger | null;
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
const DODE_ZONE = 0.07;

let breedte = 0;
let hoogte = 0;

function recomputeTouch(): void {
  const z = controlZones(breedte, hoogte, isMakkelijk());
  touch.steer = 0;
  touch.gas = touch.rem = touch.boost = touch.analoog = false;
  touch.stick = null;
  for (const v of vingers.values()) {
    if (!v.stick && inZone(z.boost, v.x, v.y)) touch.boost = true;
    else if (!v.stick && inZone(z.rem, v.x, v.y)) touch.rem = true;
    else if (inZone(z.gas, v.x, v.y)) touch.gas = true;
    else if (z.stick && (v.stick || inZone(z.stick, v.sx, v.sy))) {
      v.stick = true;
      const d = (v.x - v.sx) / (0.85 * z.stick.R);
      touch.steer = Math.abs(d) < DODE_ZONE ? 0 : clamp(d, -1, 1);
      touch.analoog = true;
      touch.stick = v;
    } else if (inZone(z.links, v.x, v.y)) touch.steer -= 1;
    else if (inZone(z.rechts, v.x, v.y)) touch.steer += 1;
  }
  touch.steer = clamp(touch.steer, -1, 1);
}

/** A finger goes down on a display of w by h; true when it presses the boost button. */
export function vingerNeer(id: number, x: number, y: number, w: number, h: number): boolean {
  breedte = w;
  hoogte = h;
  vingers.set(id, { x, y, sx: x, sy: y, stick: false });
  recomputeTouch();
  return toonTouch() && touch.boost;
}

/** True when the finger is one that drives. */
export function vingerSchuift(id: number, x: number, y: number): boolean {
  const v = vingers.get(id);
  if (!v) return false;
  v.x = x;
  v.y = y;
  recomputeTouch();
  return true;
}

export function vingerOp(id: number): void {
  if (vingers.delete(id)) recomputeTouch();
}

/** Nothing is held any more, as when the pause opens. */
export function laatLos(): void {
  keys.clear();
  vingers.clear();
  recomputeTouch();
}
