import { isAanraak } from '../core/device';
import { showCrash } from '../core/failure';
import { fitCanvases } from '../core/fit';
import { clamp, wrapPi } from '../core/math';
import { PartList } from '../core/parts';
import { grafiek, kwaliteit, zetStap } from '../core/quality';
import { keuze } from '../core/settings';
import { tekenFrame } from './frame';
import { state, zetState } from './model/state';
import type { CarState, RaceState } from './model/types';
import { endRace } from './rules/leave';
import { STAP, update } from './step';

/** Longest piece of time that one frame may simulate (s), and the most steps it may take. */
const LANGSTE_FRAME = 0.1;
const MEESTE_STAPPEN = 14;
/** Time between two looks at the frame rate (s). */
const KIJK_ELKE = 1.5;
/** Frame times (ms): above the first the picture is slow, above the second the scale drops. */
const TRAAG = 24;
const KRAP = 19;
const RUIM = 13.5;
/** Slow looks in a row, at the smallest scale, before the quality steps down for good. */
const TRAAG_GEDULD = 4;

/** The loop's own clockwork. It lives as long as the page; a film stops the loop by raising gen. */
export const lus = {
  gen: 0,
  /** true while something else holds the race, as a film does */
  vast: false,
  lastTs: 0,
  /** simulated time not yet stepped (s) */
  fysicaRest: 0,
  /** running average of the frame time (ms) */
  frameGem: 16.7,
  schaalKlok: 0,
  autoTraag: 0,
};

/** A device stays too slow; the menus show their notice. */
export const TOO_HEAVY = new PartList<void>();

/** Lowers the quality of "auto" for good after some seconds of slow frames at the smallest scale. */
function stapOmlaag(race: RaceState, bodem: number): void {
  const racet = !race.pauze && !race.raceDone && document.visibilityState === 'visible';
  const opBodem = grafiek.dynSchaal <= bodem + 0.001;
  if (lus.frameGem > TRAAG && opBodem && racet && document.hasFocus()) {
    lus.autoTraag++;
    if (lus.autoTraag === TRAAG_GEDULD) TOO_HEAVY.run();
    if (lus.autoTraag >= TRAAG_GEDULD && (keuze.kwaliteit || 'auto') === 'auto') {
      const nu = kwaliteit();
      const lager = nu === 'hoog' || nu === 'ultra' ? 'middel' : 'laag';
      if (lager !== nu) zetStap(lager);
      lus.autoTraag = -999;
    }
  } else if (lus.frameGem < KRAP) {
    lus.autoTraag = 0;
  }
}

/** Fits the render scale to the frame rate. */
function pasSchaalAan(race: RaceState): void {
  const q = kwaliteit();
  const bodem = q === 'hoog' || q === 'ultra' ? 0.72 : 0.62;
  stapOmlaag(race, bodem);
  const mobiel = isAanraak();
  if (lus.frameGem > KRAP && grafiek.dynSchaal > bodem) {
    // Each change stalls a phone, so it goes down once and stays there.
    grafiek.dynSchaal = mobiel ? bodem : Math.max(bodem, grafiek.dynSchaal - 0.1);
    grafiek.rustigTeller = 0;
  } else if (lus.frameGem < RUIM && !mobiel) {
    grafiek.rustigTeller++;
    if (grafiek.rustigTeller >= 3 && grafiek.dynSchaal < 1) {
      grafiek.dynSchaal = Math.min(1, grafiek.dynSchaal + 0.1);
      grafiek.rustigTeller = 0;
    }
  } else {
    grafiek.rustigTeller = 0;
  }
}

type Stand = [number, number, number, number, number];

function onthoud(car: CarState, uit: Stand): void {
  uit[0] = car.distance;
  uit[1] = car.lateral;
  uit[2] = car.heading;
  uit[3] = car.driftHoek ?? 0;
  uit[4] = car.lucht ?? 0;
}

function zetTerug(car: CarState, s: Stand): void {
  car.distance = s[0];
  car.lateral = s[1];
  car.heading = s[2];
  if (car.driftHoek !== undefined) car.driftHoek = s[3];
  if (car.lucht !== undefined) car.lucht = s[4];
}

/** True values of the cars while a picture is drawn between two steps. */
const echt: Stand[] = [];

/** Steps the physics; each car remembers where it was before the last step. */
function fysica(race: RaceState, dt: number): void {
  lus.fysicaRest += dt;
  let stappen = 0;
  while (lus.fysicaRest >= STAP && stappen < MEESTE_STAPPEN) {
    for (const car of race.cars) onthoud(car, (car._vorig ??= [0, 0, 0, 0, 0]));
    update(STAP);
    lus.fysicaRest -= STAP;
    stappen++;
  }
  if (stappen === MEESTE_STAPPEN) lus.fysicaRest = 0;
}

/** Draws the race as it was a part of a step ago, and puts the true values back whatever happens. */
function teken(race: RaceState, dt: number): void {
  const alfa = clamp(lus.fysicaRest / STAP, 0, 1);
  const klok = race.raceTime;
  race.cars.forEach((car, nr) => {
    const waar = (echt[nr] ??= [0, 0, 0, 0, 0]);
    onthoud(car, waar);
    const v = car._vorig;
    if (!v) return;
    car.distance = v[0] + (waar[0] - v[0]) * alfa;
    car.lateral = v[1] + (waar[1] - v[1]) * alfa;
    car.heading = v[2] + wrapPi(waar[2] - v[2]) * alfa;
    if (car.driftHoek !== undefined) car.driftHoek = v[3] + (waar[3] - v[3]) * alfa;
    if (car.lucht !== undefined) car.lucht = v[4] + (waar[4] - v[4]) * alfa;
  });
  if (race.countdown <= 0 && !race.raceDone) race.raceTime = Math.max(0, klok - (1 - alfa) * STAP);
  try {
    tekenFrame(race, dt);
  } finally {
    race.raceTime = klok;
    race.cars.forEach((car, nr) => {
      zetTerug(car, echt[nr]);
    });
  }
}

/** One display frame; true asks for the next. */
export function loop(ts: number): boolean {
  const race = state;
  if (!race) return false;
  if (lus.vast) {
    lus.lastTs = ts;
    return true;
  }
  const verlopen = Math.max(0, (ts - lus.lastTs) / 1000);
  const dt = Math.min(LANGSTE_FRAME, verlopen);
  lus.lastTs = ts;
  lus.frameGem += (verlopen * 1000 - lus.frameGem) * 0.05;
  lus.schaalKlok += verlopen;
  try {
    if (lus.schaalKlok > KIJK_ELKE && race.introT <= 0) {
      lus.schaalKlok = 0;
      pasSchaalAan(race);
    }
    fitCanvases();
    fysica(race, dt);
    teken(race, dt);
    return !race.raceDone;
  } catch (fout) {
    raceFout(fout);
    return false;
  }
}

/** The race can't go on: it is dropped, and the crash screen tells why. */
export function raceFout(fout: unknown): void {
  endRace();
  zetState(null);
  showCrash(fout);
}

/** Starts the loop of the race that stands ready; an earlier loop ends. */
export function startLus(): void {
  const gen = ++lus.gen;
  lus.lastTs = performance.now();
  lus.fysicaRest = 0;
  const frame = (ts: number): void => {
    if (gen !== lus.gen) return;
    if (loop(ts) && gen === lus.gen) requestAnimationFrame(frame);
  };
  requestAnimationFrame(frame);
}
