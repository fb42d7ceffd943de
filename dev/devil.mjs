// Pictures of the devil mode in a real race:
//   node dev/devil.mjs --out /tmp/d.png kust:300:0.2 kust:300:2 nacht:300:10 ...
// Each entry is a circuit, how far the player has driven (m), and the seconds since the mode began.
// In place of the seconds: "stone" (before the first red stone), "stones" (two of them taken), "chance",
// "wheel" (the devil shows), "box" (the devil's box), "after" (the mode is over), and "hit<seconds>",
// so long after an opponent was hit. Options as in dev/race.mjs.
import { enterRace, readOptions, takePictures } from './page/pictures.mjs';

/** Runs in the page: brings the race to the moment that was asked for. */
async function stage({ meters, what }) {
  const load = (name) => import(/* @vite-ignore */ `/src/${name}.ts`);
  const { state } = await load('race/model/state');
  const { update, STAP } = await load('race/step');
  const { drawFrame } = await load('race/frame');
  const { sampleAt } = await load('track/model/path');
  const { engine } = await load('core/picture/engine');
  const { gkDuivelStart, gkDuivelStop } = await load('items/devil/run');
  const { gkRadStart } = await load('items/wheel');
  const { itRaak } = await load('items/hits');
  const [player, ...rest] = state.cars;
  gkDuivelStop(state);
  Object.assign(state, { introT: 0, countdown: 0, raceTime: 31, selfDriving: true });
  const stones = state._rood;
  for (const stone of stones?.lijst ?? []) stone.genomen = -1;
  if (stones) Object.assign(stones, { rood: 0, verteld: true });
  Object.assign(player.it, { slot: null, rad: 0, duivelKans: 0, duivelRad: false, spin: 0 });
  let begin = meters;
  if (what === 'stone') begin = stones.lijst[0].d - 26;
  if (what === 'box') {
    const { placeDevilBox } = await load('items/devil/box');
    const { C } = await load('career/career');
    const { buildDevil } = await load('items/devil/view/show');
    Object.assign(C(), { wins: { easy: 3 }, duivelGehad: undefined });
    placeDevilBox(state);
    buildDevil(state);
    begin = state.items.duivelBox.d - 26;
  }
  const { nieuweAuto } = await load('stunt/car');
  const { firstPose } = await load('stunt/race/pose');
  const put = (car, d, lateral) => {
    Object.assign(car.it, { spin: 0, immuunT: 0, aiBox: false });
    if (car.s3a) {
      car.s3a = nieuweAuto(state.path.s3, d, lateral);
      car.s3a.v = 40;
      firstPose(car);
      return;
    }
    const { heading } = sampleAt(state.path, d);
    Object.assign(car, { distance: d, lateral, speed: 40, heading, finished: false });
  };
  put(player, begin, 0);
  rest.forEach((car, k) => {
    put(car, begin + [16, 27, 45, 70, -14][k], k % 2 ? 2.4 : -2.4);
  });
  state.camEye = state.camTarget = state.melding = null;
  const real = engine.render;
  engine.render = () => {};
  const run = (seconds) => {
    for (let t = 0; t < seconds - 1e-6; t += 4 * STAP) {
      for (let k = 0; k < 4; k++) update(STAP);
      drawFrame(state, 4 * STAP);
    }
  };
  run(0.4);
  const hit = /^hit(.*)/.exec(what);
  const take = (n) => {
    stones.rood = n;
    stones.lijst.slice(0, n).forEach((stone) => {
      stone.genomen = 1;
    });
  };
  if (what === 'stones') take(2);
  else if (what === 'chance' || what === 'wheel') {
    take(stones.lijst.length);
    player.it.duivelKans = what === 'wheel' ? 1 : 2;
    if (what === 'wheel') {
      gkRadStart(state, player);
      run(0.5);
      player.it.radT0 = performance.now() - 6.4 * 125;
    }
  } else if (what === 'after') {
    gkDuivelStart(state);
    run(60.5);
  } else if (hit) {
    gkDuivelStart(state);
    run(3);
    put(rest[0], player.distance + 9, player.lateral + 1.5);
    itRaak(state, rest[0], 'ster', player, 1);
    run(Number(hit[1] || 0.4));
  } else if (!Number.isNaN(Number(what))) {
    gkDuivelStart(state);
    run(Number(what));
  }
  engine.render = real;
  const now = performance.now;
  // The picture takes its time; the wheel must not turn on meanwhile.
  if (what === 'wheel') performance.now = () => player.it.radT0 + 6.4 * 125;
  // Long enough for the race display to be painted anew.
  drawFrame(state, 0.03);
  performance.now = now;
  const { render, memory, programs } = engine.renderer.info;
  const { geometries, textures } = memory;
  return `${what}: ${render.calls} draws, ${render.triangles} triangles; ${geometries} shapes, ${textures} textures, ${programs.length} programs`;
}

const asked = readOptions('/tmp/devil.png');
await takePictures(asked, async (page, entry) => {
  const [id, meters = '300', what = '3'] = entry.split(':');
  await enterRace(page, id, asked.options);
  return page.evaluate(stage, { meters: Number(meters), what });
});
