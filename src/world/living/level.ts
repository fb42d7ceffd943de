/** What lives along every lap: moments that burst with confetti, flashing cameras, and what flies overhead. */
import { kwaliteit } from '../../core/base/quality';
import { GRASS_W, ROAD_EDGE } from '../../track/model/circuits';
import { sampleAt } from '../../track/model/path';
import { isNight } from '../base/light';
import type { World } from '../base/types';
import type { Roofs } from '../dressing/roofs';
import { onVerge } from '../dressing/spots';
import { gk218Momenten } from './moments';
import { gk218Zoeklichten } from './searchlights';

/** Moments, as shares of the lap, and how near the player must come (m). */
const MOMENTS = [0.22, 0.58, 0.9];
const NEAR = 40;
/** Searchlights of a city, as shares of the lap, and how far beside the road they stand (m). */
const LIGHTS = [0.1, 0.3, 0.5, 0.7, 0.9];
const LIGHTS_OFF = ROAD_EDGE + GRASS_W + 9;
/** A light stands on the highest roof within this (m). */
const ROOF = 8;

export function wowMoments({ path, groep }: World): void {
  const places = MOMENTS.map((share) => sampleAt(path, share * path.totalLength));
  gk218Momenten(
    groep,
    places.map(({ x, y, z }) => ({ x, y, z, r: NEAR })),
  );
}

export const isFine = (): boolean => kwaliteit() !== 'laag';

export function searchlights(w: World, roofs: Roofs): void {
  const n = w.path.samples.length;
  const spots = LIGHTS.map((share, k) => {
    const spot = onVerge(w, Math.floor(share * n), k % 2 ? 1 : -1, LIGHTS_OFF);
    return { ...spot, y: Math.max(spot.y, roofs(spot.x, spot.z, ROOF) - 1) };
  });
  gk218Zoeklichten(w.groep, spots, isNight(w.theme));
}
