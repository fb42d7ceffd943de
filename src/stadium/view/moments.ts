/** How the picture answers what the player does in the stadium: fireworks, confetti, lit gates. */
import type * as THREE from 'three';
import type { RaceState } from '../../race/model/types';
import { makeBursts, s3Knal } from '../../stunt/view/bursts';
import { sampleAt } from '../../track/model/path';
import { type Confetti, gk218Confetti } from '../../world/living/confetti';
import type { StadiumMoment } from '../race/model';
import { flashStadiumGate } from './gates';

/** Orange fireworks mark a checkpoint. */
const CHECKPOINT = '#ff6600';

let confetti: Confetti | null = null;

export function makeMoments(groep: THREE.Object3D): void {
  makeBursts(groep);
  confetti = gk218Confetti(groep);
}

/**
 * So far along the road, and so much higher than elsewhere (m), the player sees fireworks whole and drives
 * under them. Right over his car they would fill the picture.
 */
const AHEAD = { along: 130, higher: 14 };

/** Two bursts over the road before the player: one in the colour of what he did, and a white one. */
function bang({ path, cars: [{ distance }] }: RaceState, colour: string): void {
  const { x, y, z } = sampleAt(path, distance + AHEAD.along);
  s3Knal({ p: [x, y + AHEAD.higher, z], u: [0, 1, 0] }, 2, [colour, '#ffffff']);
}

export function showStadiumMoment(moment: StadiumMoment, race: RaceState): void {
  if (moment.kind === 'bang') bang(race, moment.colour);
  if (moment.kind !== 'checkpoint') return;
  flashStadiumGate(moment.nr);
  bang(race, CHECKPOINT);
  const p = race.cars[0].group?.position;
  if (p) confetti?.(p.x, p.y + 8, p.z);
}
