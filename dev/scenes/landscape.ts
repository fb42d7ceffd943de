import { clamp, smooth01, type Vec3 } from '../../src/core/base/math';
import { rng } from '../../src/core/base/noise';
import { decorDichtheid, kwaliteit } from '../../src/core/base/quality';
import { voegBrokkenToe } from '../../src/core/picture/engine';
import type { MeshInstance } from '../../src/core/shapes/mesh';
import { bouwGrasVeld } from '../../src/track/land/grass';
import { groundFor } from '../../src/track/land/ground';
import { picturesReady } from '../../src/track/land/groundmaps';
import { bouwHorizon, maakHorizonMat } from '../../src/track/land/horizon';
import { maakNoorderlicht, maakSneeuwval } from '../../src/track/land/ice';
import { bouwTerrein, maakLandschap, setLandscape } from '../../src/track/land/landscape';
import { buildSea } from '../../src/track/land/water';
import { BIOOM } from '../../src/track/model/biomes';
import { circuitById } from '../../src/track/model/circuits';
import { buildPath } from '../../src/track/model/path';
import { themeFor } from '../../src/track/model/themes';
import type { Landscape, TrackPath } from '../../src/track/model/types';
import { bouwVangrail, buildTrackMesh } from '../../src/track/road/road';
import { aim, podium } from '../page/stage';

/**
 * A circuit in its land, with horizon, sea and grass but without trees and buildings. Query: id,
 * theme, kwaliteit, and the camera: at (m from the start line), hoogte (m above the road),
 * naast (m to the left), draai (degrees to the right), neer (degrees down), fov.
 * `kijk('at=300&hoogte=5')` in the page takes the next picture without building again.
 */
export default async function landscape(query: URLSearchParams): Promise<void> {
  const def = circuitById(query.get('id') ?? 'nurburgring');
  const p = podium(query, def.theme);
  const { engine, groep } = p;
  const theme = themeFor(query.get('theme') ?? def.theme);
  const biome = BIOOM[def.id] ?? 'bos';
  const path = buildPath(def);
  const L = maakLandschap(path, biome);
  setLandscape(L);
  const ground = groundFor(engine, L);
  voegBrokkenToe(engine, groep, bouwTerrein(L, theme), ground);
  const mountains = engine.mesh(bouwHorizon(L, theme), maakHorizonMat(theme));
  mountains.castShadow = false;
  groep.add(mountains);
  engine.camera.far = Math.max(3200, (L.horizonMax ?? 0) + L.rMax + 400);
  voegBrokkenToe(engine, groep, buildTrackMesh(path, theme), ground);
  voegBrokkenToe(engine, groep, bouwVangrail(path).rail, engine.material, true);
  for (const water of buildSea(L, theme)) groep.add(water);
  if (biome === 'ijs') {
    maakNoorderlicht(groep, L);
    if (kwaliteit() !== 'laag') maakSneeuwval(groep);
  }
  if (biome !== 'duin' && biome !== 'ijs') {
    bouwGrasVeld(groep, path, grassSpots(path, L), theme, biome);
  }
  await picturesReady();
  const kijk = (text: string) => aim(p, path, new URLSearchParams(text));
  Object.assign(window, { kijk, engine });
  kijk(query.toString());
}

/** Spots beside the road, denser near it, as a race strews them. */
function grassSpots(path: TrackPath, L: Landscape): MeshInstance[] {
  const r = rng(110);
  const target = 18000 * decorDichtheid() * clamp(path.totalLength / 2200, 1, 2.6);
  const places: MeshInstance[] = [];
  for (let k = 0; k < 8 * target && places.length < target; k++) {
    const x = L.minX - 420 + (L.maxX - L.minX + 840) * r();
    const z = L.minZ - 420 + (L.maxZ - L.minZ + 840) * r();
    const { y: land, d } = L.hoogte(x, z);
    const y = d < 16.1 ? L.idx(x, z).y - 0.04 : land;
    if (d < 7.6 || d > 46 || r() > 1 - 0.7 * smooth01(16, 46, d)) continue;
    if (L.zeeNiveau !== null && y < L.zeeNiveau + 1.6) continue;
    const tint: Vec3 = [0.85 + 0.3 * r(), 0.88 + 0.24 * r(), 0.85 + 0.25 * r()];
    places.push({ x, y, z, d, scale: 0.9 + 0.7 * r(), rot: 6.28 * r(), tint });
  }
  return places;
}
