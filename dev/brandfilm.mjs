// Shows moments of the film that the game shoots of itself, by its bars, and what each picture took:
//   node dev/brandfilm.mjs 0.5 1.2 4.5
// "all" is one from each shot. Options as for dev/films.mjs: --kwaliteit laag --size 844x390.
import { readOptions, takePictures } from './page/pictures.mjs';
import { startFilm } from './page/racepage.mjs';

const BAR = (4 * 60) / 140;
const ALL = [
  0.6, 1.25, 1.8, 2.25, 2.8, 3.5, 4.4, 5.5, 6.5, 7.8, 9, 9.8, 10.6, 11.4, 12.1, 13, 13.7, 13.9, 15,
];

const asked = readOptions('/tmp/brandfilm.png');
asked.entries = asked.entries.flatMap((e) => (e === 'all' ? ALL.map(String) : [e]));
const { kwaliteit, address } = asked.options;
asked.options.address = `filmopname=1&mettekst=alles&q=${kwaliteit}&${address}`;
const FPS = 60;
let at = 0;

await takePictures(asked, async (page, entry) => {
  if (at === 0) await startFilm(page);
  const count = Math.round(Number(entry) * BAR * FPS) - at;
  at += count;
  return page
    .evaluate(
      async ([count, ms]) => {
        const { engine } = await import('/src/core/picture/engine.ts');
        const { spoel, stap, beeld } = window.__opname;
        await spoel(count - 1, ms);
        // The film's finish is a picture of its own: both count.
        const { info } = engine.renderer;
        info.autoReset = false;
        info.reset();
        stap(ms);
        const { calls, triangles } = info.render;
        info.autoReset = true;
        await beeld();
        return `${calls} draws, ${triangles} triangles`;
      },
      [count, 1000 / FPS],
    )
    .then((told) => `${entry}: ${told}`);
});
