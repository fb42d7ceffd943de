/*
 * Serves the game from its sources, opens it in Chromium and prints how smoothly it runs. The
 * first argument is searched for words, so one run can do both "picker" and "races"; "look" only
 * changes the latter. The picker part times the pauses while circuits are shown, the races part
 * counts what views along each track cost. Server and browser are closed even when a step fails.
 */
import { createServer } from 'vite';
import { join } from 'node:path';
import { newPage, startChromium } from './browser.mjs';
/**
 * Port 0 lets the system choose a free one, read back below for the address. Without watching or
 * hot reload, a saved source can't reload the page during a measurement.
 */
const server = await createServer({ root: join(import.meta.dirname, '..'), cacheDir: '/tmp/racer-vite-probe', server: { port: 0, host: '127.0.0.1', hmr: false, watch: null }, logLevel: 'error' });
await server.listen();
const browser = await startChromium();
try {
  const page = await newPage(browser, { viewport: { width: 1100, height: 620 } });
  page.on('console', (m) => ['error', 'warning'].includes(m.type()) && console.log(m.type(), m.text().slice(0, 300)));
  page.on('pageerror', (e) => console.log(e.stack ?? e.message));
  // The second argument is glued to the query as it is, so it must begin with "&".
  await page.goto(`http://127.0.0.1:${server.httpServer.address().port}/?nointro&taal=nl${process.argv[3] ?? ''}`);
  await page.waitForFunction("!document.getElementById('opening')", null, { timeout: 60000 });
  const mode = process.argv[2];
  if (mode.includes('picker')) {
    for (const id of ['stad-ny', 'stad-amsterdam', 'stad-rio']) {
      const gap = await page.evaluate(async (id) => {
        const load = (n) => import(`/src/${n}.ts`);
        const { C } = await load('career/career'); C().alles = true;
        const { keuze } = await load('core/settings'); keuze.kwaliteit = 'middel';
        const c = await load('ui/circuits');
        c.showCircuits(); c.goToCircuit(id);
        let last = performance.now(), worst = 0; const t0 = last; const gaps = [];
        // A timer comes back only when the page's thread is free, so a long gap between two of
        // them is a pause that a player would notice.
        while (performance.now() - t0 < 9000) { await new Promise((ok) => setTimeout(ok)); const n = performance.now(); gaps.push(n - last); last = n; }
        return gaps.sort((a, b) => b - a).slice(0, 6).map(Math.round);
      }, id);
      console.log(id, 'longest pauses (ms)', gap);
      await page.screenshot({ path: `/tmp/pick-${id}.png` });
    }
  }
  if (mode.includes('races')) {
    const ids = (process.argv[4] ?? 'stad-ny,stad-tokio,stad-amsterdam,stad-la,stad-dubai,stad-rio,stad-ny,stad-tokio').split(',');
    // Set before the first race, as the drawing loop below reads it.
    if (mode.includes('look')) await page.evaluate(() => { window.__look = 1; localStorage.setItem('gk219-tijd', 'avond'); });
    for (const id of ids) {
      console.log(id, await page.evaluate(async (id) => {
        const load = (n) => import(`/src/${n}.ts`);
        const { C } = await load('career/career'); C().alles = true;
        const { keuze } = await load('core/settings'); keuze.kwaliteit = 'middel';
        const boot = await load('race/boot');
        // The modules are loaded before the clock starts, so `ms` is the time of `bootRace`
        // itself.
        const t = performance.now(); await boot.bootRace(id); const ms = Math.round(performance.now() - t);
        const { loopState } = await load('race/loop'); loopState.gen++;
        const { state } = await load('race/model/state');
        const { drawFrame } = await load('race/frame');
        const { engine } = await load('core/engine');
        const { sampleAt } = await load('track/path');
        state.introT = 0; state.countdown = 0;
        const out = []; const info = engine.renderer.info;
        for (let d = 50; d < state.path.totalLength; d += 400) {
          // The cars stand 9 m apart, each with the heading of the path at its own place.
          state.cars.forEach((car, k) => { car.distance = d + 9 * k; car.heading = sampleAt(state.path, d + 9 * k).heading; car.speed = 30; });
          // The cars have jumped some 400 m, so the camera's last place no longer applies.
          state.camEye = state.camTarget = null;
          for (let q = 0; q < (window.__look ? 8 : 1); q++) drawFrame(state, 0.05);
          // For a look, eight pictures at the first place are enough; the counts printed are then
          // not measured.
          if (window.__look) { out.push([1, 1]); break; }
          out.push([info.render.calls, Math.round(info.render.triangles / 1000)]);
        }
        out.sort((a, b) => b[0] - a[0]);
        // The most triangles may be at another place than the most calls: of [310, 500] and [280,
        // 640], the first gives `calls` and the second `triangles`.
        const busiest = [...out].sort((a, b) => b[1] - a[1])[0];
        return JSON.stringify({ ms, calls: out[0], triangles: busiest, geo: info.memory.geometries, tex: info.memory.textures, prog: info.programs.length });
      }, id));
      if (mode.includes('look')) await page.screenshot({ path: `/tmp/look-${id}.png` });
    }
  }
} finally { await browser.close(); await server.close(); }
