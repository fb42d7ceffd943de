/** Fog for the pictures of a film, which look farther or less far than the race's own. */
import { Fog } from 'three';
import { kwaliteit } from '../core/base/quality';
import type { Engine } from '../core/picture/engine';

/** From high up it begins so much farther away; plain pictures have less to show behind it. */
const CLEARER = { plain: 2, fine: 3.2 };
/** Behind a stage in the foreground, plain pictures end sooner. */
const CLOSER = 0.6;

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

const isPlain = (): boolean => kwaliteit() === 'laag';

/** The race's own fog would hide the circuit from above. */
export const liftFog = (e: Engine): (() => void) =>
  moveFog(e, isPlain() ? CLEARER.plain : CLEARER.fine);

export const closeFog = (e: Engine): (() => void) => moveFog(e, isPlain() ? CLOSER : 1);
