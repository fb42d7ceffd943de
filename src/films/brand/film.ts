/**
 * The film that the game shoots of itself: a hidden race on the coast, driven by the computer and cut
 * on the bars of its music. Everything in it happens in the pictures of one act, so that it looks the
 * same on any clock.
 */
import { type Act, end, play } from '../../core/acts';
import { reportFault } from '../../core/base/guard';
import { borrowSettings } from '../../core/base/settings';
import { gkT } from '../../core/base/text';
import { bootRace } from '../../race/boot';
import { showRace } from '../../race/loop';
import { state } from '../../race/model/state';
import type { RaceState } from '../../race/model/types';
import { endRace } from '../../race/rules/leave';
import { geluid } from '../../sound/sound';
import { picturesReady } from '../../track/land/groundmaps';
import { toonMenu } from '../../ui/base/menu';
import { showScreen } from '../../ui/base/screens';
import { skipFilm } from '../flyover';
import { trailerRig } from './camera';
import { type FilmClock, fetchFilmMusic, startClock } from './clock';
import { makeOverlay } from './overlay';
import { BAR, beginShot, ENDS, type Scene, SHOTS } from './script';
import { type BrandFilm, brandFilm, tell } from './state';

const CIRCUIT = 'kust';
/** Nobody reaches the finish while the film runs. */
const ENDLESS = 99;
/** Where the field begins (m), and how fast it is then, as a share of the highest speed. */
const BEGINS = { at: 170, pace: 0.55 };
/** The load bar never stands still: each second it does this share of what is left. */
const CREEPS = 0.2;
/** A slow picture moves the race by no more than this (s). */
const LONGEST_PICTURE = 0.1;

/** A film that loads or plays. */
export interface BrandShow {
  /** Plays it when it is loaded, unless it was stopped before. */
  play: () => Promise<void>;
  /** Ends it wherever it is; again it does nothing. */
  stop: () => void;
}

const newFilm = (): BrandFilm => ({
  shot: '',
  t0: performance.now(),
  tempo: 1,
  vast: null,
  laatsteRaket: null,
  crashAuto: null,
  kustD: 0,
  overdekt: new Set(),
  focus: 8,
});

/** A race on the coast whose cars are in the middle of their run. */
async function buildRace(film: BrandFilm): Promise<RaceState | null> {
  skipFilm();
  // The film's own card covers the page.
  await bootRace.base(CIRCUIT);
  const race = state;
  if (brandFilm.now !== film || !race || race.raceDone) return null;
  await picturesReady();
  Object.assign(race, { introT: 0, countdown: 0, selfDriving: true, melding: null });
  race.path.laps = ENDLESS;
  race.kind = { ...race.kind, camera: (r, car) => trailerRig(r, car, film) };
  for (const car of race.cars) {
    car.distance += BEGINS.at;
    car.speed = BEGINS.pace * race.phys.maxSpeed;
  }
  return race;
}

/** One picture of the running film, at so many seconds of it; false ends it. */
function showPicture(scene: Scene, seconds: number, dt: number): boolean {
  const { film, race } = scene;
  const bar = seconds / BAR;
  if (bar >= ENDS || race.raceDone) return false;
  while (scene.next < SHOTS.length && bar >= SHOTS[scene.next].bar) {
    beginShot(scene, SHOTS[scene.next]);
    scene.next++;
  }
  SHOTS[scene.next - 1]?.goesOn?.(scene, (performance.now() - film.t0) / 1000);
  race.melding = null;
  showRace(race, Math.min(LONGEST_PICTURE, dt) * film.tempo);
  return true;
}

const loadingText = (): string =>
  gkT('Baan bouwen', 'Building the track', 'Strecke wird gebaut', 'Construyendo el circuito');

let showing: BrandShow | null = null;

/** Begins to load the film, for whoever shows something else meanwhile. One at a time. */
export function loadBrandFilm(): BrandShow {
  if (showing) return showing;
  const film = newFilm();
  brandFilm.now = film;
  const giveBack = borrowSettings({
    type: 'devavi',
    weer: 'droog',
    modus: 'oefen',
    rondes: 3,
    niveau: 'medium',
    camera: 'chase',
  });
  const loaded = Promise.all([buildRace(film), fetchFilmMusic()]).catch((fault) => {
    reportFault('trailer', fault);
    return [null, null] as const;
  });
  let act: Act | null = null;
  const show: BrandShow = {
    async play() {
      if (showing !== show) return;
      const overlay = makeOverlay(show.stop);
      let clock: FilmClock | undefined;
      let scene: Scene | undefined;
      let bar = 0;
      const page = document.documentElement.classList;
      act = {
        name: 'trailer',
        overlay: overlay.layer,
        keys: { Escape: show.stop, Enter: show.stop, NumpadEnter: show.stop, Space: show.stop },
        borrow: [
          () => {
            page.add('zb-film-aan');
            return () => page.remove('zb-film-aan');
          },
        ],
        draw(dt) {
          if (scene && clock) return showPicture(scene, clock.now(), dt);
          bar += (1 - bar) * (1 - (1 - CREEPS) ** Math.min(0.5, dt));
          overlay.loading(bar, loadingText());
          return true;
        },
      };
      const over = play(act);
      const [race, music] = await loaded;
      await brandFilm.awaits?.();
      if (race && showing === show) {
        overlay.loading(null);
        scene = { race, film, overlay, player: race.cars[0], next: 0 };
        clock = startClock(music);
        tell('muziek');
        geluid.startRace(race.cars[0].type, race.theme.naam);
        tell('startRace', [race.cars[0].type, race.theme.naam]);
      } else end(act);
      await over;
      clock?.stop();
      show.stop();
    },
    stop() {
      if (showing !== show) return;
      showing = null;
      brandFilm.now = null;
      if (act) end(act);
      endRace();
      giveBack();
      showScreen('scr-start');
      toonMenu('hoofd');
    },
  };
  showing = show;
  return show;
}

/** Loads the film and plays it. It ends in the menu. */
export const playBrandFilm = (): Promise<void> => loadBrandFilm().play();
