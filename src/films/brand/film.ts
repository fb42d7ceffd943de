/**
 * The film that the game shoots of itself: a hidden race on the coast, driven by the computer and cut
 * on the bars of its music. Everything in it happens in the pictures of one act, so that it looks the
 * same on any clock.
 */
import { Vector3 } from 'three';
import { type Act, end, play } from '../../core/acts';
import { reportFault } from '../../core/base/guard';
import { borrowSettings } from '../../core/base/settings';
import { gkT } from '../../core/base/text';
import { engine } from '../../core/picture/engine';
import { bootRace, breathe, giveUpStart } from '../../race/boot';
import { showRace } from '../../race/loop';
import { state } from '../../race/model/state';
import { endRace } from '../../race/rules/leave';
import { autoReflectie } from '../../race/view/reflections';
import { geluid } from '../../sound/sound';
import { picturesReady } from '../../track/land/groundmaps';
import { sampleAt } from '../../track/model/path';
import { toonMenu } from '../../ui/base/menu';
import { showScreen } from '../../ui/base/screens';
import { skipFilm } from '../flyover';
import { gkFilmMerk, timePicture } from '../times';
import { coverMenu } from './afterfilm';
import { trailerRig } from './camera';
import { type FilmClock, fetchFilmMusic, startClock } from './clock';
import { finishFilm } from './finish';
import { gkFilmLooping } from './loop';
import { makeOverlay } from './overlay';
import type { Scene } from './scene';
import { BAR_TIME, beginShot, clearFilmRoad, ENDS, SHOTS } from './script';
import { type BrandFilm, brandFilm, tellFilm } from './state';
import { type FilmVideo, fetchFilmVideo, openFilmVideo } from './video';

const CIRCUIT = 'kust';
/** Nobody reaches the finish while the film runs. */
const ENDLESS = 99;
/** The paint mirrors the open coast there (m along the lap), and not the stands at the start. */
const MIRRORED = 260;
/** How far the load bar gets while the track, the cars and the last things get ready. */
const PARTS = [0.6, 0.85, 1];
/** It never stands still: each second it does this share of what is left. */
const CREEPS = 0.25;
/** A slow picture moves the race by no more than this (s). */
const LONGEST_PICTURE = 0.1;

/** A film that loads or plays. */
export interface BrandShow {
  /** fulfilled when everything is here, or failed to come */
  loaded: Promise<unknown>;
  /** Plays it when it is loaded, unless it was stopped before. */
  play: () => Promise<void>;
  /** Ends it wherever it is; again it does nothing. */
  stop: () => void;
}

const newFilm = (): BrandFilm => ({
  shot: '',
  t0: performance.now(),
  seconds: 0,
  tempo: 1,
  crashAuto: null,
  focus: 8,
});

/** A race on the coast, ready to be filmed; `next` hears when another part of it begins. */
async function buildRace(
  film: BrandFilm,
  next: () => void,
): Promise<Omit<Scene, 'overlay'> | null> {
  skipFilm();
  // The film's own card covers the page.
  gkFilmMerk('laden begint');
  await bootRace.base(CIRCUIT);
  const race = state;
  if (brandFilm.now !== film || !race || race.raceDone || !engine) return null;
  Object.assign(race, { introT: 0, countdown: 0, selfDriving: true, melding: null });
  gkFilmMerk("baan + auto's klaar");
  next();
  race.path.laps = ENDLESS;
  clearFilmRoad(race);
  const loop = gkFilmLooping(race, engine);
  await engine.renderer.compileAsync(engine.scene, engine.camera).catch(() => {});
  next();
  const { x, y, z } = sampleAt(race.path, MIRRORED);
  await autoReflectie(race, engine, breathe, new Vector3(x, y + 1.3, z));
  await picturesReady();
  gkFilmMerk('opwarmen klaar');
  return { race, film, loop, player: race.cars[0], next: 0 };
}

/** One picture of the running film, at so many seconds of it; false ends it. */
function showPicture(scene: Scene, seconds: number, dt: number): boolean {
  const { film, race } = scene;
  film.seconds = seconds;
  const bar = seconds / BAR_TIME;
  if (bar >= ENDS || race.raceDone) return false;
  while (scene.next < SHOTS.length && bar >= SHOTS[scene.next].bar) {
    beginShot(scene, SHOTS[scene.next]);
    scene.next++;
  }
  SHOTS[scene.next - 1]?.goesOn?.(scene, (performance.now() - film.t0) / 1000);
  race.melding = null;
  timePicture(() => showRace(race, Math.min(LONGEST_PICTURE, dt) * film.tempo));
  return true;
}

const loadingText = (part: number): string =>
  [
    gkT('Baan bouwen', 'Building the track', 'Strecke wird gebaut', 'Construyendo el circuito'),
    gkT(
      "Auto's klaarzetten",
      'Lining up the cars',
      'Autos werden aufgestellt',
      'Preparando los coches',
    ),
    gkT('Bijna klaar', 'Almost ready', 'Fast fertig', 'Casi listo'),
  ][part];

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
  void fetchFilmVideo();
  let part = 0;
  const next = (): void => {
    part++;
  };
  const loaded = Promise.all([buildRace(film, next), fetchFilmMusic()]).catch((fault) => {
    reportFault('trailer', fault);
    return [null, null] as const;
  });
  let act: Act | null = null;
  const show: BrandShow = {
    loaded,
    async play() {
      if (showing !== show) return;
      const overlay = makeOverlay(show.stop);
      let clock: FilmClock | undefined;
      let unfinished: (() => void) | undefined;
      let scene: Scene | undefined;
      let video: FilmVideo | null = null;
      let bar = 0;
      const page = document.documentElement.classList;
      act = {
        name: 'trailer',
        overlay: overlay.layer,
        keys: { Escape: show.stop, Enter: show.stop, Space: show.stop },
        borrow: [
          () => {
            page.add('zb-film-aan');
            return () => page.remove('zb-film-aan');
          },
        ],
        draw(dt) {
          if (scene && clock) {
            const seconds = clock.now();
            video?.follow(seconds, clock.heard());
            return showPicture(scene, seconds, dt);
          }
          bar += (PARTS[part] - bar) * (1 - (1 - CREEPS) ** Math.min(0.5, dt));
          overlay.loading(bar, loadingText(part));
          return true;
        },
      };
      const over = play(act);
      const [built, music] = await loaded;
      if (built && engine) video = await openFilmVideo(engine.renderer.domElement);
      await brandFilm.awaits?.();
      if (built && showing === show) {
        overlay.loading(null);
        gkFilmMerk('eerste beeld', true);
        const { race } = built;
        const own = race.kind;
        const stage = { ...built, overlay };
        race.kind = {
          ...own,
          step: (r, car, dt) => built.loop.step(car, dt) || own.step(r, car, dt),
          place: built.loop.place,
          camera: () => trailerRig(stage, SHOTS[Math.max(0, stage.next - 1)].view),
        };
        scene = stage;
        if (engine) unfinished = finishFilm(engine, stage);
        video?.place();
        clock = startClock(music);
        tellFilm('muziek');
        geluid.startRace(race.cars[0].type, race.theme.naam);
        tellFilm('startRace', [race.cars[0].type, race.theme.naam]);
      } else end(act);
      await over;
      clock?.stop();
      video?.stop();
      if (scene && !brandFilm.hears) coverMenu();
      unfinished?.();
      show.stop();
    },
    stop() {
      if (showing !== show) return;
      showing = null;
      brandFilm.now = null;
      if (act) end(act);
      giveUpStart();
      endRace();
      giveBack();
      showScreen('scr-start');
      toonMenu('hoofd');
    },
  };
  showing = show;
  return show;
}

/** Ends whatever film loads or plays. */
export const zbStop = (): void => showing?.stop();

/** Loads the film and plays it. It ends in the menu. */
export const playBrandFilm = (): Promise<void> => loadBrandFilm().play();
