/*
 * Types for callers of browser.mjs; the import is of types alone, so it loads nothing at run time.
 */
import type { Browser, BrowserContextOptions, Page } from 'playwright-core';

export function findChromium(): string | null;
export function startChromium(more?: readonly string[]): Promise<Browser>;
export function newPage(
  browser: Browser,
  options?: BrowserContextOptions,
  newcomer?: boolean,
): Promise<Page>;
