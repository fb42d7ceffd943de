// Puts a page into a race on any circuit, also a locked one, and moves its cars along the lap.
// From then on only the program that asked draws.
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { createServer } from 'vite';

/** Serves the sources of this tree, or of another one. */
export async function serveSources(root = join(import.meta.dirname, '../..')) {
  const server = await createServer({
    root,
    cacheDir: join(tmpdir(), `racer-vite-${process.pid % 16}-${root.replaceAll(/\W/g, '-')}`),
    server: { port: 0, host: '127.0.0.1', hmr: false, watch: null },
    logLevel: 'error',
  });
  await server.listen();
  return server;
}

/** Opens the game's page up to its menu; `address` holds further parameters. */
export async function openGame(page, server, taal = 'nl', address = '') {
  const basis = `http://127.0.0.1:${server.httpServer.address().port}`;
  await page.goto(`${basis}/?nointro&taal=${taal}&${address}`);
  await page.waitForFunction("!document.getElementById('opening')", null, { timeout: 60000 });
}

/** Drives with fingers from here on, on a phone whose notch takes so many pixels at both sides. */
export const asPhone = (page, notch) =>
  page.evaluate(async (notch) => {
    const { keuze } = await import('/src/core/base/settings.ts');
    const { safeArea } = await import('/src/core/picture/fit.ts');
    keuze.besturing = 'mobiel';
    Object.assign(safeArea, { left: notch, right: notch, bottom: notch / 2 });
  }, notch);

/** Starts a race with these settings (`kwaliteit`, `camera`, `type`, `weer`) and stops its loop. */
export const startRace = (page, id, settings) =>
  page.evaluate(
    async ({ id, settings }) => {
      const load = (name) => import(/* @vite-ignore */ `/src/${name}.ts`);
      const { keuze } = await load('core/base/settings');
      const { C } = await load('career/career');
      C().alles = true;
      Object.assign(keuze, settings);
      (await load('films/flyover')).skipFilm();
      const { play, playing } = await load('core/acts');
      await (await load('race/boot')).bootRace(id);
      await (await load('track/land/groundmaps')).picturesReady();
      // An act without anything in it: race and menus rest.
      if (!playing()) void play({ name: 'camera' });
    },
    { id, settings },
  );

/** Shows the start card ("kaart") or the grid at green ("start"). */
export const atStart = (page, moment) =>
  page.evaluate(async (moment) => {
    const { state } = await import('/src/race/model/state.ts');
    const { drawFrame } = await import('/src/race/frame.ts');
    state.introT = moment === 'kaart' ? 1e9 : 0;
    state.countdown = 0;
    for (let i = 0; i < 12; i++) drawFrame(state, 0.05);
  }, moment);

/**
 * Puts the player so many metres after the start, the others around, and drives on a little. `drawn`
 * false leaves the picture itself to who asked.
 */
export const driveTo = (page, meters, frames = 12, drawn = true) =>
  page.evaluate(
    async ({ meters, frames, drawn }) => {
      const load = (name) => import(/* @vite-ignore */ `/src/${name}.ts`);
      const { state } = await load('race/model/state');
      const { update, STAP } = await load('race/step');
      const { FRAME, drawFrame } = await load('race/frame');
      const { sampleAt } = await load('track/model/path');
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
        car.loop = car.rol = null;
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
      const all = drawn ? null : FRAME.parts;
      if (all) FRAME.set(all.filter(({ name }) => name !== 'world'));
      for (let i = 0; i < frames; i++) drawFrame(state, 0.05);
      // What shows speed needs some frames on the move.
      for (let i = 0; i < frames / 2; i++) {
        for (let k = 0; k < 6; k++) update(STAP);
        drawFrame(state, 0.05);
      }
      if (all) FRAME.set(all);
    },
    { meters, frames, drawn },
  );

/** Starts the game's own film on a page that records it; it stands still at its beginning. */
export async function startFilm(page) {
  await page.evaluate(async () => {
    const { playBrandFilm } = await import('/src/films/brand/film.ts');
    void playBrandFilm();
  });
  while (!(await page.evaluate('window.__opname.aan')))
    await new Promise((go) => setTimeout(go, 200));
}
