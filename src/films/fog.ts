/** Fog for the pictures of a film, which look farther or less far than the race's own. */
import { Fog } from 'three';
import { kwaliteit } from '../core/base/quality';
import type { Engine } from '../core/picture/engine';

/** From high up it begins so much farther away; plain pictures have less to show behind it. */
const CLEARER = { plain: 2, fine: 3.2 };
/** Fog that ends so far away shows the whole land; beyond it one would see where that ends (m). */
const CLEAR = 3000;
/** Behind a stage in the foreground, plain pictures end sooner, and at the latest here (m). */
const CLOSER = 0.6;
const CLOSED = 1100;

/** Moves the fog so many times as far away; what it returns brings it back. */
function moveFog({ scene: { fog } }: Engine, times: number): () => void {
  if (!(fog instanceof Fog)) return () => {};
  const { near, far } = fog;
  fog.near = near * times;
  fog.far = far * times;
  return () => {
    fog.near = near;
    fog.far = far;
  };
}

const endOf = ({ scene: { fog } }: Engine): number => (fog instanceof Fog ? fog.far : Infinity);

const isPlain = (): boolean => kwaliteit() === 'laag';

/** The race's own fog would hide the circuit from above. */
export const liftFog = (e: Engine): (() => void) => {
  const clearer = isPlain() ? CLEARER.plain : CLEARER.fine;
  return moveFog(e, endOf(e) < CLEAR ? clearer : 1);
};

export const closeFog = (e: Engine): (() => void) =>
  moveFog(e, isPlain() ? Math.min(CLOSER, CLOSED / endOf(e)) : 1);
