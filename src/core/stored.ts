import { isRecord, winkel } from './storage';

/**
 * A stored record, or undefined when there is none that this game understands. The next save
 * writes over it, so a text that isn't understood is copied to a reserve key first.
 */
export function leesBewaard(
  sleutel: string,
  begrijp: (r: Record<string, unknown>) => boolean = () => true,
): Record<string, unknown> | undefined {
  const tekst = winkel.lees(sleutel);
  if (tekst === null) return undefined;
  try {
    const r: unknown = JSON.parse(tekst);
    if (isRecord(r) && begrijp(r)) return r;
  } catch {
    // not JSON: kept below
  }
  winkel.schrijf(`${sleutel}-reserve`, tekst);
  return undefined;
}

/** A stored number from 0, or 0. */
export const telling = (v: unknown): number =>
  typeof v === 'number' && Number.isFinite(v) ? Math.max(0, v) : 0;

/** The counts above 0 in a stored table. */
export function tellingen(v: unknown): Record<string, number> {
  if (!isRecord(v)) return {};
  return Object.fromEntries(
    Object.entries(v)
      .map(([k, n]) => [k, telling(n)] as const)
      .filter(([, n]) => n > 0),
  );
}

/** The keys that a stored table marks with something true. */
export const merken = (v: unknown): Record<string, true> =>
  isRecord(v)
    ? Object.fromEntries(
        Object.entries(v)
          .filter(([, aan]) => aan)
          .map(([k]) => [k, true as const]),
      )
    : {};
