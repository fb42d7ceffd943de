/** The ceremony after a podium place: nine seconds in three shots, under fireworks. */
import './films.css';
import * as THREE from 'three';
import { type Engine, engine } from '../core/engine';
import { guarded } from '../core/guard';
import type { Vec3 } from '../core/math';
import { freeTree } from '../core/release';
import { __t, formatTime } from '../core/text';
import { NIVEAUS } from '../data/levels';
import type { RaceState } from '../race/model/types';
import type { RaceResult } from '../race/rules/finish';
import { filmMuziek } from '../sound/filmmusic';
import { fireworkSounds } from '../sound/fireworks';
import { geluid } from '../sound/sound';
import { make, makeButton } from '../ui/dom';
import { aim, playEnding, takeOver } from './ending';
import { _mix, _zacht } from './flyover';
import { buildPodium, type Podium, showPodium } from './podium';
import { makePyro } from './pyro';

/** Film seconds, of which more than one pass in a second. */
const LENGTH = 14;
const PACE = 1.55;
const PEAK = 7.4;

let stage: { race: RaceState; podium: Podium } | null = null;

/** Takes the stage down; the next race needs its room. */
export function strikePodium(): void {
  if (!stage) return;
  const { podium } = stage;
  stage = null;
  podium.strike();
  podium.group.removeFromParent();
  freeTree(podium.group);
}

/** Builds the stage while the cars still roll out, with its shaders, so that the triumph isn't a still. */
export function preparePodium({ race, gehaald, positie }: RaceResult): void {
  if (!engine || race.kind.has.medals || !gehaald || positie > 3) return;
  const e = engine;
  setTimeout(() =>
    guarded('podium', () => {
      strikePodium();
      stage = { race, podium: buildPodium(race, e) };
      void e.renderer.compileAsync(stage.podium.group, e.camera, e.scene).catch(() => {});
    }),
  );
}

/** Where the camera stands and looks, in the frame of the stage. */
function shot(t: number, place: number): { eye: Vec3; target: Vec3; fov: number } {
  if (t < 3.2) {
    const u = _zacht(t / 3.2);
    return { eye: [8 - 14.5 * u, 1.3 + 0.6 * u, 8.5], target: [3 - 9 * u, 1.8, 0], fov: 46 };
  }
  const high: Vec3 = [6, 9.5, 24];
  if (t < 7.5) {
    const u = _zacht((t - 3.2) / 4.3);
    return {
      eye: _mix([-6.5, 1.9, 8.5], high, u),
      target: _mix([-6, 1.8, 0], [0, 4, -2], u),
      fov: 46 - 2 * u,
    };
  }
  const jx = [0, -5.6, 5.6][place - 1];
  const jy = [1.1, 0.3, -0.4][place - 1];
  const u = _zacht((t - 7.5) / 5);
  const near: Vec3 = [3.2 + 0.85 * jx + 0.6 * Math.sin(0.4 * t), 4.6 + jy, 10.5];
  return {
    eye: _mix(high, near, u),
    target: _mix([0, 4, -2], [jx, 3.4 + jy - (place > 1 ? 1.1 : 0), 0.5], u),
    fov: 44 - 3.5 * Math.min(1, Math.max(0, (t - 7.6) / 3)),
  };
}

const TITLES = ['Winnaar!', 'Tweede plaats!', 'Derde plaats!'];

function makeOverlay({ race, tijd, positie }: RaceResult): HTMLElement {
  const { circuitDef, path, niveau } = race;
  const time = make('div', { klasse: 'pd-tijd', tekst: formatTime(0) });
  const overlay = make(
    'div',
    { id: 'winfilm', klasse: positie === 1 ? 'gk-eindfilm p1' : 'gk-eindfilm' },
    make('div', { klasse: 'gk170-stralen' }),
    make(
      'div',
      { klasse: 'pd-tekst', attr: { role: 'status' } },
      make('div', { klasse: 'pd-pos', tekst: `P${positie}` }),
      make('div', { klasse: 'pd-titel', tekst: __t(TITLES[positie - 1]) }),
      time,
      make('div', {
        klasse: 'pd-sub',
        tekst: `${__t(circuitDef.naam)} · ${path.laps}${__t(' rondes')} · ${NIVEAUS[niveau].naam}`,
      }),
    ),
    positie === 1 &&
      make(
        'div',
        { klasse: 'pd-winner', attr: { 'aria-hidden': 'true' } },
        make('span', { klasse: 'pd-w1', tekst: 'YOU ARE A' }),
        make('b', { klasse: 'pd-w2', tekst: 'WINNER!' }),
      ),
    makeButton({ klasse: 'pd-verder', tekst: __t('Verder ›'), attr: { 'data-einde': 'uitslag' } }),
    make('div', { klasse: 'gk170-flits' }),
  );
  const wait = positie === 1 ? 2900 : 600;
  const begin = performance.now() + wait;
  const count = (now: number): void => {
    const u = Math.min(1, Math.max(0, (now - begin) / 1100));
    time.textContent = formatTime(tijd * (1 - (1 - u) ** 3));
    if (u === 1) time.classList.add('gk170-klaar');
    else if (time.isConnected || now < begin) requestAnimationFrame(count);
  };
  requestAnimationFrame(count);
  return overlay;
}

/** By night the cars on the blocks need light; no lamp is added, the sky's grows. */
function brighten({ hemi, renderer }: Engine, race: RaceState): () => void {
  const was = { sky: hemi.intensity, exposure: renderer.toneMappingExposure };
  const dark = Math.min(1, race.theme.sterren);
  hemi.intensity *= 1 + 2.2 * dark;
  renderer.toneMappingExposure *= 1 + 0.15 * dark;
  return () => {
    hemi.intensity = was.sky;
    renderer.toneMappingExposure = was.exposure;
  };
}

const local = new THREE.Vector3();

/** Plays the ceremony; nothing follows before it is over. */
export async function speelWinFilm(result: RaceResult): Promise<void> {
  const { race, positie } = result;
  const e = engine;
  if (!e) return;
  if (stage?.race !== race) {
    strikePodium();
    stage = { race, podium: buildPodium(race, e) };
  }
  await takeOver();
  const { podium } = stage;
  const { group, cup } = podium;
  showPodium(podium, race, e);
  const sounds = fireworkSounds();
  const pyro = makePyro(group, positie, sounds);
  const darken = brighten(e, race);
  const music = filmMuziek('film-winnen');
  const overlay = makeOverlay(result);
  if (positie === 1) setTimeout(() => geluid.ui('winnaar'), 320);
  const world = ([x, y, z]: Vec3): Vec3 => {
    local.set(x, y, z).applyMatrix4(group.matrixWorld);
    return [local.x, local.y, local.z];
  };
  let t = 0;
  await playEnding(race, {
    overlay,
    keys: { Enter: 'uitslag', NumpadEnter: 'uitslag', Space: 'uitslag', Escape: 'uitslag' },
    frame: (dt) => {
      t += PACE * dt;
      const { eye, target, fov } = shot(t, positie);
      const at = world(eye);
      if (t > PEAK && t < PEAK + 1.2)
        for (const k of [0, 1]) at[k] += (Math.random() - 0.5) * 0.09 * (PEAK + 1.2 - t);
      aim(e, at, world(target), fov);
      cup.rotation.y += 0.9 * dt;
      cup.position.y = 5.4 + 0.08 * Math.sin(2 * t);
      pyro.step(t, dt);
      if (t > PEAK) overlay.classList.add('piek');
      const { x, y, z } = group.position;
      e.followShadow([x, y, z]);
      e.render();
      return t < LENGTH;
    },
    over: () => {
      music.stop0();
      sounds.stop();
      darken();
      strikePodium();
    },
  });
}
