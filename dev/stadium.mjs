// Pictures of real races in the stadium, driven there by a player who knows the track:
//   node dev/stadium.mjs --out /tmp/s.png stunt-1:looping:0.5 stunt-2:schans:0.3 stunt-1:900 ...
// Each entry is a track and a distance (m), or a kind of element (".2" is the second one) and how far
// through it. "view:60:120:300" looks at the whole track: degrees around, height and distance (m);
// "card" and "grid" are the race before its start, "menu" is the circuit picker. "@hoog" behind an
// entry is another camera. --address 'v178=0' leaves out a look, --display no the race display; further
// options as in dev/race.mjs.
import { enterRace, readOptions, takePictures } from './page/pictures.mjs';
import { atStart } from './page/racepage.mjs';

const driveThere = (page, where, camera) =>
  page.evaluate(
    async ([where, camera]) => {
      const load = (name) => import(/* @vite-ignore */ `/src/${name}.ts`);
      const { state } = await load('race/model/state');
      const { update, STAP } = await load('race/step');
      const { drawFrame } = await load('race/frame');
      const { engine } = await load('core/picture/engine');
      const { trackHeading } = await load('track/model/along');
      const { stadiumPlayer } = await import('/dev/players/stadiumdriver.ts');
      const { path, circuitDef, cars } = state;
      const [kind, share = '0.5'] = where;
      state.camMode = camera;
      const look = () => {
        const { calls, triangles } = engine.renderer.info.render;
        return `${where.join(':')}: ${calls} draws, ${triangles} triangles`;
      };
      if (kind === 'view') {
        Object.assign(state, { introT: 0, countdown: 0 });
        const [around, high, far] = where.slice(1).map(Number);
        const a = (around * Math.PI) / 180;
        const { cx, cz } = path.samples.reduce(
          (m, { x, z }) => ({
            cx: m.cx + x / path.samples.length,
            cz: m.cz + z / path.samples.length,
          }),
          { cx: 0, cz: 0 },
        );
        drawFrame(state, STAP);
        engine.camera.position.set(cx + far * Math.cos(a), high, cz + far * Math.sin(a));
        engine.camera.up.set(0, 1, 0);
        engine.camera.lookAt(cx, 0, cz);
        engine.render();
        return look();
      }
      let goal = Number(kind);
      let there = () => cars[0].distance >= goal;
      if (Number.isNaN(goal)) {
        const [soort, nr = '1'] = kind.split('.');
        const found = circuitDef.stunt.filter((e) => e.soort === soort)[Number(nr) - 1];
        if (!found) return `no ${kind}`;
        const long = soort === 'schans' ? found.gat * 1.25 : (found.len ?? 0);
        goal = found.d + Number(share) * long;
        if (soort === 'looping')
          there = () => cars[0].loop && cars[0].loop.s >= Number(share) * found.r * 6.547;
      }
      Object.assign(state, { introT: 0, countdown: 0, raceTime: 31 + goal / 48, melding: null });
      cars.forEach((car, k) => {
        const d = Math.max(-20, goal - 150) + [0, 12, 25, 41, -14][k];
        Object.assign(car, {
          distance: d,
          lateral: k % 2 ? 2 : -2,
          speed: 44,
          loop: null,
          rol: null,
        });
        Object.assign(car, {
          lucht: 0,
          vliegt: null,
          heading: trackHeading(path, d),
          finished: false,
        });
      });
      state.readInput = stadiumPlayer(false);
      state.camEye = state.camTarget = null;
      const real = engine.render;
      engine.render = () => {};
      for (let t = 0; t < 14 && !there(); t += 4 * STAP) {
        for (let k = 0; k < 4; k++) update(STAP);
        drawFrame(state, 4 * STAP);
      }
      engine.render = real;
      // Long enough for the race display to be painted anew.
      drawFrame(state, 0.03);
      return `${look()}, ${Math.round(cars[0].distance)} m, ${Math.round(cars[0].speed)} m/s`;
    },
    [where, camera],
  );

const asked = readOptions('/tmp/stadium.png', { display: { type: 'string', default: 'yes' } });
asked.options.address = `stuntoud=1&${asked.options.address}`;
await takePictures(asked, async (page, entry) => {
  const [what, camera = asked.options.camera] = entry.split('@');
  const [id, ...where] = what.split(':');
  if (where[0] === 'menu') {
    await page.evaluate(async (id) => {
      (await import('/src/career/career.ts')).C().alles = true;
      const { goToCircuit, showCircuits } = await import('/src/ui/picker/circuits.ts');
      goToCircuit(id);
      showCircuits();
    }, id);
    // Until its model is built and has come in.
    await page.waitForTimeout(9000);
    return '';
  }
  await enterRace(page, id, asked.options);
  if (asked.options.display === 'no')
    await page.addStyleTag({ content: '#hudcv { visibility: hidden }' });
  if (where[0] === 'card' || where[0] === 'grid') {
    await atStart(page, where[0] === 'card' ? 'kaart' : 'start');
    return '';
  }
  return `${id} ${await driveThere(page, where, camera)}`;
});
