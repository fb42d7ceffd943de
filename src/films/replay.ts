/** The race once more, after its end: every car as it drove, seen by the cameras of a broadcast. */
import './replay.css';
import { type Act, end, play, playing } from '../core/acts';
import { clamp } from '../core/base/math';
import { page } from '../core/base/page';
import { __t, formatTime } from '../core/base/text';
import { engine } from '../core/picture/engine';
import { keepFitted } from '../core/picture/fit';
import { ITEM_TIMERS } from '../items/step';
import { drawFrame } from '../race/frame';
import { state } from '../race/model/state';
import type { CameraPose, RaceState } from '../race/model/types';
import type { RaceResult } from '../race/rules/finish';
import { herhaalDuur, showRecorded } from '../race/rules/recording';
import { el, make, makeButton, mustFind, setText } from '../ui/base/dom';
import { fitResult } from '../ui/base/resultfit';
import { showScreen } from '../ui/base/screens';
import { liftFog } from './fog';
import { leaveOutItems } from './leaveout';
import { type ReplayCameras, replayCameras, replayPose } from './replaycamera';

/** One press back (s). */
const BACK = 10;
/** A car that slides by this angle smokes (rad). */
const SLIDES = 0.12;

interface Replay {
  race: RaceState;
  /** seconds since the first sample, of how many */
  t: number;
  duur: number;
  snel: 1 | 2 | 4;
  pauze: boolean;
  cameras: ReplayCameras;
  /** brings the race's own fog back, while that is lifted */
  fog?: () => void;
}

let HERHALING: Replay | null = null;

export const replayRuns = (): boolean => HERHALING !== null;

/** The replay's camera, or null when none runs. */
export function herhalingRig(race: RaceState): CameraPose | null {
  const h = HERHALING;
  if (!h || h.race !== race) return null;
  const pose = replayPose(h.cameras, race, h.t, race._dt ?? 0);
  const fromAfar = h.cameras.modus !== 'achter';
  if (fromAfar && engine) h.fog ??= liftFog(engine);
  else if (h.fog) {
    h.fog();
    h.fog = undefined;
  }
  return pose;
}

/** What the race's last moment left behind is no part of its beginning. */
function calmDown(race: RaceState): void {
  race.shake = race.botsFlits = race.slide = 0;
  race.boost.actief = race.fovKick = 0;
  race.input = { steer: 0, gas: 0, rem: 0, forward: 0, boost: false, analoog: false };
  race.pauze = false;
  if (race.camMode !== 'ver') race.camMode = 'chase';
  if (race.items) {
    race.items.obj.length = race.items.raketten.length = 0;
    for (const box of race.items.boxen) box.weg = 0;
  }
  for (const { it, group } of race.cars) {
    if (group) group.visible = true;
    if (it) for (const timer of ITEM_TIMERS) it[timer] = 0;
  }
}

interface Panel {
  overlay: HTMLElement;
  /** writes what changes from picture to picture */
  show: (h: Replay) => void;
}

/** Label, time, seek bar and buttons. */
function makePanel(h: Replay, stop: () => void): Panel {
  const time = make('time', { klasse: 'hh-tijd' });
  const filled = make('i');
  const bar = make(
    'div',
    {
      klasse: 'hh-balk',
      attr: { role: 'slider', 'aria-label': __t('Herhaling'), 'aria-valuemin': '0' },
    },
    make('span', {}, filled),
  );
  bar.setAttribute('aria-valuemax', String(Math.round(h.duur)));
  const seek = (e: PointerEvent): void => {
    const { left, width } = bar.getBoundingClientRect();
    jump(h, clamp((e.clientX - left) / Math.max(1, width), 0, 1) * h.duur);
  };
  bar.addEventListener('pointerdown', (e) => {
    bar.setPointerCapture(e.pointerId);
    seek(e);
  });
  bar.addEventListener('pointermove', (e) => {
    if (bar.hasPointerCapture(e.pointerId)) seek(e);
  });
  const button = (tekst: string, label: string, onClick: () => void): HTMLButtonElement =>
    makeButton({ tekst, attr: { 'aria-label': label }, onClick });
  const pause = button('❚❚', __t('Pauze'), () => togglePause(h));
  const speed = button('1×', __t('Sneller'), () => nextSpeed(h));
  const overlay = make(
    'div',
    { id: 'herhaling' },
    make('b', { klasse: 'hh-label', tekst: __t('HERHALING') }),
    time,
    make(
      'div',
      { klasse: 'hh-onder' },
      bar,
      make(
        'div',
        { klasse: 'hh-knoppen' },
        button('⏪ 10s', __t('10 seconden terug'), () => jump(h, h.t - BACK)),
        pause,
        speed,
        makeButton({ klasse: 'hh-klaar', tekst: __t('✕ Klaar'), onClick: stop }),
      ),
    ),
  );
  return {
    overlay,
    show: ({ t, duur, pauze, snel }) => {
      filled.style.width = `${((100 * t) / duur).toFixed(2)}%`;
      setText(time, formatTime(t).slice(0, -1));
      setText(pause, pauze ? '▶' : '❚❚');
      setText(speed, `${snel}×`);
      bar.setAttribute('aria-valuenow', String(Math.round(t)));
    },
  };
}

const togglePause = (h: Replay): void => {
  h.pauze = !h.pauze;
};
const nextSpeed = (h: Replay): void => {
  h.snel = h.snel === 1 ? 2 : h.snel === 2 ? 4 : 1;
};
function jump(h: Replay, t: number): void {
  h.t = clamp(t, 0, h.duur);
  // The car is somewhere else at once: nothing glides there.
  h.cameras.wissel = true;
}

/** Plays the race again, from the result screen and back to it. */
export async function speelHerhaling(): Promise<void> {
  const race = state;
  const e = engine;
  if (!race || !e || playing()) return;
  const duur = herhaalDuur(race);
  if (duur <= 0) return;
  calmDown(race);
  const h: Replay = { race, t: 0, duur, snel: 1, pauze: false, cameras: replayCameras(race) };
  const [car] = race.cars;
  const { dirt = 0 } = car;
  const stop = (): void => end(film);
  const { overlay, show } = makePanel(h, stop);
  const film: Act = {
    name: 'herhaling',
    overlay,
    menuMusic: true,
    keys: {
      Escape: stop,
      Enter: stop,
      Space: () => togglePause(h),
      ArrowRight: () => nextSpeed(h),
      ArrowLeft: () => jump(h, h.t - BACK),
    },
    borrow: [
      () => {
        HERHALING = h;
        return () => {
          HERHALING = null;
          h.fog?.();
          car.dirt = dirt;
        };
      },
      () => leaveOutItems(e),
    ],
    draw: (dt) => {
      if (state !== race) return false;
      const real = Math.min(0.1, dt);
      const step = h.pauze ? 0 : real * h.snel;
      h.t = Math.min(h.duur, h.t + step);
      if (h.t >= h.duur) h.pauze = true;
      showRecorded(race, h.t, step);
      // It set out clean; when it got dirty isn't recorded.
      car.dirt = (dirt * h.t) / duur;
      race.drift = Math.abs(car.driftHoek) > SLIDES ? 1 : 0;
      keepFitted();
      drawFrame(race, clamp(step || real, 1 / 240, 0.1));
      show(h);
      return true;
    },
  };
  // The race's own display stays away.
  page?.hctx.clearRect(0, 0, page.hud.width, page.hud.height);
  showScreen(null);
  await play(film);
  // Another race may have begun meanwhile.
  if (state !== race) return;
  showScreen('scr-result');
  fitResult();
  el('btn-herhaling')?.focus({ preventScroll: true });
}

/** The result offers it where there is something to see. */
export function offerReplay({ race }: RaceResult): void {
  mustFind('btn-herhaling').hidden = herhaalDuur(race) <= 0;
}

export const startReplay = (): void =>
  mustFind('btn-herhaling').addEventListener('click', () => void speelHerhaling());
