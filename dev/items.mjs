// Pictures of the items in a real race:
//   node dev/items.mjs --out /tmp/i.png kust:300:ster:0.6 nacht:300:mega:1 ...
// Each entry is a circuit, how far the player has driven (m; "boxes" go by the first row), what happens, and how long ago (s).
// What happens is an item that the player uses, "hit-<item>" for one that hits him, "see-<item>" for
// one that the car ahead uses, "lie-<item>" for one that lies on the road, "hold-<item>", "wheel", "boxes", "road" or "boom3". Options as in dev/race.mjs.
import { enterRace, readOptions, takePictures } from './page/pictures.mjs';

/** Runs in the page: brings the race to the moment that was asked for. */
async function stage({ meters, what, ago }) {
  const load = (name) => import(/* @vite-ignore */ `/src/${name}.ts`);
  const { state } = await load('race/model/state');
  const { update, STAP } = await load('race/step');
  const { drawFrame } = await load('race/frame');
  const { sampleAt } = await load('track/model/path');
  const { gebruikItem } = await load('items/use');
  const { itRaak } = await load('items/hits');
  const { gkRadStart } = await load('items/wheel');
  const { itExplosie } = await load('items/view/effects');
  const { engine } = await load('core/picture/engine');
  Object.assign(state, {
    introT: 0,
    countdown: 0,
    raceTime: 31 + Math.random(),
    selfDriving: true,
  });
  const [player, ...rest] = state.cars;
  const begin = what === 'boxes' ? state.items.boxen[0].d - 7 - 34 * (0.4 + Number(ago)) : meters;
  const put = (car, d, lateral) => {
    Object.assign(car, {
      distance: d,
      lateral,
      speed: 34,
      heading: sampleAt(state.path, d).heading,
    });
    for (const k of [
      'spin',
      'schild',
      'stekels',
      'ster',
      'nitro',
      'mega',
      'duivel',
      'lek',
      'rook',
      'rad',
      'olieRook',
      'sv',
    ])
      car.it[k] = 0;
    Object.assign(car.it, { slot: null, schaal: 1, immuunT: 0, aiBox: false });
  };
  player.finished = false;
  put(player, begin, 0);
  state.boost.actief = 0;
  state.items.obj.length = state.items.raketten.length = 0;
  state.items.rookT = 0;
  state.items.flits.w = 0;
  rest.forEach((car, k) => {
    put(car, begin + [11, 19, 32, 46, -14][k], k % 2 ? 2.6 : -2.6);
  });
  if (what === 'boxes' || what.startsWith('lie-'))
    for (const car of rest.slice(1)) car.distance -= 80;
  if (what === 'boxes') rest[0].distance -= 60;
  state.camEye = state.camTarget = state.melding = null;
  const run = (seconds) => {
    for (let t = 0; t < seconds; t += 4 * STAP) {
      for (let k = 0; k < 4; k++) update(STAP);
      drawFrame(state, 4 * STAP);
    }
  };
  const real = engine.render;
  engine.render = () => {};
  run(0.4);
  const use = (car, item) => {
    car.it.slot = item;
    gebruikItem(state, car);
  };
  if (what === 'wheel') gkRadStart(state, player);
  else if (what === 'boom3')
    for (const car of rest.slice(0, 3)) itExplosie(state, car.group.position.toArray(), 1);
  else if (what.startsWith('lie-')) {
    // Left on the road before the player, who has stopped to look.
    use(rest[0], what.slice(4));
    player.speed = 1;
    player.finished = true;
  } else if (what.startsWith('hold-')) player.it.slot = what.slice(5);
  else if (what.startsWith('hit-')) itRaak(state, player, what.slice(4), rest[0], 1);
  else if (what.startsWith('see-')) use(rest[0], what.slice(4));
  else if (!['boxes', 'road'].includes(what)) use(player, what);
  run(Number(ago));
  engine.render = real;
  const { info } = engine.renderer;
  // Long enough for the race display to be painted anew.
  drawFrame(state, 0.03);
  return `${what}: ${info.render.calls} draws, ${info.render.triangles} triangles`;
}

const asked = readOptions('/tmp/items.png');
await takePictures(asked, async (page, entry) => {
  const [id, meters = '300', what = 'boxes', ago = '0.5'] = entry.split(':');
  await enterRace(page, id, asked.options);
  return page.evaluate(stage, { meters: Number(meters), what, ago });
});
