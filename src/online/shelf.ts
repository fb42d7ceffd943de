/**
 * Whose progress lies on this device. One player's is in use, under the game's own keys; that of everybody
 * else who played here lies whole on a shelf of theirs, until they are back.
 */
import {
  isRecord,
  ownPlace,
  readJson,
  replaceStored,
  storageHelp,
  store,
  type TextPlace,
  visitStore,
} from '../core/base/storage';
import { AWAY, GK_CLOUD_SLEUTELS, isDriven, type StoredKey } from '../core/base/storedkeys';
import { type Amounts, earnedIn, MARK, markFor, type Texts } from './earned';
import {
  type CloudSave,
  earlierPrint,
  gkCloudPak,
  type Prints,
  parsed,
  printsOf,
  readSave,
} from './save';

export const META = 'gk-cloud';
const GUEST = 'gk-gast-kopie';
const SHELF = 'gk-acc-rest-';
/** Until the page is loaded anew one can read why (ms). */
const RELOADS = 300;

/** What this device agreed on with the player whose progress is in use. */
export interface CloudMeta extends Partial<Prints> {
  /** their account; none: a guest */
  eigenaar?: string;
  /** its address, which tells whose a shelf is when a server has lost its accounts */
  email?: string;
  /** name of the save that both have */
  tijd?: number;
  /** its line */
  line?: CloudSave['line'];
  /** the saves that were sent since and not answered: any of them may have arrived */
  sent?: Record<number, Prints>;
  /** the player started over: what lies here wins */
  opnieuw?: true;
  /** this account's progress is the guest's, which has lain here all the time */
  began?: true;
  /** what the guest has won, and which accounts know it: they began with it, or were offered it */
  guest?: { won: string; known: Record<string, 'began' | 'offered'> };
}

export const metaIn = (texts: Texts): CloudMeta => parsed(texts[META]);
export const gkCloudMeta = (): CloudMeta => parsed(store.read(META));
export function gkCloudZetMeta(meta: CloudMeta): void {
  const isMine = !displaced();
  store.write(META, JSON.stringify(meta));
  if (isMine) mine = playerHere();
}

/** Everything that belongs to a player rather than to the device. */
const OWN_KEYS: readonly string[] = [...GK_CLOUD_SLEUTELS, MARK, META];

const textsOf = (kept: (key: string) => unknown): Texts =>
  Object.fromEntries(
    OWN_KEYS.map((key) => {
      const text = kept(key);
      return [key, typeof text === 'string' ? text : null];
    }),
  );

export const inUse = (): Texts => textsOf((key) => store.read(key as StoredKey));

/** The texts that there are. */
export const keysOf = (texts: Texts): Record<string, string> =>
  Object.fromEntries(Object.entries(texts).flatMap(([key, text]) => (text ? [[key, text]] : [])));

/** What a shelf holds, as a save; null when the game can't read it. */
export const saveOf = (texts: Texts): CloudSave | null => readSave({ v: 1, keys: texts });

const shelfOf = (player: string | undefined): StoredKey => (player ? `${SHELF}${player}` : GUEST);

/**
 * What a player drove on the tracks is too long for a shelf: while somebody else plays it lies under the same
 * keys, with this behind them.
 */
const awayOf = (player: string | undefined): string => AWAY + (player ?? '');

/** The key of something driven, with another end in place of this one; null when it hasn't got this one. */
function withEnd(key: string, from: string, to: string): string | null {
  const plain = key.slice(0, key.length - from.length);
  return key.endsWith(from) && isDriven(plain) ? plain + to : null;
}

/** Puts what was driven under keys with another end. The player who is here has none behind theirs. */
function moveDriven(from: string, to: string, copies = false): void {
  for (const key of store.keys()) {
    const next = withEnd(key, from, to);
    if (next === null) continue;
    try {
      const text = localStorage.getItem(key);
      if (text === null) continue;
      if (!copies) localStorage.removeItem(key);
      try {
        localStorage.setItem(next, text);
      } catch {
        // In a full browser a ghost goes for a longer key, but nothing for a copy.
        if (!copies && storageHelp.makeRoom()) localStorage.setItem(next, text);
      }
    } catch {
      // no room can be made: such a lap can be missed
    }
  }
}

function eraseDriven(end: string): void {
  for (const key of store.keys()) if (withEnd(key, end, '') !== null) store.erase(key);
}

function readShelf(shelf: StoredKey): Texts | null {
  const kept = readJson(shelf);
  if (!isRecord(kept)) return null;
  const { save, meta } = kept;
  if (!isRecord(save) || !isRecord(save.keys)) return textsOf((key) => kept[key]);
  // Earlier versions kept a save there, and what was agreed beside it.
  const { keys } = save;
  return textsOf((key) => (key === META ? JSON.stringify(meta) : keys[key]));
}

/** What an account left on this device. */
export function shelved(uid: string, email?: string): Texts | null {
  const own = shelfOf(uid);
  const isTheirs = (key: StoredKey): boolean =>
    key.startsWith(SHELF) && metaIn(readShelf(key) ?? {}).email === email;
  // A server that lost its accounts knows this one by another id.
  const other = email && !store.read(own) ? store.keys().find(isTheirs) : undefined;
  const left = other && store.read(other);
  if (left) {
    store.erase(other);
    store.write(own, left);
    moveDriven(awayOf(other.slice(SHELF.length)), awayOf(uid));
  }
  return readShelf(own);
}

/** Whether the server has everything that an account has here. */
function isSent(texts: Texts): boolean {
  const { eigenaar, alles } = metaIn(texts);
  const save = saveOf(texts);
  const { tokens, gems } = earnedIn(texts);
  return !!eigenaar && !!save && printsOf(save).alles === alles && !tokens && !gems;
}

/** Gives up a shelf that can be missed, for room in the browser's storage. */
export function dropShelf(): boolean {
  // A race may still be written to this window's own.
  const others = store.keys().filter((key) => key.startsWith(SHELF) && key !== shelfOf(mine));
  const sent = others.find((key) => isSent(readShelf(key) ?? {}));
  if (sent) store.erase(sent);
  return !!sent;
}

/** Whose progress this window plays on, as far as the browser keeps it. */
let mine: string | undefined;
let seen: { text: string | null; meta: CloudMeta } = { text: null, meta: {} };

function playerHere(): string | undefined {
  try {
    const text = globalThis.localStorage.getItem(META);
    if (text !== seen.text) seen = { text, meta: metaIn({ [META]: text }) };
    // A guest who gets an account in another window is the same player here.
    if (!mine && seen.meta.began) mine = seen.meta.eigenaar;
    return seen.meta.eigenaar;
  } catch {
    return mine;
  }
}

/** Another window has put somebody else's progress in use: this one has to be loaded again. */
export const displaced = (): boolean => playerHere() !== mine;

/** Until then it goes on where its player's lies now: a race belongs to who began it. */
const onShelf: TextPlace = {
  getItem: (key) =>
    OWN_KEYS.includes(key)
      ? (readShelf(shelfOf(mine))?.[key] ?? null)
      : localStorage.getItem(besideShelf(key)),
  setItem: (key, value) => put(key, value),
  removeItem: (key) => put(key, null),
  key: (i) => besideShelf(localStorage.key(i) ?? ''),
  get length() {
    return localStorage.length;
  },
};

/** To this window its own player is here still: what they drove changes places with what lies there now. */
const besideShelf = (key: string): string =>
  withEnd(key, '', awayOf(mine)) ?? withEnd(key, awayOf(mine), '') ?? key;

function put(key: string, value: string | null): void {
  const texts = readShelf(shelfOf(mine));
  const beside = besideShelf(key);
  if (OWN_KEYS.includes(key)) {
    if (texts) localStorage.setItem(shelfOf(mine), JSON.stringify({ ...texts, [key]: value }));
  } else if (value === null) localStorage.removeItem(beside);
  // Who has no shelf was deleted, and nothing of them stays.
  else if (texts || beside === key) localStorage.setItem(beside, value);
}

export function startShelves(): void {
  mine = playerHere();
  ownPlace.now = () => (displaced() ? onShelf : globalThis.localStorage);
  // A page that was closed while it changed players left them behind.
  moveDriven(awayOf(mine), '');
  followEarlier();
}

/**
 * Earlier versions noted otherwise what had been won, and knew of the guest only which account had left last
 * ("gast"). What they agreed on still holds.
 */
function followEarlier(): void {
  const { gast, ...meta } = gkCloudMeta() as CloudMeta & {
    gast?: { van: string; gespeeld: string };
  };
  const { eigenaar } = meta;
  if (meta.guest || (!eigenaar && !gast)) return;
  const save = gkCloudPak();
  const before = earlierPrint(save);
  const { gespeeld } = printsOf(save);
  if (meta.gespeeld === before) meta.gespeeld = gespeeld;
  const guest = eigenaar ? saveOf(readShelf(GUEST) ?? {}) : gast?.gespeeld === before && save;
  const known = eigenaar ?? gast?.van;
  if (guest && known) meta.guest = { won: printsOf(guest).gespeeld, known: { [known]: 'offered' } };
  gkCloudZetMeta(meta);
}

/** The guest, whose progress is in use, and what accounts know of it. */
export function guestNow(): NonNullable<CloudMeta['guest']> {
  const won = printsOf(gkCloudPak()).gespeeld;
  const { guest } = gkCloudMeta();
  return guest?.won === won ? guest : { won, known: {} };
}

function guestKnownTo(uid: string, how: 'began' | 'offered'): CloudMeta['guest'] {
  const { won, known } = guestNow();
  return { won, known: { ...known, [uid]: known[uid] === 'began' ? 'began' : how } };
}

/** The guest's progress becomes an account's, which has earned so much elsewhere. The guest keeps a copy. */
export function becomeAccount(meta: CloudMeta & { eigenaar: string }, earned: Amounts): void {
  const uid = meta.eigenaar;
  const texts = inUse();
  const guest = guestKnownTo(uid, 'began');
  store.write(GUEST, JSON.stringify(texts));
  store.write(MARK, markFor(uid, texts, earned));
  store.erase(shelfOf(uid));
  eraseDriven(awayOf(uid));
  gkCloudZetMeta({ ...meta, guest, began: true });
  moveDriven('', awayOf(undefined), true);
}

function reloadWith(values: Texts, after: number, makesRoom = true): boolean {
  if (!replaceStored(values, makesRoom)) return false;
  visitStore.write('gk-snelmenu', '1');
  setTimeout(() => location.reload(), after);
  return true;
}

/**
 * Puts other progress in use and loads the game anew with it. Another player's goes to its shelf. False
 * when the browser has no room for that.
 */
export function putInUse(values: Texts, meta: CloudMeta, after = RELOADS): boolean {
  const texts = inUse();
  const before = metaIn(texts);
  const { eigenaar } = meta;
  const guest = before.eigenaar || !eigenaar ? before.guest : guestKnownTo(eigenaar, 'offered');
  const next: Texts = { ...values, [META]: JSON.stringify({ ...meta, guest, began: undefined }) };
  if (before.eigenaar === eigenaar) return reloadWith(next, after);
  const moved: Texts = { ...next, [shelfOf(eigenaar)]: null };
  const all: Texts = { [shelfOf(before.eigenaar)]: JSON.stringify(texts), ...moved };
  const away = awayOf(before.eigenaar);
  // They go first and come last: when the page is closed in between, nobody has somebody else's.
  moveDriven('', away);
  // Nothing makes room for what the server has as well.
  const done = isSent(texts)
    ? reloadWith(all, after, false) || reloadWith(moved, after)
    : reloadWith(all, after);
  moveDriven(done ? awayOf(eigenaar) : away, '');
  return done;
}

/** The account's player has gone: the guest's progress comes back. Answers whether the page is loaded anew. */
export function bringGuestBack(after?: number): boolean {
  const { eigenaar, guest } = gkCloudMeta();
  if (!eigenaar) return false;
  const texts = readShelf(GUEST);
  if (texts) return putInUse(texts, { guest }, after);
  // There is none: what lies here is the guest's from now on.
  store.erase(MARK);
  gkCloudZetMeta({});
  return false;
}

/**
 * The account was deleted, and nothing of it stays. The guest's progress comes back, unless the account
 * began with it: then whoever plays here next is a new player. Answers whether it does.
 */
export function forgetAccount(uid: string, after: number): boolean {
  const { guest } = gkCloudMeta();
  const texts = readShelf(GUEST);
  store.erase(shelfOf(uid));
  store.erase(META);
  store.erase(GUEST);
  mine = playerHere();
  eraseDriven('');
  eraseDriven(awayOf(uid));
  moveDriven(awayOf(undefined), '');
  return (
    !!texts &&
    guest?.known[uid] !== 'began' &&
    reloadWith({ ...texts, [META]: JSON.stringify({ guest }) }, after)
  );
}
