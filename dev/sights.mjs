// What one truly sees of each sight on a lap, hills, houses and trees before it:
//   node dev/sights.mjs kust stad-rio ...
// Prints the largest share of the picture that a sight takes and where, how high it stands there, and
// for how long one sees it. Steam, birds and models that are merged with others aren't counted.
import { parseArgs } from 'node:util';
import { newPage, startChromium } from './browser.mjs';
import { driveTo, openGame, serveSources, startRace } from './racepage.mjs';

const { values, positionals } = parseArgs({
  allowPositionals: true,
  options: {
    kwaliteit: { type: 'string', default: 'laag' },
    /** metres between two looks */
    every: { type: 'string', default: '50' },
  },
});

/** Speed of a race (m/s), and the least share of the picture that counts as seen. */
const SPEED = 50;
const LEAST = 0.0006;

/** Paints each sight over the finished picture in one colour, where nothing hides it, and counts. */
const look = (page) =>
  page.evaluate(async () => {
    const THREE = await import('/@id/three');
    const { engine, showFor } = await import('/src/core/picture/engine.ts');
    const { renderer, scene, camera, raceGroup } = engine;
    const [wide, high] = [192, 108];
    window.sightsView ??= {
      target: new THREE.WebGLRenderTarget(wide, high),
      paint: new THREE.MeshBasicMaterial({
        fog: false,
        toneMapped: false,
        side: THREE.DoubleSide,
        polygonOffset: true,
        polygonOffsetFactor: -2,
        polygonOffsetUnits: -4,
      }),
      pixels: new Uint8Array(4 * wide * high),
    };
    const { target, paint, pixels } = window.sightsView;
    const paintOver = (things, colour) => {
      paint.color.setRGB(...colour);
      const was = [];
      for (const thing of things)
        thing.traverse((o) => {
          if (!o.isMesh) return;
          was.push([o, o.material, o.instanceColor]);
          o.material = paint;
          if (o.isInstancedMesh) o.instanceColor = null;
        });
      for (const thing of things) if (thing.visible) renderer.render(thing, camera);
      for (const [o, material, colours] of was) {
        o.material = material;
        if (o.isInstancedMesh) o.instanceColor = colours;
      }
    };
    camera.updateMatrixWorld();
    showFor(engine, camera);
    const { autoClear } = renderer;
    renderer.setRenderTarget(target);
    renderer.autoClear = true;
    renderer.render(scene, camera);
    renderer.autoClear = false;
    const sights = Object.groupBy(
      raceGroup.children.filter((o) => typeof o.userData.sight === 'string'),
      (o) => o.userData.sight,
    );
    const seen = Object.entries(sights).map(([name, things]) => {
      paintOver(things, [1, 0, 1]);
      renderer.readRenderTargetPixels(target, 0, 0, wide, high, pixels);
      const rows = [];
      for (let k = 0; k < wide * high; k++) {
        const [r, g, b] = pixels.subarray(4 * k, 4 * k + 3);
        if (r > 250 && g < 5 && b > 250) rows.push(Math.floor(k / wide));
      }
      // The next sight begins with a picture without this colour.
      if (rows.length > 0) paintOver(things, [0, 0, 0]);
      const up = rows.length > 0 ? (rows.at(-1) - rows[0] + 1) / high : 0;
      return { name, share: rows.length / (wide * high), up };
    });
    renderer.autoClear = autoClear;
    renderer.setRenderTarget(null);
    return seen;
  });

const server = await serveSources();
const browser = await startChromium();
try {
  const page = await newPage(browser, { viewport: { width: 256, height: 144 } });
  page.setDefaultTimeout(180000);
  await openGame(page, server);
  for (const id of positionals) {
    await startRace(page, id, { kwaliteit: values.kwaliteit, camera: 'chase' });
    const length = await page.evaluate(
      async () => (await import('/src/race/model/state.ts')).state.path.totalLength,
    );
    const every = Number(values.every);
    const best = {};
    for (let meters = 0; meters < length; meters += every) {
      await driveTo(page, meters, 2, false);
      for (const { name, share, up } of await look(page)) {
        const found = (best[name] ??= { share: 0, up: 0, meters: 0, time: 0 });
        if (share < LEAST) continue;
        found.time += every / SPEED;
        if (share > found.share) Object.assign(found, { share, up, meters });
      }
    }
    console.log(id);
    for (const [name, { share, up, meters, time }] of Object.entries(best)) {
      const [part, height] = [share, up].map((f) => `${(100 * f).toFixed(1)} %`);
      console.log(
        `  ${name}: ${part} of the picture at ${meters} m, ${height} high, ${Math.round(time)} s`,
      );
    }
  }
} finally {
  await browser.close();
  await server.close();
}
