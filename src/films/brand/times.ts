/**
 * For the game's makers: how long the parts of the film's loading took, and every picture that came
 * late afterwards, with what the game was doing then.
 */
import { engine } from '../../core/picture/engine';
import { make } from '../../ui/base/dom';
import { brandFilm } from './state';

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

const BOARD =
  'position:fixed;z-index:100001;padding:10px 14px;border-radius:10px;white-space:pre-wrap;' +
  'font:600 14px/1.5 monospace;color:#fff;background:rgb(10 4 6 / 0.86);pointer-events:none;';

/** Each part with the page's time when it was done (ms). */
const marks: [string, number][] = [];
let clicked: number | null = null;
let board: HTMLElement | null = null;
/** The longest picture of the film since the last look (ms). */
let longest = 0;

/** Shows the times, counted from the press that asked for them. */
export function showTimes(since: number): void {
  clicked = since;
  gkFilmToon();
  watchPictures();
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

/** Follows every picture of the page, whoever has it. */
function watchPictures(): void {
  if (document.getElementById('gk-meet')) return;
  const place = make('div', { id: 'gk-meet', attr: { style: `${BOARD}left:8px;top:8px` } });
  document.body.append(place);
  const begun = performance.now();
  const late: string[] = [];
  let last = 0;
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
        const shot = brandFilm.now?.shot;
        const work = longest > LONG ? `(L${Math.round(longest)})` : '';
        const at = `t${((now - begun) / 1000).toFixed(1)}${shot ? `:${shot}` : ''}`;
        late.push(`${at}=${Math.round(gap)}${work}${given(after, before)}`);
      }
      longest = 0;
      if (n % EVERY === 1)
        place.textContent = [
          `meting  fps~${Math.round((1000 * n) / (now - begun))}`,
          `haperingen (>${LATE}ms): ${late.slice(-KEEPS).join('  ')}`,
        ].join('\n');
    }
    before = after;
    last = now;
    requestAnimationFrame(look);
  };
  requestAnimationFrame(look);
}
