/** Whether this page films the game's own film. Every page loads this; the recorder only comes then. */
import { addressValue } from '../../core/base/address';
import { visitStore } from '../../core/base/storage';

/** A page that encodes the film by itself was asked for before it was loaded anew. */
const ASKED = 'gk-opname';

export type Recording = 'encoder' | 'outside';

/** Who films, when anybody does; an asked encoder comes once. */
export function takeRecording(): Recording | null {
  const encodes = visitStore.read(ASKED) === 'gpu';
  visitStore.erase(ASKED);
  if (encodes) return 'encoder';
  return addressValue('filmopname') === '1' ? 'outside' : null;
}

/** Loads the page anew as one that encodes the film. */
export function askEncoder(): void {
  visitStore.write(ASKED, 'gpu');
  location.reload();
}
