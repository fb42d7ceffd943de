import type * as THREE from 'three';
import { guarded } from '../../core/guard';
import { ownValue } from '../../core/storage';

type Kleur = readonly [r: number, g: number, b: number];
const GLAS: Kleur = [13, 18, 33];
const ZWART: Kleur = [9, 9, 10];
const LAK: Kleur = [255, 0, 255];
const is = (a: Kleur, b: Kleur) => a[0] === b[0] && a[1] === b[1] && a[2] === b[2];

/**
 * What becomes of a colour: `h` and `l` tell how high and how far forward it lies in the body's box
 * (0..1), `n` where its surface faces. Undefined leaves it.
 */
type Regel = (k: Kleur, h: number, l: number, n: Kleur) => Kleur | undefined;

/** Glass low on a body is no window. */
const onderGlas: Regel = (k, h, _, n) =>
  is(k, GLAS) && h < 0.42 && n[1] < 0.3 ? ZWART : undefined;

/** Panels that models leave black, grey or ready painted, made to take the player's paint. */
const GK174_LAKREGELS: Readonly<Record<string, readonly Regel[]>> = {
  imperator: [
    (k, h, l, n) => (is(k, ZWART) && h > 0.33 && n[2] > -0.55 && l < 0.7 ? LAK : undefined),
    onderGlas,
  ],
  tokai: [
    ([r, g, b]) => {
      if (Math.max(r, g, b) < 45 || (r > 150 && g < 70 && b < 70)) return undefined;
      const licht = Math.round(1.15 * (0.3 * r + 0.59 * g + 0.11 * b));
      const v = Math.min(255, Math.max(120, licht));
      return [v, 0, v];
    },
  ],
  coupe: [
    (k, h, l, n) => {
      const deur = Math.abs(n[0]) > 0.5 && h > 0.12 && h < 0.5 && l > 0.3 && l < 0.72;
      return is(k, ZWART) && deur ? [130, 0, 130] : undefined;
    },
  ],
  elektra: [
    ([r, g, b], h, _, n) => {
      const m = Math.max(r, g, b);
      const grijs = m >= 30 && m <= 46 && m - Math.min(r, g, b) < 4;
      return grijs && h > 0.45 && n[1] > -0.2 ? LAK : undefined;
    },
  ],
  canyon: [(k, h, l) => (is(k, GLAS) && (h < 0.5 || l < 0.4) ? ZWART : undefined)],
  skyrunner: [onderGlas],
  stallion: [onderGlas],
  kiwami: [onderGlas],
  ronin: [onderGlas],
  pocket: [onderGlas],
  classico: [onderGlas],
  voltwedge: [onderGlas],
  bavaro: [onderGlas],
};

/** Turns triangles around that look away from where their normals point. */
export function gk174Winding(geo: THREE.BufferGeometry): void {
  const { index } = geo;
  const { position: p, normal: n } = geo.attributes;
  if (!index || !n) return;
  const u = [0, 0, 0];
  const v = [0, 0, 0];
  const s = [0, 0, 0];
  for (let i = 0; i < index.count; i += 3) {
    const a = index.getX(i);
    const b = index.getX(i + 1);
    const c = index.getX(i + 2);
    for (let k = 0; k < 3; k++) {
      u[k] = p.getComponent(b, k) - p.getComponent(a, k);
      v[k] = p.getComponent(c, k) - p.getComponent(a, k);
      s[k] = n.getComponent(a, k) + n.getComponent(b, k) + n.getComponent(c, k);
    }
    const mee =
      s[0] * (u[1] * v[2] - u[2] * v[1]) +
      s[1] * (u[2] * v[0] - u[0] * v[2]) +
      s[2] * (u[0] * v[1] - u[1] * v[0]);
    if (mee >= 0) continue;
    index.setX(i + 1, c);
    index.setX(i + 2, b);
  }
}

/** Applies the paint rules of a model to the colours of its body. */
export function gk174Lakregels(sleutel: string, geo: THREE.BufferGeometry): void {
  const regels = ownValue(GK174_LAKREGELS, sleutel);
  const { position: p, normal: n, color: c } = geo.attributes;
  if (!regels || !c) return;
  geo.computeBoundingBox();
  const doos = geo.boundingBox;
  if (!doos) return;
  const hoog = doos.max.y - doos.min.y || 1;
  const lang = doos.max.z - doos.min.z || 1;
  const heel = (v: number) => Math.round(v * 255);
  for (let i = 0; i < c.count; i++) {
    const kleur: Kleur = [heel(c.getX(i)), heel(c.getY(i)), heel(c.getZ(i))];
    const h = (p.getY(i) - doos.min.y) / hoog;
    const l = (p.getZ(i) - doos.min.z) / lang;
    const normaal: Kleur = [n.getX(i), n.getY(i), n.getZ(i)];
    for (const regel of regels) {
      const nieuw = regel(kleur, h, l, normaal);
      if (!nieuw) continue;
      c.setXYZ(i, nieuw[0] / 255, nieuw[1] / 255, nieuw[2] / 255);
      break;
    }
  }
}

/**
 * Smooths the normals of vertices that lie in one place: each takes the mean of those that differ
 * from its own by less than an angle, given as its cosine.
 */
export function gk177Glad(geo: THREE.BufferGeometry, grens = Math.cos((40 * Math.PI) / 180)): void {
  const { position: p, normal: n } = geo.attributes;
  const groepen = new Map<string, number[]>();
  for (let i = 0; i < p.count; i++) {
    const plek = [p.getX(i), p.getY(i), p.getZ(i)].map((v) => Math.round(v * 2000)).join();
    const groep = groepen.get(plek);
    if (groep) groep.push(i);
    else groepen.set(plek, [i]);
  }
  for (const groep of groepen.values()) {
    if (groep.length < 2) continue;
    const oud = groep.map((i): Kleur => [n.getX(i), n.getY(i), n.getZ(i)]);
    groep.forEach((i, nr) => {
      const [x, y, z] = oud[nr];
      const som = [0, 0, 0];
      for (const q of oud) {
        if (q[0] * x + q[1] * y + q[2] * z < grens) continue;
        for (let k = 0; k < 3; k++) som[k] += q[k];
      }
      const lengte = Math.hypot(som[0], som[1], som[2]);
      if (lengte > 1e-6) n.setXYZ(i, som[0] / lengte, som[1] / lengte, som[2] / lengte);
    });
  }
}

/** Repairs a model right after it was decoded, once; a failing step leaves the parts as they stand. */
export function herstelModel(
  sleutel: string,
  body: THREE.BufferGeometry,
  lampen: readonly THREE.BufferGeometry[],
): void {
  guarded(`gfx2 repair ${sleutel}`, () => {
    for (const geo of [body, ...lampen]) gk174Winding(geo);
    gk174Lakregels(sleutel, body);
  });
  guarded(`gfx2 smooth ${sleutel}`, () => gk177Glad(body));
}
