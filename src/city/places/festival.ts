/** What the cities' festivals have in common: flags, crowds, cars in side streets, boards with a line of text. */
import type * as THREE from 'three';
import type { MeshInstance } from '../../core/shapes/mesh';
import { GRASS_W, ROAD_EDGE } from '../../track/model/circuits';
import { beforeScreen } from '../../world/base/screens';
import type { Build } from '../../world/base/types';
import {
  gk217Langs,
  gk217Persoon,
  gk217Slingers,
  type PartySpot,
} from '../../world/dressing/festivities';
import { gk217Vlaggen } from '../../world/dressing/flags';
import { modelExists } from '../../world/models/merged';
import { asModels } from '../../world/models/people';
import type { CityWorld } from '../base/site';
import type { Plan } from './place';

/** The pavement begins so far from the middle of the track (m). */
export const PAVEMENT_FROM = ROAD_EDGE + GRASS_W;

const FLAG = { off: PAVEMENT_FROM + 1, high: 12, wide: 4.6, room: 0.5 };

/** Spots on the pavements that nothing has taken yet; they are taken then. */
export function pavementSpots(
  { path, site, room }: CityWorld,
  off: number,
  step: number,
  size: number,
  how: { beide?: boolean; start?: number } = {},
): PartySpot[] {
  const all = gk217Langs(path, null, off, step, { ...how, grond: site.ground });
  return all.filter((spot) => {
    if (!room.isFree(spot, size)) return false;
    room.claim(spot, size, 'slight');
    return true;
  });
}

/** Flags on both pavements, with garlands from pole to pole. */
export const gk217StadVlaggen =
  (flags: readonly string[], colours: readonly THREE.ColorRepresentation[], step = 46): Plan =>
  (w) => {
    const all = pavementSpots(w, FLAG.off, step, FLAG.room, { beide: true });
    const spots = all.filter((spot) => !beforeScreen(w, spot));
    return () => {
      gk217Vlaggen(w.groep, spots, flags, { h: FLAG.high, w: FLAG.wide });
      gk217Slingers(w.groep, w.path, spots, FLAG.high, colours);
    };
  };

/** Cars in side streets: distance to the crossings and between two of them, and from the street's middle (m). */
const PARKED = { crossing: 18, every: 22, off: 4.2 };
/** Farther from the track nobody sees them between the houses (m). */
const SEEN = 130;

/** Cars and vans that stand in the side streets; returns how many. */
export function gk217Zijstraat(
  { site, common }: CityWorld,
  keys: readonly string[],
  chance: number,
  high: Parameters<typeof asModels>[2],
  clear = 30,
): number {
  const { r, gx, gz, kx0, kx1, kz0, kz1, road, ground } = site;
  const spots: (MeshInstance & { k: number })[] = [];
  for (let i = kx0 + 1; i < kx1; i++) {
    const x = gx(i);
    for (let j = kz0; j < kz1; j++) {
      for (let z = gz(j) + PARKED.crossing; z < gz(j + 1) - PARKED.crossing; z += PARKED.every) {
        if (road(x, z) < clear || r() > chance) continue;
        const k = Math.floor(r() * keys.length);
        if (road(x, z) > SEEN || !isStreet(site, i, x, z)) continue;
        spots.push({ x: x - PARKED.off, y: ground(x, z), z, rot: Math.PI, k });
      }
    }
  }
  common.models.push(...asModels(keys.filter(modelExists), spots, high));
  return spots.length;
}

/** Whether one drives there: not on a canal, nor on the ground of a sight. */
export const isStreet = (site: CityWorld['site'], i: number, x: number, z: number): boolean =>
  !site.isCanal('z', i) && !site.sightPlots.some((p) => Math.hypot(p.x - x, p.z - z) < p.r);

/** Some people around a point, on its pavement. */
export function gk217Groep(
  { site, common }: CityWorld,
  [px, pz]: readonly [number, number],
  count: number,
  radius: number,
  colours: readonly THREE.ColorRepresentation[],
  cheer: boolean,
): void {
  const { r, road, ground } = site;
  for (let k = 0; k < count; k++) {
    const a = 2 * Math.PI * r();
    const off = Math.sqrt(r()) * radius;
    const [x, z] = [px + Math.cos(a) * off, pz + Math.sin(a) * off];
    if (road(x, z) < PAVEMENT_FROM + 1) continue;
    const someone = gk217Persoon(r, [x, ground(x, z), z], 2 * Math.PI * r(), colours, 0.5);
    (cheer ? common.people.cheering : common.people.standing).push(someone);
  }
}

/** Cheering groups in club colours, spread over the lap by turns on both sides. */
export const supporters =
  (count: number, tries: number, radius: number, colours: readonly number[]): Plan =>
  (w): Build | undefined => {
    const { samples } = w.path;
    for (let k = 0; k < count; k++) {
      const s = samples[Math.floor(((k + 0.35) / count) * samples.length)];
      const off = (k % 2 ? -1 : 1) * (PAVEMENT_FROM + 2.6);
      const at = [s.x + s.right[0] * off, s.z + s.right[2] * off] as const;
      gk217Groep(w, at, tries, radius, colours, true);
    }
    return undefined;
  };
