import { beforeEach } from 'vitest';
import { rng } from '../src/core/base/noise';

/** Races of a file's tests hang on no chance: each test begins with the same random numbers. */
export function fixChance(): void {
  beforeEach(() => {
    Math.random = rng(7);
  });
}
