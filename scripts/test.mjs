// npm test: everything up to the result. Types, lint and format, the tests in Node, then the tests
// that drive the built page in a real browser.
import { spawn, spawnSync } from 'node:child_process';
import { build, installPackages, installServer, ROOT } from './setup.mjs';

installPackages();
installServer();

/** Installs Chromium where the system's package manager and the rights allow it. */
async function browserReady() {
  const { findChromium } = await import('../dev/page/browser.mjs');
  if (findChromium()) return true;
  const who = process.getuid?.() === 0 ? [] : ['sudo', '-n'];
  const apt = (...args) => {
    const [command, ...rest] = [...who, 'apt-get', '-y', ...args];
    return spawnSync(command, rest, { stdio: ['ignore', 'ignore', 'inherit'] }).status === 0;
  };
  console.log('Installing Chromium ...');
  return (
    (apt('install', 'chromium') || (apt('update') && apt('install', 'chromium'))) &&
    !!findChromium()
  );
}

/** Runs a check and shows what it printed when it is done. */
function check(name, ...args) {
  return new Promise((done) => {
    const begin = Date.now();
    const child = spawn('npx', args, {
      cwd: ROOT,
      env: { ...process.env, NO_COLOR: '1', FORCE_COLOR: '0' },
      shell: process.platform === 'win32',
    });
    let out = '';
    child.stdout.on('data', (d) => (out += d));
    child.stderr.on('data', (d) => (out += d));
    child.on('close', (code) => {
      const time = ((Date.now() - begin) / 1000).toFixed(1);
      console.log(`${code === 0 ? 'ok  ' : 'FAIL'} ${name} (${time} s)`);
      if (code !== 0) console.log(out);
      done(code === 0);
    });
  });
}

const results = await Promise.all([
  check('types', 'tsc', '-p', '.'),
  check('lint and format', 'biome', 'ci', '.'),
  check('tests in Node', 'vitest', 'run', '--exclude', 'tests/browser/**'),
]);

if (await browserReady()) {
  build();
  const drawn = 'tests/browser/drawn';
  results.push(
    await check(
      'menus in the browser',
      'vitest',
      'run',
      'tests/browser/',
      '--exclude',
      `${drawn}/**`,
    ),
    await check('3D in the browser', 'vitest', 'run', drawn),
  );
} else {
  console.log(
    'FAIL no Chromium: install it (Debian: apt install chromium), or set CHROMIUM to its path',
  );
  results.push(false);
}
process.exit(results.every(Boolean) ? 0 : 1);
