/**
 * Gives TypeScript the signature of a function without arguments or result.
 */
export function drawNothing(): void;
