/** The player's progress as one record: copies of the game's own stored values, and what they say. */
import { isRecord, store } from '../core/base/storage';
import { storedCount, storedCounts } from '../core/base/stored';
import { GK_CLOUD_SLEUTELS, GK_TOESTEL_SLEUTELS } from '../core/base/storedkeys';
import { gkApparaat } from './backend';

const WALLET = 'tijdrit-demo';
const CAREER = 'gt-carriere';
const SETTINGS = 'tijdrit-keuze';
const RECORDS = 'mervald-gt-records';
const GEMS = 'gk-edel';
const LANGUAGE = 'gt-taal';
const FRIENDS = 'gk-vrienden';

/** Each device keeps its own of these settings. */
const GK_TOESTEL_VELDEN: readonly string[] = ['besturing', 'stijl', 'kwaliteit', 'camera'];
/** Longer values stay on the device (characters). */
const LONGEST = 300_000;
/** An account has room for so much (bytes), and for what a save says of itself. */
const ROOM = 1_000_000;
/** What has room first: without a career a save is none, and friends can send their laps again. */
const BY_WORTH = [
  CAREER,
  ...GK_CLOUD_SLEUTELS.filter((key) => key !== CAREER && key !== FRIENDS),
  FRIENDS,
] as const;

export interface ProgressSummary {
  sterren: number;
  tokens: number;
  autos: number;
}

export interface CloudSave {
  v: 1;
  /** stored texts by key */
  keys: Record<string, string>;
  /** keys whose value had no room: whoever takes the save keeps their own */
  lang?: string[];
  samen: ProgressSummary;
  apparaat: string;
  versie: string;
  /** when it was packed (ms since 1970): its name among the account's saves */
  tijd: number;
  /** the save that this one goes on from */
  vorige?: number;
  /** by device, its last save in the line that ends here: what it won until then is in this one */
  line?: Record<string, number>;
}

/** A stored record; an empty one for anything else. */
export function parsed(text: string | null | undefined): Record<string, unknown> {
  try {
    const value: unknown = JSON.parse(text ?? '{}');
    return isRecord(value) ? value : {};
  } catch {
    return {};
  }
}

const sum = (table: unknown): number =>
  isRecord(table) ? Object.values(table).reduce((n: number, v) => n + storedCount(v), 0) : 0;

const owned = (wallet: Record<string, unknown>): unknown[] =>
  Array.isArray(wallet.bezit) ? wallet.bezit : [];

/** Reads the summary from the values themselves; what a save says of itself is anybody's text. */
function summaryOf(keys: Readonly<Record<string, string>>): ProgressSummary {
  const wallet = parsed(keys[WALLET]);
  return {
    sterren: sum(parsed(keys[CAREER]).sterren),
    tokens: Math.floor(storedCount(wallet.saldo)),
    autos: owned(wallet).filter((key) => String(key).startsWith('auto:')).length,
  };
}

/** Packs the progress of this device. */
export function gkCloudPak(): CloudSave {
  const keys: Record<string, string> = {};
  const lang: string[] = [];
  const bytes = new TextEncoder();
  let room = ROOM;
  for (const key of BY_WORTH) {
    const text = store.read(key);
    if (text === null) continue;
    const size = text.length < LONGEST ? bytes.encode(JSON.stringify(text)).length : Infinity;
    if (size <= room) {
      keys[key] = text;
      room -= size;
    } else lang.push(key);
  }
  const samen = summaryOf(keys);
  return { v: 1, keys, lang, samen, apparaat: gkApparaat(), versie: 'v147', tijd: Date.now() };
}

/** Devices that a save remembers; who plays without storage is another one each time. */
const MOST_DEVICES = 20;

/** The line of a save that goes on from another one, whose line is handed in. */
export function lineAfter(line: CloudSave['line'], device: string, tijd: number) {
  const others = Object.entries(line ?? {}).filter(([id]) => id !== device);
  return Object.fromEntries([...others, [device, tijd]].slice(-MOST_DEVICES));
}

/** A save from the backend, or null for anything that would only cost the player their progress. */
export function readSave(data: unknown): CloudSave | null {
  if (!isRecord(data) || data.v !== 1 || !isRecord(data.keys)) return null;
  const keys: Record<string, string> = {};
  for (const key of GK_CLOUD_SLEUTELS) {
    const text = data.keys[key];
    if (typeof text === 'string' && text.length < LONGEST) keys[key] = text;
  }
  // A career is there from the first visit on.
  if (parsed(keys[CAREER]).versie !== 1) return null;
  const lang = Array.isArray(data.lang) ? data.lang.filter((k) => typeof k === 'string') : [];
  const tijd = storedCount(data.tijd);
  return {
    v: 1,
    keys,
    lang,
    samen: summaryOf(keys),
    apparaat: '',
    versie: '',
    tijd,
    line: storedCounts(data.line),
  };
}

/** What each key of the list becomes when a save takes the place of what is stored; null removes it. */
export function valuesOf(save: Pick<CloudSave, 'keys' | 'lang'>): Record<string, string | null> {
  const values: Record<string, string | null> = {};
  for (const key of GK_CLOUD_SLEUTELS) {
    const own = GK_TOESTEL_SLEUTELS.includes(key) || save.lang?.includes(key);
    if (!own && (key in save.keys || key !== LANGUAGE)) values[key] = save.keys[key] ?? null;
  }
  if (save.lang?.includes(SETTINGS)) return values;
  const mine = parsed(store.read(SETTINGS));
  const settings = parsed(save.keys[SETTINGS]);
  for (const field of GK_TOESTEL_VELDEN) {
    if (field in mine) settings[field] = mine[field];
    else delete settings[field];
  }
  values[SETTINGS] = JSON.stringify(settings);
  return values;
}

/** Parts of the career that change without a race, such as the day of the last visit. */
const BY_ITSELF = ['missie', 'reeks', 'dag', 'rang', 'alles', 'vrij', 'upg', 'versie'];

/** Sorted and without what is empty, so that the same progress always reads the same. */
function plain(value: unknown): unknown {
  if (Array.isArray(value)) return value.length ? [...value].map(plain).sort() : undefined;
  if (!isRecord(value)) return value || undefined;
  const fields = Object.keys(value)
    .sort()
    .flatMap((key) => {
      const inner = plain(value[key]);
      return inner === undefined ? [] : [[key, inner]];
    });
  return fields.length ? fields : undefined;
}

/** A short text that differs when the values do. */
function digest(value: unknown): string {
  const text = JSON.stringify(plain(value)) ?? '';
  let a = 5381;
  let b = 52711;
  for (let i = 0; i < text.length; i++) {
    const unit = text.charCodeAt(i);
    a = Math.imul(a, 33) ^ unit;
    b = Math.imul(b, 31) ^ unit;
  }
  return `${(a >>> 0).toString(36)}.${(b >>> 0).toString(36)}`;
}

/** All that a save holds, and what of it was won by racing, each as a short text. */
export interface Prints {
  alles: string;
  gespeeld: string;
}

/**
 * What a save says beside the wallet: an account's tokens and purchases are the server's, and whatever
 * happens to them is no reason to choose one save or the other.
 */
function besideWallet(keys: CloudSave['keys']) {
  const { tuning, autoVrij, tuneMig, ...career } = parsed(keys[CAREER]);
  const won = { ...career };
  for (const field of BY_ITSELF) delete won[field];
  return { career, won, records: parsed(keys[RECORDS]) };
}

export function printsOf({ keys }: Pick<CloudSave, 'keys'>): Prints {
  const { career, won, records } = besideWallet(keys);
  const { totaal } = parsed(keys[GEMS]);
  const all = Object.entries({ ...keys, [WALLET]: '', [GEMS]: '', [CAREER]: '' }).map(
    ([key, text]) => [key, text.startsWith('{') ? parsed(text) : text],
  );
  return {
    alles: digest({ ...Object.fromEntries(all), career, totaal }),
    gespeeld: digest({ won, records }),
  };
}

/** How earlier versions noted what was won: with the wallet. */
export function earlierPrint({ keys }: Pick<CloudSave, 'keys'>): string {
  const { won, records } = besideWallet(keys);
  const { tuning, autoVrij } = parsed(keys[CAREER]);
  const { saldo, bezit } = parsed(keys[WALLET]);
  const { n, pk } = parsed(keys[GEMS]);
  return digest({ career: { ...won, tuning, autoVrij }, saldo, bezit, n, pk, records });
}

/** Tables of the career in which less is better. */
const LESS = ['stuntTijd', 'stadion', 'eerstePod'];

/** Whether everything that one value counts is in another. */
function isWithin(part: unknown, whole: unknown, less = false): boolean {
  if (!part) return true;
  if (typeof part === 'number') {
    return typeof whole === 'number' && (less ? whole <= part : whole >= part);
  }
  if (!isRecord(part)) return !!whole;
  return (
    isRecord(whole) &&
    Object.entries(part).every(([key, v]) => isWithin(v, whole[key], less || LESS.includes(key)))
  );
}

/** Whether nothing that was won in one save is missing in another. */
export function hasAllOf(whole: CloudSave, part: CloudSave): boolean {
  const won = ({ keys }: CloudSave) => {
    const { won, records } = besideWallet(keys);
    // A row of wins ends by itself.
    delete won.winReeks;
    const times = Object.entries(records).map(([key, r]) => [
      key,
      isRecord(r) && (r.tijd ?? r.ronde),
    ]);
    return { won, stadion: Object.fromEntries(times) };
  };
  return isWithin(won(part), won(whole));
}

/** Tokens that everybody begins with. */
const FIRST_TOKENS = 100;

/** Nothing on this device that anybody would miss. */
export function isEmptySave({ keys, samen }: CloudSave): boolean {
  const { xp, tuning } = parsed(keys[CAREER]);
  const { n, pk } = parsed(keys[GEMS]);
  return (
    samen.sterren === 0 &&
    samen.tokens <= FIRST_TOKENS &&
    owned(parsed(keys[WALLET])).length === 0 &&
    !storedCount(xp) &&
    !storedCount(n) &&
    plain([tuning, pk, parsed(keys[RECORDS])].filter((v) => plain(v) !== undefined)) === undefined
  );
}
