// Chromium as the tests and the camera program start it.
import { execFileSync } from 'node:child_process';
import { existsSync } from 'node:fs';
import { chromium } from 'playwright-core';

const NAMES = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable'];
const KNOWN_PLACES = [
  '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
  'C:/Program Files/Google/Chrome/Application/chrome.exe',
];

/** Path of the system's Chromium (or CHROMIUM from the environment), or null. */
export function findChromium() {
  if (process.env.CHROMIUM) return process.env.CHROMIUM;
  for (const name of NAMES) {
    try {
      const here = execFileSync('which', [name], {
        encoding: 'utf8',
        stdio: ['ignore', 'pipe', 'ignore'],
      });
      if (here.trim()) return here.trim();
    } catch {
      // not this one
    }
  }
  return KNOWN_PLACES.find((p) => existsSync(p)) ?? null;
}

/** Runs in the page before the game: its storage is empty, but nobody needs to be shown around. */
function knowsTheGame() {
  try {
    localStorage['gk-v154'] ??= '{"welkom":1,"tour":1,"proef":1,"v1":1}';
    localStorage['gk-hulp-nooit'] ??= '1';
  } catch {
    // a page without storage
  }
}

/**
 * A page of its own, as a computer or (with hasTouch) a phone would show it. A newcomer gets the
 * game's guidance; everybody else has had it.
 */
export async function newPage(browser, options, newcomer = false) {
  const context = await browser.newContext(options);
  if (!newcomer) await context.addInitScript(knowsTheGame);
  return context.newPage();
}

/** `more` are switches that only one program wants. */
export async function startChromium(more = []) {
  const executablePath = findChromium();
  if (!executablePath)
    throw new Error('no Chromium found: install it, or set CHROMIUM to its path');
  return chromium.launch({
    executablePath,
    timeout: 600000, // several programs may wait their turn on one machine
    args: [
      '--use-gl=angle',
      '--use-angle=gl-egl',
      '--ignore-gpu-blocklist',
      '--disable-quic',
      '--disable-background-networking',
      '--disable-component-update',
      '--autoplay-policy=no-user-gesture-required',
      ...more,
    ],
  });
}
