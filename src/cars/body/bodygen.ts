import { clamp, mulc, smooth01, V3, type Vec3 } from '../../core/math';
import { type Knoop, monotoon, type Tekening } from './primitives';
import { kijker } from './shape';
import { type Huid, neemUit, type Punt, randen } from './skin';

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
  breed: readonly Knoop[];
  /** underside */
  bodem: readonly Knoop[];
  /** shoulder, where the flank ends */
  gordel: readonly Knoop[];
  /** highest line: bonnet, roof and boot */
  dak: readonly Knoop[];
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
  neusKap?: number;
  neusKin?: number;
  staartKap?: number;
  staartKin?: number;
  /** how far windscreen and rear window curve around, per m² across */
  bol?: number;
  /** edges sharper than this stay sharp (degrees) */
  kreuk?: number;
  /** folded wings in place of round ones */
  hoekig?: boolean;
  wielen: readonly BodyWheel[];
  /** height that the wing keeps above the arch */
  spatbord?: number;
  /** how far the flank covers a wheel of normal size, from the middle of the tyre outward */
  dekking?: number;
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
}

/** A car body; the formula car and the monster truck have no shape record. */
export interface CarMeshData extends Tekening {
  vorm?: CarShape;
}

/** A body of which the windows, lamps and seams are still to be cut out. */
export interface Lijf {
  def: BodyDef;
  vorm: CarShape;
  huid: Huid;
}

/** The usual four wheels, seen from one side: front, rear. */
export const wielenVoor = (x: number, voor: number, achter: number, r = 0.47): BodyWheel[] => [
  { z: voor, y: 0.42, x, r },
  { z: achter, y: 0.42, x, r },
];

type Profiel = Record<'breed' | 'bodem' | 'gordel' | 'dak', (z: number) => number>;

/** How far the flank covers a wheel, from the middle of the tyre outward (m). */
const BUITEN_WIEL = 0.18;
/** How finely a skin is divided. */
interface Raster {
  /** sections between the rounded ends */
  secties: number;
  /** slices of a nose or tail, as a part of the full width */
  sluiting: readonly number[];
  /** points of the underside, and how the flank and the deck beside the glasshouse are divided */
  onder: number;
  flank: readonly number[];
  dek: readonly number[];
  top: number;
}
const FIJN: Raster = {
  secties: 80,
  sluiting: [1, 0.98, 0.93, 0.85, 0.75, 0.63, 0.5, 0.35, 0.18, 0],
  onder: 9,
  flank: [0, 0.2, 0.42, 0.64, 0.82, 0.93, 0.985],
  dek: [0, 0.1, 0.5, 0.9],
  top: 16,
};
/** For cars that are only seen from some metres away. */
const GROF: Raster = {
  secties: 46,
  sluiting: [1, 0.96, 0.86, 0.7, 0.45, 0.2, 0],
  onder: 4,
  flank: [0, 0.3, 0.62, 0.85, 0.97],
  dek: [0, 0.15, 0.9],
  top: 9,
};

export function lijf(def: BodyDef, lak: Vec3, grof = false): Lijf {
  const raster = grof ? GROF : FIJN;
  const p: Profiel = {
    breed: monotoon(def.breed),
    bodem: monotoon(def.bodem),
    gordel: monotoon(def.gordel),
    dak: monotoon(def.dak),
  };
  const rijen = stations(def, p, raster).map(({ z, e }) => sectie(def, p, raster, z, e));
  const huid = vlakken(rijen, def.kreuk ?? 60, lak);
  return { def, huid, vorm: vraagbaak(def, p, rijen) };
}

/** Where the sections lie: closer together where the body turns quickly, and around the ends. */
function stations(
  def: BodyDef,
  p: Profiel,
  { secties, sluiting }: Raster,
): { z: number; e: number }[] {
  // The outline in plan is a superellipse; a wide straight part makes it squarer.
  const terug = (e: number, lang: number, recht: number): number => {
    const n = clamp(-1.4 / Math.log(recht), 2, 12);
    return lang * (1 - (1 - e ** n) ** (1 / n));
  };
  const achter = sluiting.map((e) => ({ z: def.z0 + terug(e, def.staartR, def.staartW), e }));
  const voor = sluiting.map((e) => ({ z: def.z1 - terug(e, def.neusR, def.neusW), e }));
  const uit = achter.reverse();
  const za = def.z0 + def.staartR;
  const zb = def.z1 - def.neusR;
  const fijn = 600;
  const weg = [0];
  for (let i = 1; i <= fijn; i++) {
    const z = za + ((zb - za) * i) / fijn;
    const dz = (zb - za) / fijn;
    weg.push(weg[i - 1] + Math.hypot(dz, p.dak(z) - p.dak(z - dz)));
  }
  let i = 0;
  for (let k = 1; k < secties; k++) {
    const doel = (weg[fijn] * k) / secties;
    while (weg[i + 1] < doel) i++;
    const t = (doel - weg[i]) / (weg[i + 1] - weg[i]);
    uit.push({ z: za + ((zb - za) * (i + t)) / fijn, e: 1 });
  }
  return uit.concat(voor);
}

/** Half of a section, from the middle of the underside over the flank to the middle of the top. */
function sectie(def: BodyDef, p: Profiel, raster: Raster, z: number, e: number): Punt[] {
  const { onder, flank, dek, top: nTop } = raster;
  const bodem = p.bodem(z);
  const schouder = p.gordel(z);
  let breed = p.breed(z);
  let heup = 0;
  let til = 0;
  for (const w of def.wielen) {
    const dz = Math.abs(z - w.z) / def.heupLang;
    const bult = def.hoekig ? clamp(1.75 - 1.15 * dz, 0, 1) : Math.exp(-dz * dz);
    const buiten = w.x + ((def.dekking ?? BUITEN_WIEL) * w.y) / 0.42;
    breed += Math.max(def.heup, buiten - p.breed(w.z)) * bult;
    heup += def.heupH * bult;
    til += Math.max(def.heupH, w.y + w.r + (def.spatbord ?? 0.045) - p.gordel(w.z)) * bult;
  }
  const schouderX = breed - def.inval;
  const taille = bodem + (schouder + heup - bodem) * def.taille;
  const [achterEind, voorEind] = einden(def, z);

  // The top curves around: toward the sides it is where the middle is a little farther from the roof.
  const [cab0, cab1] = def.cabine;
  const helft = smooth01(-0.3, 0.3, z - (cab0 + cab1) / 2) * 2 - 1;
  const top = (x: number): number => p.dak(z + (def.bol ?? 0.35) * x * x * helft);
  /** The wing over a wheel rises as a crown along the side. */
  const kroon = (x: number): number => {
    const t = (x - schouderX + 0.64) / 0.4;
    return til * (def.hoekig ? clamp(t, 0, 1) : smooth01(0, 1, t));
  };
  /** Height of bonnet and boot: round along the sides; the ends round off in their own way. */
  const scherp = 1 / def.nKap + (1 - 1 / def.nKap) * Math.max(achterEind, voorEind);
  const kap = (x: number): number => {
    const hoog = Math.max(0, 1 - (x / schouderX) ** def.nKap) ** scherp;
    return schouder + (top(x) - schouder) * hoog + kroon(x);
  };

  const rij: Punt[] = [];
  const punt = (x: number, y: number, s: number) =>
    rij.push({ p: [x * e, y, z], n: [0, 0, 0], s, z });
  const nOnder = 2 / (def.nOnder ?? 3.2);
  for (let a = 0; a < onder; a++) {
    const t = ((a / onder) * Math.PI) / 2;
    punt(breed * Math.sin(t) ** nOnder, taille - (taille - bodem) * Math.cos(t) ** nOnder, -3);
  }
  const rand = kap(schouderX * e);
  for (const t of flank) punt(breed - def.inval * t * t, taille + (rand - taille) * t, -2 + t);

  // Inside the cabin a deck and a glasshouse stand in place of the bonnet.
  const inCabine =
    smooth01(cab0 - 0.3, cab0 + 0.15, z) *
    (1 - smooth01(cab1 - 0.15, cab1 + 0.3, z)) *
    smooth01(0.4, 0.98, e);
  const leg = (k: number, x: number, y: number, s: number) => {
    const vlakX = schouderX * (1 - k / (dek.length + nTop)) ** 0.9;
    const px = vlakX + (x - vlakX) * inCabine;
    const vlakY = kap(vlakX * e);
    punt(px, vlakY + (y + kroon(px * e) - vlakY) * inCabine, s);
  };
  dek.forEach((t, k) => {
    leg(k, schouderX + (def.kapBreed - schouderX) * t, schouder + def.dek * t, t - 1);
  });
  const voet = schouder + def.dek;
  for (let c = 0; c <= nTop; c++) {
    const t = ((c / nTop) * Math.PI) / 2;
    const x = c === nTop ? 0 : def.kapBreed * Math.cos(t) ** (2 / def.nCab);
    leg(dek.length + c, x, voet + (top(x) - voet) * Math.sin(t) ** (2 / def.nCab), c / nTop);
  }
  eind(def, raster, rij);
  return rij;
}

/** How much a section belongs to the tail and to the nose, 0..1. */
const einden = (def: BodyDef, z: number): [number, number] => [
  smooth01(def.z0 + Math.max(0.35, def.staartR), def.z0, z),
  smooth01(def.z1 - Math.max(0.35, def.neusR), def.z1, z),
];

/** Gives the nose and the tail their side view: edges that lie back from the foremost point. */
function eind(def: BodyDef, { onder: nOnder, flank }: Raster, rij: Punt[]): void {
  const [achter, voor] = einden(def, rij[0].z);
  const rond = (t: number): number => 1 - Math.sqrt(1 - t * t);
  rij.forEach((q, j) => {
    // 0 at the widest height, 1 from the shoulder up and along the underside.
    const boven = rond(j < nOnder ? 0 : (flank[j - nOnder] ?? 1));
    const onder = rond(clamp((nOnder - j) / (0.6 * nOnder), 0, 1));
    q.p[2] -= voor * (boven * (def.neusKap ?? 0.1) + onder * (def.neusKin ?? 0.08));
    q.p[2] += achter * (boven * (def.staartKap ?? 0.05) + onder * (def.staartKin ?? 0.12));
  });
}

/**
 * The faces of the surface. Neighbours that meet at less than `kreuk` degrees share a normal, so
 * that light runs over them without a break.
 */
function vlakken(rijen: readonly Punt[][], kreuk: number, lak: Vec3): Huid {
  const grens = Math.cos((kreuk * Math.PI) / 180);
  const rand = rijen[0].length - 1;
  const groot: Vec3[][] = [];
  for (let i = 0; i < rijen.length - 1; i++) {
    groot.push([]);
    for (let j = 0; j < rand; j++) {
      const [a, b] = [rijen[i][j].p, rijen[i][j + 1].p];
      const [c, d] = [rijen[i + 1][j + 1].p, rijen[i + 1][j].p];
      groot[i].push(V3.cross(V3.sub(c, a), V3.sub(d, b)));
    }
  }
  const eigen = groot.map((rij) => rij.map(V3.norm));
  /** For every point its versions, by the faces that share the normal. */
  const versies = rijen.map((rij) => rij.map(() => new Map<number, Punt>()));
  const hoek = (i: number, j: number, vi: number, vj: number): Punt => {
    let groep = 0;
    const n: Vec3 = [0, 0, 0];
    for (let k = 0; k < 4; k++) {
      const [fi, fj] = [i - 1 + (k >> 1), j - 1 + (k & 1)];
      const g = groot[fi]?.[fj];
      if (!g || V3.dot(eigen[fi][fj], eigen[vi][vj]) < grens) continue;
      groep |= 1 << k;
      for (let x = 0; x < 3; x++) n[x] += g[x];
    }
    const q = rijen[i][j];
    let versie = versies[i][j].get(groep);
    if (!versie) {
      if (q.p[0] === 0) n[0] = 0;
      versie = { ...q, n: V3.norm(n) };
      versies[i][j].set(groep, versie);
    }
    return versie;
  };
  const huid: Huid = [];
  groot.forEach((rij, i) => {
    rij.forEach((g, j) => {
      if (Math.hypot(...g) < 1e-9) return;
      const hoeken = [
        hoek(i, j, i, j),
        hoek(i, j + 1, i, j),
        hoek(i + 1, j + 1, i, j),
        hoek(i + 1, j, i, j),
      ];
      huid.push({ hoeken, stof: 'lak', kleur: lak });
    });
  });
  return huid;
}

const KAST: Vec3 = [0.03, 0.03, 0.032];
/** A car with its hubs this high stands so high that one looks under it (m). */
const HOOG_OP_POTEN = 0.6;

/** Cuts the wheel arches out and lines them. */
export function wielkasten({ def, huid, vorm }: Lijf): void {
  const bodem = Math.min(...def.bodem.map(([, y]) => y));
  for (const w of def.wielen) {
    const binnen = w.x - (0.24 * w.y) / 0.42;
    const gat = neemUit(huid, [
      (q) => q.p[0] - binnen,
      (q) => -1 - q.s,
      (q) => w.r - Math.hypot(q.p[1] - w.y, q.p[2] - w.z),
    ]);
    const kast = huid.length;
    /** The lining stays under the bonnet. */
    const plafond = (y: number, z: number): number => Math.min(y, vorm.bovenY(binnen, z) - 0.02);
    for (const [a, b] of randen(gat)) {
      const buiten = ({ p: [x, y, z] }: Punt): Vec3 => [x, y, z];
      const diep = ({ p: [, y, z] }: Punt): Vec3 => [binnen, plafond(y, z), z];
      const punt = (q: Punt, p: Vec3): Punt => {
        return { ...q, p, n: V3.norm([0, w.y - q.p[1], w.z - q.p[2]]) };
      };
      const hoeken = [punt(a, buiten(a)), punt(b, buiten(b)), punt(b, diep(b)), punt(a, diep(a))];
      huid.push({ hoeken, stof: 'kast', kleur: KAST });
    }
    const schijf: Punt[] = [];
    for (let k = 0; k < 28; k++) {
      const a = (k / 28) * Math.PI * 2;
      const z = w.z - w.r * Math.cos(a);
      const y = Math.max(bodem, plafond(w.y + w.r * Math.sin(a), z));
      schijf.push({ p: [binnen, y, z], n: [1, 0, 0], s: -9, z });
    }
    huid.push({ hoeken: schijf, stof: 'kast', kleur: KAST });
    if (w.y < HOOG_OP_POTEN) continue;
    // Below such a car the linings are seen from behind as well.
    for (const { hoeken } of huid.slice(kast)) {
      const achterkant = hoeken.map((q): Punt => ({ ...q, n: mulc(q.n, -1) })).reverse();
      huid.push({ hoeken: achterkant, stof: 'kast', kleur: KAST });
    }
  }
}

function vraagbaak(def: BodyDef, p: Profiel, rijen: readonly Punt[][]): CarShape {
  const opzij = kijker(rijen, 2, 1, 0, 1);
  const omhoog = kijker(rijen, 0, 2, 1, 1);
  const vooruit = kijker(rijen, 0, 1, 2, 1);
  const achteruit = kijker(rijen, 0, 1, 2, -1);
  // A hair beside the middle, where the halves meet.
  const naast = (x: number): number => Math.max(0.004, Math.abs(x));
  return {
    z0: def.z0,
    z1: def.z1,
    breed: p.breed,
    gordel: p.gordel,
    dak: p.dak,
    zijX: (y, z) => opzij(z, y) ?? -1,
    bovenY: (x, z) => omhoog(naast(x), z) ?? -1,
    voorZ: (x, y) => vooruit(naast(x), y) ?? def.z1,
    achterZ: (x, y) => achteruit(naast(x), y) ?? def.z0,
  };
}
