/** What the result screen shows one after the other. */
import { playing } from '../../core/acts';
import { screenVisible } from './screens';

/** How often it looks whether the replay is over (ms). */
const LOOKS = 200;

const later = (ms: number): Promise<void> => new Promise((done) => setTimeout(done, ms));

/**
 * Waits, and answers whether a block of the result still shows: nothing follows who has gone on to
 * the next race. Who watches the replay comes back to it, and misses nothing.
 */
export async function showsAfter(ms: number, block: HTMLElement): Promise<boolean> {
  await later(ms);
  while (playing()) await later(LOOKS);
  return block.isConnected && screenVisible('scr-result');
}
