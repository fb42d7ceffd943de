/** Rocks in the cliffs below a coast road, and in the surf at their foot. */

import type { Vec3 } from '../../core/base/math';
import { rng } from '../../core/base/noise';
import { gfx2Aan } from '../../core/picture/photolayer';
import { beside } from '../base/beside';
import type { World } from '../base/types';
import { modelExists } from '../models/merged';

/** Where water this far from the middle of the road makes a coast (m), at least so deep. */
const OUT = 70;
const DEEP = 1.5;
/** One place in so many samples is looked at. */
const EVERY = 5;
/** From the middle of the road: where the cliff falls, and where the surf is (m, and up to so much more). */
const FACE = [35, 7] as const;
const SURF = [54, 16] as const;
/** A road lower over the sea runs along a beach (m). */
const CLIFF = 8;
/** Height of a rock of scale 1, and the circles of ground it takes: how far apart, and their radius (m). */
const ROCK = 9;
const ROOM = { apart: 4.5, radius: 5 };
const SURF_SHARE = 0.4;

export function cliffs(w: World): undefined {
  const { path, L, room, common, floor } = w;
  const sea = L.zeeNiveau;
  if (sea === null || !gfx2Aan() || !modelExists('klif') || !modelExists('kustrots')) return;
  const r = rng(path.samples.length);
  for (let i = 0; i < path.samples.length; i += EVERY) {
    for (const side of [1, -1] as const) {
      const d = 4 * i + 8 * r();
      const far = beside(w, d, side, OUT, '+z');
      const [a, b, c, e] = [r(), r(), r(), r()];
      if (L.hoogte(far.x, far.z).y > sea - DEEP) continue;
      const high = path.samples[i].y - sea;
      const tint = (light: number): Vec3 => [light, 0.97 * light, 0.93 * light];
      if (high > CLIFF) {
        const spot = beside(w, d, side, FACE[0] + a * FACE[1], '-z');
        spot.rot += b - 0.5;
        const y = Math.max(sea - 1, floor(spot.x, spot.z) - 4);
        // Below the road, so that the sea stays in sight.
        const scale = Math.min(1 + 1.2 * c, (path.samples[i].y - 1.5 - y) / ROCK);
        const [along, radius] = [ROOM.apart * scale, ROOM.radius * scale];
        const { x, z, rot } = spot;
        const ground = [-along, 0, along].map((o) => ({
          x: x + Math.cos(rot) * o,
          z: z - Math.sin(rot) * o,
        }));
        if (scale > 0.4 && ground.every((p) => room.isOpen(p, radius))) {
          common.models.push({ ...spot, key: 'klif', y, scale, tint: tint(0.9 + 0.2 * e) });
          for (const p of ground) room.claim(p, radius, 'slight');
        }
      }
      if (e > SURF_SHARE) continue;
      const spot = beside(w, d, side, SURF[0] + b * SURF[1], '+z');
      spot.rot += 6.28 * a;
      if (L.idx(spot.x, spot.z, 60).d < SURF[0] - 4) continue;
      common.models.push({ ...spot, key: 'kustrots', y: sea - 0.8, scale: 0.3 + 0.5 * c });
    }
  }
}
