/** The ground of a circuit as it is drawn: land, far mountains, sea, and the road with its edges. */

import * as THREE from 'three';
import { kwaliteit } from '../core/base/quality';
import { LAND_ORDER, MOUNTAIN_ORDER, ROAD_ORDER } from '../core/picture/backdrop';
import { voegBrokkenToe } from '../core/picture/engine';
import { type MeshData, splitMesh } from '../core/shapes/mesh';
import { shareMaterial } from '../core/shapes/release';
import { groundFit, soilWithoutRoad } from '../track/land/ground';
import { bouwHorizon, maakHorizonMat } from '../track/land/horizon';
import { withoutSunken } from '../track/land/seabed';
import { buildSea } from '../track/land/water';
import { VERGE_END } from '../track/model/roadtables';
import { bouwVangrail } from '../track/road/road';
import { bouwRandlijnen, bouwVangnetten } from '../track/road/structures';
import type { World } from './base/types';
import { facesSea, hasSeaView } from './seaview';

/** From here on the folds and posts of the guardrail are thinner than a pixel (m). */
const RAIL_SIGHT = { laag: 130, middel: 190, hoog: 300, ultra: 300 } as const;
/** From here on one sees the plain road, where there is one (m). */
const ROAD_SIGHT = { laag: 140, middel: 300, hoog: Infinity, ultra: Infinity } as const;
/** It lies below the full road and is drawn after it. */
const FAR_ROAD_ORDER = (ROAD_ORDER + LAND_ORDER) / 2;
/** The least far plane of the camera, and how far it lies behind the mountains (m). */
const FAR = 3200;
const FAR_BEHIND = 400;

/** Adds ground in pieces that are drawn after what stands on them, each with a fitting material. */
function layGround(
  { engine, groep, soil, L }: World,
  m: MeshData,
  order: number,
  hideAt: boolean | number = false,
): void {
  const from = groep.children.length;
  voegBrokkenToe(engine, groep, m, soil, false, hideAt);
  for (const o of groep.children.slice(from)) {
    o.renderOrder = order;
    if (o instanceof THREE.Mesh) o.material = groundFit(soil, o.geometry, L.zeeNiveau);
  }
}

export function placeGround(w: World): void {
  const { engine } = w;
  layGround({ ...w, soil: soilWithoutRoad(w.soil) }, withoutSunken(w.land, w.L), LAND_ORDER);
  engine.camera.far = FAR;
  engine.camera.updateProjectionMatrix();
}

export function placeCatchNets(w: World): void {
  const { engine, groep, path, L } = w;
  const atQuay = (i: number, side: number): boolean => {
    const { x, z, right } = path.samples[i];
    const off = side * VERGE_END;
    return L.atQuay?.(x + right[0] * off, z + right[2] * off) ?? false;
  };
  bouwVangnetten(engine, groep, path, (i, side) =>
    hasSeaView(w) ? facesSea(w, i, side) : atQuay(i, side),
  );
}

export function placeHorizon({
  engine,
  groep,
  L,
  theme,
}: Pick<World, 'engine' | 'groep' | 'L' | 'theme'>): void {
  const horizon = withoutSunken(bouwHorizon(L, theme), L);
  const mat = maakHorizonMat(theme);
  // In parts that lie beside each other around the land: most are out of the picture.
  const side = (L.horizonMax ?? L.rMax) / (kwaliteit() === 'laag' ? 1 : 2);
  for (const part of splitMesh(horizon, side)) {
    const mountains = engine.mesh(part, mat);
    mountains.castShadow = false;
    mountains.receiveShadow = false;
    mountains.renderOrder = MOUNTAIN_ORDER;
    mountains.userData.brok = true;
    mountains.userData.zicht = Infinity;
    groep.add(mountains);
  }
  engine.camera.far = Math.max(FAR, (L.horizonMax ?? 0) + L.rMax + FAR_BEHIND);
  engine.camera.updateProjectionMatrix();
}

let oneSided: THREE.Material | undefined;
/** Of bridges beside their slab: from below one sees through it. */
const deckMaterial = (): THREE.Material =>
  (oneSided ??= shareMaterial(new THREE.MeshLambertMaterial({ vertexColors: true })));

export function placeRoad(w: World): void {
  const { _far: far, _deck: deck } = w.road;
  layGround(w, w.road, ROAD_ORDER, far ? ROAD_SIGHT[kwaliteit()] : true);
  if (far) layGround(w, far, FAR_ROAD_ORDER);
  if (deck) layGround({ ...w, soil: deckMaterial() }, deck, ROAD_ORDER);
}

export function placeGuardrail({ engine, groep, path, L, theme }: World): void {
  const { rail, far } = bouwVangrail(path, L.atQuay, theme.region?.rail);
  voegBrokkenToe(engine, groep, rail, engine.material, true, RAIL_SIGHT[kwaliteit()]);
  voegBrokkenToe(engine, groep, far, engine.material);
}

export const placeEdgeLines = ({ engine, groep, path, theme }: World): void =>
  bouwRandlijnen(engine, groep, path, theme);

export function placeSea({ groep, L, theme }: World): void {
  for (const water of buildSea(L, theme)) groep.add(water);
}
