import { expect, it } from 'vitest';
import { kwaliteit, saveStep } from '../../src/core/base/quality';
import { gk203Kies, QUALITY, QUALITY_IN_RACE } from '../../src/ui/settings/graphics';

it('"auto" keeps its step down until the player picks a level himself', () => {
  saveStep('laag');
  gk203Kies('auto');
  expect(kwaliteit()).toBe('laag');
  gk203Kies('middel');
  gk203Kies('auto');
  expect(kwaliteit()).toBe('hoog');
});

it('names the level below "auto", in the pause only while it is the setting', () => {
  const named = () => [QUALITY, QUALITY_IN_RACE].map(({ options }) => options()[0].klein);
  gk203Kies('laag');
  expect(named()).toEqual(['Laag', undefined]);
  gk203Kies('auto');
  expect(named()).toEqual(['Hoog', 'Hoog']);
});
