// The 3D picture of the game's own film alone, in two halves: texts and sounds come live, in the
// player's language. A large video (film_a, film_b) and a small one of each, and what the player needs
// to know of them.
import { at, BAR, ENDS, FPS, pieces, skip, startFilm } from './ownfilm.mjs';

/** The second half begins with the devil mode (bars). */
const SPLIT = 9.5;

const half = (name, from, to, most) => [
  { name, from, to, height: 1080, most },
  { name: `${name}_720`, from, to, height: 720, most: most / 2 },
];

export default {
  name: 'film',
  size: [1920, 1080],
  fps: FPS,
  address: 'filmopname=1&q=ultra',
  pieces,
  begin: startFilm,
  skip,
  async picture(page) {
    const url = await page.evaluate((ms) => {
      if (window.__opname.stap(ms).klaar) return null;
      return document.getElementById('gl').toDataURL('image/jpeg', 0.95);
    }, 1000 / FPS);
    return url && Buffer.from(url.split(',')[1], 'base64');
  },
  videos: [...half('film_a', 0, at(SPLIT), 16000), ...half('film_b', at(SPLIT), undefined, 12000)],
  notes: { 'film_info.json': { split: at(SPLIT) / FPS, eind: ENDS * BAR, ofs: 1 / FPS } },
};
