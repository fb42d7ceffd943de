/** What a film does without, so that its pictures cost no more than those of the race. */
import type { Object3D } from 'three';
import { kwaliteit } from '../core/base/quality';
import type { Engine } from '../core/picture/engine';

/** Draws the shadows in the next picture, and then no more; what it returns lets them move again. */
export function stillShadows({ renderer: { shadowMap } }: Engine): () => void {
  shadowMap.autoUpdate = false;
  shadowMap.needsUpdate = true;
  return () => {
    shadowMap.autoUpdate = true;
  };
}

/** Takes things out of the picture; what it returns brings them back. */
function hide(things: readonly Object3D[]): () => void {
  const masks = new Map<Object3D, number>();
  for (const thing of things)
    thing.traverse((o) => {
      // Whether it is visible is decided anew for each picture.
      masks.set(o, o.layers.mask);
      o.layers.mask = 0;
    });
  return () => {
    for (const [o, mask] of masks) o.layers.mask = mask;
  };
}

/**
 * In plain pictures, leaves out things that nobody misses; what it returns brings them back. Not for
 * cars, which change their layers themselves.
 */
export const leaveOut = (things: readonly Object3D[]): (() => void) =>
  kwaliteit() === 'laag' ? hide(things) : () => {};

/** What waits for the player on the road; a camera down there would stand right before it. */
const FOR_THE_PLAYER = ['items', 'gems', 'devil stones'];
export const leaveOutItems = ({ raceGroup }: Engine): (() => void) =>
  hide(raceGroup.children.filter(({ name }) => FOR_THE_PLAYER.includes(name)));

/** The things of some parts of the world. */
export const partsOf = ({ raceGroup }: Engine, names: readonly string[]): Object3D[] =>
  raceGroup.children.filter((o) => names.includes(o.userData.part));
