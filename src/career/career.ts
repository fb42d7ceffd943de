import { chain } from '../core/chain';
import { keuze } from '../core/settings';
import { isRecord, winkel } from '../core/storage';
import { leesBewaard, merken, telling, tellingen } from '../core/stored';
import { __t } from '../core/text';
import { isPin, PIN_DIGEST, pinDigest } from './pin';
import { eersteTokens, laadDemo } from './wallet';

const SLEUTEL = 'gt-carriere';
const BEHEER_SLEUTEL = 'gt-beheer';

/** Kinds of things that an admin may open at once. */
export interface Vrij {
  levels: boolean;
  autos: boolean;
  circuits: boolean;
}

/** Levels of the first workshop, 0..6 each; the tuning of one car takes them over, once. */
export interface OudeUpgrades {
  motor: number;
  turbo: number;
  banden: number;
  remmen: number;
  gewicht: number;
}

/**
 * The player's progress. Features add optional fields of their own here, with their check in
 * `herstel`. A star key is "<circuit>|<level>", on a stunt track "<circuit>|stunt".
 */
export interface Carriere {
  versie: 1;
  xp: number;
  /** index in RANGEN after the last race */
  rang: number;
  /** star key: best stars, 1..3 */
  sterren: Record<string, number>;
  /** level: races won */
  wins: Record<string, number>;
  /** circuits with a place among the first three, or with a medal */
  podium: Record<string, true>;
  upg: OudeUpgrades;
  /** day on which the daily bonus was last paid, as `vandaag` writes it */
  dag: string;
  /** everything open and owned outside official races */
  alles: boolean;
  /** stunt track: best medal, 1 bronze to 4 */
  medaille?: Record<string, number>;
  /** stunt track: best lap (s) */
  stuntTijd?: Record<string, number>;
  /** star key: best place, 1..3 */
  eerstePod?: Record<string, number>;
  /** races won in a row */
  winReeks?: number;
  vrij?: Vrij;
  /** cars opened without their stars */
  autoVrij?: Record<string, true>;
  /** car type: part: stages bought */
  tuning?: Record<string, Record<string, number>>;
  /** 1 once `upg` has moved into `tuning` */
  tuneMig?: 1;
}

export const nieuweCarriere = (): Carriere => ({
  versie: 1,
  xp: 0,
  rang: 0,
  sterren: {},
  wins: {},
  podium: {},
  upg: { motor: 0, turbo: 0, banden: 0, remmen: 0, gewicht: 0 },
  dag: '',
  alles: false,
});

/** A stored table, or nothing when it was never made. */
const alsErIs = <T>(v: unknown, lees: (v: unknown) => T): T | undefined =>
  v === undefined ? undefined : lees(v);

/** A stored record with every known field checked; fields that only others know stay as they are. */
function herstel(r: Record<string, unknown>): Carriere {
  const upg = isRecord(r.upg) ? r.upg : {};
  return {
    ...r,
    versie: 1,
    xp: telling(r.xp),
    rang: telling(r.rang),
    sterren: tellingen(r.sterren),
    wins: tellingen(r.wins),
    podium: merken(r.podium),
    upg: {
      motor: telling(upg.motor),
      turbo: telling(upg.turbo),
      banden: telling(upg.banden),
      remmen: telling(upg.remmen),
      gewicht: telling(upg.gewicht),
    },
    dag: typeof r.dag === 'string' ? r.dag : '',
    alles: r.alles === true,
    medaille: alsErIs(r.medaille, tellingen),
    stuntTijd: alsErIs(r.stuntTijd, tellingen),
    eerstePod: alsErIs(r.eerstePod, tellingen),
    winReeks: alsErIs(r.winReeks, telling),
    vrij: alsErIs(r.vrij, (v) => {
      const { levels, autos, circuits } = isRecord(v) ? v : {};
      return { levels: levels === true, autos: autos === true, circuits: circuits === true };
    }),
    autoVrij: alsErIs(r.autoVrij, merken),
    tuning: alsErIs(r.tuning, (v) =>
      isRecord(v)
        ? Object.fromEntries(Object.entries(v).map(([type, delen]) => [type, tellingen(delen)]))
        : {},
    ),
    tuneMig: r.tuneMig ? 1 : undefined,
  };
}

let carriere: Carriere | undefined;

/** The career record. Change it in place and call `bewaarCarriere`. */
export function C(): Carriere {
  if (!carriere) {
    const r = leesBewaard(SLEUTEL, (v) => v.versie === 1);
    carriere = r ? herstel(r) : nieuweCarriere();
    if (!r) {
      eersteTokens();
      bewaarCarriere();
    }
  }
  return carriere;
}

export const bewaarCarriere = chain((): void => {
  winkel.schrijf(SLEUTEL, JSON.stringify(C()));
});

/** Throws all progress away. Owned things and tokens are the wallet's. */
export function wisCarriere(): void {
  carriere = nieuweCarriere();
  bewaarCarriere();
}

/** The admin's unlocks, for changing them. */
export function gkVrij(): Vrij {
  const c = C();
  c.vrij ??= { levels: false, autos: false, circuits: false };
  return c.vrij;
}

/** Once at start-up: the wallet, the career and the admin settings. */
export function carriereInit(): void {
  laadDemo();
  C();
  B();
}

/** Switches of the admin panel. */
export interface Beheer {
  /** career locks */
  carriere: boolean;
  /** tuning counts in free races */
  upgrades: boolean;
  /** coins during a race */
  raceTokens: boolean;
  dagbonus: boolean;
  /** coins, pads and boxes on the road */
  baanItems: boolean;
  /** factor on tokens */
  multi: number;
  /** digest of the panel's PIN */
  pin: string;
}

const BEHEER_STD: Readonly<Beheer> = {
  carriere: true,
  upgrades: true,
  raceTokens: true,
  dagbonus: true,
  baanItems: true,
  multi: 1,
  pin: PIN_DIGEST,
};

/** Whether the account of this visit is known to be an admin's. The accounts extend it. */
export const isBeheerder = chain((): boolean => false);

let beheer: Beheer | undefined;
/** What everybody else gets. One record for the whole visit, since races ask in every step. */
const gewoon: Beheer = { ...BEHEER_STD };

function leesBeheer(): Beheer {
  const r = leesBewaard(BEHEER_SLEUTEL) ?? {};
  const stand = { ...BEHEER_STD };
  for (const veld of ['carriere', 'upgrades', 'raceTokens', 'dagbonus', 'baanItems'] as const) {
    if (typeof r[veld] === 'boolean') stand[veld] = r[veld];
  }
  if (telling(r.multi) > 0) stand.multi = telling(r.multi);
  if (typeof r.pin === 'string') stand.pin = r.pin;
  return stand;
}

/** The admin settings in force. For all but an admin the switches read as on. */
export function B(): Beheer {
  beheer ??= leesBeheer();
  if (isBeheerder()) return beheer;
  gewoon.baanItems = beheer.baanItems;
  gewoon.pin = beheer.pin;
  return gewoon;
}

export function bewaarBeheer(): void {
  const stand = B();
  // Older records hold the digits themselves.
  if (isPin(stand.pin)) stand.pin = pinDigest(stand.pin);
  winkel.schrijf(BEHEER_SLEUTEL, JSON.stringify(stand));
}

export function pinKlopt(pin: string): boolean {
  const bewaard = B().pin;
  return isPin(pin) && (isPin(bewaard) ? pin : pinDigest(pin)) === bewaard;
}

/** A new PIN of 4 to 8 digits; anything else is refused. */
export function zetPin(pin: string): boolean {
  if (!isPin(pin)) return false;
  B().pin = pinDigest(pin);
  bewaarBeheer();
  return true;
}

/** Ranks with the experience that reaches each and the tokens paid for it, once. */
export const RANGEN: readonly { naam: string; xp: number; tokens: number; icoon: string }[] = [
  { naam: 'Rookie', xp: 0, tokens: 0, icoon: '🔰' },
  { naam: 'Amateur', xp: 400, tokens: 150, icoon: '🥉' },
  { naam: 'Clubracer', xp: 1200, tokens: 300, icoon: '🥈' },
  { naam: 'Pro', xp: 3000, tokens: 600, icoon: '🥇' },
  { naam: 'Kampioen', xp: 7000, tokens: 1200, icoon: '🏆' },
  { naam: 'Legende', xp: 15000, tokens: 2500, icoon: '👑' },
];

/** Index of the rank that an amount of experience gives. */
export const rangVan = (xp: number): number =>
  Math.max(
    0,
    RANGEN.findLastIndex((r) => xp >= r.xp),
  );

export const rangNaam = (rang: number): string => __t(RANGEN[rang].naam);

/** Only a free race counts for the career; an official one is the same for everybody. */
export const vrijeRit = (): boolean => keuze.modus !== 'officieel';

/** The device's own date, such as "2024-05-07". */
export function vandaag(): string {
  const d = new Date();
  const twee = (n: number) => String(n).padStart(2, '0');
  return `${d.getFullYear()}-${twee(d.getMonth() + 1)}-${twee(d.getDate())}`;
}
