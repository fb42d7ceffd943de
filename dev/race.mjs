// Pictures of real races on any circuit, also a locked one:
//   node dev/race.mjs --out /tmp/r.png kust:300 gp-spa:900 ...
// Each entry is a circuit and how far the player has driven (m); one picture per entry, put side by
// side with dev/sheet.mjs. --kwaliteit laag|middel|hoog, --size 1280x720, --camera chase|dicht|...,
// --weer regen, --taal de, --touch 44 (a phone; its notch takes so many pixels at both sides).
// In place of metres: "kaart" is the start card, "start" the grid at green.
import { execFileSync } from 'node:child_process';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { parseArgs } from 'node:util';
import { createServer } from 'vite';
import { newPage, startChromium } from './browser.mjs';

const { values: v, positionals } = parseArgs({
  allowPositionals: true,
  options: {
    out: { type: 'string', default: '/tmp/races.png' },
    kwaliteit: { type: 'string', default: 'hoog' },
    size: { type: 'string', default: '1280x720' },
    camera: { type: 'string', default: 'chase' },
    type: { type: 'string', default: 'gt' },
    weer: { type: 'string', default: 'droog' },
    taal: { type: 'string', default: 'nl' },
    touch: { type: 'string' },
  },
});

const server = await createServer({
  root: join(import.meta.dirname, '..'),
  cacheDir: join(tmpdir(), `racer-vite-${process.pid % 16}`),
  server: { port: 0, host: '127.0.0.1', hmr: false, watch: null },
  logLevel: 'error',
});
await server.listen();
const browser = await startChromium();
const pictures = [];
try {
  const [width, height] = v.size.split('x').map(Number);
  const page = await newPage(browser, {
    viewport: { width, height },
    hasTouch: v.touch !== undefined,
    isMobile: v.touch !== undefined,
  });
  page.on('console', (m) => m.type() === 'error' && console.log(m.text()));
  page.on('pageerror', (e) => console.log(e.stack ?? e.message));
  await page.goto(`http://127.0.0.1:${server.httpServer.address().port}/?nointro&taal=${v.taal}`);
  await page.waitForFunction("!document.getElementById('opening')", null, { timeout: 60000 });
  let previous = '';
  for (const [nr, query] of positionals.entries()) {
    const [id, meters = '0'] = query.split(':');
    await page.evaluate(
      async ({ id, meters, nieuw: fresh, kwaliteit, camera, type, weer, touch }) => {
        const load = (name) => import(/* @vite-ignore */ `/src/${name}.ts`);
        const { keuze } = await load('core/settings');
        const { C } = await load('career/career');
        C().alles = true;
        Object.assign(keuze, { kwaliteit, camera, type, weer });
        if (touch !== undefined) {
          keuze.besturing = 'mobiel';
          const { safeArea } = await load('core/fit');
          Object.assign(safeArea, { left: Number(touch), right: Number(touch), bottom: touch / 2 });
        }
        const boot = await load('race/boot');
        if (fresh) await boot.bootRace(id);
        await (await load('track/groundmaps')).picturesReady();
        const { loopState } = await load('race/loop');
        loopState.gen++; // from here on this program draws
        const { state } = await load('race/model/state');
        const { update, STAP } = await load('race/step');
        const { drawFrame } = await load('race/frame');
        const { sampleAt } = await load('track/path');
        if (Number.isNaN(Number(meters))) {
          state.introT = meters === 'kaart' ? 1e9 : 0;
          state.countdown = 0;
          for (let i = 0; i < 12; i++) drawFrame(state, 0.05);
          return;
        }
        meters = Number(meters);
        state.introT = 0;
        state.countdown = 0;
        state.raceTime = 31; // the first hints have gone
        state.selfDriving = true;
        const [player, ...rest] = state.cars;
        const { nieuweAuto } = await load('stunt/car');
        const { firstPose } = await load('stunt/race/pose');
        const put = (car, d) => {
          if (car.s3a) {
            car.s3a = nieuweAuto(state.path.s3, d, car._lijnBasis);
            car.s3a.v = 40;
            firstPose(car);
            return;
          }
          car.distance = d;
          car.lateral = 0;
          car.heading = sampleAt(state.path, d).heading;
          car.speed = 34;
        };
        put(player, meters);
        rest.forEach((car, k) => {
          put(car, meters + [9, 17, 26, 38, -12][k]);
          car.lateral = k % 2 ? 2.2 : -2.2;
        });
        for (let i = 0; i < 60; i++) update(STAP);
        state.camEye = state.camTarget = state.melding = null;
        for (let i = 0; i < 12; i++) drawFrame(state, 0.05);
        // What shows speed needs some frames on the move.
        for (let i = 0; i < (weer === 'regen' ? 14 : 6); i++) {
          for (let k = 0; k < 6; k++) update(STAP);
          drawFrame(state, 0.05);
        }
      },
      { id, meters, nieuw: id !== previous, ...v },
    );
    previous = id;
    const pad = join(tmpdir(), `race-${process.pid}-${nr}-${id}.png`);
    await page.screenshot({ path: pad });
    pictures.push(pad);
  }
} finally {
  await browser.close();
  await server.close();
}
const columns = String(Math.min(3, pictures.length));
execFileSync('node', [join(import.meta.dirname, 'sheet.mjs'), v.out, columns, ...pictures]);
console.log(v.out);
