import { defineConfig } from 'vitest/config';

export default defineConfig({
  test: {
    include: ['tests/**/*.test.ts'],
    testTimeout: 240000,
    hookTimeout: 240000,
    // A wait ends when the thing happens, however busy the machine is.
    expect: { poll: { timeout: 60000 } },
    // One browser at a time where 3D is drawn: without a graphics card that takes every core.
    fileParallelism: !process.argv.includes('tests/browser/drawn'),
  },
});
