import { keuze } from '../src/core/settings';
import type { RaceState } from '../src/race/model/types';
import { nieuweRace } from '../src/race/setup/newrace';
import { laadFamilie } from '../src/sound/engine';
import { familie } from '../src/sound/enginedata';
import { speelSlot } from '../src/sound/music';
import { geluid } from '../src/sound/sound';
import { circuitById } from '../src/track/circuits';

const RATE = 48000;
const BEELD = 1 / 60;

/**
 * A minute in a car, as seconds and what happens: enough to hear every part of a race's sound.
 * Speeds in m/s.
 */
function rijd(race: RaceState, t: number): void {
  const [ik, ander] = race.cars;
  const input = race.input;
  if (!input) return;
  const top = race.phys.maxSpeed;
  race.countdown = Math.max(0, 3.4 - t);
  const rit = Math.max(0, t - 3.4);
  // Away through all gears, off the throttle, braking, away again.
  input.gas = t > 2.4 && (rit < 12 || rit > 15) ? 1 : 0;
  input.rem = rit > 12.6 && rit < 15 ? 1 : 0;
  if (rit > 0 && input.gas) ik.speed += (top - ik.speed) * 0.28 * BEELD;
  else if (input.rem) ik.speed = Math.max(18, ik.speed - 24 * BEELD);
  race.drift = rit > 17 && rit < 18.5 ? 1 : 0;
  ik.lateral = rit > 20 && rit < 21.5 ? 9 : 0;
  race.boost.actief = rit > 23 && rit < 25 ? 25 - rit : 0;
  race.shake = rit > 27 && rit < 27.3 ? 0.6 : 0;
  // An opponent passes on the left.
  ander.lateral = 3;
  ander.speed = ik.speed + 9;
  ander.distance = ik.distance + (rit - 9) * 9;
}

export interface Wens {
  type: string;
  duur: number;
  /** music to play under it */
  slot?: string;
  /** interface sounds in place of a race, one a second */
  klanken?: string[];
}

/** Plays the game's own sound into a buffer; the result is interleaved 16-bit stereo in base64. */
export async function neemOp({ type, duur, slot, klanken }: Wens): Promise<string> {
  const ctx = new OfflineAudioContext(2, duur * RATE, RATE);
  Object.assign(window, {
    AudioContext: function Band() {
      return ctx;
    },
  });
  keuze.volMotor = 5;
  geluid.init();
  await laadFamilie(familie(type));
  await new Promise((verder) => setTimeout(verder, 500));
  if (slot) speelSlot(slot);
  await new Promise((verder) => setTimeout(verder, 500));

  const race = nieuweRace(circuitById('kust'), {});
  race.introT = 0;
  race.cars.length = 2;
  race.input = { steer: 0, gas: 0, rem: 0, forward: 0, boost: false, analoog: false };
  if (!klanken) geluid.startRace(type, 'dag');
  let beeld = 0;
  const stap = (): void => {
    const t = beeld * BEELD;
    if (klanken) {
      if (beeld % 60 === 0) geluid.ui(klanken[beeld / 60] ?? '', 12);
    } else {
      rijd(race, t);
      race._dt = BEELD;
      geluid.update(race);
    }
    beeld++;
    if (beeld * BEELD < duur - 0.02) void ctx.suspend(beeld * BEELD).then(stap);
    if (beeld > 1) void ctx.resume();
  };
  stap();
  const band = await ctx.startRendering();
  const L = band.getChannelData(0);
  const R = band.getChannelData(1);
  const uit = new Int16Array(2 * L.length);
  for (let i = 0; i < L.length; i++) {
    uit[2 * i] = Math.max(-1, Math.min(1, L[i])) * 32767;
    uit[2 * i + 1] = Math.max(-1, Math.min(1, R[i])) * 32767;
  }
  const bytes = new Uint8Array(uit.buffer);
  let tekst = '';
  for (let i = 0; i < bytes.length; i += 8192)
    tekst += String.fromCharCode(...bytes.subarray(i, i + 8192));
  return btoa(tekst);
}
