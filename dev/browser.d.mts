import type { Browser } from 'playwright-core';

export function vindChromium(): string | null;
export function startChromium(): Promise<Browser>;
