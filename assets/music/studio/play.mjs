// Plays a piece: reads its score, lets every voice and drum play alone, and mixes them.
//
// A voice of the band is an instrument, `patch` (soundfont.mjs) or `synth` (synth.mjs), and:
//   at, low            the octave in which its tunes begin; the lowest note of its chords and basses
//   hold, strum        how it holds chords: close, open, power, guitar; time from string to string (s)
//   db, pan            loudness against the tune; −1 left to 1 right
//   room, echo, duck   share of the hall and of the echo; how far it makes way for the bass drum
//   hit, short, legato strength of the strokes; how much of its length a chord or a tune's note sounds
//   wide               two players, one on each side
//   pick               trembles, so many strokes in a bar
//   amp                an amplifier: 1 clean, 4 crunches, 15 sings
//   cut, dark, eq      takes away below and above (Hz); peaks [Hz, dB, width]
//   chorus, tremolo    0 to 1; times a second
import { biquad, closed as round } from '../../sound-tools.mjs';
import { beat } from './drums.mjs';
import {
  amplifier,
  balance,
  chorus,
  echo,
  even,
  loudness,
  monoBass,
  reverb,
  room,
  tame,
} from './mix.mjs';
import { readPiece } from './score.mjs';
import { playVoice } from './soundfont.mjs';
import { RATE, synthesise } from './synth.mjs';

/** How loud a voice with `db: 0` is (LUFS): the tune. */
const LEAD = -20;
/** How far the drums as a whole lie below the voices (dB). */
const DRUMS = -2.5;

/** How far below a long note some players begin it (semitones). */
const SCOOP = {
  tenorsax: 0.8,
  altosax: 0.7,
  harmonica: 0.8,
  clean: 1,
  trombone: 0.6,
  fiddle: 0.5,
  shanai: 0.6,
  shakuhachi: 0.9,
};

/** How far a tune stands above all that accompanies it, the bass apart (dB). */
const OVER = 2.5;

/**
 * Rides the faders: in each part the voices with a tune come up to their place, and if that isn't
 * enough, the others make room. Gives per part how much the tune lacked and the moves (dB).
 */
export function ride(piece, score) {
  const db = (voice) => piece.band[voice].db ?? 0;
  const sum = (voices) => 10 * Math.log10(voices.reduce((x, v) => x + 10 ** (db(v) / 10), 1e-4));
  return score.sections.map(({ name: part, at, length }) => {
    const [tunes, rest] = [[], []];
    for (const [voice, notes] of Object.entries(score.voices)) {
      const here = notes.filter((n) => n.bar >= at - 1e-6 && n.bar < at + length - 1e-6);
      if (here.some((n) => n.tune)) tunes.push(voice);
      else if (here.some((n) => n.n > 53)) rest.push(voice);
    }
    const lacks = tunes.length ? Math.max(0, OVER + sum(rest) - sum(tunes)) : 0;
    const up = Math.min(lacks, Math.max(0, ...tunes.map((v) => -db(v))));
    const moves = {};
    for (const v of tunes) moves[v] = Math.min(up, Math.max(0, -Math.max(...tunes.map(db))));
    const left = lacks - (moves[tunes[0]] ?? 0);
    for (const v of rest) moves[v] = -left;
    return { part, lacks, from: at * score.barLong, moves };
  });
}

/** Gives notes their strength: the beat, the player's marks, high notes a little more. */
function shape(written, voice, barLong, perBar) {
  let notes = written;
  // A plectrum that trembles turns a long note into many short ones.
  if (voice.pick) {
    const each = barLong / voice.pick;
    notes = notes.flatMap((n) => {
      const count = Math.max(1, Math.round(n.d / each));
      return Array.from({ length: count }, (_, i) => ({
        ...n,
        t: n.t + i * each,
        d: each,
        hard: (n.hard ?? 1) * (i === 0 ? 1.1 : i % 2 ? 0.78 : 0.9),
      }));
    });
  }
  const middle = notes.reduce((s, n) => s + n.n, 0) / Math.max(1, notes.length);
  return notes
    .map((note, i) => {
      const place = (note.bar - Math.floor(note.bar + 1e-6)) * perBar;
      const onBeat = Math.abs(place - Math.round(place)) < 0.02;
      const accent = place < 0.02 ? 1.06 : onBeat ? 1 : 0.92;
      const how = note.how ?? '';
      const hard = (note.hard ?? 1) * (how.includes('>') ? 1.22 : 1);
      const v = Math.min(1, (voice.hit ?? 0.74) * accent * hard * (1 + (note.n - middle) * 0.004));
      const short = how.includes('.')
        ? 0.45
        : note.tune
          ? (voice.legato ?? 0.96)
          : (voice.short ?? 0.92);
      const late = (note.k ?? 0) * (voice.strum ?? 0) + (voice.late ?? 0);
      const d = Math.max(0.04, note.d * short - late);
      // Some long notes are reached from a little below.
      const scoop = note.tune && i % 2 === 0 && note.d > 0.4 ? (SCOOP[voice.patch] ?? 0) : 0;
      const slide = how.includes('~') ? 2 : scoop;
      return { ...note, v, t: note.t + late, d, slide };
    })
    .sort((a, b) => a.t - b.t);
}

/** The tone of one voice before it goes to the desk. */
function colour(sides, voice) {
  let out = sides;
  if (voice.amp) out = amplifier(out, voice.amp);
  const filters = () => [
    ...(voice.cut ? [biquad('high', voice.cut, 0.7, RATE)] : []),
    ...(voice.dark ? [biquad('low', voice.dark, 0.7, RATE)] : []),
    ...(voice.eq ?? []).map(([hz, db, q = 0.9]) => biquad('peak', hz, q, RATE, db)),
  ];
  if (filters().length)
    out = out.map((v) => {
      const f = filters();
      return round(v, (x) => f.reduce((y, g) => g(y), x), 1);
    });
  if (voice.tremolo) {
    const turns = Math.round((voice.tremolo * out[0].length) / RATE);
    out = out.map((v) =>
      v.map((x, i) => x * (0.72 + 0.28 * Math.sin((2 * Math.PI * turns * i) / v.length))),
    );
  }
  if (voice.chorus) out = chorus(out, voice.chorus);
  return out;
}

/** Rounds off what rises above `top`. */
function press(sides, top) {
  for (const v of sides) for (let i = 0; i < v.length; i++) v[i] = top * Math.tanh(v[i] / top);
}

/** Plays a piece; gives its two sides, not yet brought to their final loudness, and its score. */
export async function play(piece) {
  const score = readPiece(piece);
  const { once } = piece;
  const seconds = piece.seconds ?? score.length;
  const n = Math.round(seconds * RATE);
  const empty = () => [new Float32Array(n), new Float32Array(n)];
  const [dry, hall, far, kit, kitHall] = [empty(), empty(), empty(), empty(), empty()];
  const perBar = piece.beats ?? 4;
  const beatLong = 60 / piece.tempo;
  const kick = Object.keys(score.drums).filter((d) => /kick|boom|surdo$|bigdrum/.test(d));
  const space = room(
    kick.flatMap((d) => score.drums[d].filter(([, h]) => h > 0.5)),
    n,
    Math.min(0.24, beatLong * 0.6),
  );

  const start = piece.start ?? 0;
  let seed = 3;
  const voices = Object.entries(score.voices).map(([name, notes]) => ({
    name,
    seed: (seed += 14),
    voice: piece.band[name],
    notes: shape(notes, piece.band[name], score.barLong, perBar).map((x) => ({
      ...x,
      t: x.t + start,
    })),
  }));
  const sounds = await Promise.all(
    voices.map(({ voice, notes, seed: s }) =>
      voice.synth
        ? synthesise(voice, notes, n, { once, seed: s })
        : playVoice(voice, notes, n, { once, seed: s }),
    ),
  );
  const faders = ride(piece, score);
  voices.forEach(({ voice, name }, v) => {
    const sound = colour(sounds[v], voice);
    const loud = loudness(sound);
    const level = 10 ** ((LEAD + (voice.db ?? 0) - loud) / 20);
    // The slap of a thumb would otherwise be the highest peak of the piece.
    if (voice.patch === 'slap') press(sound, 3 * 10 ** (loud / 20));
    const { pan = 0, duck = 0, room: wet = 0.18, echo: e = 0 } = voice;
    const gains = [Math.min(1, 1 - pan), Math.min(1, 1 + pan)];
    const fader = new Float32Array(n).fill(1);
    for (const { from, moves } of faders)
      fader.fill(
        10 ** ((moves[name] ?? 0) / 20),
        Math.max(0, Math.round((from + start - 0.02) * RATE)),
      );
    let at = fader[once ? 0 : n - 1];
    for (let i = 0; i < n; i++) fader[i] = at += (fader[i] - at) * 0.002;
    for (const side of [0, 1])
      for (let i = 0; i < n; i++) {
        const x = sound[side][i] * level * fader[i] * gains[side] * (1 - duck * space[i]);
        dry[side][i] += x;
        hall[side][i] += x * wet;
        far[side][i] += x * e;
      }
    sounds[v] = undefined;
  });
  for (const [name, hits] of Object.entries(score.drums)) {
    const own = piece.kit?.[name] ?? {};
    const moved = hits.map(([t, h]) => [t + start, h]);
    const {
      sound,
      db,
      pan,
      room: wet,
    } = await beat(name, moved, n, { once, seed: (seed += 14), tune: own.tune });
    const level = 10 ** ((db + (own.db ?? 0)) / 20);
    const p = own.pan ?? pan;
    const gains = [Math.min(1, 1 - p), Math.min(1, 1 + p)];
    for (const side of [0, 1])
      for (let i = 0; i < n; i++) {
        const x = sound[side][i] * level * gains[side];
        kit[side][i] += x;
        kitHall[side][i] += x * (own.room ?? wet);
      }
  }
  // The kit is one instrument among the others, whatever it is made of; a lone shaker stays small.
  const levels = { voices: loudness(dry), drums: loudness(kit) };
  const wanted = levels.voices + DRUMS + (piece.drums ?? 0);
  const push = 10 ** (Math.min(4, wanted - levels.drums) / 20);
  const drums = tame(kit.map((v) => v.map((x) => x * push)));
  for (const side of [0, 1]) for (let i = 0; i < n; i++) hall[side][i] += kitHall[side][i] * push;
  const wet = reverb(hall, piece.room, once);
  const late = echo(far, (piece.echo ?? 0.75) * beatLong, once);
  let sides = [0, 1].map((s) => {
    const rumble = biquad('high', 34, 0.7, RATE);
    return round(
      dry[s],
      (x, i) => rumble(x + drums[s][i] + wet[s][i] + late[s][i] * 0.8),
      once ? 1 : 2,
    );
  });
  if (!once) even(...sides);
  sides = monoBass(balance(sides));
  return { sides, score, seconds, levels };
}
