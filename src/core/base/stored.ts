/** Reads stored records with care: nothing unknown is lost, nothing broken gets in. */
import { isRecord, store } from './storage';
import { goesWhen, type StoredKey } from './storedkeys';

/** Copies a stored text to its reserve key: something else is about to take its place. */
export function keepAside(key: StoredKey): void {
  const text = store.read(key);
  if (text !== null) store.write(`${key}-reserve`, text);
}

/**
 * A stored record, or undefined when there is none that this game understands. The next save
 * writes over it, so a text that isn't understood is copied to a reserve key first.
 */
export function readStored(
  key: StoredKey,
  understands: (r: Record<string, unknown>) => boolean = () => true,
): Record<string, unknown> | undefined {
  const text = store.read(key);
  if (text === null) return undefined;
  try {
    const r: unknown = JSON.parse(text);
    if (isRecord(r) && understands(r)) return r;
  } catch {
    // not JSON: kept below
  }
  keepAside(key);
  return undefined;
}

/** Erases what goes when the player starts over, or with the account. */
export function eraseWhen(moment: 'over' | 'deleted'): void {
  for (const key of store.keys()) if (goesWhen(key) === moment) store.erase(key);
}

/** A stored number from 0, or 0. */
export const storedCount = (v: unknown): number =>
  typeof v === 'number' && Number.isFinite(v) ? Math.max(0, v) : 0;

/** The counts above 0 in a stored table. */
export function storedCounts(v: unknown): Record<string, number> {
  if (!isRecord(v)) return {};
  return Object.fromEntries(
    Object.entries(v)
      .map(([k, n]) => [k, storedCount(n)] as const)
      .filter(([, n]) => n > 0),
  );
}

/** The keys that a stored table marks with something true. */
export const storedMarks = (v: unknown): Record<string, true> =>
  isRecord(v)
    ? Object.fromEntries(
        Object.entries(v)
          .filter(([, on]) => on)
          .map(([k]) => [k, true as const]),
      )
    : {};
