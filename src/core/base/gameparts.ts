/** Parts of the game that the maker can switch off. */
import { isRecord, readJson, store } from './storage';

/** Whole features that can be switched off on a device. */
export const SPELDELEN_STD = {
  officieel: false,
  items: true,
  itemsAI: true,
  boxen: true,
  munten: true,
  boostpads: true,
  flitsers: true,
  driftzones: true,
  missies: true,
  geesten: true,
  regen: true,
  stunt: true,
  werelden: true,
};

export type GamePart = keyof typeof SPELDELEN_STD;
export type GameParts = Record<GamePart, boolean>;

const KEY = 'gt-speldelen';

/** Set while the game runs inside the car website, whose server makes official races possible. */
export const edition = { website: false };

function kept(): Partial<GameParts> {
  const v = readJson(KEY);
  const out: Partial<GameParts> = {};
  if (!isRecord(v)) return out;
  for (const part in SPELDELEN_STD)
    if (typeof v[part] === 'boolean') out[part as GamePart] = v[part];
  return out;
}

/** Every part, as stored or else as it comes. */
export function speldelen(): GameParts {
  const parts = { ...SPELDELEN_STD, officieel: edition.website, ...kept() };
  if (!edition.website) parts.officieel = false;
  return parts;
}

export const speldeel = (name: GamePart): boolean => speldelen()[name];

export function zetSpeldeel(name: GamePart, on: boolean): void {
  store.write(KEY, JSON.stringify({ ...kept(), [name]: on }));
}
