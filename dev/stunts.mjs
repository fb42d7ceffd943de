// Pictures of stunts in a real race, driven there by a player who makes mistakes:
//   node dev/stunts.mjs --out /tmp/s.png stunt-1:looping:0.5 stunt-2:kurk.2:0.3 stunt-1:900 ...
// Each entry is a track and a distance (m), or a kind of stunt (".2" is the second one) and how far
// through it, where 1.2 is a fifth of its length behind it. One more part "hit-raket",
// "use-mega", "back" or "later" (nothing) happens half a second before. Options as in dev/race.mjs.
import { execFileSync } from 'node:child_process';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { parseArgs } from 'node:util';
import { newPage, startChromium } from './browser.mjs';
import { asPhone, openGame, serveSources, startRace } from './racepage.mjs';

const { values: v, positionals } = parseArgs({
  allowPositionals: true,
  options: {
    out: { type: 'string', default: '/tmp/stunts.png' },
    kwaliteit: { type: 'string', default: 'middel' },
    size: { type: 'string', default: '800x450' },
    camera: { type: 'string', default: 'chase' },
    type: { type: 'string', default: 'gt' },
    taal: { type: 'string', default: 'nl' },
    touch: { type: 'string' },
  },
});

const driveThere = (page, where, event) =>
  page.evaluate(
    async ({ where, event }) => {
      const load = (name) => import(/* @vite-ignore */ `/src/${name}.ts`);
      const { state } = await load('race/model/state');
      const { update, STAP } = await load('race/step');
      const { drawFrame } = await load('race/frame');
      const { engine } = await load('core/engine');
      const { nieuweAuto } = await load('stunt/car');
      const { firstPose } = await load('stunt/race/pose');
      const { stuntPlayer } = await import('/dev/stuntdriver.ts');
      const track = state.path.s3;
      const [kind, share = '0.5'] = where;
      let goal = Number(kind);
      if (Number.isNaN(goal)) {
        const [soort, nr = '1'] = kind.split('.');
        const found = track.extra.elementen.filter((e) => e.soort === soort)[Number(nr) - 1];
        if (!found) return `no ${kind}`;
        goal = found.s0 + Number(share) * (found.s1 - found.s0);
      }
      Object.assign(state, { introT: 0, countdown: 0, raceTime: 31 + goal / 48, melding: null });
      const begin = Math.max(30, goal - 150);
      state.cars.forEach((car, k) => {
        const d = begin + [0, 16, 27, 41, -12][k];
        car.s3a = nieuweAuto(track, d, car._lijnBasis);
        Object.assign(car.s3a, { v: 47, cpS: d, cpV: 47 });
        Object.assign(car, { finished: false, distance: d, driftHoek: 0, steer: 0 });
        car._cpI = track.extra.cp.filter((s) => s <= d).length;
        firstPose(car);
      });
      state.readInput = stuntPlayer();
      state.camEye = state.camTarget = null;
      const { restartCamera } = await load('stunt/view/camera');
      restartCamera(state);
      const real = engine.render;
      engine.render = () => {};
      const run = (until) => {
        for (let t = 0; t < 12 && !until(t); t += 4 * STAP) {
          for (let k = 0; k < 4; k++) update(STAP);
          drawFrame(state, 4 * STAP);
        }
      };
      run(() => state.cars[0].distance >= goal);
      const [what, item] = (event ?? '').split('-');
      if (what === 'hit')
        (await load('items/hits')).itRaak(state, state.cars[0], item, state.cars[1], 1);
      if (what === 'use') {
        state.cars[0].it.slot = item;
        (await load('items/use')).gebruikItem(state, state.cars[0]);
      }
      if (what === 'back') (await load('stunt/race/carstep')).s3Terug(state);
      if (what) run((t) => t > 0.5);
      engine.render = real;
      drawFrame(state, STAP);
      const { calls, triangles } = engine.renderer.info.render;
      const { v, s } = state.cars[0].s3a;
      return `${where.join(':')}: ${Math.round(s)} m, ${Math.round(v)} m/s, ${calls} draws, ${triangles} triangles`;
    },
    { where, event },
  );

const server = await serveSources();
const browser = await startChromium();
const pictures = [];
try {
  const [width, height] = v.size.split('x').map(Number);
  const page = await newPage(browser, {
    viewport: { width, height },
    hasTouch: v.touch !== undefined,
    isMobile: v.touch !== undefined,
  });
  page.on('console', (m) => ['error', 'warning'].includes(m.type()) && console.log(m.text()));
  page.on('pageerror', (e) => console.log(e.stack ?? e.message));
  await openGame(page, server, v.taal);
  if (v.touch !== undefined) await asPhone(page, Number(v.touch));
  const { kwaliteit, camera, type } = v;
  let previous = '';
  for (const [nr, query] of positionals.entries()) {
    const [id, ...rest] = query.split(':');
    const event = rest.find((part) => /^(hit|use|back|later)/.test(part));
    if (id !== previous) await startRace(page, id, { kwaliteit, camera, type, weer: 'droog' });
    previous = id;
    const where = rest.filter((part) => part !== event);
    console.log(id, await driveThere(page, where, event));
    const pad = join(tmpdir(), `stunts-${process.pid}-${nr}.png`);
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
