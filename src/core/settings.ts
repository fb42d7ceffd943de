/** Levels of detail, "auto" is only a setting. */
export type QualityLevel = 'laag' | 'middel' | 'hoog' | 'ultra';

/** Race levels, easiest first. */
export type NiveauId = 'easy' | 'medium' | 'hard' | 'prof' | 'extreme';
export type CameraId = 'chase' | 'dicht' | 'hoog' | 'cockpit' | 'ver';

/** One cosmetic item id per category, such as { velg: 'ster', wrap: 'geen' }. */
export type CosmeticChoice = Record<string, string>;

/** The player's settings. Absent fields count as told at each; race/settings.ts restores and saves. */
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
