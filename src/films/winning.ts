/** The ceremony after a podium place: nine seconds in three shots, under fireworks. */
import './films.css';
import * as THREE from 'three';
import { stuntRaceName } from '../career/medals';
import { reportFault } from '../core/base/guard';
import { mixc, type Vec3 } from '../core/base/math';
import { __t, formatTime } from '../core/base/text';
import { type Engine, engine } from '../core/picture/engine';
import { freeTree } from '../core/shapes/release';
import { NIVEAUS } from '../data/levels';
import type { RaceState } from '../race/model/types';
import type { RaceResult } from '../race/rules/finish';
import { filmMuziek } from '../sound/filmmusic';
import { type FireworkSounds, fireworkSounds } from '../sound/fireworks';
import { geluid } from '../sound/sound';
import { make, makeButton } from '../ui/base/dom';
import { aim, endingAct } from './ending';
import { _zacht } from './flightpath';
import { closeFog } from './fog';
import { leaveOut, leaveOutItems, partsOf, stillShadows } from './leaveout';
import { buildPodium, inviteCrowd, type Podium, showPodium } from './podium';
import { makePyro, type Pyro } from './pyro';

/** Film seconds, of which more than one pass in a second. */
const LENGTH = 14;
const PACE = 1.55;
const PEAK = 7.4;
/** Parts of the world that hide behind the people on both sides. */
const BEHIND_PEOPLE = ['guardrail', 'tyre walls', 'distance boards', 'edge lines'];
/** The race's last picture stands no longer than this (ms). */
const LONGEST_WAIT = 700;

interface Stage {
  race: RaceState;
  podium: Podium;
  pyro?: Pyro;
}

let stage: Stage | null = null;
/** Fulfilled when the stage stands. */
let building: Promise<void> | undefined;

/** Takes the stage down; the next race needs its room. */
export function strikePodium(): void {
  if (!stage) return;
  const { podium } = stage;
  stage = null;
  podium.strike();
  podium.group.removeFromParent();
  freeTree(podium.group);
}

/** Between two pieces the race draws a picture. */
const nextPicture = (): Promise<void> => new Promise((go) => setTimeout(go, 30));

/** Beams of light drown a bright sky. */
const shineAgainst = ({ theme }: RaceState): number => 0.35 + 0.65 * Math.min(1, theme.sterren);

async function buildStage(race: RaceState, e: Engine, place: number): Promise<void> {
  await nextPicture();
  const podium = buildPodium(race, e);
  const mine: Stage = { race, podium };
  stage = mine;
  for (const work of [
    () => inviteCrowd(podium, e),
    () => {
      mine.pyro = makePyro(podium.group, place, shineAgainst(race));
    },
  ]) {
    await nextPicture();
    // The player may have gone on to another race.
    if (stage !== mine) return;
    work();
  }
  await e.renderer.compileAsync(podium.group, e.camera, e.scene).catch(() => {});
}

/** Builds the stage while the cars still roll out, with its shaders, so that the triumph isn't a still. */
export function preparePodium({ race, gehaald, positie }: RaceResult): void {
  if (!engine || !gehaald || positie > 3) return;
  strikePodium();
  building = buildStage(race, engine, positie).catch((fault) => reportFault('podium', fault));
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
      eye: mixc([-6.5, 1.9, 8.5], high, u),
      target: mixc([-6, 1.8, 0], [0, 4, -2], u),
      fov: 46 - 2 * u,
    };
  }
  const jx = [0, -5.6, 5.6][place - 1];
  const jy = [1.1, 0.3, -0.4][place - 1];
  const u = _zacht((t - 7.5) / 5);
  const near: Vec3 = [3.2 + 0.85 * jx + 0.6 * Math.sin(0.4 * t), 4.6 + jy, 10.5];
  return {
    eye: mixc(high, near, u),
    target: mixc([0, 4, -2], [jx, 3.4 + jy - (place > 1 ? 1.1 : 0), 0.5], u),
    fov: 44 - 3.5 * Math.min(1, Math.max(0, (t - 7.6) / 3)),
  };
}

const TITLES = ['Winnaar!', 'Tweede plaats!', 'Derde plaats!'];

/** Which race it was. */
function about({ circuitDef, path, niveau, kind }: RaceState): string {
  const what = kind.has.laps
    ? [path.laps + __t(' rondes'), NIVEAUS[niveau].naam]
    : [stuntRaceName()];
  return [__t(circuitDef.naam), ...what].join(' · ');
}

function makeOverlay({ race, tijd, positie }: RaceResult): HTMLElement {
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
      make('div', { klasse: 'pd-sub', tekst: about(race) }),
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

const local = new THREE.Vector3();

/** From where the stage is lit by night, in its own frame: low over the camera's shoulder. */
const LAMP: Vec3 = [0.3, 0.34, 0.9];

interface StageLight {
  /** towards the lamp; absent where the sun stays */
  from?: Vec3;
  off: () => void;
}

/** By night the stage has its lamp. A new one would stall every shader, so the moon lends its own. */
function lightStage(
  { hemi, sun }: Engine,
  { theme }: RaceState,
  stage: THREE.Object3D,
): StageLight {
  const dark = Math.min(1, theme.sterren);
  if (dark < 0.5) return { off: () => {} };
  const was = { sky: hemi.intensity, sun: sun.intensity, colour: sun.color.clone() };
  hemi.intensity *= 0.8;
  sun.intensity = 1.9 * dark;
  sun.color.setRGB(1, 0.9, 0.76);
  local.set(...LAMP).transformDirection(stage.matrixWorld);
  return {
    from: [local.x, local.y, local.z],
    off: () => {
      hemi.intensity = was.sky;
      sun.intensity = was.sun;
      sun.color.copy(was.colour);
    },
  };
}

/** Plays the ceremony; nothing follows before it is over. */
export async function speelWinFilm(result: RaceResult): Promise<void> {
  const { race, positie } = result;
  const e = engine;
  if (!e) return;
  // A device that compiles for long goes on with what it has.
  await Promise.race([building, new Promise((go) => setTimeout(go, LONGEST_WAIT))]);
  if (stage?.race !== race || !stage.pyro) return;
  const { podium, pyro } = stage;
  const { group, cup } = podium;
  let sounds: FireworkSounds;
  const overlay = makeOverlay(result);
  let lamp: Vec3 | undefined;
  const world = ([x, y, z]: Vec3): Vec3 => {
    local.set(x, y, z).applyMatrix4(group.matrixWorld);
    return [local.x, local.y, local.z];
  };
  let t = 0;
  if (positie === 1) setTimeout(() => geluid.ui('winnaar'), 320);
  await endingAct(race, {
    name: 'podium',
    overlay,
    keys: { Enter: 'uitslag', Space: 'uitslag', Escape: 'uitslag' },
    borrow: [
      () => {
        showPodium(podium, race, e);
        return strikePodium;
      },
      () => {
        const light = lightStage(e, race, group);
        lamp = light.from;
        return light.off;
      },
      () => closeFog(e),
      () => stillShadows(e),
      () => leaveOut(partsOf(e, BEHIND_PEOPLE)),
      () => leaveOutItems(e),
      () => filmMuziek('film-winnen').stop0,
      () => {
        // Only here: a film that is left before its first picture gives nothing back.
        sounds = fireworkSounds();
        return sounds.stop;
      },
    ],
    draw: (dt) => {
      t += PACE * dt;
      const { eye, target, fov } = shot(t, positie);
      const at = world(eye);
      if (t > PEAK && t < PEAK + 1.2)
        for (const k of [0, 1]) at[k] += (Math.random() - 0.5) * 0.09 * (PEAK + 1.2 - t);
      aim(e, at, world(target), fov);
      cup.rotation.y += 0.9 * dt;
      cup.position.y = 5.4 + 0.08 * Math.sin(2 * t);
      pyro.step(t, dt, sounds);
      if (t > PEAK) overlay.classList.add('piek');
      const { x, y, z } = group.position;
      e.followShadow([x, y, z], lamp);
      e.render();
      return t < LENGTH;
    },
  });
}
