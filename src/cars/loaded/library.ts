import { addressValue } from '../../core/address';
import { reportFault } from '../../core/guard';
import { keuze } from '../../core/settings';
import { ownValue, store } from '../../core/storage';
import { type AutoDelen, type AutoModelData, leesAutoModel } from './model';

/** The models that are here, by key. */
export const GFX2_AUTOS: Record<string, AutoModelData> = {};

/** Car type to model key. Types that come later enter themselves. */
export const GFX2_AUTO_MAP: Record<string, string> = {
  gt: 'coupe',
  volks: 'sedan',
  ...Object.fromEntries(
    [
      ...['formule', 'elektra', 'divez', 'hyper', 'trail', 'rally', 'tokai', 'brute', 'furia'],
      ...['retro', 'skyrunner', 'vulcano', 'bavaro', 'stallion'],
    ].map((type) => [type, type]),
  ),
};

const onderweg = new Map<string, Promise<void>>();

/** Fetches a model, once. A file that isn't there or can't be read leaves its key missing. */
export function haalAutoModel(sleutel: string): Promise<void> {
  let werk = onderweg.get(sleutel);
  if (!werk) {
    werk = fetch(`models/cars/${sleutel}.json`)
      .then(async (antwoord) => {
        if (!antwoord.ok) throw new Error(`${antwoord.status}`);
        const data: AutoModelData = await antwoord.json();
        // Decoded right away: what doesn't hold together must not look as if it were there.
        gelezen.set(sleutel, leesAutoModel(sleutel, data));
        GFX2_AUTOS[sleutel] = data;
      })
      .catch((fout) => reportFault(`gfx2 auto ${sleutel}`, fout));
    onderweg.set(sleutel, werk);
  }
  return werk;
}

/** The model key to use for a car type now, or null. */
export function gfx2AutoVoor(type: string): string | null {
  if (addressValue('gfx2auto') === '0' || addressValue('gfx2') === '0') return null;
  if (store.read('zb-gfx2') === '0' || keuze.kwaliteit === 'laag') return null;
  const sleutel = ownValue(GFX2_AUTO_MAP, type);
  return sleutel !== undefined && Object.hasOwn(GFX2_AUTOS, sleutel) ? sleutel : null;
}

const gelezen = new Map<string, AutoDelen>();

/** The decoded parts of a model that is here, shared by every car built from it. */
export function gfx2AutoDelen(sleutel: string): AutoDelen {
  const delen = gelezen.get(sleutel);
  if (!delen) throw new Error(`no car model ${sleutel}`);
  return delen;
}
