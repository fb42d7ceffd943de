import * as THREE from 'three';
import { type DraaiPunt, gedraaid } from '../base/lathe';
import type { VelgStijl, WheelOptions } from './rimstyles';

/** A point of the wheel's face as seen from outside: to the right and up (m). */
export type VlakPunt = readonly [u: number, v: number];

/** Barrel and lip; `vlakX` is where the front of the spokes lies on the axle. */
export function maakVelgRand(
  o: WheelOptions,
  stijl: VelgStijl,
  lipMat: THREE.Material,
  binnenMat: THREE.Material,
): { groep: THREE.Group; vlakX: number } {
  const r0 = o.rimR;
  const lipX = o.hw - 0.004;
  const vlakX = lipX - stijl.diep;
  const trede: DraaiPunt = [r0 - 0.024, vlakX - 0.01];
  const ton: DraaiPunt[] = [
    [r0 - 0.012, -o.hw + 0.02],
    [r0 + 0.006, -o.hw + 0.012],
    [r0 + 0.006, -o.hw + 0.026],
    [r0 - 0.018, -o.hw + 0.032],
    [r0 - 0.026, -0.2 * o.hw],
    [r0 - 0.04, 0.25 * o.hw],
    trede,
  ];
  const rand: DraaiPunt[] = [
    trede,
    [r0 - 0.02 - stijl.lip, vlakX],
    [r0 - 0.012 - 0.2 * stijl.lip, lipX - 0.006],
    [r0 - 0.004, lipX],
    [r0 + 0.008, lipX - 0.002],
    [r0 + 0.012, lipX - 0.016],
    [r0 - 0.004, lipX - 0.026],
  ];
  const groep = new THREE.Group();
  groep.add(
    new THREE.Mesh(o.grof ? gedraaid(ton, 24, [0, 4, 6]) : gedraaid(ton, 64), binnenMat),
    new THREE.Mesh(
      o.grof ? gedraaid(rand, 36, [0, 1, 2, 3, 5]) : gedraaid(inDerden(rand), 128),
      lipMat,
    ),
  );
  return { groep, vlakX };
}

/** Extra points on every span, so that the highlight keeps close to the edges of the lip. */
function inDerden(lijn: readonly DraaiPunt[]): DraaiPunt[] {
  const uit: DraaiPunt[] = [];
  for (let i = 0; i < lijn.length - 1; i++) {
    const [r, x] = lijn[i];
    const [r1, x1] = lijn[i + 1];
    for (const t of [0, 1 / 3, 2 / 3]) uit.push([r + (r1 - r) * t, x + (x1 - x) * t]);
  }
  uit.push(lijn[lijn.length - 1]);
  return uit;
}

/** Rounds a closed outline by cutting its corners. */
export function chaikin(lijn: readonly VlakPunt[], keren: number): VlakPunt[] {
  let uit = [...lijn];
  for (let k = 0; k < keren; k++) {
    const ronder: VlakPunt[] = [];
    uit.forEach(([au, av], i) => {
      const [bu, bv] = uit[(i + 1) % uit.length];
      ronder.push([0.75 * au + 0.25 * bu, 0.75 * av + 0.25 * bv]);
      ronder.push([0.25 * au + 0.75 * bu, 0.25 * av + 0.75 * bv]);
    });
    uit = ronder;
  }
  return uit;
}

const ROND = 2 * Math.PI;
const opBoog = (r: number, a: number): VlakPunt => [r * Math.cos(a), r * Math.sin(a)];

const cirkel = (r: number, n: number): VlakPunt[] =>
  Array.from({ length: n }, (_, i) => opBoog(r, (i / n) * ROND));

/** Rounded edge of the spokes: how deep it reaches and how far it stands out (m). */
const RAND_DIEP = 0.006;
const RAND_BREED = 0.0035;

/** How far the face of a rim lies behind its rim at a distance from the axle (m). */
const ingedrukt = (hol: number, schijfR: number, r: number): number =>
  hol * Math.max(0, 1 - r / schijfR) ** 1.4;

/** The disc that the spokes are cut from ends a little inside the rim. */
const schijfStraal = (o: WheelOptions): number => o.rimR - 0.018;

/** Where the front of the spokes lies on the axle at a distance from it, given that of the rim. */
export const spaakX = (o: WheelOptions, stijl: VelgStijl, vlakX: number, r: number): number =>
  vlakX - ingedrukt(stijl.dish, schijfStraal(o), r);

/** The spokes, cut out of a disc. The front's rounded edge reaches 6 mm beyond `dikte`. */
export function maakSpaakvlak(
  o: WheelOptions,
  stijl: VelgStijl,
  vlakMat: THREE.Material,
  zijMat: THREE.Material,
): { groep: THREE.Group; dikte: number } {
  const dikte = stijl.aero ? 0.012 : 0.026;
  const schijfR = schijfStraal(o);
  const groep = new THREE.Group();
  const keren = o.grof ? (stijl.spaken > 8 ? 0 : 1) : 2;
  const n = o.grof ? 36 : 96;
  const plaat = (rand: readonly VlakPunt[], gaten: readonly (readonly VlakPunt[])[]) => {
    const geo = uitgesneden(rand, gaten, {
      dikte,
      stappen: o.grof ? 0 : 3,
      hol: stijl.dish,
      schijfR,
    });
    groep.add(new THREE.Mesh(geo, [vlakMat, zijMat]));
  };
  if (stijl.mesh) {
    plaat(cirkel(schijfR, n), [cirkel(schijfR - 0.022, n)]);
    plaat(cirkel(0.1, n / 2), []);
    kruisspaken(groep, stijl, schijfR, dikte, vlakMat, zijMat);
  } else {
    const fijn = o.grof ? 0.4 : 1;
    const gaten = stijl.aero ? koelsleuven(stijl, schijfR, fijn) : vensters(stijl, schijfR, fijn);
    plaat(
      cirkel(schijfR, n),
      gaten.map((g) => chaikin(g, keren)),
    );
  }
  return { groep, dikte };
}

/** Slot along a spoke; its half width grows from the first to the second value. */
function sleuf(
  a: number,
  r0: number,
  r1: number,
  w0: number,
  w1: number,
  twist: (r: number) => number,
  fijn: number,
): VlakPunt[] {
  const n = Math.round(10 * fijn);
  const lijn: VlakPunt[] = [];
  const kant = (i: number, s: number) => {
    const t = i / n;
    const r = r0 + (r1 - r0) * t;
    lijn.push(opBoog(r, a + s * Math.asin((w0 + (w1 - w0) * t) / r) + twist(r)));
  };
  for (let i = 0; i <= n; i++) kant(i, 1);
  for (let i = n; i >= 0; i--) kant(i, -1);
  return lijn;
}

const koelsleuven = (stijl: VelgStijl, schijfR: number, fijn: number): VlakPunt[][] =>
  Array.from({ length: stijl.spaken }, (_, k) =>
    sleuf((ROND * (k + 0.5)) / stijl.spaken, 0.16, schijfR - 0.03, 0.008, 0.016, () => 0, fijn),
  );

/** The openings between the spokes, and the slots in them. */
function vensters(stijl: VelgStijl, schijfR: number, fijn: number): VlakPunt[][] {
  const [w0, w1] = stijl.breed ?? [0.03, 0.03];
  const n = stijl.spaken;
  // At least 28 % of every pitch stays open.
  const meest = Math.sin((0.72 * Math.PI) / n);
  const ro = schijfR - 0.014;
  const ri = Math.max(0.085, w0 / meest);
  const langs = (r: number) => (r - ri) / (ro - ri);
  const half = (r: number) => Math.min(w0 + (w1 - w0) * langs(r), r * meest);
  const rand = (r: number) => Math.asin(Math.min(0.9, half(r) / r));
  const twist = (r: number) => (stijl.twist ?? 0) * langs(r) ** 2;
  const gaten: VlakPunt[][] = [];
  const stappen = Math.round(12 * fijn);
  for (let k = 0; k < n; k++) {
    const a0 = (ROND * k) / n;
    const a1 = (ROND * (k + 1)) / n;
    const venster: VlakPunt[] = [];
    const langsSpaak = (i: number, a: number, s: number) => {
      const r = ri + ((ro - ri) * i) / stappen;
      venster.push(opBoog(r, a + s * rand(r) + twist(r)));
    };
    const boog = (r: number, stukken: number, terug: boolean) => {
      const van = a0 + rand(r);
      const tot = a1 - rand(r);
      for (let i = 1; i < stukken; i++) {
        const t = terug ? 1 - i / stukken : i / stukken;
        venster.push(opBoog(r, van + (tot - van) * t + twist(r)));
      }
    };
    for (let i = 0; i <= stappen; i++) langsSpaak(i, a0, 1);
    boog(ro, Math.round(8 * fijn), false);
    for (let i = stappen; i >= 0; i--) langsSpaak(i, a1, -1);
    boog(ri, Math.round(6 * fijn), true);
    gaten.push(venster);
    if (stijl.split) gaten.push(sleuf(a0, 0.12, ro - 0.03, 0.002, 0.007, twist, fijn));
    if (stijl.y) {
      gaten.push(sleuf(a0, ri + 0.42 * (ro - ri), ro - 0.02, 0.002, 0.62 * half(ro), twist, fijn));
    }
  }
  return gaten;
}

/** Bars that cross on their way from the hub to the rim. */
function kruisspaken(
  groep: THREE.Group,
  stijl: VelgStijl,
  schijfR: number,
  dikte: number,
  vlakMat: THREE.Material,
  zijMat: THREE.Material,
): void {
  const x = 0.6 * dikte - 0.4 * stijl.dish;
  for (let m = 0; m < stijl.spaken; m++) {
    const a0 = (ROND * m) / stijl.spaken;
    for (const s of [-1, 1]) {
      const [au, av] = opBoog(0.09, a0);
      const [bu, bv] = opBoog(schijfR - 0.02, a0 + (s * 1.6 * Math.PI) / stijl.spaken);
      const lengte = Math.hypot(bu - au, bv - av);
      const staaf = new THREE.Mesh(new THREE.BoxGeometry(0.016, 0.018, lengte), [
        vlakMat,
        ...Array<THREE.Material>(5).fill(zijMat),
      ]);
      // The face's u axis runs toward -z.
      staaf.position.set(x + (s > 0 ? 0.004 : 0), (av + bv) / 2, -(au + bu) / 2);
      staaf.rotation.x = Math.atan2(bv - av, bu - au);
      groep.add(staaf);
    }
  }
}

interface Plaat {
  dikte: number;
  /** steps of the rounded edge; 0 leaves it sharp, and the plate without a back */
  stappen: number;
  /** how far the middle is pressed in, and the radius at which that begins */
  hol: number;
  schijfR: number;
}

/**
 * A plate cut from an outline with holes, its front toward +x with rounded edges. Material 0 is the
 * front and the back, material 1 the edges.
 */
function uitgesneden(
  rand: readonly VlakPunt[],
  gaten: readonly (readonly VlakPunt[])[],
  p: Plaat,
): THREE.BufferGeometry {
  const vec = (lijn: readonly VlakPunt[]) => lijn.map(([u, v]) => new THREE.Vector2(u, v));
  // The solid lies to the left of every outline.
  const lijnen = [rand, ...gaten].map(vec);
  lijnen.forEach((lijn, i) => {
    if (THREE.ShapeUtils.isClockWise(lijn) === (i === 0)) lijn.reverse();
  });
  const aantal = lijnen.reduce((som, l) => som + l.length, 0);
  const ringen = p.stappen + 2;
  const plek = new Float32Array(3 * aantal * (2 + ringen));
  const normaal = new Float32Array(plek.length);
  const driehoeken: number[] = [];
  let nr = 0;
  const punt = (u: number, v: number, x: number, nu: number, nv: number, nx: number) => {
    const r = Math.hypot(u, v) || 1e-6;
    const over = Math.max(0, 1 - r / p.schijfR);
    // A pressed-in surface leans toward the middle.
    const helling = over > 0 ? ((-1.4 * p.hol) / p.schijfR) * over ** 0.4 * nx : 0;
    const mu = nu + (helling * u) / r;
    const mv = nv + (helling * v) / r;
    const l = Math.hypot(mu, mv, nx) || 1;
    plek.set([x - ingedrukt(p.hol, p.schijfR, r), v, -u], 3 * nr);
    normaal.set([nx / l, mv / l, -mu / l], 3 * nr);
    return nr++;
  };

  // Outward directions at the corners, long enough to keep the edge's width around them.
  const uit = lijnen.map((lijn) =>
    lijn.map((b, i) => {
      const a = lijn[(i + lijn.length - 1) % lijn.length];
      const c = lijn[(i + 1) % lijn.length];
      const n1 = new THREE.Vector2(b.y - a.y, a.x - b.x).normalize();
      const n2 = new THREE.Vector2(c.y - b.y, b.x - c.x).normalize();
      return n1.add(n2).normalize();
    }),
  );

  const kappen = THREE.ShapeUtils.triangulateShape(lijnen[0], lijnen.slice(1));
  const voor = nr;
  for (const lijn of lijnen) for (const q of lijn) punt(q.x, q.y, p.dikte + RAND_DIEP, 0, 0, 1);
  const achter = nr;
  lijnen.forEach((lijn, k) => {
    lijn.forEach((q, i) => {
      const n = uit[k][i];
      punt(q.x + RAND_BREED * n.x, q.y + RAND_BREED * n.y, 0, 0, 0, -1);
    });
  });
  for (const [a, b, c] of kappen) {
    driehoeken.push(voor + a, voor + b, voor + c);
    if (p.stappen) driehoeken.push(achter + a, achter + c, achter + b);
  }
  const kapLengte = driehoeken.length;

  lijnen.forEach((lijn, k) => {
    const begin = nr;
    for (let ring = 0; ring < ringen; ring++) {
      const hoek = p.stappen ? (Math.min(1, ring / p.stappen) * Math.PI) / 2 : Math.PI / 2;
      const voorX = p.dikte + RAND_DIEP * (p.stappen ? Math.cos(hoek) : 1);
      const x = ring > p.stappen ? 0 : voorX;
      const buiten = Math.sin(hoek);
      lijn.forEach((q, i) => {
        const n = uit[k][i];
        const d = p.stappen ? RAND_BREED * buiten : 0;
        punt(q.x + d * n.x, q.y + d * n.y, x, n.x * buiten, n.y * buiten, Math.cos(hoek));
      });
    }
    const m = lijn.length;
    for (let ring = 0; ring < ringen - 1; ring++) {
      for (let i = 0; i < m; i++) {
        const a = begin + ring * m + i;
        const b = begin + ring * m + ((i + 1) % m);
        driehoeken.push(a, a + m, b, b, a + m, b + m);
      }
    }
  });

  const geo = new THREE.BufferGeometry();
  geo.setAttribute('position', new THREE.BufferAttribute(plek, 3));
  geo.setAttribute('normal', new THREE.BufferAttribute(normaal, 3));
  geo.setIndex(driehoeken);
  geo.addGroup(0, kapLengte, 0);
  geo.addGroup(kapLengte, driehoeken.length - kapLengte, 1);
  return geo;
}
