/** Reads a game controller in the platform's standard layout. */

export interface PadStand {
  /** -1..1 */
  steer: number;
  /** how far each button is down, 0..1 */
  buttons: number[];
}

const DODE_ZONE = 0.14;
const KROMME = 1.4;

/** Stick deflection to steering: nothing around the middle, fine first, all at the end. */
export function stickNaarStuur(a: number): number {
  const uit = Math.abs(a);
  return uit < DODE_ZONE ? 0 : Math.sign(a) * ((uit - DODE_ZONE) / (1 - DODE_ZONE)) ** KROMME;
}

const stand: PadStand = { steer: 0, buttons: [] };

/** The first connected controller, or null. The record is the same one every time. */
export function leesGamepad(): PadStand | null {
  let pads: readonly (Gamepad | null)[] = [];
  try {
    pads = navigator.getGamepads?.() ?? [];
  } catch {
    return null;
  }
  for (const pad of pads) {
    if (!pad?.connected) continue;
    stand.steer = stickNaarStuur(pad.axes[0] ?? 0);
    stand.buttons.length = pad.buttons.length;
    for (let nr = 0; nr < pad.buttons.length; nr++) stand.buttons[nr] = pad.buttons[nr].value;
    return stand;
  }
  return null;
}
