import { mixer } from './mixer';

/** Reads and decodes a sound file of the game. */
export async function haalGeluid(pad: string): Promise<AudioBuffer> {
  if (!mixer) throw new Error('no sound yet');
  const antwoord = await fetch(`geluid/${pad}`);
  if (!antwoord.ok) throw new Error(`http ${antwoord.status}`);
  return mixer.ctx.decodeAudioData(await antwoord.arrayBuffer());
}

/**
 * A loop's file holds a little more than the loop on both sides (s): a decoder may add or take
 * some samples at the ends without anyone hearing a seam.
 */
export const AANLOOP = 0.05;

/** Lets a source repeat the `duur` seconds that lie behind the lead-in. */
export function herhaal(bron: AudioBufferSourceNode, duur: number): void {
  bron.loop = true;
  bron.loopStart = AANLOOP;
  bron.loopEnd = AANLOOP + duur;
}

/** Single recordings under the synthesised sounds. Absent ones are done without. */
export const opnames: { motor?: AudioBuffer; banden?: AudioBuffer; klap?: AudioBuffer } = {};

/** Lengths (s) of the recordings that repeat. */
export const OPNAME_DUUR = { motor: 2.4, banden: 2.4 };

export function laadOpnames(): void {
  for (const naam of ['motor', 'banden', 'klap'] as const)
    haalGeluid(`${naam}.wav`).then(
      (buffer) => {
        opnames[naam] = buffer;
      },
      () => {},
    );
}
