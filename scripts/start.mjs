// npm start: everything up to a playable page. "npm start -- --port 8080" takes another port, and so does
// PORT, in the environment or in .env.local.
import { spawn } from 'node:child_process';
import { parseArgs } from 'node:util';
import { build, installPackages, ROOT } from './setup.mjs';

const { values } = parseArgs({ options: { port: { type: 'string' } } });

installPackages();
build();

const { loadEnv, preview } = await import('vite');
const port = Number(values.port || loadEnv('production', ROOT, 'PORT').PORT || 4173);
const server = await preview({ root: ROOT, preview: { port, host: true } });
const { local, network } = server.resolvedUrls;
console.log(`\n  Play:  ${local[0]}`);
if (network[0]) console.log(`  On a phone in the same network:  ${network[0]}`);
console.log('  Ctrl+C stops.\n');

/** The desktop's own way to open an address; none without a desktop. */
function opener() {
  if (process.env.CI) return null;
  if (process.platform === 'darwin') return 'open';
  if (process.platform === 'win32') return 'explorer';
  return process.env.DISPLAY || process.env.WAYLAND_DISPLAY ? 'xdg-open' : null;
}
const open = opener();
if (open) spawn(open, [local[0]], { stdio: 'ignore', detached: true }).on('error', () => {});
