/**
 * The game's own film with its 3D picture from a recording, where there is one: the race goes on as
 * always, with texts and sounds, but the machine draws nothing heavy. The recording has two halves and
 * keeps to the film's clock.
 */
import './video.css';
import { addressValue } from '../../core/base/address';
import { fetchFile, fetchJson } from '../../core/base/files';
import { reportFault } from '../../core/base/guard';
import { isRecord } from '../../core/base/storage';
import { make } from '../../ui/base/dom';
import { videoUrl } from '../videos';
import { brandFilm } from './state';

/** What stands beside the halves (s of film). */
interface FilmVideoInfo {
  /** the second half takes over */
  split: number;
  /** the film ends */
  eind: number;
  /** how far the recording is behind the film's clock */
  ofs: number;
}

/** Behind by one picture, unless told. */
const BEHIND = 0.0167;
/** Further off than this it jumps; closer than the second it is left alone (s). */
const JUMPS = 0.5;
const CLOSE = 0.02;
/** Otherwise it runs faster or slower: by so much for each second that it is off, and at most. */
const PULL = 0.8;
const MOST = 0.08;
/** A change of pace that nobody sees isn't worth a stutter. */
const WORTH = 0.004;
/** Nothing is corrected so close to a half's end (s). */
const LAST = 0.2;
/** A film that is ready waits no longer for it (ms). */
const WAITS = 4000;
/** It stays for so long after the film's end (s). */
const STAYS = 0.5;
/** With "filmdbg=1" it tells where it is, every so many pictures. */
const TELLS = 30;

/** How fast a recording runs that is so far behind (s); null when it has to jump. */
export function paceFor(behind: number): number | null {
  if (Math.abs(behind) > JUMPS) return null;
  if (Math.abs(behind) < CLOSE) return 1;
  return 1 + Math.max(-MOST, Math.min(MOST, PULL * behind));
}

export interface FilmVideo {
  /** its first picture takes the place of the 3D one */
  place: () => void;
  /** keeps it at so many seconds of the film; its music may tell others, or null */
  follow: (seconds: number, heard?: number | null) => void;
  /** the 3D picture is drawn again */
  stop: () => void;
}

function seconds(value: unknown, otherwise: number): number {
  return typeof value === 'number' && value > 0 ? value : otherwise;
}

const readInfo = (data: unknown): FilmVideoInfo => {
  const told = isRecord(data) ? data : {};
  return {
    split: seconds(told.split, Number.POSITIVE_INFINITY),
    eind: seconds(told.eind, Number.POSITIVE_INFINITY),
    ofs: seconds(told.ofs, BEHIND),
  };
};

/** Two halves at these addresses, over a canvas. */
export function makeFilmVideo(
  urls: readonly string[],
  told: unknown,
  canvas: HTMLElement,
): FilmVideo {
  const info = readInfo(told);
  const [first, second] = urls.map((src) => {
    const film = make('video', {
      klasse: 'gk-fv qjv wacht',
      attr: { src, playsinline: '', preload: 'auto' },
    });
    film.muted = true;
    film.disablePictureInPicture = true;
    return film;
  });
  // Their first pictures are decoded out of sight.
  canvas.after(first, second);
  let now: HTMLVideoElement | null = null;
  let over = false;
  const tells = addressValue('filmdbg') === '1';
  let pictures = 0;
  let begun = 0;
  const tell = (t: number, heard: number | null): void => {
    begun ||= performance.now();
    if (pictures++ % TELLS > 0) return;
    const passed = (performance.now() - begun) / 1000;
    const times = [t, heard, passed, now?.currentTime ?? 0].map((s) => s?.toFixed(2) ?? '-');
    console.warn('filmvideo t', ...times);
  };
  const stop = (why = ''): void => {
    if (over) return;
    over = true;
    brandFilm.recorded = false;
    if (why) console.warn('filmvideo stopt', why);
    for (const film of [first, second]) {
      film.pause();
      film.remove();
    }
  };
  const play = (film: HTMLVideoElement, from: number): void => {
    film.classList.remove('wacht');
    film.currentTime = from;
    film.play().catch((fault) => {
      if (!over) reportFault('filmvideo', fault);
      stop('play');
    });
    now = film;
  };
  for (const film of [first, second])
    film.addEventListener('error', () => stop(film.error?.message ?? 'error'));
  second.addEventListener('playing', () => {
    first.classList.add('wacht');
    first.pause();
  });
  return {
    place() {
      if (over) return;
      const box = canvas.getBoundingClientRect();
      const parent = canvas.parentElement?.getBoundingClientRect();
      const style = {
        left: `${box.left - (parent?.left ?? 0)}px`,
        top: `${box.top - (parent?.top ?? 0)}px`,
        width: `${box.width}px`,
        height: `${box.height}px`,
        zIndex: getComputedStyle(canvas).zIndex,
      };
      for (const film of [first, second]) Object.assign(film.style, style);
      first.classList.remove('wacht');
      brandFilm.recorded = true;
    },
    follow(film, heard = null) {
      if (over) return;
      const t = film - info.ofs;
      if (tells) tell(t, heard);
      if (t > info.eind + STAYS) {
        stop();
        return;
      }
      if (!now) play(first, 0);
      if (now === first && t >= info.split) play(second, t - info.split);
      if (!now) return;
      const target = now === second ? t - info.split : t;
      if (now.paused || now.readyState < now.HAVE_CURRENT_DATA) return;
      if (target <= 0 || target >= now.duration - LAST) return;
      const pace = paceFor(target - now.currentTime);
      if (pace === null) now.currentTime = target;
      if (Math.abs((pace ?? 1) - now.playbackRate) > WORTH) now.playbackRate = pace ?? 1;
    },
    stop,
  };
}

interface Halves {
  urls: string[];
  info: unknown;
}

async function fetchHalves(): Promise<Halves | null> {
  const files = ['film_a', 'film_b'].map((name) => videoUrl(name));
  // Whoever films the film needs the 3D picture.
  if (addressValue('filmvideo') === '0' || brandFilm.hears || files.includes(null)) return null;
  try {
    const info = await fetchJson('geluid/video/film_info.json');
    const blob = async (file: Blob): Promise<string> => URL.createObjectURL(file);
    const urls = await Promise.all(files.map((file) => fetchFile(file ?? '', blob)));
    return { urls, info };
  } catch (fault) {
    reportFault('filmvideo', fault);
    return null;
  }
}

let halves: Promise<Halves | null> | undefined;

/** Fetches the recording while the film loads; null where there is none. */
export const fetchFilmVideo = (): Promise<Halves | null> => (halves ??= fetchHalves());

/** The recording, lying ready below the canvas; null when it isn't here in time. */
export async function openFilmVideo(canvas: HTMLElement): Promise<FilmVideo | null> {
  const late = new Promise<null>((go) => setTimeout(go, WAITS, null));
  const here = await Promise.race([fetchFilmVideo(), late]);
  return here && makeFilmVideo(here.urls, here.info, canvas);
}
