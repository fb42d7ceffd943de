/** The parts of a stunt world, from the ground to the last fan; src/layers/ puts them in order. */
import * as THREE from 'three';
import { kwaliteit, type QualityLevel } from '../../core/quality';
import type { Build } from '../../world/base/types';
import { gk184Publiek } from '../../world/models/crowd';
import { drawModels } from '../../world/models/merged';
import { gk213Pijlen } from './arrows';
import { gk213DecorVrij } from './clearing';
import { CONCRETE_TILE } from './deck';
import { landMesh } from './landmesh';
import { glowing } from './materials';
import { mountainRing } from './mountains';
import { foto } from './photos';
import { Skin, tone } from './skin';
import type { StuntWorld } from './survey';
import { s3Terrein } from './terrain';
import { S3W } from './trackmesh';
import { planWoods } from './wilds';
import { drawTrees } from './woods';

declare module '../../track/types' {
  interface TrackPath {
    /** the drawn road of a stunt track */
    s3baanGroep?: THREE.Group;
  }
}

/** Side of the ground cells of what stands there (m). */
const CELL = { fine: 330, plain: 240 };
/** From so far on what stands on the ground isn't drawn (m). */
const SIGHT: Readonly<Record<QualityLevel, number>> = {
  laag: 240,
  middel: 560,
  hoog: 900,
  ultra: 1200,
};

/** The least far plane of the camera (m): it reaches the mountains from everywhere. */
const FAR = 3200;

/** Raises the hills and dams; without them everything stands on a plain. */
export function planLand(w: StuntWorld): undefined {
  const terrain = s3Terrein(w.track, w.land, w.box);
  w.terrain = terrain;
  w.track.grond = w.L.s3grond = terrain.hoogte;
}

export function placeLand({ engine, groep, land, terrain, box }: StuntWorld): void {
  const [cx, cz] = [(box.minX + box.maxX) / 2, (box.minZ + box.maxZ) / 2];
  const half = Math.max(box.maxX - box.minX, box.maxZ - box.minZ) / 2;
  groep.add(...landMesh(land, terrain, [cx, cz, half]).children);
  engine.camera.far = Math.max(engine.camera.far, FAR);
  engine.camera.updateProjectionMatrix();
}

export function placeMountains({ groep, land, track, terrain }: StuntWorld): void {
  if (terrain) groep.add(mountainRing(land, track, terrain));
}

export function placeTrack({ groep, path, track, accent, night, floor }: StuntWorld): void {
  const road = S3W.bouw(track, { kleur: accent, grondY: floor, nacht: night });
  path.s3baanGroep = road;
  groep.add(road);
}

export function woods(w: StuntWorld): Build {
  const trees = planWoods(w);
  return () => drawTrees(w.engine, w.groep, trees);
}

/** Everything that the parts invited, in a few draws per ground cell. */
export function placeModels({ groep, guests }: StuntWorld): void {
  const plain = kwaliteit() === 'laag';
  const list = plain ? guests.models.map((m) => ({ ...m, shadow: false })) : guests.models;
  for (const o of drawModels(list, plain ? CELL.plain : CELL.fine)) {
    // Who stands here was tested one by one; together they reach over the road.
    o.userData.gk213Laat = true;
    o.userData.zicht = SIGHT[kwaliteit()];
    groep.add(o);
  }
  if (guests.feet.length === 0) return;
  const skin = new Skin();
  const grey = tone('#d4d7dc', 0.1);
  for (const { x, z, turn, half, low, top } of guests.feet) {
    const [s, c] = [Math.sin(turn), Math.cos(turn)];
    const frame = { p: [x, 0, z], r: [c, 0, -s], u: [0, 1, 0], t: [s, 0, c] } as const;
    const middle = (top + low) / 2;
    skin.box(
      { p: [...frame.p], r: [...frame.r], u: [...frame.u], t: [...frame.t] },
      [0, middle, 0],
      [half[0], (top - low) / 2, half[1]],
      grey,
      0,
      CONCRETE_TILE,
    );
  }
  const o = new THREE.Mesh(skin.geometry(), glowing({ map: foto('beton'), roughness: 0.9 }));
  o.castShadow = o.receiveShadow = true;
  o.userData.gk213Laat = true;
  groep.add(o);
}

export function placeCrowds({ groep, guests }: StuntWorld): void {
  for (const cheer of [true, false]) {
    const crowd = gk184Publiek(groep, cheer ? guests.cheering : guests.standing, cheer);
    crowd.userData.gk213Laat = true;
  }
}

export function placeArrows({ path, track }: StuntWorld): void {
  if (path.s3baanGroep) gk213Pijlen(path.s3baanGroep, track);
}

export const clearRoad = ({ groep, path, track }: StuntWorld): void =>
  void gk213DecorVrij(groep, track, path.s3baanGroep);
