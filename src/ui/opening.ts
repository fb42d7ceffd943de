/** The way from the start screen to the menu, one act after another. */
import { type Act, end, play } from '../core/acts';
import { addressValue, layerOn } from '../core/base/address';
import { merkId } from '../core/base/brand';
import { isTouchDevice } from '../core/base/device';
import { reportFault } from '../core/base/guard';
import { visitStore } from '../core/base/storage';
import { gkT } from '../core/base/text';
import type { BrandShow } from '../films/brand/film';
import { brandFilm } from '../films/brand/state';
import { playIntroFilm } from '../films/introfilm';
import { type Behind, fetchLogo, playMakerLogo } from '../films/makerlogo';
import type { OpeningFilm } from '../films/opening/film';
import { askEncoder } from '../films/recorder/asked';
import { videoUrl } from '../films/videos';
import { mixer } from '../sound/mixer';
import { geluid } from '../sound/sound';
import { el, make, mustFind } from './base/dom';
import { returnPanel } from './base/languages';
import { toonMenu } from './base/menu';
import { takeQuickMenu } from './pageboot';

/** The app asks so often whether it may make sound, this long apart (ms), before it waits for a tap. */
const APP_ASKS = 4;
const APP_WAITS = 150;
/** The menu comes when the film isn't here so long after the logo (ms). */
const FILM_WAITS = 5000;

/** The one act from which the page may be left at once. */
export const START_SCREEN = 'start screen';

/** Kept for a visit: whoever comes back from a reload has seen the logo. */
const LOGO_SEEN = 'gk-logo-gezien';

/** What the game's makers asked for on the start screen. */
const asked = {
  /** times are shown, from this moment on (ms) */
  times: null as number | null,
  /** the film is shot live */
  film: false,
  /** the logo is drawn in one of these ways */
  logo: null as keyof typeof LOGOS | null,
};

/** Points of light as ever, with and without smooth edges, and the name in the page's own letters. */
const LOGOS = {
  1: {},
  2: { antialias: true },
  3: { antialias: false, ratio: 1 },
  4: 'letters',
} as const;

/**
 * Waits for the player's first press, which also lets the page make sound. Where a film plays on it,
 * it stays below the logo.
 */
function startScreen(overlay: HTMLElement, filmFollows: boolean): Act {
  const begin = (): void => end(screen);
  const measure = (what: Partial<typeof asked>) => (): void => {
    Object.assign(asked, what, { times: performance.now() });
    // The menu behind doesn't show while this comes.
    void import('../films/times').then(begin, begin);
  };
  const screen: Act = {
    name: START_SCREEN,
    overlay: filmFollows ? undefined : overlay,
    keys: {
      ...{ Enter: begin, Space: begin },
      'Shift+KeyO': askEncoder,
      'Shift+KeyT': measure({ film: true }),
      'Shift+Digit1': measure({ logo: 1 }),
      'Shift+Digit2': measure({ logo: 2 }),
      'Shift+Digit3': measure({ logo: 3 }),
      'Shift+Digit4': measure({ logo: 4 }),
    },
  };
  mustFind('opening-start').addEventListener('click', begin);
  return screen;
}

/** A phone has neither mouse nor keys. */
function speakOfTouch(screen: HTMLElement): void {
  const start = screen.querySelector('#opening-start');
  const hint = screen.querySelector('.op-hint');
  if (!isTouchDevice() || !start || !hint) return;
  start.textContent = `▶ ${gkT('Tik om te starten', 'Tap to start', 'Tippe zum Starten', 'Toca para empezar')}`;
  hint.textContent = gkT(
    'Zet je geluid aan',
    'Turn your sound on',
    'Schalte den Ton ein',
    'Activa el sonido',
  );
}

/** The game itself drives behind the title, where there is a film of it. */
function showDemo(screen: HTMLElement): void {
  const src = layerOn('v192') && videoUrl('demo_start');
  if (!src) return;
  const film = make('video', { klasse: 'gk192-video', attr: { src, loop: '', playsinline: '' } });
  film.muted = true;
  film.addEventListener('playing', () => film.classList.add('in'), { once: true });
  screen
    .querySelector('.op-achter')
    ?.after(film, make('div', { klasse: 'gk192-waas', attr: { 'aria-hidden': 'true' } }));
  // Without it the road behind the title moves on.
  void film.play().catch(() => {});
}

/** The app begins by itself as soon as it may make sound, or else shows its button. */
async function beginInApp(screen: Act): Promise<void> {
  for (let k = 0; k < APP_ASKS; k++) {
    geluid.init();
    await new Promise((go) => setTimeout(go, APP_WAITS));
    if (mixer?.ctx.state === 'running') {
      end(screen);
      return;
    }
  }
  document.documentElement.classList.remove('gk-app-start');
}

/** The film of the one brand that has its own; nobody else loads it. */
async function loadFilm(screen: HTMLElement): Promise<OpeningFilm | null> {
  try {
    const { makeOpeningFilm } = await import('../films/opening/film');
    return makeOpeningFilm(screen);
  } catch (fault) {
    reportFault('opening film', fault);
    return null;
  }
}

/** Who asks for no intro, or for the speed test, is in the menu at once. */
const withoutOpening = (): boolean =>
  addressValue('intro') !== '1' &&
  (location.search.includes('nointro') ||
    addressValue('debug') !== null ||
    addressValue('bench') === '1');

async function playFilm(screen: HTMLElement, film: Promise<OpeningFilm | null>): Promise<void> {
  // A slow connection may still be bringing it.
  const late = new Promise<null>((go) => setTimeout(go, FILM_WAITS, null));
  const here = await Promise.race([film, late]);
  if (here) await here.play();
  else screen.remove();
}

declare global {
  interface Window {
    /** starts and stops the game's own film from outside the page */
    __zbFilm?: { start: () => void; stop: () => void; trailer: () => unknown };
  }
}

/** The game shoots its film anew, for whoever asks for that: by the address, or to record it. */
const shootsFilm = (): boolean =>
  addressValue('intro') === 'auto' || brandFilm.hears !== null || asked.film;

const ownFilm = {
  shown: null as Promise<BrandShow> | null,
  busy: false,
  /** stopped, maybe before it had begun to load */
  over: false,
};

function loadOwnFilm(): Promise<BrandShow> {
  ownFilm.shown ??= import('../films/brand/film').then((f) => f.loadBrandFilm());
  return ownFilm.shown;
}

/** Whichever of them loads or plays. */
function stopOwnFilm(): void {
  Object.assign(ownFilm, { over: true, busy: false });
  void ownFilm.shown?.then(async () => (await import('../films/brand/film')).zbStop());
}

/** The film gets ready behind the logo. */
const filmBehind: Behind = {
  begin() {
    if (ownFilm.shown || ownFilm.over || addressValue('voorladen') === '0') return;
    ownFilm.busy = true;
    loadOwnFilm()
      .then((show) => show.loaded)
      .catch((fault) => reportFault('trailer', fault))
      .finally(() => {
        ownFilm.busy = false;
      });
  },
  busy: () => ownFilm.busy,
  drop: stopOwnFilm,
};

async function playLogo(onLive: () => void, behind?: Behind): Promise<void> {
  visitStore.write(LOGO_SEEN, '1');
  const { logo } = asked;
  const way = logo && LOGOS[logo];
  if (way !== 'letters') {
    const trial = logo && way && { ...way, drawn: (await import('../films/times')).timeLogo(logo) };
    if (await playMakerLogo({ onLive, behind, trial: trial ?? undefined })) return;
  }
  const { playAnimatedLogo } = await import('../films/animatedlogo');
  await playAnimatedLogo(behind);
}

async function shootFilm(): Promise<void> {
  if (ownFilm.over) return;
  const cover: Act = { name: 'film comes', overlay: make('div', { klasse: 'gk-logo' }) };
  void play(cover);
  const film = await loadOwnFilm().catch((fault) => reportFault('trailer', fault));
  const over = film?.play();
  end(cover);
  await over;
}

/** Enter goes on to the circuits. */
const focusStart = (): void => el('btn-naar-circuits')?.focus({ preventScroll: true });

/**
 * Plays the opening; fulfilled when the menu has the page. Someone who comes back from a switch of
 * language is in his panel at once.
 */
export async function playOpening(): Promise<void> {
  const begin = el('opening');
  const page = document.documentElement.classList;
  if (begin) speakOfTouch(begin);
  page.remove('gk-wacht');
  if (!begin) return;
  const back = returnPanel();
  const noLogo = addressValue('qjlogo') === '0';
  const quick = takeQuickMenu() && (noLogo || visitStore.read(LOGO_SEEN) !== null);
  if (back || quick || withoutOpening()) {
    begin.remove();
    if (back) toonMenu(back);
    else focusStart();
    return;
  }
  const film = merkId() === 'mervald' ? loadFilm(begin) : null;
  const screen = startScreen(begin, film !== null);
  const started = play(screen);
  fetchLogo();
  window.__zbFilm = {
    start: () => end(screen),
    stop: stopOwnFilm,
    trailer: () => brandFilm.now,
  };
  // For someone who has already pressed something here it begins by itself.
  if (page.contains('gk-auto') || addressValue('intro') === 'auto') end(screen);
  else if (page.contains('gk-app') && !location.search.includes('intro=tik'))
    void beginInApp(screen);
  else {
    page.remove('gk-app-start');
    if (!film) showDemo(begin);
  }
  await started;
  begin.classList.toggle('speelt', film !== null);
  const hold = (): void => void film?.then((f) => f?.pause());
  const shoots = !film && shootsFilm();
  const { times } = asked;
  if (times !== null) void import('../films/times').then((t) => t.showTimes(times));
  if (!noLogo && brandFilm.hears === null) await playLogo(hold, shoots ? filmBehind : undefined);
  if (film) await playFilm(begin, film);
  else if (shoots) await shootFilm();
  else await playIntroFilm();
  focusStart();
}
