/** Wow moments: places where confetti bursts and the crowd cheers when the player comes by. */
import type { Object3D, Vector3 } from 'three';
import { decorAnim } from '../../core/picture/engine';
import { state } from '../../race/model/state';
import { gk218Juich } from '../../sound/ambience';
import { gk218Confetti } from './confetti';

/** How near the player must come (m). */
const NEAR = 45;
/** A road that runs so much higher or lower is another one (m). */
const LEVEL = 7;
/** A moment rests so long before it comes again (s). */
const REST = 20;
/** The paper bursts so far above the place (m). */
const ABOVE = 6;

export interface WowMoment {
  x: number;
  /** of the road there; without it the player's own height counts */
  y?: number;
  z: number;
  /** how near the player must come (m) */
  r?: number;
}

/** Where the player's car is drawn; null before there is one. */
export const gk218Speler = (): Vector3 | null => state?.cars[0]?.group?.position ?? null;

/** Arms a list of moments, which share one burst of confetti. */
export function gk218Momenten(group: Object3D, moments: readonly WowMoment[]): void {
  if (moments.length === 0) return;
  const burst = gk218Confetti(group);
  const last = moments.map(() => -Infinity);
  decorAnim.push(function wowMoments(t) {
    const p = gk218Speler();
    if (!p) return;
    for (let k = 0; k < moments.length; k++) {
      const { x, z, y = p.y, r = NEAR } = moments[k];
      if (t - last[k] <= REST || Math.abs(y - p.y) > LEVEL) continue;
      if ((x - p.x) ** 2 + (z - p.z) ** 2 >= r * r) continue;
      last[k] = t;
      burst(x, y + ABOVE, z);
      gk218Juich(1);
    }
  });
}
