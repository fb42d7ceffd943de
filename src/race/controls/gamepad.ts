/** One reading of a game controller in the platform's standard layout. */
export interface PadStand {
  /** -1..1 */
  steer: number;
  gas: number;
  rem: number;
  boost: boolean;
  /** the A button and the Start button are down */
  a: boolean;
  start: boolean;
}

const DODE_ZONE = 0.14;
const KROMME = 1.4;

/** Stick deflection to steering: nothing around the middle, fine first, all at the end. */
export function stickNaarStuur(a: number): number {
  const uit = Math.abs(a);
  return uit < DODE_ZONE ? 0 : Math.sign(a) * ((uit - DODE_ZONE) / (1 - DODE_ZONE)) ** KROMME;
}

const stand: PadStand = { steer: 0, gas: 0, rem: 0, boost: false, a: false, start: false };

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
    const knop = (nr: number): number => pad.buttons[nr]?.value ?? 0;
    stand.steer = stickNaarStuur(pad.axes[0] ?? 0);
    stand.gas = knop(7);
    stand.rem = knop(6);
    stand.a = knop(0) > 0.5;
    stand.boost = stand.a || knop(2) > 0.5;
    stand.start = knop(9) > 0.5;
    return stand;
  }
  return null;
}
