/** What the shots of the game's own film work with. */
import type { CarState, RaceState } from '../../race/model/types';
import type { FilmLoop } from './loop';
import type { FilmOverlay } from './overlay';
import type { BrandFilm } from './state';

export interface Scene {
  race: RaceState;
  player: CarState;
  film: BrandFilm;
  overlay: FilmOverlay;
  loop: FilmLoop;
  /** the shot that comes next */
  next: number;
}
