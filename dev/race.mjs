// Pictures of real races on any circuit, also a locked one:
//   node dev/race.mjs --out /tmp/r.png kust:300 gp-spa:900 ...
// Each entry is a circuit and how far the player has driven (m); one picture per entry, put side by
// side with dev/sheet.mjs. --kwaliteit laag|middel|hoog, --size 1280x720, --camera chase|dicht|...,
// --weer regen, --taal de, --touch 44 (a phone; its notch takes so many pixels at both sides).
// In place of metres: "kaart" is the start card, "start" the grid at green.
import { execFileSync } from 'node:child_process';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { parseArgs } from 'node:util';
import { newPage, startChromium } from './browser.mjs';
import { asPhone, atStart, driveTo, openGame, serveSources, startRace } from './racepage.mjs';

const { values: v, positionals } = parseArgs({
  allowPositionals: true,
  options: {
    out: { type: 'string', default: '/tmp/races.png' },
    kwaliteit: { type: 'string', default: 'hoog' },
    size: { type: 'string', default: '1280x720' },
    camera: { type: 'string', default: 'chase' },
    type: { type: 'string', default: 'gt' },
    weer: { type: 'string', default: 'droog' },
    taal: { type: 'string', default: 'nl' },
    touch: { type: 'string' },
  },
});

const server = await serveSources();
const browser = await startChromium();
const pictures = [];
try {
  const [width, height] = v.size.split('x').map(Number);
  const page = await newPage(browser, {
    viewport: { width, height },
    hasTouch: v.touch !== undefined,
    isMobile: v.touch !== undefined,
  });
  page.on('console', (m) => m.type() === 'error' && console.log(m.text()));
  page.on('pageerror', (e) => console.log(e.stack ?? e.message));
  await openGame(page, server, v.taal);
  if (v.touch !== undefined) await asPhone(page, Number(v.touch));
  const { kwaliteit, camera, type, weer } = v;
  let previous = '';
  for (const [nr, query] of positionals.entries()) {
    const [id, meters = '0'] = query.split(':');
    if (id !== previous) await startRace(page, id, { kwaliteit, camera, type, weer });
    if (Number.isNaN(Number(meters))) await atStart(page, meters);
    else await driveTo(page, Number(meters), weer === 'regen' ? 28 : 12);
    previous = id;
    const pad = join(tmpdir(), `race-${process.pid}-${nr}-${id}.png`);
    await page.screenshot({ path: pad });
    pictures.push(pad);
  }
} finally {
  await browser.close();
  await server.close();
}
const columns = String(Math.min(3, pictures.length));
execFileSync('node', [join(import.meta.dirname, 'sheet.mjs'), v.out, columns, ...pictures]);
console.log(v.out);
