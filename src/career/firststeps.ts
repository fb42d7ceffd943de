/** Which first steps a new player has behind him: the welcome, the tour, the test drive, his friends. */
import { addressValue, dropAddressValue } from '../core/base/address';
import { chain } from '../core/base/chain';
import { isRecord, readJson, store } from '../core/base/storage';
import { readStored } from '../core/base/stored';
import { C } from './career';

/** Where the record is stored; it travels with an account. */
const GK154_SLEUTEL = 'gk-v154';
const RACED = 'gk-gereden';

/** A step is done when its field is set. Fields of others pass through untouched. */
interface OnboardingState {
  welkom?: 1;
  tour?: 1;
  /** the question about a test drive was answered */
  proef?: 1;
  /** told after the first race, and on the third and the fifth level, that friends can be challenged */
  v1?: 1;
  v3?: 1;
  v5?: 1;
  /** a friend was challenged; the first reward for it, and the day of the last */
  gedeeld?: 1;
  deelEerst?: 1;
  deelDag?: string;
}

/** The record as it is stored; what can't be read counts as nothing done. */
export function gk154(): OnboardingState {
  const stored = readJson(GK154_SLEUTEL);
  return isRecord(stored) ? stored : {};
}

const write = (record: OnboardingState): void => store.write(GK154_SLEUTEL, JSON.stringify(record));

/** Sets one field and keeps the record. */
export const gk154Zet = chain(
  <K extends keyof OnboardingState>(key: K, value: OnboardingState[K]): OnboardingState => {
    const record: OnboardingState = { ...readStored(GK154_SLEUTEL), [key]: value };
    write(record);
    return record;
  },
);

/** Remembers that the player has raced. */
export const markRaced = (): void => store.write(RACED, '1');
export const hasRaced = (): boolean => store.read(RACED) !== null;

/** Whoever raced before there was any guidance needs none; "tour=1" shows it to everybody again. */
export function startFirstSteps(): void {
  if (!gk154().welkom && (hasRaced() || C().xp > 0))
    write({ ...readStored(GK154_SLEUTEL), welkom: 1, tour: 1, proef: 1, v1: 1 });
  if (addressValue('tour') !== '1') return;
  const { welkom, tour, proef, ...rest } = gk154();
  write({ ...rest, v1: 1 });
  dropAddressValue('tour');
}
