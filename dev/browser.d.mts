/*
 * Types `browser.mjs` for TypeScript code that starts Chromium and opens pages.
 */
import type { Browser, BrowserContextOptions, Page } from 'playwright-core';

export function vindChromium(): string | null;
export function startChromium(): Promise<Browser>;
export function nieuwePagina(browser: Browser, opties?: BrowserContextOptions): Promise<Page>;
