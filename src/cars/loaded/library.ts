/** The car models that are here, and which of them a car type takes. */
import { addressValue } from '../../core/base/address';
import { reportFault } from '../../core/base/guard';
import { keuze } from '../../core/base/settings';
import { ownValue, store } from '../../core/base/storage';
import { within } from '../../core/base/within';
import KEYS from '../../data/carmodels.json';
import { carTable } from '../../data/cars/list';
import { type CarModelData, type CarModelParts, readCarModel } from './model';

/** The models that are here, by key. */
export const GFX2_AUTOS: Record<string, CarModelData> = {};

/** Cars whose model has another name. */
const OTHER_NAMES: Readonly<Record<string, string>> = { gt: 'coupe', volks: 'sedan' };

/** Car type to model key, for the models that exist. */
const GFX2_AUTO_MAP: Record<string, string> = carTable(({ id }) => {
  const key = ownValue(OTHER_NAMES, id) ?? id;
  return KEYS.includes(key) ? key : undefined;
});

const decoded = new Map<string, CarModelParts>();
const fetching = new Map<string, Promise<void>>();

/** Fetches a model, once. A file that isn't there or can't be read leaves its key missing. */
function fetchModel(key: string): Promise<void> {
  let work = fetching.get(key);
  if (!work) {
    work = fetch(`models/cars/${key}.json`)
      .then(async (answer) => {
        if (!answer.ok) throw new Error(`${answer.status}`);
        const data: CarModelData = await answer.json();
        // Decoded right away: what doesn't hold together must not look as if it were there.
        decoded.set(key, readCarModel(key, data));
        GFX2_AUTOS[key] = data;
      })
      .catch((fault: unknown) => reportFault(`gfx2 auto ${key}`, fault));
    fetching.set(key, work);
  }
  return work;
}

/** Whether cars are drawn from models at all; the lowest quality is left to those that draw races. */
const modelsOn = (): boolean =>
  addressValue('gfx2auto') !== '0' && addressValue('gfx2') !== '0' && store.read('zb-gfx2') !== '0';

/** Nobody waits longer than this for a car (ms). */
const LONGEST_WAIT = 10000;

/** Fetches the models of these car types. Resolves when all are here or have failed, or in the end. */
export async function fetchCarModels(types: Iterable<string>): Promise<void> {
  if (!modelsOn()) return;
  const keys = new Set([...types].flatMap((type) => ownValue(GFX2_AUTO_MAP, type) ?? []));
  await within(LONGEST_WAIT, Promise.all([...keys].map(fetchModel)));
}

/** The model key to use for a car type now, or null. */
export function gfx2AutoVoor(type: string): string | null {
  if (!modelsOn() || keuze.kwaliteit === 'laag') return null;
  const key = ownValue(GFX2_AUTO_MAP, type);
  return key !== undefined && Object.hasOwn(GFX2_AUTOS, key) ? key : null;
}

/** The decoded parts of a model that is here, shared by every car built from it. */
export function gfx2AutoDelen(key: string): CarModelParts {
  const parts = decoded.get(key);
  if (!parts) throw new Error(`no car model ${key}`);
  return parts;
}
