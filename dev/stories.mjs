// Plays the real page by random steps of a player, and after each one holds what must always be true.
// What fails is printed with the steps that led there; the same number tells the same story again:
//   node dev/stories.mjs --from 1 --stories 5 --steps 80 --as phone,upright,desktop --who new,far
// With --all it prints every step, with --album it takes a picture of every state that it comes to.
// --races 6 drives so many races on one circuit afterwards, and tells what grows with them.
import { mkdirSync } from 'node:fs';
import { join } from 'node:path';
import { parseArgs } from 'node:util';
import { build, preview } from 'vite';
import { newPage, startChromium } from './page/browser.mjs';
import { findMisfits } from './page/misfits.mjs';
import { prepare } from './page/storyprobe.mjs';

/**
 * Numbers arrive as text too, and are converted where they are used. An unknown option makes
 * parseArgs throw before anything is built.
 */
const { values: v } = parseArgs({
  options: {
    from: { type: 'string', default: '1' },
    stories: { type: 'string', default: '3' },
    steps: { type: 'string', default: '80' },
    as: { type: 'string', default: 'phone,desktop,upright' },
    who: { type: 'string', default: 'new,far' },
    out: { type: 'string', default: '/tmp/stories' },
    all: { type: 'boolean', default: false },
    album: { type: 'boolean', default: false },
    taal: { type: 'string', default: 'de' },
    races: { type: 'string', default: '0' },
  },
});

/**
 * Beyond the browser's own behaviour, hasTouch decides below whether a press is a tap or a click,
 * and whether a page is laid on its side before driving.
 */
const touch = { hasTouch: true, isMobile: true };
const DEVICES = {
  phone: { viewport: { width: 844, height: 390 }, ...touch },
  upright: { viewport: { width: 390, height: 844 }, ...touch },
  desktop: { viewport: { width: 1280, height: 720 } },
};

/** So long something may take to come right on a busy machine (ms). */
const SETTLES = 12_000;
/** The longest a race may take to load (ms). */
const LOADS = 150_000;

/** A generator of chances 0..1. */
function chances(seed) {
  // The state lives in this closure, so each story has its own row of chances and the same seed
  // gives the same row.
  let a = seed * 2654435761;
  return () => {
    a = (a + 0x6d2b79f5) | 0;
    let t = Math.imul(a ^ (a >>> 15), 1 | a);
    t = (t + Math.imul(t ^ (t >>> 7), 61 | t)) ^ t;
    // Made unsigned and divided by 2 to the 32nd, the result can be 0 but never 1. That keeps an
    // index like floor(chance() * length) inside its list.
    return ((t ^ (t >>> 14)) >>> 0) / 4294967296;
  };
}

/** Loud messages of the browser itself, and of what a story did to the page. */
const HARMLESS =
  /GPU stall|Failed to fetch|GL Driver Message|ERR_INTERNET_DISCONNECTED|Failed to load resource|AudioContext was not allowed|\[vite\]|beforeunload|user gesture/;

/** What one rather presses than anything else. */
const LIKED = [
  [/^#(opening-start|c3-start|btn-naar-circuits)/, 16],
  [/^#btn-(volgende|opnieuw|herhaling|pauze)/, 3],
  // Today's challenge and the cups.
  [/k=mee|Markenrennen starten/, 8],
  [/c3-kaart|circ|c=/, 0.4],
  // A newcomer's cards and the screens that lead nowhere else.
  [/Überspringen|gleich Rennen|m-race/, 8],
  [/volume|^#pk-taal|taal=|quieter|louder|balk/, 0.3],
];
/** Where little else happens one mostly does this: a story gets on. */
const USUAL = [
  [/^act logo/, 'wait'],
  [/^(flight|start card)/, 'goOn'],
  [/^(race|lights)/, 'drive'],
  [/^scr-circuits$/, 'race'],
];
/**
 * Four key presses in five come from this list, the fifth from the rarer one below.
 */
const KEYS = ['Enter', 'Escape', 'Space', 'Tab', 'ArrowLeft', 'ArrowUp', 'KeyP', 'KeyC', 'KeyN'];
const RARE_KEYS = ['KeyR', 'KeyE', 'Backspace', 'KeyM', 'KeyF', 'KeyH', 'ArrowDown', 'Digit1'];

// Built once, its pages load at once; in development it tells of texts without a translation.
process.env.NODE_ENV = 'development';
mkdirSync(v.out, { recursive: true });
const root = join(import.meta.dirname, '..');
const outDir = join(v.out, 'game');
// Game and story helper are built together, so modules that both import are the same instances in
// the page and the helper sees the game's real state. The plain entry names let `call` import
// /story.js, and the kept signatures preserve the exports that it looks up by name.
await build({
  root,
  mode: 'development',
  logLevel: 'error',
  build: {
    outDir,
    emptyOutDir: true,
    minify: false,
    rolldownOptions: {
      input: { index: join(root, 'index.html'), story: join(root, 'dev/page/storypage.ts') },
      preserveEntrySignatures: 'exports-only',
      output: { entryFileNames: '[name].js' },
    },
  },
});
/**
 * Port 0 takes any free port, so several runs can go side by side; the address has to be read back
 * afterwards.
 */
const server = await preview({
  root,
  logLevel: 'error',
  build: { outDir },
  preview: { port: 0, host: '127.0.0.1' },
});
const address = server.resolvedUrls.local[0];

/** Calls a function of dev/page/storypage.ts. */
const call = (page, name, ...args) =>
  page.evaluate(async ([name, args]) => (await import('/story.js'))[name](...args), [name, args]);

/**
 * `query` has to begin with "&", as the language already stands behind the "?". The load is not
 * waited for: the page counts as open once the html element has lost its waiting class.
 */
async function openGame(page, query = '') {
  await page.goto(`${address}?taal=${v.taal}${query}`, { waitUntil: 'commit', timeout: 120_000 });
  await page.waitForSelector('html:not(.gk-wacht)', { state: 'attached', timeout: 120_000 });
}

/** Nobody changes a setting by these steps. */
const CALM = ['scroll', 'hide', 'blur', 'leaveFull', 'turn', 'net', 'back', 'wait', 'reload'];

/** What became of the race's clock, the progress and the settings in a step that must leave them alone. */
function changes(before, now, progress, step) {
  const out = [];
  const told = (what, was, is) =>
    out.push(`${what}: ${JSON.stringify(was)} became ${JSON.stringify(is)}`);
  // The clock is compared just where both looks report a standing clock in the same place. A
  // doubleTap is let off, since two presses lie between its looks.
  const stood = before.stands !== null && now.stands !== null && before.where === now.where;
  if (stood && Math.abs(now.stands - before.stands) > 0.001 && step !== 'doubleTap')
    told('the clock ran on', before.stands, now.stands);
  // Written as "not at least" so that a value that disappeared is told too: undefined >= 3 is
  // false, and so is undefined < 3. In the first step `progress` is empty and nothing is compared.
  for (const [key, was] of Object.entries(progress))
    if (!(now.progress[key] >= was)) told(key, was, now.progress[key]);
  if (!CALM.includes(step)) return out;
  // The circuit follows the next goal, and the looks and the volume to go back to begin anew.
  for (const key of Object.keys({ ...before.settings, ...now.settings })) {
    // The keys come from both sides, so a setting that appeared or vanished counts as a change as
    // well.
    const [was, is] = [before.settings[key], now.settings[key]];
    if (!/^(circ|cosEigen|_vol)/.test(key) && JSON.stringify(was) !== JSON.stringify(is))
      told(key, was, is);
  }
  return out;
}

/** Plays one story and prints what went wrong in it. */
async function tell(browser, links, seed, as, who) {
  // Choices within the story draw from this one row. An extra call to chance() anywhere shifts all
  // later ones, and an old seed then tells another story.
  const chance = chances(seed);
  const pick = (list) => list[Math.floor(chance() * list.length)];
  const device = DEVICES[as];
  const first = await newPage(browser, device, who === 'new');
  const context = first.context();
  // Set on the context and before the first visit, so that a second window and every reload are
  // prepared as well.
  await context.addInitScript(prepare, v.album);
  context.setDefaultTimeout(60_000);
  const steps = [];
  const found = new Set();
  const noted = [];
  let offline = false;

  // Collects what a page reports between two looks; the main loop empties the list after a step.
  // Dialogs are accepted because an open one would hold up the page.
  const hear = (page) => {
    page.on('pageerror', (e) => noted.push(`error: ${e} ${e.stack}`));
    page.on('console', (m) => {
      if (/warning|error/.test(m.type()) && !HARMLESS.test(m.text()))
        noted.push(`${m.type()}: ${m.text()}`);
    });
    page.on('dialog', (d) => void d.accept().catch(() => {}));
    page.on('crash', () => noted.push('the page crashed'));
  };
  // Each call swallows its own failure, so a page that crashed or hangs can't end the story over a
  // picture.
  const take = async (page, path) => {
    await page.evaluate(`story.draws = ${v.album}`).catch(() => {});
    await page.waitForTimeout(v.album ? 900 : 0).catch(() => {});
    await page.screenshot({ path, timeout: 30_000 }).catch(() => {});
    await page.evaluate('story.draws = false').catch(() => {});
  };
  // Faults are told apart by their first line, so an error that comes back with another stack is
  // printed once per story. The size of `found` is the count in the closing line.
  const fail = async (page, what) => {
    const short = what.split('\n')[0];
    if (found.has(short)) return;
    found.add(short);
    const picture = `${v.out}/${seed}-${as}-${who}-${steps.length}.png`;
    console.log(`\n✗ story ${seed} ${as} ${who}: ${what}\n  ${picture}`);
    for (const step of steps.slice(-14)) console.log(`    ${step}`);
    await take(page, picture);
  };

  // Listens before the game opens, or errors during loading would be missed.
  hear(first);
  // makeFar needs a loaded page to run in; the game is then opened again below, so the story
  // itself starts from a fresh load.
  if (who === 'far') {
    await openGame(first, '&nointro');
    await call(first, 'makeFar');
  }
  await openGame(first, chance() < 0.8 ? '&nointro' : '');

  let windows = [first];
  let progress = {};
  let races = 0;
  // Must follow what the `hide` step did to a page: the main loop reads it to decide which steps
  // make sense there.
  const hidden = new WeakSet();

  /** Looks until all is right, or it has had its time. */
  const look = async (page) => {
    // Asks four times a second and returns at once when nothing is wrong. When time is up the last
    // sight goes back with its faults still in it, for the caller to report, or null if the page
    // gave no answer.
    const begin = Date.now();
    for (;;) {
      const sight = await call(page, 'see', !v.album).catch(() => null);
      const waits = sight?.where.startsWith('loading') ? LOADS : SETTLES;
      if (sight && sight.wrong.length === 0 && !sight.where.startsWith('loading')) return sight;
      if (Date.now() - begin > waits) return sight;
      await page.waitForTimeout(250);
    }
  };

  const press = async (page, { x, y }) => {
    if (device.hasTouch) await page.touchscreen.tap(x, y);
    else await page.mouse.click(x, y);
  };
  // The first pattern that fits counts, so order matters in LIKED. "#btn-pauze" weighs 3, a name
  // without a pattern 1.
  const weigh = ({ name }) => LIKED.find(([what]) => what.test(name))?.[1] ?? 1;
  // Each entry is a weight and its work, which gets the page and the last sight of it. Work
  // returns false if it can't be done here, and the loop draws again; anything else, undefined
  // too, counts as done and is printed with the step.
  const STEPS = {
    tap: [
      30,
      async (page, { targets }) => {
        // A draw by weight: with weights 16, 1 and 3 and a chance of 0.82, rest is 16.4, then 0.4,
        // then below zero at the second target. Without targets nothing is found and the step is
        // refused.
        let rest = chance() * targets.reduce((sum, t) => sum + weigh(t), 0);
        const target = targets.find((t) => (rest -= weigh(t)) < 0);
        if (!target) return false;
        // Remembers what lies at that point before the press, so that afterwards a press that
        // landed on another element can be named in the step.
        await page.evaluate(({ x, y }) => {
          window.story.hit = null;
          window.story.aim = document.elementFromPoint(x, y);
        }, target);
        await press(page, target);
        const missed = await page
          .evaluate(() => {
            const { hit, aim } = window.story;
            return hit === aim ? '' : ` (pressed ${hit?.id || hit?.className || hit?.tagName})`;
          })
          .catch(() => '');
        return target.name + missed;
      },
    ],
    doubleTap: [
      2,
      async (page, { targets }) => {
        const target = pick(targets);
        if (!target) return false;
        await press(page, target);
        await press(page, target);
        return target.name;
      },
    ],
    scroll: [3, (page) => call(page, 'scrollTo', chance())],
    anywhere: [
      4,
      async (page) => {
        const { width, height } = page.viewportSize();
        const place = { x: Math.floor(chance() * width), y: Math.floor(chance() * height) };
        await press(page, place);
        return `${place.x},${place.y}`;
      },
    ],
    key: [
      as === 'desktop' ? 14 : 2,
      async (page) => {
        const key = pick(chance() < 0.8 ? KEYS : RARE_KEYS);
        await page.keyboard.press(key);
        return key;
      },
    ],
    goOn: [
      14,
      async (page, { where }) => {
        // The maker's logo can't be left.
        if (!/^(flight|start card|act (?!logo))/.test(where)) return false;
        // Enter stands here twice, so it is pressed two times in three.
        const key = pick(['Enter', 'Enter', 'Escape']);
        await page.keyboard.press(key);
        return key;
      },
    ],
    pauseButton: [
      3,
      async (page, { where }) => {
        if (!/^(race|lights|finish)/.test(where)) return false;
        // Presses a fixed spot in the top right corner, not a target that the page reported.
        await press(page, { x: page.viewportSize().width - 30, y: 28 });
      },
    ],
    race: [
      3,
      async (page, { where }) => {
        if (where !== 'scr-circuits') return false;
        const track = await call(page, 'chooseTrack', chance());
        await page.click('#c3-start', { timeout: 5000 });
        return track;
      },
    ],
    devil: [1, async (page, { where }) => /^race/.test(where) && call(page, 'callDevil')],
    drive: [
      14,
      async (page, { where }) => {
        if (!/^(race|lights)/.test(where) || hidden.has(page)) return false;
        // A touch device held upright is first laid on its side, and that takes up the whole step;
        // driving comes with a later one.
        const { width, height } = page.viewportSize();
        if (device.hasTouch && height > width) {
          await page.setViewportSize({ width: height, height: width });
          return 'on its side';
        }
        // Three draws in five give 900.
        const seconds = pick([10, 60, 900, 900, 900]);
        await call(page, 'driveOn', seconds, seed);
        return `${seconds} s`;
      },
    ],
    hide: [
      4,
      async (page) => {
        const now = !hidden.has(page);
        await page.evaluate((now) => window.story.hide(now), now);
        if (now) hidden.add(page);
        else hidden.delete(page);
        return now ? 'away' : 'back';
      },
    ],
    blur: [2, (page) => page.evaluate(() => void dispatchEvent(new Event('blur')))],
    leaveFull: [
      2,
      (page) => page.evaluate(() => document.fullscreenElement && document.exitFullscreen()),
    ],
    turn: [
      device.hasTouch ? 4 : 1,
      async (page) => {
        // The size is read before the swap, so a page that was wider than high is now upright.
        const { width, height } = page.viewportSize();
        await page.setViewportSize({ width: height, height: width });
        return width > height ? 'upright' : 'on its side';
      },
    ],
    net: [
      2,
      async () => {
        // The net belongs to the context, so it goes for all windows at once. The flag keeps steps
        // that must load a page from being tried meanwhile.
        offline = !offline;
        await context.setOffline(offline);
        return offline ? 'gone' : 'back';
      },
    ],
    back: [
      5,
      async (page, { where }) => {
        // There it leaves the game.
        if (where === 'scr-start/hoofd' && chance() < 0.9) return false;
        await page.evaluate(() => history.back());
      },
    ],
    reload: [
      2,
      async (page) => {
        if (offline) return false;
        await page.reload({ waitUntil: 'commit' });
      },
    ],
    link: [
      1.5,
      async (page) => {
        const link = pick(links);
        await page.evaluate((link) => location.assign(link), link);
        return link.slice(0, 20);
      },
    ],
    window: [
      0.2,
      async (page) => {
        // There are at most two windows: with a second one open this step closes the page it was
        // drawn for, and the main loop goes on with the other.
        if (windows.length > 1) {
          await page.close({ runBeforeUnload: false });
          windows = windows.filter((w) => w !== page);
          return 'closed';
        }
        if (offline) return false;
        const other = await context.newPage();
        hear(other);
        await openGame(other, '&nointro');
        windows.push(other);
        return 'opened';
      },
    ],
    wait: [
      5,
      async (page) => {
        const ms = pick([100, 1000, 4000]);
        await page.waitForTimeout(ms);
        return `${ms} ms`;
      },
    ],
  };
  // Weights are shares of this sum, not percentages. On the desktop it is 112.7, so a tap comes up
  // in about 27 of 100 draws.
  const total = Object.values(STEPS).reduce((sum, [weight]) => sum + weight, 0);
  /** What is cut off or covered on a screen that shows for the first time, once nothing moves there. */
  const seen = new Set();
  const lookClosely = async (page, { where }) => {
    const { width, height } = page.viewportSize();
    // Leaves out the details behind such a name, so "race" with any addition gives "race 844x390".
    // A screen is thus examined once per size in a story, not at every new detail.
    const state = `${where.replace(/(flight|card|race|lights|finish|pause) .*/, '$1')} ${width}x${height}`;
    if (seen.has(state) || hidden.has(page) || /^(act|loading)/.test(where)) return;
    seen.add(state);
    if (v.album) await take(page, `${v.out}/${seed}-${state.replace(/\W+/g, '-')}.png`);
    // Looks twice, 1.5 seconds apart, and reports what is in both lists: something still sliding
    // in is cut off for a moment only.
    const early = await page.evaluate(findMisfits);
    if (early.length === 0) return;
    await page.waitForTimeout(1500);
    const late = await page.evaluate(findMisfits);
    // Counts stand on the edge of their tiles.
    for (const misfit of late)
      if (early.includes(misfit) && !misfit.includes('m-bol'))
        await fail(page, `${misfit} [${state}]`);
  };

  let stuck = 0;
  let before = await look(first);
  for (let n = 0; n < Number(v.steps) && windows.length > 0; n++) {
    const page = pick(windows);
    // With two windows `before` may describe the other one, and comparing across pages would
    // report changes that never happened.
    if (windows.length > 1) before = await look(page);
    if (!before) {
      await fail(page, 'the page no longer answers');
      break;
    }
    const usual = USUAL.find(([where]) => where.test(before.where));
    let rest = chance() * total;
    // The drawn step may still be replaced. On a hidden page, one that needs eyes or hands becomes
    // `hide`, which toggles and so brings the page back; elsewhere the usual step for the place
    // takes over half the time.
    let [name, [, work]] = Object.entries(STEPS).find(([, [weight]]) => (rest -= weight) < 0);
    // Nobody touches a page that he doesn't see.
    if (hidden.has(page) && /tap|key|goOn|anywhere|pause|scroll|turn|reload|leaveFull/i.test(name))
      [name, work] = ['hide', STEPS.hide[1]];
    else if (usual && !hidden.has(page) && chance() < 0.5)
      [name, work] = [usual[1], STEPS[usual[1]][1]];
    const begin = Date.now();
    let did;
    try {
      // A step that throws, say because its button went away, is not a fault by itself: the
      // message becomes its description and the page is judged as after any other step.
      did = await work(page, before);
    } catch (fault) {
      did = `(${String(fault).split('\n')[0]})`;
    }
    if (did === false) {
      // A refused step doesn't count towards --steps. More than 200 refusals in a row end the
      // story, or it could go round here forever.
      n--;
      if (++stuck > 200) break;
      continue;
    }
    stuck = 0;
    if (page.isClosed()) {
      before = await look(windows[0]);
      continue;
    }
    // Going back can lead out of the game, to an empty page or the browser's own. The net has to
    // return first, as the game couldn't be loaded without it.
    if (page.url() === 'about:blank' || page.url().startsWith('chrome')) {
      if (offline) await context.setOffline((offline = false));
      await openGame(page);
      did += ' (left the game, came back)';
    }
    // A newly loaded document no longer carries what `hide` did to the old one.
    if (name === 'reload' || String(did).includes('came back')) hidden.delete(page);
    await page.waitForTimeout(120);
    const now = await look(page);
    const which = windows.length > 1 ? `window ${windows.indexOf(page) + 1} ` : '';
    steps.push(`${n} ${which}${name} ${did ?? ''} → ${now?.where} (${Date.now() - begin} ms)`);
    if (v.all) console.log(steps.at(-1));
    if (!now) continue;
    // Counts the arrival at a start card, so staying on it for several steps is still one race.
    if (now.where.startsWith('start card') && !before.where.startsWith('start card')) races++;
    for (const wrong of now.wrong) await fail(page, `${wrong} [${now.where}]`);
    // Taking the notes out while reading them ties each to the step after which it was heard.
    for (const note of noted.splice(0)) await fail(page, note);
    // Has to come before `progress` is replaced, which still holds the values from the step
    // before.
    for (const change of changes(before, now, progress, name)) await fail(page, change);
    progress = now.progress;
    await lookClosely(page, now).catch(() => {});
    before = now;
  }
  console.log(`story ${seed} ${as} ${who}: ${races} races, ${found.size} faults`);
  await context.close();
}

/** So many races on one circuit: the later half leaves no more on the page than the first. */
async function repeat(browser, races, circuit) {
  const page = await newPage(browser, DEVICES.desktop);
  await page.addInitScript(prepare, false);
  await openGame(page, '&nointro');
  await call(page, 'makeFar');
  await call(page, 'see', true);
  const left = [];
  for (let n = 1; n <= races; n++) {
    left.push(await call(page, 'raceOnce', circuit, n));
    console.log(`after race ${n} on ${circuit}: ${JSON.stringify(left.at(-1))}`);
  }
  // The fraction is cut off in slice: five races are split into two and three.
  const half = left.length / 2;
  for (const key in left[0]) {
    const counts = left.map((l) => l[key]);
    // Reports growth just if the lowest later count exceeds the highest early one. 10, 11, 12, 13
    // is told; 10, 12, 12, 13 is not, so a count that settles after a few races passes.
    if (Math.min(...counts.slice(half)) > Math.max(...counts.slice(0, half)))
      console.log(`✗ ever more ${key}: ${counts}`);
  }
  await page.context().close();
}

const browser = await startChromium([
  '--disable-gpu-rasterization',
  '--disable-accelerated-2d-canvas',
]);
try {
  // The game itself makes the links, once, on a page of its own whose context is closed before the
  // stories begin.
  const scratch = await newPage(browser, DEVICES.desktop);
  await scratch.addInitScript(prepare, false);
  await openGame(scratch, '&nointro');
  const links = [];
  for (const id of ['kust', 'berg', 'gp-spa']) links.push(await call(scratch, 'friendLink', id));
  await scratch.context().close();
  // Pairs every device with every player; the defaults give six pairs, and seed 1 gets the second,
  // phone and far. A seed therefore repeats its story just with the same --as and --who.
  const kinds = v.as.split(',').flatMap((as) => v.who.split(',').map((who) => [as, who]));
  const from = Number(v.from);
  for (let seed = from; seed < from + Number(v.stories); seed++)
    await tell(browser, links, seed, ...kinds[seed % kinds.length]);
  if (v.races > 0) await repeat(browser, Number(v.races), 'kust');
} finally {
  // Also reached when a story throws; an open browser or server would keep the process running.
  await browser.close();
  await server.close();
}
