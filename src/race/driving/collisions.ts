import { chain } from '../../core/chain';
import { clamp } from '../../core/math';
import { grondMaat, wrapAfstand } from '../../track/along';
import { WALL_LAT } from '../model/cartypes';
import { shakeCamera } from '../model/feedback';
import type { CarState, RaceState } from '../model/types';

/** Cars further apart along the track can't touch (m). */
const VER = 30;
/** Largest sideways push (m/s), and the push per metre of overlap. */
const MAX_DUW = 4.5;
const DUW = 9;
/** What the player keeps of a loss of speed and of a sideways push. */
const SPELER = { verlies: 0.33, duw: 0.5 };
/** A harder hit than this shakes and counts, once per so many seconds. */
const HARD = 1.2;
const HARD_RUST = 0.4;

/** Nose to tail: the rear car brakes, the front one gets a nudge, and they are pulled apart. */
function bumper(achter: CarState, voor: CarState, ma: number, mv: number, overlap: number): number {
  const klap = Math.max(0, achter.speed - voor.speed);
  const samen = (achter.speed * ma + voor.speed * mv) / (ma + mv);
  achter.speed = Math.max(0, Math.min(achter.speed, samen - 0.4));
  voor.speed = Math.max(voor.speed, samen + 0.3);
  const deel = mv / (ma + mv);
  achter.distance -= overlap * deel;
  voor.distance += overlap * (1 - deel);
  return klap;
}

/** Side by side: both move apart and keep a push that dies out. */
function zijkant(a: CarState, b: CarState, wa: number, dl: number, overlap: number): number {
  const kant = dl >= 0 ? 1 : -1;
  const wb = 1 - wa;
  a.lateral -= kant * overlap * wa;
  b.lateral += kant * overlap * wb;
  a.latKick = clamp(a.latKick - kant * overlap * DUW * wa, -MAX_DUW, MAX_DUW);
  b.latKick = clamp(b.latKick + kant * overlap * DUW * wb, -MAX_DUW, MAX_DUW);
  a.speed *= 0.995;
  b.speed *= 0.995;
  return Math.abs(dl) < 0.01 ? 2 : overlap * 4;
}

/** The contact between two cars, if there is one; the lighter car moves more. */
function paar(race: RaceState, a: CarState, b: CarState): void {
  if (a.finished || b.finished || (race.geesten && (a.isPlayer || b.isPlayer))) return;
  const { phys, path } = race;
  const dz = wrapAfstand(b.distance - a.distance, path.totalLength);
  if (Math.abs(dz) > VER) return;
  const maat = grondMaat(path, a.distance);
  const lang = ((a.lengte ?? phys.lengte) + (b.lengte ?? phys.lengte)) / 2 - Math.abs(dz) * maat;
  if (lang <= 0) return;
  const dl = b.lateral - a.lateral;
  const breed = ((a.breedte ?? phys.breedte) + (b.breedte ?? phys.breedte)) / 2 - Math.abs(dl);
  if (breed <= 0) return;

  const ma = a.isPlayer ? phys.massa : 1;
  const mb = b.isPlayer ? phys.massa : 1;
  let klap: number;
  if (lang >= 1.4 * breed) klap = zijkant(a, b, mb / (ma + mb), dl, breed);
  else klap = dz > 0 ? bumper(a, b, ma, mb, lang / maat) : bumper(b, a, mb, ma, lang / maat);
  a.lateral = clamp(a.lateral, -WALL_LAT, WALL_LAT);
  b.lateral = clamp(b.lateral, -WALL_LAT, WALL_LAT);

  if (klap <= HARD || race.botsCool > 0 || !(a.isPlayer || b.isPlayer)) return;
  shakeCamera(race, Math.min(0.6, 0.15 + klap / 14));
  race.botsFlits = 0.18;
  race.botsCool = HARD_RUST;
  race._sp.botsingen++;
}

/** One pass over all pairs, on cars that have already moved. Stunt races lie around it. */
export const botsingen = chain((race: RaceState): void => {
  const { cars } = race;
  const speler = cars[0];
  const { speed, latKick } = speler;
  for (let i = 0; i < cars.length; i++)
    for (let j = i + 1; j < cars.length; j++) paar(race, cars[i], cars[j]);

  // The player feels a contact less than the others do; nothing stops the devil.
  const verlies = race.duivel ? 0 : SPELER.verlies;
  const duw = race.duivel ? 0 : SPELER.duw;
  if (speler.speed < speed) speler.speed = speed - (speed - speler.speed) * verlies;
  speler.latKick = latKick + (speler.latKick - latKick) * duw;
});
