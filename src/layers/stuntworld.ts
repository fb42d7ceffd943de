/**
 * What one sees around a stunt track. Every part claims its ground, in this order; then every part
 * builds, in the same order.
 */
import type * as THREE from 'three';
import type { Engine } from '../core/picture/engine';
import { placeArches } from '../stunt/show/arches';
import { planBalloons } from '../stunt/show/balloons';
import * as boards from '../stunt/show/boards';
import { planFestival } from '../stunt/show/festival';
import * as heavy from '../stunt/show/heavy';
import * as horizon from '../stunt/show/horizon';
import { planLakes } from '../stunt/show/lakes';
import { gk222StuntShow } from '../stunt/show/ledshow';
import * as living from '../stunt/show/living';
import { planFans, planParties } from '../stunt/show/parties';
import { planVillages } from '../stunt/show/villages';
import { s3Decor } from '../stunt/world/decor';
import { type StuntWorld, surveyStunt } from '../stunt/world/land/survey';
import { planBoulders, planDams } from '../stunt/world/land/wilds';
import * as parts from '../stunt/world/parts';
import type { CircuitDef, Landscape, Theme, TrackPath } from '../track/model/types';
import { buildWorld, type WorldPart } from '../world/build';
import { markFaraway } from '../world/faraway';
import { hasMosaics, joinCells } from '../world/mosaics';

/**
 * Fixes which parts a stunt track is built from and in what order; s3Wereld hands this list to
 * buildWorld together with surveyStunt, which supplies the StuntWorld that the parts work on.
 * Order carries the dependencies. The lakes are planned before the land is placed, and models,
 * crowds and structures are drawn after the parts that ask for them. The road is cleared after
 * those, while the airliner and the arches come later still, so the clearing doesn't meet them.
 * Joining cells and hiding from afar close the list, so that they find everything in place. A new
 * entry's position therefore decides what it may claim and who sees it.
 */
export const STUNT_WORLD_PARTS: readonly WorldPart<StuntWorld>[] = [
  { name: 'clear air', place: parts.clearAir },
  { name: 'stunt land', plan: parts.planLand },
  // Lakes shape the land.
  { name: 'stunt lakes', plan: planLakes },
  { name: 'stunt ground', core: true, place: parts.placeStuntLand },
  { name: 'stunt mountains', place: parts.placeMountains },
  { name: 'stunt road', core: true, place: parts.placeTrack },

  // The show takes its ground before all others.
  { name: 'stunt devils', plan: living.planDevils },
  { name: 'stunt show', off: 'geen222=1', plan: gk222StuntShow },
  { name: 'stunt parties', plan: planParties },
  { name: 'stunt fans', plan: planFans },
  { name: 'stunt TV masts', plan: living.planTvMasts },
  { name: 'stunt live masts', plan: living.planLiveMasts },
  { name: 'stunt live television', place: living.stuntTelevision },
  { name: 'stunt moments', place: living.placeMoments },
  { name: 'stunt festival', off: 'v194', plan: planFestival },
  { name: 'table mountains', plan: horizon.planMesas },
  { name: 'stunt skyline', plan: horizon.planStuntSkyline },
  { name: 'ferris wheel', plan: horizon.planWheel },
  { name: 'sea of clouds', plan: horizon.planClouds },
  { name: 'truck balloons', plan: planBalloons },
  { name: 'giant screens', plan: boards.gk214Schermen },
  { name: 'stunt monument', plan: heavy.planMonument },
  { name: 'containers', plan: heavy.planContainers },
  { name: 'billboards', plan: boards.planBillboards },
  { name: 'tyre towers', plan: heavy.planTyres },
  { name: 'stunt cliffs', plan: boards.planCliffs },
  { name: 'rock clusters', plan: heavy.planRocks },
  { name: 'building sites', plan: boards.planSites },
  { name: 'stunt villages', plan: planVillages },

  { name: 'stunt decor', plan: s3Decor },
  { name: 'rocks on the dams', plan: planDams },
  { name: 'boulders', plan: planBoulders },
  { name: 'stunt woods', plan: parts.woods },
  // These draw what all parts have invited and built.
  { name: 'stunt models', place: parts.placeStuntModels },
  { name: 'stunt crowds', place: parts.placeStuntCrowds },
  { name: 'stunt structures', place: parts.placeStructures },
  { name: 'fewer shadows', place: parts.fewerShadows },

  { name: 'bend arrows', place: parts.placeArrows },
  // Looks at everything that stands by then.
  { name: 'clear road', place: parts.clearRoad },
  { name: 'stunt airliner', place: living.placeAirliner },
  // Over the road, on purpose.
  { name: 'stunt arches', place: placeArches },
  { name: 'joining cells', when: hasMosaics, place: joinCells },
  { name: 'hiding from afar', place: markFaraway },
];

/** Builds everything around a stunt track into the emptied race group. */
export const s3Wereld = (
  engine: Engine,
  groep: THREE.Object3D,
  path: TrackPath,
  def: CircuitDef,
  theme: Theme,
): Landscape => buildWorld(surveyStunt, STUNT_WORLD_PARTS, { engine, groep, path, def, theme });
