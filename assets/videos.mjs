// Films the game picture by picture, on a clock of its own, so that a film can be made anew whenever
// the game looks better:
//   node assets/videos.mjs logo demo
// It writes public/geluid/video/ and the list of what there is (src/data/videos.json). Needs Chromium
// and ffmpeg. --only NAME films one of a list, --out FOLDER writes a trial elsewhere. Without a
// kind of film it only brings the list up to date.
//
// A film in pieces may be made bit by bit: --pieces 4-6 takes only these, --browsers 3 takes so many at
// once, and --keep FOLDER keeps the pictures and the sound there: nothing is taken twice. The videos are made
// once all are there.
//
// A kind of film is a file in assets/videos/; its default export is a film, or a list of them:
//   name     what --only asks for
//   size     width and height of the page (px)
//   fps      pictures a second
//   address  parameters of a page with a recorder of its own
//   begin    (page) brings the page, which stands in the menu, to the first picture
//   picture  (page, nr) moves it on by a picture and answers that, or null after the last
//   form     of its pictures: jpg, unless told
//   pieces   the first picture of each piece, and the end of the last one; absent: it is one piece
//   skip     (page, count) goes past so many pictures
//   sound    (browser, server, page) what one hears in it, as WAV; `page` is one that has seen all of it
//   videos   what is made of the pictures, each with its file's name, its height (px), the most that
//            it may weigh (kB), and "from" and "to" (pictures) when it isn't all of them. "blend" lets
//            shots of so many pictures flow into each other, the last into the first
//   still    the picture that is kept as <name>.jpg
//   notes    further files that belong to them, as JSON
import {
  existsSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  renameSync,
  rmSync,
  writeFileSync,
} from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { parseArgs } from 'node:util';
import { newPage, startChromium } from '../dev/page/browser.mjs';
import { ownClock } from '../dev/page/clock.mjs';
import { openGame, serveSources } from '../dev/page/racepage.mjs';
import { encode, takeStill } from './videos/encode.mjs';

const ROOT = join(import.meta.dirname, '..');
const PLACE = join(ROOT, 'public/geluid/video');
const LIST = join(ROOT, 'src/data/videos.json');

const fileOf = (folder, { form = 'jpg' }, nr) =>
  join(folder, `${String(nr).padStart(5, '0')}.${form}`);

/** A page that stands at the film's first picture. */
async function openFilm(film, browser, server) {
  const [width, height] = film.size;
  const page = await newPage(browser, { viewport: { width, height } });
  page.on('pageerror', (e) => console.log(e.stack ?? e.message));
  await openGame(page, server, 'en', film.address);
  if (!film.address) await ownClock(page);
  await film.begin(page);
  return page;
}

/** Takes pieces from the list, in a browser of its own, until none is left. */
async function shoot(film, server, folder, pieces) {
  if (pieces.length === 0) return;
  const browser = await startChromium();
  try {
    const page = await openFilm(film, browser, server);
    let at = 0;
    for (let piece = pieces.shift(); piece; piece = pieces.shift()) {
      // Another program, which films into the same folder, has begun with it.
      if (existsSync(fileOf(folder, film, piece.from))) continue;
      if (piece.from > at) await film.skip(page, piece.from - at);
      for (at = piece.from; at < piece.to; at++) {
        const picture = await film.picture(page, at);
        if (!picture) break;
        const file = fileOf(folder, film, at);
        writeFileSync(`${file}.new`, picture);
        renameSync(`${file}.new`, file);
        if (at % 60 === 59) console.log(`${film.name}: picture ${at + 1}`);
      }
    }
  } finally {
    await browser.close();
  }
}

/** The pieces of a film of which pictures are missing, from the first of them on. */
function missing(film, folder, wanted) {
  const starts = film.pieces ?? [0, Number.POSITIVE_INFINITY];
  return starts.slice(1).flatMap((to, nr) => {
    let from = starts[nr];
    while (from < to && existsSync(fileOf(folder, film, from))) from++;
    return from < to && wanted(nr) ? [{ from, to }] : [];
  });
}

/** Tells the game which videos there are. */
function writeList() {
  const names = readdirSync(PLACE).flatMap((file) => file.match(/^(.*)\.mp4$/)?.[1] ?? []);
  const whole = names.filter((name) => existsSync(join(PLACE, `${name}.webm`)));
  writeFileSync(LIST, `${JSON.stringify(whole.sort(), null, 2)}\n`);
}

const { values, positionals } = parseArgs({
  allowPositionals: true,
  options: {
    only: { type: 'string' },
    out: { type: 'string', default: PLACE },
    keep: { type: 'string' },
    pieces: { type: 'string', default: '0-' },
    browsers: { type: 'string', default: '1' },
  },
});
mkdirSync(values.out, { recursive: true });
const [first, last = first] = values.pieces.split('-').map(Number);
const wanted = (nr) => nr >= first && (nr <= last || values.pieces.endsWith('-'));
const films = [];
for (const kind of positionals) films.push((await import(`./videos/${kind}.mjs`)).default);
const asked = films.flat().filter(({ name }) => !values.only || name === values.only);

async function make(film, server, folder) {
  mkdirSync(folder, { recursive: true });
  const todo = missing(film, folder, wanted);
  const many = film.pieces ? Number(values.browsers) : 1;
  await Promise.all(Array.from({ length: many }, () => shoot(film, server, folder, todo)));
  if (film.pieces && missing(film, folder, () => true).length > 0) return;
  const count = readdirSync(folder).filter((file) => /^\d+\.\w+$/.test(file)).length;
  let sound;
  if (film.sound) {
    sound = join(folder, 'sound.wav');
  }
  if (sound && !existsSync(sound)) {
    const browser = await startChromium();
    try {
      writeFileSync(
        sound,
        await film.sound(browser, server, () => openFilm(film, browser, server)),
      );
    } finally {
      await browser.close();
    }
  }
  const { out } = values;
  for (const video of film.videos) encode({ folder, film, count, video, sound, out });
  for (const [file, data] of Object.entries(film.notes ?? {}))
    writeFileSync(join(out, file), `${JSON.stringify(data)}\n`);
  if (film.still !== undefined) takeStill({ folder, film, out });
}

if (asked.length > 0) {
  const folder = values.keep ?? mkdtempSync(join(tmpdir(), 'film-'));
  const server = await serveSources();
  try {
    for (const film of asked) await make(film, server, join(folder, film.name));
  } finally {
    await server.close();
    if (!values.keep) rmSync(folder, { recursive: true });
  }
}
if (values.out === PLACE) writeList();
