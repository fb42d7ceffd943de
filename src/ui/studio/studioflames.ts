/** The boost flames behind the car in the show room, while the player chooses their colour. */
import * as THREE from 'three';
import { cosItem } from '../../career/cosmetics';
import type { Vec3 } from '../../core/base/math';
import type { CosmeticChoice } from '../../core/base/settings';
import { ownValue } from '../../core/base/storage';
import { zachteGloed } from '../../core/shapes/canvas';
import { shareMaterial } from '../../core/shapes/release';

/** Glows in one flame, from the pipe outward, and the glow around the pipe itself. */
const PUFFS = 10;
const LENGTH = 1.1;

/** Where the flames of a car come out whose exhausts aren't known: to the sides, and height (m). */
const NO_EXHAUSTS: Readonly<Record<string, readonly [x: number, y: number]>> = {
  formule: [0.09, 0.5],
  divez: [0.6, 1.1],
};
const ELSEWHERE: readonly [x: number, y: number] = [0.42, 0.33];

interface Puff {
  material: THREE.SpriteMaterial;
  strength: number;
}

export interface StudioFlames {
  group: THREE.Group;
  puffs: Puff[];
}

export function makeFlames(): StudioFlames {
  const group = new THREE.Group();
  group.visible = false;
  const puffs = Array.from(
    { length: PUFFS + 1 },
    (_, k): Puff => ({
      material: shareMaterial(
        new THREE.SpriteMaterial({
          map: zachteGloed(),
          transparent: true,
          blending: THREE.AdditiveBlending,
          depthWrite: false,
          toneMapped: false,
        }),
      ),
      strength: k === PUFFS ? 0.8 : 1 - 0.5 * (k / PUFFS),
    }),
  );
  return { group, puffs };
}

function elsewhere(type: string, rear: number): readonly Vec3[] {
  const [x, y] = ownValue(NO_EXHAUSTS, type) ?? ELSEWHERE;
  return [-x, x].map((side): Vec3 => [side, y, rear]);
}

/** Puts the flames behind a car, in the colour that was chosen. */
export function placeFlames(
  { group, puffs }: StudioFlames,
  type: string,
  cos: CosmeticChoice,
  { pipes, rear, up }: { pipes?: readonly Vec3[]; rear: number; up: number },
): void {
  const colour = new THREE.Color(cosItem('vlam', cos.vlam).kleur ?? '#ff8a2a');
  const white = new THREE.Color(1, 0.97, 0.85);
  group.clear();
  group.position.y = up;
  const ends = pipes ?? elsewhere(type, rear);
  puffs.forEach(({ material }, k) => {
    const u = k / PUFFS;
    if (k === PUFFS) material.color.copy(colour).multiplyScalar(1.6);
    else
      material.color
        .lerpColors(white, colour, Math.min(1, 0.15 + 2.6 * u))
        .multiplyScalar(1.5 - 0.6 * u);
    for (const [x, y, z] of ends) {
      const glow = new THREE.Sprite(material);
      // Over the turntable, which is see-through itself.
      glow.renderOrder = 5;
      glow.scale.setScalar(k === PUFFS ? 0.55 : 0.3 * (1 - 0.55 * u) + 0.08);
      glow.position.set(x, y, z - 0.03 - (k === PUFFS ? 0 : LENGTH * u));
      group.add(glow);
    }
  });
}

/** Lets them flicker; `share` is how far they have come up, 0..1. */
export function burn({ group, puffs }: StudioFlames, share: number, t: number): void {
  group.visible = share > 0.01;
  if (!group.visible) return;
  const flicker = 0.75 + 0.25 * Math.sin(40 * t) * Math.sin(23 * t);
  for (const { material, strength } of puffs) {
    material.opacity = share * strength * (0.7 + 0.3 * flicker);
  }
}
