import { beforeAll, describe, expect, test, vi } from 'vitest';
import { stad2Registreer } from '../../../src/city/circuits';
import { keuze, type QualityLevel } from '../../../src/core/base/settings';
import { CIRCUITS } from '../../../src/track/model/circuits';
import type { TrackKind } from '../../../src/track/model/types';
import { replaceCopies } from '../../../src/world/base/scatter';
import type { World } from '../../../src/world/base/types';
import { boulders, trees } from '../../../src/world/models/swaps';
import { fetchTreePicture } from '../../../src/world/nature/treeatlas';
import { addAllModels, bareEngine, bouw } from '../fixture';
import type { Check } from './check';
import { MODELS } from './models';
import { NATURE } from './nature';
import { ROAD } from './road';
import { SIGHTS } from './sights';

stad2Registreer();

const CHECKS: readonly Check[] = [...ROAD, ...NATURE, ...MODELS, ...SIGHTS];

/** Everything that a race fetches before its world is built. */
async function fetchAll(): Promise<void> {
  addAllModels();
  replaceCopies.extend('boulders', boulders);
  replaceCopies.extend('trees', trees);
  bareEngine();
  keuze.kwaliteit = 'hoog';
  await fetchTreePicture();
}

/**
 * Builds each world of these kinds once on a level, for all checks that look at it. On "hoog" models
 * and pictures have come; on lower levels none has, and everything is drawn by code.
 */
export function checkWorlds(level: QualityLevel, ...kinds: TrackKind[]): void {
  if (level === 'hoog') beforeAll(fetchAll);
  // One at a time is kept.
  let w: World;
  for (const { id, soort = 'straat' } of CIRCUITS) {
    const checks = CHECKS.filter(
      (check) => check.level === level && (check.of?.includes(id) ?? true),
    );
    if (!kinds.includes(soort) || checks.length === 0) continue;
    describe(`${id} on ${level}`, () => {
      beforeAll(() => {
        const warn = vi.spyOn(console, 'warn');
        w = bouw(id, level);
        w.groep.updateMatrixWorld(true);
        expect(warn.mock.calls).toEqual([]);
        warn.mockRestore();
      });
      for (const { name, look } of checks) test(name, () => look(w));
    });
  }
}
