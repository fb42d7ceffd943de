// Pictures of stunts in a real race, driven there by a player who makes mistakes:
//   node dev/stunts.mjs --out /tmp/s.png stunt-1:looping:0.5 stunt-2:kurk.2:0.3 stunt-1:900 ...
// Each entry is a track and a distance (m), or a kind of stunt (".2" is the second one) and how far
// through it, where 1.2 is a fifth of its length behind it. One more part "hit-raket",
// "use-mega", "back" or "later" (nothing) happens half a second before. Options as in dev/race.mjs.
import { enterRace, readOptions, takePictures } from './page/pictures.mjs';

const driveThere = (page, where, event) =>
  page.evaluate(
    async ({ where, event }) => {
      const load = (name) => import(/* @vite-ignore */ `/src/${name}.ts`);
      const { state } = await load('race/model/state');
      const { update, STAP } = await load('race/step');
      const { drawFrame } = await load('race/frame');
      const { engine } = await load('core/picture/engine');
      const { nieuweAuto } = await load('stunt/car');
      const { firstPose } = await load('stunt/race/pose');
      const { stuntPlayer } = await import('/dev/players/stuntdriver.ts');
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
      // Long enough for the race display to be painted anew.
      drawFrame(state, 0.03);
      const { calls, triangles } = engine.renderer.info.render;
      const { v, s } = state.cars[0].s3a;
      return `${where.join(':')}: ${Math.round(s)} m, ${Math.round(v)} m/s, ${calls} draws, ${triangles} triangles`;
    },
    { where, event },
  );

const asked = readOptions('/tmp/stunts.png');
await takePictures(asked, async (page, entry) => {
  const [id, ...rest] = entry.split(':');
  const event = rest.find((part) => /^(hit|use|back|later)/.test(part));
  await enterRace(page, id, asked.options);
  return `${id} ${await driveThere(
    page,
    rest.filter((part) => part !== event),
    event,
  )}`;
});
