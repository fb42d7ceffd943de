/** The colour of boost flames. */
import * as THREE from 'three';

/** Of a car without a colour of its own. */
export const FLAME_COLOUR = '#ff8a2a';

/** What the player's car burns in; the player may have paid for it. */
export const playerFlame = new THREE.Color(FLAME_COLOUR);

export function setFlameColour(colour: THREE.ColorRepresentation): void {
  playerFlame.set(colour);
}
