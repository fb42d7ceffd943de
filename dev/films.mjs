// Pictures of the films around a race:
//   node dev/films.mjs --out /tmp/f.png kust:flight:1.5 kust:win1:2 kust:win1:8 nacht:lose:3 kust:replay:8 ...
// Each entry is a circuit, a film and a moment in it (s): "flight", "win1" to "win3" (the player's
// place), "lose", or "replay" of a race of --driven seconds. Later moments of the same film go on with
// it. Options as in dev/race.mjs; with --out "" the pictures stay apart, and
// --parts tells what each costs.
import { execFileSync } from 'node:child_process';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { parseArgs } from 'node:util';
import { newPage, startChromium } from './browser.mjs';
import { countFrame } from './framecost.mjs';
import { openGame, serveSources } from './racepage.mjs';

const { values: v, positionals } = parseArgs({
  allowPositionals: true,
  options: {
    out: { type: 'string', default: '/tmp/films.png' },
    kwaliteit: { type: 'string', default: 'middel' },
    size: { type: 'string', default: '800x450' },
    type: { type: 'string', default: 'gt' },
    weer: { type: 'string', default: 'droog' },
    taal: { type: 'string', default: 'nl' },
    columns: { type: 'string', default: '3' },
    parts: { type: 'boolean', default: false },
    driven: { type: 'string', default: '40' },
  },
});

/** The page's clock stands still from here on; `filmClock.run` moves it, and paints only at the end. */
function ownClock() {
  const waiting = [];
  let now = performance.now();
  performance.now = () => now;
  window.requestAnimationFrame = (work) => waiting.push(work);
  const breathe = () => new Promise((go) => setTimeout(go, 4));
  window.filmClock = {
    async run(seconds, engine) {
      const real = engine.render;
      const steps = Math.round(seconds * 30);
      for (let k = 1; k <= steps; k++) {
        engine.render = k < steps ? () => {} : real;
        now += 1000 / 30;
        for (const work of waiting.splice(0)) work(now);
        if (k % 10 === 0) await breathe();
        for (const a of document.getAnimations()) {
          a.pause();
          a.currentTime = Number(a.currentTime ?? 0) + 1000 / 30;
        }
      }
      engine.render = real;
    },
  };
}

async function begin({ id, film, settings, driven }) {
  const load = (name) => import(/* @vite-ignore */ `/src/${name}.ts`);
  const { keuze } = await load('core/settings');
  const { C } = await load('career/career');
  C().alles = true;
  Object.assign(keuze, settings);
  if (film !== 'flight') (await load('films/flyover')).skipFilm();
  await (await load('race/boot')).bootRace(id);
  await (await load('track/groundmaps')).picturesReady();
  if (film === 'flight') return;
  const { state } = await load('race/model/state');
  const { loopState } = await load('race/loop');
  loopState.gen++;
  Object.assign(state, { introT: 0, countdown: 0, selfDriving: true });
  const { update, STAP } = await load('race/step');
  const seconds = film === 'replay' ? driven : 0.2;
  for (let t = 0; t < seconds; t += STAP) update(STAP);
  const breathe = (ms) => new Promise((go) => setTimeout(go, ms));
  if (film === 'replay') {
    state.raceDone = true;
    (await load('films/replay')).speelHerhaling();
    return;
  }
  const place = film === 'lose' ? 5 : Number(film.slice(3));
  state.raceTime = 83.4;
  state.cars.forEach((car, k) => {
    car.finished = car.isPlayer || k < place;
    car.finishTime = car.isPlayer ? 83.4 : 80 + k;
    if (car.isPlayer) car.lapTimes = [28.1, 27.2, 28.1];
  });
  state.scored = true;
  state.scoreRace(state);
  await breathe(1500);
  void state.finishRace(state, true);
  for (let k = 0; k < 100 && !document.querySelector('.gk-eindfilm'); k++) await breathe(100);
}

const server = await serveSources();
const browser = await startChromium();
const pictures = [];
try {
  const [width, height] = v.size.split('x').map(Number);
  const page = await newPage(browser, { viewport: { width, height } });
  page.on('console', (m) => ['error', 'warning'].includes(m.type()) && console.log(m.text()));
  page.on('pageerror', (e) => console.log(e.stack ?? e.message));
  await openGame(page, server, v.taal);
  await page.evaluate(ownClock);
  const { kwaliteit, type, weer } = v;
  let previous = '';
  let at = 0;
  for (const [nr, query] of positionals.entries()) {
    const [id, film, moment = '1'] = query.split(':');
    if (`${id}:${film}` !== previous || Number(moment) < at) {
      // A page that waits for its next picture would wait for ever.
      const pump = page.evaluate(`(async () => {
        window.starting = true;
        const { engine } = await import('/src/core/engine.ts');
        while (window.starting) {
          await window.filmClock.run(0.034, engine ?? {});
          await new Promise((go) => setTimeout(go, 10));
        }
      })()`);
      await page.evaluate(begin, {
        id,
        film,
        settings: { kwaliteit, type, weer },
        driven: Number(v.driven),
      });
      await page.evaluate('window.starting = false');
      await pump;
      at = 0;
    }
    const told = await page.evaluate(async (seconds) => {
      const { engine } = await import('/src/core/engine.ts');
      await window.filmClock.run(seconds, engine);
      const { calls, triangles } = engine.renderer.info.render;
      return `${calls} draws, ${triangles} triangles`;
    }, Number(moment) - at);
    console.log(query, told);
    if (v.parts) {
      const { parts } = await countFrame(page);
      console.log(parts.map((p) => `  ${p.name}: ${p.calls}, ${p.triangles}`).join('\n'));
    }
    previous = `${id}:${film}`;
    at = Number(moment);
    const path = join(tmpdir(), `films-${process.pid}-${nr}-${id}-${film}-${moment}.png`);
    await page.screenshot({ path });
    pictures.push(path);
  }
} finally {
  await browser.close();
  await server.close();
}
if (v.out)
  execFileSync('node', [join(import.meta.dirname, 'sheet.mjs'), v.out, v.columns, ...pictures]);
console.log(v.out || pictures.join('\n'));
