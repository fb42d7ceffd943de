/** The ground of a circuit as it is drawn: land, far mountains, sea, and the road with its edges. */

import { voegBrokkenToe } from '../core/engine';
import { splitMesh } from '../core/mesh';
import { bouwHorizon, maakHorizonMat } from '../track/horizon';
import { bouwVangrail } from '../track/road';
import { bouwRandlijnen, bouwVangnetten } from '../track/structures';
import { buildSea } from '../track/water';
import type { World } from './base/types';

/** From here on the posts of the guardrail are thinner than a pixel (m). */
const POST_SIGHT = 300;
/** The least far plane of the camera, and how far it lies behind the mountains (m). */
const FAR = 3200;
const FAR_BEHIND = 400;

export function placeGround({ engine, groep, land, soil }: World): void {
  voegBrokkenToe(engine, groep, land, soil);
  engine.camera.far = FAR;
  engine.camera.updateProjectionMatrix();
}

export const placeCatchNets = ({ engine, groep, path }: World): void =>
  bouwVangnetten(engine, groep, path);

export function placeHorizon({ engine, groep, L, theme }: World): void {
  const horizon = bouwHorizon(L, theme);
  const mat = maakHorizonMat(theme);
  // In a few large parts, since most of the ring lies behind the player.
  for (const part of splitMesh(horizon, L.horizonMax ?? L.rMax)) {
    const mountains = engine.mesh(part, mat);
    mountains.castShadow = false;
    mountains.receiveShadow = false;
    groep.add(mountains);
  }
  engine.camera.far = Math.max(FAR, (L.horizonMax ?? 0) + L.rMax + FAR_BEHIND);
  engine.camera.updateProjectionMatrix();
}

export const placeRoad = ({ engine, groep, road, soil }: World): void =>
  voegBrokkenToe(engine, groep, road, soil, false, true);

export function placeGuardrail({ engine, groep, path }: World): void {
  const { rail, posts } = bouwVangrail(path);
  voegBrokkenToe(engine, groep, rail, engine.material, true, true);
  voegBrokkenToe(engine, groep, posts, engine.material, true, POST_SIGHT);
}

export const placeEdgeLines = ({ engine, groep, path, theme }: World): void =>
  bouwRandlijnen(engine, groep, path, theme);

export function placeSea({ groep, L }: World): void {
  const sea = buildSea(L);
  if (sea) groep.add(sea);
}
