/*
 * Checks that a field and whatever else claims ground keep out of each other, whichever comes
 * first.
 */
import { expect, it } from 'vitest';
import { makeRoom } from '../../src/world/base/room';
import { claimField, isFreeFor, pointOf } from '../../src/world/nature/fields';

const field = { x: 10, z: -40, lw: 50, lh: 18, hk: 0.7 };
const shares = Array.from({ length: 41 }, (_, k) => k / 20 - 1);
const places = shares.flatMap((u) => shares.map((v) => pointOf(field, u, v)));

it('nothing finds room in a field, and no field lies around what stands there', () => {
  const room = makeRoom();
  claimField(room, field);
  expect(places.filter(([x, z]) => room.isFree({ x, z }))).toEqual([]);
  // Of the 1681 places, 18 spread over the field are tried, each as the only claim in a new room.
  for (const [x, z] of places.filter((_, k) => k % 97 === 0)) {
    const taken = makeRoom();
    taken.claim({ x, z }, 0.5);
    expect(isFreeFor(taken, field)).toBe(false);
  }
});
