/** Music that plays once, with a film. */
import { reportFault } from '../core/base/guard';
import { filmMusicGain, glideTo, mixer } from './mixer';
import { fetchSound } from './recordings';

export interface FilmMusic {
  /** ends it, also before it has begun */
  stop0(): void;
}

const RATE = 32000;
const LEVEL = 0.95;

let plays: FilmMusic | null = null;

/** A film's music plays or is on its way; all other music is silent. */
export const filmMusicPlays = (): boolean => plays !== null;

/** Plays a film's piece from its beginning; the track of the race rests meanwhile. */
export function filmMuziek(name: string): FilmMusic {
  let stopped = false;
  let g: GainNode | undefined;
  let source: AudioBufferSourceNode | undefined;
  const music: FilmMusic = {
    stop0: () => {
      if (plays === music) plays = null;
      if (stopped) return;
      stopped = true;
      if (!m || !g || !source) return;
      glideTo(g.gain, 0, 0.12);
      source.stop(m.ctx.currentTime + 0.6);
    },
  };
  plays = music;
  const m = mixer;
  if (m)
    fetchSound(`films/${name}.mp3`, RATE).then(
      (buffer) => {
        if (stopped) return;
        g = filmMusicGain(m, LEVEL);
        source = m.ctx.createBufferSource();
        source.buffer = buffer;
        source.connect(g);
        source.onended = () => g?.disconnect();
        source.start(m.ctx.currentTime + 0.02);
      },
      (fault) => reportFault(`film music: ${name}`, fault),
    );
  return music;
}
