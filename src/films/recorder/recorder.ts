/**
 * Turns the game's own film into pictures and a list of what one reads and hears in it, on a clock that
 * stands still between two pictures. Every take is the same to the last digit. A program outside the
 * page drives it through `__opname`; the page's own encoder does when it was asked for.
 */
import { addressValue } from '../../core/base/address';
import { rng } from '../../core/base/noise';
import { currentLanguage } from '../../core/base/text';
import { drawing } from '../../core/picture/renderer';
import { state } from '../../race/model/state';
import { BAR_TIME } from '../brand/script';
import { brandFilm, type FilmEvent } from '../brand/state';
import type { PageClock } from './clock';

import { type FilmTimeline, filmTime, sampleEngines } from './timeline';

/** Every take draws the same numbers. */
const SEED = 868868;
/** Where the clock stands when the film begins (ms): what moves in its world goes by the time. */
const BEGINS = 600000;
/** Whatever draws comes to the new time before the film does (ms). */
const SETTLES = 50;

/** The picture shakes so much more after a blow that one hears. */
const BLOW = 0.12;

/** What a step answers. */
interface FilmStep {
  /** the film is over */
  klaar: boolean;
  /** seconds of film */
  t: number;
  frames: number;
}

/** What programs outside the page find as `__opname`. */
export interface FilmRecorder {
  /** the film runs, picture by picture */
  aan: boolean;
  /** the clock, now and when the film began (ms) */
  readonly vt: number;
  t0: number;
  frames: number;
  tl: FilmTimeline['tl'];
  motor: FilmTimeline['motor'];
  /** the page's own encoder drives it */
  gpu: boolean;
  /** nothing is drawn */
  alleenTijdlijn: boolean;
  /** length of the encoded film (s), and its pictures */
  eindT?: number;
  beelden?: number;
  start: () => void;
  /** moves the film on by so many ms */
  stap: (ms: number) => FilmStep;
  /** moves it on by so many pictures that nobody sees */
  spoel: (frames: number, ms: number) => Promise<void>;
  /** lets everything in the page come to this moment, before a picture of it is taken */
  beeld: () => Promise<void>;
  /** the timeline as JSON */
  uitvoer: () => string;
}

declare global {
  interface Window {
    __opname?: FilmRecorder;
  }
}

export function makeRecorder(clock: PageClock, gpu: boolean): FilmRecorder {
  const seed = (): void => {
    Math.random = rng(SEED);
  };
  const tell = (event: FilmEvent, data: unknown): void => {
    if (event === 'muziek') r.start();
    if (r.aan) r.tl.push([time(), event, data]);
  };
  const time = (): number => filmTime(clock.now - r.t0);
  let shaken = 0;
  const r: FilmRecorder = {
    aan: false,
    get vt() {
      return clock.now;
    },
    t0: 0,
    frames: 0,
    tl: [],
    motor: [],
    gpu,
    alleenTijdlijn: addressValue('tijdlijn') === '1',
    start() {
      if (r.aan) return;
      r.aan = true;
      r.t0 = clock.now;
      seed();
      clock.flow(false);
      drawing.rests = r.alleenTijdlijn;
    },
    stap(ms) {
      clock.step(ms);
      r.frames++;
      if (r.aan && brandFilm.now && state?.cars[0]) {
        r.motor.push(sampleEngines(state, time()));
        if (state.shake > shaken + BLOW) tell('ui', 'klap');
        shaken = state.shake;
      }
      return { klaar: brandFilm.now === null, t: time(), frames: r.frames };
    },
    spoel: (frames, ms) => clock.skip(frames, () => r.stap(ms)),
    async beeld() {
      await clock.settle();
      await clock.showFilms();
    },
    uitvoer: () =>
      JSON.stringify({
        taal: currentLanguage(),
        maat: BAR_TIME,
        tl: r.tl,
        motor: r.motor,
        frames: r.frames,
      } satisfies FilmTimeline),
  };
  seed();
  brandFilm.hears = tell;
  brandFilm.awaits = async () => {
    clock.set(BEGINS);
    // The film's own pictures come to the new time first.
    await new Promise((go) => setTimeout(go, SETTLES));
  };
  return r;
}
