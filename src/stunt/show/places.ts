/** Finds places in the land around a stunt track, at a distance from all its road. */
import { withinMountains } from '../world/land/mountains';
import type { StuntWorld } from '../world/land/survey';

/** Everything keeps this far from the land's edge, and from the foot of the mountains (m). */
const EDGE = 10;
const TRIES = 200;

export interface ShowPlace {
  x: number;
  y: number;
  z: number;
  /** to the nearest road, and the height of the lowest road near it (m) */
  away: number;
  road: number;
}

export interface Search {
  /** A place so far from the road, where something of this radius fits; null when all tries fail. */
  (least: number, most: number, radius: number, tries?: number): ShowPlace | null;
  /** Whether something of this radius stands within the mountains. */
  onLand(x: number, z: number, radius: number): boolean;
  /** The nearest road within reach (m), and the height of the lowest: 1e9 without any. */
  road(x: number, z: number, reach: number): { least: number; height: number };
}

export function places(w: StuntWorld): Search {
  const { near, box, floor, terrain, room, r } = w;
  const open = terrain && withinMountains(w.track, terrain);
  const [cx, cz] = [(box.minX + box.maxX) / 2, (box.minZ + box.maxZ) / 2];
  const half = Math.max(box.maxX - box.minX, box.maxZ - box.minZ) / 2;
  const road = (x: number, z: number, reach: number) => {
    let [least, height] = [1e9, 1e9];
    near(x, z, reach, ({ p }) => {
      const d = Math.hypot(p[0] - x, p[2] - z);
      if (d < least) least = d;
      if (d < reach && p[1] < height) height = p[1];
    });
    return { least, height };
  };
  const onLand = (x: number, z: number, radius: number): boolean => {
    if (!terrain || !open) return true;
    if (Math.hypot(x - open.cx, z - open.cz) + radius > open.from - EDGE) return false;
    const { x0, z0, nx, nz, cel } = terrain;
    const inside = EDGE + radius;
    return Math.min(x - x0, z - z0, x0 + (nx - 1) * cel - x, z0 + (nz - 1) * cel - z) > inside;
  };
  const search = (least: number, most: number, radius: number, tries = TRIES): ShowPlace | null => {
    for (let k = 0; k < tries; k++) {
      const a = r() * 6.283;
      const far = 0.2 * half + r() * (half + most);
      const [x, z] = [cx + far * Math.cos(a), cz + far * Math.sin(a)];
      if (!onLand(x, z, radius) || !room.isFree({ x, z }, radius)) continue;
      const found = road(x, z, most + radius);
      if (found.least < least + radius || found.least > most + radius) continue;
      return { x, y: floor(x, z), z, away: found.least, road: found.height };
    }
    return null;
  };
  return Object.assign(search, { road, onLand });
}
