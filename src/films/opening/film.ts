/**
 * The film before the menu of Mervald GT: a race on a wet road at night, and the game's name in the
 * sky. It is built while the start screen waits, which shows its road.
 */
import * as THREE from 'three';
import { fetchCarModels } from '../../cars/loaded/library';
import { type Act, end, play } from '../../core/acts';
import { reportFault } from '../../core/base/guard';
import { maxDpr } from '../../core/base/quality';
import { keuze } from '../../core/base/settings';
import { bakeMap } from '../../core/picture/bakedmaps';
import { makeRenderer } from '../../core/picture/renderer';
import { fetchScore, type OpeningSound, playOpeningSound } from '../../sound/openingsound';
import { inPieces, type SlicedWork } from '../../ui/base/idle';
import { buildCast, CAST_TYPES } from './cast';
import { OpeningClock } from './clock';
import { type Direction, DUUR, makeDirection } from './direction';
import { makeFireworks } from './fireworks';
import { type FilmRocket, planRockets } from './rockets';
import { buildStreet, lampRoom } from './set';
import { makeTitle } from './title';
import { makeWetRoad } from './wetroad';

declare global {
  interface Window {
    /** for looking at single moments of the film */
    __opening?: {
      /** shows a moment (film seconds), with what flies in the air then */
      zet: (t: number) => void;
      /** film time, and whether the music leads */
      tijd: () => { t: number; klok: boolean };
      start: () => void;
      regie: Direction['regie'];
      render: () => void;
      /** draw calls and triangles of the last picture, the road's mirror included */
      cost: () => { calls: number; triangles: number };
    };
  }
}

/** The film waits no longer than this for what is still being built (s). */
const WAITS = 5;
/** A tap so soon after it began was still meant for the logo (s). */
const TOO_SOON = 0.7;
/** The screen has faded by then (ms). */
const FADED = 600;
/** Field of view (degrees), upright and wide. */
const FOV = { tall: 62, wide: 42 };

interface Studio {
  direction: Direction;
  rockets: readonly FilmRocket[];
  draw: () => void;
  /** what the last picture took, the road's mirror included */
  cost: () => { calls: number; triangles: number };
  free: () => void;
}

/** Builds everything, piece by piece, and answers with the first picture drawn. */
function* build(renderer: THREE.WebGLRenderer): Generator<undefined, Studio> {
  renderer.toneMappingExposure = 1.05;
  renderer.info.autoReset = false;
  renderer.autoClear = false;
  const scene = new THREE.Scene();
  const camera = new THREE.PerspectiveCamera(FOV.wide, 16 / 9, 0.1, 900);
  let env: THREE.WebGLRenderTarget | null = null;
  try {
    env = bakeMap(renderer, lampRoom(), 0.02);
  } catch (fault) {
    reportFault('opening film reflections', fault);
  }
  yield;
  const surroundings = env?.texture ?? null;
  const road = makeWetRoad(renderer, scene, surroundings);
  yield* buildStreet(scene, surroundings);
  const cast = yield* buildCast(scene, surroundings);
  const title = makeTitle(scene);
  yield;
  const rockets = planRockets();
  const fireworks = makeFireworks(scene, rockets);
  const flash = new THREE.MeshBasicMaterial({
    transparent: true,
    depthTest: false,
    depthWrite: false,
    fog: false,
    toneMapped: false,
  });
  const overAll = new THREE.Scene();
  overAll.add(new THREE.Mesh(new THREE.PlaneGeometry(2, 2), flash));
  const flat = new THREE.OrthographicCamera(-1, 1, 1, -1, -1, 1);
  const direction = makeDirection({ scene, camera, cast, title, fireworks, flash });

  const draw = (): void => {
    renderer.info.reset();
    camera.updateMatrixWorld();
    road.reflect(camera, direction.kijk);
    renderer.clear();
    renderer.render(scene, camera);
    if (flash.opacity > 0) renderer.render(overAll, flat);
  };
  const size = new THREE.Vector2();
  const maat = (): void => {
    renderer.setPixelRatio(Math.min(maxDpr(), devicePixelRatio || 1));
    renderer.setSize(innerWidth, innerHeight, false);
    camera.aspect = innerWidth / innerHeight;
    camera.fov = camera.aspect < 1 ? FOV.tall : FOV.wide;
    camera.updateProjectionMatrix();
    title.fit(camera);
    renderer.getDrawingBufferSize(size);
    road.fit(size.x, size.y);
  };
  const fresh = (): void => {
    maat();
    draw();
  };

  yield* warmUp(renderer, scene, draw);
  maat();
  direction.regie(0, 0);
  // The still picture behind the start button: headlights far off.
  for (const { group } of cast.passing) group.position.z = -60 - 40 * Math.random();
  draw();
  addEventListener('resize', fresh);

  return {
    direction,
    rockets,
    draw,
    cost: () => {
      const { calls, triangles } = renderer.info.render;
      return { calls, triangles };
    },
    free: () => {
      removeEventListener('resize', fresh);
      env?.dispose();
      road.free();
    },
  };
}

/** Draws each thing once on a stamp, hidden ones too: later nothing hitches. */
function* warmUp(
  renderer: THREE.WebGLRenderer,
  scene: THREE.Scene,
  draw: () => void,
): Generator<undefined, void> {
  renderer.setSize(16, 9, false);
  const things = scene.children.filter((o) => !(o instanceof THREE.Light));
  const shown = things.map((o) => o.visible);
  for (const o of things) o.visible = false;
  for (const o of things) {
    o.visible = true;
    draw();
    o.visible = false;
    yield;
  }
  things.forEach((o, k) => {
    o.visible = shown[k];
  });
}

export interface OpeningFilm {
  /** the page has something better to do than to build, until the film shall play */
  pause: () => void;
  /** Plays it, once it is ready; fulfilled when it is over or was left. */
  play: () => Promise<void>;
}

/** Begins to build the film on the canvas of the start screen. */
export function makeOpeningFilm(screen: HTMLElement): OpeningFilm {
  const canvas = screen.querySelector('canvas');
  const skip = screen.querySelector('#opening-skip');
  if (!canvas || !skip) throw new Error('the start screen has no room for a film');
  const score = fetchScore();
  let renderer: THREE.WebGLRenderer | undefined;
  let pieces: Generator<undefined, Studio> | undefined;
  /** absent while nothing is being built */
  let work: SlicedWork<Studio> | undefined;
  let studio: Studio | undefined;
  let state: 'builds' | 'rests' | 'failed' | 'over' = 'builds';

  const clock = new OpeningClock();
  let sound: OpeningSound | undefined;
  const offerHook = ({ direction, draw, cost }: Studio): void => {
    window.__opening = {
      zet: (t) => {
        screen.classList.add('speelt');
        direction.from(t - 1.2);
        for (let k = 72; k >= 0; k--) direction.regie(t - k / 60, 1 / 60);
        draw();
      },
      tijd: () => ({ t: clock.t, klok: !clock.alone && typeof sound?.time() === 'number' }),
      start: () => screen.querySelector<HTMLElement>('#opening-start')?.click(),
      regie: direction.regie,
      render: draw,
      cost,
    };
  };

  const fail = (fault: unknown): void => {
    state = 'failed';
    reportFault('opening film', fault);
  };
  const goOn = (): void => {
    if (!pieces || work || state !== 'builds') return;
    work = inPieces(pieces);
    work.klaar.then((made) => {
      if (!made) return;
      studio = made;
      canvas.classList.add('in');
      offerHook(made);
    }, fail);
  };
  const begin = (): void => {
    if (state === 'over') return;
    renderer = makeRenderer({ canvas, antialias: true });
    pieces = build(renderer);
    goOn();
  };
  // The lowest level draws its cars by code.
  fetchCarModels(keuze.kwaliteit === 'laag' ? [] : CAST_TYPES)
    .catch((fault) => reportFault('opening film cars', fault))
    .then(begin)
    .catch(fail);

  const free = (): void => {
    studio?.free();
    // Off the page first: a card that a canvas there gives back looks like a lost one.
    canvas.remove();
    renderer?.dispose();
    renderer?.forceContextLoss();
  };

  return {
    pause: () => {
      if (state !== 'builds') return;
      state = 'rests';
      work?.stop();
      work = undefined;
    },
    play: async () => {
      const heard = await Promise.race([score, null]);
      let waited = 0;
      const leave = (): void => end(film);
      const tap = (): void => {
        if (waited + clock.t > TOO_SOON) leave();
      };
      const film: Act = {
        name: 'opening film',
        overlay: screen,
        keys: { Escape: leave, Enter: leave, Space: leave },
        borrow: [
          () => {
            skip.addEventListener('click', tap);
            return () => skip.removeEventListener('click', tap);
          },
          () => () => sound?.fade(),
        ],
        draw: (dt) => {
          if (!studio) {
            waited += dt;
            return state !== 'failed' && waited < WAITS;
          }
          sound ??= playOpeningSound(heard, studio.rockets);
          const step = clock.step(dt, sound.time());
          if (clock.alone) sound.fade();
          studio.direction.regie(clock.t, step);
          studio.draw();
          return clock.t < DUUR;
        },
      };
      if (state === 'rests') state = 'builds';
      goOn();
      await play(film);
      state = 'over';
      work?.stop();
      delete window.__opening;
      setTimeout(free, FADED);
    },
  };
}
