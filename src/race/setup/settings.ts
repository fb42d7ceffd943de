/** The settings as a race takes them: restored at start-up, and checked against what is open. */
import { vrijeRit } from '../../career/career';
import { openLevel } from '../../career/level';
import { isTouchDevice, media } from '../../core/base/device';
import { guarded } from '../../core/base/guard';
import {
  bewaarKeuze,
  CAR_COLORS,
  type CosmeticChoice,
  keuze,
  type LevelId,
  rememberSaved,
  SETTING_CHANGED,
  SETTINGS_KEY,
  type Settings,
  takeSetting,
} from '../../core/base/settings';
import { isRecord, store } from '../../core/base/storage';
import { readStored } from '../../core/base/stored';
import { CAR_TYPES } from '../../data/cartypes';
import { NIVEAUS, type RaceLevel } from '../../data/levels';
import { state } from '../model/state';

export { NIVEAUS };

/** Laps that a free race may have. */
export const RONDE_OPTIES: readonly number[] = [3, 5, 7, 10, 15, 20];
/** Set once the level of a first visit has been chosen. */
const LEVEL_CHOSEN_KEY = 'gk-niv-v125';
const LONGEST_NAME = 18;

/** A test for one stored field: the value to take, or undefined to keep what there is. */
type FieldTest<T> = (v: unknown) => T | undefined;

const oneOf =
  <T extends string>(...ok: readonly T[]): FieldTest<T> =>
  (v) =>
    ok.find((g) => g === v);
const flagTest: FieldTest<boolean> = (v) => (typeof v === 'boolean' ? v : undefined);
const textTest: FieldTest<string> = (v) => (typeof v === 'string' ? v : undefined);
const volume: FieldTest<number> = (v) =>
  typeof v === 'number' && Number.isFinite(v) ? Math.max(0, Math.min(10, v)) : undefined;
const textsTest: FieldTest<CosmeticChoice> = (v) =>
  isRecord(v)
    ? Object.fromEntries(
        Object.entries(v).filter((e): e is [string, string] => typeof e[1] === 'string'),
      )
    : undefined;

/** Every field, with what comes back of it at the next visit; null: it begins anew each time. */
type FieldTests = { [K in keyof Required<Settings>]: FieldTest<NonNullable<Settings[K]>> | null };
const FIELD_TESTS: FieldTests = {
  type: (v) => (typeof v === 'string' && Object.hasOwn(CAR_TYPES, v) ? v : undefined),
  kleur: oneOf(...CAR_COLORS),
  besturing: oneOf('mobiel', 'desktop'),
  stijl: oneOf('makkelijk', 'pro'),
  klasse: oneOf('prijs', 'open'),
  // "ultra" is chosen anew each visit, so that a device it is too heavy for can always start.
  kwaliteit: oneOf('auto', 'laag', 'middel', 'hoog'),
  muziek: flagTest,
  geluid: flagTest,
  volMuziek: volume,
  volMotor: volume,
  volEffecten: volume,
  raceNummer: textTest,
  camera: oneOf('chase', 'dicht', 'cockpit', 'ver'),
  weer: oneOf('droog', 'regen'),
  rondes: (v) =>
    typeof v === 'number' || typeof v === 'string'
      ? RONDE_OPTIES.find((n) => n === Number(v))
      : undefined,
  niveau: oneOf('easy', 'medium', 'hard', 'prof', 'extreme'),
  niveauBy: oneOf('game', 'fall', 'fall, won once', 'player', 'player, won once'),
  cos: textsTest,
  remlijn: oneOf('aan', 'uit'),
  rijhulp: oneOf('makkelijk', 'normaal'),
  naam: (v) => textTest(v)?.slice(0, LONGEST_NAME),
  s3divez: flagTest,
  modus: null,
  circuit: null,
  circTab: null,
  cosEigen: null,
  _volMuziekWas: null,
};

function takeField<K extends keyof Settings>(field: K, source: Record<string, unknown>): void {
  const value = Object.hasOwn(source, field) ? FIELD_TESTS[field]?.(source[field]) : undefined;
  if (value !== undefined) takeSetting(field, value);
}

function takeStored(): boolean {
  const kept = readStored(SETTINGS_KEY);
  if (kept)
    for (const field of Object.keys(FIELD_TESTS) as (keyof Settings)[])
      guarded(`setting ${field}`, () => takeField(field, kept));
  rememberSaved();
  return kept !== undefined;
}

/** Another window changed settings: they hold here too. */
export function takeInSettings(): void {
  if (takeStored()) SETTING_CHANGED.run();
}

/**
 * Brings back the stored settings, once at start-up: after every table that adds car types, or a
 * chosen car of such a table is forgotten.
 */
export function restoreSettings(): void {
  keuze.besturing = isTouchDevice() ? 'mobiel' : 'desktop';
  takeStored();
  keuze.volMotor ??= 5;

  let fallback = false;
  if (store.read(LEVEL_CHOSEN_KEY) === null) {
    store.write(LEVEL_CHOSEN_KEY, '1');
    if (!keuze.niveau || keuze.niveau === 'easy') {
      keuze.niveau = 'medium';
      fallback = true;
    }
  }
  // Nothing but a finger to drive with.
  if (isTouchDevice() && !media('(any-pointer: fine)') && keuze.besturing !== 'mobiel') {
    keuze.besturing = 'mobiel';
    fallback = true;
  }
  if (fallback) bewaarKeuze();
}

/** What an official race asks about the player; the accounts keep it up to date. */
export const account = {
  ingelogd: false,
  /** official attempts per month in the price class, and how many are used */
  attemptsPerMonth: 3,
  attemptsUsed: 0,
};

/** An official race in full: opponents are ghosts, attempts and prizes count. */
export const officieel = (): boolean => !vrijeRit() && account.ingelogd;
export const telLimiet = (): boolean => !vrijeRit() && keuze.klasse !== 'open';
export const attemptsLeft = (): number =>
  Math.max(0, account.attemptsPerMonth - account.attemptsUsed);

/** Touch controls are in use. */
export const toonTouch = (): boolean => keuze.besturing === 'mobiel';
/** The easy touch style, in which the car gives gas by itself. */
export const isMakkelijk = (): boolean => toonTouch() && keuze.stijl !== 'pro';

/** Laps of the next race. */
export const raceRondes = (): number =>
  vrijeRit() && keuze.rondes !== undefined && RONDE_OPTIES.includes(keuze.rondes)
    ? keuze.rondes
    : 3;

/** Level of the next race: the chosen one, or the highest one that is open. */
export function raceNiveau(): LevelId {
  const { niveau } = keuze;
  if (!vrijeRit() || !niveau || !Object.hasOwn(NIVEAUS, niveau)) return 'medium';
  return openLevel(niveau);
}

/** Weather of the next race on a circuit. On the ice it never rains. */
export const raceWeer = (circuit: string): 'droog' | 'regen' =>
  vrijeRit() && keuze.weer === 'regen' && circuit !== 'ijsland' ? 'regen' : 'droog';

/** The level of the running race. */
export const NV = (): RaceLevel => NIVEAUS[state?.niveau ?? 'medium'];
