/*
 * Checks how the automatic quality level is kept, shown and carried over between visits.
 */
import { expect, it, vi } from 'vitest';
import { kwaliteit, saveStep } from '../../src/core/base/quality';
import { gk203Kies, QUALITY, QUALITY_IN_RACE } from '../../src/ui/settings/graphics';

it('"auto" keeps its step down until the player picks a level himself', () => {
  saveStep('laag');
  gk203Kies('auto');
  expect(kwaliteit()).toBe('laag');
  // Picking a level by hand drops the stored step, so the return to "auto" gives 'hoog' and no
  // longer 'laag'.
  gk203Kies('middel');
  gk203Kies('auto');
  expect(kwaliteit()).toBe('hoog');
});

it('names the level below "auto", in the pause only while it is the setting', () => {
  // The first option is "auto"; its small text names the level in force.
  const named = () => [QUALITY, QUALITY_IN_RACE].map(({ options }) => options()[0].klein);
  gk203Kies('laag');
  expect(named()).toEqual(['Laag', undefined]);
  gk203Kies('auto');
  expect(named()).toEqual(['Hoog', 'Hoog']);
});

it('a step down that an older reckoning stored is forgotten once', async () => {
  const kept = new Map([
    ['gt-autoq', 'laag'],
    ['gt-autoq-v107', '2'],
  ]);
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => kept.get(key) ?? null,
    setItem: (key: string, value: string) => kept.set(key, value),
    removeItem: (key: string) => kept.delete(key),
  });
  /** What the next visit begins with. */
  const visit = async (): Promise<typeof import('../../src/core/base/quality')> => {
    // Resetting the modules makes the import run again and read the stored values afresh, while
    // the map lives on between visits as storage does.
    vi.resetModules();
    return import('../../src/core/base/quality');
  };
  const first = await visit();
  expect(first.kwaliteit()).toBe('hoog');
  first.saveStep('middel');
  // The new step survives the second visit, which proves that the clearing happens once and not at
  // every start.
  expect((await visit()).kwaliteit()).toBe('middel');
  vi.unstubAllGlobals();
});
