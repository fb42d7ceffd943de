/**
 * Tells TypeScript that the check takes nothing and returns its findings as strings.
 */
export function findMisfits(): string[];
