// Starts one race after the other as a player does, each with a look at every part of its lap, and
// prints what stays on the graphics card after each, back in the menu. The same race leaves the same
// counts in every round, or something is never given back:
//   node dev/racegpu.mjs kust stad-rio stunt-2 --rounds 3 --kwaliteit middel --address stuntoud=1
import { parseArgs } from 'node:util';
import { newPage, startChromium } from './page/browser.mjs';
import { countGpu } from './page/gpucounts.mjs';
import { driveTo, openGame, serveSources, startRace } from './page/racepage.mjs';

const { values, positionals } = parseArgs({
  allowPositionals: true,
  options: {
    rounds: { type: 'string', default: '3' },
    kwaliteit: { type: 'string', default: 'middel' },
    camera: { type: 'string', default: 'chase' },
    address: { type: 'string', default: '' },
    /** looks a lap */
    looks: { type: 'string', default: '8' },
  },
});
const ids = positionals.length ? positionals : ['kust'];
const looks = Number(values.looks);

const server = await serveSources();
const browser = await startChromium();
try {
  const page = await newPage(browser, { viewport: { width: 640, height: 360 } });
  page.setDefaultTimeout(120000);
  page.on('pageerror', (e) => console.log('[pageerror]', e.stack ?? e.message));
  await page.addInitScript(countGpu);
  await openGame(page, server, 'nl', values.address);
  for (let round = 1; round <= Number(values.rounds); round++)
    for (const id of ids) {
      await startRace(page, id, { kwaliteit: values.kwaliteit, camera: values.camera });
      const length = await page.evaluate(
        async () => (await import('/src/race/model/state.ts')).state.path.totalLength,
      );
      for (let i = 0; i < looks; i++) await driveTo(page, (i * length) / looks + 20, 4);
      const left = await page.evaluate(async () => {
        const { gkNaarMenu } = await import('/src/ui/career/tomenu.ts');
        const during = { ...window.gpu };
        gkNaarMenu('race');
        await new Promise((go) => setTimeout(go, 500));
        const { engine } = await import('/src/core/picture/engine.ts');
        const heap = Math.round(performance.memory.usedJSHeapSize / 1e6);
        return `${JSON.stringify(window.gpu)}, in the race ${JSON.stringify(during)}, ${engine.renderer.info.memory.geometries} shapes, heap ${heap} MB`;
      });
      console.log(`${round} ${id}: ${left}`);
    }
} finally {
  await browser.close();
  await server.close();
}
