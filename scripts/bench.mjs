// npm run bench: the figures that later work is held against. Nothing here passes or fails.
// "npm run bench -- ground" (or step, page, world, race, frame) prints one group.
// "npm run bench -- frame --against ../old" also times the pictures of another checkout in turns, "page"
// its first screen, and "race" the script of its frames.
// "--tracks stadium,kust" takes only the tracks whose name holds one of these, in the groups world, race
// and frame.

import { spawnSync } from 'node:child_process';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { build, installPackages, ROOT } from './setup.mjs';

// Static imports are loaded before any line of a module runs. vite and the browser helper are
// therefore imported dynamically, after this call.
installPackages();
const { createServer, preview, runnerImport } = await import('vite');
const { newPage, startChromium } = await import('../dev/page/browser.mjs');

const asked = process.argv.slice(2);
/**
 * Takes an option and its value out of the list and returns the value, or false when it is absent.
 * From "frame --against ../old" it returns "../old" and leaves "frame". This has to happen before
 * group() is asked, since that treats what is left as group names.
 */
const option = (name) => asked.includes(name) && asked.splice(asked.indexOf(name), 2)[1];
const against = option('--against');
const wanted = (option('--tracks') || '').split(',');
/**
 * With no names left over every group runs, also when only options were given.
 */
const group = (name) => asked.length === 0 || asked.includes(name);
const LONG = { timeout: 120000 };

/** Opens a page of the sources or of the build, and closes what it opened. */
async function withPage(server, work) {
  // resolvedUrls is filled once the server listens, so callers pass one that already does. The
  // address ends in a slash, so paths are joined to it directly.
  const basis = server.resolvedUrls.local[0];
  const browser = await startChromium();
  try {
    const page = await newPage(browser, { viewport: { width: 1280, height: 720 } });
    page.setDefaultTimeout(LONG.timeout);
    // The await matters: without it the finally block would close the browser while the work was
    // still going on.
    return await work(page, basis);
  } finally {
    await browser.close();
    await server.close();
  }
}

/**
 * Circuits, cities, stunt tracks and those of the stadium, each with the scene that builds its world and
 * the address that brings it.
 */
async function allTracks() {
  // runnerImport lets Vite translate the TypeScript and runs it in Node, so the lists come
  // straight from the sources without a build or a browser.
  const { module: circuits } = await runnerImport('./src/track/model/circuits.ts');
  const { module: stunts } = await runnerImport('./src/stunt/circuits.ts');
  const { module: stadium } = await runnerImport('./src/stadium/circuits.ts');
  const { module: cities } = await runnerImport('./src/city/base/cities.ts');
  // The id stays bare for use in addresses, while the name carries the prefix. That is how
  // "--tracks stadium" finds those tracks whatever their ids are.
  const all = (list, scene, address = '', group = '') =>
    list.map(({ id }) => ({ id, name: group + id, scene, address }));
  return [
    ...all([...circuits.CIRCUITS, ...cities.STAD2_STEDEN], 'world'),
    ...all(stunts.stuntCircuits(), 'stuntworld'),
    ...all(stadium.stadiumCircuits(), 'stadiumworld', 'stuntoud=1', 'stadium '),
  ].filter(({ name }) => wanted.some((word) => name.includes(word)));
}

async function sources() {
  const server = await createServer({
    root: ROOT,
    cacheDir: join(tmpdir(), 'racer-bench'),
    server: { port: 0, host: '127.0.0.1', hmr: false, watch: null },
    logLevel: 'error',
  });
  // listen() resolves to the server itself. Whoever receives it has to close it, which withPage
  // does.
  return server.listen();
}

if (group('ground')) {
  const { module } = await runnerImport('./dev/costs/groundtimes.ts');
  // The first round is thrown away: the JavaScript engine compiles code while it runs, so the
  // second round shows steadier times.
  module.groundTimes();
  console.table(module.groundTimes());
}

// A process of its own, because --expose-gc is an option for the start of Node.
if (group('step'))
  spawnSync('node', ['--expose-gc', 'dev/drive.mjs', '--bench'], { cwd: ROOT, stdio: 'inherit' });

/** Opens the built page, and answers when its first screen could be seen and used, and what came until then. */
const firstScreen = (root, query) =>
  preview({ root, preview: { port: 0 } }).then((server) =>
    withPage(server, async (page, basis) => {
      // Added before goto, so the observer is already there when the page's own scripts change the
      // class.
      await page.addInitScript(() => {
        const watch = new MutationObserver(() => {
          if (document.documentElement.classList.contains('gk-wacht')) return;
          watch.disconnect();
          // The clock is read at the next animation frame after the class has gone;
          // performance.now() counts from the start of the navigation.
          requestAnimationFrame(() => {
            const time = performance.now();
            const files = performance.getEntriesByType('resource');
            // Only files that had fully arrived by then count, at their size after unpacking. The
            // HTML document is no "resource" entry and is left out.
            const here = files.filter(({ responseEnd }) => responseEnd < time);
            window.first = { time, bytes: here.reduce((n, f) => n + f.decodedBodySize, 0) };
          });
        });
        // The whole document is observed because the html element may not exist yet when this
        // runs.
        watch.observe(document, { subtree: true, attributeFilter: ['class'] });
      });
      await page.goto(basis + query);
      await page.waitForFunction(() => window.first);
      return page.evaluate(() => window.first);
    }),
  );

if (group('page')) {
  const trees = against ? [against, ROOT] : [ROOT];
  // All trees are built before the first measurement, so no build runs beside one.
  for (const root of trees) build(root);
  // The median, which one slow run cannot pull along: 420, 390, 500, 410 and 405 give 410. It
  // sorts the list it receives in place.
  const middle = (figures) => Math.round(figures.sort((a, b) => a - b)[figures.length >> 1]);
  const table = {};
  for (const [name, query] of Object.entries({ 'start screen': '', menu: '?nointro' })) {
    const runs = trees.map(() => []);
    // The trees take turns within each round, so a machine that slows down along the way affects
    // both alike. Each run has a new browser and thus an empty cache.
    for (let nr = 0; nr < 5; nr++)
      for (const [k, root] of trees.entries()) runs[k].push(await firstScreen(root, query));
    for (const [k, root] of trees.entries())
      table[against ? `${name} ${root}` : name] = {
        'seen after (ms)': middle(runs[k].map(({ time }) => time)),
        'unpacked (kB)': middle(runs[k].map(({ bytes }) => bytes / 1000)),
      };
  }
  console.table(table);
}

if (group('world')) {
  const table = {};
  await withPage(await sources(), async (page, basis) => {
    for (const { id, name, scene } of await allTracks())
      for (const q of ['middel', 'hoog']) {
        await page.goto(`${basis}dev/scene.html?scene=${scene}&id=${id}&kwaliteit=${q}&at=300`);
        // The page sets this flag itself; the figures are read only after that. The null is the
        // argument for the test, which must be passed to reach the options behind it.
        await page.waitForFunction('window.__ready', null, LONG);
        const c = await page.evaluate('window.cijfers');
        table[`${name} ${q}`] = {
          'build (ms)': c.bouwtijd,
          'draw calls': c.draws,
          triangles: c.driehoeken,
        };
      }
  });
  console.table(table);
}

if (group('race')) {
  const table = {};
  await withPage(await sources(), async (page, basis) => {
    for (const q of ['laag', 'middel', 'hoog']) {
      // A new load for each level, so that nothing kept in memory by the modules at the previous
      // level shortens the times.
      await page.goto(`${basis}?nointro`);
      await page.waitForFunction("!document.getElementById('opening')");
      table[q] = await page.evaluate(async (kwaliteit) => {
        const load = (name) => import(/* @vite-ignore */ `/src/${name}.ts`);
        const { keuze } = await load('core/base/settings');
        // Set before the cars and the race are made, so both are built at this level.
        keuze.kwaliteit = kwaliteit;
        const { maakRaceAuto } = await load('cars/racecar');
        const auto = { isPlayer: true, number: 1, color: '#ff6600', type: 'gt' };
        let t = performance.now();
        maakRaceAuto(auto, null);
        const one = performance.now() - t;
        t = performance.now();
        // The six follow the single car in the same page, so one-time work done for that car falls
        // in the first figure and not in this one. Only number 1 is the player's.
        for (let number = 1; number < 7; number++)
          maakRaceAuto({ ...auto, isPlayer: number === 1, number }, null);
        const six = performance.now() - t;
        const { bootRace } = await load('race/boot');
        t = performance.now();
        // This table is always made on kust; --tracks applies only to the script times further on.
        await bootRace('kust');
        const start = performance.now() - t;
        const { state } = await load('race/model/state');
        const { drawFrame } = await load('race/frame');
        const { engine } = await load('core/picture/engine');
        const { itExplosie } = await load('items/view/effects');
        void (await load('core/acts')).play({ name: 'bench' });
        const count = () => {
          drawFrame(state, 1 / 60);
          const { calls, triangles } = engine.renderer.info.render;
          return { calls, triangles };
        };
        // The figures of the first frame are dropped and those of the second kept.
        count();
        const { calls, triangles } = count();
        // Three explosions, at the second, third and fourth car. The count afterwards covers the
        // whole picture, so their cost is the difference from "draw calls".
        for (const car of state.cars.slice(1, 4))
          itExplosie(state, car.group.position.toArray(), 1);
        drawFrame(state, 0.1);
        const booms = count();
        return {
          'one car (ms)': Math.round(one),
          'six cars (ms)': Math.round(six),
          'start to card (ms)': Math.round(start),
          'draw calls': calls,
          triangles,
          'with 3 explosions': booms.calls,
        };
      }, q);
    }
  });
  console.table(table);

  const { frameScripts, SCRIPT_BUDGET } = await import('../dev/costs/framescript.mjs');
  const trees = against ? [against, ROOT] : [ROOT];
  const cells = (words) => words.map((word) => String(word).padStart(14)).join('');
  const tracks = await allTracks();
  for (const root of trees) {
    console.log(root);
    // The names of the parts come with the first result, so the heading waits for it. Each tree
    // prints its own.
    let titled = false;
    for await (const f of frameScripts(tracks, Object.keys(SCRIPT_BUDGET), { root })) {
      const { name, kwaliteit, whole, middle, longest, tooLong, frames, parts, slow } = f;
      const heads = ['middle', 'whole', 'longest', 'too long', ...Object.keys(parts)];
      if (!titled) console.log('script (ms)'.padEnd(26) + cells(heads));
      titled = true;
      // The order must match the heads above: middle, whole, longest, then the parts. The count of
      // frames that took too long is put in after the third.
      const [half, mean, most, ...its] = [middle, whole, longest, ...Object.values(parts)].map(
        (ms) => ms.toFixed(2),
      );
      const line = [half, mean, most, `${tooLong} of ${frames.length}`, ...its];
      console.log(`${name} ${kwaliteit}`.padEnd(26) + cells(line));
      // Reasons why the renderer drew pictures, with their number; a track without them gets no
      // extra line.
      for (const [reason, n] of Object.entries(slow))
        console.log(`    ${n} pictures drawn by the renderer: ${reason}`);
    }
    const { phonePace, PHONE_BUDGET } = await import('../dev/costs/phonepace.mjs');
    console.log(`on a phone's processor; script and layout may take ${PHONE_BUDGET.toFixed(2)} ms`);
    const columns = ['script', 'layout', 'all the page', 'pictures apart'];
    console.log('laag (ms)'.padEnd(26) + cells(columns));
    // Still inside the loop over the trees, so with --against both are measured this way as well.
    for await (const { name, script, layout, all, apart } of phonePace(tracks, { root })) {
      const line = [script, layout, all, apart].map((ms) => ms.toFixed(2));
      console.log(name.padEnd(26) + cells(line));
    }
  }
}

if (group('frame')) {
  const { BUDGET, busiestViews, compareFrames } = await import('../dev/costs/framecost.mjs');
  const levels = Object.keys(BUDGET);
  if (against) {
    // The trees go in as old, then new, and each level's pair of times is unpacked in that order.
    // A share below 1 means faster now: from 12 ms to 9 ms gives 0.75.
    const times = await compareFrames([against, ROOT], { levels });
    const table = Object.entries(times).map(([level, [old, now]]) => [
      level,
      {
        'before (ms)': Math.round(old),
        'now (ms)': Math.round(now),
        share: (now / old).toFixed(2),
      },
    ]);
    console.table(Object.fromEntries(table));
  }
  const tracks = await allTracks();
  // Numbers arrive as text, because padStart exists only on strings.
  const title = (name, calls, triangles, share, parts) =>
    `${name.padEnd(28)}${calls.padStart(12)}${triangles.padStart(12)}${share.padStart(8)}  ${parts}`;
  console.log(title('busiest view', 'draw calls', 'triangles', 'budget', 'costs most'));
  // Prints each view as soon as it is found, with at most four of its parts. A share of 0.834 is
  // shown as 83 %.
  const onLevel = async (level) => {
    for await (const v of busiestViews(tracks, level))
      console.log(
        title(
          `${level} ${v.name}:${v.meters}`,
          String(v.calls),
          String(v.triangles),
          `${Math.round(100 * v.share)} %`,
          v.parts
            .slice(0, 4)
            .map((p) => `${p.name} ${p.calls}/${Math.round(p.triangles / 1000)}k`)
            .join(', '),
        ),
      );
  };
  // The levels run side by side, so their lines can be mixed; each therefore starts with its
  // level. The timed comparison above has been awaited by now and is not slowed by this.
  await Promise.all(levels.map(onLevel));
}
