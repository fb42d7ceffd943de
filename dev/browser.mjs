// Chromium as the tests and the camera program start it.
import { execFileSync } from 'node:child_process';
import { existsSync } from 'node:fs';
import { chromium } from 'playwright-core';

const NAMEN = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable'];
const VASTE_PLEKKEN = [
  '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
  'C:/Program Files/Google/Chrome/Application/chrome.exe',
];

/** Path of the system's Chromium (or CHROMIUM from the environment), or null. */
export function vindChromium() {
  if (process.env.CHROMIUM) return process.env.CHROMIUM;
  for (const naam of NAMEN) {
    try {
      const hier = execFileSync('which', [naam], {
        encoding: 'utf8',
        stdio: ['ignore', 'pipe', 'ignore'],
      });
      if (hier.trim()) return hier.trim();
    } catch {
      // not this one
    }
  }
  return VASTE_PLEKKEN.find((p) => existsSync(p)) ?? null;
}

/** A page of its own, as a computer or (with hasTouch) a phone would show it. */
export async function nieuwePagina(browser, opties) {
  const context = await browser.newContext(opties);
  return context.newPage();
}

export async function startChromium() {
  const executablePath = vindChromium();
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
    ],
  });
}
