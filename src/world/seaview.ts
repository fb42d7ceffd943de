/** Keeps the land between a circuit and the sea open, so that a driver looks over the water. */
import { ROAD_EDGE } from '../track/model/circuits';
import { beside, ROAD_SIDES, type Side } from './base/beside';
import type { World } from './base/types';

/** Water up to here beside the road is worth a view (m from its middle). */
const WATER = [70, 130, 190, 250];
/** Samples between two circles of ground that stay empty, where they lie, and their radius (m). */
const EVERY = 3;
const CIRCLES = [ROAD_EDGE + 18, ROAD_EDGE + 35];
const RADIUS = 10;

export const hasSeaView = ({ def }: Pick<World, 'def'>): boolean => def.id === 'kust';

/** Whether the sea lies on a side of the road at sample i. */
export function facesSea(w: Pick<World, 'path' | 'L' | 'floor'>, i: number, side: Side): boolean {
  const sea = w.L.zeeNiveau;
  return (
    sea !== null &&
    WATER.some((off) => {
      const { x, z } = beside(w, w.path.samples[i], side, off, '+z');
      return w.L.hoogte(x, z).y < sea;
    })
  );
}

/** Plants may grow there, but no hedge, board, crowd or wood. */
export function seaView(w: World): undefined {
  const { path, room } = w;
  for (let i = 0; i < path.samples.length; i += EVERY) {
    for (const side of ROAD_SIDES) {
      if (!facesSea(w, i, side)) continue;
      for (const off of CIRCLES)
        room.claim(beside(w, path.samples[i], side, off, '+z'), RADIUS, 'slight');
    }
  }
}
