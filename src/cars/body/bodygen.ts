/**
 * Makes a closed car body from a few rows of numbers: its shape, its skin and its wheel arches.
 */
import { clamp, mulc, smooth01, V3, type Vec3 } from '../../core/base/math';
import { type CurveKnot, type DrawnMesh, monotoon } from './primitives';
import { viewer } from './shape';
import { borderEdges, type CarSkin, type SkinPoint, takeOut } from './skin';

/**
 * The skin of a car from numbers: cross-sections along the car with hips that swell over the
 * wheels, a shoulder from which the cabin rises, and ends that round off in plan and in side view.
 * Lengths in metres in the car frame, heights from the ground.
 */
export interface BodyDef {
  /** rear end and front end, in the middle */
  z0: number;
  z1: number;
  /** half width where a section is widest */
  breed: readonly CurveKnot[];
  /** underside */
  bodem: readonly CurveKnot[];
  /** shoulder, where the flank ends */
  gordel: readonly CurveKnot[];
  /** highest line: bonnet, roof and boot */
  dak: readonly CurveKnot[];
  /** swelling over every wheel: half width and shoulder height added, and its length */
  heup: number;
  heupH: number;
  heupLang: number;
  /** glasshouse: rear and front */
  cabine: readonly [achter: number, voor: number];
  /** half width at the foot of the glasshouse */
  kapBreed: number;
  /** rise from the shoulder to the foot of the glasshouse */
  dek: number;
  /** squareness of the top outside the cabin, inside it, and of the lower body */
  nKap: number;
  nCab: number;
  nOnder?: number;
  /** how far the shoulder lies inside the widest point */
  inval: number;
  /** height of the widest point between underside and shoulder, 0..1 */
  taille: number;
  /** nose in plan: how far the corners lie back, and the part of the width that is straight */
  neusR: number;
  neusW: number;
  staartR: number;
  staartW: number;
  /** nose in side view: how far the bonnet's edge and the chin lie behind the foremost point */
  noseHood?: number;
  noseChin?: number;
  tailHood?: number;
  tailChin?: number;
  /** how far windscreen and rear window curve around, per m² across */
  bol?: number;
  /** edges sharper than this stay sharp (degrees) */
  crease?: number;
  /** folded wings in place of round ones */
  angular?: boolean;
  wielen: readonly BodyWheel[];
  /** height that the wing keeps above the arch */
  fender?: number;
  /** how far the flank covers a wheel of normal size, from the middle of the tyre outward */
  coverage?: number;
}

/** A wheel as the body sees it: hub (+x side) and radius of the arch. */
export interface BodyWheel {
  z: number;
  y: number;
  x: number;
  r: number;
}

/** Answers where the surface of a body lies. Whatever is put on a car asks here. */
export interface CarShape {
  z0: number;
  z1: number;
  /** the drawn profiles, before hips and rounding */
  breed(z: number): number;
  gordel(z: number): number;
  dak(z: number): number;
  /** half width at height y; -1 where the body isn't that high */
  zijX(y: number, z: number): number;
  /** height of the top at |x|; -1 where the body isn't that wide */
  bovenY(x: number, z: number): number;
  /** z of the front surface at (|x|, y); the front end where there is none */
  voorZ(x: number, y: number): number;
  /** z of the rear surface at (|x|, y); the rear end where there is none */
  achterZ(x: number, y: number): number;
  /** the ends of its exhausts; absent where it has none */
  pijpen?: Vec3[];
  /** the rear edge of its diffuser, which hides what ends before it; absent where it has none */
  diffuserZ?: number;
}

/** A car body; the formula car and the monster truck have no shape record. */
export interface CarMeshData extends DrawnMesh {
  vorm?: CarShape;
}

/** A body of which the windows, lamps and seams are still to be cut out. */
export interface BodySurface {
  def: BodyDef;
  vorm: CarShape;
  huid: CarSkin;
}

/** The usual four wheels, seen from one side: front, rear. */
export const wielenVoor = (x: number, front: number, behind: number, r = 0.47): BodyWheel[] => [
  { z: front, y: 0.42, x, r },
  { z: behind, y: 0.42, x, r },
];

type BodyProfile = Record<'breed' | 'bodem' | 'gordel' | 'dak', (z: number) => number>;

/** How far the flank covers a wheel, from the middle of the tyre outward (m). */
const BEYOND_WHEEL = 0.18;
/** How finely a skin is divided. */
interface SkinRaster {
  /** sections between the rounded ends */
  sections: number;
  /** slices of a nose or tail, as a part of the full width */
  closing: readonly number[];
  /** points of the underside, and how the flank and the deck beside the glasshouse are divided */
  below: number;
  flank: readonly number[];
  deck: readonly number[];
  top: number;
}
const FINE: SkinRaster = {
  sections: 80,
  closing: [1, 0.98, 0.93, 0.85, 0.75, 0.63, 0.5, 0.35, 0.18, 0],
  below: 9,
  flank: [0, 0.2, 0.42, 0.64, 0.82, 0.93, 0.985],
  deck: [0, 0.1, 0.5, 0.9],
  top: 16,
};
/** For cars that are only seen from some metres away. */
const COARSE: SkinRaster = {
  sections: 46,
  closing: [1, 0.96, 0.86, 0.7, 0.45, 0.2, 0],
  below: 4,
  flank: [0, 0.3, 0.62, 0.85, 0.97],
  deck: [0, 0.15, 0.9],
  top: 9,
};

export function lijf(def: BodyDef, paint: Vec3, coarse = false): BodySurface {
  const raster = coarse ? COARSE : FINE;
  const p: BodyProfile = {
    breed: monotoon(def.breed),
    bodem: monotoon(def.bodem),
    gordel: monotoon(def.gordel),
    dak: monotoon(def.dak),
  };
  const rows = stations(def, p, raster).map(({ z, e }) => halfSection(def, p, raster, z, e));
  const huid = surfaceFaces(rows, def.crease ?? 60, paint);
  return { def, huid, vorm: shapeOf(def, p, rows) };
}

/** Where the sections lie: closer together where the body turns quickly, and around the ends. */
function stations(
  def: BodyDef,
  p: BodyProfile,
  { sections, closing }: SkinRaster,
): { z: number; e: number }[] {
  // The outline in plan is a superellipse; a wide straight part makes it squarer.
  const back = (e: number, long: number, straight: number): number => {
    const n = clamp(-1.4 / Math.log(straight), 2, 12);
    return long * (1 - (1 - e ** n) ** (1 / n));
  };
  const behind = closing.map((e) => ({ z: def.z0 + back(e, def.staartR, def.staartW), e }));
  const front = closing.map((e) => ({ z: def.z1 - back(e, def.neusR, def.neusW), e }));
  const out = behind.reverse();
  const za = def.z0 + def.staartR;
  const zb = def.z1 - def.neusR;
  const fine = 600;
  const covered = [0];
  for (let i = 1; i <= fine; i++) {
    const z = za + ((zb - za) * i) / fine;
    const dz = (zb - za) / fine;
    covered.push(covered[i - 1] + Math.hypot(dz, p.dak(z) - p.dak(z - dz)));
  }
  let i = 0;
  for (let k = 1; k < sections; k++) {
    const target = (covered[fine] * k) / sections;
    while (covered[i + 1] < target) i++;
    const t = (target - covered[i]) / (covered[i + 1] - covered[i]);
    out.push({ z: za + ((zb - za) * (i + t)) / fine, e: 1 });
  }
  return out.concat(front);
}

/** Half of a section, from the middle of the underside over the flank to the middle of the top. */
function halfSection(
  def: BodyDef,
  p: BodyProfile,
  raster: SkinRaster,
  z: number,
  e: number,
): SkinPoint[] {
  const { below, flank, deck, top: nTop } = raster;
  const ground = p.bodem(z);
  const shoulder = p.gordel(z);
  let width = p.breed(z);
  let heup = 0;
  let lift = 0;
  for (const w of def.wielen) {
    const dz = Math.abs(z - w.z) / def.heupLang;
    const bulge = def.angular ? clamp(1.75 - 1.15 * dz, 0, 1) : Math.exp(-dz * dz);
    const outer = w.x + ((def.coverage ?? BEYOND_WHEEL) * w.y) / 0.42;
    width += Math.max(def.heup, outer - p.breed(w.z)) * bulge;
    heup += def.heupH * bulge;
    lift += Math.max(def.heupH, w.y + w.r + (def.fender ?? 0.045) - p.gordel(w.z)) * bulge;
  }
  const shoulderX = width - def.inval;
  const taille = ground + (shoulder + heup - ground) * def.taille;
  const [rearEnd, frontEnd] = endShares(def, z);

  // The top curves around: toward the sides it is where the middle is a little farther from the roof.
  const [cab0, cab1] = def.cabine;
  const halfWidth = smooth01(-0.3, 0.3, z - (cab0 + cab1) / 2) * 2 - 1;
  const top = (x: number): number => p.dak(z + (def.bol ?? 0.35) * x * x * halfWidth);
  /** The wing over a wheel rises as a crown along the side. */
  const crown = (x: number): number => {
    const t = (x - shoulderX + 0.64) / 0.4;
    return lift * (def.angular ? clamp(t, 0, 1) : smooth01(0, 1, t));
  };
  /** Height of bonnet and boot: round along the sides; the ends round off in their own way. */
  const sharp = 1 / def.nKap + (1 - 1 / def.nKap) * Math.max(rearEnd, frontEnd);
  const hood = (x: number): number => {
    const height = Math.max(0, 1 - (x / shoulderX) ** def.nKap) ** sharp;
    return shoulder + (top(x) - shoulder) * height + crown(x);
  };

  const row: SkinPoint[] = [];
  const point = (x: number, y: number, s: number) =>
    row.push({ p: [x * e, y, z], n: [0, 0, 0], s, z });
  const nOnder = 2 / (def.nOnder ?? 3.2);
  for (let a = 0; a < below; a++) {
    const t = ((a / below) * Math.PI) / 2;
    point(width * Math.sin(t) ** nOnder, taille - (taille - ground) * Math.cos(t) ** nOnder, -3);
  }
  const edge = hood(shoulderX * e);
  for (const t of flank) point(width - def.inval * t * t, taille + (edge - taille) * t, -2 + t);

  // Inside the cabin a deck and a glasshouse stand in place of the bonnet.
  const inCabin =
    smooth01(cab0 - 0.3, cab0 + 0.15, z) *
    (1 - smooth01(cab1 - 0.15, cab1 + 0.3, z)) *
    smooth01(0.4, 0.98, e);
  const leg = (k: number, x: number, y: number, s: number) => {
    const faceX = shoulderX * (1 - k / (deck.length + nTop)) ** 0.9;
    const px = faceX + (x - faceX) * inCabin;
    const faceY = hood(faceX * e);
    point(px, faceY + (y + crown(px * e) - faceY) * inCabin, s);
  };
  deck.forEach((t, k) => {
    leg(k, shoulderX + (def.kapBreed - shoulderX) * t, shoulder + def.dek * t, t - 1);
  });
  const foot = shoulder + def.dek;
  for (let c = 0; c <= nTop; c++) {
    const t = ((c / nTop) * Math.PI) / 2;
    const x = c === nTop ? 0 : def.kapBreed * Math.cos(t) ** (2 / def.nCab);
    leg(deck.length + c, x, foot + (top(x) - foot) * Math.sin(t) ** (2 / def.nCab), c / nTop);
  }
  end(def, raster, row);
  return row;
}

/** How much a section belongs to the tail and to the nose, 0..1. */
const endShares = (def: BodyDef, z: number): [number, number] => [
  smooth01(def.z0 + Math.max(0.35, def.staartR), def.z0, z),
  smooth01(def.z1 - Math.max(0.35, def.neusR), def.z1, z),
];

/** Gives the nose and the tail their side view: edges that lie back from the foremost point. */
function end(def: BodyDef, { below: nOnder, flank }: SkinRaster, row: SkinPoint[]): void {
  const [behind, front] = endShares(def, row[0].z);
  const round = (t: number): number => 1 - Math.sqrt(1 - t * t);
  row.forEach((q, j) => {
    // 0 at the widest height, 1 from the shoulder up and along the underside.
    const above = round(j < nOnder ? 0 : (flank[j - nOnder] ?? 1));
    const below = round(clamp((nOnder - j) / (0.6 * nOnder), 0, 1));
    q.p[2] -= front * (above * (def.noseHood ?? 0.1) + below * (def.noseChin ?? 0.08));
    q.p[2] += behind * (above * (def.tailHood ?? 0.05) + below * (def.tailChin ?? 0.12));
  });
}

/**
 * The faces of the surface. Neighbours that meet at less than `crease` degrees share a normal, so
 * that light runs over them without a break.
 */
function surfaceFaces(rows: readonly SkinPoint[][], crease: number, paint: Vec3): CarSkin {
  const limit = Math.cos((crease * Math.PI) / 180);
  const edge = rows[0].length - 1;
  const large: Vec3[][] = [];
  for (let i = 0; i < rows.length - 1; i++) {
    large.push([]);
    for (let j = 0; j < edge; j++) {
      const [a, b] = [rows[i][j].p, rows[i][j + 1].p];
      const [c, d] = [rows[i + 1][j + 1].p, rows[i + 1][j].p];
      large[i].push(V3.cross(V3.sub(c, a), V3.sub(d, b)));
    }
  }
  const own = large.map((row) => row.map(V3.norm));
  /** For every point its versions, by the faces that share the normal. */
  const versions = rows.map((row) => row.map(() => new Map<number, SkinPoint>()));
  const angle = (i: number, j: number, vi: number, vj: number): SkinPoint => {
    let group = 0;
    const n: Vec3 = [0, 0, 0];
    for (let k = 0; k < 4; k++) {
      const [fi, fj] = [i - 1 + (k >> 1), j - 1 + (k & 1)];
      const g = large[fi]?.[fj];
      if (!g || V3.dot(own[fi][fj], own[vi][vj]) < limit) continue;
      group |= 1 << k;
      for (let x = 0; x < 3; x++) n[x] += g[x];
    }
    const q = rows[i][j];
    let version = versions[i][j].get(group);
    if (!version) {
      if (q.p[0] === 0) n[0] = 0;
      version = { ...q, n: V3.norm(n) };
      versions[i][j].set(group, version);
    }
    return version;
  };
  const skin: CarSkin = [];
  large.forEach((row, i) => {
    row.forEach((g, j) => {
      if (Math.hypot(...g) < 1e-9) return;
      const corners = [
        angle(i, j, i, j),
        angle(i, j + 1, i, j),
        angle(i + 1, j + 1, i, j),
        angle(i + 1, j, i, j),
      ];
      skin.push({ corners, stof: 'lak', kleur: paint });
    });
  });
  return skin;
}

const ARCH_LINING: Vec3 = [0.03, 0.03, 0.032];
/** A car with its hubs this high stands so high that one looks under it (m). */
const HIGH_HUBS = 0.6;

/** Cuts the wheel arches out and lines them. */
export function cutWheelArches({ def, huid, vorm }: BodySurface): void {
  const ground = Math.min(...def.bodem.map(([, y]) => y));
  for (const w of def.wielen) {
    const inner = w.x - (0.24 * w.y) / 0.42;
    const gap = takeOut(huid, [
      (q) => q.p[0] - inner,
      (q) => -1 - q.s,
      (q) => w.r - Math.hypot(q.p[1] - w.y, q.p[2] - w.z),
    ]);
    const cabinet = huid.length;
    /** The lining stays under the bonnet. */
    const ceiling = (y: number, z: number): number => Math.min(y, vorm.bovenY(inner, z) - 0.02);
    for (const [a, b] of borderEdges(gap)) {
      const outer = ({ p: [x, y, z] }: SkinPoint): Vec3 => [x, y, z];
      const depth = ({ p: [, y, z] }: SkinPoint): Vec3 => [inner, ceiling(y, z), z];
      const point = (q: SkinPoint, p: Vec3): SkinPoint => {
        return { ...q, p, n: V3.norm([0, w.y - q.p[1], w.z - q.p[2]]) };
      };
      const corners = [
        point(a, outer(a)),
        point(b, outer(b)),
        point(b, depth(b)),
        point(a, depth(a)),
      ];
      huid.push({ corners, stof: 'kast', kleur: ARCH_LINING });
    }
    const disc: SkinPoint[] = [];
    for (let k = 0; k < 28; k++) {
      const a = (k / 28) * Math.PI * 2;
      const z = w.z - w.r * Math.cos(a);
      const y = Math.max(ground, ceiling(w.y + w.r * Math.sin(a), z));
      disc.push({ p: [inner, y, z], n: [1, 0, 0], s: -9, z });
    }
    huid.push({ corners: disc, stof: 'kast', kleur: ARCH_LINING });
    if (w.y < HIGH_HUBS) continue;
    // Below such a car the linings are seen from behind as well.
    for (const { corners } of huid.slice(cabinet)) {
      const backSide = corners.map((q): SkinPoint => ({ ...q, n: mulc(q.n, -1) })).reverse();
      huid.push({ corners: backSide, stof: 'kast', kleur: ARCH_LINING });
    }
  }
}

function shapeOf(def: BodyDef, p: BodyProfile, rows: readonly SkinPoint[][]): CarShape {
  const aside = viewer(rows, 2, 1, 0, 1);
  const up = viewer(rows, 0, 2, 1, 1);
  const ahead = viewer(rows, 0, 1, 2, 1);
  const backward = viewer(rows, 0, 1, 2, -1);
  // A hair beside the middle, where the halves meet.
  const beside = (x: number): number => Math.max(0.004, Math.abs(x));
  return {
    z0: def.z0,
    z1: def.z1,
    breed: p.breed,
    gordel: p.gordel,
    dak: p.dak,
    zijX: (y, z) => aside(z, y) ?? -1,
    bovenY: (x, z) => up(beside(x), z) ?? -1,
    voorZ: (x, y) => ahead(beside(x), y) ?? def.z1,
    achterZ: (x, y) => backward(beside(x), y) ?? def.z0,
  };
}
