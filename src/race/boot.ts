/** Starts a race: from the chosen circuit to a world with cars that waits for the player. */
import * as THREE from 'three';
import { chain } from '../core/base/chain';
import { isTouchDevice } from '../core/base/device';
import { shareWait } from '../core/base/files';
import { page } from '../core/base/page';
import { PartList } from '../core/base/parts';
import { kwaliteit, shadowMapSize } from '../core/base/quality';
import { cardLost, type Engine, makeEngine } from '../core/picture/engine';
import { fitCanvases } from '../core/picture/fit';
import { refreshShared } from '../core/shapes/release';
import { circuitById } from '../track/model/circuits';
import type { CircuitDef } from '../track/model/types';
import { buildSkyMesh } from '../track/sky/sky';
import { readInput } from './controls/input';
import { raceFailure, startLoop, watchDisplay } from './loop';
import { setState, state } from './model/state';
import type { RaceState } from './model/types';
import { finishRace, scoreRace } from './rules/finish';
import { endRace, raceBegan } from './rules/leave';
import { newRace } from './setup/newrace';
import { voorverwarm, voorverwarmSchaduw } from './view/prewarm';
import { buildRaceCar } from './view/scenecar';

/** A screen of the page, or null for the race itself. */
export type RaceScreen = 'scr-start' | 'scr-circuits' | 'scr-loading' | 'scr-result' | null;

/** Shows a screen; the menus lie around it. */
export const goToScreen = chain((_to: RaceScreen): void => {});

/** A reason for which a race may not start. One that says no has shown why. */
export interface StartCheck {
  name: string;
  allows: (circuit: string) => boolean | Promise<boolean>;
}

let checks: readonly StartCheck[] = [];

/** Hands in the checks before a race, in order. */
export function setStartChecks(list: readonly StartCheck[]): void {
  checks = list;
}

/**
 * How a race comes to stand on its empty stage, in order; what returns a promise is waited for, and
 * the page breathes after each entry.
 */
export const BUILD = new PartList<RaceState, Engine>();

/** What a race fetches before it is made, all at once: its light depends on it. */
export const PREPARE = new PartList<CircuitDef>();

/** The player has started the waiting race. */
export const RACE_ON = new PartList<RaceState>();

/** The longest wait for shaders that compile on the side (ms). */
const LONGEST_COMPILE = 20000;

/** Lets the page draw and answer between two heavy pieces of work. */
export const breathe = (): Promise<void> => new Promise((go) => setTimeout(go, 0));

/** The Engine with the light, the shadows and the empty stage of this race. */
function setStage(race: RaceState): Engine {
  if (!page) throw new Error('the page is not ready');
  const e = makeEngine(page.gl, buildSkyMesh);
  const size = shadowMapSize();
  const plain = kwaliteit() === 'laag' || kwaliteit() === 'middel';
  const type = plain ? THREE.BasicShadowMap : THREE.PCFShadowMap;
  if (e.renderer.shadowMap.type !== type) {
    e.renderer.shadowMap.type = type;
    refreshShared();
  }
  if (e.sun.shadow.mapSize.x !== size) {
    e.sun.shadow.mapSize.set(size, size);
    e.sun.shadow.map?.dispose();
    e.sun.shadow.map = null;
  }
  e._lastDpr = 0;
  fitCanvases();
  e.setTheme(race.theme);
  e.clearRace();
  return e;
}

/** In an official race the opponents are see-through. */
function makeGhost(group: THREE.Object3D): void {
  group.traverse((o) => {
    if (!(o instanceof THREE.Mesh) || Array.isArray(o.material) || o.material.transparent) return;
    o.material = o.material.clone();
    o.material.transparent = true;
    o.material.opacity = 0.45;
    o.material.depthWrite = false;
  });
}

export function buildCars(race: RaceState, e: Engine): void {
  for (const car of race.cars) {
    buildRaceCar(race, car, e);
    if (race.geesten && !car.isPlayer && car.group) makeGhost(car.group);
  }
}

export async function compileShaders(_: RaceState, e: Engine): Promise<void> {
  const done = e.renderer.compileAsync(e.scene, e.camera).catch(() => {});
  await Promise.race([done, new Promise((go) => setTimeout(go, LONGEST_COMPILE))]);
}

export function warmUp(race: RaceState, e: Engine): void {
  voorverwarm(e.renderer, e.scene, e.camera);
  if (!isTouchDevice()) voorverwarmSchaduw(e, race.path);
}

/** Counts the starts; one that was overtaken by a later one stops where it is. */
let starts = 0;

async function buildRace(circuit: string): Promise<void> {
  const mine = ++starts;
  const newest = (): boolean => mine === starts;
  for (const { allows } of checks) {
    const fine = await allows(circuit);
    if (!newest()) return;
    if (!fine) {
      goToScreen('scr-start');
      return;
    }
  }
  // The race before this one ends here, whatever it was doing.
  endRace(state);
  goToScreen('scr-loading');
  // What is built from here on must not look for its player.
  setState(null);
  await breathe();
  if (!newest()) return;
  shareWait(true);
  const endWatch = watchDisplay();
  try {
    const def = circuitById(circuit);
    await PREPARE.sideBySide(def);
    if (!newest()) return;
    const race = newRace(def, { readInput, scoreRace, finishRace });
    const e = setStage(race);
    await breathe();
    const stands = await BUILD.inTurn(race, e, async () => {
      await breathe();
      return newest();
    });
    if (!stands) return;
    setState(race);
    raceBegan(race);
    goToScreen(null);
    startLoop();
  } catch (fault) {
    if (!newest()) return;
    goToScreen(null);
    raceFailure(fault);
  } finally {
    endWatch();
    if (newest()) shareWait(false);
  }
}

/** Gives up a race that is being built. */
export function giveUpStart(): void {
  starts++;
  shareWait(false);
}

/** Builds the race on a circuit and shows it, waiting for the start. Overlays lie around it. */
export const bootRace = chain(buildRace);

/** Ends the intro card: the countdown begins with the next step. */
export function skipIntro(): void {
  const race = state;
  if (!race || race.introT <= 0 || cardLost()) return;
  race.introT = 0;
  RACE_ON.run(race);
}
