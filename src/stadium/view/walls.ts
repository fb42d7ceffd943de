/** The low walls of light that run along the road of the stadium where one can't leave it. */
import * as THREE from 'three';
import { type Along, Skin, tone } from '../../stunt/world/surfaces/skin';
import type { TrackPath } from '../../track/model/types';
import { stuntWandOpen } from '../race/net';
import { STUNT_RAND, type TrackShapes } from '../shapes/elements';
import { PLAIN_CLOTH } from '../world/paint';
import { roadPlace } from '../world/survey';

const STUNT_WAND_H = 1.1;
const ASIDE = STUNT_RAND + 0.18;
/**
 * The wall is tested and built at steps of so many metres, so an opening is found only where a
 * step falls in it.
 */
const EVERY = 4;

/** The stretches that have a wall. */
function runs(path: TrackPath, shapes: TrackShapes): Along[][] {
  const list: Along[][] = [];
  let run: Along[] = [];
  for (let d = 0; d <= path.totalLength; d += EVERY) {
    // A closed place lengthens the stretch at hand and an open one ends it.
    if (!stuntWandOpen(shapes, path, d)) run.push(roadPlace(path, d));
    else if (run.length > 0) {
      list.push(run);
      run = [];
    }
  }
  // The stretch that is still going at the end of the lap is added here. One place alone has no
  // length and is dropped: with steps at 0, 4, 8, 12 and only 4 open, 0 falls away and 8 and 12
  // remain.
  return [...list, run].filter(({ length }) => length > 1);
}

export function showWalls(path: TrackPath, shapes: TrackShapes, groep: THREE.Object3D): void {
  const glass = new Skin();
  const edge = new Skin();
  const plain = tone('#ffffff');
  for (const run of runs(path, shapes))
    for (const side of [1, -1]) {
      const x = side * ASIDE;
      // The cross-section is one upright line from the road to the wall's top, the same at every
      // place; the bright rim continues it for 0.07 m.
      glass.strip(run, () => [x, 0, x, STUNT_WAND_H], PLAIN_CLOTH, plain);
      edge.strip(run, () => [x, STUNT_WAND_H, x, STUNT_WAND_H + 0.07], PLAIN_CLOTH, plain);
    }
  // Both skins are filled from the same stretches, so when the glass is empty the rim is too.
  if (glass.corners === 0) return;
  // The wall is seen from both sides, in a single pass to save a second drawing, and writes no
  // depth so that it doesn't hide other see-through things behind it.
  const look = {
    side: THREE.DoubleSide,
    forceSinglePass: true,
    depthWrite: false,
    transparent: true,
  } as const;
  groep.add(
    new THREE.Mesh(
      glass.geometry(),
      new THREE.MeshBasicMaterial({ ...look, color: '#3be3ff', opacity: 0.16 }),
    ),
    new THREE.Mesh(
      edge.geometry(),
      new THREE.MeshBasicMaterial({ ...look, color: '#ffa040', opacity: 0.9 }),
    ),
  );
}
