import { keuze } from '../../src/core/base/settings';
import { setUpRules } from '../../src/layers/step';
import type { RaceState } from '../../src/race/model/types';
import { newRace } from '../../src/race/setup/newrace';
import { gk218Juich, gk218StartGeluid } from '../../src/sound/ambience';
import { laadFamilie } from '../../src/sound/engine';
import { engineFamily } from '../../src/sound/enginedata';
import { speelSlot } from '../../src/sound/music';
import { geluid } from '../../src/sound/sound';
import { circuitById } from '../../src/track/model/circuits';
import { fillTape, openTape } from './tape';

setUpRules();

const FRAME = 1 / 60;

/**
 * A minute in a car, as seconds and what happens: enough to hear every part of a race's sound.
 * Speeds in m/s.
 */
function driveCar(race: RaceState, t: number): void {
  const [player, other] = race.cars;
  const input = race.input;
  if (!input) return;
  const top = race.phys.maxSpeed;
  race.countdown = Math.max(0, 3.4 - t);
  const ride = Math.max(0, t - 3.4);
  // Away through all gears, off the throttle, braking, away again.
  input.gas = t > 2.4 && (ride < 12 || ride > 15) ? 1 : 0;
  input.rem = ride > 12.6 && ride < 15 ? 1 : 0;
  if (ride > 0 && input.gas) player.speed += (top - player.speed) * 0.28 * FRAME;
  else if (input.rem) player.speed = Math.max(18, player.speed - 24 * FRAME);
  race.drift = ride > 17 && ride < 18.5 ? 1 : 0;
  player.lateral = ride > 20 && ride < 21.5 ? 9 : 0;
  race.boost.actief = ride > 23 && ride < 25 ? 25 - ride : 0;
  race.shake = ride > 27 && ride < 27.3 ? 0.6 : 0;
  // An opponent passes on the left.
  other.lateral = 3;
  other.speed = player.speed + 9;
  other.distance = player.distance + (ride - 9) * 9;
}

export interface SoundWish {
  type: string;
  duur: number;
  /** music to play under it */
  slot?: string;
  /** circuit whose background sounds too; "stil" leaves the engines out */
  place?: string;
  still?: boolean;
  /** one steady speed, to hear whether the engine lives */
  even?: boolean;
  /** interface sounds in place of a race, one a second */
  klanken?: string[];
}

/** Plays the game's own sound into a buffer; the result is interleaved 16-bit stereo in base64. */
export async function record({
  type,
  duur,
  slot,
  klanken: sounds,
  place,
  still,
  even,
}: SoundWish): Promise<string> {
  const ctx = openTape(duur);
  keuze.volMotor = still ? 0 : 5;
  geluid.init();
  await laadFamilie(engineFamily(type));
  await new Promise((resume) => setTimeout(resume, 500));
  if (slot) speelSlot(slot);
  await new Promise((resume) => setTimeout(resume, 500));

  const race = newRace(circuitById('kust'), {});
  race.introT = 0;
  race.cars.length = 2;
  race.input = { steer: 0, gas: 0, rem: 0, forward: 0, boost: false, analoog: false };
  if (!sounds) geluid.startRace(type, 'dag');
  if (place) gk218StartGeluid({ id: place, soort: 'straat' });
  return fillTape(ctx, (frame) => {
    const t = frame * FRAME;
    if (place && frame === 240) gk218Juich();
    if (sounds) {
      if (frame % 60 === 0) geluid.ui(sounds[frame / 60] ?? '', 12);
      return;
    }
    if (even) Object.assign(race.cars[0], { speed: 0.62 * race.phys.maxSpeed });
    else driveCar(race, t);
    if (even && race.input) race.input.gas = 1;
    race._dt = FRAME;
    geluid.update(race);
  });
}
