/** One warning that names the feature; `eens` remembers what was told already. */
export function meldFout(naam: string, fout: unknown, eens?: Set<string>): void {
  if (eens?.has(naam)) return;
  eens?.add(naam);
  console.warn(naam, fout);
}

/**
 * Runs a feature's own work. When it fails, one warning names the feature and the game goes on.
 * With `eens` a fault in every frame is told once, until that set is cleared.
 */
export function bewaak<T>(naam: string, werk: () => T, eens?: Set<string>): T | undefined {
  try {
    return werk();
  } catch (fout) {
    meldFout(naam, fout, eens);
    return undefined;
  }
}
