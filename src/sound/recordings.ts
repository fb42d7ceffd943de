/** The recorded effects. */
import { fetchFile, Shelf } from '../core/base/files';
import { mixer } from './mixer';

/** Decoders for pieces with a rate of their own: the page never gives one back. */
const decoders = new Map<number, OfflineAudioContext>();

/**
 * A browser has few connections to spare: when sounds don't come, races must still get their models.
 * So only two long pieces and two short ones are on their way, and the others stand in a row.
 */
const rows = {
  long: [Promise.resolve(), Promise.resolve()],
  short: [Promise.resolve(), Promise.resolve()],
};
let asked = 0;

/** Does work once what stands before it in its row is done. */
function inRow<T>(row: Promise<void>[], work: () => Promise<T>): Promise<T> {
  const nr = asked++ % row.length;
  const result = row[nr].then(work);
  row[nr] = result.then(
    () => {},
    () => {},
  );
  return result;
}

/**
 * Reads and decodes a sound file of the game; at a rate of its own a long piece takes less memory, and
 * can be read before the page may make sound.
 */
export async function fetchSound(pad: string, rate?: number): Promise<AudioBuffer> {
  if (rate && !decoders.has(rate)) decoders.set(rate, new OfflineAudioContext(2, 1, rate));
  const decoder = decoders.get(rate ?? 0) ?? mixer?.ctx;
  if (!decoder) throw new Error('no sound yet');
  return inRow(rate ? rows.long : rows.short, () =>
    fetchFile(`geluid/${pad}`, async (file) => decoder.decodeAudioData(await file.arrayBuffer())),
  );
}

/**
 * A loop's file holds a little more than the loop on both sides (s): a decoder may add or take
 * some samples at the ends without anyone hearing a seam.
 */
export const LEAD_IN = 0.05;

/** Lets a source repeat the `duration` seconds that lie behind the lead-in. */
export function repeatSource(source: AudioBufferSourceNode, duration: number): void {
  source.loop = true;
  source.loopStart = LEAD_IN;
  source.loopEnd = LEAD_IN + duration;
}

/** Single recordings under the synthesised sounds. Absent ones are done without. */
export const opnames: { motor?: AudioBuffer; banden?: AudioBuffer; klap?: AudioBuffer } = {};

/** Lengths (s) of the recordings that repeat. */
export const RECORDING_LENGTH = { motor: 2.4, banden: 2.4 };

/** Short sounds by file name; they stay for the visit. */
export const sounds = new Shelf('sounds', (file) => fetchSound(file));

/** Fetches the recordings that aren't here yet. Nobody waits for them, so they may take their time. */
export async function laadOpnames(): Promise<void> {
  const here = await sounds.want(['motor.wav', 'banden.wav', 'klap.wav'], Infinity);
  opnames.motor = here.get('motor.wav');
  opnames.banden = here.get('banden.wav');
  opnames.klap = here.get('klap.wav');
}
