/**
 * Types of two checks that run in a page; an empty list means no findings.
 */
export function findMisfits(): string[];
export function findTiny(): string[];
