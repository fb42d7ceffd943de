// What the programs share that take pictures of real races.
import { execFileSync } from 'node:child_process';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { parseArgs } from 'node:util';
import { newPage, startChromium } from './browser.mjs';
import { asPhone, openGame, serveSources, startRace } from './racepage.mjs';

const text = (value) => ({ type: 'string', default: value });

/**
 * The options of the command line and the pictures that were asked for. `own` holds a program's
 * further options, or other defaults.
 */
export function readOptions(out, own = {}) {
  const { values, positionals } = parseArgs({
    allowPositionals: true,
    options: {
      out: text(out),
      kwaliteit: text('middel'),
      size: text('800x450'),
      camera: text('chase'),
      type: text('gt'),
      weer: text('droog'),
      taal: text('nl'),
      columns: text('3'),
      address: text(''),
      touch: { type: 'string' },
      ...own,
    },
  });
  return { options: values, entries: positionals };
}

const races = new WeakMap();

/** Puts a page into a race on a circuit, unless it is in one there. */
export async function enterRace(page, id, { kwaliteit, camera, type, weer }) {
  if (races.get(page) !== id) await startRace(page, id, { kwaliteit, camera, type, weer });
  races.set(page, id);
}

/**
 * Opens the game, lets `stage` set up each picture (what it returns is printed), and puts all of them
 * side by side. With an empty `out` they stay apart.
 */
export async function takePictures({ options, entries }, stage) {
  const { out, size, touch, taal, columns, address } = options;
  const server = await serveSources();
  const browser = await startChromium();
  const pictures = [];
  try {
    const [width, height] = size.split('x').map(Number);
    const phone = touch !== undefined;
    const viewport = { width, height };
    const page = await newPage(browser, { viewport, hasTouch: phone, isMobile: phone });
    page.on('console', (m) => {
      const bad = ['error', 'warning'].includes(m.type()) && !/GPU stall/.test(m.text());
      if (bad) console.log(m.text());
    });
    page.on('pageerror', (e) => console.log(e.stack ?? e.message));
    await openGame(page, server, taal, address);
    if (phone) await asPhone(page, Number(touch));
    for (const [nr, entry] of entries.entries()) {
      const told = await stage(page, entry);
      if (told) console.log(told);
      const name = entry.replaceAll(/[^\w.-]/g, '-');
      const path = join(tmpdir(), `race-${process.pid}-${nr}-${name}.png`);
      await page.screenshot({ path });
      pictures.push(path);
    }
  } finally {
    await browser.close();
    await server.close();
  }
  if (out) {
    const wide = String(Math.min(Number(columns), pictures.length));
    execFileSync('node', [join(import.meta.dirname, '../sheet.mjs'), out, wide, ...pictures]);
  }
  console.log(out || pictures.join('\n'));
}
