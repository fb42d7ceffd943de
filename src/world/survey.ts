/**
 * Lays out the ground of a circuit before anything stands on it: the landscape, the shapes of land
 * and road, and what the parts of its world share. Nothing is drawn here.
 */

import { layerOn } from '../core/base/address';
import { rng } from '../core/base/noise';
import { groundFor } from '../track/land/ground';
import { natuurMat } from '../track/land/groundmaterials';
import { bouwTerrein, maakLandschap, setLandscape } from '../track/land/landscape';
import { BIOOM } from '../track/model/biomes';
import { buildTrackMesh } from '../track/road/road';
import { isDusk } from './base/light';
import { makeRoom } from './base/room';
import { findSamples } from './base/samples';
import { makePlacer, makeScatter } from './base/scatter';
import { makeFloor } from './base/surface';
import type { Common, World, WorldRequest } from './base/types';
import { woodsOf } from './nature/woods';
import { findPitSpot } from './trackside/pitspot';

/** What several parts of a world add to. */
export const nothingYet = (): Common => ({
  boards: [[], [], []],
  crowds: [[], [], []],
  shadows: [],
  screens: [],
  billboards: [],
  fences: [],
  flags: [[], []],
  models: [],
  walls: [],
  fixed: {},
  people: { cheering: [], standing: [], stands: [] },
});

export function surveyCircuit(ask: WorldRequest): World {
  const { engine, groep, path, def, theme } = ask;
  const bioom = BIOOM[def.id] ?? 'bos';
  const L = maakLandschap(path, bioom);
  setLandscape(L);
  // The road lies on the land that is drawn: its heights are set by now.
  const land = bouwTerrein(L, theme);
  const road = buildTrackMesh(path, theme);
  const floor = makeFloor(L, road);
  L.floor = floor;
  L.pitPlek = findPitSpot(path, L.idx);
  const r = rng(path.id.length * 97 + 13);
  const near = findSamples(path.samples);
  const common = nothingYet();
  return {
    ...ask,
    bioom,
    L,
    land,
    road,
    soil: groundFor(engine, L),
    floor,
    near,
    room: makeRoom(),
    common,
    r,
    strooi: makeScatter(L, path, L.pitPlek, floor, r),
    zet: makePlacer(engine, groep, near, natuurMat, isDusk(theme), common.models),
    woods: layerOn('v190') ? woodsOf(def, bioom, path, L) : null,
  };
}
