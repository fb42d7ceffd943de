import { PartList } from './parts';
import { winkel } from './storage';

/** Levels of detail, "auto" is only a setting. */
export type QualityLevel = 'laag' | 'middel' | 'hoog' | 'ultra';

/** Race levels, easiest first. */
export type NiveauId = 'easy' | 'medium' | 'hard' | 'prof' | 'extreme';
export type CameraId = 'chase' | 'dicht' | 'hoog' | 'cockpit' | 'ver';

/** One cosmetic item id per category, such as { velg: 'ster', wrap: 'geen' }. */
export type CosmeticChoice = Record<string, string>;

/** The player's settings. Absent fields count as told at each; race/settings.ts restores them. */
export interface Keuze {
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
  niveau?: NiveauId;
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
export const keuze: Keuze = {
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
export const KEUZE_SLEUTEL = 'tijdrit-keuze';

/** What follows a changed setting, such as the volumes or a panel that shows it. */
export const SETTING_CHANGED = new PartList<void>();

/** The player's own values of the fields that something borrows, oldest loan first. */
const leningen: Partial<Keuze>[] = [];

function zet<K extends keyof Keuze>(doel: Partial<Keuze>, veld: K, bron: Partial<Keuze>): void {
  doel[veld] = bron[veld];
}
const velden = (k: Partial<Keuze>) => Object.keys(k) as (keyof Keuze)[];

/**
 * Changes settings for a challenge, a film, a test drive or a preview. Meanwhile every save writes
 * the player's own values. The result gives them back; calling it again does nothing.
 */
export function leenKeuze(anders: Partial<Keuze>): () => void {
  const eigen: Partial<Keuze> = {};
  for (const veld of velden(anders)) {
    zet(eigen, veld, keuze);
    zet(keuze, veld, anders);
  }
  leningen.push(eigen);
  return () => {
    const nr = leningen.indexOf(eigen);
    if (nr < 0) return;
    leningen.splice(nr, 1);
    for (const veld of velden(eigen)) {
      // A younger loan of the same field keeps its value and takes over what is to be given back.
      const jonger = leningen.slice(nr).find((l) => Object.hasOwn(l, veld));
      zet(jonger ?? keuze, veld, eigen);
    }
  };
}

/** The record as the player chose it, without what is borrowed. */
export function eigenKeuze(): Keuze {
  const uit = { ...keuze };
  for (const eigen of [...leningen].reverse())
    for (const veld of velden(eigen)) zet(uit, veld, eigen);
  return uit;
}

/** Saves the record as it stands and tells whoever listens. */
export function bewaarKeuze(): void {
  winkel.schrijf(KEUZE_SLEUTEL, JSON.stringify(eigenKeuze()));
  SETTING_CHANGED.run();
}

/** Changes settings of the player: sets them, saves the record, tells whoever listens. */
export function changeSettings(change: Partial<Keuze>): void {
  Object.assign(keuze, change);
  bewaarKeuze();
}

/** The same for a setting that is kept under a key of its own. */
export function storeSetting(key: string, value: string): void {
  winkel.schrijf(key, value);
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
  options: () => { waarde: string; tekst: string; klein?: string; data?: Record<string, string> }[];
  value: () => string;
  /** changes it through changeSettings or storeSetting, which draw the panel anew */
  choose: (value: string) => void;
}

/** Controls of its own, drawn into an element that is there for them alone. */
export interface SettingDrawing extends SettingPart {
  draw: (place: Element) => void;
}
