// Films the game picture by picture, on a clock of its own, so that a film can be made anew whenever
// the game looks better:
//   node assets/videos.mjs logo demo
// It writes public/geluid/video/ and the list of what there is (src/data/videos.json). Needs Chromium
// and ffmpeg. --only NAME films one of a list, --out FOLDER writes a trial elsewhere. Without a
// kind of film it only brings the list up to date.
//
// A kind of film is a file in assets/videos/; its default export is a film, or a list of them:
//   name     what --only asks for
//   size     width and height of the page (px)
//   fps      pictures a second
//   begin    (page) brings the page, which stands in the menu, to the first picture
//   picture  (page, nr) moves it on by a picture and answers that as JPEG, or null after the last
//   videos   what is made of the pictures, each with its file's name, its height (px), the most that
//            it may weigh (kB), and "from" and "to" (pictures) when it isn't all of them. "blend" lets
//            shots of so many pictures flow into each other, the last into the first
//   still    the picture that is kept as <name>.jpg
import { execFileSync } from 'node:child_process';
import { existsSync, mkdirSync, mkdtempSync, readdirSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { parseArgs } from 'node:util';
import { newPage, startChromium } from '../dev/browser.mjs';
import { ownClock } from '../dev/clock.mjs';
import { openGame, serveSources } from '../dev/racepage.mjs';

const ROOT = join(import.meta.dirname, '..');
const PLACE = join(ROOT, 'public/geluid/video');
const LIST = join(ROOT, 'src/data/videos.json');

const ffmpeg = (...args) =>
  execFileSync('ffmpeg', ['-v', 'error', '-y', ...args.map(String)], { stdio: 'inherit' });

/** Takes every picture of a film; answers how many there are. */
async function shoot(film, page, folder) {
  await film.begin(page);
  for (let nr = 0; ; nr++) {
    const picture = await film.picture(page, nr);
    if (!picture) return nr;
    writeFileSync(join(folder, `${String(nr).padStart(5, '0')}.jpg`), picture);
    if (nr % 60 === 59) console.log(`${film.name}: ${nr + 1} pictures`);
  }
}

const sequence = (folder, fps, from, count) => [
  ...['-framerate', fps, '-start_number', from, '-t', count / fps],
  ...['-i', join(folder, '%05d.jpg')],
];

/** The pictures as ffmpeg reads them: in a row, or as shots that flow into each other. */
function source(folder, fps, count, { from = 0, to = count, height, blend }) {
  const scale = `scale=-2:${height}:flags=lanczos,format=yuv420p`;
  if (!blend)
    return {
      seconds: (to - from) / fps,
      args: [...sequence(folder, fps, from, to - from), '-vf', scale],
    };
  const { shot, over } = blend;
  const shots = count / shot;
  const inputs = Array.from({ length: shots }, (_, k) => sequence(folder, fps, k * shot, shot));
  inputs.push(sequence(folder, fps, 0, over));
  let last = '[0]';
  const steps = inputs.slice(1).map((_, k) => {
    const at = ((k + 1) * (shot - over)) / fps;
    const step = `${last}[${k + 1}]xfade=duration=${over / fps}:offset=${at}[x${k}]`;
    last = `[x${k}]`;
    return step;
  });
  // The first pictures come back at the end, so the film begins after them.
  const end = `${last}trim=start=${over / fps},setpts=PTS-STARTPTS,${scale}`;
  return {
    seconds: (shots * (shot - over)) / fps,
    args: [...inputs.flat(), '-filter_complex', [...steps, end].join(';')],
  };
}

/** Writes a video as MP4 with its index first, and as WebM. */
function encode(folder, film, count, video, out) {
  const { seconds, args } = source(folder, film.fps, count, video);
  const rate = `${Math.floor((video.most * 8) / seconds)}k`;
  const file = (kind) => join(out, `${video.name}.${kind}`);
  const x264 = ['-c:v', 'libx264', '-preset', 'veryslow', '-profile:v', 'high', '-crf', 21];
  ffmpeg(
    ...args,
    ...x264,
    '-maxrate',
    rate,
    '-bufsize',
    rate,
    '-movflags',
    '+faststart',
    '-an',
    file('mp4'),
  );
  const vp9 = ['-c:v', 'libvpx-vp9', '-crf', 31, '-b:v', rate, '-row-mt', 1, '-cpu-used', 2];
  ffmpeg(...args, ...vp9, '-an', file('webm'));
}

/** Tells the game which videos there are. */
function writeList() {
  const names = readdirSync(PLACE).flatMap((file) => file.match(/^(.*)\.mp4$/)?.[1] ?? []);
  const whole = names.filter((name) => existsSync(join(PLACE, `${name}.webm`)));
  writeFileSync(LIST, `${JSON.stringify(whole.sort(), null, 2)}\n`);
}

const { values, positionals } = parseArgs({
  allowPositionals: true,
  options: { only: { type: 'string' }, out: { type: 'string', default: PLACE } },
});
mkdirSync(values.out, { recursive: true });
const films = [];
for (const kind of positionals) films.push((await import(`./videos/${kind}.mjs`)).default);
const asked = films.flat().filter(({ name }) => !values.only || name === values.only);
if (asked.length > 0) {
  const folder = mkdtempSync(join(tmpdir(), 'film-'));
  const pictures = ({ name }) => join(folder, name);
  try {
    const server = await serveSources();
    const browser = await startChromium();
    const counts = [];
    try {
      for (const film of asked) {
        const [width, height] = film.size;
        const page = await newPage(browser, { viewport: { width, height } });
        page.on('pageerror', (e) => console.log(e.stack ?? e.message));
        await openGame(page, server, 'en');
        await page.evaluate(ownClock);
        mkdirSync(pictures(film));
        counts.push(await shoot(film, page, pictures(film)));
        await page.context().close();
      }
    } finally {
      await browser.close();
      await server.close();
    }
    for (const [nr, film] of asked.entries()) {
      for (const video of film.videos) encode(pictures(film), film, counts[nr], video, values.out);
      if (film.still === undefined) continue;
      const [{ name, height }] = film.videos;
      const one = sequence(pictures(film), film.fps, film.still, 1);
      ffmpeg(...one, '-vf', `scale=-2:${height}`, '-frames:v', 1, join(values.out, `${name}.jpg`));
    }
  } finally {
    rmSync(folder, { recursive: true });
  }
}
if (values.out === PLACE) writeList();
