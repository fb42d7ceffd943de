import type * as THREE from 'three';
import { layerOn } from '../../core/base/address';
import { guarded } from '../../core/base/guard';
import { ownValue } from '../../core/base/storage';

type Colour = readonly [r: number, g: number, b: number];
const GLASS: Colour = [13, 18, 33];
const BLACK: Colour = [9, 9, 10];
const PAINT: Colour = [255, 0, 255];
const is = (a: Colour, b: Colour) => a[0] === b[0] && a[1] === b[1] && a[2] === b[2];

/**
 * What becomes of a colour: `h` and `l` tell how high and how far forward it lies in the body's box
 * (0..1), `n` where its surface faces. Undefined leaves it.
 */
type Rule = (k: Colour, h: number, l: number, n: Colour) => Colour | undefined;

/** Glass low on a body is no window. */
const lowGlass: Rule = (k, h, _, n) => (is(k, GLASS) && h < 0.42 && n[1] < 0.3 ? BLACK : undefined);

/** Panels that models leave black, grey or ready painted, made to take the player's paint. */
const GK174_LAKREGELS: Readonly<Record<string, readonly Rule[]>> = {
  imperator: [
    (k, h, l, n) => (is(k, BLACK) && h > 0.33 && n[2] > -0.55 && l < 0.7 ? PAINT : undefined),
    lowGlass,
  ],
  tokai: [
    ([r, g, b]) => {
      if (Math.max(r, g, b) < 45 || (r > 150 && g < 70 && b < 70)) return undefined;
      const light = Math.round(1.15 * (0.3 * r + 0.59 * g + 0.11 * b));
      const v = Math.min(255, Math.max(120, light));
      return [v, 0, v];
    },
  ],
  coupe: [
    (k, h, l, n) => {
      const door = Math.abs(n[0]) > 0.5 && h > 0.12 && h < 0.5 && l > 0.3 && l < 0.72;
      return is(k, BLACK) && door ? [130, 0, 130] : undefined;
    },
  ],
  elektra: [
    ([r, g, b], h, _, n) => {
      const m = Math.max(r, g, b);
      const grey = m >= 30 && m <= 46 && m - Math.min(r, g, b) < 4;
      return grey && h > 0.45 && n[1] > -0.2 ? PAINT : undefined;
    },
  ],
  canyon: [(k, h, l) => (is(k, GLASS) && (h < 0.5 || l < 0.4) ? BLACK : undefined)],
  skyrunner: [lowGlass],
  stallion: [lowGlass],
  kiwami: [lowGlass],
  ronin: [lowGlass],
  pocket: [lowGlass],
  classico: [lowGlass],
  voltwedge: [lowGlass],
  bavaro: [lowGlass],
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
    const along =
      s[0] * (u[1] * v[2] - u[2] * v[1]) +
      s[1] * (u[2] * v[0] - u[0] * v[2]) +
      s[2] * (u[0] * v[1] - u[1] * v[0]);
    if (along >= 0) continue;
    index.setX(i + 1, c);
    index.setX(i + 2, b);
  }
}

/** Applies the paint rules of a model to the colours of its body. */
export function gk174Lakregels(key: string, geo: THREE.BufferGeometry): void {
  const rules = ownValue(GK174_LAKREGELS, key);
  const { position: p, normal: n, color: c } = geo.attributes;
  if (!rules || !c) return;
  geo.computeBoundingBox();
  const box = geo.boundingBox;
  if (!box) return;
  const high = box.max.y - box.min.y || 1;
  const long = box.max.z - box.min.z || 1;
  const whole = (v: number) => Math.round(v * 255);
  for (let i = 0; i < c.count; i++) {
    const colour: Colour = [whole(c.getX(i)), whole(c.getY(i)), whole(c.getZ(i))];
    const h = (p.getY(i) - box.min.y) / high;
    const l = (p.getZ(i) - box.min.z) / long;
    const normal: Colour = [n.getX(i), n.getY(i), n.getZ(i)];
    for (const rule of rules) {
      const fresh = rule(colour, h, l, normal);
      if (!fresh) continue;
      c.setXYZ(i, fresh[0] / 255, fresh[1] / 255, fresh[2] / 255);
      break;
    }
  }
}

/**
 * Smooths the normals of vertices that lie in one place: each takes the mean of those that differ
 * from its own by less than an angle, given as its cosine.
 */
export function gk177Glad(geo: THREE.BufferGeometry, limit = Math.cos((40 * Math.PI) / 180)): void {
  const { position: p, normal: n } = geo.attributes;
  const groups = new Map<string, number[]>();
  for (let i = 0; i < p.count; i++) {
    const place = [p.getX(i), p.getY(i), p.getZ(i)].map((v) => Math.round(v * 2000)).join();
    const group = groups.get(place);
    if (group) group.push(i);
    else groups.set(place, [i]);
  }
  for (const group of groups.values()) {
    if (group.length < 2) continue;
    const old = group.map((i): Colour => [n.getX(i), n.getY(i), n.getZ(i)]);
    group.forEach((i, nr) => {
      const [x, y, z] = old[nr];
      const sum = [0, 0, 0];
      for (const q of old) {
        if (q[0] * x + q[1] * y + q[2] * z < limit) continue;
        for (let k = 0; k < 3; k++) sum[k] += q[k];
      }
      const length = Math.hypot(sum[0], sum[1], sum[2]);
      if (length > 1e-6) n.setXYZ(i, sum[0] / length, sum[1] / length, sum[2] / length);
    });
  }
}

/** Repairs a model right after it was decoded, once; a failing step leaves the parts as they stand. */
export function repairModel(
  key: string,
  body: THREE.BufferGeometry,
  lamps: readonly THREE.BufferGeometry[],
): void {
  guarded(`gfx2 repair ${key}`, () => {
    for (const geo of [body, ...lamps]) gk174Winding(geo);
    gk174Lakregels(key, body);
  });
  if (layerOn('v177')) guarded(`gfx2 smooth ${key}`, () => gk177Glad(body));
}
