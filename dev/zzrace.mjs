// Pictures of real races on any circuit, also a locked one:
//   node dev/race.mjs --out /tmp/r.png kust:300 gp-spa:900 ...
// Each entry is a circuit and how far the player has driven (m); one picture per entry, put side by
// side with dev/sheet.mjs. --kwaliteit laag|middel|hoog, --size 1280x720, --camera chase|dicht|...,
// --weer regen
import { execFileSync } from 'node:child_process';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { parseArgs } from 'node:util';
import { createServer } from 'vite';
import { newPage, startChromium } from '/work/wt/kit/dev/browser.mjs';

/**
 * All values travel into the page together further down; the function there picks the ones it
 * needs by name.
 */
const { values: v, positionals } = parseArgs({
  allowPositionals: true,
  options: {
    out: { type: 'string', default: '/tmp/races.png' },
    kwaliteit: { type: 'string', default: 'hoog' },
    size: { type: 'string', default: '1280x720' },
    camera: { type: 'string', default: 'chase' },
    type: { type: 'string', default: 'gt' },
    weer: { type: 'string', default: 'droog' },
  },
});

const server = await createServer({
  root: '/work/wt/kit',
  cacheDir: join(tmpdir(), `racer-vite-${process.pid % 16}`),
  server: { port: 0, host: '127.0.0.1', hmr: false, watch: null },
  logLevel: 'error',
});
await server.listen();
const browser = await startChromium();
const pictures = [];
try {
  const [width, height] = v.size.split('x').map(Number);
  const page = await newPage(browser, { viewport: { width, height } });
  // Listening starts before the page is opened, so that errors during loading are printed too.
  page.on(
    'console',
    (m) => (m.type() === 'error' || m.type() === 'warning') && console.log(m.text().slice(0, 300)),
  );
  page.on('pageerror', (e) => console.log(e.stack ?? e.message));
  // Q is pasted directly behind "nointro", so it has to begin with "&" to add an option of its
  // own.
  await page.goto(
    `http://127.0.0.1:${server.httpServer.address().port}/?nointro${process.env.Q ?? ''}`,
  );
  await page.waitForFunction("!document.getElementById('opening')", null, { timeout: 60000 });
  // Entries that follow each other on one circuit share a race: kust:300 kust:900 gp-spa:900 boots
  // twice. Coming back to a circuit after another boots it again.
  let previous = '';
  for (const [nr, query] of positionals.entries()) {
    const [id, meters = '0'] = query.split(':');
    const t0 = Date.now();
    // This function is sent to the page as text and sees nothing of this module, so whatever it
    // needs comes in through its argument and the result must be plain data.
    const shot = await page.evaluate(
      async ({ id, meters, nieuw: fresh, kwaliteit, camera, type, weer }) => {
        const load = (name) => import(/* @vite-ignore */ `/src/${name}.ts`);
        const { keuze } = await load('core/settings');
        const { C } = await load('career/career');
        C().alles = true;
        // The choices are written before bootRace, so they are in place when the race is built.
        Object.assign(keuze, { kwaliteit, camera, type, weer });
        const boot = await load('race/boot');
        if (fresh) await boot.bootRace(id);
        await (await load('track/groundmaps')).picturesReady();
        const { loopState } = await load('race/loop');
        loopState.gen++; // from here on this program draws
        const { state } = await load('race/model/state');
        const { update, STAP } = await load('race/step');
        const { drawFrame } = await load('race/frame');
        const { sampleAt } = await load('track/path');
        state.introT = 0;
        state.countdown = 0;
        state.raceTime = 31; // the first hints have gone
        state.autoRij = true;
        const [player, ...rest] = state.cars;
        // Puts a car at distance d with no sideways offset, facing along the path there, at speed
        // 34.
        const put = (car, d) => {
          car.distance = d;
          car.lateral = 0;
          car.heading = sampleAt(state.path, d).heading;
          car.speed = 34;
        };
        put(player, meters);
        rest.forEach((car, k) => {
          // At 300 m the others stand at 309, 317, 326, 338 and 288, so the last is behind the
          // player. The five offsets fit a field of six cars.
          put(car, meters + [9, 17, 26, 38, -12][k]);
          car.lateral = k % 2 ? 2.2 : -2.2;
        });
        // These steps move the cars on from where they were put, so the picture is taken somewhat
        // past the distance asked for; "where" in the result tells the real one.
        for (let i = 0; i < 60; i++) update(STAP);
        // Cleared after the steps, so that the frames below do not start from the camera of the
        // previous entry.
        state.camEye = state.camTarget = state.melding = null;
        for (let i = 0; i < 3; i++) drawFrame(state, 0.05);
        // What shows speed needs some frames on the move.
        for (let i = 0; i < (weer === 'regen' ? 14 : 3); i++) {
          for (let k = 0; k < 6; k++) update(STAP);
          drawFrame(state, 0.05);
        }
        const { engine } = await load('core/engine');
        const t1 = performance.now();
        // The drawing and toDataURL must stay in one go, without an await between them: WebGL may
        // empty its buffer once the browser has shown the frame. The counts are also read before
        // the next drawing replaces them.
        drawFrame(state, 0.05);
        const gl = engine.renderer.getContext();
        const url = engine.renderer.domElement.toDataURL('image/jpeg', 0.92);
        const { calls, triangles } = engine.renderer.info.render;
        const hist = {};
        engine.camera.updateMatrixWorld();
        const orig = engine.renderer.renderBufferDirect;
        // For one extra frame each draw passes through here and is counted by kind, then goes on
        // to the real method with the same "this". The tests run in order, so an instanced mesh
        // with a "foot" attribute counts as plants.
        engine.renderer.renderBufferDirect = function (cam, sc, geo, mat, o, g) {
          const depth = mat.isMeshDepthMaterial ? 'S ' : '';
          const kind = o.userData.models ? 'models ' + (mat.map?.image?.src?.split('/').pop() ?? '') : geo.attributes.foot ? 'plants' : o.isInstancedMesh ? 'inst ' + mat.type + (mat.map ? ' map' : '') : o.userData.kit ? 'car' : 'mesh ' + mat.type;
          const k = depth + kind;
          hist[k] ??= [0, 0];
          hist[k][0]++;
          // Three indices, or three positions without an index, make a triangle: 300 indices drawn
          // for 20 instances count as 2000.
          hist[k][1] += Math.round(((geo.index?.count ?? geo.attributes.position.count) / 3) * (o.count ?? 1));
          return orig.call(this, cam, sc, geo, mat, o, g);
        };
        drawFrame(state, 0.05);
        // The page is used again for the next entry, so without this the wrappers would pile up.
        engine.renderer.renderBufferDirect = orig;
        // The time runs from before the pictured frame up to here, so it includes making the JPEG
        // and the counted frame.
        return { url, hist, calls,
          triangles,
          ms: Math.round(performance.now() - t1),
          mem: { ...engine.renderer.info.memory },
          where: state.cars[0].distance,
        };
      },
      { id, meters: Number(meters), nieuw: id !== previous, ...v },
    );
    previous = id;
    // The number keeps two entries on the same circuit from overwriting each other.
    const pad = join(tmpdir(), `race-${process.pid}-${nr}-${id}.jpg`);
    const { url, hist, ...info } = shot;
    // With H set, the kinds are listed by number of draws, the most first, followed by their
    // triangles.
    if (process.env.H) console.log(Object.entries(hist).sort((a, b) => b[1][0] - a[1][0]).map(([k, v]) => `  ${v[0]} ${k} ${v[1]}`).join('\n'));
    console.log(query, Date.now() - t0, JSON.stringify(info));
    (await import('node:fs')).writeFileSync(pad, Buffer.from(url.split(',')[1], 'base64'));
    pictures.push(pad);
  }
} finally {
  await browser.close();
  await server.close();
}
/**
 * One picture gives one column, two give two, and from three on there are three.
 */
const columns = String(Math.min(3, pictures.length));
// A failing sheet program throws here, so the path below is printed only when it succeeded.
execFileSync('node', ['/work/wt/kit/dev/sheet.mjs', v.out, columns, ...pictures]);
console.log(v.out);
