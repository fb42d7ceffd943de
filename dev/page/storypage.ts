/** What a random story sees of the game and does to it; runs in the game's own page, as a part of its build. */
import { bewaarCarriere, C } from '../../src/career/career';
import { GK_EDEL_PRIJS, gkEdel, gkEdelBewaar } from '../../src/career/gems';
import { NIV_ORDE } from '../../src/career/unlock';
import { bewaarDemo, credits } from '../../src/career/wallet';
import { surveyCity } from '../../src/city/parts';
import { end, playing } from '../../src/core/acts';
import { changeSettings, keuze, ownSettings, type Settings } from '../../src/core/base/settings';
import { store } from '../../src/core/base/storage';
import { type Engine, engine } from '../../src/core/picture/engine';
import { isUpright } from '../../src/core/picture/fit';
import { filmRuns, skipFilm } from '../../src/films/flyover';
import { gkDuivelStart } from '../../src/items/devil/run';
import { maakVriendCode } from '../../src/online/friendcode';
import { BUILD, skipIntro } from '../../src/race/boot';
import { inRace } from '../../src/race/model/phase';
import { state } from '../../src/race/model/state';
import type { RaceState } from '../../src/race/model/types';
import { toonTouch } from '../../src/race/setup/settings';
import { STAP, update } from '../../src/race/step';
import { mixer } from '../../src/sound/mixer';
import { raceEngine } from '../../src/sound/racesound';
import { surveyStunt } from '../../src/stunt/world/land/survey';
import { CIRCUITS } from '../../src/track/model/circuits';
import { isDisplayed } from '../../src/ui/base/dom';
import { currentMenu, toonMenu } from '../../src/ui/base/menu';
import { SCREENS, screenVisible, showScreen } from '../../src/ui/base/screens';
import { hasCrashed } from '../../src/ui/pause';
import { goToCircuit } from '../../src/ui/picker/circuits';
import { startFromMenu } from '../../src/ui/picker/racestart';
import { buildWorld } from '../../src/world/build';
import { surveyCircuit } from '../../src/world/survey';
import { PLAYERS, player } from '../players/driver';
import { stuntPlayer } from '../players/stuntdriver';

/**
 * A control that can be pressed at this moment; `x` and `y` are the centre of its box in viewport
 * pixels, so they hold only until the page scrolls or moves.
 */
export interface Target {
  name: string;
  x: number;
  y: number;
}

export interface Sight {
  /** what shows */
  where: string;
  /** what must never be so */
  wrong: string[];
  targets: Target[];
  /**
   * A deep copy, so a sight taken earlier does not change along with the game's settings.
   */
  settings: Settings;
  /** seconds on the race's clock while it must stand still */
  stands: number | null;
  /** every entry only grows */
  progress: Record<string, number>;
}

/**
 * Only `live` is declared because nothing else of it is read here; `prepare` in storyprobe.mjs
 * also hangs `draws` and `hide` on the same object.
 */
declare global {
  interface Window {
    /** what dev/stories.mjs put on the page before the game */
    story: { live: Record<string, number> };
  }
}

/**
 * Shared by `targetsNow` and `scrollTo`, so that both mean the same elements by something to
 * press.
 */
const PRESSED =
  'button, a[href], summary, input, textarea, select, [role="radio"], [role="tab"], [role="slider"]';
/** Leads out of the game, or begins another one. */
const LEAVES = 'a[target="_blank"], a[download]';

const shown = (e: Element): boolean => isDisplayed(e) && !e.matches(':disabled');

/** Where a press on it arrives; null where something covers it. */
function placeOf(e: Element): { x: number; y: number } | null {
  const { left, top, width, height } = e.getBoundingClientRect();
  const x = left + width / 2;
  const y = top + height / 2;
  // Outside the viewport this gives null, and `contains(null)` is false: an element scrolled out
  // of sight counts as covered, which is what `scrollTo` looks for.
  const hit = document.elementFromPoint(x, y);
  // The hit may also be a child, such as a text span inside a button, since `contains` accepts the
  // element itself and whatever is within it.
  return e.contains(hit) ? { x, y } : null;
}

/**
 * Builds a label to recognise an element by: its id, or else its class, or else its tag, then the
 * data attributes and at most 40 characters of text. A button with id `go`, `data-x="1"` and the
 * text Start becomes `#go x=1 "Start"`.
 */
const nameOf = (e: Element): string => {
  const text = (e.getAttribute('aria-label') ?? e.textContent ?? '').trim().replace(/\s+/g, ' ');
  const data = e instanceof HTMLElement ? Object.entries(e.dataset).map((d) => d.join('=')) : [];
  return `${e.id ? `#${e.id}` : e.className || e.tagName} ${data} "${text.slice(0, 40)}"`;
};

function targetsNow(): Target[] {
  const out: Target[] = [];
  for (const e of document.querySelectorAll(PRESSED)) {
    if (!shown(e) || e.matches(LEAVES)) continue;
    const place = placeOf(e);
    if (place) out.push({ name: nameOf(e), ...place });
  }
  return out;
}

/** Brings something into view that one would scroll to. */
export function scrollTo(chance: number): void {
  const far = [...document.querySelectorAll(PRESSED)].filter((e) => shown(e) && !placeOf(e));
  // With three elements a chance of 0.5 gives index 1. An empty list gives undefined, and then
  // nothing scrolls.
  far[Math.floor(chance * far.length)]?.scrollIntoView({ block: 'center' });
}

/**
 * The last open dialog in document order counts as the top one, whichever was opened last.
 */
const topWindow = (): Element | undefined => [...document.querySelectorAll('dialog[open]')].at(-1);

/**
 * Names the place by the first test that holds, so the order matters: an act goes before loading,
 * and loading before the race it prepares. `wrongNow` compares against these strings, so a changed
 * wording must be changed there too.
 */
function whereNow(): string {
  const act = playing();
  const window = topWindow();
  const over = window ? ` + window ${window.id || window.className}` : '';
  if (act) return `act ${act.name}${over}`;
  if (document.getElementById('gk-race-laden')) return `loading${over}`;
  if (hasCrashed()) return 'crash';
  if (document.documentElement.classList.contains('race')) {
    if (!state) return `race without a race${over}`;
    // Earlier phases win over later ones: a race paused while `introT` is still above 0 is called
    // a start card, not a pause.
    const phase = filmRuns(state)
      ? 'flight'
      : state.introT > 0
        ? 'start card'
        : state.pauze
          ? 'pause'
          : state.cars[0].finished || state.raceDone
            ? 'finish'
            : state.countdown > 0
              ? 'lights'
              : 'race';
    return `${phase} ${state.circuitDef.id}${over}`;
  }
  // More than one visible screen is joined with `&`, which `wrongNow` then reports. The menu's
  // panel is added only behind the start screen, as in `scr-start/hoofd`.
  const screens = SCREENS.filter(screenVisible);
  const panel = screens[0] === 'scr-start' ? `/${currentMenu()}` : '';
  return screens.join('&') + panel + over;
}

/**
 * Judges the same look that `see` took, through the `where` and `targets` it is handed. Failures
 * are gathered rather than thrown, so one sight can report several.
 */
function wrongNow(where: string, targets: readonly Target[]): string[] {
  const wrong: string[] = [];
  const must = (holds: boolean, what: string): void => {
    if (!holds) wrong.push(what);
  };
  const act = playing();
  const race = document.documentElement.classList.contains('race');
  const loads = document.getElementById('gk-race-laden') !== null;
  const screens = SCREENS.filter(screenVisible);
  const paused = screenVisible('scr-pauze');
  const app = document.getElementById('app');
  must(!where.startsWith('crash'), 'the race has crashed');
  // Exactly one screen belongs to the menu and none to a race.
  must(screens.length === (race ? 0 : 1), `screens: ${screens.join(' ') || 'none'}`);
  must(!screens.includes('scr-loading') || loads, 'the loading screen stays');
  // Checked both ways: a pause screen without a paused race is wrong, and so is a paused race
  // without its screen. While an act plays the screen must be away.
  must(
    paused === (race && !!state?.pauze && !act),
    `the pause ${paused ? 'shows' : 'does not show'}`,
  );
  // The page must be inert exactly while an act plays. A missing `app` gives undefined, which
  // equals neither true nor false, so that is reported as well.
  must(app?.hasAttribute('inert') === (act !== null), 'the page hears no fingers');
  if (topWindow() || (!race && !act && !loads) || paused)
    must(targets.length > 0, 'nothing to press');
  // An act that takes neither keys nor drawing can only be left through something on the page.
  if (act && !act.keys && !act.draw) must(targets.length > 0, 'an act without an end');
  if (race && !act && !paused && !loads && !topWindow()) {
    // Samples the middle of the window: during plain racing the topmost element there has to be
    // the `hudcv` element.
    const hit = document.elementFromPoint(innerWidth / 2, innerHeight / 2);
    must(hit?.id === 'hudcv', `${hit ? nameOf(hit) : 'nothing'} lies over the race`);
  }
  must(
    screens[0] === 'scr-start' || !document.getElementById('gk-hulp-bal'),
    "a panel's help stays",
  );
  // Sound must be stopped on a hidden page or in a visible pause and must run otherwise; without a
  // mixer neither is checked.
  const silent = document.hidden || (paused && !!state?.pauze);
  if (mixer && silent) must(mixer.ctx.state !== 'running', 'sound while the race stands');
  if (mixer && !silent) must(mixer.ctx.state === 'running', `the sound is ${mixer.ctx.state}`);
  if (!race && !act && !loads) must(!raceEngine(), 'engines in the menu');
  if (document.hidden && inRace(state) && !act) must(state.pauze, 'the race goes on unseen');
  const { scrollWidth, clientWidth } = document.documentElement;
  // One pixel of slack, because both widths are rounded to whole pixels.
  must(scrollWidth <= clientWidth + 1, 'the page can be pushed aside');
  const settings = ownSettings();
  // Only on the menu's main panel must the settings in use equal the player's own; elsewhere a
  // difference is let pass. They are compared as JSON, so that objects match by content and not by
  // identity.
  if (where === 'scr-start/hoofd')
    for (const field of Object.keys(settings) as (keyof Settings)[])
      must(
        JSON.stringify(settings[field]) === JSON.stringify(keuze[field]),
        `${field} is still lent: ${JSON.stringify(keuze[field])}`,
      );
  return wrong;
}

/** Every number and mark of a stored record. */
function leaves(out: Record<string, number>, at: string, value: unknown): void {
  // Flattens a value into paths with numbers. Under `wins`, `{ a: { b: 2, c: true } }` gives
  // `wins/a/b` = 2 and `wins/a/c` = 1. List items become part of the path, so their order does not
  // matter. False, null and undefined leave no entry.
  if (typeof value === 'number') out[at] = value;
  else if (value === true || typeof value === 'string') out[at] = 1;
  else if (Array.isArray(value)) for (const v of value) out[`${at}/${v}`] = 1;
  else if (value && typeof value === 'object')
    for (const [key, v] of Object.entries(value)) leaves(out, `${at}/${key}`, v);
}

const GROWS = [
  ...['sterren', 'wins', 'podium', 'medaille', 'tuning', 'trofee', 'merkWins', 'autoVrij'],
  ...['xp', 'openBetaald', 'eerstePod'],
];

/**
 * Reads what is in localStorage, not the game's memory, so progress counts only once it has been
 * saved. A record not yet stored is read as an empty object and adds nothing.
 */
function progressNow(): Record<string, number> {
  const out: Record<string, number> = {};
  const stored = (key: string) => JSON.parse(localStorage.getItem(key) ?? '{}');
  const career = stored('gt-carriere');
  for (const field of GROWS) leaves(out, field, career[field]);
  // The best place is the smallest.
  for (const key in out) if (key.startsWith('eerstePod')) out[key] = 4 - out[key];
  leaves(out, 'owns', stored('tijdrit-demo').bezit);
  leaves(out, 'gems', stored('gk-edel').totaal);
  // Only the existence of a record counts; its contents may change without looking like progress
  // or loss.
  for (const id of Object.keys(stored('mervald-gt-records'))) out[`record ${id}`] = 1;
  return out;
}

/** With `bare` nobody wants pictures of the races. */
export function see(bare: boolean): Sight {
  if (bare) bareWorlds();
  const where = whereNow();
  const targets = targetsNow();
  // The clock is given only while a pause, a hidden page or an act should hold it, so two sights
  // in such a stretch must show the same number.
  const stands = state && (state.pauze || document.hidden || playing()) ? state.raceTime : null;
  return {
    where,
    wrong: wrongNow(where, targets),
    targets,
    settings: structuredClone(ownSettings()),
    stands,
    progress: progressNow(),
  };
}

/** Somebody drives on for so many seconds of the race, or until something else takes the page. */
export async function driveOn(seconds: number, luck: number): Promise<void> {
  // Kept to notice when another race, or none, takes the place of this one during a wait.
  const race = state;
  const moves = (): boolean => state === race && !playing() && !document.hidden;
  if (!race || !inRace(race) || race.pauze || (toonTouch() && isUpright())) return;
  const own = race.readInput;
  race.readInput = race.path.s3 ? stuntPlayer() : player(PLAYERS.average, luck);
  // Steps the race directly, `seconds / STAP` times, not in real time, so it goes as fast as the
  // machine allows.
  for (let n = 0; n < seconds / STAP && moves() && !race.raceDone && !race.pauze; n++) {
    update(STAP);
    // Lets the browser work off events and timers once every 600 steps; without it the page would
    // hang until the drive was over.
    if (n % 600 === 0) await new Promise((go) => setTimeout(go));
  }
  // Hands the controls back to the race that was driven, even if `state` is a different one by
  // now.
  race.readInput = own;
}

/** What of a race one only sees; making it is most of what a race's loading takes. */
const ONLY_SEEN =
  /^(shaders|warm-up|reflections|moving reflections|screens|wear of the road|lamps in the wet road|roadside in the wet road)$/;

/** From here on races have land and nothing on it. */
function bareWorlds(): void {
  // Makes repeated calls harmless: after the first one no such part is left in the list, and `see`
  // calls this at every look.
  if (!BUILD.parts.some(({ name }) => ONLY_SEEN.test(name))) return;
  // Carries the name of the part it replaces and takes its position in the list, so the order of
  // loading stays as it was.
  const world = {
    name: 'world',
    core: true as const,
    run({ path, circuitDef: def, theme }: RaceState, engine: Engine): void {
      const ask = { engine, groep: engine.raceGroup, path, def, theme };
      if (path.s3) buildWorld(surveyStunt, [], ask);
      else if (path.soort === 'stad') buildWorld(surveyCity, [], ask);
      else buildWorld(surveyCircuit, [], ask);
    },
  };
  const needed = BUILD.parts.filter(({ name }) => !ONLY_SEEN.test(name));
  BUILD.set(needed.map((part) => (part.name === 'world' ? world : part)));
}

/** Chooses a track in the picker, or for a closed one an open one of its kind. */
export function chooseTrack(chance: number): string | undefined {
  // The chance must lie below 1, or the index falls past the end of the list. With ten circuits
  // 0.37 picks index 3.
  goToCircuit(CIRCUITS[Math.floor(chance * CIRCUITS.length)].id);
  // Read back from the settings, because the picker may have settled on another circuit than the
  // one drawn.
  return keuze.circuit;
}

/** The devil takes the player's car. */
export function callDevil(): false | undefined {
  // False tells that nothing was done: there is no race, it has no items, or a devil is already
  // there.
  if (!state?.items || state.duivel) return false;
  gkDuivelStart(state);
}

/** One race from the menu to its end, and back; answers how much there is on the page then. */
export async function raceOnce(circuit: string, luck: number): Promise<Record<string, number>> {
  await startFromMenu(circuit);
  skipFilm();
  skipIntro();
  // At most 900 seconds of race time; `driveOn` returns sooner when the race is done or an act
  // begins.
  await driveOn(900, luck);
  // Acts may still come between the finish and the result, so each one found is ended until the
  // result shows.
  while (!screenVisible('scr-result')) {
    const act = playing();
    if (act) end(act);
    await new Promise((go) => setTimeout(go, 200));
  }
  showScreen('scr-start');
  toonMenu('hoofd');
  // What the menu opens by itself has opened by then.
  await new Promise((go) => setTimeout(go, 2000));
  // Takes the dialog out of the document, so that its nodes are not in the count below.
  topWindow()?.remove();
  const { textures = 0, geometries = 0 } = engine?.renderer.info.memory ?? {};
  const nodes = document.querySelectorAll('*').length;
  // The spread copies the counters, so the answer stays as it was when later races change them.
  return { ...window.story.live, nodes, textures, geometries };
}

/** A player who has won everywhere, has a strong car and tokens left. */
export function makeFar(): void {
  // Changes the live records in place; the three saving calls at the end write them out, and
  // `progressNow` sees nothing of it before that.
  const career = C();
  career.medaille = {};
  for (const { id, soort } of CIRCUITS) {
    career.podium[id] = true;
    // Stunt circuits are marked by one medal each, the others by stars for each level, under keys
    // of the form `id|level`.
    if (soort === 'stunt') career.medaille[id] = 2;
    else for (const level of NIV_ORDE) career.sterren[`${id}|${level}`] = 2;
  }
  for (const level of NIV_ORDE) career.wins[level] = 20;
  career.xp = 40_000;
  credits.saldo = 30_000;
  gkEdel().n = 60;
  // As many steps as there are prices, which is every step that can be bought.
  gkEdel().pk = { gt: GK_EDEL_PRIJS.length };
  changeSettings({ type: 'gt' });
  bewaarDemo();
  gkEdelBewaar();
  bewaarCarriere();
}

/** A friend's lap on this circuit, as his link brings it. */
export async function friendLink(circuit: string): Promise<string> {
  // 300 samples of four numbers, 30 to the second: times run from 0 to about 9.97, and `flat`
  // makes one list of 1200 numbers.
  const data = Array.from({ length: 300 }, (_, i) => [i / 30, i, 0, 0]).flat();
  // Stored before the code is made, since `maakVriendCode` is handed only the circuit and a name,
  // not the lap.
  store.write(`mervald-gt-geest-${circuit}`, JSON.stringify({ lengte: 59.9, data }));
  return `#vriend=${await maakVriendCode(circuit, 'Ada')}`;
}
