// Makes videos of numbered pictures, as MP4 with its index first and as WebM.
import { execFileSync } from 'node:child_process';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

const ffmpeg = (...args) =>
  execFileSync('ffmpeg', ['-v', 'error', '-y', ...args.flat().map(String)], { stdio: 'inherit' });

const sequence = (folder, { fps, form = 'jpg' }, from, count) => [
  ...['-framerate', fps, '-start_number', from, '-t', count / fps],
  ...['-i', join(folder, `%05d.${form}`)],
];

/** Reds and greens shift where a player has to guess how the colours were made. */
const colours = 'out_color_matrix=bt709:out_range=tv';
const COLOURS = ['-colorspace', 'bt709', '-color_primaries', 'bt709', '-color_trc', 'bt709'];

/** The pictures as ffmpeg reads them: in a row, or as shots that flow into each other. */
function source(folder, film, count, { from = 0, to = count, height, blend }) {
  const { fps } = film;
  const scale = `scale=-2:${height}:flags=lanczos:${colours},format=yuv420p`;
  if (!blend)
    return {
      seconds: (to - from) / fps,
      inputs: sequence(folder, film, from, to - from),
      filter: ['-vf', scale],
    };
  const { shot, over } = blend;
  const shots = count / shot;
  const inputs = Array.from({ length: shots }, (_, k) => sequence(folder, film, k * shot, shot));
  inputs.push(sequence(folder, film, 0, over));
  let last = '[0]';
  const steps = inputs.slice(1).map((_, k) => {
    const at = ((k + 1) * (shot - over)) / fps;
    const step = `${last}[${k + 1}]xfade=duration=${over / fps}:offset=${at}[x${k}]`;
    last = `[x${k}]`;
    return step;
  });
  // The first pictures come back at the end, so the film begins after them.
  const end = `${last}trim=start=${over / fps},setpts=PTS-STARTPTS,${scale}`;
  return {
    seconds: (shots * (shot - over)) / fps,
    inputs: inputs.flat(),
    filter: ['-filter_complex', [...steps, end].join(';')],
  };
}

/**
 * What the sound takes (kbit/s), and how long it dies away at the end (s). At this share it is as loud
 * as the music of the menu that follows.
 */
const SOUND = 128;
const FADE = 0.35;
const LEVEL = 0.5;

/**
 * Writes a video in both forms. One with sound is long: it gets all of its weight. Two passes keep to
 * that; MP4 does so by itself.
 */
export function encode({ folder, film, count, video, sound, out }) {
  const { seconds, inputs, filter } = source(folder, film, count, video);
  const rate = Math.floor((video.most * 8) / seconds) - (sound ? SOUND : 0);
  // Two passes make up for what a quicker search misses.
  const [preset, pace] = sound ? ['slow', 4] : ['veryslow', 2];
  const x264 = [
    '-c:v',
    'libx264',
    '-preset',
    preset,
    '-profile:v',
    'high',
    '-movflags',
    '+faststart',
  ];
  const vp9 = ['-c:v', 'libvpx-vp9', '-row-mt', 1, '-cpu-used', pace, '-tile-columns', 2];
  const forms = [
    {
      kind: 'mp4',
      codec: x264,
      crf: 21,
      top: ['-maxrate', `${rate}k`, '-bufsize', `${rate}k`],
      aac: 'aac',
    },
    { kind: 'webm', codec: vp9, crf: 31, top: ['-b:v', `${rate}k`], aac: 'libopus' },
  ];
  for (const { kind, codec, crf, top, aac } of forms) {
    const file = join(out, `${video.name}.${kind}`);
    const weight = sound ? ['-b:v', `${rate}k`] : ['-crf', crf, ...top];
    let passes = [];
    if (sound || kind === 'webm') {
      passes = ['-passlogfile', join(tmpdir(), `${video.name}-${process.pid}`), '-pass'];
      ffmpeg(inputs, filter, codec, weight, passes, 1, '-an', '-f', 'null', '-');
      passes.push(2);
    }
    const fade = `volume=${LEVEL},afade=out:st=${seconds - FADE}:d=${FADE}`;
    const heard = sound ? ['-c:a', aac, '-b:a', `${SOUND}k`, '-af', fade, '-t', seconds] : ['-an'];
    const heardFrom = sound ? ['-i', sound] : [];
    ffmpeg(inputs, heardFrom, filter, codec, COLOURS, weight, passes, heard, file);
  }
}

/** Keeps one picture, as large as the first video. */
export function takeStill({ folder, film, out }) {
  const [{ name, height }] = film.videos;
  const one = sequence(folder, film, film.still, 1);
  ffmpeg(one, '-vf', `scale=-2:${height}`, '-frames:v', 1, join(out, `${name}.jpg`));
}
