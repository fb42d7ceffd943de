/** The time of the game's own film: that of its music, or the page's where none plays. */
import { reportFault } from '../../core/base/guard';
import { keuze } from '../../core/base/settings';
import { filmMusicGain, glideTo, mixer } from '../../sound/mixer';
import { fetchSound } from '../../sound/recordings';
import { brandFilm } from './state';

const RATE = 32000;
const LEVEL = 0.9;
/** It begins so much later, so that its first beat isn't lost (s). */
const AHEAD = 0.05;
/** A card that hears nothing any more stops its clock: the film goes on, never later than this (s). */
const LATEST = 0.15;

let music: Promise<AudioBuffer | null> | undefined;

/** Fetches the music; null where there is none. Asked again it answers the same. */
export function fetchFilmMusic(): Promise<AudioBuffer | null> {
  music ??= fetchSound('muziek/trailer.mp3', RATE).catch((fault) => {
    reportFault('trailer music', fault);
    return null;
  });
  return music;
}

export interface FilmClock {
  /** seconds of film */
  now: () => number;
  /** those of the music alone; null without any */
  heard: () => number | null;
  /** fades the music out */
  stop: () => void;
}

/** Starts the music, and with it the film's time. Whoever records the film plays the sound himself. */
export function startClock(buffer: AudioBuffer | null): FilmClock {
  const m = mixer;
  const silent = !m || !buffer || !keuze.geluid || brandFilm.hears || m.ctx.state !== 'running';
  if (silent) {
    const begun = performance.now();
    return { now: () => (performance.now() - begun) / 1000, heard: () => null, stop: () => {} };
  }
  const { ctx } = m;
  // Music that is off still runs, unheard: it keeps the time.
  const g = filmMusicGain(m, LEVEL);
  const source = ctx.createBufferSource();
  source.buffer = buffer;
  source.connect(g);
  source.onended = () => g.disconnect();
  const heard = ctx.currentTime + AHEAD;
  const begun = performance.now() + 1000 * AHEAD;
  source.start(heard);
  const music = (): number => ctx.currentTime - heard;
  return {
    heard: music,
    now: () => Math.max(music(), (performance.now() - begun) / 1000 - LATEST),
    stop: () => {
      glideTo(g.gain, 0, 0.15);
      source.stop(ctx.currentTime + 0.8);
    },
  };
}
