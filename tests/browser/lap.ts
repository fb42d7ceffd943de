/** Runs in the game's own page, served from its sources. */
import { play } from '../../src/core/acts';
import { keuze } from '../../src/core/base/settings';
import { engine } from '../../src/core/picture/engine';
import { skipFilm } from '../../src/films/flyover';
import { bootRace } from '../../src/race/boot';
import { drawFrame } from '../../src/race/frame';
import { state } from '../../src/race/model/state';
import { STAP, update } from '../../src/race/step';

export interface LapOfPictures {
  pictures: number;
  /** those that only the renderer could draw, by reason */
  slow: Record<string, number>;
  /** the most draws and triangles of one picture, shadows included */
  calls: number;
  triangles: number;
}

/** Steps between two pictures: as a display that refreshes 15 times a second shows them. */
const STEPS = 8;
/** Until everything has been drawn once (s). */
const FIRST = 5;

/** Lets the player's car drive itself round the first lap, and counts what its pictures take. */
export async function driveLap(): Promise<LapOfPictures> {
  Object.assign(keuze, { kwaliteit: 'laag', camera: 'chase' });
  skipFilm();
  await bootRace('kust');
  void play({ name: 'lap' });
  if (!state || !engine?.pictures) throw new Error('no race that is drawn quickly');
  Object.assign(state, { introT: 0, countdown: 0, selfDriving: true });
  const told: LapOfPictures = { pictures: 0, slow: {}, calls: 0, triangles: 0 };
  const { renderer, pictures } = engine;
  while (state.cars[0].lapTimes.length === 0) {
    for (let k = 0; k < STEPS; k++) update(STAP);
    drawFrame(state, STEPS * STAP);
    if (state.raceTime < FIRST) {
      Object.assign(pictures, { quick: 0, slow: {} });
      continue;
    }
    const { calls, triangles } = renderer.info.render;
    told.calls = Math.max(told.calls, calls);
    told.triangles = Math.max(told.triangles, triangles);
    told.pictures++;
  }
  return { ...told, slow: pictures.slow };
}
