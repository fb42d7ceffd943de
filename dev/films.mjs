/*
 * Takes pictures of a race's films at chosen moments, from entries of the form
 * circuit:film:seconds. For a new film, begin sets up the race inside the page; after that the
 * page's clock stands still and is passed on by hand to the moment asked for. Entries of one film
 * in rising order carry on from each other without a new start.
 */
import { countFrame } from './costs/framecost.mjs';
import { ownClock } from './page/clock.mjs';
import { readOptions, takePictures } from './page/pictures.mjs';

async function begin({ id, film, settings, driven }) {
  const load = (name) => import(/* @vite-ignore */ `/src/${name}.ts`);
  const { keuze } = await load('core/base/settings');
  const { C } = await load('career/career');
  C().alles = true;
  Object.assign(keuze, settings);
  const { end, play, playing } = await load('core/acts');
  // Asks again after each end, until no act is playing.
  for (let act = playing(); act; act = playing()) end(act);
  if (film !== 'flight') (await load('films/flyover')).skipFilm();
  await (await load('race/boot')).bootRace(id);
  await (await load('track/land/groundmaps')).picturesReady();
  if (film === 'flight') return;
  const { state } = await load('race/model/state');
  const drive = { name: 'drive' };
  void play(drive);
  Object.assign(state, { introT: 0, countdown: 0, selfDriving: true });
  const { update, STAP } = await load('race/step');
  const seconds = film === 'replay' ? driven : 0.2;
  for (let t = 0; t < seconds; t += STAP) update(STAP);
  const breathe = (ms) => new Promise((go) => setTimeout(go, ms));
  if (film === 'replay') {
    state.raceDone = true;
    end(drive);
    void (await load('films/replay')).speelHerhaling();
    return;
  }
  // The place follows three letters, so "win2" gives 2: car 1 then has finished in 81 s, before
  // the player's 83.4 s, which is also the sum of the three laps.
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
  end(drive);
  void state.finishRace(state, true);
  // The finish isn't awaited; this looks for its film every 100 ms, for some 10 s at most.
  for (let k = 0; k < 100 && !document.querySelector('.gk-eindfilm'); k++) await breathe(100);
}

const asked = readOptions('/tmp/films.png', {
  parts: { type: 'boolean', default: false },
  driven: { type: 'string', default: '40' },
});
const { kwaliteit, type, weer, parts, driven } = asked.options;
let previous = '';
let at = 0;
await takePictures(asked, async (page, entry) => {
  if (!previous) await ownClock(page);
  const [id, film, moment = '1'] = entry.split(':');
  // Time only goes forward: after second 3 of a film, second 5 passes 2 s more, but second 2
  // starts it anew.
  if (`${id}:${film}` !== previous || Number(moment) < at) {
    // begin waits on timeouts, so the clock has to run until it is done.
    await page.evaluate('filmClock.flow(true)');
    await page.evaluate(begin, {
      id,
      film,
      settings: { kwaliteit, type, weer },
      driven: Number(driven),
    });
    await page.evaluate('filmClock.flow(false)');
    at = 0;
  }
  const told = await page.evaluate(async (seconds) => {
    const { engine } = await import('/src/core/picture/engine.ts');
    await window.filmClock.pass(seconds);
    const { calls, triangles } = engine.renderer.info.render;
    return `${calls} draws, ${triangles} triangles`;
  }, Number(moment) - at);
  previous = `${id}:${film}`;
  at = Number(moment);
  const costs = parts ? (await countFrame(page)).parts : [];
  return [`${entry} ${told}`, ...costs.map((p) => `  ${p.name}: ${p.calls}, ${p.triangles}`)].join(
    '\n',
  );
});
