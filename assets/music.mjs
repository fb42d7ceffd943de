// Plays the pieces of assets/music into public/geluid and writes what the game must know of them to
// src/data/musicloops.json:
//   node assets/music.mjs [slot ...]
// Needs ffmpeg and, from Debian, fluidsynth, fluid-soundfont-gm and hydrogen-drumkits. --wav leaves
// the unpacked sound in /tmp as well. `node assets/music/studio/figures.mjs` judges the result.
import { execFileSync } from 'node:child_process';
import { existsSync, mkdirSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { pieces } from './music/pieces.mjs';
import { limit, lufs, tame } from './music/studio/mix.mjs';
import { play } from './music/studio/play.mjs';
import { readPiece } from './music/studio/score.mjs';
import { RATE } from './music/studio/synth.mjs';
import { metAanloop, piek, schrijfWav } from './sound-tools.mjs';

const ROOT = join(import.meta.dirname, '..');
const LOOPS = join(ROOT, 'src/data/musicloops.json');
/** How loud every piece is (LUFS; the packing takes the rest to −16) and its highest peak. */
const LOUD = -15.8;
const TOP = 0.86;

const fileOf = ({ film, slot }) =>
  join(ROOT, 'public/geluid', film ? 'films' : 'muziek', `${slot}.mp3`);

const peak = (sides) => Math.max(...sides.map(piek));

function pack(piece, sides) {
  // The limiter takes a little away, so later tries come out right.
  let gain = 10 ** ((LOUD - lufs(sides)) / 20);
  let ready;
  let reached;
  for (let turn = 0; turn < 3; turn++) {
    const before = sides.map((v) => v.map((x) => x * gain));
    ready = tame(before, 0.62);
    limit(ready, TOP);
    reached = 20 * Math.log10(peak(before) / peak(ready));
    gain *= 10 ** ((LOUD - lufs(ready)) / 20);
  }
  console.log(`  highest peak held back by ${reached.toFixed(1)} dB`);
  const wav = join(tmpdir(), `${piece.slot}.wav`);
  schrijfWav(wav, piece.once ? ready : ready.map((v) => metAanloop(v, RATE)), RATE);
  const mp3 = fileOf(piece);
  mkdirSync(dirname(mp3), { recursive: true });
  const codec = ['-c:a', 'libmp3lame', '-b:a', '96k', '-joint_stereo', '1', '-map_metadata', '-1'];
  execFileSync('ffmpeg', ['-v', 'error', '-y', '-i', wav, ...codec, mp3]);
  if (!process.argv.includes('--wav')) rmSync(wav);
}

const wanted = process.argv.slice(2).filter((a) => !a.startsWith('--'));
for (const piece of pieces) {
  if (wanted.length && !wanted.includes(piece.slot)) continue;
  const from = Date.now();
  const { sides, seconds, levels } = await play(piece);
  console.log(
    piece.slot,
    `${seconds.toFixed(1)} s, played in ${((Date.now() - from) / 1000).toFixed(0)} s`,
  );
  const told = Object.entries(levels).map(([what, db]) => `${what} ${db.toFixed(1)}`);
  console.log(`  ${told.join(', ')} dB`);
  pack(piece, sides);
}

// The game starts a loop again after exactly so many seconds; its bands beside the road follow the beat.
const loops = pieces
  .filter((piece) => !piece.once && existsSync(fileOf(piece)))
  .map((piece) => [
    piece.slot,
    { seconds: Math.round(readPiece(piece).length * RATE) / RATE, tempo: piece.tempo },
  ]);
writeFileSync(LOOPS, `${JSON.stringify(Object.fromEntries(loops), null, 2)}\n`);
