/** Cuts the windows out of a body. */
import { clamp, type Vec3 } from '../../core/base/math';
import type { BodySurface } from './bodygen';
import { type Cut, repaint, type SkinPoint } from './skin';

/** A line in the side view, from its foot to its top: z, y. */
type SideLine = readonly [voet: readonly [number, number], top: readonly [number, number]];

/** The windows of a closed car, in metres in the side view. */
export interface WindowLayout {
  /** upper and lower edge of windscreen and rear window in the middle of the car (z) */
  voor: readonly [boven: number, onder: number];
  achter: readonly [boven: number, onder: number];
  /** middle lines of the front and the rearmost pillar */
  frontPillar: SideLine;
  rearPillar: SideLine;
  /** width of those two */
  stijl?: readonly [a: number, c: number];
  /** pillars between the side windows: foot, top and width (z) */
  between?: readonly (readonly [voet: number, top: number, breed: number])[];
  /** upper edge of the side windows, as a part of the height of the glasshouse */
  boven?: number;
  /** height of the glass above the foot of the glasshouse */
  onder?: number;
  /** lowest height of the rear window, for an upright tailgate */
  rearY?: number;
  /** half widths of windscreen and rear window where they stand upright */
  windowX?: readonly [voor: number, achter: number];
  glas?: Vec3;
  /** one dome of glass in place of separate windows */
  dome?: boolean;
  /** colour of everything around the side windows, pillars too; paint when absent */
  band?: Vec3;
  /** colour of the pillars between the side windows */
  betweenColour?: Vec3;
}

export const WINDOW: Vec3 = [0.06, 0.08, 0.13];
const RUBBER: Vec3 = [0.025, 0.025, 0.028];
/** Width of the dark edge around the glass (m). */
const GLASS_EDGE = 0.016;

/** Distance behind a line in the side view (m). */
function behindLine([[z0, y0], [z1, y1]]: SideLine): Cut {
  const l = Math.hypot(z1 - z0, y1 - y0);
  return ({ p: [, y, z] }) => ((z1 - z0) * (y - y0) - (y1 - y0) * (z - z0)) / l;
}

/** Cuts the windows out of the glasshouse, each in a thin dark frame. */
export function cutWindows({ def, huid, vorm }: BodySurface, r: WindowLayout): void {
  const [wa, wc] = r.stijl ?? [0.07, 0.1];
  const frontA = behindLine(r.frontPillar);
  const a: Cut = (q) => -frontA(q);
  const c = behindLine(r.rearPillar);
  const ball = def.bol ?? 0.35;
  /** Height in the glasshouse, 0..1. */
  const h = (q: SkinPoint): number =>
    q.s <= 0 ? q.s : Math.sin((clamp(q.s, 0, 1) * Math.PI) / 2) ** (2 / def.nCab);
  const midZ = (r.voor[0] + r.achter[0]) / 2;
  const height = vorm.dak(midZ) - vorm.gordel(midZ) - def.dek;
  const top = r.boven ?? 0.7;
  const foot = (r.onder ?? 0.03) / height;
  const flat = (z: number, side: number): Cut => {
    return ({ p }) => side * (p[2] - z + ball * sideZ(z) * p[0] * p[0]);
  };
  const sideZ = (z: number): number => (z > midZ ? 1 : -1);

  const [frontX, rearX] = r.windowX ?? [9, 9];
  const windscreen = (d: number): Cut[] => [
    (q) => q.s - 0.001,
    (q) => frontX - q.p[0] - d,
    (q) => a(q) - wa / 2 - d,
    (q) => flat(r.voor[0], 1)(q) - d,
    (q) => flat(r.voor[1], -1)(q) - d,
  ];
  const rearWindow = (d: number): Cut[] => [
    (q) => q.s - 0.001,
    (q) => rearX - q.p[0] - d,
    (q) => c(q) - wc / 2 - d,
    (q) => flat(r.achter[0], -1)(q) - d,
    (q) => (r.rearY ? q.p[1] - r.rearY : flat(r.achter[1], 1)(q)) - d,
  ];
  const sideWindow = (d: number): Cut[] => [
    (q) => (h(q) - foot) * height - d,
    (q) => (top - h(q)) * height - d,
    (q) => -a(q) - wa / 2 - d,
    (q) => -c(q) - wc / 2 - d,
  ];
  const glass = r.glas ?? WINDOW;
  if (r.band) {
    const strip: Cut[] = [
      (q) => (h(q) - foot) * height + GLASS_EDGE,
      (q) => (top - h(q)) * height + GLASS_EDGE,
      (q) => -c(q) - wc / 2,
      flat(r.voor[1], -1),
    ];
    repaint(huid, strip, 'trim', r.band);
  }
  if (r.dome) {
    const dome = (d: number): Cut[] => [
      (q) => (h(q) - foot) * height - d,
      (q) => flat(r.voor[1], -1)(q) - d,
      (q) => flat(r.achter[1], 1)(q) - d,
    ];
    repaint(huid, dome(0), 'trim', RUBBER);
    repaint(huid, dome(GLASS_EDGE), 'glas', glass, ['trim']);
    return;
  }
  for (const pane of [windscreen, rearWindow, sideWindow]) {
    repaint(huid, pane(0), 'trim', RUBBER, ['lak', 'trim']);
    repaint(huid, pane(GLASS_EDGE), 'glas', glass, ['trim']);
  }
  for (const [z0, z1, width] of r.between ?? []) {
    const y0 = vorm.gordel(z0);
    const line = behindLine([
      [z0, y0],
      [z1, y0 + height],
    ]);
    const cuts: Cut[] = [
      (q) => line(q) + width / 2,
      (q) => width / 2 - line(q),
      ...sideWindow(GLASS_EDGE),
    ];
    repaint(huid, cuts, 'trim', r.betweenColour ?? RUBBER, ['glas']);
  }
}
