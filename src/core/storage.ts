/**
 * Key-value storage that never throws. Where the browser refuses storage, or refuses a write,
 * values live in memory until the page closes, so that everything else keeps working.
 */
export interface Opslag {
  /** The stored text, or null. */
  lees(sleutel: string): string | null;
  schrijf(sleutel: string, waarde: string): void;
  wis(sleutel: string): void;
  /** All keys there are. */
  sleutels(): string[];
}

function opslag(bron: () => Storage | undefined): Opslag {
  // What the browser would not keep; null marks a removed key.
  const geheugen = new Map<string, string | null>();
  const echt = (): Storage | undefined => {
    try {
      return bron();
    } catch {
      return undefined;
    }
  };
  return {
    lees(sleutel) {
      const eigen = geheugen.get(sleutel);
      if (eigen !== undefined) return eigen;
      try {
        return echt()?.getItem(sleutel) ?? null;
      } catch {
        return null;
      }
    },
    schrijf(sleutel, waarde) {
      try {
        const s = echt();
        if (s) {
          s.setItem(sleutel, waarde);
          geheugen.delete(sleutel);
          return;
        }
      } catch {
        // full or blocked: keep it in memory
      }
      geheugen.set(sleutel, waarde);
    },
    wis(sleutel) {
      try {
        const s = echt();
        if (s) {
          s.removeItem(sleutel);
          geheugen.delete(sleutel);
          return;
        }
      } catch {
        // blocked: remember that it is gone
      }
      geheugen.set(sleutel, null);
    },
    sleutels() {
      const alle = new Set<string>();
      try {
        const s = echt();
        if (s) for (let i = 0; i < s.length; i++) alle.add(s.key(i) ?? '');
      } catch {
        // blocked: only what is in memory
      }
      for (const [k, v] of geheugen) {
        if (v === null) alle.delete(k);
        else alle.add(k);
      }
      return [...alle];
    },
  };
}

/** Survives restarts. */
export const winkel = opslag(() => globalThis.localStorage);
/** Lasts one visit. */
export const bezoek = opslag(() => globalThis.sessionStorage);

/** A stored JSON value, or undefined when there is none or it can't be read. */
export function leesJson(sleutel: string, uit: Opslag = winkel): unknown {
  const tekst = uit.lees(sleutel);
  if (tekst === null) return undefined;
  try {
    return JSON.parse(tekst);
  } catch {
    return undefined;
  }
}

/** True for a plain record, as opposed to null, a list or a plain value. */
export const isRecord = (v: unknown): v is Record<string, unknown> =>
  typeof v === 'object' && v !== null && !Array.isArray(v);

/** The value of an own key; "constructor" and its like are never found. */
export const eigen = <T>(tabel: Readonly<Record<string, T>>, sleutel: string): T | undefined =>
  Object.hasOwn(tabel, sleutel) ? tabel[sleutel] : undefined;
