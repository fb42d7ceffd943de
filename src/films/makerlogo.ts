/**
 * The maker's logo before the menu: two halves of a recording, which play smoothly however busy the
 * page is, or else the same points of light drawn live.
 */
import './opening.css';
import { type Act, end, play, playing } from '../core/acts';
import { addressValue } from '../core/base/address';
import { reportFault } from '../core/base/guard';
import { gkT } from '../core/base/text';
import { makeRenderer } from '../core/picture/renderer';
import { playLogoMusic } from '../sound/logomusic';
import { make } from '../ui/base/dom';
import { LIGHT_TIME, MAKER_FONT, makeLightPoints } from './lightpoints';
import { videoUrl } from './videos';

/**
 * How long it waits for its recording, for its letters and for what gets ready behind it, and until it
 * is over whatever happens (s).
 */
const WAITS = { video: 3, letters: 1.2, behind: 30, all: 15 };
/** When the caption shows, and from when on the whole name stands (s). */
const CAPTION = [2.9, 5] as const;
const STANDS = 4.4;
/** The second half begins so long before the first one's end, below it (s). */
const BEFORE_END = 0.07;
/** Drawn live, it begins once so many pictures in a row came this fast, or after so long (s). */
const CALM = { pictures: 3, fast: 0.025, longest: 1.5 };

/** Soft points need no more pixels from side to side than this. */
const SHARPEST = 1920;

/** What gets ready behind the logo, which waits for it with its name standing. */
export interface Behind {
  /** it may begin, unless it has: the logo is in nobody's way now */
  begin: () => void;
  busy: () => boolean;
  /** the player wants none of it */
  drop: () => void;
}

/** How a picture of the points of light was drawn. */
export interface LogoPicture {
  /** the logo's time, and the time since its last picture (s) */
  t: number;
  dt: number;
  /** from the display's call until it was drawn, the drawing, and the wait for calm pictures before (ms) */
  late: number;
  draw: number;
  warm: number;
  points: number;
  /** pixels of its canvas to one of the page */
  ratio: number;
}

/** What its makers try on a slow device: points of light drawn in another way, and timed. */
interface LogoTrial {
  antialias?: boolean;
  ratio?: number;
  drawn: (picture: LogoPicture) => void;
}

/** One way to show the logo. */
interface Form {
  /** it moves well however busy the page is */
  byItself: boolean;
  /**
   * Goes on by a picture, and while it waits no further than to the standing name; answers the logo's
   * time (s), null when it is over.
   */
  draw: (dt: number, waits: boolean, now: number) => number | null;
  free: () => void;
}

/** A bar under a logo that waits; it shows while the logo's class is "wacht". */
export const loadBar = (): HTMLElement => make('i', { klasse: 'qj-laad' });

type Halves = readonly [string, string];
let halves: Promise<Halves | null> | undefined;

async function fetchFile(name: string): Promise<string> {
  const url = videoUrl(name);
  if (!url) throw new Error(`no video ${name}`);
  const answer = await fetch(url);
  if (!answer.ok) throw new Error(`http ${answer.status}`);
  return URL.createObjectURL(await answer.blob());
}

/** Fetches the recording while the start screen waits, where there is one. */
export function fetchLogo(): void {
  if (!videoUrl('qj_a') || !videoUrl('qj_b') || addressValue('qjlogo') === 'webgl') return;
  halves ??= Promise.all([fetchFile('qj_a'), fetchFile('qj_b')]).catch((fault) => {
    reportFault('logo', fault);
    return null;
  });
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
    const film = make('video', {
      klasse: 'qjv',
      attr: { src, playsinline: '', preload: 'auto' },
    });
    film.muted = true;
    film.disablePictureInPicture = true;
    return film;
  });
  // One at a time: Firefox stops a film that is put in together with another one.
  layer.prepend(first);
  layer.prepend(second);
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
    byItself: true,
    draw: (_, waits) => {
      if (failed || second.ended) return null;
      if (!turn && !waits && (first.ended || first.duration - first.currentTime < BEFORE_END)) {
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

async function drawnLive(layer: HTMLElement, trial?: LogoTrial): Promise<Form> {
  await Promise.race([
    document.fonts.load(`800 112px ${MAKER_FONT}`).catch(() => {}),
    after(WAITS.letters),
  ]);
  const r = makeRenderer({ antialias: trial?.antialias ?? true });
  const canvas = r.domElement;
  layer.prepend(canvas);
  const points = makeLightPoints(r);
  let music: (() => void) | undefined;
  let waited = 0;
  let calm = 0;
  let t = 0;
  let drawn = -1;
  let size = '';
  return {
    byItself: false,
    draw: (dt, waits, now) => {
      const wanted = `${innerWidth} ${innerHeight}`;
      if (wanted !== size) {
        size = wanted;
        const sharp = Math.min(2, devicePixelRatio || 1, SHARPEST / innerWidth);
        r.setPixelRatio(trial?.ratio ?? sharp);
        r.setSize(innerWidth, innerHeight, false);
        drawn = -1;
      }
      if (music) t += Math.min(0.05, dt);
      else {
        waited += dt;
        calm = dt > 0 && dt < CALM.fast ? calm + 1 : 0;
        if (calm >= CALM.pictures || waited > CALM.longest) music = playLogoMusic();
      }
      if (waits) t = Math.min(t, STANDS);
      // A name that stands still is drawn once: whatever it waits for has the machine.
      if (waits && t === drawn) return t;
      drawn = t;
      const begun = performance.now();
      points.draw(t);
      trial?.drawn({
        ...{ t, dt, points: points.count, ratio: r.getPixelRatio(), warm: 1000 * waited },
        ...{ late: begun - now, draw: performance.now() - begun },
      });
      return t < LIGHT_TIME ? t : null;
    },
    free: () => {
      music?.();
      points.free();
      r.dispose();
    },
  };
}

interface LogoOptions {
  /** it is drawn live and needs the page for itself */
  onLive?: () => void;
  behind?: Behind;
  trial?: LogoTrial;
}

async function chooseForm(layer: HTMLElement, { onLive, trial }: LogoOptions): Promise<Form> {
  const urls = await Promise.race([halves ?? null, after(WAITS.video)]);
  if (urls) return recorded(layer, urls);
  onLive?.();
  return drawnLive(layer, trial);
}

/** Plays the logo; neither keys nor fingers shorten it. False when it can be shown in no way. */
export async function playMakerLogo(options: LogoOptions = {}): Promise<boolean> {
  const { behind } = options;
  const tekst = gkT('made by', 'made by', 'gemacht von', 'creado por');
  const caption = make('p', { tekst });
  const layer = make('div', { klasse: 'gk-logo' }, caption, behind && loadBar());
  let form: Form | undefined;
  let passed = 0;
  let waited = 0;
  const logo: Act = {
    name: 'logo',
    overlay: layer,
    keys: behind && { Escape: behind.drop },
    borrow: [() => () => form?.free()],
    draw: (dt, now) => {
      const waits = waited < WAITS.behind && !!behind?.busy();
      const t = form ? form.draw(dt, waits, now) : 0;
      const stands = t !== null && t >= STANDS;
      if (form?.byItself || stands) behind?.begin();
      layer.classList.toggle('wacht', waits && stands);
      if (waits && stands) waited += dt;
      else passed += dt;
      caption.classList.toggle('in', t !== null && t > CAPTION[0] && t < CAPTION[1]);
      return t !== null && passed < WAITS.all;
    },
  };
  const over = play(logo);
  chooseForm(layer, options).then(
    (chosen) => {
      form = chosen;
      // It was over before it had begun.
      if (playing() !== logo) chosen.free();
    },
    (fault) => {
      reportFault('logo', fault);
      end(logo, 'failed');
    },
  );
  return (await over) !== 'failed';
}
