/** What one hears in the game's own film, played from its timeline by the game's own sound. */
import { fillTape, openTape } from '../../dev/sound/tape';
import { keuze } from '../../src/core/base/settings';
import { fetchFilmMusic, startClock } from '../../src/films/brand/clock';
import type { FilmEvent } from '../../src/films/brand/state';
import type { EngineSample, FilmTimeline } from '../../src/films/recorder/timeline';
import { setUpRules } from '../../src/layers/step';
import type { RaceState } from '../../src/race/model/types';
import { newRace } from '../../src/race/setup/newrace';
import {
  type DevilSound,
  fetchLaugh,
  gkDonder,
  gkDuivelGeluid,
  gkDuivelLach,
} from '../../src/sound/devilsounds';
import { laadFamilie } from '../../src/sound/engine';
import { engineFamily } from '../../src/sound/enginedata';
import { laadOpnames } from '../../src/sound/recordings';
import { geluid } from '../../src/sound/sound';
import { circuitById } from '../../src/track/model/circuits';

/** The engines stay a little further below the music than in a race (0..10). */
const ENGINES = 4;

/** How hard the race is shaken by a blow. */
const BLOW = 0.6;

/** What events sound like; the others are read. */
const HEARD: Partial<Record<FilmEvent, (data: never) => void>> = {
  dgeluid: (name: DevilSound) => gkDuivelGeluid(name),
  donder: (heavy: boolean) => gkDonder(heavy),
  lach: () => void gkDuivelLach(),
  startRace: ([type, theme]: [string, string]) => geluid.startRace(type, theme),
};

/** A race of two cars that sounds as the sample tells. */
function soundLike(race: RaceState, sample: EngineSample): void {
  const [, speed, top, gas, boost, slide, lateral, rivalSpeed, rivalAway, rivalLeft] = sample;
  const [player, rival] = race.cars;
  race.phys.maxSpeed = top;
  race.slide = slide;
  race.boost.actief = boost ? 2 : 0;
  if (race.input) race.input.gas = gas;
  Object.assign(player, { speed, lateral, distance: 1000 });
  Object.assign(rival, {
    speed: rivalSpeed,
    lateral: lateral + rivalLeft,
    distance: 1000 + rivalAway,
  });
}

/** The film's sound as interleaved 16-bit stereo in base64. */
export async function playTimeline({ tl, motor }: FilmTimeline, seconds: number): Promise<string> {
  setUpRules();
  const ctx = openTape(seconds);
  keuze.volMotor = ENGINES;
  geluid.init();
  const types = tl.flatMap(([, event, data]) =>
    event === 'startRace' ? [String(data).split(',')[0]] : [],
  );
  const music = await fetchFilmMusic();
  await Promise.all([
    laadOpnames(),
    fetchLaugh(),
    ...types.map((t) => laadFamilie(engineFamily(t))),
  ]);
  const race = newRace(circuitById('kust'), {});
  race.introT = race.countdown = 0;
  race.cars.length = 2;
  race.input = { steer: 0, gas: 0, rem: 0, forward: 0, boost: false, analoog: false };
  const waiting = [...tl];
  return fillTape(ctx, (frame) => {
    if (frame === 0) startClock(music);
    while (waiting.length > 0 && waiting[0][0] <= frame / 60) {
      const [, event, data] = waiting.shift() ?? [0, 'tekst', 0];
      if (event !== 'ui') HEARD[event]?.(data as never);
      else if (data === 'klap') race.shake = BLOW;
      else geluid.ui(String(data));
    }
    if (motor[frame]) soundLike(race, motor[frame]);
    race._dt = 1 / 60;
    geluid.update(race);
    race.shake = 0;
  });
}
