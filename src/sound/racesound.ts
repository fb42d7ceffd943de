import { clamp } from '../core/math';
import { COUNTDOWN_TOTAL } from '../race/model/state';
import type { CarState, RaceMessage, RaceState } from '../race/model/types';
import { KERB_W, ROAD_HALF } from '../track/circuits';
import { deuntje, klap, piep, woesj } from './effects';
import { type EngineVoice, maakMotor, stopMotor, stuurMotor } from './engine';
import { filter, type Kanaal, type Mixer, maakRuisKanaal, mixer, naar, versterker } from './mixer';
import { herhaal, OPNAME_DUUR, opnames } from './recordings';

/** The nearest opponent is heard within this distance (m), and is at most this loud. */
const HOORBAAR = 70;
const TEGEN_VOLUME = 0.7;
const LAMPEN = 5;
const REGEN_VOLUME = 0.05;
/** Speed of sound (m/s), for the pitch of a car that comes nearer. */
const GELUID_SNELHEID = 343;

/** What sounds during one race, with what it has already answered. */
interface RaceGeluid {
  motor: EngineVoice;
  tegen: EngineVoice;
  pan: StereoPannerNode | null;
  banden: Kanaal;
  gras: Kanaal;
  wind: Kanaal;
  /** made when it rains */
  regen: Kanaal | null;
  lamp: number | null;
  schok: number;
  boost: number;
  melding: RaceMessage | null;
}

let nu: RaceGeluid | null = null;
export const raceMotor = (): EngineVoice | null => nu?.motor ?? null;

/** The tyres: the recorded squeal when it is there, else a rough whistle. */
function maakBanden(m: Mixer): Kanaal {
  if (!opnames.banden) return maakRuisKanaal(m, 'bandpass', 2200, 5);
  const s = m.ctx.createBufferSource();
  s.buffer = opnames.banden;
  herhaal(s, OPNAME_DUUR.banden);
  const kanaal = { s, f: filter(m, 'highpass', 250), g: versterker(m, 0), opname: true };
  s.connect(kanaal.f).connect(kanaal.g).connect(m.sfxBus);
  s.start(0, s.loopStart);
  return kanaal;
}

/** Starts the engines and the channels of a race; an earlier race falls silent. */
export function beginRaceGeluid(type: string): void {
  eindeRaceGeluid();
  const m = mixer;
  if (!m) return;
  const pan = m.ctx.createStereoPanner?.() ?? null;
  pan?.connect(m.motorBus);
  nu = {
    motor: maakMotor(m, type, m.motorBus),
    tegen: maakMotor(m, type, pan ?? m.motorBus),
    pan,
    banden: maakBanden(m),
    gras: maakRuisKanaal(m, 'lowpass', 380, 0.7),
    wind: maakRuisKanaal(m, 'highpass', 900, 0.5),
    regen: null,
    lamp: null,
    schok: 0,
    boost: 0,
    melding: null,
  };
}

export function eindeRaceGeluid(): void {
  const r = nu;
  nu = null;
  if (!r || !mixer) return;
  stopMotor(r.motor);
  stopMotor(r.tegen);
  const eind = mixer.ctx.currentTime + 0.3;
  for (const kanaal of [r.banden, r.gras, r.wind, r.regen]) {
    if (!kanaal) continue;
    const { g, s } = kanaal;
    naar(g.gain, 0, 0.05);
    s.stop(eind);
    s.onended = () => g.disconnect();
  }
}

function naaste(race: RaceState): CarState | null {
  const ik = race.cars[0];
  let dicht: CarState | null = null;
  let d = Number.POSITIVE_INFINITY;
  for (const car of race.cars) {
    const afstand = Math.abs(car.distance - ik.distance);
    if (car === ik || afstand >= d) continue;
    dicht = car;
    d = afstand;
  }
  return dicht;
}

// Written anew in each frame.
const eigenRit = { deel: 0, gas: 0, boost: false, volume: 1, beelden: 1 };
const tegenRit = { deel: 0, gas: 1, boost: false, volume: 0, beelden: 1, toon: 1 };

function motoren(m: Mixer, r: RaceGeluid, race: RaceState): void {
  const ik = race.cars[0];
  const top = Math.max(1, race.phys.maxSpeed);
  const beelden = clamp((race._dt ?? 1 / 60) * 60, 0.25, 6);
  eigenRit.deel = ik.speed / top;
  eigenRit.gas = race.introT > 0 ? 0 : (race.input?.gas ?? 0);
  eigenRit.boost = race.boost.actief > 0;
  eigenRit.beelden = beelden;
  stuurMotor(m, r.motor, eigenRit);

  const ander = naaste(race);
  if (!ander) return;
  const voor = ander.distance - ik.distance;
  const nabij = Math.max(0, 1 - Math.abs(voor) / HOORBAAR);
  tegenRit.deel = ander.speed / top;
  tegenRit.volume = nabij * nabij * TEGEN_VOLUME;
  tegenRit.beelden = beelden;
  const weg = (ander.speed - ik.speed) * clamp(voor / 5, -1, 1);
  tegenRit.toon = GELUID_SNELHEID / (GELUID_SNELHEID + clamp(weg, -60, 60));
  stuurMotor(m, r.tegen, tegenRit);
  // A larger lateral offset is further to the left.
  if (r.pan) naar(r.pan.pan, -clamp((ander.lateral - ik.lateral) / 5, -1, 1), 0.1);
}

/** How much the tyres squeal, 0..1. */
function gepiep(race: RaceState): number {
  if (race.drift) return 0.75;
  if (race.slide > 0.15) return Math.min(1, race.slide);
  return (race.input?.rem ?? 0) > 0 && race.cars[0].speed > 22 ? 0.25 : 0;
}

function ondergrond(r: RaceGeluid, race: RaceState): void {
  const ik = race.cars[0];
  const naast = Math.abs(ik.lateral) > ROAD_HALF + KERB_W && ik.speed > 4;
  const { banden } = r;
  naar(banden.g.gain, naast ? 0 : gepiep(race) * (banden.opname ? 0.5 : 0.22), 0.05);
  if (banden.opname) naar(banden.s.playbackRate, 0.9 + Math.min(0.3, ik.speed / 200), 0.1);
  else naar(banden.f.frequency, 1900 + Math.random() * 500, 0.05);
  naar(r.gras.f.frequency, 420, 0.1);
  naar(r.gras.g.gain, naast ? Math.min(0.45, ik.speed / 40) : 0, 0.08);
  const deel = ik.speed / Math.max(1, race.phys.maxSpeed);
  naar(r.wind.g.gain, Math.min(0.06, deel * deel * 0.06), 0.2);
}

/** The hiss of rain all around. */
function regen(m: Mixer, r: RaceGeluid): void {
  r.regen ??= maakRuisKanaal(m, 'bandpass', 2400, 0.5);
  naar(r.regen.g.gain, REGEN_VOLUME, 0.4);
}

function aftellen(r: RaceGeluid, race: RaceState): void {
  if (race.introT > 0) return;
  const lamp = Math.ceil(Math.max(0, race.countdown) / (COUNTDOWN_TOTAL / LAMPEN));
  if (r.lamp !== null && lamp !== r.lamp) {
    if (lamp > 0) piep(440, 0.15, 0.2);
    else piep(880, 0.45, 0.25);
  }
  r.lamp = lamp;
}

function gebeurtenissen(r: RaceGeluid, race: RaceState): void {
  if (race.shake > r.schok + 0.12) klap(Math.min(1, 0.4 + race.shake));
  r.schok = race.shake;
  if (race.boost.actief > r.boost + 1) woesj();
  r.boost = race.boost.actief;
  if (race.melding && race.melding !== r.melding) {
    if (race.melding.tekst === 'FINISH') deuntje([523, 659, 784, 1047, 784, 1047], 140);
    else deuntje([659, 784, 988], 110);
  }
  r.melding = race.melding;
}

/** One drawn frame of the race's sound. */
export function volgRace(race: RaceState): void {
  if (!mixer || !nu || race.pauze) return;
  motoren(mixer, nu, race);
  ondergrond(nu, race);
  if (race.weer === 'regen') regen(mixer, nu);
  aftellen(nu, race);
  gebeurtenissen(nu, race);
}
