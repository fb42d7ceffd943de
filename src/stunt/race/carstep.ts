/** One physics step of one truck, and what the player is told about it. */
import { GOLD, medailleVoor, STUNT_MED } from '../../career/medals';
import { __t, formatTime } from '../../core/base/text';
import { noteAside, shakeCamera } from '../../race/model/feedback';
import { gk219K } from '../../race/model/handling';
import { giveSignal } from '../../race/model/signals';
import type { CarState, DriveInput, RaceState } from '../../race/model/types';
import { countDeed, geefRaceMunten } from '../../race/rules/coins';
import { passCheckpoint } from '../../race/rules/splits';
import { autopiloot, type StuntAutopilotOptions } from '../autopilot';
import { AUTO, respawn, type StuntCarParams, type StuntInput, type StuntStepOptions } from '../car';
import { BOOST_PAD, onPad, passCheckpoints } from '../reference';
import { stap } from '../step';
import type { StuntTrack } from '../types';
import { isTruck, MOMENTS, type Truck, tell, trackOf } from './model';
import { firstPose, stepPose } from './pose';
import { copySync } from './sync';
import { s3SpelerAuto, takeControls } from './truck';

/**
 * A finished truck rolls out behind the track's end: it brakes at least this hard (m/s2), and stops
 * before the net, each one so far behind the one before it (m).
 */
const ROLL_OUT = { brake: 14, room: 50, each: 7 };
/** Flights that are told, and what they pay (s, coins). */
const JUMP = { air: 0.7, coins: 2 };
/** Hoops this soon after each other make a row (s); one gives so much boost (s). */
const HOOP = { row: 4, boost: 1.6, longest: 20 };
/** Least speed after asking to be put back (m/s). */
const BACK = 12;

const NO_HANDS: DriveInput = { steer: 0, gas: 0, rem: 0, forward: 0, boost: false, analoog: false };
const IDLE: StuntInput = { gas: 0, rem: 0, stuur: 0 };

// One record each for all trucks; they are filled anew for every step.
const input: StuntInput = { gas: 0, rem: 0, stuur: 0, drift: false };
const pilot: StuntAutopilotOptions = { auto: AUTO, slim: true, lijn: 0 };
const plain: StuntStepOptions = {};
const steered: StuntStepOptions = { koers: true };

/** What the zones tell the player: text, second line and colour. */
const ZONES: Readonly<Record<string, () => [string, string, string]>> = {
  motoruit: () => [__t('MOTOR UIT!'), __t('rol door op je vaart'), '#e11d48'],
  geenstuur: () => [__t('GEEN STUUR!'), __t('rechtdoor tot het effect weg is'), '#7c3aed'],
  slowmo: () => [__t('SLOWMOTION'), '', '#eab308'],
  reactor: () => [__t('REACTOR!'), __t('stuur in de lucht'), '#f97316'],
};

function boostPads(race: RaceState, track: StuntTrack, car: Truck): void {
  const { s3a: a } = car;
  if (a.boostT > BOOST_PAD.below || !onPad(track, a.s)) return;
  // A long pad keeps it going, and is told once.
  const fresh = a.boostT <= 0;
  a.boostT = BOOST_PAD.gives;
  if (!car.isPlayer || !fresh) return;
  noteAside(race, { at: 'boost', tekst: 'BOOST!', t: 0.8, kleur: '#22d3ee' });
  MOMENTS.run({ kind: 'boost' }, race);
}

function checkpoints(race: RaceState, track: StuntTrack, car: Truck): void {
  const before = car._cpI ?? 0;
  const now = passCheckpoints(track, car.s3a, before);
  car._cpI = now;
  if (!car.isPlayer || now === before) return;
  const { cp } = track.extra;
  const { tijd, verschil, kleur } = passCheckpoint(race, now);
  const times = verschil ? `${tijd}   ${verschil}` : tijd;
  tell(race, `${__t('CHECKPOINT')} ${now}/${cp.length}`, times, 1.3, kleur, 'lap');
  MOMENTS.run({ kind: 'checkpoint', s: cp[now - 1] }, race);
}

function hoops(race: RaceState, { extra }: StuntTrack, { s3a: a }: Truck, from: number): void {
  if (!a.opWeg || a.s - from >= HOOP.longest) return;
  for (const s of extra.poortringen) {
    if (s <= from || s > a.s) continue;
    const inRow = race._hoepelT !== undefined && race.raceTime - race._hoepelT < HOOP.row;
    const n = inRow ? (race._hoepelN ?? 0) + 1 : 1;
    race._hoepelN = n;
    race._hoepelT = race.raceTime;
    a.boostT = Math.max(a.boostT, HOOP.boost);
    tell(race, __t('HOEPEL!') + (n > 1 ? ` x${n}` : ''), '+BOOST', 0.9, '#facc15');
    shakeCamera(race, 0.12);
    MOMENTS.run({ kind: 'hoop' }, race);
  }
}

/** Loops and corkscrews that were driven to their end. */
function countElements(race: RaceState, { extra }: StuntTrack, { s3a: a }: Truck, from: number) {
  if (!a.opWeg || a.s - from >= HOOP.longest) return;
  for (const { soort, s1 } of extra.elementen)
    if (s1 > from && s1 <= a.s && (soort === 'looping' || soort === 'kurk')) countDeed(race, soort);
}

/** What the player sees and hears of the step that has just been taken. */
function tellPlayer(race: RaceState, car: Truck, wasInAir: boolean): void {
  const { s3a: a } = car;
  race.slide = a.slip;
  if (a.schuurT > 0) {
    MOMENTS.run({ kind: 'wall', side: a.x > 0 ? 1 : -1, hit: a.muurKlap || 2 }, race);
    a.schuurT = 0;
  }
  if (a.vielT) {
    car._fellN = car._fellS === a.cpS ? (car._fellN ?? 0) + 1 : 1;
    car._fellS = a.cpS;
    tell(race, __t('VAN DE BAAN!'), __t('terug naar het checkpoint'), 1.4, '#ef4444');
    shakeCamera(race, 0.3);
    MOMENTS.run({ kind: 'fall' }, race);
  } else if (wasInAir && a.opWeg) {
    MOMENTS.run({ kind: 'landing', air: a.luchtTijd, hit: a.landKlap }, race);
    if (a.luchtTijd > JUMP.air) {
      const air = `${a.luchtTijd.toFixed(1)} s ${__t('in de lucht')}`;
      tell(race, __t('MOOIE SPRONG!'), air, 1.1, '#facc15');
      geefRaceMunten(race, JUMP.coins, 'sprong');
      shakeCamera(race, Math.min(0.25, a.landKlap / 120));
    }
  }
  if (a.nieuwEffect) {
    const [text, sub, colour] = Object.hasOwn(ZONES, a.nieuwEffect) ? ZONES[a.nieuwEffect]() : [];
    if (text) tell(race, text, sub ?? '', 1.3, colour);
  }
  if (a.gelanceerd) {
    tell(race, __t('LANCEER!'), '', 1.1, '#facc15');
    shakeCamera(race, 0.2);
    MOMENTS.run({ kind: 'launch' }, race);
  }
}

function finish(race: RaceState, track: StuntTrack, car: Truck): void {
  if (car.s3a.s < track.lengte - 1) return;
  car.finished = true;
  car.finishTime = car.lastLap = race.raceTime;
  car.lapTimes = [race.raceTime];
  if (!car.isPlayer) return;
  if (!car.s3a.gevallen) countDeed(race, 'schoon');
  race.drift = 0;
  const medal = medailleVoor(race.circuitDef, race.raceTime);
  const won = STUNT_MED[medal - 1];
  const text = won ? `${won.icoon} ${won.naam.toUpperCase()}` : 'FINISH';
  tell(race, text, formatTime(race.raceTime), 2.6, '#facc15', 'lap');
  giveSignal(medal >= GOLD ? 'winnaar' : 'perfect');
  MOMENTS.run({ kind: 'finish', s: track.lengte - 4 }, race);
}

/** Who drives decides what the truck can do and how it steers. */
function drive(
  race: RaceState,
  track: StuntTrack,
  car: Truck,
  dt: number,
): { auto: StuntCarParams; options: StuntStepOptions } {
  if (car.isPlayer && !race.selfDriving) {
    const auto = s3SpelerAuto(race, car, dt);
    takeControls(race, track, car, auto, race.input ?? NO_HANDS, dt, input, steered);
    return { auto, options: steered };
  }
  if (car.isPlayer) race.droveItself = true;
  const auto = car.s3auto ?? AUTO;
  pilot.auto = auto;
  pilot.lijn = car._lijn ?? 0;
  input.drift = false;
  autopiloot(track, car.s3a, pilot, input);
  return { auto, options: plain };
}

function rollOut(race: RaceState, track: StuntTrack, car: Truck, dt: number): void {
  const { s3a: a } = car;
  let room = ROLL_OUT.room - (car._beyond ?? 0);
  for (const o of race.cars)
    if (o !== car && o.finished && o.finishTime < car.finishTime) room -= ROLL_OUT.each;
  const brake = Math.max(ROLL_OUT.brake, (a.v * a.v) / 2 / Math.max(0.5, room));
  a.v = Math.max(0, a.v - brake * dt);
  if (a.s < track.lengte) {
    stap(track, a, IDLE, dt, plain);
    return;
  }
  const way = a.v * dt;
  car._beyond = (car._beyond ?? 0) + way;
  for (let k = 0; k < 3; k++) a.pos[k] += a.frame.t[k] * way;
  a.yaw *= Math.exp(-4 * dt);
  a.slip = 0;
}

export function s3Fysica(race: RaceState, car: CarState, step: number): void {
  if (!isTruck(car)) return;
  const track = trackOf(race);
  const { s3a: a } = car;
  const dt = step * gk219K();
  if (car.finished) {
    rollOut(race, track, car, dt);
  } else {
    const { auto, options } = drive(race, track, car, dt);
    options.auto = auto;
    if (a.opWeg) {
      boostPads(race, track, car);
      checkpoints(race, track, car);
    }
    const from = a.s;
    const wasInAir = !a.opWeg;
    stap(track, a, input, dt, options);
    if (car.isPlayer) {
      tellPlayer(race, car, wasInAir);
      hoops(race, track, car, from);
      countElements(race, track, car, from);
    }
    a.nieuwEffect = null;
    a.gelanceerd = false;
    finish(race, track, car);
  }
  copySync(track, car, dt);
  if (a.vielT) firstPose(car);
  else stepPose(car, step);
  a.vielT = 0;
}

/** Puts a truck back at its last checkpoint; the player hears of it. */
export function putBack(race: RaceState, car: Truck, speed: (after: number) => number): void {
  const track = trackOf(race);
  respawn(track, car.s3a);
  car.s3a.v = speed(car.s3a.v);
  copySync(track, car, 0);
  firstPose(car);
  if (!car.isPlayer) return;
  race.camEye = race.camTarget = null;
  tell(race, __t('TERUG NAAR CHECKPOINT'), '', 1.2, '#38bdf8');
  MOMENTS.run({ kind: 'back' }, race);
}

/** The player's truck goes back to its last checkpoint, as the R key asks; false when it may not. */
export function s3Terug(race: RaceState): boolean {
  const [car] = race.cars;
  if (!isTruck(car) || car.finished || race.raceDone || race.pauze || race.introT > 0) return false;
  putBack(race, car, (after) => Math.max(BACK, Math.min(after, car.s3a.cpV)));
  return true;
}
