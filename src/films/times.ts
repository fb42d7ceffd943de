/**
 * For the game's makers: how long the parts of the film's loading took, how the logo is drawn, and every
 * picture that came late, with what the game was doing then.
 */
import { engine } from '../core/picture/engine';
import { isDisplayed, make } from '../ui/base/dom';
import { BAR_TIME } from './brand/script';
import { brandFilm } from './brand/state';
import type { LogoPicture } from './makerlogo';

/** Both boards leave by themselves (ms). */
const LEAVES = { times: 12000, late: 120000 };
/** A picture is late from here on, and work of the film is told from here on (ms). */
const LATE = 24;
const LONG = 8;
/** The board is written every so many pictures, and holds the last so many late ones. */
const EVERY = 15;
const KEEPS = 40;
/** The name of a part has so much room. */
const NAME = 24;
/** The logo tells about itself this often (s). */
const LOGO_EVERY = 0.5;

const BOARD =
  'position:fixed;z-index:100001;padding:10px 14px;border-radius:10px;white-space:pre-wrap;' +
  'font:600 14px/1.5 monospace;color:#fff;background:rgb(10 4 6 / 0.86);pointer-events:none;';

/** Each part with the page's time when it was done (ms). */
const marks: [string, number][] = [];
let clicked: number | null = null;
let board: HTMLElement | null = null;
/** The longest picture of the film since the last look (ms). */
let longest = 0;
/** how the logo is drawn */
let logo = '';

/** Shows the times, counted from the press that asked for them. */
export function showTimes(since: number): void {
  clicked = since;
  watchPictures();
}

/** Tells on the same board how the points of light are drawn in one of their ways. */
export function timeLogo(way: number): (picture: LogoPicture) => void {
  const seen = { pictures: 0, slowest: 0, late: 0, draw: 0, since: 0 };
  const slow: string[] = [];
  return ({ t, dt, late, draw, points, ratio, warm }) => {
    seen.pictures++;
    seen.since += dt;
    seen.slowest = Math.max(seen.slowest, 1000 * dt);
    seen.late = Math.max(seen.late, late);
    seen.draw = Math.max(0.9 * seen.draw, draw);
    if (seen.since < LOGO_EVERY) return;
    slow.push(`${t.toFixed(1)}:${seen.slowest.toFixed(0)}`);
    logo = [
      `logo t=${t.toFixed(2)} fps=${(seen.pictures / seen.since).toFixed(0)}`,
      `traagst=${seen.slowest.toFixed(0)}ms variant=${way} n=${points}`,
      `px=${ratio.toFixed(2)} ${innerWidth}x${innerHeight}`,
      `render=${seen.draw.toFixed(0)}ms js=${seen.late.toFixed(0)}ms`,
      `canvas=${document.querySelectorAll('canvas').length} verloren=${window.__gkCtxLost ?? 0}`,
      `timerlag=${window.__gkLag ?? 0}ms warm=${warm.toFixed(0)}ms  |  ${slow.slice(-16).join(' ')}`,
    ].join(' ');
    Object.assign(seen, { pictures: 0, slowest: 0, late: 0, since: 0 });
  };
}

function gkFilmToon(done = false): void {
  if (clicked === null) return;
  const from = clicked;
  board ??= make('div', { id: 'gk-filmtijd', attr: { style: `${BOARD}left:12px;bottom:12px` } });
  if (!board.isConnected) document.body.append(board);
  board.textContent = [
    'FILM LADEN (seconden na klik)',
    ...marks.map(
      ([name, at]) => `${name.slice(0, NAME).padEnd(NAME)}${((at - from) / 1000).toFixed(1)}`,
    ),
  ].join('\n');
  if (done) setTimeout(() => board?.remove(), LEAVES.times);
}

/** A part of the loading is done; the last one is the first picture. */
export function gkFilmMerk(name: string, last = false): void {
  marks.push([name, performance.now()]);
  gkFilmToon(last);
}

/** Times one picture of the film. */
export function timePicture<T>(work: () => T): T {
  if (clicked === null) return work();
  const begun = performance.now();
  try {
    return work();
  } finally {
    longest = Math.max(longest, performance.now() - begun);
  }
}

interface Counts {
  shader: number;
  tex: number;
  geo: number;
}

const counts = (): Counts => ({
  shader: engine?.renderer.info.programs?.length ?? 0,
  tex: engine?.renderer.info.memory.textures ?? 0,
  geo: engine?.renderer.info.memory.geometries ?? 0,
});

/** What the card was given since the last picture. */
function given(now: Counts, before: Counts): string {
  const least = { shader: 0, tex: 0, geo: 5 };
  const parts = (Object.keys(least) as (keyof Counts)[])
    .filter((k) => now[k] - before[k] > least[k])
    .map((k) => `+${now[k] - before[k]} ${k}`);
  return parts.length ? `(${parts.join(' ')})` : '';
}

/** The films that are in the page to be looked at. */
const films = (): HTMLVideoElement[] => [...document.querySelectorAll<HTMLVideoElement>('.qjv')];

/** What those that one sees are doing: they play, stand or are over, and where (s). */
const playingFilms = (): string =>
  films()
    .filter(isDisplayed)
    .map((film) => `${film.ended ? 'E' : film.paused ? 'P' : 'S'}${film.currentTime.toFixed(1)}`)
    .join('');

/** Pictures of each that were never seen, of all so far. */
const lostPictures = (): string =>
  films()
    .map((film) => film.getVideoPlaybackQuality?.())
    .map((q) => (q ? `${q.droppedVideoFrames}/${q.totalVideoFrames}` : '?'))
    .join(' ');

/** The shot that the game's own film is at, after its music's bars. */
const playingShot = (): string => {
  const film = brandFilm.now;
  return film?.shot ? `m${(film.seconds / BAR_TIME).toFixed(1)}${film.shot}` : '';
};

/** Follows every picture of the page, whoever has it. */
function watchPictures(): void {
  if (document.getElementById('gk-meet')) return;
  const place = make('div', { id: 'gk-meet', attr: { style: `${BOARD}left:8px;top:8px` } });
  document.body.append(place);
  const begun = performance.now();
  const late: string[] = [];
  let last = 0;
  let lost = '';
  let n = 0;
  let before = counts();
  const look = (now: number): void => {
    if (now - begun > LEAVES.late) {
      place.remove();
      return;
    }
    const after = counts();
    if (last) {
      n++;
      const gap = now - last;
      if (gap > LATE) {
        const work = longest > LONG ? `(L${Math.round(longest)})` : '';
        const at = [`t${((now - begun) / 1000).toFixed(1)}`, playingShot(), playingFilms()];
        const where = at.filter(Boolean).join(':');
        late.push(`${where}=${Math.round(gap)}${work}${given(after, before)}`);
      }
      longest = 0;
      // What was lost is told also when the films have gone.
      lost = lostPictures() || lost;
      if (n % EVERY === 1)
        place.textContent = [
          `meting  fps~${Math.round((1000 * n) / (now - begun))}  logovideo verloren beelden: ${lost || '-'}`,
          `haperingen (>${LATE}ms): ${late.slice(-KEEPS).join('  ')}`,
          logo,
        ].join('\n');
    }
    before = after;
    last = now;
    requestAnimationFrame(look);
  };
  requestAnimationFrame(look);
}
