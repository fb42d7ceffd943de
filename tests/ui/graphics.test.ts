import { expect, it } from 'vitest';
import { kwaliteit, saveStep } from '../../src/core/base/quality';
import { gk203Kies } from '../../src/ui/settings/graphics';

it('"auto" keeps its step down until the player picks a level himself', () => {
  saveStep('laag');
  gk203Kies('auto');
  expect(kwaliteit()).toBe('laag');
  gk203Kies('middel');
  gk203Kies('auto');
  expect(kwaliteit()).toBe('hoog');
});
