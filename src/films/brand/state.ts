/** The film that the game shoots of itself: its record, and what others hear of it. */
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

export interface BrandFilm {
  /** '' until the first shot */
  shot: ShotName | '';
  /** when the shot began (ms, the page's clock) */
  t0: number;
  /** seconds of film so far */
  seconds: number;
  /** how fast the race runs: 1 is normal */
  tempo: number;
  /** the opponent that the rocket is meant for */
  crashAuto: CarState | null;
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
  /** set by a recorder: the film waits for it when everything stands ready, before its clock starts */
  awaits: null as (() => Promise<void>) | null,
  /** its 3D picture comes from a recording: nobody draws the world */
  recorded: false,
  /** set by a recorder: hears each event as it happens, 'muziek' first, when the film's clock starts */
  hears: null as ((event: FilmEvent, data: unknown) => void) | null,
};

/** Tells a recorder what happens. */
export const tellFilm = (event: FilmEvent, data: unknown = 1): void =>
  brandFilm.hears?.(event, data);
