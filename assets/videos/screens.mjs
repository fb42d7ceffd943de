// What the big screens beside the road show: seen from 60 m at 200 km/h, so large shapes, slow cameras
// and one or two cuts.
import { startRace } from '../../dev/page/racepage.mjs';

/**
 * Both the clock step and the picture counts follow from this: a shot of 6.4 s is 160 pictures of
 * 40 ms.
 */
const FPS = 25;
const SIZE = [512, 288];
const QUALITY = 'middel';

/** The places of the camera are metres to the left, up and ahead. */
const race = (id, seconds, at, from, to, more) => ({ id, seconds, at, from, to, fov: 40, ...more });
/**
 * What `more` gives wins over the distance and height set here. A studio shot has no `id`, and by
 * that `stage` tells it from a race.
 */
const studio = (type, colour, seconds, turn, more) => ({
  ...{ type, colour, seconds, turn, away: 6.2, high: 1.4 },
  ...more,
});

/** "best" is the moment of the still (s). */
const FILMS = [
  {
    name: 'gk_showroom_a',
    best: 3,
    shots: [studio('hyper', '#ff6600', 6.4, [0.3, 2.2])],
  },
  {
    name: 'gk_showroom_b',
    best: 1.8,
    shots: [
      studio('furia', '#e11d48', 2.2, [0.25, 0.6], { dawns: true, high: 0.9 }),
      studio('elektra', '#2563eb', 2.2, [-0.3, -0.7], { dawns: true, high: 0.9 }),
      studio('brute', '#facc15', 2.4, [0.35, 0.8], { dawns: true, away: 7.6 }),
    ],
  },
  {
    name: 'gk_heli_monaco',
    best: 1,
    shots: [
      race('gp-monaco', 3.4, 700, [6, 14, -22], [-5, 10, -14]),
      race('gp-monaco', 3, 1900, [5, 13, 22], [-4, 9, 13]),
    ],
  },
  {
    name: 'gk_heli_tokio',
    best: 1.2,
    shots: [
      race('stad-tokio', 3.4, 420, [8, 15, -24], [-6, 10, -15]),
      race('stad-tokio', 3, 1300, [7, 13, 24], [-4, 9, 13]),
    ],
  },
  {
    name: 'gk_heli_spa',
    best: 2,
    shots: [
      race('gp-spa', 3.4, 900, [26, 16, -20], [20, 11, 12]),
      race('gp-spa', 3, 4300, [-24, 15, 22], [-18, 11, -8]),
    ],
  },
  {
    name: 'gk_stunt_looping',
    best: 3,
    shots: [race('stunt-1', 6.4, 650, [58, 22, -34], [46, 17, -20], { stands: 770 })],
  },
  {
    name: 'gk_stunt_hoepel',
    best: 3,
    shots: [race('stunt-1', 6.4, 4200, [5, 5, -17], [-4, 4, -13])],
  },
  {
    name: 'gk_stunt_schroef',
    best: 3,
    shots: [
      race('stunt-2', 3.6, 1930, [42, 14, -40], [34, 10, 10], { stands: 2080 }),
      race('stunt-2', 2.8, 1960, [6, 6, -18], [3, 5, -13]),
    ],
  },
  {
    name: 'gk_stunt_lanceer',
    best: 3,
    shots: [
      race('stunt-3', 3.4, 2930, [34, 8, -20], [28, 4, 24], { stands: 3060 }),
      race('stunt-3', 3, 2970, [9, 4, 12], [5, 3, 9]),
    ],
  },
];

/** Lets the page's side of these films do something (camera.ts). */
const camera = (page, work, given) =>
  page.evaluate(
    async ({ work, given }) => {
      // This runs in the page, so the server of the page resolves the path. Functions can't cross
      // into the page, hence `work` is a name and `given` plain data.
      const eye = await import(/* @vite-ignore */ '/assets/videos/camera.ts');
      return eye[work](...given);
    },
    { work, given },
  );

/**
 * Loading a race needs time that passes by itself, so the clock flows until `startRace` is done.
 * It stands still again before the camera is placed; from then on `picture` alone moves it.
 */
async function stage(page, shot) {
  await page.evaluate(() => window.filmClock.flow(true));
  if (shot.id) await startRace(page, shot.id, { kwaliteit: QUALITY });
  await page.evaluate(() => window.filmClock.flow(false));
  await camera(page, shot.id ? 'stageRace' : 'stageStudio', [shot]);
}

/** The shot of a picture, and which of its pictures that is. */
function shotAt(shots, nr) {
  // `first` is the number of the shot's first picture. With shots of 3.4 and 3 s, 85 and 75
  // pictures, number 85 is picture 0 of the second shot and 160 gives null.
  let first = 0;
  for (const shot of shots) {
    const count = Math.round(shot.seconds * FPS);
    if (nr < first + count) return { shot, k: nr - first, count };
    first += count;
  }
  return null;
}

/**
 * Pictures have to be asked for in order: a shot is staged at its picture 0 alone, and each call
 * moves the page's clock by one picture. Starting halfway a shot would draw whatever was staged
 * before.
 */
export default FILMS.map(({ name, best, shots }) => ({
  name,
  size: SIZE,
  fps: FPS,
  begin: async () => {},
  async picture(page, nr) {
    const now = shotAt(shots, nr);
    if (!now) return null;
    const { shot, k, count } = now;
    if (k === 0) await stage(page, shot);
    await page.evaluate((ms) => window.filmClock.step(ms), 1000 / FPS);
    // The progress runs from 0 to 1 with both ends included: of 85 pictures the last has 84 / 84.
    // A shot of one picture would divide zero by zero.
    const url = await camera(page, 'picture', [shot, k / (count - 1), 1 / FPS, SIZE]);
    return Buffer.from(url.split(',')[1], 'base64');
  },
  videos: [{ name, height: SIZE[1], most: 400 }],
  still: Math.round(best * FPS),
}));
