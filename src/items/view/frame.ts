/** Draws the items of a race, once per frame. */
import type { Engine } from '../../core/picture/engine';
import { engine } from '../../core/picture/engine';
import type { RaceState } from '../../race/model/types';
import { drawOnCars } from './oncars';
import { drawOnRoad } from './onroad';
import { drawParticles, forgetParticles } from './particles';
import { showSprites } from './sprites';
import { setItemStage, stage } from './stage';

/** Clock of everything that turns and bobs; it stands still in a pause (s). */
let clock = 0;

/** Puts what the items are drawn with into the scene of a race that is being built. */
export function buildItems(race: RaceState, e: Engine): void {
  forgetParticles();
  clock = 0;
  setItemStage(race, e);
}

export function drawItems(race: RaceState, frameTime: number): void {
  if (!stage || !engine) return;
  const dt = race.pauze ? 0 : Math.min(0.1, frameTime);
  clock += dt;
  const { camera } = engine;
  drawOnRoad(race, stage, camera.position, clock, dt);
  drawOnCars(race, stage, dt);
  drawParticles(stage, camera, dt);
  for (const c of Object.values(stage.copies)) c.show();
  showSprites(stage.sprites, camera.position);
}
