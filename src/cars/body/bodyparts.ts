/** What bodies have in common: lamps, mirrors, handles, sills, wings and exhausts. */
import { mulc, type Vec3 } from '../../core/base/math';
import { bol, doos, type MeshData } from '../../core/shapes/mesh';
import { type BodyDef, type BodySurface, type CarMeshData, cutWheelArches, lijf } from './bodygen';
import { buis, face, type LoftSection, loft, prisma, type SidePoint } from './primitives';
import {
  type BodyOutline,
  circle,
  drawBand,
  insideCuts,
  repaint,
  roundedOutline,
  type SkinMaterial,
  type SkinPoint,
  sinkRegion,
  takeOut,
  toMesh,
  type ViewSide,
} from './skin';

/** How a body is built: without the parts that the player replaced in the workshop, and how finely. */
export interface CarOptions {
  geenVleugel?: boolean;
  geenUitlaat?: boolean;
  /** without the blade below the nose, and without sills */
  geenLip?: boolean;
  geenSkirts?: boolean;
  /** without the disc for a start number */
  plainDoors?: boolean;
  /** fewer faces, for cars that are only seen from some metres away */
  coarse?: boolean;
}

/** One car while it is being built. */
export interface CarBuild {
  m: CarMeshData;
  /** paint and accent */
  body: Vec3;
  acc: Vec3;
  options: CarOptions;
}

/** A closed car: a skin in which things can be cut, and the solid parts around it. */
export interface ClosedCar extends CarBuild, BodySurface {}

/**
 * Fixed colours. Whoever repaints a body tells glass, carbon and grille apart by these very values:
 * lamp covers are glass too.
 */
export const CARBON: Vec3 = [0.07, 0.075, 0.09];
export const CARBON2: Vec3 = [0.12, 0.125, 0.145];
export const DEEP_BLACK: Vec3 = [0.025, 0.025, 0.028];
export const CHROME: Vec3 = [0.86, 0.87, 0.9];
export const GRILLE: Vec3 = [0.021, 0.021, 0.021];
export const LAMP_GLASS: Vec3 = [0.03, 0.035, 0.06];
export const WHITE: Vec3 = [2.2, 2.2, 2.1];
export const RED: Vec3 = [1.7, 0.07, 0.05];
export const AMBER: Vec3 = [2, 0.8, 0.1];

/** The sides of a car, as a factor for x. */
export const SIDES = [-1, 1] as const;

/** What a part that follows a body's surface asks of it. */
export type OnBody = Pick<ClosedCar, 'm' | 'vorm' | 'options'>;

/** Starts a closed car: its skin with the wheel arches cut out and the underside darkened. */
export function beginCar(b: CarBuild, def: BodyDef): ClosedCar {
  const c = { ...b, ...lijf(def, b.body, b.options.coarse) };
  c.m.vorm = c.vorm;
  cutWheelArches(c);
  repaint(c.huid, [(q) => -0.8 - q.n[1]], 'trim', DEEP_BLACK);
  return c;
}

/** Puts the skin into the mesh once everything has been cut. */
export const klaar = (c: ClosedCar): void => toMesh(c.m, c.huid);

const INWARD: Record<ViewSide, Vec3> = {
  voor: [0, 0, -1],
  achter: [0, 0, 1],
  zij: [-1, 0, 0],
  boven: [0, -1, 0],
};

export interface PatchOptions {
  stof?: SkinMaterial;
  kleur: Vec3;
  /** sunk into the body (m) */
  diep?: number;
  wand?: Vec3;
  /** frame around it: colour and width */
  rand?: Vec3;
  randDik?: number;
  /** corners rounded over this distance */
  rond?: number;
  /** materials in which it may lie */
  op?: readonly SkinMaterial[];
}

/** A region of the skin within a convex outline: a lamp, a grille, a vent, a panel. */
export function patch(c: ClosedCar, view: ViewSide, outline: BodyOutline, v: PatchOptions): void {
  const lines = v.rond ? roundedOutline(outline, v.rond) : outline;
  if (v.rand) repaint(c.huid, insideCuts(view, lines, v.randDik ?? 0.012), 'trim', v.rand, v.op);
  const region = takeOut(c.huid, insideCuts(view, lines), v.rand ? ['trim'] : v.op);
  const material = v.stof ?? 'trim';
  if (v.diep) {
    const inward = mulc(INWARD[view], v.diep);
    sinkRegion(c.huid, region, () => inward, material, v.kleur, v.wand ?? v.rand ?? DEEP_BLACK);
  } else {
    for (const face of region) c.huid.push({ ...face, stof: material, kleur: v.kleur });
  }
}

/** Gap between two panels. */
export const naad = (c: ClosedCar, view: ViewSide, points: BodyOutline, width = 0.008): void =>
  drawBand(c.huid, view, points, width, 'trim', [0.012, 0.012, 0.014]);

/**
 * Shut line of the bonnet: ahead of the windscreen, whose foot stands at that z, and along both sides
 * to `front`.
 */
export const bonnet = (c: ClosedCar, foot: number, half: number, front: number): void =>
  naad(c, 'boven', [
    [-0.1, foot + 0.14],
    [0.6 * half, foot + 0.12],
    [half, foot + 0.04],
    [0.94 * half, front],
  ]);

/** Slats in the bonnet that let hot air out, on both sides of the middle. */
export function louvres(
  c: ClosedCar,
  [x0, x1]: readonly [number, number],
  z: number,
  slats: number,
): void {
  for (let i = 0; i < slats; i++) {
    const ahead = z + 0.065 * i;
    const slat: BodyOutline = [
      [x0, ahead],
      [x1, ahead - 0.02],
      [x1, ahead + 0.01],
      [x0, ahead + 0.03],
    ];
    patch(c, 'boven', slat, { kleur: DEEP_BLACK, diep: 0.02 });
  }
}

/** Line of light in a lamp, or a strip of trim in paint. */
export const trimStrip = (
  c: ClosedCar,
  view: ViewSide,
  points: BodyOutline,
  width: number,
  colour: Vec3,
  op: readonly SkinMaterial[] = ['trim', 'glas'],
): void => drawBand(c.huid, view, points, width, 'licht', colour, op);

/** A box given on the +x side, on both sides. */
export function sideBoxes(
  b: CarBuild,
  x: readonly [number, number],
  y: readonly [number, number],
  z: readonly [number, number],
  colour: Vec3,
): void {
  doos(b.m, x[0], y[0], z[0], x[1], y[1], z[1], colour);
  doos(b.m, -x[1], y[0], z[0], -x[0], y[1], z[1], colour);
}

/** Door mirrors on arms that stand on the body at (x, z); their glass looks back. */
export function mirrors(
  c: ClosedCar,
  [x, z]: readonly [number, number],
  out: number,
  height: number,
  colour: Vec3,
): void {
  const y = c.vorm.bovenY(x, z);
  const my = y + height;
  for (const s of SIDES) {
    const arm: Vec3[] = [
      [s * (x - 0.01), y - 0.02, z],
      [s * (x + out * 0.4), y + height * 0.55, z],
      [s * (x + out - 0.03), my - 0.02, z - 0.01],
    ];
    buis(c.m, arm, 0.015, 6, DEEP_BLACK);
    const hood = (dz: number, w: number, h: number): LoftSection => {
      return { z: z + dz, cx: s * (x + out), cy: my, w, h, n: 2.7 };
    };
    const sections = [
      hood(-0.06, 0.096, 0.054),
      hood(-0.035, 0.104, 0.061),
      hood(0.01, 0.098, 0.055),
    ];
    sections.push(hood(0.045, 0.074, 0.038), hood(0.06, 0.04, 0.018));
    loft(c.m, sections, 20, () => colour, CHROME, colour);
  }
}

/** Trim around the wheel arches: a rim, and a flat band of the given width in the flank. */
export function archTrims(c: ClosedCar, colour: Vec3, thickness = 0.012, hoop = 0): void {
  for (const w of c.def.wielen) {
    if (hoop) {
      const ring = ({ p: [, y, z] }: SkinPoint): number =>
        w.r + hoop - Math.hypot(y - w.y, z - w.z);
      repaint(c.huid, [ring, (q) => -1 - q.s, (q) => q.p[0] - w.x + 0.2], 'trim', colour);
    }
    const points: Vec3[] = [];
    for (let i = 0; i <= 32; i++) {
      const a = (-0.16 + (i / 32) * 1.32) * Math.PI;
      const z = w.z + w.r * Math.cos(a);
      const y = w.y + w.r * Math.sin(a);
      const x = c.vorm.zijX(y, z);
      if (x > w.x - 0.2) points.push([x, y, z]);
    }
    for (const s of SIDES) {
      buis(
        c.m,
        points.map(([x, y, z]): Vec3 => [s * x, y, z]),
        thickness,
        6,
        colour,
      );
    }
  }
}

/** Handle in a door: a bar over a dark hollow. */
export function handle(c: ClosedCar, z: number, y: number, colour: Vec3 = DEEP_BLACK): void {
  const outline: BodyOutline = [
    [z - 0.05, y - 0.018],
    [z + 0.05, y - 0.018],
    [z + 0.05, y + 0.012],
    [z - 0.05, y + 0.012],
  ];
  patch(c, 'zij', outline, { kleur: DEEP_BLACK, rond: 0.012, diep: 0.012 });
  for (const s of SIDES) {
    const bar = [-0.085, -0.06, 0, 0.06, 0.085].map((dz, i): Vec3 => {
      const out = i === 0 || i === 4 ? -0.004 : 0.012;
      return [s * (c.vorm.zijX(y, z + dz) + out), y, z + dz];
    });
    buis(c.m, bar, 0.0095, 8, colour);
  }
}

/** Round lamp in the skin with a rim; a sunk bowl with a bright lens. */
export function roundLamp(
  c: ClosedCar,
  view: ViewSide,
  x: number,
  y: number,
  r: number,
  light: Vec3,
  rand: Vec3,
): void {
  patch(c, view, circle(x, y, r), { kleur: LAMP_GLASS, rand, randDik: 0.2 * r, diep: 0.012 });
  patch(c, view, circle(x, y, 0.66 * r), { stof: 'licht', kleur: light, op: ['trim'] });
}

/** Sill that closes the gap between the wheels, from the underside outward; its ends may run out. */
export function sills(
  c: OnBody & { def: Pick<BodyDef, 'wielen'> },
  y0: number,
  y1: number,
  out: number,
  colour: Vec3,
  runsOut = false,
): void {
  if (c.options.geenSkirts) return;
  const [front, behind] = [c.def.wielen[0], c.def.wielen[c.def.wielen.length - 1]];
  const z1 = front.z - front.r - 0.01;
  const z0 = behind.z + behind.r + 0.01;
  const n = 16;
  const edge = (i: number): { x: number; flank: number; low: number; z: number } => {
    const z = z0 + ((z1 - z0) * i) / n;
    const flank = c.vorm.zijX(y1 + 0.03, z);
    const whole = runsOut ? Math.min(1, (0.3 + Math.min(i, n - i)) / 3) : 1;
    return { x: flank + out * whole, flank, low: y1 - (y1 - y0) * whole, z };
  };
  for (const s of SIDES) {
    for (let i = 0; i < n; i++) {
      const [p, q] = [edge(i), edge(i + 1)];
      const innerX = 0.6;
      const ref: Vec3 = [s * innerX, (y0 + y1) / 2, (p.z + q.z) / 2];
      const plane = (
        ax: number,
        ay: number,
        bx: number,
        by: number,
        cx: number,
        cy: number,
        dx: number,
        dy: number,
        k: Vec3,
      ) =>
        face(
          c.m,
          [s * ax, ay, p.z],
          [s * bx, by, q.z],
          [s * cx, cy, q.z],
          [s * dx, dy, p.z],
          k,
          ref,
        );
      plane(p.x, p.low, q.x, q.low, q.x, y1, p.x, y1, colour);
      plane(p.x, y1, q.x, y1, q.flank - 0.02, y1 + 0.025, p.flank - 0.02, y1 + 0.025, colour);
      plane(innerX, p.low, innerX, q.low, q.x, q.low, p.x, p.low, mulc(colour, 0.6));
    }
    for (const { x, low, z } of [edge(0), edge(n)]) {
      const ref: Vec3 = [s * x, low, 0];
      face(c.m, [s * 0.6, low, z], [s * x, low, z], [s * x, y1, z], [s * 0.6, y1, z], colour, ref);
    }
  }
}

/** Thin blade under the nose that follows its outline and stands out by `out`. */
export function splitter(
  c: OnBody,
  y0: number,
  y1: number,
  out: number,
  maxX: number,
  rearZ: number,
  colour: Vec3,
): void {
  if (c.options.geenLip) return;
  const steps = 32;
  const edge = (i: number): { x: number; z: number } => {
    const x = -maxX + (2 * maxX * i) / steps;
    const t = Math.abs(x) / maxX;
    const nose = c.vorm.voorZ(0.97 * Math.abs(x), y1 + 0.08) + out * (1 - 0.6 * t * t);
    return { x, z: Math.max(rearZ + 0.05, nose) };
  };
  const middle: Vec3 = [0, (y0 + y1) / 2, rearZ];
  for (let i = 0; i < steps; i++) {
    const p = edge(i);
    const q = edge(i + 1);
    const plate = (y: number, k: Vec3) =>
      face(c.m, [p.x, y, rearZ], [q.x, y, rearZ], [q.x, y, q.z], [p.x, y, p.z], k, middle);
    plate(y1, colour);
    plate(y0, mulc(colour, 0.7));
    face(c.m, [p.x, y0, p.z], [q.x, y0, q.z], [q.x, y1, q.z], [p.x, y1, p.z], colour, middle);
  }
  for (const { x, z } of [edge(0), edge(steps)]) {
    face(c.m, [x, y0, rearZ], [x, y0, z], [x, y1, z], [x, y1, rearZ], colour, middle);
  }
}

/** How far a fin stands out at its two ends (m), how steeply it rises, and its thickness (m). */
const FIN = { ahead: 0.08, behind: 0.13, rise: 0.25, thick: 0.012, pieces: 3 };

/** Fin at one corner of the nose that follows a flank, which stands at x there. */
export function canard(
  m: MeshData,
  flank: (z: number) => number,
  s: number,
  y: number,
  [behind, ahead]: readonly [number, number],
  colour: Vec3,
): void {
  const edge = (i: number): { root: Vec3; tip: Vec3 } => {
    const t = i / FIN.pieces;
    const z = ahead + (behind - ahead) * t;
    const [x, h] = [flank(z), y + FIN.rise * (ahead - z)];
    const out = FIN.ahead + (FIN.behind - FIN.ahead) * t;
    return { root: [s * (x - 0.02), h, z], tip: [s * (x + out), h, z - 0.04 * (1 - t)] };
  };
  const over = ([x, h, z]: Vec3): Vec3 => [x, h + FIN.thick, z];
  const rim = (a: Vec3, b: Vec3, ref: Vec3) => face(m, a, b, over(b), over(a), colour, ref);
  for (let i = 0; i < FIN.pieces; i++) {
    const [p, q] = [edge(i), edge(i + 1)];
    const [x, h, z] = q.root;
    face(m, p.root, p.tip, q.tip, q.root, colour, [x, h + 1, z]);
    face(m, over(p.root), over(p.tip), over(q.tip), over(q.root), colour, [x, h - 1, z]);
    rim(p.tip, q.tip, q.root);
  }
  const [first, last] = [edge(0), edge(FIN.pieces)];
  rim(first.root, first.tip, last.root);
  rim(last.root, last.tip, first.root);
}

/** Two fins at each corner of the nose. */
export function canards(c: ClosedCar, y: number, z: number, colour: Vec3): void {
  if (c.options.geenLip) return;
  for (const s of SIDES) {
    for (const height of [y, y + 0.11]) {
      canard(c.m, (at) => c.vorm.zijX(height, at), s, height, [z - 0.14, z + 0.1], colour);
    }
  }
}

/** Sloping plate under the tail with upright fins. */
export function diffuser(
  b: CarBuild,
  z: readonly [voor: number, achter: number],
  y: readonly [laag: number, hoog: number],
  half: number,
  fins: readonly number[],
  colour: Vec3,
): void {
  const plate: SidePoint[] = [
    [z[0], y[0]],
    [z[0], y[0] + 0.05],
    [z[1], y[1] + 0.03],
    [z[1] - 0.02, y[1] - 0.03],
  ];
  prisma(b.m, plate, -half, half, colour);
  if (b.m.vorm) b.m.vorm.diffuserZ = z[1] - 0.02;
  for (const x of fins) {
    const vin: SidePoint[] = [
      [z[0] - 0.05, y[0] + 0.01],
      [z[1] - 0.02, y[1] - 0.01],
      [z[1] - 0.02, y[0] + 0.01],
    ];
    for (const s of x === 0 ? [1] : SIDES) prisma(b.m, vin, s * x - 0.011, s * x + 0.011, colour);
  }
}

/** Rear wing from its leading edge z0 back to z1, with an end plate on each side. */
export function vleugel(
  b: CarBuild,
  z0: number,
  z1: number,
  y: number,
  span: number,
  colour: Vec3,
  end: Vec3 = colour,
): void {
  if (b.options.geenVleugel) return;
  const blade: SidePoint[] = [
    [z0, y],
    [z0 - 0.04, y + 0.028],
    [z0 - 0.15, y + 0.05],
    [z1, y + 0.03],
    [z1 - 0.02, y - 0.012],
    [z0 - 0.17, y - 0.018],
    [z0 - 0.04, y - 0.012],
  ];
  prisma(b.m, blade, -span, span, colour);
  const plate: SidePoint[] = [
    [z0 + 0.03, y - 0.08],
    [z0 - 0.02, y + 0.1],
    [z1 - 0.04, y + 0.11],
    [z1 - 0.04, y - 0.02],
    [z1 + 0.12, y - 0.12],
  ];
  for (const s of SIDES) prisma(b.m, plate, s * span - 0.012, s * span + 0.012, end);
}

/** Frame, axles and differentials of a car that stands high on its wheels. */
export function chassis(c: ClosedCar, y: number): void {
  const [front, behind] = [c.def.z1 - 0.25, c.def.z0 + 0.25];
  sideBoxes(c, [0.34, 0.46], [y - 0.12, y + 0.04], [behind, front], DEEP_BLACK);
  for (const w of c.def.wielen) {
    const axis: Vec3[] = [
      [-w.x, w.y, w.z],
      [w.x, w.y, w.z],
    ];
    buis(c.m, axis, 0.055, 10, CARBON2);
    bol(c.m, 0.12, w.y, w.z, 0.15, 0.14, 0.15, CARBON2, 14, 8);
  }
  const cardan: Vec3[] = [
    [0.12, c.def.wielen[0].y + 0.05, front - 0.6],
    [0.12, c.def.wielen[0].y + 0.05, behind + 0.6],
  ];
  buis(c.m, cardan, 0.04, 8, CARBON2);
}

/** Wheel that is carried along; it lies against `place` and faces along `axis`. */
export function spareWheel(
  b: CarBuild,
  place: Vec3,
  axis: Vec3,
  r: number,
  thickness: number,
  rim: Vec3,
): void {
  const point = (d: number): Vec3 => [
    place[0] + axis[0] * d,
    place[1] + axis[1] * d,
    place[2] + axis[2] * d,
  ];
  // Rings of the outline: depth, radius, colour of the band up to the next one.
  const profile: readonly (readonly [number, number, Vec3])[] = [
    [0, 0.9 * r, DEEP_BLACK],
    [0.15 * thickness, r, DEEP_BLACK],
    [0.82 * thickness, r, DEEP_BLACK],
    [0.97 * thickness, 0.93 * r, DEEP_BLACK],
    [thickness, 0.8 * r, DEEP_BLACK],
    [0.93 * thickness, 0.6 * r, rim],
    [0.8 * thickness, 0.56 * r, rim],
    [0.86 * thickness, 0.2 * r, rim],
    [0.98 * thickness, 0.17 * r, rim],
    [thickness, 0, rim],
  ];
  const lies = axis[1] !== 0;
  const onRing = (d: number, radius: number, i: number): Vec3 => {
    const a = (i / 32) * 2 * Math.PI;
    const [x, y, z] = point(d);
    const [u, v] = [radius * Math.cos(a), radius * Math.sin(a)];
    return lies ? [x + u, y, z + v] : [x + u, y + v, z];
  };
  const ring = (k: number, i: number): Vec3 => onRing(profile[k][0], profile[k][1], i);
  for (let k = 0; k < profile.length - 1; k++) {
    for (let i = 0; i < 32; i++) {
      const angle: [Vec3, Vec3, Vec3] = [ring(k, i), ring(k, i + 1), ring(k + 1, i + 1)];
      const fourth = k === profile.length - 2 ? null : ring(k + 1, i);
      // The outline runs from the back over the tread to the front: outside lies to its left.
      const [[d0, r0, colour], [d1, r1]] = [profile[k], profile[k + 1]];
      const behind = onRing((d0 + d1) / 2 + (r1 - r0), (r0 + r1) / 2 - (d1 - d0), i + 0.5);
      face(b.m, ...angle, fourth, colour, behind);
    }
  }
}

/**
 * Spoiler along the rear edge of a deck or a roof: it grows out of the surface at z0 and ends at z1,
 * `height` above where it began, lower toward the sides.
 */
export function lip(
  c: OnBody,
  [z0, z1]: readonly [number, number],
  half: number,
  height: number,
  colour: Vec3,
): void {
  if (c.options.geenVleugel) return;
  const n = 20;
  /** Front edge, rear edge above and below, and where the underside begins. */
  const cut = (i: number): [Vec3, Vec3, Vec3, Vec3] => {
    const x = -half + (2 * half * i) / n;
    const t = 1 - (Math.abs(x) / half) ** 6;
    const y = c.vorm.bovenY(x, z0);
    const behind = z1 + 0.06 * (1 - t) + 0.12 * x * x;
    return [
      [x, y - 0.004, z0],
      [x, y + height * t, behind],
      [x, y + height * t - 0.035, behind + 0.01],
      [x, y - 0.04, z0],
    ];
  };
  for (let i = 0; i < n; i++) {
    const [a, b] = [cut(i), cut(i + 1)];
    const middle: Vec3 = [a[0][0], a[0][1], (z0 + z1) / 2];
    face(c.m, a[0], b[0], b[1], a[1], colour, [middle[0], middle[1] - 0.5, middle[2]]);
    face(c.m, a[1], b[1], b[2], a[2], mulc(colour, 0.8), middle);
    face(c.m, a[2], b[2], b[3], a[3], mulc(colour, 0.7), [middle[0], middle[1] + 0.5, middle[2]]);
  }
  for (const i of [0, n]) face(c.m, ...cut(i), mulc(colour, 0.8), [0, c.vorm.bovenY(0, z0), z0]);
}

/** Exhaust tip that points backward. */
export function uitlaat(
  b: Pick<CarBuild, 'm' | 'options'>,
  x: number,
  y: number,
  z: number,
  r: number,
  colour: Vec3 = [0.62, 0.6, 0.58],
): void {
  if (b.options.geenUitlaat) return;
  if (b.m.vorm) (b.m.vorm.pijpen ??= []).push([x, y, z]);
  const soot: Vec3 = [0.015, 0.015, 0.015];
  const wall = 0.84 * r;
  const sides = b.options.coarse ? 12 : 18;
  const point = (i: number, radius: number, dz: number): Vec3 => {
    const a = (i / sides) * 2 * Math.PI;
    return [x + radius * Math.cos(a), y + radius * Math.sin(a), z + dz];
  };
  for (let i = 0; i < sides; i++) {
    /** A band of the pipe between two rings; it looks away from `ref`. */
    const hoop = (r0: number, z0: number, r1: number, z1: number, k: Vec3, ref: Vec3) =>
      face(
        b.m,
        point(i, r0, z0),
        point(i + 1, r0, z0),
        point(i + 1, r1, z1),
        point(i, r1, z1),
        k,
        ref,
      );
    hoop(r, 0.2, r, -0.03, colour, [x, y, z]);
    hoop(r, -0.03, wall, -0.03, colour, [x, y, z]);
    hoop(wall, -0.03, wall, 0.02, soot, point(i + 0.5, 2 * r, 0));
    face(b.m, point(i, wall, 0.02), point(i + 1, wall, 0.02), [x, y, z + 0.02], null, soot, [
      x,
      y,
      0,
    ]);
  }
}

/** Thin ring that faces forward. */
export function ringBuis(
  b: CarBuild,
  cx: number,
  cy: number,
  cz: number,
  r: number,
  colour: Vec3,
  thickness = 0.01,
): void {
  const points = Array.from({ length: 25 }, (_, i): Vec3 => {
    const a = (i / 24) * 2 * Math.PI;
    return [cx + r * Math.cos(a), cy + r * Math.sin(a), cz];
  });
  buis(b.m, points, thickness, 6, colour);
}
