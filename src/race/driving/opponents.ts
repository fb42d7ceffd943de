import { chain } from '../../core/chain';
import { clamp } from '../../core/math';
import { NIVEAUS } from '../../data/levels';
import { baanKoers, baanPlek, grondMaat, kromming } from '../../track/along';
import { ROAD_HALF, STEP } from '../../track/circuits';
import type { TrackPath } from '../../track/types';
import { aandrijving } from '../model/cartypes';
import type { CarPhysics, CarState, RaceState } from '../model/types';
import { uitgeduwd } from './player';
import { aiPhys } from './rivalcar';

/** How far ahead bends are looked for, and in which steps (m). */
const VOORUIT = { ver: 110, stap: 5 };
/** A wider bend is a straight (m). */
const RECHT = 10000;
/** Far from the player the others drive a little faster or slower: gap (m) and factor. */
const ELASTIEK = { achter: 140, sneller: 1.035, voor: -220, trager: 0.97 };
/** Space to the side at which another car is passed (m). */
const NAAST = 2.8;
/** Seconds without the other car before its side is forgotten. */
const VERGEET = 0.5;
/** The line stays this far from the road's edge; while passing it may come nearer (m). */
const RAND = { lijn: 1.4, inhalen: 1 };

/** Sideways motion toward the line: spring (1/s2), damping (1/s) and limits (m, s). */
const ZIJ = { veer: 2.6, demper: 3.2, maxA: 6.5, ruk: 40, maxV: 3.6, doel: 3.4 };

const naar = (nu: number, doel: number, hoogstens: number): number =>
  nu + clamp(doel - nu, -hoogstens, hoogstens);

/**
 * The fastest speed from which every bend ahead can still be taken. This is most of the work of a
 * step, so it walks the samples itself.
 */
function bochtSnelheid(path: TrackPath, car: CarState, grip: number, rem: number): number {
  const { samples } = path;
  const n = samples.length;
  let plek = baanPlek(path, car.distance);
  let v2 = Number.POSITIVE_INFINITY;
  for (let d = 0; d <= VOORUIT.ver; d += VOORUIT.stap) {
    const i = Math.floor(plek);
    const a = samples[i].turn;
    const k = (a + (samples[i + 1 === n ? 0 : i + 1].turn - a) * (plek - i)) / STEP;
    const straal = Math.max(0.35, 1 + k * car.lateral) / Math.abs(k);
    if (straal < RECHT) v2 = Math.min(v2, grip * straal + 2 * rem * d);
    plek += VOORUIT.stap / STEP;
    if (plek >= n) plek -= n;
  }
  return Math.sqrt(v2);
}

/** From the outside into a bend, and to the inside once it is there (m from the centre). */
export function raceLijn(path: TrackPath, afstand: number): number {
  const ver = kromming(path, afstand + 32) * STEP;
  const dichtbij = kromming(path, afstand + 8) * STEP;
  const grens = ROAD_HALF - RAND.lijn;
  return clamp(((ver * 16 - dichtbij * 30) * ROAD_HALF) / 5.4, -grens, grens);
}

/** What a computer driver sees and wants in this step. */
const wens = { lijn: 0, v: 0, maat: 1 };

/** How far another car is ahead, in metres over the ground. */
const vooruit = (car: CarState, o: CarState): number => (o.distance - car.distance) * wens.maat;

/** The nearest car ahead or alongside. Cars a lap away drive their own race. */
function inDeWeg(race: RaceState, car: CarState, lengte: number): CarState | null {
  let wie: CarState | null = null;
  let dichtst = Number.POSITIVE_INFINITY;
  for (const o of race.cars) {
    if (o === car || o.finished) continue;
    const dz = vooruit(car, o);
    const dl = Math.abs(o.lateral - car.lateral);
    const voor = dz > 0 && dz < 20 && dl < 2.5;
    const naast = Math.abs(dz) < lengte + 1 && dl < 2.7;
    if ((!voor && !naast) || Math.abs(dz) >= dichtst) continue;
    wie = o;
    dichtst = Math.abs(dz);
  }
  return wie;
}

const langs = (o: CarState, kant: number): number => o.lateral + kant * NAAST;

/** Passes the car in the way, or follows it where there is no room. */
function haalIn(car: CarState, o: CarState, lengte: number): void {
  const { ontwijk } = car;
  const dz = vooruit(car, o);
  if (Math.abs(dz) < lengte + 1) {
    // Side by side each keeps the side it is on; to change it is to push through the other.
    ontwijk.wie = o;
    ontwijk.kant = car.lateral >= o.lateral ? 1 : -1;
  } else if (ontwijk.wie !== o) {
    ontwijk.wie = o;
    if (Math.abs(o.lateral) > 1.2) ontwijk.kant = o.lateral > 0 ? -1 : 1;
    else ontwijk.kant = wens.lijn >= o.lateral ? 1 : -1;
  }
  ontwijk.vrij = 0;
  const rand = ROAD_HALF - RAND.inhalen;
  const gewild = langs(o, ontwijk.kant);
  wens.lijn = clamp(gewild, -rand, rand);
  if (Math.abs(gewild - wens.lijn) > 0.4 && dz > 0 && dz < 12)
    wens.v = Math.min(wens.v, o.speed - 0.3);
  if (dz > 0 && dz < 7 && o.speed < car.speed && Math.abs(o.lateral - car.lateral) < 2.2)
    wens.v = Math.min(wens.v, o.speed);
}

/** Keeps the side while the passed car is near, so that two cars don't swap sides at every step. */
function houdKant(car: CarState, lengte: number, dt: number): void {
  const { ontwijk } = car;
  const o = ontwijk.wie;
  if (!o) return;
  const dz = vooruit(car, o);
  if (!o.finished && dz > -(lengte + 2) && dz < 24) {
    ontwijk.vrij = 0;
    wens.lijn = langs(o, ontwijk.kant);
    return;
  }
  ontwijk.vrij += dt;
  if (ontwijk.vrij > VERGEET) ontwijk.wie = null;
}

/** Moves the car sideways to its line, as a driver would: gently, and with a weave of its own. */
function schuif(car: CarState, dt: number): void {
  const slinger = Math.sin(car.distance / 37 + car.lijn * 9.1) * 0.22;
  car.doelS = naar(car.doelS, wens.lijn + slinger, ZIJ.doel * dt);
  const a = ZIJ.veer * (car.doelS - car.lateral) - ZIJ.demper * car.latV;
  car.latA = naar(car.latA, clamp(a, -ZIJ.maxA, ZIJ.maxA), ZIJ.ruk * dt);
  car.latV = clamp(car.latV + car.latA * dt, -ZIJ.maxV, ZIJ.maxV);
  car.lateral += (car.latV + car.latKick) * dt;
  car.latKick = uitgeduwd(car.latKick, dt);
}

/** One step of a car that the computer drives, on a given physics record. */
function rijd(race: RaceState, car: CarState, ph: CarPhysics, dt: number): void {
  const { path } = race;
  const nv = NIVEAUS[race.niveau];
  const grip = ph.grip * nv.grip * car.skill;
  const rem = ph.brake * nv.rem;
  const top = nv.top + 0.06 * car.skill;
  const v = car.speed;

  wens.v = Math.min(ph.maxSpeed * top, bochtSnelheid(path, car, grip, rem));
  wens.maat = grondMaat(path, car.distance);
  const gat = race.cars[0].distance - car.distance;
  if (gat > ELASTIEK.achter) wens.v *= ELASTIEK.sneller;
  else if (gat < ELASTIEK.voor) wens.v *= ELASTIEK.trager;

  wens.lijn = raceLijn(path, car.distance) + car.lijn;
  const o = inDeWeg(race, car, ph.lengte);
  if (o) haalIn(car, o, ph.lengte);
  else houdKant(car, ph.lengte, dt);
  const rand = ROAD_HALF - RAND.inhalen;
  wens.lijn = clamp(wens.lijn, -rand, rand);

  car.pedaal = naar(car.pedaal, clamp((wens.v - v) * 1.6, -1, 1), 9 * dt);
  if (car.pedaal > 0)
    car.speed += aandrijving(ph, v, ph.maxSpeed * Math.max(1, top)) * car.skill * car.pedaal * dt;
  else car.speed += car.pedaal * rem * 1.15 * dt;
  const teVeel = v - wens.v - 1.5;
  if (teVeel > 0) car.speed -= Math.min(rem, teVeel * 3) * dt;
  car.speed = Math.max(0, car.speed);

  schuif(car, dt);
  const hoek = Math.atan2(-(car.latV + 0.5 * car.latKick), Math.max(6, car.speed));
  car.hoekS += (clamp(hoek, -0.35, 0.35) - car.hoekS) * (1 - Math.exp(-9 * dt));
  car.heading = baanKoers(path, car.distance) + car.hoekS;
  car.distance += (car.speed * dt) / Math.max(0.35, 1 + kromming(path, car.distance) * car.lateral);
}

/**
 * One step of a computer-driven car. The player's own car keeps its own record, also while the
 * computer drives it.
 */
export const stepAI = chain((race: RaceState, car: CarState, dt: number): void =>
  rijd(race, car, car.isPlayer ? race.phys : aiPhys(race), dt),
);
