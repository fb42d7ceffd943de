/** The bells and the chord under the maker's logo. */
import { keuze } from '../core/base/settings';
import { gainNode, glideTo, type Mixer, mixer } from './mixer';

const LEVEL = 0.55;
const BELLS = [72, 74, 76, 79, 81, 84, 86, 88, 91];
const CHORD = [60, 64, 67, 72, 76];
/** The name stands together (s). */
const CHORD_AT = 2.6;

interface Note {
  /** in halves of a tone; 69 is 440 Hz */
  pitch: number;
  /** when it begins, how long it sounds and how fast it swells (s) */
  at: number;
  long: number;
  attack?: number;
  level: number;
  wave?: OscillatorType;
}

function score(): Note[] {
  const bells = Array.from({ length: 22 }, (_, i) => ({
    pitch: BELLS[Math.floor(Math.random() * BELLS.length)],
    at: 0.4 + 0.09 * i + 0.05 * Math.random(),
    long: 0.6,
    level: 0.05,
  }));
  const chord = CHORD.map((pitch, i): Note => {
    const at = CHORD_AT + 0.07 * i;
    return { pitch, at, long: 3.2, attack: 0.02, level: 0.1, wave: i ? 'sine' : 'triangle' };
  });
  const bass = { pitch: 48, at: CHORD_AT, long: 3.6, attack: 0.3, level: 0.12 };
  return [...bells, ...chord, bass];
}

function playNote({ ctx }: Mixer, out: AudioNode, begin: number, note: Note): void {
  const t = begin + note.at;
  const o = ctx.createOscillator();
  const g = ctx.createGain();
  o.type = note.wave ?? 'sine';
  o.frequency.value = 440 * 2 ** ((note.pitch - 69) / 12);
  g.gain.setValueAtTime(0, t);
  g.gain.linearRampToValueAtTime(note.level, t + (note.attack ?? 0.01));
  g.gain.exponentialRampToValueAtTime(0.0005, t + note.long);
  o.connect(g).connect(out);
  o.start(t);
  o.stop(t + note.long + 0.05);
}

/** A bell for each letter that lands, and the chord when all stand (s). */
function letters(count: number, first: number, each: number, stand: number): Note[] {
  const bells = Array.from({ length: count }, (_, i) => ({
    pitch: BELLS[i % (BELLS.length - 1)],
    at: first + each * i,
    long: 0.7,
    attack: 0.02,
    level: 0.11,
  }));
  const chord = CHORD.map((pitch, i): Note => {
    const at = stand + 0.07 * i;
    return { pitch, at, long: 3, attack: 0.02, level: 0.16, wave: i ? 'sine' : 'triangle' };
  });
  return [...bells, ...chord, { pitch: 48, at: stand, long: 3.4, attack: 0.02, level: 0.18 }];
}

/** The same for a name whose letters land one by one. */
export const playLetterMusic = (...told: Parameters<typeof letters>): (() => void) =>
  playNotes(letters(...told));

/** Plays it once; what it returns lets it fade. Silent where the player wants no sound. */
export const playLogoMusic = (): (() => void) => playNotes(score());

function playNotes(notes: readonly Note[]): () => void {
  const m = mixer;
  if (!m || !keuze.geluid) return () => {};
  const out = gainNode(m, LEVEL);
  out.connect(m.master);
  for (const note of notes) playNote(m, out, m.ctx.currentTime + 0.05, note);
  return () => {
    glideTo(out.gain, 0, 0.2);
    setTimeout(() => out.disconnect(), 1500);
  };
}
