// What `npm start`, `npm run server` and `npm test` need before anything else. Only Node's own modules here: this runs
// on a fresh clone.
import { spawnSync } from 'node:child_process';
import { existsSync, readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';

export const ROOT = fileURLToPath(new URL('..', import.meta.url));

const [major, minor] = process.versions.node.split('.').map(Number);
if (major < 20 || (major === 20 && minor < 19)) {
  console.error(`This game needs Node 20.19 or newer; this is ${process.versions.node}.`);
  process.exit(1);
}

/** Runs a command in the project and ends the program when it fails. */
export function run(command, args, folder = ROOT) {
  const { status, error } = spawnSync(command, args, {
    cwd: folder,
    stdio: 'inherit',
    shell: process.platform === 'win32',
  });
  if (error) console.error(error.message);
  if (status !== 0) process.exit(status ?? 1);
}

/** Installs a folder's packages when they are missing or older than the lock file. */
function install(folder, ...options) {
  const stamp = join(folder, 'node_modules', '.installed');
  const slot = readFileSync(join(folder, 'package-lock.json'), 'utf8');
  if (existsSync(stamp) && readFileSync(stamp, 'utf8') === slot) return;
  console.log('Installing packages ...');
  run('npm', ['ci', '--include=dev', '--no-audit', '--no-fund', ...options], folder);
  writeFileSync(stamp, slot);
}

export const installPackages = () => install(ROOT);

/** The server's own packages, a database among them: who only plays needs none of them. */
export const installServer = () => install(join(ROOT, 'server'), '--ignore-scripts');

const SOURCES = [
  'src',
  'public',
  'index.html',
  'vite.config.ts',
  'browsers.ts',
  'package-lock.json',
  '.env',
  '.env.local',
];

function newest(pad) {
  if (!existsSync(pad)) return 0;
  const s = statSync(pad);
  if (!s.isDirectory()) return s.mtimeMs;
  return Math.max(s.mtimeMs, ...readdirSync(pad).map((name) => newest(join(pad, name))));
}

/** Builds the page of a checkout into its dist/ when a source is newer than the last build. */
export function build(folder = ROOT) {
  const stamp = join(folder, 'dist', '.built');
  const source = Math.max(...SOURCES.map((b) => newest(join(folder, b))));
  if (existsSync(stamp) && statSync(stamp).mtimeMs > source) return;
  run('npx', ['vite', 'build', '--logLevel', 'warn'], folder);
  writeFileSync(stamp, '');
}
