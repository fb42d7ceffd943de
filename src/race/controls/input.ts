/**
 * Brings keyboard, game controller and fingers together: one record of wishes for each physics step,
 * and presses that act at once. Which button does what stands in the list of buttons.
 */
import { clamp } from '../../core/base/math';
import { page } from '../../core/base/page';
import { state } from '../model/state';
import type { DriveInput } from '../model/types';
import { isMakkelijk, toonTouch } from '../setup/settings';
import { type HoldId, heldKeys, heldPad, isRaceKey, pressAt, pressKey, pressPad } from './buttons';
import { leesGamepad, type PadReading } from './gamepad';
import { fingerDown, fingerMoves, fingerUp, keys, letGo, touch } from './held';
import { pauseRace } from './pause';
import { displayArea, surfaceOf } from './surface';
import { gkKantelStuur, startTilt } from './tilt';

/** A stick must steer so far to take over from the keys (0..1): a worn one rests beside its middle. */
const STICK_TURNED = 0.1;
/** The keys steered last. */
let keysSteer = false;
/** The controller steered in the last step, or held the gas. */
let padDrives = false;

/** Keys that press whatever has the focus in the menus. */
const PAGE_PRESS = ['Space', 'Enter', 'NumpadEnter'];

/** The page shows the race and nothing lies over it; keys and fingers belong to the race. */
const raceShows = (): boolean =>
  state !== null && document.documentElement.classList.contains('race');

/** Controller buttons that were down in the last reading, to see a press once. */
const padWas: boolean[] = [];

function padPresses({ buttons }: PadReading): void {
  for (let nr = 0; nr < buttons.length; nr++) {
    const down = buttons[nr] > 0.5;
    const fresh = down && !padWas[nr];
    padWas[nr] = down;
    if (fresh && state && raceShows()) pressPad(state, nr);
  }
}

/** While nothing steps the race, each drawn frame looks for presses on the controller. */
export function readPadBetweenSteps(): void {
  if (!state || (state.introT <= 0 && !state.pauze)) return;
  const pad = leesGamepad();
  if (pad) padPresses(pad);
}

function keyDown(id: HoldId): boolean {
  for (const code of heldKeys(id)) if (keys.has(code)) return true;
  return false;
}

/** How far the controller's buttons for something are down, 0..1. */
function padDown({ buttons }: PadReading, id: HoldId): number {
  let most = 0;
  for (const nr of heldPad(id)) most = Math.max(most, buttons[nr] ?? 0);
  return most;
}

const stand: DriveInput = { steer: 0, gas: 0, rem: 0, forward: 0, boost: false, analoog: false };

/**
 * The player's wishes for one step, from every device at once. Called once per step; whoever else
 * wants them reads `state.input`.
 */
export function readInput(): DriveInput {
  stand.steer = (keyDown('right') ? 1 : 0) - (keyDown('left') ? 1 : 0);
  stand.analoog = false;
  let gas = keyDown('gas') ? 1 : 0;
  let brake = keyDown('rem') ? 1 : 0;
  stand.boost = keyDown('boost');

  const pad = leesGamepad();
  if (pad) {
    padPresses(pad);
    if (stand.steer !== 0) keysSteer = true;
    else if (Math.abs(pad.steer) > STICK_TURNED) keysSteer = false;
    if (!keysSteer && Math.abs(pad.steer) > 0.01) {
      stand.steer = pad.steer;
      stand.analoog = true;
    }
    const padGas = padDown(pad, 'gas');
    const padBrake = padDown(pad, 'rem');
    if (padGas > 0.05) gas = Math.max(gas, padGas);
    if (padBrake > 0.1) brake = Math.max(brake, padBrake);
    stand.boost ||= padDown(pad, 'boost') > 0.5;
    padDrives = stand.analoog || padGas > 0.05;
  }

  if (toonTouch()) {
    if (touch.steer !== 0) stand.steer = touch.steer;
    if (touch.analoog) stand.analoog = true;
    if (isMakkelijk()) gas = touch.rem ? 0 : 1;
    else if (touch.gas) gas = 1;
    if (touch.rem) brake = 1;
    stand.boost ||= touch.boost;
    // A finger that is on the stick keeps it until it is lifted.
    const tilt = touch.stick ? null : gkKantelStuur();
    if (tilt !== null) {
      stand.steer = tilt;
      stand.analoog = true;
    }
  }

  stand.gas = clamp(gas, 0, 1);
  stand.rem = clamp(brake, 0, 1);
  stand.steer = clamp(stand.steer, -1, 1);
  stand.forward = stand.rem > 0 ? -stand.rem : stand.gas;
  return stand;
}

/** One is typing, so keys are letters. */
const typing = (e: KeyboardEvent): boolean =>
  e.target instanceof Element && e.target.matches('input, textarea, select, [contenteditable]');

/** The race listens: its keys do nothing else on the page. */
const raceListens = (): boolean => raceShows() && state !== null && !state.raceDone && !state.pauze;

/** Loading the page anew, and whatever Cmd does: never the race's, though Ctrl is one of its keys. */
const isBrowsers = (e: KeyboardEvent): boolean => e.metaKey || (e.ctrlKey && e.code === 'KeyR');

function onKeyDown(e: KeyboardEvent): void {
  if (typing(e) || isBrowsers(e)) return;
  if (raceListens() && isRaceKey(e.code)) e.preventDefault();
  // A boost that is still held when the result comes doesn't press its first button.
  if (e.repeat && !raceShows() && PAGE_PRESS.includes(e.code)) e.preventDefault();
  keys.add(e.code);
  if (!e.repeat && state && raceShows()) pressKey(state, e.code);
}

function onKeyUp(e: KeyboardEvent): void {
  keys.delete(e.code);
  // Nobody hears of a key that was let go while Cmd was down.
  if (e.key === 'Meta') keys.clear();
  if (!typing(e) && raceListens() && isRaceKey(e.code)) e.preventDefault();
}

const point = { x: 0, y: 0 };

/** A point of the page in units of the race display. */
function displayPoint(hud: HTMLElement, e: PointerEvent): typeof point {
  const { left, top, width, height } = hud.getBoundingClientRect();
  const area = displayArea(width, height);
  point.x = (e.clientX - left - area.left) / area.scale;
  point.y = (e.clientY - top - area.top) / area.scale;
  return point;
}

/** A finger or the mouse on the race display: first its buttons, then the controls. */
function onPointerDown(e: PointerEvent): void {
  const hud = page?.hud;
  if (!hud || !state) return;
  e.preventDefault();
  const { x, y } = displayPoint(hud, e);
  const { w, h } = displayArea(hud.clientWidth, hud.clientHeight);
  const on = surfaceOf(state, w, h);
  if (!pressAt(state, on, x, y) && !on.intro) fingerDown(e.pointerId, x, y, on);
}

function onPointerMove(e: PointerEvent): void {
  const hud = page?.hud;
  if (!hud) return;
  const { x, y } = displayPoint(hud, e);
  if (fingerMoves(e.pointerId, x, y)) e.preventDefault();
}

/** Listens to every device; once, when the page is ready. */
export function startInput(): void {
  document.addEventListener('keydown', onKeyDown);
  document.addEventListener('keyup', onKeyUp);
  startTilt();
  window.addEventListener('blur', () => {
    letGo();
    if (state && state.countdown <= 0) pauseRace();
  });
  document.addEventListener('visibilitychange', () => {
    if (document.hidden) pauseRace();
  });
  // Its battery is empty, or somebody took it out.
  window.addEventListener('gamepaddisconnected', () => {
    if (padDrives) pauseRace();
    padDrives = false;
  });
  const hud = page?.hud;
  if (!hud) return;
  hud.addEventListener('pointerdown', onPointerDown);
  hud.addEventListener('pointermove', onPointerMove);
  for (const kind of ['pointerup', 'pointercancel', 'pointerleave'] as const)
    hud.addEventListener(kind, (e) => fingerUp(e.pointerId));
  // Buttons act when a finger comes down: its click would press what has opened under it since.
  hud.addEventListener('touchend', (e) => {
    if (state && !raceListens()) e.preventDefault();
  });
}
