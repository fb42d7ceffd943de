// npm run bench: the figures that later work is held against. Nothing here passes or fails.
// "npm run bench -- ground" (or step, page, world, race) prints one group.
import { spawnSync } from 'node:child_process';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { build, installPackages, ROOT } from './setup.mjs';

installPackages();
const { createServer, preview, runnerImport } = await import('vite');
const { nieuwePagina, startChromium } = await import('../dev/browser.mjs');

const gevraagd = process.argv.slice(2);
const groep = (naam) => gevraagd.length === 0 || gevraagd.includes(naam);
const LANG = { timeout: 120000 };

/** Opens a page of the sources or of the build, and closes what it opened. */
async function metPagina(server, werk) {
  const basis = server.resolvedUrls.local[0];
  const browser = await startChromium();
  try {
    const pagina = await nieuwePagina(browser, { viewport: { width: 1280, height: 720 } });
    pagina.setDefaultTimeout(LANG.timeout);
    return await werk(pagina, basis);
  } finally {
    await browser.close();
    await server.close();
  }
}

async function bronnen() {
  const server = await createServer({
    root: ROOT,
    cacheDir: join(tmpdir(), 'racer-bench'),
    server: { port: 0, host: '127.0.0.1', hmr: false, watch: null },
    logLevel: 'error',
  });
  return server.listen();
}

if (groep('ground')) {
  const { module } = await runnerImport('./dev/figures.ts');
  module.grondTijden();
  console.table(module.grondTijden());
}

if (groep('step'))
  spawnSync('node', ['--expose-gc', 'dev/drive.mjs', '--bench'], { cwd: ROOT, stdio: 'inherit' });

if (groep('page')) {
  build();
  await metPagina(await preview({ root: ROOT, preview: { port: 0 } }), async (pagina, basis) => {
    let bytes = 0;
    const lezen = [];
    pagina.on('response', (r) =>
      lezen.push(
        r.body().then(
          (b) => (bytes += b.length),
          () => {},
        ),
      ),
    );
    const begin = Date.now();
    await pagina.goto(`${basis}?nointro`);
    await pagina.waitForSelector('#btn-naar-circuits', { state: 'visible' });
    const tijd = Date.now() - begin;
    await Promise.all(lezen);
    console.table({ menu: { 'load (ms)': tijd, 'unpacked (kB)': Math.round(bytes / 1000) } });
  });
}

if (groep('world')) {
  const tabel = {};
  await metPagina(await bronnen(), async (pagina, basis) => {
    const { module } = await runnerImport('./src/track/circuits.ts');
    for (const { id } of module.CIRCUITS)
      for (const q of ['middel', 'hoog']) {
        await pagina.goto(`${basis}dev/scene.html?scene=world&id=${id}&kwaliteit=${q}&at=300`);
        await pagina.waitForFunction('window.__klaar', null, LANG);
        const c = await pagina.evaluate('window.cijfers');
        tabel[`${id} ${q}`] = {
          'build (ms)': c.bouwtijd,
          'draw calls': c.draws,
          triangles: c.driehoeken,
        };
      }
  });
  console.table(tabel);
}

if (groep('race')) {
  const tabel = {};
  await metPagina(await bronnen(), async (pagina, basis) => {
    for (const q of ['laag', 'middel', 'hoog']) {
      await pagina.goto(`${basis}?nointro`);
      await pagina.waitForFunction("!document.getElementById('opening')");
      tabel[q] = await pagina.evaluate(async (kwaliteit) => {
        const uit = (naam) => import(/* @vite-ignore */ `/src/${naam}.ts`);
        const { keuze } = await uit('core/settings');
        keuze.kwaliteit = kwaliteit;
        const { maakRaceAuto } = await uit('cars/racecar');
        const auto = { isPlayer: true, number: 1, color: '#ff6600', type: 'gt' };
        let t = performance.now();
        maakRaceAuto(auto, null);
        const een = performance.now() - t;
        t = performance.now();
        for (let number = 1; number < 7; number++)
          maakRaceAuto({ ...auto, isPlayer: number === 1, number }, null);
        const zes = performance.now() - t;
        const { bootRace } = await uit('race/boot');
        t = performance.now();
        await bootRace('kust');
        const start = performance.now() - t;
        const { state } = await uit('race/model/state');
        const { FRAME_PARTS, tekenFrame } = await uit('race/frame');
        const { engine } = await uit('core/engine');
        tekenFrame(state, 1 / 60);
        const { calls, triangles } = engine.renderer.info.render;
        // The drawing itself is the graphics card's, and this machine may have none.
        const deel = FRAME_PARTS.findIndex((d) => d.naam === 'world');
        FRAME_PARTS.splice(deel, 1);
        t = performance.now();
        for (let i = 0; i < 60; i++) tekenFrame(state, 1 / 60);
        const frame = (performance.now() - t) / 60;
        return {
          'one car (ms)': Math.round(een),
          'six cars (ms)': Math.round(zes),
          'start to card (ms)': Math.round(start),
          'frame script (ms)': Math.round(frame * 10) / 10,
          'draw calls': calls,
          triangles,
        };
      }, q);
    }
  });
  console.table(tabel);
}
