/*
 * Puts pieces at four distances straight before a camera, draws them once and catches the matrices
 * that would go to the copies. From these it checks that near pieces are drawn smaller and far
 * ones aren't.
 */
import * as THREE from 'three';
import { expect, test } from 'vitest';
import { addPiece, drawParticles } from '../../src/items/view/particles';
import type { ItemStage } from '../../src/items/view/stage';

test.each(['scherf', 'brok'] as const)(
  'no "%s" fills the picture of a camera that drives through it',
  (kind) => {
    const camera = new THREE.PerspectiveCamera(60, 16 / 9);
    const sizes = new Map<number, number>();
    const add = (m: THREE.Matrix4): void => {
      // The camera stands at the origin, so the length of the place is the distance; rounding
      // undoes the small move of one short step.
      const place = new THREE.Vector3().setFromMatrixPosition(m);
      sizes.set(Math.round(place.length()), m.getMaxScaleOnAxis());
    };
    const stage = {
      copies: { scherf: { add }, brok: { add } },
      sprites: { n: 0 },
    } as unknown as ItemStage;
    for (const far of [1, 2, 3, 8]) addPiece(kind, [0, 0, -far], 0, { life: 2, s0: 1 });
    drawParticles(stage, camera, 0.001);
    // A piece of size 1 is 0.4 m wide, and the picture twice as wide as it is far.
    for (const [far, size] of sizes) expect((0.4 * size) / (2 * far)).toBeLessThan(0.08);
    // At 1 m the limit above allows a size below 0.4, while at 8 m nearly the full size must
    // remain. This also fails if nothing was drawn, when the loop above would have nothing to
    // check.
    expect(sizes.get(8)).toBeGreaterThan(0.8);
  },
);
