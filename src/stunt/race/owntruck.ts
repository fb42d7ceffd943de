/** The monster truck that the player has bought: tuned in the workshop, it's better on stunt tracks. */
import { B } from '../../career/career';
import { heeftCos } from '../../career/cosmetics';
import { tnEffect, tnFactoren } from '../../career/tuning';
import { clamp } from '../../core/base/math';
import type { PerfFactors } from '../../race/model/types';

export const TRUCK = 'divez';

/** Most that tuning adds; jumps and loops are built for trucks like these. */
const MOST = { top: 1.12, acc: 1.3, grip: 1.12, rem: 1.2 };

export const ownsTruck = (): boolean => heeftCos('auto', TRUCK);

/** What the own truck has over the standard one, never less; null without one. */
export function ownTruckFactors(): PerfFactors | null {
  if (!ownsTruck() || !B().upgrades) return null;
  const effect = tnEffect(TRUCK);
  const f = tnFactoren(TRUCK, effect);
  return {
    top: clamp(f.top, 1, MOST.top),
    acc: clamp(f.acc, 1, MOST.acc),
    grip: clamp(f.grip, 1, MOST.grip),
    rem: clamp(f.rem, 1, MOST.rem),
    nitro: 1 + effect.nkracht,
    lag: 0,
    lsd1: effect.lsd1,
    lsd2: effect.lsd2,
    aero: effect.aero,
    kerb: effect.kerb,
  };
}
