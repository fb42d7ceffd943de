/**
 * The player's career and the admin's switches: two stored records, their checks, and the ranks.
 */
import { chain } from '../core/base/chain';
import { keuze } from '../core/base/settings';
import { SharedRecord } from '../core/base/shared';
import { isRecord, store } from '../core/base/storage';
import { readStored, storedCount, storedCounts, storedMarks } from '../core/base/stored';
import { __t } from '../core/base/text';
import { isPin, PIN_DIGEST, pinDigest } from './pin';
import { giveFirstTokens, laadDemo } from './wallet';

const KEY = 'gt-carriere';
const ADMIN_KEY = 'gt-beheer';

/** Kinds of things that an admin may open at once. */
export interface OpenAll {
  levels: boolean;
  autos: boolean;
  circuits: boolean;
}

/** Levels of the first workshop, 0..6 each; the tuning of one car takes them over, once. */
export interface OldUpgrades {
  motor: number;
  turbo: number;
  banden: number;
  remmen: number;
  gewicht: number;
}

/**
 * The player's progress. Features add optional fields of their own here, with their check in
 * `restoreCareer`. A star key is "<circuit>|<level>", on a stunt track "<circuit>|stunt".
 */
export interface Career {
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
  upg: OldUpgrades;
  /** day on which the daily bonus was last paid, as `vandaag` writes it */
  dag: string;
  /** everything open and owned outside official races */
  alles: boolean;
  /** stunt track: best medal, 1 bronze to 4 */
  medaille?: Record<string, number>;
  /** stunt track: best lap (s) */
  stuntTijd?: Record<string, number>;
  /** the same on the first stunt tracks, whose medals follow from it */
  stadion?: Record<string, number>;
  /** star key: best place, 1..3 */
  eerstePod?: Record<string, number>;
  /** races won in a row */
  winReeks?: number;
  vrij?: OpenAll;
  /** cars opened without their stars */
  autoVrij?: Record<string, true>;
  /** car type: part: stages bought */
  tuning?: Record<string, Record<string, number>>;
  /** 1 once `upg` has moved into `tuning` */
  tuneMig?: 1;
  /** the devil's box has been taken: there is only one */
  duivelGehad?: true;
  /** what the player did in all races */
  stat?: Record<string, number>;
  /** today's missions */
  missie?: MissionDay;
  reeks?: LoginStreak;
  /** trophy: the day its reward was collected, and which ones the result told of */
  trofee?: Record<string, string>;
  trofeeGemeld?: Record<string, true>;
  /** one-make cups that were won */
  merkWins?: Record<string, true>;
  /** what opened and was paid for, by the keys of `openLijst` */
  openBetaald?: Record<string, true>;
}

export const MISSIONS_A_DAY = 3;

/** The tasks of one day. */
export interface MissionDay {
  dag: string;
  lijst: { id: string; n: number }[];
  /** the counters as they stood when the tasks were drawn */
  basis: Record<string, number>;
  /** tasks whose reward was collected */
  geclaimd: string[];
  /** the chest for all three was opened */
  kist: boolean;
}

/** Days in a row on which the game was open. */
export interface LoginStreak {
  laatst: string;
  /** 1..7 */
  dag: number;
  /** the day of the last reward */
  geclaimd: string;
  max: number;
}

export const nieuweCarriere = (): Career => ({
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
const ifThere = <T>(v: unknown, read: (v: unknown) => T): T | undefined =>
  v === undefined ? undefined : read(v);

const text = (v: unknown): string => (typeof v === 'string' ? v : '');

/** A day that isn't whole is dropped, and drawn anew. */
function storedMissions(v: unknown): MissionDay | undefined {
  if (!isRecord(v) || !Array.isArray(v.lijst)) return undefined;
  const lijst = v.lijst.flatMap((pick: unknown) =>
    isRecord(pick) && typeof pick.id === 'string' && storedCount(pick.n) > 0
      ? [{ id: pick.id, n: storedCount(pick.n) }]
      : [],
  );
  if (lijst.length !== MISSIONS_A_DAY) return undefined;
  const geclaimd = Array.isArray(v.geclaimd)
    ? v.geclaimd.filter((id) => typeof id === 'string')
    : [];
  return { dag: text(v.dag), lijst, basis: storedCounts(v.basis), geclaimd, kist: v.kist === true };
}

function storedStreak(v: unknown): LoginStreak {
  const r = isRecord(v) ? v : {};
  const day = (n: unknown): number => Math.min(7, Math.floor(storedCount(n)));
  return { laatst: text(r.laatst), dag: day(r.dag), geclaimd: text(r.geclaimd), max: day(r.max) };
}

const storedDays = (v: unknown): Record<string, string> =>
  isRecord(v)
    ? Object.fromEntries(
        Object.entries(v).flatMap(([k, day]) => (text(day) ? [[k, text(day)]] : [])),
      )
    : {};

/** A stored record with every known field checked; fields that only others know stay as they are. */
function restoreCareer(r: Record<string, unknown>): Career {
  const upg = isRecord(r.upg) ? r.upg : {};
  return {
    ...r,
    versie: 1,
    xp: storedCount(r.xp),
    rang: storedCount(r.rang),
    sterren: storedCounts(r.sterren),
    wins: storedCounts(r.wins),
    podium: storedMarks(r.podium),
    upg: {
      motor: storedCount(upg.motor),
      turbo: storedCount(upg.turbo),
      banden: storedCount(upg.banden),
      remmen: storedCount(upg.remmen),
      gewicht: storedCount(upg.gewicht),
    },
    dag: typeof r.dag === 'string' ? r.dag : '',
    alles: r.alles === true,
    medaille: ifThere(r.medaille, storedCounts),
    stuntTijd: ifThere(r.stuntTijd, storedCounts),
    stadion: ifThere(r.stadion, storedCounts),
    eerstePod: ifThere(r.eerstePod, storedCounts),
    winReeks: ifThere(r.winReeks, storedCount),
    vrij: ifThere(r.vrij, (v) => {
      const { levels, autos, circuits } = isRecord(v) ? v : {};
      return { levels: levels === true, autos: autos === true, circuits: circuits === true };
    }),
    autoVrij: ifThere(r.autoVrij, storedMarks),
    tuning: ifThere(r.tuning, (v) =>
      isRecord(v)
        ? Object.fromEntries(Object.entries(v).map(([type, parts]) => [type, storedCounts(parts)]))
        : {},
    ),
    tuneMig: r.tuneMig ? 1 : undefined,
    duivelGehad: r.duivelGehad === true || undefined,
    stat: ifThere(r.stat, storedCounts),
    missie: ifThere(r.missie, storedMissions),
    reeks: ifThere(r.reeks, storedStreak),
    trofee: ifThere(r.trofee, storedDays),
    trofeeGemeld: ifThere(r.trofeeGemeld, storedMarks),
    merkWins: ifThere(r.merkWins, storedMarks),
    openBetaald: ifThere(r.openBetaald, storedMarks),
  };
}

let begins = false;

const career = new SharedRecord<Career>({
  key: KEY,
  understands: (v) => v.versie === 1,
  rules: {
    xp: 'sum',
    rang: 'max',
    sterren: 'max',
    wins: 'sum',
    upg: 'max',
    medaille: 'max',
    stuntTijd: 'min',
    stadion: 'min',
    eerstePod: 'min',
    tuning: 'max',
    stat: 'sum',
  },
  restore: (r) => {
    begins = !r;
    return r ? restoreCareer(r) : nieuweCarriere();
  },
});

let loaded = false;

/** The career record. Change it in place and call `bewaarCarriere`. */
export function C(): Career {
  const c = career.value;
  if (!loaded) {
    loaded = true;
    if (begins) {
      giveFirstTokens();
      bewaarCarriere();
    }
  }
  return c;
}

export const bewaarCarriere = chain((): void => {
  C();
  career.save();
});

/** Throws all progress away. Owned things and tokens are the wallet's. */
export function eraseCareer(): void {
  C();
  career.replace(nieuweCarriere());
}

/** The admin's unlocks, for changing them. */
export function gkVrij(): OpenAll {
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
export interface AdminSettings {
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

const BEHEER_STD: Readonly<AdminSettings> = {
  carriere: true,
  upgrades: true,
  raceTokens: true,
  dagbonus: true,
  baanItems: true,
  multi: 1,
  pin: PIN_DIGEST,
};

/** Whether the account of this visit is known to be an admin's. The accounts extend it. */
export const isAdmin = chain((): boolean => false);

let beheer: AdminSettings | undefined;
/** What everybody else gets. One record for the whole visit, since races ask in every step. */
const STANDARD_ADMIN: AdminSettings = { ...BEHEER_STD };

function readAdmin(): AdminSettings {
  const r = readStored(ADMIN_KEY) ?? {};
  const stand = { ...BEHEER_STD };
  for (const field of ['carriere', 'upgrades', 'raceTokens', 'dagbonus', 'baanItems'] as const) {
    if (typeof r[field] === 'boolean') stand[field] = r[field];
  }
  if (storedCount(r.multi) > 0) stand.multi = storedCount(r.multi);
  if (typeof r.pin === 'string') stand.pin = r.pin;
  return stand;
}

/** The admin settings in force. For all but an admin the switches read as on. */
export function B(): AdminSettings {
  beheer ??= readAdmin();
  if (isAdmin()) return beheer;
  STANDARD_ADMIN.baanItems = beheer.baanItems;
  STANDARD_ADMIN.pin = beheer.pin;
  return STANDARD_ADMIN;
}

/** Saves the admin's switches; anybody else can only change what lies on the road. */
export function bewaarBeheer(): void {
  const onRoad = STANDARD_ADMIN.baanItems;
  B();
  const stand = (beheer ??= readAdmin());
  if (!isAdmin()) stand.baanItems = onRoad;
  // Older records hold the digits themselves.
  if (isPin(stand.pin)) stand.pin = pinDigest(stand.pin);
  store.write(ADMIN_KEY, JSON.stringify({ ...readStored(ADMIN_KEY), ...stand }));
}

export function pinMatches(pin: string): boolean {
  const kept = B().pin;
  return isPin(pin) && (isPin(kept) ? pin : pinDigest(pin)) === kept;
}

/** A new PIN of 4 to 8 digits, from an admin; anything else is refused. */
export function setPin(pin: string): boolean {
  if (!isAdmin() || !isPin(pin)) return false;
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

export const rangNaam = (rank: number): string => __t(RANGEN[rank].naam);

/** Only a free race counts for the career; an official one is the same for everybody. */
export const vrijeRit = (): boolean => keuze.modus !== 'officieel';

/** The device's own date so many days from today, such as "2024-05-07". */
export function vandaag(days = 0): string {
  const d = new Date();
  // A day isn't always 24 hours long.
  d.setDate(d.getDate() + days);
  const two = (n: number) => String(n).padStart(2, '0');
  return `${d.getFullYear()}-${two(d.getMonth() + 1)}-${two(d.getDate())}`;
}
