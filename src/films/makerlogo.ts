/**
 * The maker's logo before the menu: two halves of a recording, which play smoothly however busy the
 * page is, or else the same points of light drawn live.
 */
import './opening.css';
import { type Act, end, play, playing } from '../core/acts';
import { reportFault } from '../core/base/guard';
import { visitStore } from '../core/base/storage';
import { gkT } from '../core/base/text';
import { makeRenderer } from '../core/picture/renderer';
import { playLogoMusic } from '../sound/logomusic';
import { make } from '../ui/base/dom';
import { LIGHT_TIME, MAKER_FONT, makeLightPoints } from './lightpoints';
import { videoUrl } from './videos';

/** Kept for a visit: whoever comes back from a reload has seen it. */
export const LOGO_SEEN = 'gk-logo-gezien';

/** How long it waits for its recording and for its letters, and until it is over whatever happens (s). */
const WAITS = { video: 3, letters: 1.2, all: 15 };
/** When the caption shows (s). */
const CAPTION = [2.9, 5] as const;
/** The second half begins so long before the first one's end, below it (s). */
const BEFORE_END = 0.07;
/** Drawn live, it begins once so many pictures in a row came this fast, or after so long (s). */
const CALM = { pictures: 3, fast: 0.025, longest: 1.5 };

/** Soft points need no more pixels from side to side than this. */
const SHARPEST = 1920;

/** One way to show the logo. */
interface Form {
  /** goes on by a picture; answers the logo's time (s), null when it is over */
  draw: (dt: number) => number | null;
  free: () => void;
}

type Halves = readonly [string, string];
let halves: Promise<Halves | null> | undefined;

async function fetchFile(name: string): Promise<string> {
  const url = videoUrl(name);
  if (!url) throw new Error(`no video ${name}`);
  const answer = await fetch(url);
  if (!answer.ok) throw new Error(`http ${answer.status}`);
  return URL.createObjectURL(await answer.blob());
}

/** Fetches the recording while the start screen waits; false when there is none. */
export function fetchLogo(): boolean {
  if (!videoUrl('qj_a') || !videoUrl('qj_b')) return false;
  halves ??= Promise.all([fetchFile('qj_a'), fetchFile('qj_b')]).catch((fault) => {
    reportFault('logo', fault);
    return null;
  });
  return true;
}

const after = (seconds: number): Promise<null> =>
  new Promise((go) => setTimeout(() => go(null), 1000 * seconds));

/** The colour of the film's corner: the bars beside it shall not show. */
function cornerOf(film: HTMLVideoElement): string {
  const canvas = make('canvas', { attr: { width: '1', height: '1' } });
  const ctx = canvas.getContext('2d');
  ctx?.drawImage(film, 0, 0, 16, 16, 0, 0, 1, 1);
  const [r, g, b] = ctx?.getImageData(0, 0, 1, 1).data ?? [4, 6, 13];
  return `rgb(${r} ${g} ${b})`;
}

function recorded(layer: HTMLElement, urls: Halves): Form {
  const [first, second] = urls.map((src) => {
    const film = make('video', { attr: { src, playsinline: '', preload: 'auto' } });
    film.muted = true;
    film.disablePictureInPicture = true;
    return film;
  });
  layer.prepend(second, first);
  let music = (): void => {};
  let failed = false;
  const begin = (film: HTMLVideoElement): void =>
    void film.play().catch((fault) => {
      reportFault('logo', fault);
      failed = true;
    });
  first.addEventListener(
    'playing',
    () => {
      layer.style.background = cornerOf(first);
      music = playLogoMusic();
    },
    { once: true },
  );
  begin(first);
  let turn = false;
  return {
    draw: () => {
      if (failed || second.ended) return null;
      if (!turn && (first.ended || first.duration - first.currentTime < BEFORE_END)) {
        turn = true;
        begin(second);
      }
      if (first.ended && second.currentTime > 0) first.hidden = true;
      return first.currentTime + second.currentTime;
    },
    free: () => {
      music();
      for (const url of urls) URL.revokeObjectURL(url);
      halves = undefined;
    },
  };
}

async function drawnLive(layer: HTMLElement): Promise<Form> {
  await Promise.race([
    document.fonts.load(`800 112px ${MAKER_FONT}`).catch(() => {}),
    after(WAITS.letters),
  ]);
  const r = makeRenderer({ antialias: true });
  const canvas = r.domElement;
  layer.prepend(canvas);
  const points = makeLightPoints(r);
  let music: (() => void) | undefined;
  let waited = 0;
  let calm = 0;
  let t = 0;
  let size = '';
  return {
    draw: (dt) => {
      const wanted = `${innerWidth} ${innerHeight}`;
      if (wanted !== size) {
        size = wanted;
        r.setPixelRatio(Math.min(2, devicePixelRatio || 1, SHARPEST / innerWidth));
        r.setSize(innerWidth, innerHeight, false);
      }
      if (music) t += Math.min(0.05, dt);
      else {
        waited += dt;
        calm = dt > 0 && dt < CALM.fast ? calm + 1 : 0;
        if (calm >= CALM.pictures || waited > CALM.longest) music = playLogoMusic();
      }
      points.draw(t);
      return t < LIGHT_TIME ? t : null;
    },
    free: () => {
      music?.();
      points.free();
      r.dispose();
    },
  };
}

async function chooseForm(layer: HTMLElement, onLive: () => void): Promise<Form> {
  const urls = await Promise.race([halves ?? null, after(WAITS.video)]);
  if (urls) return recorded(layer, urls);
  onLive();
  return drawnLive(layer);
}

/**
 * Plays the logo; neither keys nor fingers shorten it. Whoever works in the background hears when it
 * is drawn live and needs the page for itself.
 */
export async function playMakerLogo(onLive = (): void => {}): Promise<void> {
  visitStore.write(LOGO_SEEN, '1');
  const tekst = gkT('made by', 'made by', 'gemacht von', 'creado por');
  const caption = make('p', { tekst });
  const layer = make('div', { klasse: 'gk-logo' }, caption);
  let form: Form | undefined;
  let passed = 0;
  const logo: Act = {
    name: 'logo',
    overlay: layer,
    borrow: [() => () => form?.free()],
    draw: (dt) => {
      passed += dt;
      if (!form) return passed < WAITS.all;
      const t = form.draw(dt);
      caption.classList.toggle('in', t !== null && t > CAPTION[0] && t < CAPTION[1]);
      return t !== null && passed < WAITS.all;
    },
  };
  const over = play(logo);
  chooseForm(layer, onLive).then(
    (chosen) => {
      form = chosen;
      // It was over before it had begun.
      if (playing() !== logo) chosen.free();
    },
    (fault) => {
      reportFault('logo', fault);
      end(logo);
    },
  );
  await over;
}
