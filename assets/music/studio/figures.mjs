// Prints figures that find faults in the finished pieces, and the tunes for reading:
//   node assets/music/studio/figures.mjs [slot ...] [--tunes] [--scores: without the sound]
// Per piece: length; loudness (wanted −16 LUFS) and how far the highest peak stands above it (13 to
// 15 dB); energy per octave against pink noise (bass 2 to 10 dB up, 8 kHz 5 to 15 dB down); stereo
// below 120 Hz; the beat that can be heard; in the tunes the share of steps and repeated notes, and
// the range; held notes a semitone, or an octave and a semitone, above a lower one.
import { execFileSync } from 'node:child_process';
import { join } from 'node:path';
import { biquad } from '../../sound-tools.mjs';
import { pieces } from '../pieces.mjs';
import { lufs, OCTAVES, spectrum } from './mix.mjs';
import { ride } from './play.mjs';
import { readPiece } from './score.mjs';
import { RATE } from './synth.mjs';

/**
 * Three folders up from this one, where `public` is found.
 */
const ROOT = join(import.meta.dirname, '../../..');
const NAMES = ['c', 'c#', 'd', 'eb', 'e', 'f', 'f#', 'g', 'ab', 'a', 'bb', 'b'];
/**
 * Octaves are counted so that note 60 is c4: 60 / 12 − 1 = 4.
 */
const name = (n) => `${NAMES[n % 12]}${Math.floor(n / 12) - 1}`;

/**
 * Reads the finished file back, so the figures include what its encoding did. All of it is brought
 * to RATE, by which the functions below count time.
 */
function decode(path) {
  const raw = execFileSync(
    'ffmpeg',
    ['-v', 'error', '-i', path, '-f', 'f32le', '-ac', '2', '-ar', String(RATE), '-'],
    { maxBuffer: 1 << 28 },
  );
  const all = new Float32Array(raw.buffer, raw.byteOffset, raw.length >> 2);
  return [0, 1].map((c) =>
    Float32Array.from({ length: all.length >> 1 }, (_, i) => all[2 * i + c]),
  );
}

/** How much stereo there is below 120 Hz (dB against the middle). */
function sideBass([L, R]) {
  let mid = 1e-9;
  let side = 1e-9;
  // Filters remember, so middle and side each have two of their own; two in a row cut more steeply
  // than one.
  const f = [0, 1, 2, 3].map(() => biquad('low', 100, 0.7, RATE));
  for (let i = 0; i < L.length; i++) {
    mid += f[1](f[0]((L[i] + R[i]) / 2)) ** 2;
    side += f[3](f[2]((L[i] - R[i]) / 2)) ** 2;
  }
  // A ratio of powers: equal parts give 0 dB, a side with a hundredth of the middle's power gives
  // −20.
  return 10 * Math.log10(side / mid);
}

/** The clearest beat between 85 and 175 a minute. */
function beatOf([L, R]) {
  const step = 160;
  const env = [];
  let before = 0;
  for (let i = 0; i + step <= L.length; i += step) {
    let s = 0;
    for (let j = i; j < i + step; j++) s += (L[j] + R[j]) ** 2;
    // The small addend keeps the logarithm finite in silence.
    const now = Math.log(s + 1e-4);
    // Only growing loudness counts, since strokes show as rises; decays become zero.
    env.push(Math.max(0, now - before));
    before = now;
  }
  const mean = env.reduce((a, b) => a + b, 0) / env.length;
  const rate = RATE / step;
  let best = [0, 0];
  for (let bpm = 85; bpm <= 175; bpm += 0.5) {
    let s = 0;
    // Compares the rises with themselves one, two and four beats later. At 120 a minute that is
    // 0.5, 1 and 2 s; the longer distances tell neighbouring tempos apart.
    for (const turns of [1, 2, 4]) {
      const lag = (turns * 60 * rate) / bpm;
      const k = Math.round(lag);
      for (let i = 0; i + k < env.length; i++) s += (env[i] - mean) * (env[i + k] - mean);
    }
    if (s > best[1]) best = [bpm, s];
  }
  // Stays 0 if no tempo matches better than chance, as in silence.
  return best[0];
}

/**
 * Compares each note with those that start while it sounds, in its own voice too. The sort by time
 * lets the inner loop stop at the first note that starts after its end.
 */
function clashes(score) {
  const all = Object.entries(score.voices)
    .flatMap(([voice, notes]) => notes.map((n) => ({ ...n, voice })))
    .sort((a, b) => a.t - b.t);
  const found = new Map();
  const least = 0.4;
  all.forEach((a, i) => {
    for (let j = i + 1; j < all.length && all[j].t < a.t + a.d; j++) {
      const b = all[j];
      const apart = Math.abs(a.n - b.n);
      // `b` never starts before `a`, so the shared time runs from the start of `b`. A note from 0
      // to 2 s and one from 1.5 to 3 s share 0.5 s, enough to count.
      const together = Math.min(a.t + a.d, b.t + b.d) - b.t;
      if ((apart !== 1 && apart !== 13) || together < least) continue;
      // The last section that has begun by this bar. The tiny margin catches bars that rounding
      // left just short of a whole number.
      const section = score.sections.findLast((s) => s.at <= b.bar + 1e-6);
      const [low, high] = a.n < b.n ? [a, b] : [b, a];
      const where = `${section.name} ${Math.floor(b.bar - section.at + 1e-6) + 1}: ${high.voice} ${name(high.n)} on ${low.voice} ${name(low.n)}`;
      found.set(where, (found.get(where) ?? 0) + 1);
    }
  });
  // A clash that returns at the same place with the same notes is listed once.
  return [...found.keys()];
}

function tunes(score) {
  let steps = 0;
  let moves = 0;
  let widest = 0;
  const leaps = [];
  for (const [voice, notes] of Object.entries(score.voices))
    for (const { name: part, at, length } of score.sections) {
      // Bars decide which section a note belongs to; the margin at both ends keeps a note on the
      // border out of the earlier section and in the later one.
      const line = notes.filter(
        (n) => n.tune && !n.led && n.bar >= at - 1e-6 && n.bar < at + length - 1e-6,
      );
      // Fewer than five notes are too few to judge as a line.
      if (line.length < 5) continue;
      const high = line.map((n) => n.n);
      const range = Math.max(...high) - Math.min(...high);
      widest = Math.max(widest, range);
      if (range > 17) leaps.push(`${part} ${voice} spans ${range}`);
      line.forEach((n, i) => {
        if (!i) return;
        const by = Math.abs(n.n - line[i - 1].n);
        moves++;
        // Repeated notes have a distance of 0 and so count as steps.
        if (by <= 2) steps++;
        if (by > 12) leaps.push(`${part} ${voice} bar ${Math.floor(n.bar - at) + 1}: ${by}`);
      });
    }
  // Without any moves the share is 1, not a division by zero.
  return { steps: moves ? steps / moves : 1, widest, leaps };
}

/**
 * What doesn't start with `--` is a slot; without slots all pieces are shown.
 */
const wanted = process.argv.slice(2).filter((a) => !a.startsWith('--'));
const dryRun = process.argv.includes('--scores');
if (!dryRun)
  console.log(
    `${'piece'.padEnd(17)}  s     LUFS  peak  ${OCTAVES.map((o) => String(o).padStart(5)).join('')}  side  beat     steps range`,
  );
for (const piece of pieces) {
  if (wanted.length && !wanted.includes(piece.slot)) continue;
  const score = readPiece(piece);
  const t = tunes(score);
  // These end the row; what is measured from the sound is put in front of them later, to match the
  // heading.
  const words = [`${(100 * t.steps).toFixed(0)} %`.padStart(5), String(t.widest).padStart(3)];
  if (!dryRun) {
    const path = join(ROOT, 'public/geluid', piece.film ? 'films' : 'muziek', `${piece.slot}.mp3`);
    const sound = decode(path);
    const loud = lufs(sound);
    // The highest sample of both sides in dB, where 0 is full scale.
    const peak =
      20 * Math.log10(sound.reduce((m, v) => v.reduce((a, x) => Math.max(a, Math.abs(x)), m), 0));
    words.unshift(
      (sound[0].length / RATE).toFixed(1).padStart(5),
      loud.toFixed(1),
      (peak - loud).toFixed(1).padStart(5),
      spectrum(sound)
        .map((x) => x.toFixed(0).padStart(5))
        .join(''),
      sideBass(sound).toFixed(0).padStart(5),
      `${beatOf(sound)}/${piece.tempo}`.padEnd(9),
    );
  } else words.unshift(`${score.length.toFixed(1)} s, ${score.bars} bars`);
  console.log(piece.slot.padEnd(17), words.join(' '));
  for (const leap of t.leaps) console.log('   leap:', leap);
  for (const clash of clashes(score)) console.log('   clash:', clash);
  // `lacks` is what the tune missed before the faders moved.
  for (const { part, lacks } of ride(piece, score))
    if (lacks > 8) console.log(`   buried: the tune of ${part}, by ${lacks.toFixed(0)} dB`);
  if (process.argv.includes('--tunes'))
    for (const [voice, notes] of Object.entries(score.voices))
      if (notes.some((n) => n.tune))
        console.log(
          `  ${voice}:`,
          notes
            .filter((n) => n.tune)
            .map((n) => name(n.n))
            .join(' '),
        );
}
