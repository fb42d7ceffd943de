/** The bodykits of the garage: bumper, skirts, spoiler and exhausts, built on a body's own shape. */
import * as THREE from 'three';
import { clamp, hex2rgb3, type Vec3 } from '../../core/base/math';
import type { CosmeticChoice } from '../../core/base/settings';
import { geometry } from '../../core/shapes/geometry';
import { doos, leegMesh, turnOutward } from '../../core/shapes/mesh';
import { chosenInstead, gekozen } from '../base/look';
import type { CarShape } from '../body/bodygen';
import {
  CARBON,
  CHROME,
  canard,
  GRILLE,
  lip,
  type OnBody,
  SIDES,
  sills,
  splitter,
  uitlaat,
} from '../body/bodyparts';
import { buis, face, prisma, type SidePoint, wingBlade } from '../body/primitives';
import type { PaintMaterial } from '../paint/paint';
import { herkleurLak, KEY_COLOUR, voegLakMaskerToe } from '../paint/paintmask';
import { carWheelMounts } from '../wheels/mounts';

/** The categories that only cars with a kit can wear. */
const KIT_CATS = ['voorbumper', 'sideskirts', 'spoiler', 'uitlaat', 'kitKleur'];

export const withoutKit = (cos: CosmeticChoice): CosmeticChoice =>
  Object.fromEntries(Object.entries(cos).filter(([cat]) => !KIT_CATS.includes(cat)));

/** The kit part that is worn in a category; nothing for the factory's own, or one that there isn't. */
export function kitPart(cos: CosmeticChoice, cat: string): string | undefined {
  const kind = chosenInstead(cos, cat);
  return kind && gekozen(cos, cat)?.id === kind ? kind : undefined;
}

/** The colour that is replaced: by the car's paint, or by the kit's own colour. */
const KEY = hex2rgb3(KEY_COLOUR);

/** A kit part while it is built. What it is painted with is told apart by the mesh it lies in. */
interface Kit {
  shape: CarShape;
  /** in the car's paint, and in the colour of the kit */
  paint: OnBody;
  trim: OnBody;
  trimColour: Vec3;
  surface: Surface;
  hubs: { front: number; rear: number };
  /** where its exhausts end */
  pipes: Vec3[];
}

/** Where a body really is; null where it has no surface. */
interface Surface {
  side(y: number, z: number): number | null;
  top(x: number, z: number): number | null;
  front(x: number, y: number): number | null;
  rear(x: number, y: number): number | null;
}

/** Far outside every car (m): what a shape answers there, it answers wherever there is nothing. */
const OUTSIDE = 9;

function surfaceOf(shape: CarShape): Surface {
  const known = (look: (a: number, b: number) => number, a: number, b: number) => {
    const nothing = look(a, b);
    return (p: number, q: number): number | null => {
      const found = look(p, q);
      return found === nothing ? null : found;
    };
  };
  return {
    side: known(shape.zijX, -OUTSIDE, 0),
    top: known(shape.bovenY, OUTSIDE, 0),
    front: known(shape.voorZ, 0, -OUTSIDE),
    rear: known(shape.achterZ, 0, -OUTSIDE),
  };
}

/** The first value from `from` on, in steps, for which there is a surface. */
function firstWith(from: number, to: number, there: (v: number) => number | null): number {
  const step = Math.sign(to - from) * 0.02;
  for (let v = from; (to - v) * step > 0; v += step) if (there(v) !== null) return v;
  return to;
}

/** An outline without its hollows, such as the holes of a grille, and without corners. */
function rounded(outline: readonly number[]): number[] {
  let z = [...outline];
  const pass = (change: (here: number, between: number) => number): void => {
    z = z.map((here, i) =>
      i === 0 || i === z.length - 1 ? here : change(here, (z[i - 1] + z[i + 1]) / 2),
    );
  };
  for (let k = 0; k < 60; k++) pass(Math.max);
  for (let k = 0; k < 6; k++) pass((here, between) => (here + between) / 2);
  return z;
}

/** A bumper ends so far ahead of the wheel's hub that the wheel can turn (m). */
const BEFORE_WHEEL = 0.52;

/** The outline of the nose at a height, over the hollows of a loaded one. */
function noseLine({ surface, hubs }: Kit, y: number, half: number): (x: number) => number {
  const behind = hubs.front + BEFORE_WHEEL;
  const steps = 28;
  const line = rounded(
    Array.from({ length: steps + 1 }, (_, i) => {
      const x = half * Math.abs((2 * i) / steps - 1);
      return Math.max(behind, surface.front(0.95 * x, y) ?? behind);
    }),
  );
  return (x) => {
    const at = clamp((x / half + 1) / 2, 0, 1) * steps;
    const i = Math.min(steps - 1, Math.floor(at));
    return line[i] + (at - i) * (line[i + 1] - line[i]);
  };
}

/** How far the blade of each bumper stands out (m). */
const BLADE_OUT: Readonly<Record<string, number>> = { lip: 0.09, splitter: 0.15, aero: 0.2 };
const BLADE_THICK = 0.03;

/** Length of a bumper's fins (m). */
const FIN_LONG = 0.24;

function bumper(k: Kit, kind: string): void {
  const { surface, trim, trimColour, shape } = k;
  const out = BLADE_OUT[kind];
  // It hangs at the very edge of the nose, however high that is.
  const chin = firstWith(0.14, 0.5, (y) => surface.front(0.3, y));
  const half = clamp(surface.side(chin + 0.15, shape.z1 - 0.5) ?? 0.86, 0.7, 0.96);
  const behind = k.hubs.front + BEFORE_WHEEL;
  const voorZ = noseLine(k, chin + 0.08, half);
  const onNose: OnBody = { ...trim, vorm: { ...shape, voorZ } };
  splitter(onNose, chin - BLADE_THICK + 0.01, chin + 0.01, out, half, behind, trimColour);
  if (kind === 'lip') return;
  for (const s of SIDES) {
    const corner = (surface.front(0.8 * half, chin + 0.1) ?? shape.z1) - 0.02;
    const plate: SidePoint[] = [
      [behind + 0.05, chin],
      [corner + 0.5 * out, chin - 0.01],
      [corner + 0.5 * out, chin + 0.07],
      [corner - 0.1, chin + 0.13],
      [behind + 0.05, chin + 0.05],
    ];
    prisma(trim.m, plate, s * half - 0.008, s * half + 0.008, trimColour);
    for (const height of [chin + 0.14, chin + 0.25]) {
      const flank = (z: number): number => surface.side(height, z) ?? 0;
      // From the wheel to where the flank turns into the nose, or into an opening.
      let ahead = behind;
      while (flank(ahead + 0.02) > Math.max(0.75 * half, flank(ahead) - 0.04)) ahead += 0.02;
      const place = [Math.max(behind, ahead - FIN_LONG), ahead] as const;
      if (ahead > behind) canard(trim.m, flank, s, height, place, trimColour);
    }
  }
  if (kind === 'aero') apron(k, chin, half, voorZ);
}

/** A bumper in the car's paint over the lower nose, with three intakes. */
function apron(
  { paint, hubs }: Kit,
  chin: number,
  half: number,
  noseZ: (x: number) => number,
): void {
  const steps = 28;
  const top = chin + 0.17;
  const across = (i: number): number => half * 0.96 * ((2 * i) / steps - 1);
  const section = (i: number): Vec3[] => {
    const x = across(i);
    const nose = noseZ(x);
    const behind = Math.max(hubs.front + BEFORE_WHEEL, nose - 0.2);
    const bulge = 0.05 * Math.cos((Math.PI * x) / (2 * half));
    return [
      [x, chin + 0.01, nose + 0.09 + bulge],
      [x, top, nose + 0.05 + bulge],
      [x, top + 0.02, behind],
      [x, chin + 0.01, behind],
    ];
  };
  const middle = (p: Vec3[], q: Vec3[]): Vec3 => [
    (p[0][0] + q[0][0]) / 2,
    chin + 0.08,
    (p[0][2] + q[0][2]) / 2 - 0.12,
  ];
  for (let i = 0; i < steps; i++) {
    const [p, q] = [section(i), section(i + 1)];
    const ref = middle(p, q);
    for (let j = 0; j < 4; j++) {
      face(paint.m, p[j], q[j], q[(j + 1) % 4], p[(j + 1) % 4], KEY, ref);
    }
    // The intakes: mesh in the face that looks ahead.
    const x = Math.abs(p[0][0] + q[0][0]) / 2;
    if (!(x < 0.24 || (x > 0.36 && x < 0.7 * half + 0.1))) continue;
    const ahead = (a: Vec3[], t: number): Vec3 => [
      a[0][0],
      a[0][1] + t * (a[1][1] - a[0][1]),
      a[0][2] + t * (a[1][2] - a[0][2]) + 0.004,
    ];
    face(paint.m, ahead(p, 0.2), ahead(q, 0.2), ahead(q, 0.75), ahead(p, 0.75), GRILLE, ref);
  }
  for (const i of [0, steps]) {
    const [a, b, c, d] = section(i);
    face(paint.m, a, b, c, d, KEY, [0, chin, a[2]]);
  }
}

/** How far skirts stand out and how tall they are (m). */
const SKIRTS = { plain: [0.08, 0.11], aero: [0.12, 0.15] } as const;

function skirts(k: Kit, kind: string): void {
  const { surface, hubs, paint, trim, trimColour } = k;
  const [out, tall] = kind === 'aero' ? SKIRTS.aero : SKIRTS.plain;
  const ends = [hubs.rear + 0.55, (hubs.rear + hubs.front) / 2, hubs.front - 0.55];
  const belly = Math.max(...ends.map((z) => firstWith(0.14, 0.6, (y) => surface.side(y, z))));
  const [into, colour] = kind === 'lak' ? [paint, KEY] : [trim, trimColour];
  const wielen = [hubs.front, hubs.rear].map((z) => ({ z, y: 0.42, x: 0.9, r: 0.5 }));
  const top = belly + 0.05;
  sills({ ...into, def: { wielen } }, top - tall, top, out, colour, true);
  if (kind !== 'aero') return;
  for (const z of [hubs.rear + 0.9, hubs.front - 0.9]) {
    const x = (surface.side(top + 0.03, z) ?? 0.8) + out;
    for (const s of SIDES) {
      const [a, b] = [s * (x - 0.05), s * (x + 0.07)];
      doos(
        trim.m,
        Math.min(a, b),
        top - 0.03,
        z - 0.14,
        Math.max(a, b),
        top - 0.016,
        z + 0.14,
        trimColour,
      );
    }
  }
}

/** A tail is a deck where it rises less than this from the rear end on. */
const FLAT = 0.45;

/** Where the tail ends on top: the rear edge of the boot lid, or of the roof of an estate. */
function deckEdge({ surface: { top }, shape: { z0 } }: Kit): number {
  for (let z = z0 + 0.06; z < z0 + 0.9; z += 0.03) {
    const [here, ahead] = [top(0, z), top(0, z + 0.12)];
    if (here !== null && ahead !== null && (ahead - here) / 0.12 < FLAT) return z;
  }
  return z0 + 0.2;
}

function duckTail(k: Kit): void {
  const { top } = k.surface;
  const edge = deckEdge(k);
  const begin = edge + 0.24;
  const middle = top(0, begin) ?? 0;
  // As wide as the deck is before it falls away to the sides.
  const half = firstWith(0.84, 0.4, (x) => {
    const y = top(x, begin);
    return y !== null && Math.abs(y - middle) < 0.1 ? y : null;
  });
  lip(k.paint, [begin, edge - 0.05], half, 0.1, KEY);
}

/** Height of a wing over a boot, by its kind, and over a roof (m). */
const OVER_BOOT: Readonly<Record<string, number>> = { gt: 0.34, zwanenhals: 0.42 };
const OVER_ROOF = 0.12;
const ROOF_FROM = 1.1;
/** How far the supports stand from the middle (m). */
const SUPPORT = 0.42;

function wing(k: Kit, kind: string): void {
  const { shape, surface, paint, trim, trimColour } = k;
  const z = shape.z0 + 0.32;
  const deck = Math.max(surface.top(0, z) ?? 0, surface.top(0, z + 0.2) ?? 0);
  const y = deck + (deck > ROOF_FROM ? OVER_ROOF : OVER_BOOT[kind]);
  const half = clamp(shape.breed(z) - 0.02, 0.7, 0.98);
  const blade = (dy: number, dz: number, chord: number, hoek: number) =>
    wingBlade(
      trim.m,
      [-half, half].map((x) => ({ x, y: y + dy, z: z + dz, chord, hoek })),
      trimColour,
    );
  blade(0, 0.2, 0.42, 0.12);
  blade(0.075, -0.08, 0.2, 0.4);
  const plate: SidePoint[] = [
    [z + 0.24, y - 0.07],
    [z + 0.22, y + 0.09],
    [z - 0.28, y + 0.2],
    [z - 0.3, y - 0.02],
    [z - 0.05, y - 0.12],
  ];
  for (const s of SIDES) {
    prisma(paint.m, plate, s * (half + 0.006) - 0.01, s * (half + 0.006) + 0.01, KEY);
    const foot = (dz: number): number => (surface.top(SUPPORT, z + dz) ?? deck) - 0.02;
    if (kind === 'gt') {
      const post: SidePoint[] = [
        [z + 0.16, foot(0.16)],
        [z + 0.1, y + 0.03],
        [z - 0.02, y + 0.04],
        [z, foot(0)],
      ];
      prisma(trim.m, post, s * SUPPORT - 0.014, s * SUPPORT + 0.014, CARBON);
    } else {
      // They come over the wing and hold it from above.
      const neck: [dy: number, dz: number][] = [
        [0.05, 0.3],
        [0.12, 0.24],
        [0.13, 0.15],
        [0.09, 0.06],
        [0.05, 0.03],
      ];
      const x = s * SUPPORT;
      const line = neck.map(([dy, dz]): Vec3 => [x, y + dy, z + dz]);
      buis(trim.m, [[x, foot(0.3), z + 0.3], ...line], 0.018, 8, CARBON);
    }
  }
}

/** Where the pipes of each exhaust come out on the +x side (m): x, height, radius. */
const PIPES: Readonly<Record<string, readonly (readonly [x: number, y: number, r: number])[]>> = {
  chroom: [[0.42, 0.32, 0.06]],
  titanium: [[0.42, 0.32, 0.06]],
  quad: [
    [0.36, 0.3, 0.05],
    [0.5, 0.3, 0.05],
  ],
  centraal: [[0.1, 0.3, 0.075]],
};
const TITANIUM: Vec3 = [0.62, 0.5, 0.36];
/** Heat turns its end blue. */
const BURNT: Vec3 = [0.1, 0.16, 0.62];

function exhausts({ surface, trim, shape, pipes }: Kit, kind: string): void {
  for (const [x, wanted, r] of PIPES[kind]) {
    // Out of the tail, or from under a diffuser, past the edge that would hide it.
    const edge = firstWith(0.14, 0.6, (y) => surface.rear(x, y));
    const y = shape.diffuserZ ? wanted : Math.max(wanted, edge + r);
    // Bumpers swell out over the pipes: seen from above, those end behind them.
    const over = [0, 0.06, 0.12, 0.18].map((up) => surface.rear(x, y + up) ?? 0);
    const z = Math.min(...over, shape.diffuserZ ?? 0) - 0.05;
    for (const s of SIDES) {
      pipes.push([s * x, y, z]);
      uitlaat(trim, s * x, y, z, r, kind === 'titanium' ? TITANIUM : CHROME);
      const rim = Array.from({ length: 19 }, (_, i): Vec3 => {
        const a = ((i % 18) / 18) * 2 * Math.PI;
        return [s * x + r * Math.cos(a), y + r * Math.sin(a), z - 0.03];
      });
      buis(trim.m, rim, 0.009, 6, kind === 'titanium' ? BURNT : CHROME);
    }
  }
}

const PARTS: readonly (readonly [cat: string, build: (k: Kit, kind: string) => void])[] = [
  ['voorbumper', bumper],
  ['sideskirts', skirts],
  ['spoiler', (k, kind) => (kind === 'eend' ? duckTail(k) : wing(k, kind))],
  ['uitlaat', exhausts],
];

/** Kit colours that are a material of their own. */
const MATERIALS: Readonly<Record<string, Vec3>> = { carbon: CARBON, chroom: CHROME };

/**
 * Hangs the chosen kit below a body, in the body's own paint, so that finish, dirt and light are the
 * same on both. A race draws all of it at once; the show room lights up one part at a time. Returns
 * where its exhausts end.
 */
export function voegBodykitToe(
  body: THREE.Mesh<THREE.BufferGeometry, PaintMaterial>,
  shape: CarShape | undefined,
  type: string,
  colour: string,
  cos: CosmeticChoice,
  race: boolean,
): readonly Vec3[] {
  const pipes: Vec3[] = [];
  if (!shape) return pipes;
  const kitColour = gekozen(cos, 'kitKleur');
  const trimColour = MATERIALS[kitColour?.id ?? 'carbon'] ?? KEY;
  const z = carWheelMounts(type).map((hub) => hub.z);
  const hubs = { front: Math.max(...z), rear: Math.min(...z) };
  const part = (): OnBody => ({ m: leegMesh(), vorm: shape, options: {} });
  const empty = () => ({ paint: part(), trim: part() });
  const group = new THREE.Group();
  group.name = 'bodykit';
  const hang = ({ paint, trim }: ReturnType<typeof empty>, cat: string): void => {
    for (const [{ m }, paintColour] of [
      [paint, colour],
      [trim, kitColour?.kleur ?? colour],
    ] as const) {
      if (m.i.length === 0) continue;
      const geo = geometry(turnOutward(m));
      voegLakMaskerToe(geo, KEY_COLOUR);
      herkleurLak(geo, paintColour, 'standaard');
      const mesh = new THREE.Mesh(geo, race ? body.material : body.material.clone());
      mesh.receiveShadow = true;
      mesh.castShadow = !race;
      mesh.userData.kit = cat;
      group.add(mesh);
    }
  };
  const whole = empty();
  for (const [cat, build] of PARTS) {
    const kind = kitPart(cos, cat);
    if (!kind) continue;
    const into = race ? whole : empty();
    build({ ...into, shape, trimColour, hubs, pipes, surface: surfaceOf(shape) }, kind);
    if (!race) hang(into, cat);
  }
  if (race) hang(whole, 'bodykit');
  if (group.children.length > 0) body.add(group);
  return pipes;
}
