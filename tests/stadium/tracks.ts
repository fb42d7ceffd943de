import type { Vec3 } from '../../src/core/base/math';
import type { StuntElement } from '../../src/stadium/shapes/elements';
import type { CircuitDef } from '../../src/track/model/types';

/**
 * A level track of two straights and two bends to the right, told in steps of 4 m. Its first straight
 * runs along x from the origin, so that the driver's left is at -z.
 */
export function ring(
  { straight, bend }: { straight: number; bend: number },
  stunt: readonly StuntElement[] = [],
): CircuitDef {
  const punten: Vec3[] = [];
  const at = { x: 0, z: 0, h: 0 };
  for (let i = 0; i < 2 * (straight + bend); i++) {
    punten.push([at.x, 0, at.z]);
    at.x += 4 * Math.cos(at.h);
    at.z += 4 * Math.sin(at.h);
    if (i % (straight + bend) >= straight) at.h += Math.PI / bend;
  }
  return {
    id: 'ring',
    naam: 'Ring',
    kort: '',
    soort: 'stadion',
    laps: 3,
    parSeconds: 40,
    theme: 'dag',
    punten,
    stunt,
  };
}
