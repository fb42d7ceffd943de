import { V3, type Vec3 } from '../../core/math';
import type { MeshData } from '../../core/mesh';

/**
 * The skin of a car while windows, lamps, seams and wheel arches are cut out of it. Only the +x half
 * exists; `naarMesh` mirrors it. A cut is a function over the skin: a face is kept whole, left, or
 * divided where the function is zero, so that every outline runs as a clean line over the surface.
 */

/** A point of the skin. */
export interface Punt {
  p: Vec3;
  n: Vec3;
  /** place around the top: 0 at the foot of the glasshouse, 1 in the middle; below it negative */
  s: number;
  /** the station along the car that the point belongs to; the ends bend away from it */
  z: number;
}

/** What a face is made of; decides which later cuts may touch it. */
export type Stof = 'lak' | 'glas' | 'trim' | 'licht' | 'kast';

export interface Vlak {
  hoeken: Punt[];
  stof: Stof;
  kleur: Vec3;
}

/** Positive inside. */
export type Snede = (q: Punt) => number;

export type Huid = Vlak[];

const meng = (a: number, b: number, t: number): number => a + (b - a) * t;
const mengV = (a: Vec3, b: Vec3, t: number): Vec3 => [
  meng(a[0], b[0], t),
  meng(a[1], b[1], t),
  meng(a[2], b[2], t),
];

function tussen(a: Punt, b: Punt, t: number): Punt {
  return {
    p: mengV(a.p, b.p, t),
    n: V3.norm(mengV(a.n, b.n, t)),
    s: meng(a.s, b.s, t),
    z: meng(a.z, b.z, t),
  };
}

/** Below this a corner counts as lying on the cut (m). */
const OP_DE_SNEDE = 1e-5;

/** The parts of a convex face inside and outside one cut. */
function deel(v: Vlak, f: Snede): [Vlak | null, Vlak | null] {
  const w = v.hoeken.map((q) => {
    const g = f(q);
    return Math.abs(g) < OP_DE_SNEDE ? 0 : g;
  });
  if (w.every((g) => g >= 0)) return [v, null];
  if (w.every((g) => g <= 0)) return [null, v];
  const binnen: Punt[] = [];
  const buiten: Punt[] = [];
  v.hoeken.forEach((a, i) => {
    const j = (i + 1) % v.hoeken.length;
    const b = v.hoeken[j];
    if (w[i] >= 0) binnen.push(a);
    if (w[i] <= 0) buiten.push(a);
    if (w[i] * w[j] >= 0) return;
    // From the positive corner, so that both neighbours find the very same point.
    const nieuw =
      w[i] > 0 ? tussen(a, b, w[i] / (w[i] - w[j])) : tussen(b, a, w[j] / (w[j] - w[i]));
    binnen.push(nieuw);
    buiten.push(nieuw);
  });
  return [
    { ...v, hoeken: binnen },
    { ...v, hoeken: buiten },
  ];
}

/** Whether a face lies outside one of the cuts as a whole. The last cuts are the coarse, quick ones. */
function erbuiten({ hoeken }: Vlak, sneden: readonly Snede[]): boolean {
  for (let s = sneden.length - 1; s >= 0; s--) {
    let i = 0;
    while (i < hoeken.length && sneden[s](hoeken[i]) <= 0) i++;
    if (i === hoeken.length) return true;
  }
  return false;
}

/**
 * Takes the region inside all cuts out of the skin and returns it; the rest stays. Only faces of
 * the given materials are cut.
 */
export function neemUit(
  huid: Huid,
  sneden: readonly Snede[],
  stoffen: readonly Stof[] = ['lak'],
): Huid {
  const uit: Huid = [];
  const rest: Huid = [];
  let blijft = 0;
  for (const v of huid) {
    if (!stoffen.includes(v.stof) || erbuiten(v, sneden)) {
      huid[blijft++] = v;
      continue;
    }
    let deelVlak: Vlak | null = v;
    for (const f of sneden) {
      const [binnen, buiten]: [Vlak | null, Vlak | null] = deel(deelVlak, f);
      if (buiten) rest.push(buiten);
      deelVlak = binnen;
      if (!deelVlak) break;
    }
    if (deelVlak) uit.push(deelVlak);
  }
  huid.length = blijft;
  for (const v of rest) huid.push(v);
  return uit;
}

/** Gives the region inside all cuts another material and colour. */
export function verf(
  huid: Huid,
  sneden: readonly Snede[],
  stof: Stof,
  kleur: Vec3,
  stoffen?: readonly Stof[],
): void {
  for (const v of neemUit(huid, sneden, stoffen)) huid.push({ ...v, stof, kleur });
}

/** From which side an outline is laid on the skin. Its points are x, y; x, y; z, y; x, z. */
export type Blik = 'voor' | 'achter' | 'zij' | 'boven';
export type Omtrek = readonly (readonly [number, number])[];

const ASSEN: Record<Blik, readonly [number, number]> = {
  voor: [0, 1],
  achter: [0, 1],
  zij: [2, 1],
  boven: [0, 2],
};
/** Nose and tail begin this far from the middle of the car (m). */
const EIND = 1.2;
/** What can be seen from each side: of the ends only the ends, not what faces that way elsewhere. */
const ZICHT: Record<Blik, readonly Snede[]> = {
  voor: [(q) => q.p[2] - EIND, (q) => q.n[2] - 0.1],
  achter: [(q) => -EIND - q.p[2], (q) => -q.n[2] - 0.1],
  zij: [(q) => q.n[0] - 0.1],
  boven: [(q) => q.n[1] - 0.1],
};

/** The inside of a convex outline, `groei` metres larger all around. */
export function binnen(blik: Blik, omtrek: Omtrek, groei = 0): Snede[] {
  const [u, v] = ASSEN[blik];
  let opp = 0;
  omtrek.forEach(([x, y], i) => {
    const [x2, y2] = omtrek[(i + 1) % omtrek.length];
    opp += x * y2 - x2 * y;
  });
  const kant = Math.sign(opp);
  const zijden = omtrek.map(([x, y], i): Snede => {
    const [x2, y2] = omtrek[(i + 1) % omtrek.length];
    const l = Math.hypot(x2 - x, y2 - y) * kant;
    const [dx, dy] = [(x2 - x) / l, (y2 - y) / l];
    return ({ p }) => dx * (p[v] - y) - dy * (p[u] - x) + groei;
  });
  return [...zijden, ...ZICHT[blik]];
}

/** The outline with its corners rounded off over a distance r. */
export function rond(omtrek: Omtrek, r: number): Omtrek {
  return omtrek.flatMap(([x, y], i) => {
    const naar = ([x2, y2]: readonly [number, number]): [number, number] => {
      const l = Math.hypot(x2 - x, y2 - y);
      const t = Math.min(0.48, r / l);
      return [x + (x2 - x) * t, y + (y2 - y) * t];
    };
    const a = naar(omtrek[(i + omtrek.length - 1) % omtrek.length]);
    const b = naar(omtrek[(i + 1) % omtrek.length]);
    return [0, 1 / 3, 2 / 3, 1].map((t): [number, number] => [
      (1 - t) ** 2 * a[0] + 2 * t * (1 - t) * x + t * t * b[0],
      (1 - t) ** 2 * a[1] + 2 * t * (1 - t) * y + t * t * b[1],
    ]);
  });
}

export const cirkel = (x: number, y: number, r: number, ry = r): Omtrek =>
  Array.from({ length: 20 }, (_, i) => [
    x + r * Math.cos((i / 20) * 2 * Math.PI),
    y + ry * Math.sin((i / 20) * 2 * Math.PI),
  ]);

/** A narrow band along a line of points. */
export function lijn(
  huid: Huid,
  blik: Blik,
  punten: Omtrek,
  breed: number,
  stof: Stof,
  kleur: Vec3,
  stoffen?: readonly Stof[],
): void {
  for (let i = 0; i < punten.length - 1; i++) {
    const [[x0, y0], [x1, y1]] = [punten[i], punten[i + 1]];
    const l = Math.hypot(x1 - x0, y1 - y0) / (breed / 2);
    const [dx, dy] = [(x1 - x0) / l, (y1 - y0) / l];
    const band: Omtrek = [
      [x0 - dx - dy, y0 - dy + dx],
      [x1 + dx - dy, y1 + dy + dx],
      [x1 + dx + dy, y1 + dy - dx],
      [x0 - dx + dy, y0 - dy - dx],
    ];
    verf(huid, binnen(blik, band), stof, kleur, stoffen);
  }
}

const sleutel = (q: Punt): string =>
  `${Math.round(q.p[0] * 2e4)},${Math.round(q.p[1] * 2e4)},${Math.round(q.p[2] * 2e4)}`;

/** The edges around a region, each in the direction in which its face lists them. */
export function randen(gebied: Huid): [Punt, Punt][] {
  const alle = new Map<string, [Punt, Punt]>();
  for (const { hoeken } of gebied) {
    hoeken.forEach((a, i) => {
      const b = hoeken[(i + 1) % hoeken.length];
      const [ka, kb] = [sleutel(a), sleutel(b)];
      if (ka === kb) return;
      if (!alle.delete(`${kb}|${ka}`)) alle.set(`${ka}|${kb}`, [a, b]);
    });
  }
  return [...alle.values()].filter(([a, b]) => a.p[0] > 1e-4 || b.p[0] > 1e-4);
}

/**
 * Sinks a region into the body: its faces move along `weg`, and walls join them to the edge that
 * they left.
 */
export function verdiep(
  huid: Huid,
  gebied: Huid,
  weg: (q: Punt) => Vec3,
  stof: Stof,
  bodem: Vec3,
  wand: Vec3,
): void {
  const zak = (q: Punt): Punt => {
    const [x, y, z] = weg(q);
    return { ...q, p: [Math.max(0, q.p[0] + x), q.p[1] + y, q.p[2] + z] };
  };
  for (const [a, b] of randen(gebied)) {
    const c = zak(b);
    const d = zak(a);
    const n = V3.norm(V3.cross(V3.sub(c.p, a.p), V3.sub(d.p, b.p)));
    const hoeken = [a, b, c, d].map((q) => ({ ...q, n }));
    huid.push({ hoeken, stof, kleur: wand });
  }
  const nieuw = new Map<Punt, Punt>();
  const zakEens = (q: Punt): Punt => {
    let r = nieuw.get(q);
    if (!r) nieuw.set(q, (r = zak(q)));
    return r;
  };
  for (const v of gebied) huid.push({ hoeken: v.hoeken.map(zakEens), stof, kleur: bodem });
}

/** Both halves as triangles; faces of one colour share their corners. */
export function naarMesh(m: MeshData, huid: Huid): void {
  const perKleur = new Map<string, Vlak[]>();
  for (const v of huid) {
    const k = v.kleur.join();
    const lijst = perKleur.get(k);
    if (lijst) lijst.push(v);
    else perKleur.set(k, [v]);
  }
  const eerste = m.p.length / 3;
  const begin = m.i.length;
  for (const vlakken of perKleur.values()) {
    const nummers = new Map<Punt, number>();
    for (const { hoeken, kleur } of vlakken) {
      const nrs = hoeken.map((q) => {
        let nr = nummers.get(q);
        if (nr === undefined) {
          nummers.set(q, (nr = m.p.length / 3));
          m.p.push(q.p[0], q.p[1], q.p[2]);
          m.n.push(q.n[0], q.n[1], q.n[2]);
          m.c.push(kleur[0], kleur[1], kleur[2]);
        }
        return nr;
      });
      for (let i = 1; i < nrs.length - 1; i++) m.i.push(nrs[0], nrs[i], nrs[i + 1]);
    }
  }
  const half = m.p.length / 3 - eerste;
  for (let o = eerste * 3, eind = m.p.length; o < eind; o += 3) {
    m.p.push(-m.p[o], m.p[o + 1], m.p[o + 2]);
    m.n.push(-m.n[o], m.n[o + 1], m.n[o + 2]);
    m.c.push(m.c[o], m.c[o + 1], m.c[o + 2]);
  }
  for (let t = begin, eind = m.i.length; t < eind; t += 3) {
    m.i.push(m.i[t] + half, m.i[t + 2] + half, m.i[t + 1] + half);
  }
}
