/**
 * What one sees around a stunt track. Every part claims its ground, in this order; then every part
 * builds, in the same order.
 */
import type * as THREE from 'three';
import type { Engine } from '../core/picture/engine';
import { s3Decor } from '../stunt/world/decor';
import * as parts from '../stunt/world/parts';
import { type StuntWorld, surveyStunt } from '../stunt/world/survey';
import { planBoulders, planDams } from '../stunt/world/wilds';
import type { CircuitDef, Landscape, Theme, TrackPath } from '../track/model/types';
import { buildWorld, type WorldPart } from '../world/build';
import { markFaraway } from '../world/faraway';

export const STUNT_WORLD_PARTS: readonly WorldPart<StuntWorld>[] = [
  { name: 'stunt land', plan: parts.planLand },
  { name: 'stunt ground', core: true, place: parts.placeLand },
  { name: 'stunt mountains', place: parts.placeMountains },
  { name: 'stunt road', core: true, place: parts.placeTrack },

  { name: 'stunt decor', plan: s3Decor },
  { name: 'rocks on the dams', plan: planDams },
  { name: 'boulders', plan: planBoulders },
  { name: 'stunt woods', plan: parts.woods },
  // These two draw what all parts have invited.
  { name: 'stunt models', place: parts.placeModels },
  { name: 'stunt crowds', place: parts.placeCrowds },

  { name: 'bend arrows', place: parts.placeArrows },
  // These two look at everything that stands by then.
  { name: 'clear road', place: parts.clearRoad },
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
