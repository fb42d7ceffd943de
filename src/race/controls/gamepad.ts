/** Reads a game controller in the platform's standard layout. */

export interface PadReading {
  /** -1..1 */
  steer: number;
  /** how far each button is down, 0..1 */
  buttons: number[];
}

const DEAD_ZONE = 0.14;
const STICK_CURVE = 1.4;

/** Stick deflection to steering: nothing around the middle, fine first, all at the end. */
function stickToSteer(a: number): number {
  const out = Math.abs(a);
  return out < DEAD_ZONE ? 0 : Math.sign(a) * ((out - DEAD_ZONE) / (1 - DEAD_ZONE)) ** STICK_CURVE;
}

const stand: PadReading = { steer: 0, buttons: [] };

/** The first connected controller, or null. The record is the same one every time. */
export function leesGamepad(): PadReading | null {
  let pads: readonly (Gamepad | null)[] = [];
  try {
    pads = navigator.getGamepads?.() ?? [];
  } catch {
    return null;
  }
  for (const pad of pads) {
    if (!pad?.connected) continue;
    stand.steer = stickToSteer(pad.axes[0] ?? 0);
    stand.buttons.length = pad.buttons.length;
    for (let nr = 0; nr < pad.buttons.length; nr++) stand.buttons[nr] = pad.buttons[nr].value;
    return stand;
  }
  return null;
}
