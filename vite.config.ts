import { defineConfig, loadEnv } from 'vite';
import { pinDigest } from './src/career/pin.ts';

export default defineConfig(({ mode }) => {
  const { VITE_ADMIN_PIN = '' } = loadEnv(mode, import.meta.dirname);
  return {
    // Relative addresses, so that the built page works in any folder.
    base: './',
    define: {
      // Only a digest of the PIN gets into the page.
      __PIN_DIGEST__: JSON.stringify(VITE_ADMIN_PIN && pinDigest(VITE_ADMIN_PIN)),
      'import.meta.env.VITE_ADMIN_PIN': '""',
    },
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
  };
});
