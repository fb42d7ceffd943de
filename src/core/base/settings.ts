/** The player's settings: the record, how it is saved, and how others may borrow it. */
import { PartList } from './parts';
import { store } from './storage';
import { readStored } from './stored';
import type { StoredKey } from './storedkeys';

/** Levels of detail, "auto" is only a setting. */
export type QualityLevel = 'laag' | 'middel' | 'hoog' | 'ultra';

/** Race levels, easiest first. */
export type LevelId = 'easy' | 'medium' | 'hard' | 'prof' | 'extreme';
export type CameraId = 'chase' | 'dicht' | 'hoog' | 'cockpit' | 'ver';

/** One cosmetic item id per category, such as { velg: 'ster', wrap: 'geen' }. */
export type CosmeticChoice = Record<string, string>;

/** The player's settings. Absent fields count as told at each; race/setup/settings.ts restores them. */
export interface Settings {
  /** car type, a key of CAR_TYPES */
  type: string;
  /** paint, one of CAR_COLORS */
  kleur: string;
  besturing: 'mobiel' | 'desktop';
  /** "makkelijk": gas by itself on touch */
  stijl: 'makkelijk' | 'pro';
  modus: 'oefen' | 'officieel';
  klasse: 'prijs' | 'open';
  /** the setting; the level in force is kwaliteit() */
  kwaliteit: 'auto' | QualityLevel;
  muziek: boolean;
  geluid: boolean;
  /** volumes 0..10; absent counts as 7 (engine: 5) */
  volMuziek?: number;
  volMotor?: number;
  volEffecten?: number;
  /** race music: "auto" or a track id */
  raceNummer?: string;
  camera?: CameraId;
  weer?: 'droog' | 'regen';
  rondes?: number;
  niveau?: LevelId;
  /** who set the level; what the player chose, or fell to, stays until he won there twice in a row */
  niveauBy?: 'game' | 'fall' | 'fall, won once' | 'player' | 'player, won once';
  cos?: CosmeticChoice;
  /** per category the last owned item */
  cosEigen?: CosmeticChoice;
  remlijn?: 'aan' | 'uit';
  rijhulp?: 'makkelijk' | 'normaal';
  circuit?: string;
  circTab?: string;
  naam?: string;
  /** stunt races with the monster truck */
  s3divez?: boolean;
  _volMuziekWas?: number;
}

/** Colours the player may choose, in menu order. */
export const CAR_COLORS: readonly string[] = [
  '#ff6600',
  '#e11d48',
  '#2563eb',
  '#16a34a',
  '#facc15',
  '#9333ea',
  '#0891b2',
  '#f8fafc',
  '#121316',
  '#3a3d42',
];

/** Opponents' colours in the order in which they are handed out; the player's own is skipped. */
export const AI_COLORS_ALL: readonly string[] = [
  '#2563eb',
  '#16a34a',
  '#9333ea',
  '#e11d48',
  '#0891b2',
  '#facc15',
  '#ff6600',
];

/** The one settings record. `besturing` follows the device when the settings are restored. */
export const keuze: Settings = {
  type: 'formule',
  kleur: '#ff6600',
  besturing: 'desktop',
  stijl: 'makkelijk',
  modus: 'oefen',
  klasse: 'prijs',
  kwaliteit: 'auto',
  muziek: true,
  geluid: true,
};

/** Where the record is stored, as one JSON text. */
export const SETTINGS_KEY = 'tijdrit-keuze';

/** What follows a changed setting, such as the volumes or a panel that shows it. */
export const SETTING_CHANGED = new PartList<void>();

/** The player's own values of the fields that something borrows, oldest loan first. */
const borrowed: Partial<Settings>[] = [];

function assign<K extends keyof Settings>(
  target: Partial<Settings>,
  field: K,
  source: Partial<Settings>,
): void {
  target[field] = source[field];
}
const fieldsOf = (k: Partial<Settings>) => Object.keys(k) as (keyof Settings)[];

/**
 * Changes settings for a challenge, a film, a test drive or a preview. Meanwhile every save writes
 * the player's own values. The result gives them back; calling it again does nothing.
 */
export function borrowSettings(fallback: Partial<Settings>): () => void {
  const own: Partial<Settings> = {};
  for (const field of fieldsOf(fallback)) {
    assign(own, field, keuze);
    assign(keuze, field, fallback);
  }
  borrowed.push(own);
  return () => {
    const nr = borrowed.indexOf(own);
    if (nr < 0) return;
    borrowed.splice(nr, 1);
    for (const field of fieldsOf(own)) {
      // A younger loan of the same field keeps its value and takes over what is to be given back.
      const younger = borrowed.slice(nr).find((l) => Object.hasOwn(l, field));
      assign(younger ?? keuze, field, own);
    }
  };
}

/** The record as the player chose it, without what is borrowed. */
export function ownSettings(): Settings {
  const out = { ...keuze };
  for (const own of [...borrowed].reverse())
    for (const field of fieldsOf(own)) assign(out, field, own);
  return out;
}

/** Saves the record as it stands and tells whoever listens. */
export function bewaarKeuze(): void {
  // Only what was changed here is written: another window may have changed the rest.
  const own = ownSettings();
  const stored = readStored(SETTINGS_KEY) ?? {};
  const changed = fieldsOf(own).filter((f) => JSON.stringify(own[f]) !== JSON.stringify(saved[f]));
  for (const field of changed) stored[field] = own[field];
  store.write(SETTINGS_KEY, JSON.stringify(stored));
  rememberSaved();
  SETTING_CHANGED.run();
}

/** The settings as this window last read or wrote them. */
let saved: Partial<Settings> = {};

/** What stands in the record now is what is stored. */
export function rememberSaved(): void {
  saved = structuredClone(ownSettings());
}

/** A value for a setting from outside the game's own screens; a borrowed one changes its owner's. */
export function takeSetting<K extends keyof Settings>(field: K, value: Settings[K]): void {
  const loan = borrowed.find((l) => Object.hasOwn(l, field));
  (loan ?? keuze)[field] = value;
}

/** Changes settings of the player: sets them, saves the record, tells whoever listens. */
export function changeSettings(change: Partial<Settings>): void {
  Object.assign(keuze, change);
  bewaarKeuze();
}

/** The same for a setting that is kept under a key of its own. */
export function storeSetting(key: StoredKey, value: string): void {
  store.write(key, value);
  SETTING_CHANGED.run();
}

/** One part of the settings panel; it comes with its feature. Texts are asked for at each drawing. */
export type Setting = SettingChoice | SettingDrawing;

interface SettingPart {
  /** its buttons stand in the element `pk-<name>` */
  name: string;
  title: () => string;
  /** a line below it */
  explain?: () => string;
}

/** One of some buttons is chosen. */
export interface SettingChoice extends SettingPart {
  options: () => { value: string; tekst: string; klein?: string; data?: Record<string, string> }[];
  value: () => string;
  /** changes it through changeSettings or storeSetting, which draw the panel anew */
  choose: (value: string) => void;
}

/** Controls of its own, drawn into an element that is there for them alone. */
export interface SettingDrawing extends SettingPart {
  draw: (place: Element) => void;
}
