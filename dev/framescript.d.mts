/**
 * Tells TypeScript that drawNothing takes no arguments and returns nothing.
 */
export function drawNothing(): void;
