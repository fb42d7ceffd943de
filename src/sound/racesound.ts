/** What a race sounds like, frame by frame. */
import { clamp } from '../core/base/math';
import { flies, surfaceUnder } from '../race/model/ground';
import { COUNTDOWN_TOTAL } from '../race/model/state';
import type { CarState, RaceMessage, RaceState, RoadSurface } from '../race/model/types';
import { deuntje, klap, piep, woesj } from './effects';
import { type EngineVoice, maakMotor, stopEngine, stuurMotor } from './engine';
import {
  filter,
  gainNode,
  glideTo,
  type Mixer,
  maakRuisKanaal,
  mixer,
  type SoundChannel,
} from './mixer';
import { opnames, RECORDING_LENGTH, repeatSource } from './recordings';

/** The nearest opponent is heard within this distance (m), and is at most this loud. */
const AUDIBLE = 70;
const RIVAL_VOLUME = 0.7;
const LAMPS = 5;
const RAIN_VOLUME = 0.05;
/** Speed of sound (m/s), for the pitch of a car that comes nearer. */
const SPEED_OF_SOUND = 343;

/** What sounds during one race, with what it has already answered. */
interface RaceSound {
  motor: EngineVoice;
  tegen: EngineVoice;
  pan: StereoPannerNode | null;
  tyres: SoundChannel;
  grass: SoundChannel;
  wind: SoundChannel;
  lamp: number | null;
  schok: number;
  boost: number;
  melding: RaceMessage | null;
}

let playing: RaceSound | null = null;
/** Rain is heard before the engines start. */
let rain: SoundChannel | null = null;
export const raceEngine = (): EngineVoice | null => playing?.motor ?? null;

/** The tyres: the recorded squeal when it is there, else a rough whistle. */
function makeTyres(m: Mixer): SoundChannel {
  if (!opnames.banden) return maakRuisKanaal(m, 'bandpass', 2200, 5);
  const s = m.ctx.createBufferSource();
  s.buffer = opnames.banden;
  repeatSource(s, RECORDING_LENGTH.banden);
  const channel = { s, f: filter(m, 'highpass', 250), g: gainNode(m, 0), opname: true };
  s.connect(channel.f).connect(channel.g).connect(m.sfxBus);
  s.start(0, s.loopStart);
  return channel;
}

/** Starts the engines and the channels of a race; an earlier race falls silent. */
export function beginRaceSound(type: string): void {
  endRaceSound();
  const m = mixer;
  if (!m) return;
  const pan = m.ctx.createStereoPanner?.() ?? null;
  pan?.connect(m.motorBus);
  playing = {
    motor: maakMotor(m, type, m.motorBus),
    tegen: maakMotor(m, type, pan ?? m.motorBus),
    pan,
    tyres: makeTyres(m),
    grass: maakRuisKanaal(m, 'lowpass', 380, 0.7),
    wind: maakRuisKanaal(m, 'highpass', 900, 0.5),
    lamp: null,
    schok: 0,
    boost: 0,
    melding: null,
  };
}

/** Fades a channel out and lets it go. */
function silence({ g, s }: SoundChannel, end: number): void {
  glideTo(g.gain, 0, 0.05);
  s.stop(end);
  s.onended = () => g.disconnect();
}

export function endRaceSound(): void {
  const r = playing;
  playing = null;
  if (!r || !mixer) return;
  stopEngine(r.motor);
  stopEngine(r.tegen);
  const end = mixer.ctx.currentTime + 0.3;
  for (const channel of [r.tyres, r.grass, r.wind]) silence(channel, end);
}

/** Nothing of the race sounds while it is paused; the next frame of the race brings it back. */
export function hushRace(): void {
  if (!playing || !mixer) return;
  const { motor, tegen, tyres, grass, wind } = playing;
  const now = mixer.ctx.currentTime;
  for (const g of [motor.uit, tegen.uit, tyres.g, grass.g, wind.g, rain?.g]) {
    g?.gain.cancelScheduledValues(now);
    g?.gain.setValueAtTime(0, now);
  }
}

function nearestRival(race: RaceState): CarState | null {
  const player = race.cars[0];
  let nearest: CarState | null = null;
  let d = Number.POSITIVE_INFINITY;
  for (const car of race.cars) {
    const distance = Math.abs(car.distance - player.distance);
    if (car === player || distance >= d) continue;
    nearest = car;
    d = distance;
  }
  return nearest;
}

// Written anew in each frame.
const ownDrive = { throttleShare: 0, gas: 0, boost: false, volume: 1, beelden: 1 };
const rivalDrive = { throttleShare: 0, gas: 1, boost: false, volume: 0, beelden: 1, toon: 1 };

function driveEngines(m: Mixer, r: RaceSound, race: RaceState): void {
  const player = race.cars[0];
  const top = Math.max(1, race.phys.maxSpeed);
  const pictures = clamp((race._dt ?? 1 / 60) * 60, 0.25, 6);
  ownDrive.throttleShare = player.speed / top;
  // Whoever drives in the player's place keeps his foot down.
  ownDrive.gas = race.introT > 0 ? 0 : race.selfDriving ? 1 : (race.input?.gas ?? 0);
  ownDrive.boost = race.boost.actief > 0;
  ownDrive.beelden = pictures;
  stuurMotor(m, r.motor, ownDrive);

  const other = nearestRival(race);
  if (!other) return;
  const front = other.distance - player.distance;
  const near = Math.max(0, 1 - Math.abs(front) / AUDIBLE);
  rivalDrive.throttleShare = other.speed / top;
  rivalDrive.volume = near * near * RIVAL_VOLUME;
  rivalDrive.beelden = pictures;
  const receding = (other.speed - player.speed) * clamp(front / 5, -1, 1);
  rivalDrive.toon = SPEED_OF_SOUND / (SPEED_OF_SOUND + clamp(receding, -60, 60));
  stuurMotor(m, r.tegen, rivalDrive);
  // A larger lateral offset is further to the left.
  if (r.pan) glideTo(r.pan.pan, -clamp((other.lateral - player.lateral) / 5, -1, 1), 0.1);
}

/** Tone of what rustles under the tyres (Hz). */
const GRASS_TONE = 420;
const GROUND_TONE: Partial<Record<RoadSurface, number>> = {
  gras: GRASS_TONE,
  dirt: 240,
  water: 900,
};

/** How much the tyres squeal, 0..1. */
function squeal(race: RaceState): number {
  const [{ surface, speed, steer }] = race.cars;
  const ice = surface === 'ijs' && speed > 8 ? 0.18 + Math.min(0.3, 0.3 * Math.abs(steer)) : 0;
  return Math.max(ice, slideSqueal(race));
}

function slideSqueal(race: RaceState): number {
  if (race.drift) return 0.75;
  if (race.slide > 0.15) return Math.min(1, race.slide);
  return (race.input?.rem ?? 0) > 0 && race.cars[0].speed > 22 ? 0.25 : 0;
}

function surfaceSounds(m: Mixer, r: RaceSound, race: RaceState): void {
  // The recording may have come since the start.
  if (!r.tyres.opname && opnames.banden) {
    silence(r.tyres, m.ctx.currentTime + 0.3);
    r.tyres = makeTyres(m);
  }
  const player = race.cars[0];
  const ground = surfaceUnder(player);
  const tone = ground === null ? undefined : GROUND_TONE[ground];
  const loose = tone !== undefined && player.speed > 4;
  const { tyres } = r;
  // Tyres in the air are silent.
  const quiet = loose || flies(player);
  glideTo(tyres.g.gain, quiet ? 0 : squeal(race) * (tyres.opname ? 0.5 : 0.22), 0.05);
  if (tyres.opname) glideTo(tyres.s.playbackRate, 0.9 + Math.min(0.3, player.speed / 200), 0.1);
  else glideTo(tyres.f.frequency, 1900 + Math.random() * 500, 0.05);
  glideTo(r.grass.f.frequency, tone ?? GRASS_TONE, 0.1);
  glideTo(r.grass.g.gain, loose ? Math.min(0.45, player.speed / 40) : 0, 0.08);
  const part = player.speed / Math.max(1, race.phys.maxSpeed);
  glideTo(r.wind.g.gain, Math.min(0.06, part * part * 0.06), 0.2);
}

/** The hiss of rain all around. */
function rainSound(m: Mixer): void {
  rain ??= maakRuisKanaal(m, 'bandpass', 2400, 0.5);
  glideTo(rain.g.gain, RAIN_VOLUME, 0.4);
}

export function endRainSound(): void {
  if (rain && mixer) silence(rain, mixer.ctx.currentTime + 0.3);
  rain = null;
}

function countdownSounds(r: RaceSound, race: RaceState): void {
  if (race.introT > 0) return;
  const lamp = Math.ceil(Math.max(0, race.countdown) / (COUNTDOWN_TOTAL / LAMPS));
  if (r.lamp !== null && lamp !== r.lamp) {
    if (lamp > 0) piep(440, 0.15, 0.2);
    else piep(880, 0.45, 0.25);
  }
  r.lamp = lamp;
}

function eventSounds(r: RaceSound, race: RaceState): void {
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

/** One drawn frame of the race's sound. The frame that ends a race is still drawn, and so is a replay. */
export function followRace(race: RaceState): void {
  if (!mixer || race.pauze || race.raceDone) return;
  if (race.weer === 'regen') rainSound(mixer);
  if (!playing) return;
  driveEngines(mixer, playing, race);
  surfaceSounds(mixer, playing, race);
  countdownSounds(playing, race);
  eventSounds(playing, race);
}
