// Starts a first race while files stay away, then a second one with everything back:
//   node dev/outage.mjs models:hang skies:page geluid:refuse all:hang ...
// Each entry is a folder of public/ (or "all") and what happens to its files: hang (no answer), cut
// (half of it), page (a login page in its place) or refuse. Prints how long each start took, and what
// the race had. --circuit stad-tokio, --kwaliteit laag|middel|hoog|ultra, --address 'stuntoud=1', and
// --out FOLDER for a picture of each first race.
import { join } from 'node:path';
import { parseArgs } from 'node:util';
import { newPage, startChromium } from './page/browser.mjs';
import { openGame, serveSources } from './page/racepage.mjs';

const { values: options, positionals: entries } = parseArgs({
  allowPositionals: true,
  options: {
    circuit: { type: 'string', default: 'kust' },
    kwaliteit: { type: 'string', default: 'middel' },
    address: { type: 'string', default: '' },
    out: { type: 'string' },
  },
});

const FOLDERS = ['models', 'skies', 'geluid', 'textures', 'surfaces', 'facades'];

/** What happens to a file; the server itself would have sent it. */
const FAULTS = {
  hang: () => {},
  refuse: (res) => res.destroy(),
  page: (res) => {
    res.setHeader('content-type', 'text/html');
    res.end('<!doctype html><title>Wi-Fi</title><p>Log in first.');
  },
  cut: (res) => {
    res.setHeader('content-length', 100000);
    res.write('{"half":');
    setTimeout(() => res.destroy(), 100);
  },
};

let away = null;
const server = await serveSources();
server.middlewares.stack.unshift({
  route: '',
  handle: (req, res, next) => {
    const folder = req.url.split('/')[1];
    if (!away || !FOLDERS.includes(folder) || !['all', folder].includes(away.folder)) next();
    else FAULTS[away.fault](res);
  },
});

/** Starts a race as the menu does; seconds until it stands there. */
const start = (page) =>
  page.evaluate(async ({ circuit, kwaliteit }) => {
    const load = (name) => import(/* @vite-ignore */ `/src/${name}.ts`);
    (await load('career/career')).C().alles = true;
    (await load('core/base/settings')).keuze.kwaliteit = kwaliteit;
    const { startFromMenu } = await load('ui/picker/racestart');
    const begin = performance.now();
    await startFromMenu(circuit);
    return ((performance.now() - begin) / 1000).toFixed(1);
  }, options);

/** What the race has of all that could be missing, once its music had time to begin. */
async function inventory(page) {
  await page.evaluate(async () => {
    const load = (name) => import(/* @vite-ignore */ `/src/${name}.ts`);
    (await load('films/flyover')).skipFilm();
    (await load('race/boot')).skipIntro();
  });
  const music = () =>
    page.evaluate(async () => {
      const { player } = await import('/src/sound/music.ts');
      if (player.slot === 'menu') return null;
      return player.fallback ? 'live' : player.bron ? player.slot : null;
    });
  const begin = Date.now();
  while (!(await music()) && Date.now() - begin < 30000) await page.waitForTimeout(200);
  const heard = `${(await music()) ?? 'no'} music after ${Math.round((Date.now() - begin) / 1000)} s`;
  return page.evaluate(async (heard) => {
    const load = (name) => import(/* @vite-ignore */ `/src/${name}.ts`);
    const { GK_KIT, GFX2_PROPS } = await load('world/models/library');
    const { GFX2_AUTOS } = await load('cars/loaded/library');
    const { state } = await load('race/model/state');
    const { treePicture } = await load('world/nature/treeatlas');
    const models = Object.keys(GK_KIT.modellen).length + Object.keys(GFX2_PROPS).length;
    const sky = state.theme.gfx2 ? 'photographed sky' : 'painted sky';
    return [
      `${models} models`,
      `${Object.keys(GFX2_AUTOS).length} cars`,
      sky,
      treePicture ? 'woods' : 'no woods',
      heard,
    ].join(', ');
  }, heard);
}

const browser = await startChromium();
try {
  for (const entry of entries) {
    const [folder, fault] = entry.split(':');
    const page = await newPage(browser, { viewport: { width: 640, height: 360 } });
    page.on('pageerror', (e) => console.log(e.stack ?? e.message));
    away = null;
    await openGame(page, server, 'en', options.address);
    away = { folder, fault };
    // Sound needs a key.
    await page.keyboard.press('Shift');
    console.log(`${entry}: ${await start(page)} s, ${await inventory(page)}`);
    if (options.out) await page.screenshot({ path: join(options.out, `${folder}-${fault}.png`) });
    away = null;
    console.log(`  after that: ${await start(page)} s, ${await inventory(page)}`);
    await page.context().close();
  }
} finally {
  await browser.close();
  await server.close();
}
