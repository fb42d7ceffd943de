/** Rocks along the water line of a coast, and cliffs just above it. */

import { rng } from '../core/base/noise';
import { decorDichtheid } from '../core/base/quality';
import { gfx2Aan } from '../core/picture/photolayer';
import type { StandingModel } from './base/standing';
import type { World } from './base/types';
import { modelExists } from './models/merged';

/** How far beyond the circuit they are sought, and how near to a road none stands (m). */
const WINDOW = 420;
const CLEAR = 40;
/**
 * Upper bound on random throws, so a coast with few fitting spots ends with fewer models instead
 * of looping on.
 */
const TRIES = 6000;
/** On the highest density but one. */
const ROCKS = 14;
const CLIFFS = 24;
const ROCKS_APART = 70;

export function coastRocks({ L, def, room, common, floor }: World): undefined {
  const sea = L.zeeNiveau;
  if (sea === null || !gfx2Aan() || !modelExists('kustrots') || !modelExists('klif')) return;
  const r = rng(def.id.length * 31 + 7);
  const x0 = L.minX - WINDOW;
  const z0 = L.minZ - WINDOW;
  const density = decorDichtheid();
  const rocks: StandingModel[] = [];
  const cliffs: StandingModel[] = [];
  const most = [Math.round(ROCKS * density), Math.round(CLIFFS * density)];
  for (let k = 0; k < TRIES && (rocks.length < most[0] || cliffs.length < most[1]); k++) {
    const x = x0 + r() * (L.maxX + WINDOW - x0);
    const z = z0 + r() * (L.maxZ + WINDOW - z0);
    // The search reaches no farther than CLEAR because only a nearer road matters; every throw
    // that fails here still uses up one of TRIES.
    if (L.idx(x, z, CLEAR).d < CLEAR || !room.isFree({ x, z }, 8)) continue;
    const above = L.hoogte(x, z).y - sea;
    const alone = rocks.every((q) => Math.hypot(q.x - x, q.z - z) > ROCKS_APART);
    // Heights count from sea level, and the two bands overlap between 0.4 and 0.6 m. A point at
    // 0.5 m becomes a rock if there is still a rock to place and none within 70 m, and otherwise a
    // cliff.
    if (above > -1.2 && above < 0.6 && rocks.length < most[0] && alone) {
      const scale = 0.35 + r() * 0.3;
      // A rock's height follows the sea and not the ground beneath it, so all of them sit equally
      // deep in the water.
      rocks.push({ key: 'kustrots', x, y: sea - 0.8, z, scale, rot: r() * 6.28 });
    } else if (above > 0.4 && above < 4 && cliffs.length < most[1]) {
      const scale = 0.7 + r() * 0.8;
      const rot = r() * 6.28;
      const light = r();
      const tint: StandingModel['tint'] = [
        0.94 + 0.12 * light,
        0.94 + r() * 0.09,
        0.91 + r() * 0.09,
      ];
      cliffs.push({ key: 'klif', x, y: floor(x, z) - 0.15 * scale, z, scale, rot, tint });
    }
  }
  // Ground is claimed only after the loop, so `isFree` above knows nothing of this batch; `alone`
  // is what spaces the rocks. A rock of scale 0.5 takes a radius of 3.5 m.
  for (const rock of [...rocks, ...cliffs]) room.claim(rock, 7 * rock.scale);
  common.models.push(...rocks, ...cliffs);
}
