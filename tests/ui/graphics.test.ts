import { expect, it } from 'vitest';
import { kwaliteit, saveStep } from '../../src/core/quality';
import { gk203Kies } from '../../src/ui/graphics';

it('"auto" keeps its step down until the player picks a level himself', () => {
  saveStep('laag');
  gk203Kies('auto');
  expect(kwaliteit()).toBe('laag');
  gk203Kies('middel');
  gk203Kies('auto');
  expect(kwaliteit()).toBe('hoog');
});
