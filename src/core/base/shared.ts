/**
 * Records that every open window of the game shares: wallet, career, gems, settings. A window that
 * saves takes the stored record in again first and writes only what it changed itself, so that two
 * windows never undo each other. Fields that this version doesn't know pass through untouched.
 */
import { guarded } from './guard';
import { isRecord, store } from './storage';
import { keepAside, readStored } from './stored';
import type { StoredKey } from './storedkeys';

type Fields = Record<string, unknown>;

/**
 * How two windows' changes of one number meet: added up, the larger, the smaller. Without a rule
 * the later save wins. A rule holds for the field and for everything in it.
 */
export type MergeRule = 'sum' | 'max' | 'min';

const num = (v: unknown): number => (typeof v === 'number' ? v : 0);
const same = (a: unknown, b: unknown): boolean =>
  a === b || (typeof a === 'object' && JSON.stringify(a) === JSON.stringify(b));

/** What `mine` changed since `base`, laid over `theirs`. */
function merge(base: unknown, mine: unknown, theirs: unknown, rule?: MergeRule): unknown {
  if (same(mine, base)) return theirs;
  if (same(theirs, base)) return mine;
  if (isRecord(mine) && isRecord(theirs)) {
    const old = isRecord(base) ? base : {};
    const out: Fields = {};
    for (const key of new Set([...Object.keys(theirs), ...Object.keys(mine)])) {
      const value = merge(old[key], mine[key], theirs[key], rule);
      if (value !== undefined) out[key] = value;
    }
    return out;
  }
  if (Array.isArray(mine) && Array.isArray(theirs)) {
    const old: unknown[] = Array.isArray(base) ? base : [];
    const isIn = (list: unknown[], v: unknown): boolean => list.some((other) => same(v, other));
    const kept = theirs.filter((v) => isIn(mine, v) || !isIn(old, v));
    return [...kept, ...mine.filter((v) => !isIn(theirs, v) && !isIn(old, v))];
  }
  if (typeof mine === 'number' && typeof theirs === 'number') {
    if (rule === 'sum') return theirs + mine - num(base);
    if (rule) return Math[rule](mine, theirs);
  }
  return mine;
}

/** Changes a record in place until it holds what another does; whoever holds a part keeps it. */
function settle(live: Fields, fresh: Fields): void {
  for (const key of Object.keys(live)) if (!Object.hasOwn(fresh, key)) delete live[key];
  for (const [key, value] of Object.entries(fresh)) {
    const now = live[key];
    if (isRecord(now) && isRecord(value)) settle(now, value);
    else live[key] = value;
  }
}

export interface SharedPlan<T extends object> {
  key: StoredKey;
  /** what isn't understood is kept aside, and the record begins anew */
  understands?: (r: Fields) => boolean;
  /** the record as the game uses it, every known field checked; without a stored one, a new one */
  restore: (r: Fields | undefined) => T;
  /** by top-level field */
  rules?: Readonly<Record<string, MergeRule>>;
  /** hears that other windows' changes have come in */
  joined?: (value: T) => void;
}

interface Sharer {
  takeIn(): void;
  keep(): void;
}

/** Everything that is shared, by key. */
const shared = new Map<string, Sharer>();

const plain = (v: object): Fields => JSON.parse(JSON.stringify(v)) as Fields;

export class SharedRecord<T extends object> implements Sharer {
  /** the record as storage had it when this window last looked */
  private base: Fields = {};
  private live: T | undefined;

  constructor(private readonly plan: SharedPlan<T>) {
    shared.set(plan.key, this);
  }

  /** The record. Change it in place and call `save`. */
  get value(): T {
    if (!this.live) {
      const { key, understands, restore } = this.plan;
      const stored = readStored(key, understands);
      const kept = stored && guarded(`restoring ${key}`, () => restore(stored));
      if (stored && !kept) keepAside(key);
      this.live = kept ?? restore(undefined);
      if (kept) this.base = plain(kept);
    }
    return this.live;
  }

  private stored(): Fields | undefined {
    const stored = readStored(this.plan.key, this.plan.understands);
    return stored && plain(this.plan.restore(stored));
  }

  /** Lays this window's changes over what is stored. */
  private join(theirs: Fields): void {
    const mine = plain(this.value);
    const out: Fields = {};
    for (const key of new Set([...Object.keys(theirs), ...Object.keys(mine)])) {
      const value = merge(this.base[key], mine[key], theirs[key], this.plan.rules?.[key]);
      if (value !== undefined) out[key] = value;
    }
    settle(this.value as Fields, this.plan.restore(out) as Fields);
    this.plan.joined?.(this.value);
  }

  save(): void {
    const theirs = this.stored();
    if (theirs) this.join(theirs);
    this.write();
  }

  /** Saves what was used at all. */
  keep(): void {
    if (this.live) this.save();
  }

  private write(): void {
    this.base = plain(this.value);
    store.write(this.plan.key, JSON.stringify(this.base));
  }

  /** Takes in what another window stored; what isn't saved here yet stays. */
  takeIn(): void {
    const theirs = this.live && this.stored();
    if (!theirs) return;
    this.join(theirs);
    this.base = theirs;
  }

  /** Begins the record anew, whatever other windows made of it. */
  replace(fresh: T): void {
    settle(this.value as Fields, fresh as Fields);
    this.plan.joined?.(this.value);
    this.write();
  }
}

/** Stores what the player has, before the page goes. */
export function saveShared(): void {
  for (const record of shared.values()) guarded('last save', () => record.keep());
}

/** Another window stored something. Answers whether it was one of the shared records. */
export function takeInStored(key: string | null): boolean {
  const record = key === null ? undefined : shared.get(key);
  record?.takeIn();
  return record !== undefined;
}
