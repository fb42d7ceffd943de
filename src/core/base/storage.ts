/**
 * Key-value storage that never throws. Where the browser refuses storage, or refuses a write,
 * values live in memory until the page closes, so that everything else keeps working.
 */
import type { StoredKey } from './storedkeys';

export interface TextStore<K extends string = string> {
  /** The stored text, or null. */
  read(key: K): string | null;
  write(key: K, value: string): void;
  erase(key: K): void;
  /** All keys there are. */
  keys(): K[];
  /** How much room a value takes in the browser's storage (characters). */
  room(key: K): number;
}

/** What helps when the browser keeps nothing more; layers/hears.ts fills it in. */
export const storageHelp = {
  /** gives up what can be missed best; answers whether something went */
  makeRoom: (): boolean => false,
  /** tells the player, once */
  tell: (): void => {},
};

let refused = false;
/** False once the browser has refused to keep something of the player's. */
export const keepsProgress = (): boolean => !refused;

/** All values were replaced: what this window still holds belongs to the old ones. */
let replaced = false;

/** What is used of the browser's storage. */
export type TextPlace = Pick<Storage, 'getItem' | 'setItem' | 'removeItem' | 'key' | 'length'>;

function storageOf<K extends string>(
  source: () => TextPlace | undefined,
  progress = false,
): TextStore<K> {
  // What the browser would not keep; null marks a removed key.
  const memory = new Map<K, string | null>();
  const real = (): TextPlace | undefined => {
    try {
      return source();
    } catch {
      return undefined;
    }
  };
  return {
    read(key) {
      const own = memory.get(key);
      if (own !== undefined) return own;
      try {
        return real()?.getItem(key) ?? null;
      } catch {
        return null;
      }
    },
    write(key, value) {
      if (progress && replaced) return;
      do {
        try {
          const s = real();
          if (!s) break;
          s.setItem(key, value);
          memory.delete(key);
          return;
        } catch {
          // full or blocked: make room, or keep it in memory
        }
      } while (progress && storageHelp.makeRoom());
      memory.set(key, value);
      if (!progress) return;
      refused = true;
      storageHelp.tell();
    },
    erase(key) {
      if (progress && replaced) return;
      try {
        const s = real();
        if (s) {
          s.removeItem(key);
          memory.delete(key);
          return;
        }
      } catch {
        // blocked: remember that it is gone
      }
      memory.set(key, null);
    },
    room(key) {
      try {
        return real()?.getItem(key)?.length ?? 0;
      } catch {
        return 0;
      }
    },
    keys() {
      const all = new Set<K>();
      try {
        const s = real();
        if (s) for (let i = 0; i < s.length; i++) all.add((s.key(i) ?? '') as K);
      } catch {
        // blocked: only what is in memory
      }
      for (const [k, v] of memory) {
        if (v === null) all.delete(k);
        else all.add(k);
      }
      return [...all];
    },
  };
}

/** Where this window finds what it stored; accounts change it, whose progress can be put elsewhere. */
export const ownPlace = { now: (): TextPlace | undefined => globalThis.localStorage };

/** Survives restarts. */
export const store = storageOf<StoredKey>(() => ownPlace.now(), true);
/** Lasts one visit. */
export const visitStore = storageOf<string>(() => globalThis.sessionStorage);

/**
 * Replaces stored values, all of them or none; null removes one. Afterwards this window stores nothing
 * more: it has to be loaded again. False when the browser hasn't got the room, and none can be made.
 */
export function replaceStored(
  values: Readonly<Record<string, string | null>>,
  makesRoom = true,
): boolean {
  const put = (storage: Storage, all: Readonly<Record<string, string | null>>): void => {
    // First what goes, so that there is room for what comes.
    for (const key in all) storage.removeItem(key);
    for (const [key, value] of Object.entries(all)) if (value !== null) storage.setItem(key, value);
  };
  const before: Record<string, string | null> = {};
  do {
    try {
      for (const key in values) before[key] = localStorage.getItem(key);
      put(localStorage, values);
      replaced = true;
      return true;
    } catch {
      try {
        put(localStorage, before);
      } catch {
        // no storage at all
      }
    }
  } while (makesRoom && storageHelp.makeRoom());
  return false;
}

/** A stored JSON value, or undefined when there is none or it can't be read. */
export function readJson(key: StoredKey): unknown;
export function readJson(key: string, out: TextStore): unknown;
export function readJson(key: string, out: TextStore = store): unknown {
  const text = out.read(key);
  if (text === null) return undefined;
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}

/** True for a plain record, as opposed to null, a list or a plain value. */
export const isRecord = (v: unknown): v is Record<string, unknown> =>
  typeof v === 'object' && v !== null && !Array.isArray(v);

/** The value of an own key; "constructor" and its like are never found. */
export const ownValue = <T>(table: Readonly<Record<string, T>>, key: string): T | undefined =>
  Object.hasOwn(table, key) ? table[key] : undefined;
