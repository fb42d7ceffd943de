/** The recorded effects. */
import { mixer } from './mixer';

/** Decoders for pieces with a rate of their own: the page never gives one back. */
const decoders = new Map<number, OfflineAudioContext>();

/** Reads and decodes a sound file of the game; at a rate of its own a long piece takes less memory. */
export async function fetchSound(pad: string, rate?: number): Promise<AudioBuffer> {
  if (!mixer) throw new Error('no sound yet');
  const answer = await fetch(`geluid/${pad}`);
  if (!answer.ok) throw new Error(`http ${answer.status}`);
  if (rate && !decoders.has(rate)) decoders.set(rate, new OfflineAudioContext(2, 1, rate));
  const decoder = decoders.get(rate ?? 0) ?? mixer.ctx;
  return decoder.decodeAudioData(await answer.arrayBuffer());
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

export function laadOpnames(): void {
  for (const name of ['motor', 'banden', 'klap'] as const)
    fetchSound(`${name}.wav`).then(
      (buffer) => {
        opnames[name] = buffer;
      },
      () => {},
    );
}
