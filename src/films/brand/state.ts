/** The film that the game shoots of itself: its record, and what others hear of it. */
import type { Vec3 } from '../../core/base/math';
import type { CarState } from '../../race/model/types';

/** Each is filmed by a camera of its own. */
export type ShotName =
  | 'held'
  | 'voor'
  | 'zij'
  | 'laag'
  | 'achter'
  | 'box'
  | 'raket'
  | 'crash'
  | 'mega'
  | 'kust'
  | 'slot';

/** A view that takes the place of the shot's own. */
export interface FixedFilmView {
  eye: Vec3;
  target: () => Vec3;
  /** degrees */
  fov?: number;
}

export interface BrandFilm {
  /** '' until the first shot */
  shot: ShotName | '';
  /** when the shot began (ms, the page's clock) */
  t0: number;
  /** how fast the race runs: 1 is normal */
  tempo: number;
  vast: FixedFilmView | null;
  /** where the last rocket was seen from */
  laatsteRaket: { eye: Vec3; doel: Vec3 } | null;
  /** the opponent that the rocket is meant for */
  crashAuto: CarState | null;
  /** where the view along the coast begins (m along the road) */
  kustD: number;
  /** cells of 6 m of the road with something large above them */
  overdekt: ReadonlySet<number>;
  /** how far away the picture is sharp (m) */
  focus: number;
}

/** What a recorder writes down; the words are those of its file. */
export type FilmEvent =
  | 'muziek'
  | 'tekst'
  | 'slam'
  | 'kans'
  | 'duivel'
  | 'dgeluid'
  | 'lach'
  | 'donder'
  | 'ui'
  | 'startRace'
  | 'logo';

export const brandFilm = {
  /** the film that loads or runs */
  now: null as BrandFilm | null,
  /** its 3D picture comes from a recording: nobody draws the world */
  recorded: false,
  /** set by a recorder: hears each event as it happens, 'muziek' first, when the film's clock starts */
  hears: null as ((event: FilmEvent, data: unknown) => void) | null,
  /** set by a recorder: the film waits for it just before its clock starts, so that all takes begin alike */
  awaits: null as (() => Promise<void>) | null,
};

/** Tells a recorder what happens. */
export const tell = (event: FilmEvent, data: unknown = 1): void => brandFilm.hears?.(event, data);
