import { vrijeRit } from '../../career/career';
import { hoogsteOpenNiveau, niveauSlot } from '../../career/unlock';
import { isAanraak, media } from '../../core/device';
import {
  bewaarKeuze,
  CAR_COLORS,
  type CosmeticChoice,
  KEUZE_SLEUTEL,
  type Keuze,
  keuze,
  type NiveauId,
} from '../../core/settings';
import { isRecord, winkel } from '../../core/storage';
import { leesBewaard } from '../../core/stored';
import { CAR_TYPES } from '../../data/cartypes';
import { NIVEAUS, type Niveau } from '../../data/levels';
import { state } from '../model/state';

export { NIVEAUS };

/** Laps that a free race may have. */
export const RONDE_OPTIES: readonly number[] = [3, 5, 7, 10, 15, 20];
/** Set once the level of a first visit has been chosen. */
const NIVEAU_GEZET = 'gk-niv-v125';
const LANGSTE_NAAM = 18;

/** A test for one stored field: the value to take, or undefined to keep what there is. */
type Proef<T> = (v: unknown) => T | undefined;

const een =
  <T extends string>(...goed: readonly T[]): Proef<T> =>
  (v) =>
    goed.find((g) => g === v);
const vlag: Proef<boolean> = (v) => (typeof v === 'boolean' ? v : undefined);
const tekst: Proef<string> = (v) => (typeof v === 'string' ? v : undefined);
const volume: Proef<number> = (v) =>
  typeof v === 'number' && Number.isFinite(v) ? Math.max(0, Math.min(10, v)) : undefined;
const teksten: Proef<CosmeticChoice> = (v) =>
  isRecord(v)
    ? Object.fromEntries(
        Object.entries(v).filter((e): e is [string, string] => typeof e[1] === 'string'),
      )
    : undefined;

/** Every field that comes back at the next visit. The others begin anew each time. */
const PROEVEN: { [K in keyof Keuze]?: Proef<NonNullable<Keuze[K]>> } = {
  type: (v) => (typeof v === 'string' && Object.hasOwn(CAR_TYPES, v) ? v : undefined),
  kleur: een(...CAR_COLORS),
  besturing: een('mobiel', 'desktop'),
  stijl: een('makkelijk', 'pro'),
  klasse: een('prijs', 'open'),
  // "ultra" is chosen anew each visit, so that a device it is too heavy for can always start.
  kwaliteit: een('auto', 'laag', 'middel', 'hoog'),
  muziek: vlag,
  geluid: vlag,
  volMuziek: volume,
  volMotor: volume,
  volEffecten: volume,
  raceNummer: tekst,
  camera: een('chase', 'dicht', 'cockpit', 'ver'),
  weer: een('droog', 'regen'),
  rondes: (v) => RONDE_OPTIES.find((n) => n === Number(v)),
  niveau: een('easy', 'medium', 'hard', 'prof', 'extreme'),
  cos: teksten,
  remlijn: een('aan', 'uit'),
  rijhulp: een('makkelijk', 'normaal'),
  naam: (v) => tekst(v)?.slice(0, LANGSTE_NAAM),
  s3divez: vlag,
};

function neemOver<K extends keyof Keuze>(veld: K, bron: Record<string, unknown>): void {
  const waarde = Object.hasOwn(bron, veld) ? PROEVEN[veld]?.(bron[veld]) : undefined;
  if (waarde !== undefined) keuze[veld] = waarde;
}

/**
 * Brings back the stored settings, once at start-up: after every table that adds car types, or a
 * chosen car of such a table is forgotten.
 */
export function herstelKeuze(): void {
  keuze.besturing = isAanraak() ? 'mobiel' : 'desktop';
  const bewaard = leesBewaard(KEUZE_SLEUTEL);
  if (bewaard) for (const veld of Object.keys(PROEVEN) as (keyof Keuze)[]) neemOver(veld, bewaard);
  keuze.volMotor ??= 5;

  let anders = false;
  if (winkel.lees(NIVEAU_GEZET) === null) {
    winkel.schrijf(NIVEAU_GEZET, '1');
    if (!keuze.niveau || keuze.niveau === 'easy') {
      keuze.niveau = 'medium';
      anders = true;
    }
  }
  // Nothing but a finger to drive with.
  if (isAanraak() && !media('(any-pointer: fine)') && keuze.besturing !== 'mobiel') {
    keuze.besturing = 'mobiel';
    anders = true;
  }
  if (anders) bewaarKeuze();
}

/** What an official race asks about the player; the accounts keep it up to date. */
export const account = {
  ingelogd: false,
  /** official attempts per month in the price class, and how many are used */
  pogingenPerMaand: 3,
  pogingenGebruikt: 0,
};

/** An official race in full: opponents are ghosts, attempts and prizes count. */
export const officieel = (): boolean => !vrijeRit() && account.ingelogd;
export const telLimiet = (): boolean => !vrijeRit() && keuze.klasse !== 'open';
export const attemptsLeft = (): number =>
  Math.max(0, account.pogingenPerMaand - account.pogingenGebruikt);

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
export function raceNiveau(): NiveauId {
  const { niveau } = keuze;
  if (!vrijeRit() || !niveau || !Object.hasOwn(NIVEAUS, niveau)) return 'medium';
  return niveauSlot(niveau) ? hoogsteOpenNiveau() : niveau;
}

/** Weather of the next race on a circuit. On the ice it never rains. */
export const raceWeer = (circuit: string): 'droog' | 'regen' =>
  vrijeRit() && keuze.weer === 'regen' && circuit !== 'ijsland' ? 'regen' : 'droog';

/** The level of the running race. */
export const NV = (): Niveau => NIVEAUS[state?.niveau ?? 'medium'];
