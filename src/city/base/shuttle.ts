/** What goes up and down a stretch for ever, keeps to its side of it, and turns round at both ends. */
export interface Shuttle {
  /** to the left of the stretch, as one looks along it (m) */
  aside: number;
  /** along the stretch (m) */
  ahead: number;
  /** its heading, from that of the stretch (rad) */
  turn: number;
}

/** Brings it as far as it has come since it set out (m), on a stretch so long and so far from its middle (m). */
export function goToAndFro(at: Shuttle, way: number, long: number, off: number): void {
  const half = long + Math.PI * off;
  const now = way % (2 * half);
  const back = now >= half;
  const s = back ? now - half : now;
  const round = Math.max(0, s - long) / off;
  const ahead = Math.min(s, long) + off * Math.sin(round);
  at.aside = (back ? 1 : -1) * off * Math.cos(round);
  at.ahead = back ? long - ahead : ahead;
  at.turn = round + (back ? Math.PI : 0);
}
