/** Where on the screen fingers steer, brake and boost. */
import { isTouchDevice } from '../../core/base/device';
import { clamp } from '../../core/base/math';

/** A place on the race display in page pixels; `rond` is the circle inside the square. */
export interface Zone {
  x: number;
  y: number;
  w: number;
  h: number;
  rond?: boolean;
}

/** Where a touch starts the floating stick, its radius, and where it rests. */
export interface StickZone extends Zone {
  R: number;
  bx: number;
  by: number;
}

export interface TouchZones {
  rem: Zone;
  boost: Zone;
  /** easy style */
  stick?: StickZone;
  /** own pedals and pads */
  gas?: Zone;
  links?: Zone;
  rechts?: Zone;
}

/** On a phone the brake is this much of its size, around its bottom-right corner. */
const BRAKE_PHONE = 0.82;

/** A round button is hit a little beyond its edge. */
export function inZone(z: Zone | null | undefined, x: number, y: number): boolean {
  if (!z) return false;
  if (z.rond) return Math.hypot(x - z.x - z.w / 2, y - z.y - z.h / 2) <= 1.15 * (z.w / 2);
  return x >= z.x && x <= z.x + z.w && y >= z.y && y <= z.y + z.h;
}

/** Where every touch control lies on a display of w by h. */
export function controlZones(
  w: number,
  h: number,
  easy: boolean,
  phone = isTouchDevice(),
): TouchZones {
  const short = Math.min(w, h);
  const bh = Math.max(84, 0.26 * short);
  const bw = Math.max(76, Math.min(0.13 * w, 0.82 * bh));
  const margin = Math.max(14, 0.025 * w);
  const below = Math.max(14, 0.04 * h);
  const shrink = (z: Zone): Zone =>
    phone
      ? {
          x: z.x + (1 - BRAKE_PHONE) * z.w,
          y: z.y + (1 - BRAKE_PHONE) * z.h,
          w: BRAKE_PHONE * z.w,
          h: BRAKE_PHONE * z.h,
        }
      : z;

  if (easy) {
    const large = { x: w - margin - bw, y: h - below - bh, w: bw, h: bh };
    const rem = shrink(large);
    const r = Math.max(34, 0.5 * bw);
    const boost =
      w > h
        ? { x: rem.x - 16 - 2 * r, y: rem.y + rem.h - 2 * r }
        : { x: large.x + bw / 2 - r, y: large.y - 2 * r - 16 };
    const R = clamp(0.17 * short, 46, 82);
    return {
      rem,
      boost: { ...boost, w: 2 * r, h: 2 * r, rond: true },
      stick: {
        x: 0,
        y: 0.26 * h,
        w: 0.5 * w,
        h: 0.74 * h,
        R,
        bx: margin + R + 6,
        by: h - below - R - 6,
      },
    };
  }

  const pw = 1.05 * bw;
  const gas = { x: w - margin - bw, y: h - below - 1.3 * bh, w: bw, h: 1.3 * bh };
  const rem = shrink({ x: gas.x - 12 - bw, y: h - below - 0.85 * bh, w: bw, h: 0.85 * bh });
  const r = Math.max(32, 0.44 * bw);
  return {
    gas,
    rem,
    boost: { x: rem.x - 14 - 2 * r, y: h - below - 2 * r, w: 2 * r, h: 2 * r, rond: true },
    links: { x: margin, y: h - below - bh, w: pw, h: bh },
    rechts: { x: margin + pw + 12, y: h - below - bh, w: pw, h: bh },
  };
}
