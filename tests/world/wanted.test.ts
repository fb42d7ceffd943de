/*
 * Checks that worldModels asks for models of the expected group at a given quality level. The
 * mocked loader fetches nothing and only notes the keys in a shared set, whose groups are then
 * looked up in MODEL_INDEX.
 */
import { expect, test, vi } from 'vitest';
import { keuze, type QualityLevel } from '../../src/core/base/settings';
import { MODEL_INDEX } from '../../src/data/models';
import { worldModels } from '../../src/world/wanted';

/**
 * Hoisted, since vi.mock moves above the imports and its factory needs this set.
 */
const asked = vi.hoisted(() => new Set<string>());
vi.mock('../../src/world/models/library', async (original) => ({
  ...(await original<object>()),
  fetchModels: async (keys: Iterable<string>) => {
    for (const key of keys) asked.add(key);
  },
}));

test.each<[QualityLevel, string, string, string]>([
  ['laag', 'stad-rio', 'stad', 'people'],
  ['laag', 'gp-monza', 'bos', 'people'],
  ['middel', 'stad-ny', 'stad', 'people'],
  ['laag', 'stad-ny', 'stad', 'vehicles'],
])('on "%s" %s (%s) has the models of its %s', async (level, id, bioom, group) => {
  keuze.kwaliteit = level;
  // The set outlives a case: keys of the one before could let this one pass.
  asked.clear();
  await worldModels(id, bioom);
  expect([...asked].map((key) => MODEL_INDEX.get(key)?.group)).toContain(group);
});
