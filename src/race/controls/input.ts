import { clamp } from '../../core/math';
import { pagina } from '../../core/page';
import { skipIntro } from '../boot';
import { state } from '../model/state';
import type { DriveInput } from '../model/types';
import { isMakkelijk, toonTouch } from '../setup/settings';
import { toggleCamera } from '../view/camera';
import { leesGamepad, type PadStand } from './gamepad';
import { keys, laatLos, touch, vingerNeer, vingerOp, vingerSchuift } from './held';
import { inRace, pauzeer, togglePauze } from './pause';
import { inZone } from './touchzones';
import { camButtonZone, pauzeKnopZone, startKnopZone } from './zones';

const LINKS = ['ArrowLeft', 'KeyA'];
const RECHTS = ['ArrowRight', 'KeyD'];
const GAS = ['ArrowUp', 'KeyW'];
const REM = ['ArrowDown', 'KeyS', 'ShiftLeft', 'ShiftRight'];
/** A press asks for a boost. */
const BOOST = ['Space', 'KeyX', 'KeyZ'];
const START = ['Space', 'Enter', 'NumpadEnter'];
const CTRL = ['ControlLeft', 'ControlRight'];

/** Keys whose own action in the browser would scroll the page or press a button. */
const DRIVE_KEYS = new Set([...LINKS, ...RECHTS, ...GAS, ...REM, ...BOOST, ...CTRL, 'KeyC']);

const vast = (codes: readonly string[]): boolean => codes.some((c) => keys.has(c));

/** The page shows the race and nothing lies over it; keys and fingers belong to the race. */
const raceInBeeld = (): boolean =>
  state !== null && document.documentElement.classList.contains('race');

/** Held in the last reading, to see a press once. */
let padStart = false;

/** Start and A begin the race at the intro card; Start opens and closes the pause. */
function padKnoppen(pad: PadStand): void {
  const start = pad.start && !padStart;
  padStart = pad.start;
  if (!raceInBeeld() || !state) return;
  if (state.introT > 0) {
    if (start || pad.a) skipIntro();
  } else if (start) togglePauze();
}

/** While nothing steps the race, each drawn frame looks for the controller's Start button. */
export function padTussenStappen(): void {
  if (!state || (state.introT <= 0 && !state.pauze)) return;
  const pad = leesGamepad();
  if (pad) padKnoppen(pad);
}

const stand: DriveInput = { steer: 0, gas: 0, rem: 0, forward: 0, boost: false, analoog: false };

/**
 * The player's wishes for one step, from every device at once. Called once per step; whoever else
 * wants them reads `state.input`.
 */
export function readInput(): DriveInput {
  stand.steer = (vast(RECHTS) ? 1 : 0) - (vast(LINKS) ? 1 : 0);
  stand.analoog = false;
  let gas = vast(GAS) ? 1 : 0;
  let rem = vast(REM) ? 1 : 0;
  stand.boost = keys.has('KeyX') || (keys.has('Space') && (state?.introT ?? 1) <= 0);

  const pad = leesGamepad();
  if (pad) {
    padKnoppen(pad);
    if (Math.abs(pad.steer) > 0.01) {
      stand.steer = pad.steer;
      stand.analoog = true;
    }
    if (pad.gas > 0.05) gas = Math.max(gas, pad.gas);
    if (pad.rem > 0.1) rem = Math.max(rem, pad.rem);
    stand.boost ||= pad.boost;
  }

  if (toonTouch()) {
    if (touch.steer !== 0) stand.steer = touch.steer;
    if (touch.analoog) stand.analoog = true;
    if (isMakkelijk()) gas = touch.rem ? 0 : 1;
    else if (touch.gas) gas = 1;
    if (touch.rem) rem = 1;
    stand.boost ||= touch.boost;
  }

  stand.gas = clamp(gas, 0, 1);
  stand.rem = clamp(rem, 0, 1);
  stand.steer = clamp(stand.steer, -1, 1);
  stand.forward = stand.rem > 0 ? -stand.rem : stand.gas;
  return stand;
}

/** One is typing, so keys are letters. */
const typt = (e: KeyboardEvent): boolean =>
  e.target instanceof Element && e.target.matches('input, textarea, select, [contenteditable]');

function onKeyDown(e: KeyboardEvent): void {
  if (typt(e)) return;
  const rijdt = inRace(state) && !state.pauze && raceInBeeld();
  const wacht = raceInBeeld() && !!state && !state.raceDone && state.introT > 0;
  if ((rijdt || wacht) && (DRIVE_KEYS.has(e.code) || (wacht && START.includes(e.code))))
    e.preventDefault();
  // A boost that is still held when the result comes doesn't press its first button.
  if (e.repeat && !raceInBeeld() && START.includes(e.code)) e.preventDefault();
  keys.add(e.code);
  if (e.repeat || !state) return;
  if (wacht) {
    if (START.includes(e.code)) skipIntro();
    return;
  }
  if (e.code === 'Escape' || e.code === 'KeyP') {
    if (inRace(state)) togglePauze();
  } else if (rijdt && !e.ctrlKey) {
    if (BOOST.includes(e.code)) state.boost.vraag = true;
    else if (e.code === 'KeyC') toggleCamera();
  }
}

function onKeyUp(e: KeyboardEvent): void {
  keys.delete(e.code);
  if (!typt(e) && raceInBeeld() && inRace(state) && DRIVE_KEYS.has(e.code)) e.preventDefault();
}

/** A finger or the mouse on the race display: first its buttons, then the controls. */
function onPointerDown(e: PointerEvent): void {
  const hud = pagina?.hud;
  if (!hud || !state) return;
  e.preventDefault();
  const { left, top, width, height } = hud.getBoundingClientRect();
  const x = e.clientX - left;
  const y = e.clientY - top;
  const race = state;
  if (race.introT > 0) {
    if (inZone(startKnopZone(width, height), x, y)) skipIntro();
    return;
  }
  if (inRace(race) && !race.pauze) {
    if (inZone(camButtonZone(width), x, y)) {
      toggleCamera();
      return;
    }
    if (inZone(pauzeKnopZone(width), x, y)) {
      togglePauze();
      return;
    }
  }
  if (vingerNeer(e.pointerId, x, y, width, height)) race.boost.vraag = true;
}

function onPointerMove(e: PointerEvent): void {
  const hud = pagina?.hud;
  if (!hud) return;
  const { left, top } = hud.getBoundingClientRect();
  if (vingerSchuift(e.pointerId, e.clientX - left, e.clientY - top)) e.preventDefault();
}

/** Listens to every device; once, when the page is ready. */
export function startInvoer(): void {
  document.addEventListener('keydown', onKeyDown);
  document.addEventListener('keyup', onKeyUp);
  window.addEventListener('blur', () => {
    laatLos();
    if (state && state.countdown <= 0) pauzeer();
  });
  document.addEventListener('visibilitychange', () => {
    if (document.hidden) pauzeer();
  });
  const hud = pagina?.hud;
  if (!hud) return;
  hud.addEventListener('pointerdown', onPointerDown);
  hud.addEventListener('pointermove', onPointerMove);
  for (const soort of ['pointerup', 'pointercancel', 'pointerleave'] as const)
    hud.addEventListener(soort, (e) => vingerOp(e.pointerId));
}
