import { defineConfig } from 'vitest/config';

export default defineConfig({
  test: {
    include: ['tests/**/*.test.ts'],
    testTimeout: 240000,
    hookTimeout: 240000,
    // One browser at a time: a picture drawn without a graphics card takes every core.
    fileParallelism: !process.argv.includes('tests/browser'),
  },
});
