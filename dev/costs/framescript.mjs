// What a frame of a race costs in script: the time inside its callback while the race drives itself,
// whole and by its parts. Every draw call is made, but of nothing, so that drawing holds nothing up. The
// times come from the profiler, which tells when the machine had something else to do.
import { newPage, startChromium } from '../page/browser.mjs';
import { driveTo, openGame, serveSources, startRace } from '../page/racepage.mjs';

/** What a frame's script may take (ms), and a single one after a race's first seconds. */
export const SCRIPT_BUDGET = { laag: 2, middel: 3, hoog: 4.5 };
const LONGEST_FRAME = 8;

/** Parts of a frame, by the function that does them. */
const PARTS = {
  physics: 'runPhysics',
  'what is seen': 'chooseSeen',
  picture: 'r.render',
  'of it shadows': 'drawShadows',
  display: 'drawDisplay',
  'page size': 'fitCanvases',
  channels: 'screens',
};

/** Places around the lap, and the frames that are measured from each, after some that aren't. */
const PLACES = 5;
const FRAMES = 80;
const BEFORE = 30;
/** Time between two looks of the profiler (µs); the thread didn't run for what is much longer. */
const LOOK = 200;
const LONGEST_LOOK = 2 * LOOK;

/** Runs in the page before the game. */
export function drawNothing() {
  const { prototype } = WebGL2RenderingContext;
  for (const [name, at] of Object.entries({
    drawArrays: 2,
    drawElements: 1,
    drawArraysInstanced: 2,
    drawElementsInstanced: 1,
  })) {
    const draw = prototype[name];
    prototype[name] = function (...args) {
      args[at] = 0;
      draw.apply(this, args);
    };
  }
}

/** The browser needn't put a picture on its screen while a race is being built. */
const showCanvases = (page, shown) =>
  page.evaluate((shown) => {
    for (const id of ['gl', 'hudcv'])
      document.getElementById(id).style.visibility = shown ? '' : 'hidden';
  }, shown);

/** Why the renderer had to draw pictures, and how often, since this was last asked. */
const slowPictures = (page) =>
  page.evaluate(async () => {
    const { engine } = await import('/src/core/picture/engine.ts');
    const slow = engine.pictures?.slow ?? {};
    if (engine.pictures) engine.pictures.slow = {};
    return slow;
  });

/** Lets the race of the page drive on for so many frames of a sixtieth of a second, however long they take. */
const driveOn = (page, frames) =>
  page.evaluate(async (frames) => {
    const { engine } = await import('/src/core/picture/engine.ts');
    const { loop } = await import('/src/race/loop.ts');
    const gl = engine.renderer.getContext();
    const pixel = new Uint8Array(4);
    let now = performance.now();
    performance.now = () => now;
    for (let k = 0; k < frames; k++) {
      // Not the next picture of the page: painting it would take longer than all the rest.
      await new Promise((go) => setTimeout(go));
      now += 1000 / 60;
      loop(1 / 60);
      // What is left to draw doesn't weigh on the next frame.
      gl.readPixels(0, 0, 1, 1, gl.RGBA, gl.UNSIGNED_BYTE, pixel);
    }
    delete performance.now;
  }, frames);

/** The functions that ran in each frame of a profile, innermost first, and for how long (ms). */
function framesOf({ nodes, samples, timeDeltas }) {
  const stacks = new Map();
  const byId = new Map(nodes.map((node) => [node.id, node]));
  const walk = (node, above) => {
    const { functionName, url, lineNumber } = node.callFrame;
    const file = url.replace(/^.*\/(src|deps)\/|\?.*$/g, '');
    const stack = [{ name: functionName || `line ${lineNumber + 1}`, file }, ...above];
    stacks.set(node.id, stack);
    for (const child of node.children ?? []) walk(byId.get(child), stack);
  };
  walk(nodes[0], []);
  const frames = [];
  let frame = null;
  for (const [k, sample] of samples.entries()) {
    const stack = stacks.get(sample);
    // Collecting garbage has no caller.
    const cleans = stack[0].name === '(garbage collector)';
    if (!cleans && !stack.some(({ name }) => name === 'loop')) frame = null;
    else if (!frame && !cleans) frames.push((frame = []));
    frame?.push({ stack, ms: Math.min(LONGEST_LOOK, timeDeltas[k + 1] ?? 0) / 1000 });
  }
  return frames;
}

const sum = (looks) => looks.reduce((all, { ms }) => all + ms, 0);

/** Milliseconds a frame of each function, with what it calls and without, dearest first. */
export function dearest(frames) {
  const whole = new Map();
  const own = new Map();
  const add = (map, key, ms) => map.set(key, (map.get(key) ?? 0) + ms / frames.length);
  for (const { stack, ms } of frames.flat()) {
    const names = stack.map(({ name, file }) => `${name} ${file}`);
    add(own, names[0], ms);
    for (const name of new Set(names)) add(whole, name, ms);
  }
  return [whole, own].map((map) => [...map].toSorted((a, b) => b[1] - a[1]));
}

/** The script of each track's frames on each level (ms), one after the other, as they are found. */
export async function* frameScripts(tracks, levels, { root, camera = 'chase' } = {}) {
  const server = await serveSources(root);
  const browser = await startChromium();
  try {
    const page = await newPage(browser, { viewport: { width: 844, height: 390 } });
    page.setDefaultTimeout(180000);
    await page.addInitScript(drawNothing);
    const devtools = await page.context().newCDPSession(page);
    await devtools.send('Profiler.enable');
    await devtools.send('Profiler.setSamplingInterval', { interval: LOOK });
    let opened = null;
    for (const { id, name, address } of tracks) {
      if (opened !== address) await openGame(page, server, 'nl', address);
      opened = address;
      for (const kwaliteit of levels) {
        await showCanvases(page, false);
        await startRace(page, id, { kwaliteit, camera });
        const length = await page.evaluate(
          async () => (await import('/src/race/model/state.ts')).state.path.totalLength,
        );
        await showCanvases(page, true);
        const frames = [];
        const slow = {};
        for (let k = 0; k < PLACES; k++) {
          await driveTo(page, Math.round(((k + 0.3) / PLACES) * length), 6, false);
          await driveOn(page, BEFORE);
          await slowPictures(page);
          await devtools.send('Profiler.start');
          await driveOn(page, FRAMES);
          frames.push(...framesOf((await devtools.send('Profiler.stop')).profile));
          for (const [reason, n] of Object.entries(await slowPictures(page)))
            slow[reason] = (slow[reason] ?? 0) + n;
        }
        const looks = frames.flat();
        const parts = Object.entries(PARTS).map(([part, work]) => {
          const its = looks.filter(({ stack }) => stack.some(({ name }) => name === work));
          return [part, sum(its) / frames.length];
        });
        const long = frames.toSorted((a, b) => sum(b) - sum(a));
        yield {
          name,
          kwaliteit,
          whole: sum(looks) / frames.length,
          middle: sum(long[long.length >> 1]),
          tooLong: frames.filter((frame) => sum(frame) > LONGEST_FRAME).length,
          parts: Object.fromEntries(parts),
          longest: sum(long[0]),
          frames: long,
          slow,
        };
      }
    }
  } finally {
    await browser.close();
    await server.close();
  }
}
