/** The shapes of the items: rockets, spike mat, spiked hubs, boxes. Lengths in metres. */
import * as THREE from 'three';

export interface ShapePart {
  geo: THREE.BufferGeometry;
  colour: THREE.ColorRepresentation;
  /** where it stands in the whole */
  at?: THREE.Matrix4;
}

const UP = new THREE.Vector3(0, 1, 0);

export const placedAt = (x = 0, y = 0, z = 0, rx = 0, ry = 0, rz = 0, scale = 1): THREE.Matrix4 =>
  new THREE.Matrix4().compose(
    new THREE.Vector3(x, y, z),
    new THREE.Quaternion().setFromEuler(new THREE.Euler(rx, ry, rz)),
    new THREE.Vector3(scale, scale, scale),
  );

/** Turns what points up along another direction. */
const along = (direction: THREE.Vector3, x = 0, y = 0, z = 0): THREE.Matrix4 =>
  new THREE.Matrix4()
    .makeRotationFromQuaternion(
      new THREE.Quaternion().setFromUnitVectors(UP, direction.clone().normalize()),
    )
    .setPosition(x, y, z);

/** One geometry out of many parts, each in its own colour. */
export function mergeColoured(parts: readonly ShapePart[]): THREE.BufferGeometry {
  const p: number[] = [];
  const n: number[] = [];
  const c: number[] = [];
  const tint = new THREE.Color();
  for (const { geo, colour, at: place } of parts) {
    const flat = geo.index ? geo.toNonIndexed() : geo.clone();
    if (place) flat.applyMatrix4(place);
    const { position, normal } = flat.attributes;
    tint.set(colour);
    for (let i = 0; i < position.count; i++) {
      p.push(position.getX(i), position.getY(i), position.getZ(i));
      n.push(normal.getX(i), normal.getY(i), normal.getZ(i));
      c.push(tint.r, tint.g, tint.b);
    }
  }
  const out = new THREE.BufferGeometry();
  out.setAttribute('position', new THREE.Float32BufferAttribute(p, 3));
  out.setAttribute('normal', new THREE.Float32BufferAttribute(n, 3));
  out.setAttribute('color', new THREE.Float32BufferAttribute(c, 3));
  return out;
}

const ROCKET_SIZE = 1.25;
const BODY = [
  [0, -0.55],
  [0.12, -0.55],
  [0.17, -0.45],
  [0.18, 0.2],
  [0.16, 0.42],
  [0.1, 0.6],
  [0, 0.72],
] as const;
const NOSE = [
  [0.182, 0.36],
  [0.165, 0.42],
  [0.12, 0.6],
  [0, 0.76],
] as const;

/** A turned shape that lies along +z. */
const turned = (line: readonly (readonly [number, number])[], steps = 20): THREE.BufferGeometry =>
  new THREE.LatheGeometry(
    line.map(([r, z]) => new THREE.Vector2(r, z)),
    steps,
  ).rotateX(Math.PI / 2);

function fin(): THREE.BufferGeometry {
  const outline = new THREE.Shape();
  for (const [z, r] of [
    [-0.14, 0.1],
    [0.2, 0.14],
    [-0.02, 0.4],
    [-0.24, 0.42],
  ])
    outline.lineTo(z - 0.28, r);
  // Drawn in the xy plane, it stands along the body.
  return new THREE.ExtrudeGeometry(outline, { depth: 0.03, bevelEnabled: false })
    .translate(0, 0, -0.015)
    .rotateY(-Math.PI / 2);
}

/** A rocket whose nose points along +z; the leader's one is blue and has wings. */
export function rocketShape(blue: boolean): THREE.BufferGeometry {
  const loud = blue ? 0x2563eb : 0xdc2626;
  const parts: ShapePart[] = [
    { geo: turned(BODY), colour: 0xf8fafc },
    { geo: turned(NOSE), colour: loud },
    {
      geo: new THREE.CylinderGeometry(0.185, 0.185, 0.08, 20).rotateX(Math.PI / 2),
      colour: 0x111827,
      at: placedAt(0, 0, 0.05),
    },
    {
      geo: new THREE.CylinderGeometry(0.13, 0.1, 0.14, 16).rotateX(-Math.PI / 2),
      colour: 0x111827,
      at: placedAt(0, 0, -0.6),
    },
  ];
  for (let k = 0; k < 4; k++)
    parts.push({
      geo: fin(),
      colour: loud,
      at: placedAt(0, 0, 0, 0, 0, (k * Math.PI) / 2 + Math.PI / 4),
    });
  if (blue)
    parts.push({
      geo: new THREE.BoxGeometry(1.3, 0.04, 0.26),
      colour: 0x93c5fd,
      at: placedAt(0, 0, 0.08),
    });
  return mergeColoured(parts).scale(ROCKET_SIZE, ROCKET_SIZE, ROCKET_SIZE);
}

/** The mat lies across the road: 6 m along x, its spikes up. */
export function spikeMatShape(): THREE.BufferGeometry {
  const parts: ShapePart[] = [
    { geo: new THREE.BoxGeometry(6, 0.07, 1.1), colour: 0x1f2937, at: placedAt(0, 0.035) },
  ];
  for (const z of [-0.6, 0.6])
    for (let k = 0; k < 20; k++)
      parts.push({
        geo: new THREE.BoxGeometry(0.3, 0.1, 0.16),
        colour: k % 2 ? 0x111111 : 0xfacc15,
        at: placedAt(-2.85 + 0.3 * k, 0.05, z),
      });
  const pin = new THREE.ConeGeometry(0.06, 0.34, 6);
  for (let q = 0; q < 72; q++) {
    const lean = (k: number): number => 0.4 * (((q * k) % 1) - 0.5);
    parts.push({
      geo: pin,
      colour: 0xe5e7eb,
      at: placedAt(
        -2.8 + 0.245 * (q % 24),
        0.2,
        -0.36 + 0.36 * Math.floor(q / 24),
        lean(0.618),
        0,
        lean(0.377),
      ),
    });
  }
  return mergeColoured(parts);
}

/** A cone with its base at the origin and its tip along +x. */
const spike = (r: number, length: number, sides: number): THREE.BufferGeometry =>
  new THREE.ConeGeometry(r, length, sides).translate(0, length / 2, 0).rotateZ(-Math.PI / 2);

/** A spiked hub on the axle, pointing out along +x: its metal, and what glows on it. */
export function spikedHub(): { metal: THREE.BufferGeometry; glow: THREE.BufferGeometry } {
  const CHROME = 0xe5e7eb;
  const HOT = 0xff3a12;
  const tip = spike(0.04, 0.15, 8);
  const metal: ShapePart[] = [
    {
      geo: new THREE.CylinderGeometry(0.34, 0.3, 0.16, 20).rotateZ(-Math.PI / 2),
      colour: 0xffb02e,
      at: placedAt(0.08),
    },
    { geo: spike(0.15, 0.95, 14), colour: CHROME, at: placedAt(0.14) },
  ];
  const glow: ShapePart[] = [
    {
      geo: new THREE.TorusGeometry(0.36, 0.04, 8, 28).rotateY(Math.PI / 2),
      colour: HOT,
      at: placedAt(0.1),
    },
    { geo: tip, colour: HOT, at: placedAt(1) },
  ];
  const arm = spike(0.075, 0.5, 10).rotateZ(Math.PI / 2);
  const armTip = spike(0.04, 0.15, 8).rotateZ(Math.PI / 2);
  for (let k = 0; k < 8; k++) {
    const a = (k / 8) * 2 * Math.PI;
    const c = Math.cos(a);
    const s = Math.sin(a);
    const out = new THREE.Vector3(0.85, 0.52 * c, 0.52 * s);
    metal.push({ geo: arm, colour: CHROME, at: along(out, 0.12, 0.24 * c, 0.24 * s) });
    out.normalize();
    glow.push({
      geo: armTip,
      colour: HOT,
      at: along(out, 0.12 + 0.42 * out.x, 0.24 * c + 0.42 * out.y, 0.24 * s + 0.42 * out.z),
    });
  }
  return { metal: mergeColoured(metal), glow: mergeColoured(glow) };
}

/** The twelve edges of a cube as thin beams. */
export function cubeEdges(size: number, beam: number): THREE.BufferGeometry {
  const parts: ShapePart[] = [];
  const h = size / 2;
  for (const a of [-h, h])
    for (const b of [-h, h]) {
      parts.push({
        geo: new THREE.BoxGeometry(size + beam, beam, beam),
        colour: 0xffffff,
        at: placedAt(0, a, b),
      });
      parts.push({
        geo: new THREE.BoxGeometry(beam, size + beam, beam),
        colour: 0xffffff,
        at: placedAt(a, 0, b),
      });
      parts.push({
        geo: new THREE.BoxGeometry(beam, beam, size + beam),
        colour: 0xffffff,
        at: placedAt(a, b, 0),
      });
    }
  return mergeColoured(parts);
}

/** A flat ring of radius 1 that is bright near its outer edge and fades to both sides. */
export function softRing(): THREE.BufferGeometry {
  const geo = new THREE.RingGeometry(0.55, 1, 48, 4).rotateX(-Math.PI / 2);
  const { position } = geo.attributes;
  const c = new Float32Array(3 * position.count);
  for (let i = 0; i < position.count; i++) {
    const r = Math.hypot(position.getX(i), position.getZ(i));
    c.fill(r > 0.97 ? 0 : Math.max(0, (r - 0.55) / 0.34) ** 2, 3 * i, 3 * i + 3);
  }
  geo.setAttribute('color', new THREE.BufferAttribute(c, 3));
  return geo;
}
