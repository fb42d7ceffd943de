import { defineConfig } from 'vite';

export default defineConfig({
  // Relative addresses, so that the built page works in any folder.
  base: './',
  build: {
    target: 'es2022',
    chunkSizeWarningLimit: 1500,
    rolldownOptions: {
      output: {
        // The renderer changes rarely: browsers keep it when the game changes.
        codeSplitting: { groups: [{ name: 'three', test: /node_modules[\\/]three/ }] },
      },
    },
  },
});
