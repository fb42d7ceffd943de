/**
 * Runs a feature's own work. When it fails, one warning names the feature and the game goes on.
 * `eens` remembers what was reported, so that a fault in every frame is told once per race.
 */
export function bewaak<T>(naam: string, werk: () => T, eens?: Set<string>): T | undefined {
  try {
    return werk();
  } catch (fout) {
    if (!eens?.has(naam)) {
      eens?.add(naam);
      console.warn(naam, fout);
    }
    return undefined;
  }
}
