// Reads a score and gives every voice its notes and every drum its hits, in seconds.
//
// A piece has a key, a band, parts and a form: the parts in the order in which they are played,
// `chorus+2` a tone higher, `chorus-5` a fourth lower. A part is as long as its chords. It tells what
// each voice of the band plays; bars are parted by `|`, and what is shorter than the part comes round
// again.
//
// Tunes are letters, `g2 a c' b3 r`: the number counts eighths (a beat is two, unless `beat` tells
// another count), `/` halves. The key gives sharps and flats; `#`, `b` and `=` change a note. Every
// note is the nearest one to the last, `'` and `,` move it an octave. After the length `.` is short,
// `>` hard, `~` slides up to its pitch. `-2` holds the last note on,
// `.` is a bar of silence. A tune that begins with `^` or `_`
// is played an octave higher or lower. `under flute` accompanies the flute's tune, `with flute` plays it.
//
// `cues` are strokes and chords at seconds of a film: [4.6, { impact: 1, brass: ['Am', 1.2] }].
//
// Patterns divide the bar evenly, blanks only help the eye. `x` is the whole chord, `X` hard, `o` soft;
// digits are its notes counted from the root: 1 3 5 7, 8 9 0 an octave above 1, 2 (=9th), 3, and 4 the
// fifth below, 6 the sixth. `<` and `>` lead to the next root from below and above. `-` holds, `.` rests.
// Drums: `x` a stroke, `X` hard, `o` soft, `r` two quick ones, `f` one with a grace note.

const LETTERS = 'cdefgab';
const NATURAL = [0, 2, 4, 5, 7, 9, 11];
const SCALES = {
  major: [0, 2, 4, 5, 7, 9, 11],
  minor: [0, 2, 3, 5, 7, 8, 10],
  harmonic: [0, 2, 3, 5, 7, 8, 11],
  dorian: [0, 2, 3, 5, 7, 9, 10],
  mixolydian: [0, 2, 4, 5, 7, 9, 10],
  lydian: [0, 2, 4, 6, 7, 9, 11],
  phrygian: [0, 1, 3, 5, 7, 8, 10],
  hijaz: [0, 1, 4, 5, 7, 8, 10],
};
const CHORDS = {
  '': [0, 4, 7],
  m: [0, 3, 7],
  5: [0, 7],
  6: [0, 4, 7, 9],
  m6: [0, 3, 7, 9],
  7: [0, 4, 7, 10],
  m7: [0, 3, 7, 10],
  maj7: [0, 4, 7, 11],
  add9: [0, 4, 7, 14],
  madd9: [0, 3, 7, 14],
  9: [0, 4, 7, 10, 14],
  m9: [0, 3, 7, 10, 14],
  maj9: [0, 4, 7, 11, 14],
  13: [0, 4, 10, 14, 21],
  sus4: [0, 5, 7],
  sus2: [0, 2, 7],
  '7sus4': [0, 5, 7, 10],
  dim: [0, 3, 6],
  dim7: [0, 3, 6, 9],
  m7b5: [0, 3, 6, 10],
  aug: [0, 4, 8],
  '7b9': [0, 4, 7, 10, 13],
};

const mod = (a, n) => ((a % n) + n) % n;
const sharps = (text) => [...text].reduce((s, c) => s + (c === '#' ? 1 : c === 'b' ? -1 : 0), 0);

/** The pitch (MIDI number) of an absolute name such as `c4` or `f#2`. */
export function pitchOf(name) {
  const [, letter, signs, octave] = /^([a-g])([#b]*)(-?\d)$/.exec(name);
  return 12 * (Number(octave) + 1) + NATURAL[LETTERS.indexOf(letter)] + sharps(signs);
}

/** `D dorian` as its lowest note and, per letter c to b, how far the key moves it. */
export function readKey(key) {
  const [tonic, mode = 'major'] = key.split(' ');
  const first = LETTERS.indexOf(tonic[0].toLowerCase());
  const root = NATURAL[first] + sharps(tonic.slice(1));
  const moved = Array(7).fill(0);
  const scale = SCALES[mode];
  if (!scale) throw new Error(`unknown scale ${mode}`);
  for (const [i, step] of scale.entries()) {
    const l = (first + i) % 7;
    moved[l] = mod(root + step - NATURAL[l] + 6, 12) - 6;
  }
  return { root: mod(root, 12), moved, tones: scale.map((s) => mod(root + s, 12)) };
}

function readChord(name, up) {
  const m = /^([A-G][#b]?)([^/]*)(?:\/([A-G][#b]?))?$/.exec(name);
  if (!m || !CHORDS[m[2]]) throw new Error(`unknown chord ${name}`);
  const pitch = (n) =>
    mod(NATURAL[LETTERS.indexOf(n[0].toLowerCase())] + sharps(n.slice(1)) + up, 12);
  return { name, root: pitch(m[1]), tones: CHORDS[m[2]], bass: pitch(m[3] ?? m[1]) };
}

const bars = (text) =>
  text
    .trim()
    .replace(/\|$/, '')
    .split('|')
    .map((b) => b.trim());

/** The chords of a part: per bar a list of [place in the bar 0..1, chord]. */
function readChords(text, up) {
  let last;
  return bars(text).map((bar) => {
    const names = bar.split(/\s+/);
    const list = [];
    names.forEach((n, i) => {
      if (n !== '.' && n !== '%') last = readChord(n, up);
      if (i === 0 || n !== '.') list.push([i / names.length, last]);
    });
    return list;
  });
}

/** A tune as notes whose times are counted in bars. */
function readTune(text, { key, units, at, up, where }) {
  let octave = 0;
  let body = text.trim();
  while (/^[\^_]/.test(body)) {
    octave += body[0] === '^' ? 12 : -12;
    body = body.slice(1).trim();
  }
  const notes = [];
  // Letters are counted through the octaves, so that the nearest one is a matter of numbers.
  let step = Math.round(((at - 12) / 12) * 7);
  let last;
  const list = bars(body);
  list.forEach((bar, b) => {
    if (bar === '.') {
      last = undefined;
      return;
    }
    let place = 0;
    for (const sign of bar.split(/\s+/).filter(Boolean)) {
      const m = /^([a-gr-])([#b=]*)([',]*)(\d*)(\/*)([.>~]*)$/.exec(sign);
      if (!m) throw new Error(`${where}: can't read "${sign}" in bar ${b + 1}`);
      const [, letter, signs, marks, count, halves, how] = m;
      const long = (Number(count) || 1) / 2 ** halves.length;
      const t = b + place / units;
      place += long;
      if (letter === 'r') last = undefined;
      else if (letter === '-') {
        if (last) last.d += long / units;
      } else {
        const l = LETTERS.indexOf(letter);
        step += mod(l - step + 3, 7) - 3;
        step += 7 * [...marks].reduce((s, c) => s + (c === "'" ? 1 : -1), 0);
        const alter = signs ? sharps(signs) : key.moved[l];
        const n = 12 * Math.floor(step / 7) + 12 + NATURAL[l] + alter + octave + up;
        last = { t, d: long / units, n, how };
        notes.push(last);
      }
    }
    if (Math.abs(place - units) > 1e-6)
      throw new Error(`${where}: bar ${b + 1} "${bar}" has ${place} of ${units}`);
  });
  return { notes, bars: list.length };
}

/** The nearest note of a pitch at or above another. */
const above = (low, pitch) => low + mod(pitch - low, 12);

const OPEN_STRINGS = [40, 45, 50, 55, 59, 64];

/** All notes of a chord as an instrument holds them. */
function voicing(chord, { low, hold = 'close' }) {
  const tones = chord.tones.map((t) => mod(chord.root + t, 12));
  if (hold === 'power') {
    const root = above(low, chord.root);
    return [root, root + 7, root + 12];
  }
  if (hold === 'guitar') {
    // Each string takes the first note of the chord above its open one; those below the root rest.
    const notes = [];
    for (const open of OPEN_STRINGS) {
      const found = notes.length
        ? Math.min(...tones.map((t) => above(open, t)))
        : above(open, chord.root);
      if (notes.length || found - open < 5) notes.push(found);
    }
    return notes;
  }
  if (hold === 'open') {
    // root and fifth below, the rest an octave up
    const root = above(low, chord.root);
    return [root, root + 7, ...tones.slice(1).map((t) => above(root + 12, t))];
  }
  // A rootless chord of four or five leaves the root to the bass.
  const inner = chord.tones.length > 4 ? tones.slice(1) : tones;
  const notes = [...new Set(inner)].map((t) => above(low, t)).sort((a, b) => a - b);
  // Of two neighbours a semitone apart one goes, the root, which the bass has; or else the lower one
  // moves up an octave.
  const rub = notes.findIndex((n, i) => n - notes[i - 1] === 1);
  if (rub < 0) return notes;
  const apart = notes.filter((n) => mod(n, 12) !== chord.root);
  return apart.length < notes.length
    ? apart
    : [...notes.slice(0, rub - 1), ...notes.slice(rub), notes[rub - 1] + 12];
}

function toneOf(sign, chord, next, low) {
  const root = above(low, chord.bass);
  const from = (i) => chord.tones[i] ?? 12;
  const third = chord.tones.length > 2 ? from(1) : 12;
  const fifth = chord.tones.length > 2 ? from(2) : 7;
  switch (sign) {
    case '1':
      return root;
    case '2':
      return root + 14;
    case '3':
      return root + (third > 12 ? 4 : third);
    case '4':
      return root + 7 - 12;
    case '5':
      return root + (fifth > 11 ? 7 : fifth);
    case '6':
      return root + 9;
    case '7':
      return root + (chord.tones[3] > 8 && chord.tones[3] < 12 ? chord.tones[3] : 10);
    case '8':
      return root + 12;
    case '9':
      return root + 14;
    case '0':
      return root + 12 + third;
    case '<':
      return above(low, next.bass) - 1;
    case '>':
      return above(low, next.bass) + 2;
  }
  throw new Error(`unknown sign ${sign}`);
}

const chordAt = (chords, t) => {
  const bar = chords[Math.floor(t + 1e-6) % chords.length];
  const place = t - Math.floor(t + 1e-6);
  return bar.reduce((found, [at, chord]) => (at <= place + 1e-6 ? chord : found), bar[0][1]);
};

function readPattern(text, voice, chords) {
  const notes = [];
  const list = bars(text);
  let held;
  let struck;
  chords.forEach((_, b) => {
    const signs = [...list[b % list.length].replace(/\s/g, '')];
    let last = [];
    if (b % list.length === 0 || signs[0] !== '-') last = [];
    else last = notes.filter((n) => Math.abs(n.t + n.d - b) < 1e-6);
    signs.forEach((written, i) => {
      const t = b + i / signs.length;
      const d = 1 / signs.length;
      const chord = chordAt(chords, t);
      // What is held moves on with the chord.
      const sign = written === '-' && last.length && chord !== held ? struck : written;
      if (sign === '-') for (const n of last) n.d += d;
      else if (sign === '.') last = [];
      else {
        held = chord;
        struck = sign;
        const hard = sign === 'X' ? 1.2 : sign === 'o' ? 0.6 : 1;
        const all = /[xXo]/.test(sign)
          ? voicing(chord, voice)
          : [toneOf(sign, chord, chordAt(chords, t + d), voice.low)];
        last = all.map((n, k) => ({ t, d, n, hard, k: sign === 'o' ? all.length - 1 - k : k }));
        notes.push(...last);
      }
    });
  });
  return notes;
}

/** A second voice under a tune: notes of the chord on what is held, steps of the scale between. */
function under(tune, chords, key, up) {
  let last = -5;
  return tune.map((note) => {
    const chord = chordAt(chords, note.t);
    const inChord = chord.tones.map((t) => mod(chord.root + t, 12));
    const inKey = key.tones.map((t) => mod(t + up, 12));
    let best = -4;
    let least = 99;
    for (let by = -3; by >= -9; by--) {
      const pitch = mod(note.n + by, 12);
      const fits = inChord.includes(pitch)
        ? 0
        : inKey.includes(pitch)
          ? note.d > 0.2
            ? 4
            : 1.2
          : 9;
      const cost = fits + Math.abs(by + 4) * 0.35 + Math.abs(by - last) * 0.2 + (by === -6 ? 1 : 0);
      if (cost < least) [least, best] = [cost, by];
    }
    last = best;
    return { ...note, n: note.n + best, hard: 0.85 };
  });
}

/** What keeps time is struck harder on the beat than between. */
const TIMEKEEPER = /hat|ride|half|shaker|tambourine|maracas/;

function readDrum(text, length, drum) {
  const once = /crash|rise|impact|once/.test(drum);
  const keeps = TIMEKEEPER.test(drum);
  const list = bars(text);
  const hits = [];
  for (let b = 0; b < (once ? Math.min(length, list.length) : length); b++) {
    const signs = [...list[b % list.length].replace(/\s/g, '')];
    signs.forEach((sign, i) => {
      const t = b + i / signs.length;
      const hard = { x: 0.85, X: 1.05, o: 0.4, r: 0.6, f: 0.95 }[sign];
      if (sign === '.') return;
      if (!hard) throw new Error(`unknown stroke ${sign} in ${text}`);
      const between = keeps && (i * 4) % signs.length !== 0 ? 0.82 : 1;
      hits.push([t, hard * between]);
      if (sign === 'r') hits.push([t + 0.5 / signs.length, hard * 0.85]);
      if (sign === 'f') hits.push([t - 0.012, 0.35]);
    });
  }
  return hits;
}

const IS_TUNE = /[a-gr]/;
const FOLLOWS = /^([\^_]?)(under|with) (\w+)$/;

/**
 * Reads a whole piece. Gives `voices` (notes with t and d in s, n, v 0..1), `drums` (hits [t, strength]),
 * `length` (s), `sections` (name, first bar, bars) and the chords, for those who judge.
 */
export function readPiece(piece) {
  const beat = piece.beat ?? 2;
  const units = (piece.beats ?? 4) * beat;
  const key = readKey(piece.key);
  const beatLong = 60 / piece.tempo;
  const barLong = (piece.beats ?? 4) * beatLong;
  const perBar = piece.beats ?? 4;
  const { swing = 0, swing16 = 0 } = piece;
  // Swing moves the middle of each beat, or of each half, later.
  const lean = (x, by) => (x < 0.5 ? x * (1 + by) : 0.5 * (1 + by) + (x - 0.5) * (1 - by));
  const time = (bar) => {
    const b = bar * perBar;
    const whole = Math.floor(b + 1e-9);
    let f = Math.max(0, b - whole);
    if (swing16) {
      const half = f < 0.5 ? 0 : 0.5;
      f = half + lean((f - half) * 2, swing16) / 2;
    } else if (swing) f = lean(f, swing);
    return (whole + f) * beatLong;
  };

  const voices = {};
  const drums = {};
  const sections = [];
  const harmony = [];
  let at = 0;
  const form = piece.form.trim().split(/\s+/);
  for (const [nr, word] of form.entries()) {
    const [, name, move] = /^(\w+?)([+-]\d+)?$/.exec(word);
    const up = Number(move ?? 0);
    const part = piece.parts[name];
    if (!part) throw new Error(`no part ${name}`);
    const chords = readChords(part.chords, up);
    const length = chords.length;
    const tunes = {};
    sections.push({ name: word, at, length });
    harmony.push(...chords);
    const where = (v) => `${piece.slot} ${name} ${v}`;
    // Those who follow a tune come after all tunes.
    const lines = Object.entries(part).sort((a, b) => FOLLOWS.test(a[1]) - FOLLOWS.test(b[1]));
    for (const [names, text] of lines) {
      if (names === 'chords' || names === 'fill' || !text) continue;
      for (const voice of names.split(' ')) {
        const player = piece.band[voice];
        if (!player) {
          (drums[voice] ??= []).push(...readDrum(text, length, voice).map(([t, h]) => [at + t, h]));
          continue;
        }
        const v = { ...player, low: pitchOf(player.low ?? 'c4') };
        const as = FOLLOWS.exec(text);
        let notes;
        if (as) {
          const oct = { '^': 12, _: -12, '': 0 }[as[1]];
          const tune = tunes[as[3]];
          if (!tune) throw new Error(`${where(voice)}: ${as[3]} plays no tune before it`);
          notes = (
            as[2] === 'under' ? under(tune, chords, key, up) : tune.map((n) => ({ ...n }))
          ).map((n) => ({ ...n, n: n.n + oct }));
        } else if (IS_TUNE.test(text)) {
          const o = { key, units, at: pitchOf(player.at ?? 'c5'), up, where: where(voice) };
          const tune = readTune(text, o);
          notes = [];
          for (let b = 0; b < length; b += tune.bars)
            notes.push(
              ...tune.notes.map((n) => ({ ...n, t: n.t + b })).filter((n) => n.t < length),
            );
          tunes[voice] = notes;
        } else notes = readPattern(text, v, chords);
        for (const n of notes) {
          const t0 = time(at + n.t);
          const t1 = time(at + n.t + n.d);
          (voices[voice] ??= []).push({
            ...n,
            t: t0,
            d: t1 - t0,
            bar: at + n.t,
            tune: IS_TUNE.test(text),
            led: Boolean(as),
          });
        }
      }
    }
    // The last bar of a part hands over to the next one.
    const all = [piece.fill ?? 'none'].flat();
    const fill = part.fill ?? all[nr % all.length];
    if (fill !== 'none') {
      const from = at + length - (fill.long ?? 1);
      const to = at + length;
      for (const drum of Object.keys(drums))
        if (!fill.keep?.split(' ').includes(drum))
          drums[drum] = drums[drum].filter(([t]) => t < from - 0.05 || t >= to - 0.05);
      for (const [drum, text] of Object.entries(fill))
        if (drum !== 'long' && drum !== 'keep')
          (drums[drum] ??= []).push(
            ...readDrum(text, fill.long ?? 1, drum).map(([t, h]) => [from + t, h]),
          );
    }
    at += length;
  }
  for (const drum of Object.keys(drums)) drums[drum] = drums[drum].map(([t, h]) => [time(t), h]);
  // What stands on a film's second instead of on the beat.
  for (const [second, cue] of piece.cues ?? []) {
    const t = second - (piece.start ?? 0);
    for (const [who, what] of Object.entries(cue)) {
      if (typeof what === 'number') (drums[who] ??= []).push([t, what]);
      else {
        const [chord, d] = what;
        const v = { ...piece.band[who], low: pitchOf(piece.band[who].low ?? 'c4') };
        for (const [k, n] of voicing(readChord(chord, 0), v).entries())
          (voices[who] ??= []).push({ t, d, n, k, hard: 1.2, bar: t / barLong });
      }
    }
  }
  return { voices, drums, length: at * barLong, bars: at, sections, harmony, key, time, barLong };
}
