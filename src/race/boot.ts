import * as THREE from 'three';
import { chain } from '../core/chain';
import { isAanraak } from '../core/device';
import { type Engine, maakEngine } from '../core/engine';
import { fitCanvases } from '../core/fit';
import { bewaak } from '../core/guard';
import { pagina } from '../core/page';
import { schaduwMaat } from '../core/quality';
import { bouwWereld } from '../layers/world';
import { BIOOM } from '../track/biomes';
import { circuitById } from '../track/circuits';
import { buildSkyMesh } from '../track/sky';
import { lus, raceFout, startLus } from './loop';
import { state, zetState } from './model/state';
import type { RaceState } from './model/types';
import { beginRace, eindeRace } from './rules/leave';
import { nieuweRace, type RaceAansluiting } from './setup/newrace';
import { voorverwarm, voorverwarmSchaduw } from './view/prewarm';
import { bouwRaceAuto } from './view/scenecar';
import { maakRook } from './view/smoke';

/** A screen of the page, or null for the race itself. */
export type RaceScherm = 'scr-start' | 'scr-circuits' | 'scr-loading' | 'scr-result' | null;

/** Shows a screen; the menus enter themselves here. */
export const naarScherm = chain((_naar: RaceScherm): void => {});

/** Reasons for which a race may not start, in order. One that says no has shown why. */
export const TOETSEN: { naam: string; mag: (circuit: string) => boolean | Promise<boolean> }[] = [];

/** What the page gives every race: its input and its finish. */
export const AANSLUITING: RaceAansluiting = {};

/** The longest wait for shaders that compile on the side (ms). */
const LANGSTE_COMPILATIE = 20000;

/** Lets the page draw and answer between two heavy pieces of work. */
const adem = (): Promise<void> => new Promise((verder) => setTimeout(verder, 0));

/** The Engine with the light, the shadows and the empty stage of this race. */
function maakBeeld(race: RaceState): Engine {
  if (!pagina) throw new Error('the page is not ready');
  const e = maakEngine(pagina.gl, buildSkyMesh);
  const maat = schaduwMaat();
  if (e.sun.shadow.mapSize.x !== maat) {
    e.sun.shadow.mapSize.set(maat, maat);
    e.sun.shadow.map?.dispose();
    e.sun.shadow.map = null;
  }
  e._lastDpr = 0;
  fitCanvases();
  e.setTheme(race.theme);
  e.clearRace();
  return e;
}

async function compileer(e: Engine): Promise<void> {
  const klaar = e.renderer.compileAsync(e.scene, e.camera).catch(() => {});
  await Promise.race([klaar, new Promise((verder) => setTimeout(verder, LANGSTE_COMPILATIE))]);
}

/** Features that join a race once it stands: beams, items, stunt runs, sounds. In order. */
export const RACE_FEATURES: {
  naam: string;
  when?: (race: RaceState) => boolean;
  start: (race: RaceState, e: Engine) => void;
}[] = [];

/** In an official race the opponents are see-through. */
function maakGeest(groep: THREE.Object3D): void {
  groep.traverse((o) => {
    if (!(o instanceof THREE.Mesh) || Array.isArray(o.material) || o.material.transparent) return;
    o.material = o.material.clone();
    o.material.transparent = true;
    o.material.opacity = 0.45;
    o.material.depthWrite = false;
  });
}

interface Bouwstap {
  naam: string;
  /** waited for when it is a promise */
  werk: (race: RaceState, e: Engine) => unknown;
}

/** How a race comes to stand, after its light and stage; the page breathes after each step. */
const BOUW: readonly Bouwstap[] = [
  {
    naam: 'world',
    werk: (race, e) => bouwWereld(e, e.raceGroup, race.path, race.circuitDef, race.theme),
  },
  {
    naam: 'cars',
    werk: (race, e) => {
      for (const car of race.cars) {
        bouwRaceAuto(race, car, e);
        if (race.geesten && !car.isPlayer && car.group) maakGeest(car.group);
      }
    },
  },
  {
    naam: 'smoke',
    werk: (race, e) => maakRook(e.raceGroup, BIOOM[race.circuitDef.id] ?? 'bos'),
  },
  {
    naam: 'features',
    werk: (race, e) => {
      for (const f of RACE_FEATURES)
        if (!f.when || f.when(race)) bewaak(f.naam, () => f.start(race, e));
    },
  },
  { naam: 'shaders', werk: (_, e) => compileer(e) },
  {
    naam: 'warm-up',
    werk: (race, e) => {
      voorverwarm(e.renderer, e.scene, e.camera);
      if (!isAanraak()) voorverwarmSchaduw(e, race.path);
    },
  },
];

/** Counts the starts; one that was overtaken by a later one stops where it is. */
let starts = 0;

async function startRace(circuit: string): Promise<void> {
  const mijn = ++starts;
  const ingehaald = (): boolean => mijn !== starts;
  for (const { mag } of TOETSEN) {
    const goed = await mag(circuit);
    if (ingehaald()) return;
    if (!goed) {
      naarScherm('scr-start');
      return;
    }
  }
  // The race before this one ends here, whatever it was doing.
  eindeRace();
  if (state) state.raceDone = true;
  lus.gen++;
  naarScherm('scr-loading');
  await adem();
  if (ingehaald()) return;
  try {
    const race = nieuweRace(circuitById(circuit), AANSLUITING);
    const e = maakBeeld(race);
    await adem();
    for (const { werk } of BOUW) {
      if (ingehaald()) return;
      await werk(race, e);
      await adem();
    }
    if (ingehaald()) return;
    zetState(race);
    beginRace();
    naarScherm(null);
    startLus();
  } catch (fout) {
    if (ingehaald()) return;
    naarScherm(null);
    raceFout(fout);
  }
}

/** Builds the race on a circuit and shows it, waiting for the start. Overlays lie around it. */
export const bootRace = chain(startRace);

/** Called when the waiting race is started: the sound of the engines, full screen on phones. */
export const NA_INTRO: ((race: RaceState) => void)[] = [];

/** Ends the intro card: the countdown begins with the next step. */
export function skipIntro(): void {
  const race = state;
  if (!race || race.introT <= 0) return;
  race.introT = 0;
  for (const werk of NA_INTRO) bewaak('start of the race', () => werk(race));
}

/** Starts the same circuit again. */
export function opnieuw(): void {
  if (state) void bootRace(state.circuitDef.id);
}
