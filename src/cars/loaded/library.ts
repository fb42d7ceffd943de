/** The car models that are here, and which of them a car type takes. */
import { addressValue } from '../../core/base/address';
import { fetchJson, Shelf } from '../../core/base/files';
import { keuze } from '../../core/base/settings';
import { ownValue, store } from '../../core/base/storage';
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

/** The files, decoded right away: what doesn't hold together must not look as if it were there. */
const files = new Shelf('car models', async (key) => {
  const data = (await fetchJson(`models/cars/${key}.json`)) as CarModelData;
  return { data, parts: readCarModel(key, data) };
});

/** Whether cars are drawn from models at all; the lowest quality is left to those that draw races. */
const modelsOn = (): boolean =>
  addressValue('gfx2auto') !== '0' && addressValue('gfx2') !== '0' && store.read('zb-gfx2') !== '0';

/** Whether a car type has a model that isn't here. */
export function lacksModel(type: string): boolean {
  const key = ownValue(GFX2_AUTO_MAP, type);
  return key !== undefined && modelsOn() && !Object.hasOwn(GFX2_AUTOS, key);
}

/** Waits for a car's model that is still on its way, however long that takes: whether it came. */
export async function comesLate(type: string): Promise<boolean> {
  const key = ownValue(GFX2_AUTO_MAP, type);
  return key !== undefined && files.awaits(key) && (await files.want([key], Infinity)).has(key);
}

/** Fetches the models of these car types. One that doesn't come leaves its key missing. */
export async function fetchCarModels(types: Iterable<string>): Promise<void> {
  if (!modelsOn()) return;
  const keys = [...types].flatMap((type) => ownValue(GFX2_AUTO_MAP, type) ?? []);
  for (const [key, { data, parts }] of await files.want(keys)) {
    decoded.set(key, parts);
    GFX2_AUTOS[key] = data;
  }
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
