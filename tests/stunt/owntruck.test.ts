/*
 * Checks the factors that the player's own truck brings to a stunt race, first without one, then
 * bought, then fully tuned. Possessions and tuning are shared state, so both are emptied after a
 * test.
 */
import { afterEach, expect, it } from 'vitest';
import { C } from '../../src/career/career';
import { tnZetAlles } from '../../src/career/tuning';
import { cosBezit } from '../../src/career/wallet';
import { ownTruckFactors } from '../../src/stunt/race/owntruck';

afterEach(() => {
  cosBezit.clear();
  C().tuning = {};
});

it("the player's own monster truck is never worse than the standard one, and tuning has its limits", () => {
  expect(ownTruckFactors()).toBeNull();
  cosBezit.add('auto:divez');
  // An untuned truck of one's own gets exactly the standard factors, all 1.
  expect(ownTruckFactors()).toMatchObject({ top: 1, acc: 1, grip: 1, rem: 1, nitro: 1 });
  tnZetAlles(true);
  const tuned = ownTruckFactors();
  expect(tuned?.top).toBeGreaterThan(1.05);
  expect(tuned?.top).toBeLessThanOrEqual(1.12);
  expect(tuned?.acc).toBeLessThanOrEqual(1.3);
  expect(tuned?.nitro).toBeGreaterThan(1);
});
