/** Keeps the land between a circuit and the sea open, so that a driver looks over the water. */
import { ROAD_EDGE } from '../track/model/circuits';
import { beside } from './base/beside';
import type { World } from './base/types';

/** Water up to here beside the road is worth a view (m from its middle). */
const WATER = [70, 130, 190, 250];
/** Samples between two circles of ground that stay empty, where they lie, and their radius (m). */
const EVERY = 3;
const CIRCLES = [ROAD_EDGE + 18, ROAD_EDGE + 35];
const RADIUS = 10;

/** Plants may grow there, but no hedge, board, crowd or wood. */
export function seaView(w: World): undefined {
  const { path, L, room } = w;
  const sea = L.zeeNiveau;
  if (sea === null) return;
  for (let i = 0; i < path.samples.length; i += EVERY) {
    for (const side of [1, -1] as const) {
      const at = (off: number) => beside(w, path.samples[i], side, off, '+z');
      const wet = WATER.map(at).some(({ x, z }) => L.hoogte(x, z).y < sea);
      if (wet) for (const off of CIRCLES) room.claim(at(off), RADIUS, 'slight');
    }
  }
}
