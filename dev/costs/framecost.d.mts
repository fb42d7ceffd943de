/**
 * Types the budget, so that TypeScript knows its three levels.
 */
export const BUDGET: Record<'laag' | 'middel' | 'hoog', { calls: number; triangles: number }>;
