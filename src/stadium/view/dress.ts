/** Everything of a race in the stadium that stands on its road or above it. */
import type * as THREE from 'three';
import { type Part, runPart } from '../../core/base/parts';
import type { RaceState } from '../../race/model/types';
import { runOf } from '../race/run';
import { STANDARD_COLOUR } from '../shapes/elements';
import { showGates } from './gates';
import { showGhost } from './ghost';
import { makeMoments } from './moments';
import { showObstacles } from './obstacles';
import { showIce, showPads } from './pads';
import { showCoins, showRings } from './treasures';
import { showWalls } from './walls';

const colourOf = ({ circuitDef: { kleur } }: RaceState): string => kleur ?? STANDARD_COLOUR;

/**
 * They run from top to bottom on one and the same group. Some are wrapped because they take
 * something else than race and group: rings and gates also want the track's colour, the walls its
 * path and its run.
 */
const PARTS: readonly Part<RaceState, THREE.Object3D>[] = [
  { name: 'pads', run: showPads },
  { name: 'ice', run: showIce },
  { name: 'obstacles', run: showObstacles },
  { name: 'coins', run: showCoins },
  { name: 'rings', run: (race, groep) => showRings(race, groep, colourOf(race)) },
  { name: 'checkpoints', run: (race, groep) => showGates(race, groep, colourOf(race)) },
  { name: 'side walls', run: (race, groep) => showWalls(race.path, runOf(race), groep) },
  { name: 'fireworks', run: (_, groep) => makeMoments(groep) },
  { name: 'ghost', run: showGhost },
];

/**
 * Meant for once per group: a second call would build the gates again and push their animation
 * onto `decorAnim` once more.
 */
export function dressStadium(race: RaceState, groep: THREE.Object3D): void {
  for (const part of PARTS) runPart(part, race, groep);
}
