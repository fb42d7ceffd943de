// What a picture of a race costs: how long it takes beside another tree's, and its draw calls and
// triangles by the part of the world they belong to.
import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { newPage, startChromium } from '../page/browser.mjs';
import { driveTo, openGame, serveSources, startRace } from '../page/racepage.mjs';

/** What the busiest view of a level may cost, shadows included. */
export const BUDGET = {
  laag: { calls: 150, triangles: 300000 },
  middel: { calls: 300, triangles: 800000 },
  hoog: { calls: 500, triangles: 2000000 },
};

/** The process in which the browsers of this program draw; null where that can't be seen. */
function drawingProcess() {
  const read = (pid, name) => {
    try {
      return readFileSync(`/proc/${pid}/${name}`, 'utf8');
    } catch {
      return '';
    }
  };
  const parent = (pid) =>
    Number(
      read(pid, 'stat')
        .replace(/^.*\) \S+ /s, '')
        .split(' ')[0],
    );
  if (!existsSync('/proc')) return null;
  for (const pid of readdirSync('/proc').filter((name) => /^\d+$/.test(name))) {
    if (!read(pid, 'cmdline').includes('--type=gpu-process')) continue;
    for (let up = Number(pid); up > 1; up = parent(up)) if (up === process.pid) return pid;
  }
  return null;
}

/** Milliseconds that all threads of a process have worked. */
const workedFor = (pid) =>
  readdirSync(`/proc/${pid}/task`).reduce((sum, thread) => {
    try {
      const file = `/proc/${pid}/task/${thread}/schedstat`;
      return sum + Number(readFileSync(file, 'utf8').split(' ')[0]) / 1e6;
    } catch {
      return sum;
    }
  }, 0);

/** Whether there is no graphics card, so that the drawing is work of a process. */
const drawsInSoftware = (page) =>
  page.evaluate(async () => {
    const { engine } = await import('/src/core/picture/engine.ts');
    const gl = engine.renderer.getContext();
    const about = gl.getExtension('WEBGL_debug_renderer_info');
    return /llvmpipe|swiftshader/i.test(
      gl.getParameter(about?.UNMASKED_RENDERER_WEBGL ?? gl.RENDERER),
    );
  });

const PICTURES = 2;

/**
 * Milliseconds of one picture until its last pixel is there. Drawn in software, that is the work of
 * the process that draws: whatever else the machine does, two runs agree within a few per cent.
 */
async function drawTime(page, pid) {
  const before = pid && workedFor(pid);
  const passed = await page.evaluate(async (pictures) => {
    const { engine } = await import('/src/core/picture/engine.ts');
    const gl = engine.renderer.getContext();
    const pixel = new Uint8Array(4);
    const begin = performance.now();
    for (let k = 0; k < pictures; k++) {
      engine.render();
      gl.readPixels(0, 0, 1, 1, gl.RGBA, gl.UNSIGNED_BYTE, pixel);
    }
    return performance.now() - begin;
  }, PICTURES);
  return (pid ? workedFor(pid) - before : passed) / PICTURES;
}

const median = (list) => list.toSorted((a, b) => a - b)[list.length >> 1];

/**
 * The same picture of each tree, in turns: what else the machine does then weighs on all of them.
 * Gives the milliseconds by level, one for each tree.
 */
export async function compareFrames(trees, { levels, id = 'kust', meters = 300, rounds = 7 }) {
  const servers = await Promise.all(trees.map((tree) => serveSources(tree)));
  const browser = await startChromium();
  const table = {};
  try {
    for (const kwaliteit of levels) {
      const viewport =
        kwaliteit === 'hoog' ? { width: 1600, height: 900 } : { width: 1280, height: 720 };
      const pages = [];
      for (const server of servers) {
        const page = await newPage(browser, { viewport });
        page.setDefaultTimeout(180000);
        await openGame(page, server);
        await startRace(page, id, { kwaliteit });
        await driveTo(page, meters, 6);
        pages.push(page);
      }
      const pid = (await drawsInSoftware(pages[0])) ? drawingProcess() : null;
      const times = pages.map(() => []);
      for (const page of pages) await drawTime(page, pid);
      for (let n = 0; n < rounds; n++)
        for (const [k, page] of pages.entries()) times[k].push(await drawTime(page, pid));
      table[kwaliteit] = times.map(median);
      for (const page of pages) await page.context().close();
    }
  } finally {
    await browser.close();
    for (const server of servers) await server.close();
  }
  return table;
}

/** Draw calls and triangles of the picture on the page, whole and by part, busiest part first. */
export const countFrame = (page) =>
  page.evaluate(async () => {
    const { engine } = await import('/src/core/picture/engine.ts');
    const { state } = await import('/src/race/model/state.ts');
    const { renderer, raceGroup } = engine;
    const cars = new Set(state.cars.map((car) => car.group));
    const nameOf = (o) => {
      if (!o.parent?.parent && !o.userData.part) return 'world';
      let top = o;
      while (top.parent && top.parent !== raceGroup && top.parent !== engine.scene)
        top = top.parent;
      if (cars.has(top)) return 'cars';
      if (top === engine.sky) return 'sky';
      return top.userData.part ?? (top.name || 'effects');
    };
    const parts = {};
    const draw = renderer.renderBufferDirect;
    const info = renderer.info.render;
    renderer.renderBufferDirect = (camera, scene, geometry, material, object, group) => {
      const { calls, triangles } = info;
      draw(camera, scene, geometry, material, object, group);
      const name = nameOf(object) + (camera === engine.camera ? '' : ', shadow');
      const part = (parts[name] ??= { name, calls: 0, triangles: 0 });
      part.calls += info.calls - calls;
      part.triangles += info.triangles - triangles;
    };
    // For a camera that stands in the scene the renderer draws everything itself.
    engine.scene.add(engine.camera);
    try {
      engine.render();
    } finally {
      engine.scene.remove(engine.camera);
      renderer.renderBufferDirect = draw;
    }
    return {
      calls: info.calls,
      triangles: info.triangles,
      parts: Object.values(parts).toSorted((a, b) => b.triangles - a.triangles),
    };
  });

/**
 * The busiest of some views around each track, by what it takes of the level's budget; one after
 * the other, as they are found. The picture is small: that changes neither count.
 */
export async function* busiestViews(tracks, kwaliteit, views = 12) {
  const server = await serveSources();
  const browser = await startChromium();
  const budget = BUDGET[kwaliteit];
  const share = (c) => Math.max(c.calls / budget.calls, c.triangles / budget.triangles);
  try {
    const page = await newPage(browser, { viewport: { width: 256, height: 144 } });
    page.setDefaultTimeout(180000);
    let opened = null;
    for (const { id, name, address } of tracks) {
      if (opened !== address) await openGame(page, server, 'nl', address);
      opened = address;
      await startRace(page, id, { kwaliteit });
      const length = await page.evaluate(
        async () => (await import('/src/race/model/state.ts')).state.path.totalLength,
      );
      let most = null;
      for (let k = 0; k < views; k++) {
        const meters = Math.round((k / views) * length);
        await driveTo(page, meters, 6, false); // until the camera has arrived
        const count = { name, meters, ...(await countFrame(page)) };
        if (!most || share(count) > share(most)) most = count;
      }
      yield { ...most, share: share(most) };
    }
  } finally {
    await browser.close();
    await server.close();
  }
}
