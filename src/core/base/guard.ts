/** Keeps a fault of one feature from the rest of the game, and tells it once. */

/** One warning that names the feature; `once` remembers what was told already. */
export function reportFault(name: string, error: unknown, once?: Set<string>): void {
  if (once?.has(name)) return;
  once?.add(name);
  console.warn(name, error);
}

/**
 * Runs a feature's own work. When it fails, one warning names the feature and the game goes on.
 * With `once` a fault in every frame is told once, until that set is cleared.
 */
export function guarded<T>(name: string, work: () => T, once?: Set<string>): T | undefined {
  try {
    return work();
  } catch (error) {
    reportFault(name, error, once);
    return undefined;
  }
}
