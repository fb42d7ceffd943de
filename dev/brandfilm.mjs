// Shows moments of the film that the game shoots of itself, by its bars, and what each picture took:
//   node dev/brandfilm.mjs 0.5 1.2 4.5
// "all" is one from each shot. Options as for dev/films.mjs: --kwaliteit laag --size 844x390.
import { ownClock } from './clock.mjs';
import { readOptions, takePictures } from './pictures.mjs';

const BAR = (4 * 60) / 140;
const ALL = [
  0.6, 1.25, 1.8, 2.25, 2.8, 3.5, 4.4, 5.5, 6.5, 7.8, 9, 9.8, 10.6, 11.4, 12.1, 13, 13.7, 13.9, 15,
];

const asked = readOptions('/tmp/brandfilm.png', { from: { type: 'string', default: '0' } });
asked.entries = asked.entries.flatMap((e) => (e === 'all' ? ALL.map(String) : [e]));
const { kwaliteit } = asked.options;
let at = 0;
let begun = false;

await takePictures(asked, async (page, entry) => {
  if (!begun) {
    begun = true;
    await page.evaluate(ownClock);
    const pump = page.evaluate(`(async () => {
      window.starting = true;
      const { engine } = await import('/src/core/picture/engine.ts');
      while (window.starting) {
        window.filmClock.step(33);
        await new Promise((go) => setTimeout(go, 10));
      }
    })()`);
    await page.evaluate(async (level) => {
      const load = (name) => import(/* @vite-ignore */ `/src/${name}.ts`);
      (await load('core/base/settings')).keuze.kwaliteit = level;
      const { brandFilm } = await load('films/brand/state');
      const film = await load('films/brand/film');
      const started = new Promise((go) => {
        brandFilm.hears = (event) => {
          if (event !== 'muziek') return;
          window.starting = false;
          go();
        };
      });
      void film.playBrandFilm();
      await started;
    }, kwaliteit);
    await pump;
  }
  const seconds = Number(entry) * BAR - at;
  at += seconds;
  return page
    .evaluate(async (seconds) => {
      const { engine } = await import('/src/core/picture/engine.ts');
      await window.filmClock.run(seconds, engine);
      const { calls, triangles } = engine.renderer.info.render;
      return `${calls} draws, ${triangles} triangles`;
    }, seconds)
    .then((told) => `${entry}: ${told}`);
});
