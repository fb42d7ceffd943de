import { clamp, type Vec3 } from '../../core/math';
import type { Lijf } from './bodygen';
import { type Punt, type Snede, verf } from './skin';

/** A line in the side view, from its foot to its top: z, y. */
type Lijn = readonly [voet: readonly [number, number], top: readonly [number, number]];

/** The windows of a closed car, in metres in the side view. */
export interface Ruiten {
  /** upper and lower edge of windscreen and rear window in the middle of the car (z) */
  voor: readonly [boven: number, onder: number];
  achter: readonly [boven: number, onder: number];
  /** middle lines of the front and the rearmost pillar */
  aStijl: Lijn;
  cStijl: Lijn;
  /** width of those two */
  stijl?: readonly [a: number, c: number];
  /** pillars between the side windows: foot, top and width (z) */
  tussen?: readonly (readonly [voet: number, top: number, breed: number])[];
  /** upper edge of the side windows, as a part of the height of the glasshouse */
  boven?: number;
  /** height of the glass above the foot of the glasshouse */
  onder?: number;
  /** lowest height of the rear window, for an upright tailgate */
  achterY?: number;
  /** half widths of windscreen and rear window where they stand upright */
  ruitX?: readonly [voor: number, achter: number];
  glas?: Vec3;
  /** one dome of glass in place of separate windows */
  koepel?: boolean;
  /** colour of everything around the side windows, pillars too; paint when absent */
  band?: Vec3;
  /** colour of the pillars between the side windows */
  tussenKleur?: Vec3;
}

export const GLAS: Vec3 = [0.06, 0.08, 0.13];
const RUBBER: Vec3 = [0.025, 0.025, 0.028];
/** Width of the dark edge around the glass (m). */
const KANT = 0.016;

/** Distance behind a line in the side view (m). */
function achterLijn([[z0, y0], [z1, y1]]: Lijn): Snede {
  const l = Math.hypot(z1 - z0, y1 - y0);
  return ({ p: [, y, z] }) => ((z1 - z0) * (y - y0) - (y1 - y0) * (z - z0)) / l;
}

/** Cuts the windows out of the glasshouse, each in a thin dark frame. */
export function ruiten({ def, huid, vorm }: Lijf, r: Ruiten): void {
  const [wa, wc] = r.stijl ?? [0.07, 0.1];
  const voorA = achterLijn(r.aStijl);
  const a: Snede = (q) => -voorA(q);
  const c = achterLijn(r.cStijl);
  const bol = def.bol ?? 0.35;
  /** Height in the glasshouse, 0..1. */
  const h = (q: Punt): number =>
    q.s <= 0 ? q.s : Math.sin((clamp(q.s, 0, 1) * Math.PI) / 2) ** (2 / def.nCab);
  const midZ = (r.voor[0] + r.achter[0]) / 2;
  const hoog = vorm.dak(midZ) - vorm.gordel(midZ) - def.dek;
  const top = r.boven ?? 0.7;
  const voet = (r.onder ?? 0.03) / hoog;
  const plat = (z: number, kant: number): Snede => {
    return ({ p }) => kant * (p[2] - z + bol * kantZ(z) * p[0] * p[0]);
  };
  const kantZ = (z: number): number => (z > midZ ? 1 : -1);

  const [voorX, achterX] = r.ruitX ?? [9, 9];
  const voorruit = (d: number): Snede[] => [
    (q) => q.s - 0.001,
    (q) => voorX - q.p[0] - d,
    (q) => a(q) - wa / 2 - d,
    (q) => plat(r.voor[0], 1)(q) - d,
    (q) => plat(r.voor[1], -1)(q) - d,
  ];
  const achterruit = (d: number): Snede[] => [
    (q) => q.s - 0.001,
    (q) => achterX - q.p[0] - d,
    (q) => c(q) - wc / 2 - d,
    (q) => plat(r.achter[0], -1)(q) - d,
    (q) => (r.achterY ? q.p[1] - r.achterY : plat(r.achter[1], 1)(q)) - d,
  ];
  const zijruit = (d: number): Snede[] => [
    (q) => (h(q) - voet) * hoog - d,
    (q) => (top - h(q)) * hoog - d,
    (q) => -a(q) - wa / 2 - d,
    (q) => -c(q) - wc / 2 - d,
  ];
  const glas = r.glas ?? GLAS;
  if (r.band) {
    const band: Snede[] = [
      (q) => (h(q) - voet) * hoog + KANT,
      (q) => (top - h(q)) * hoog + KANT,
      (q) => -c(q) - wc / 2,
      plat(r.voor[1], -1),
    ];
    verf(huid, band, 'trim', r.band);
  }
  if (r.koepel) {
    const koepel = (d: number): Snede[] => [
      (q) => (h(q) - voet) * hoog - d,
      (q) => plat(r.voor[1], -1)(q) - d,
      (q) => plat(r.achter[1], 1)(q) - d,
    ];
    verf(huid, koepel(0), 'trim', RUBBER);
    verf(huid, koepel(KANT), 'glas', glas, ['trim']);
    return;
  }
  for (const ruit of [voorruit, achterruit, zijruit]) {
    verf(huid, ruit(0), 'trim', RUBBER, ['lak', 'trim']);
    verf(huid, ruit(KANT), 'glas', glas, ['trim']);
  }
  for (const [z0, z1, breed] of r.tussen ?? []) {
    const y0 = vorm.gordel(z0);
    const lijn = achterLijn([
      [z0, y0],
      [z1, y0 + hoog],
    ]);
    const sneden: Snede[] = [
      (q) => lijn(q) + breed / 2,
      (q) => breed / 2 - lijn(q),
      ...zijruit(KANT),
    ];
    verf(huid, sneden, 'trim', r.tussenKleur ?? RUBBER, ['glas']);
  }
}
