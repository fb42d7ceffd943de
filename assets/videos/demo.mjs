// What one sees behind the title: three places, driven by the computer, in a loop without a seam.
import { driveTo, startRace } from '../../dev/page/racepage.mjs';
import { jpeg } from './picture.mjs';

/** Five steps of the race to a picture. */
const FPS = 24;
const STEPS = 5;
/** Pictures of a shot, and how many of them belong to the next one too: 12 s in all. */
const SHOT = 108;
const OVER = 12;

/** Circuit, how far from its start (m), the car. */
const SHOTS = [
  ['kust', 300, 'gt'],
  ['stad-tokio', 420, 'hyper'],
  ['gp-spa', 900, 'formule'],
];

async function goTo(page, [id, meters, type]) {
  await page.evaluate(() => window.filmClock.flow(true));
  await startRace(page, id, { kwaliteit: 'middel', camera: 'chase', weer: 'droog', type });
  await page.evaluate(() => window.filmClock.flow(false));
  await driveTo(page, meters, 6);
}

export default {
  name: 'demo',
  size: [1280, 720],
  fps: FPS,
  begin: (page) =>
    page.evaluate(
      async ({ steps, ms }) => {
        const load = (name) => import(/* @vite-ignore */ `/src/${name}.ts`);
        const now = await load('race/model/state');
        const { update, STAP } = await load('race/step');
        const { drawFrame } = await load('race/frame');
        window.drawPicture = () => {
          window.filmClock.step(ms);
          for (let k = 0; k < steps; k++) update(STAP);
          drawFrame(now.state, steps * STAP);
          return document.getElementById('gl');
        };
      },
      { steps: STEPS, ms: 1000 / FPS },
    ),
  async picture(page, nr) {
    const shot = SHOTS[nr / SHOT];
    if (shot) await goTo(page, shot);
    return nr < SHOTS.length * SHOT ? jpeg(page) : null;
  },
  videos: [{ name: 'demo_start', height: 720, most: 2000, blend: { shot: SHOT, over: OVER } }],
};
