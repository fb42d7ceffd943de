// npm test: everything up to the result. Types, lint and format, the tests in Node, then the tests
// that drive the built page in a real browser.
import { spawn, spawnSync } from 'node:child_process';
import { build, installPackages, ROOT } from './setup.mjs';

installPackages();

/** Installs Chromium where the system's package manager and the rights allow it. */
async function browserKlaar() {
  const { vindChromium } = await import('../dev/browser.mjs');
  if (vindChromium()) return true;
  const wie = process.getuid?.() === 0 ? [] : ['sudo', '-n'];
  const apt = (...args) => {
    const [opdracht, ...rest] = [...wie, 'apt-get', '-y', ...args];
    return spawnSync(opdracht, rest, { stdio: ['ignore', 'ignore', 'inherit'] }).status === 0;
  };
  console.log('Installing Chromium ...');
  return (
    (apt('install', 'chromium') || (apt('update') && apt('install', 'chromium'))) &&
    !!vindChromium()
  );
}

/** Runs a check and shows what it printed when it is done. */
function controle(naam, ...args) {
  return new Promise((klaar) => {
    const begin = Date.now();
    const kind = spawn('npx', args, {
      cwd: ROOT,
      env: { ...process.env, NO_COLOR: '1', FORCE_COLOR: '0' },
      shell: process.platform === 'win32',
    });
    let uit = '';
    kind.stdout.on('data', (d) => (uit += d));
    kind.stderr.on('data', (d) => (uit += d));
    kind.on('close', (code) => {
      const tijd = ((Date.now() - begin) / 1000).toFixed(1);
      console.log(`${code === 0 ? 'ok  ' : 'FAIL'} ${naam} (${tijd} s)`);
      if (code !== 0) console.log(uit);
      klaar(code === 0);
    });
  });
}

const uitslagen = await Promise.all([
  controle('types', 'tsc', '-p', '.'),
  controle('lint and format', 'biome', 'ci', '.'),
  controle('tests in Node', 'vitest', 'run', '--exclude', 'tests/browser/**'),
]);

if (await browserKlaar()) {
  build();
  uitslagen.push(await controle('tests in the browser', 'vitest', 'run', 'tests/browser'));
} else {
  console.log(
    'FAIL no Chromium: install it (Debian: apt install chromium), or set CHROMIUM to its path',
  );
  uitslagen.push(false);
}
process.exit(uitslagen.every(Boolean) ? 0 : 1);
