/** How the picture answers what the player does in the stadium: fireworks, confetti, lit gates. */
import type * as THREE from 'three';
import type { RaceState } from '../../race/model/types';
import { makeBursts, s3Knal } from '../../stunt/view/bursts';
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

const above = { p: [0, 0, 0], u: [0, 1, 0] } satisfies Parameters<typeof s3Knal>[0];

/** Two bursts over the player's car: one in the colour of what he did, and a white one. */
function bang({ cars: [{ group }] }: RaceState, colour: string): void {
  if (!group) return;
  above.p = group.position.toArray();
  s3Knal(above, 2, [colour, '#ffffff']);
}

export function showStadiumMoment(moment: StadiumMoment, race: RaceState): void {
  if (moment.kind === 'bang') bang(race, moment.colour);
  if (moment.kind !== 'checkpoint') return;
  flashStadiumGate(moment.nr);
  bang(race, CHECKPOINT);
  const p = race.cars[0].group?.position;
  if (p) confetti?.(p.x, p.y + 8, p.z);
}
