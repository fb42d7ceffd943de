import { defineConfig } from 'vitest/config';

export default defineConfig({
  test: {
    include: ['tests/**/*.test.ts'],
    testTimeout: 60000,
    hookTimeout: 120000,
    // One browser at a time: a picture drawn without a graphics card takes every core.
    fileParallelism: !process.argv.includes('tests/browser'),
  },
});
