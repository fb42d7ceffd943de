import { defineConfig, loadEnv, type Plugin } from 'vite';
import { OLDEST } from './browsers.ts';
import { pinDigest } from './src/career/pin.ts';

/** What the built page may load and run: its own files, and pictures and sounds made on the spot. */
const POLICY = [
  "default-src 'self'",
  "script-src 'self'",
  "style-src 'self' 'unsafe-inline'",
  "img-src 'self' data: blob:",
  "media-src 'self' data: blob:",
  "font-src 'self' data:",
  "connect-src 'self' data: blob: https:",
  "worker-src 'self' blob:",
  "object-src 'none'",
  "base-uri 'none'",
  "form-action 'none'",
].join('; ');

const policy: Plugin = {
  name: 'content security policy',
  apply: 'build',
  transformIndexHtml: () => [
    {
      tag: 'meta',
      attrs: { 'http-equiv': 'Content-Security-Policy', content: POLICY },
      injectTo: 'head-prepend',
    },
  ],
};

export default defineConfig(({ mode }) => {
  const { VITE_ADMIN_PIN = '' } = loadEnv(mode, import.meta.dirname);
  return {
    // Relative addresses, so that the built page works in any folder.
    base: './',
    plugins: [policy],
    define: {
      // Only a digest of the PIN gets into the page.
      __PIN_DIGEST__: JSON.stringify(VITE_ADMIN_PIN && pinDigest(VITE_ADMIN_PIN)),
      'import.meta.env.VITE_ADMIN_PIN': '""',
    },
    build: {
      target: Object.entries(OLDEST).map(
        ([name, version]) => name.replace('safari_ios', 'ios') + version,
      ),
      chunkSizeWarningLimit: 1500,
      rolldownOptions: {
        output: {
          codeSplitting: {
            groups: [
              // The renderer changes rarely: browsers keep it when the game changes.
              { name: 'three', test: /node_modules[\\/]three/, priority: 3 },
              // What shows first, and all that the menu needs: a file each, with what they import.
              { name: 'page', test: /src[\\/]main\.ts$/, priority: 2 },
              { name: 'game', test: /src[\\/]start\.ts$/, priority: 1 },
            ],
          },
        },
      },
    },
  };
});
