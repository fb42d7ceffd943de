/** The parts of a stunt world, from the ground to the last fan; src/layers/ puts them in order. */
import * as THREE from 'three';
import type { Vec3 } from '../../core/base/math';
import { kwaliteit, type QualityLevel } from '../../core/base/quality';
import { hasLowSun } from '../../track/land/regions';
import type { StandingModel } from '../../world/base/standing';
import type { Build } from '../../world/base/types';
import { showCrowd } from '../../world/models/crowd';
import { drawModels, modelExists } from '../../world/models/merged';
import { hasMosaics } from '../../world/mosaics';
import { gk213DecorVrij } from './clearing';
import { landMesh } from './land/landmesh';
import { lavaUniforms } from './land/lava';
import { mountainRing } from './land/mountains';
import { type Foot, measure, type StuntWorld } from './land/survey';
import { s3Terrein } from './land/terrain';
import { planWoods } from './land/wilds';
import { drawTrees } from './land/woods';
import { gk213Pijlen } from './road/arrows';
import { CONCRETE_TILE } from './road/deck';
import { changeWithDistance, joinWithDistance } from './road/distance';
import { S3W } from './road/trackmesh';
import { glowing } from './surfaces/materials';
import { foto } from './surfaces/photos';
import { Skin, tone } from './surfaces/skin';
import { upright } from './surfaces/structures';

declare module '../../track/model/types' {
  interface TrackPath {
    /** the drawn road of a stunt track */
    s3baanGroep?: THREE.Group;
  }
}

/** What is lower than this is a few pixels high from afar (m). */
const LOW = 4.5;
/**
 * Side of the ground cells of what stands there, and from how far on it isn't drawn (m): low things
 * and high ones.
 */
const STANDING: Readonly<
  Record<QualityLevel, readonly (readonly [cell: number, sight: number])[]>
> = {
  laag: [
    [160, 70],
    [160, 200],
  ],
  middel: [
    [160, 140],
    [330, 560],
  ],
  hoog: [
    [160, 210],
    [330, 1200],
  ],
  ultra: [
    [160, 260],
    [330, 1600],
  ],
};

/** The least far plane of the camera (m): it reaches the mountains from everywhere. */
const FAR = 3200;

/** Around a track so large one sees far (m); the haze of a night and the smoke of hell stay. */
const CLEAR = { near: 380, far: 3000 };

export function clearAir({ engine, thema }: Pick<StuntWorld, 'engine' | 'thema'>): void {
  const { fog } = engine.scene;
  if (!(fog instanceof THREE.Fog) || thema === 'nacht' || thema === 'hel') return;
  fog.near = Math.max(fog.near, CLEAR.near);
  fog.far = Math.max(fog.far, CLEAR.far);
}

/** Raises the hills and dams; without them everything stands on a plain. */
export function planLand(w: StuntWorld): undefined {
  const terrain = s3Terrein(w.track, w.land, w.box);
  w.terrain = terrain;
  w.track.grond = w.L.s3grond = terrain.hoogte;
}

export function placeStuntLand(w: StuntWorld): void {
  const { engine, groep, land, terrain, box } = w;
  const [cx, cz] = [(box.minX + box.maxX) / 2, (box.minZ + box.maxZ) / 2];
  const half = Math.max(box.maxX - box.minX, box.maxZ - box.minZ) / 2;
  const lava = land.lava && terrain ? lavaUniforms(terrain, w) : null;
  const { around, pieces } = landMesh(land, terrain, [cx, cz, half], lava);
  groep.add(around, ...pieces.flatMap(({ near, far }) => [...near, far]));
  // Seen through the haze up to the mountains.
  if (hasMosaics()) joinWithDistance(pieces, Infinity);
  else changeWithDistance(engine, pieces, Infinity);
  engine.camera.far = Math.max(engine.camera.far, FAR);
  engine.camera.updateProjectionMatrix();
}

export function placeMountains({ groep, land, track, terrain }: StuntWorld): void {
  if (terrain) groep.add(mountainRing(land, track, terrain));
}

export function placeTrack(w: StuntWorld): void {
  const { engine, groep, path, track, accent, night, floor } = w;
  const road = S3W.bouw(track, {
    kleur: accent,
    grondY: floor,
    nacht: night,
    lowSun: hasLowSun(w.theme),
    engine,
  });
  path.s3baanGroep = road;
  groep.add(road);
}

export function woods(w: StuntWorld): Build {
  const trees = planWoods(w);
  const keys = [...new Set([...w.land.woods, ...w.land.grove])].filter(modelExists);
  return () => drawTrees(w.engine, w.groep, keys, trees);
}

/** Everything that the parts invited, in a few draws per ground cell. */
export function placeStuntModels({ groep, guests }: StuntWorld): void {
  const low: StandingModel[] = [];
  const high: StandingModel[] = [];
  for (const m of guests.models) {
    const isLow = measure(m).height < LOW;
    (isLow ? low : high).push(kwaliteit() === 'laag' ? { ...m, shadow: false } : m);
  }
  for (const [k, list] of [low, high].entries()) {
    const [cell, sight] = STANDING[kwaliteit()][k];
    for (const o of drawModels(list, cell)) {
      // Who stands here was tested one by one; together they reach over the road.
      o.userData.gk213Laat = true;
      o.userData.zicht = sight;
      groep.add(o);
    }
  }
  placeFeet(groep, guests.feet);
}

/** From so high on a block has ribs, as the road's pillars have: so far apart, and so deep (m). */
const RIBBED = 2.5;
const RIBS = { apart: 5, wide: 0.45, deep: 0.3 };
/** A beam goes around it every so many metres. */
const BEAMS = 9;

/** Concrete under stands, and the pillars of what hangs at the height of the road. */
function placeFeet(groep: THREE.Object3D, feet: readonly Foot[]): void {
  if (feet.length === 0) return;
  const skin = new Skin();
  const [grey, rib] = [tone('#d4d7dc', 0.1), tone('#b4b8c0', 0.12)];
  for (const { x, z, turn, half, low, top } of feet) {
    const frame = upright({ x, y: 0, z, rot: turn });
    const [wide, deep] = half;
    const box = (middle: Vec3, size: Vec3, look = rib): void =>
      skin.box(frame, middle, size, look, 0, CONCRETE_TILE);
    box([0, (top + low) / 2, 0], [wide, (top - low) / 2, deep], grey);
    if (top - low < RIBBED) continue;
    const { apart, wide: half2, deep: out } = RIBS;
    for (let y = top - 0.35; y > low; y -= BEAMS)
      box([0, y, 0], [wide + 1.3 * out, 0.35, deep + 1.3 * out]);
    if (wide < 2) continue;
    const along = Math.max(1, Math.round((2 * wide) / apart));
    for (let k = 0; k <= along; k++) {
      const aside = (wide - half2) * ((2 * k) / along - 1);
      box([aside, (top + low) / 2, 0], [half2, (top - low) / 2, deep + out]);
    }
    box([0, (top + low) / 2, 0], [wide + out, (top - low) / 2, half2]);
  }
  const o = new THREE.Mesh(skin.geometry(), glowing({ map: foto('beton'), roughness: 0.9 }));
  o.castShadow = o.receiveShadow = true;
  o.userData.gk213Laat = true;
  groep.add(o);
}

export function placeStuntCrowds({ groep, guests }: StuntWorld): void {
  const { cheering, standing, stands } = guests;
  showCrowd(groep, cheering, standing, stands).userData.gk213Laat = true;
}

export const placeStructures = ({ groep, structures }: StuntWorld): void => structures.place(groep);

/** On "laag", where each shadow is a draw more, only the road and the trucks throw any. */
export function fewerShadows({ groep, path }: StuntWorld): void {
  if (kwaliteit() !== 'laag') return;
  for (const part of groep.children)
    if (part !== path.s3baanGroep)
      part.traverse((o) => {
        o.castShadow = false;
      });
}

export function placeArrows({ path, track }: StuntWorld): void {
  if (path.s3baanGroep) gk213Pijlen(path.s3baanGroep, track);
}

export const clearRoad = ({ groep, path, track }: StuntWorld): void =>
  void gk213DecorVrij(groep, track, path.s3baanGroep);
