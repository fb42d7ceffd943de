/** The building blocks of interiors: each lays its shape into the interior or into the wheel. */
import * as THREE from 'three';
import type { Vec3 } from '../../core/base/math';
import { kwaliteit } from '../../core/base/quality';
import { LiveScreen } from './livescreen';
import type { DashData, DrawScreen } from './screens';
import { type CockpitSurface, SURFACE_NAME, type Surfaces, weaveNr } from './surfaces';

export interface CockpitScreen {
  screen: LiveScreen;
  teken: DrawScreen;
  /** lays out the picture of a moment, once the race is known */
  layOut?: (d: DashData) => void;
}

/** Ten shift lights in one mesh, from the driver's left. */
export const LED_COLOURS = [
  ...Array(4).fill('#22c55e'),
  ...Array(4).fill('#ef4444'),
  ...Array(2).fill('#60a5fa'),
] as readonly string[];

/** A frame inside the interior in which parts stand: a tilted screen, the steering wheel. */
export class PartFrame extends THREE.Object3D {
  constructor(
    position: Vec3,
    rotation: Vec3 = [0, 0, 0],
    /** turns with the steering, and so is a mesh of its own */
    readonly wheel = false,
  ) {
    super();
    this.position.set(...position);
    this.rotation.set(...rotation);
  }
}

/** A full turn about y: screens and mirrors look at the seat. */
export const TO_SEAT: Vec3 = [0, Math.PI, 0];

const v = (p: Vec3): THREE.Vector3 => new THREE.Vector3(...p);

class Pot {
  private readonly p: number[] = [];
  private readonly n: number[] = [];
  private readonly uv: number[] = [];
  private readonly c: number[] = [];
  private readonly s: number[] = [];
  private readonly i: number[] = [];

  add(
    geo: THREE.BufferGeometry,
    matrix: THREE.Matrix4,
    s: CockpitSurface,
    colours?: Float32Array,
  ): void {
    geo.applyMatrix4(matrix);
    const first = this.p.length / 3;
    const { position, normal, uv } = geo.attributes;
    const tint = new THREE.Color(s.colour);
    for (let k = 0; k < position.count; k++) {
      this.p.push(position.getX(k), position.getY(k), position.getZ(k));
      this.n.push(normal.getX(k), normal.getY(k), normal.getZ(k));
      this.uv.push((uv?.getX(k) ?? 0) * s.repeats, (uv?.getY(k) ?? 0) * s.repeats);
      if (colours) this.c.push(colours[3 * k], colours[3 * k + 1], colours[3 * k + 2]);
      else this.c.push(tint.r, tint.g, tint.b);
      this.s.push(weaveNr(s.weave), s.rough, s.metal, s.glow);
    }
    const corners = geo.index?.array ?? Array.from({ length: position.count }, (_, k) => k);
    for (const k of corners) this.i.push(first + k);
  }

  mesh(material: THREE.Material): THREE.Mesh {
    const geo = new THREE.BufferGeometry();
    const list = (values: number[], size: number) => new THREE.Float32BufferAttribute(values, size);
    geo.setAttribute('position', list(this.p, 3));
    geo.setAttribute('normal', list(this.n, 3));
    geo.setAttribute('uv', list(this.uv, 2));
    geo.setAttribute('color', list(this.c, 3));
    geo.setAttribute(SURFACE_NAME, list(this.s, 4));
    geo.setIndex(this.i);
    const mesh = new THREE.Mesh(geo, material);
    mesh.receiveShadow = true;
    return mesh;
  }
}

export class Interior {
  readonly schermen: CockpitScreen[] = [];
  /** what isn't merged: screens, glass and shift lights, with the frame in which they stand */
  readonly loose: { mesh: THREE.Mesh; frame?: PartFrame }[] = [];
  leds?: THREE.InstancedMesh<THREE.SphereGeometry, THREE.MeshBasicMaterial>;
  /** the forearms: from where to where with the wheel straight, in its frame */
  readonly arms: { sleeve: Pot; wrist: THREE.Vector3; elbow: THREE.Vector3 }[] = [];
  private readonly fixed = new Pot();
  private readonly turning = new Pot();
  private readonly fine = kwaliteit() === 'hoog' || kwaliteit() === 'ultra';

  constructor(readonly mat: Surfaces) {}

  /** The two merged meshes: what stands still, and the steering wheel with the hands. */
  merged(material: THREE.Material): { fixed: THREE.Mesh; turning: THREE.Mesh } {
    return { fixed: this.fixed.mesh(material), turning: this.turning.mesh(material) };
  }

  /** Fewer pieces on the lower levels. */
  private pieces(n: number): number {
    return this.fine ? n : Math.max(5, Math.round(0.55 * n));
  }

  voeg(
    geo: THREE.BufferGeometry,
    surface: CockpitSurface,
    place: THREE.Object3D = new THREE.Object3D(),
    frame?: PartFrame,
    colours?: Float32Array,
  ): void {
    place.updateMatrix();
    const matrix = place.matrix.clone();
    // The wheel's own place is that of its mesh.
    if (frame && !frame.wheel) {
      frame.updateMatrix();
      matrix.premultiply(frame.matrix);
    }
    (frame?.wheel ? this.turning : this.fixed).add(geo, matrix, surface, colours);
  }

  /** A closed tube from one point to another, with its radius at both. */
  staaf(
    p0: Vec3,
    p1: Vec3,
    r0: number,
    r1: number,
    s: CockpitSurface,
    frame?: PartFrame,
    segments = 18,
  ): void {
    const [a, b] = [v(p0), v(p1)];
    const place = new THREE.Object3D();
    place.position.copy(a).add(b).multiplyScalar(0.5);
    const way = b.clone().sub(a);
    place.quaternion.setFromUnitVectors(new THREE.Vector3(0, 1, 0), way.clone().normalize());
    const geo = new THREE.CylinderGeometry(r1, r0, way.length(), this.pieces(segments));
    this.voeg(geo, s, place, frame);
  }

  /** A rounded box around its place. */
  rdoos(
    [b, h, d]: Vec3,
    radius: number,
    s: CockpitSurface,
    position: Vec3,
    frame?: PartFrame,
    rotation: Vec3 = [0, 0, 0],
  ): void {
    const r = Math.min(Math.max(0.001, radius), Math.min(b, h) / 2 - 0.001);
    const bevel = 0.9 * Math.min(r, d / 2 - 0.001);
    const [x, y] = [b / 2, h / 2];
    const outline = new THREE.Shape();
    outline.moveTo(-x + r, -y);
    outline.lineTo(x - r, -y);
    outline.quadraticCurveTo(x, -y, x, -y + r);
    outline.lineTo(x, y - r);
    outline.quadraticCurveTo(x, y, x - r, y);
    outline.lineTo(-x + r, y);
    outline.quadraticCurveTo(-x, y, -x, y - r);
    outline.lineTo(-x, -y + r);
    outline.quadraticCurveTo(-x, -y, -x + r, -y);
    const depth = Math.max(0.001, d - 2 * bevel);
    const geo = new THREE.ExtrudeGeometry(outline, {
      depth,
      bevelThickness: bevel,
      bevelSize: 0.9 * bevel,
      bevelSegments: this.fine ? 4 : 1,
      curveSegments: this.fine ? 6 : 2,
    }).translate(0, 0, -depth / 2);
    scaleUv(geo, 1.6);
    this.voeg(geo, s, at(position, rotation), frame);
  }

  ellips(radii: Vec3, s: CockpitSurface, position: Vec3, frame?: PartFrame): void {
    const place = at(position);
    place.scale.set(...radii);
    const geo = new THREE.SphereGeometry(1, this.pieces(22), this.pieces(16));
    this.voeg(geo, s, place, frame);
  }

  /** A cylinder that lies along z: radius toward the seat and away from it, and its length. */
  trommel(
    r0: number,
    r1: number,
    long: number,
    s: CockpitSurface,
    position: Vec3,
    frame?: PartFrame,
    n = 24,
  ) {
    const geo = new THREE.CylinderGeometry(r1, r0, long, this.pieces(n)).rotateX(Math.PI / 2);
    this.voeg(geo, s, at(position), frame);
  }

  /** A flat disc that looks at the seat. */
  schijf(rx: number, ry: number, s: CockpitSurface, position: Vec3, frame?: PartFrame): void {
    const place = at(position, TO_SEAT);
    place.scale.set(rx, ry, 1);
    this.voeg(new THREE.CircleGeometry(1, this.pieces(28)), s, place, frame);
  }

  scherm(
    size: readonly [number, number],
    [w, h]: readonly [number, number],
    position: Vec3,
    rotation: Vec3,
    teken: DrawScreen,
    frame?: PartFrame,
  ): void {
    const screen = new LiveScreen(size, w, h);
    const { mesh } = screen;
    mesh.position.set(...position);
    mesh.rotation.set(...rotation);
    this.loose.push({ mesh, frame });
    this.schermen.push({ screen, teken });
  }

  /** The ten shift lights, so far apart, from the first one's place on. */
  lampjes([x, y, z]: Vec3, apart: number, radius: number): void {
    const material = new THREE.MeshBasicMaterial({ toneMapped: false, fog: false });
    const leds = new THREE.InstancedMesh(
      new THREE.SphereGeometry(radius, 10, 6),
      material,
      LED_COLOURS.length,
    );
    const place = new THREE.Matrix4();
    for (let l = 0; l < LED_COLOURS.length; l++) {
      leds.setMatrixAt(l, place.makeTranslation(x - apart * l, y, z));
      leds.setColorAt(l, new THREE.Color('#15181f'));
    }
    this.leds = leds;
    this.loose.push({ mesh: leds });
  }

  /**
   * The painted bonnet or nose, from the windscreen (z0) to the front (z1): its height and half its
   * width at both, and how much it bends down toward the front.
   */
  kap(
    [z0, z1]: readonly [number, number],
    [y0, y1]: readonly [number, number],
    [w0, w1]: readonly [number, number],
    stripes: 'midden' | 'dubbel',
    camber: number,
  ): void {
    const [across, along] = this.fine ? [48, 28] : [40, 10];
    const geo = new THREE.PlaneGeometry(1, 1, across, along);
    const { position } = geo.attributes;
    const colours = new Float32Array(3 * position.count);
    const paint = new THREE.Color(this.mat.lak.colour);
    const white = new THREE.Color(this.mat.streep.colour);
    for (let k = 0; k < position.count; k++) {
      const u = 2.5 * ((k % (across + 1)) / across - 0.5);
      const t = Math.floor(k / (across + 1)) / along;
      const half = w0 + (w1 - w0) * t;
      const top = y0 + (y1 - y0) * t - camber * t * t;
      const out = Math.max(0, (Math.abs(u) - 1) / 0.25);
      const x = out ? Math.sign(u) * half * (1 + 0.05 * Math.sin(1.4 * out)) : u * half;
      const y = out ? 0.94 * top - 0.38 * out * out : top * (1 - 0.06 * u * u);
      position.setXYZ(k, x, y, z0 + (z1 - z0) * t);
      const on = stripes === 'midden' ? Math.abs(u) < 0.3 : Math.abs(Math.abs(u) - 0.42) < 0.11;
      (on ? white : paint).toArray(colours, 3 * k);
    }
    geo.computeVertexNormals();
    upward(geo);
    this.voeg(geo, this.mat.lak, undefined, undefined, colours);
  }

  /** The dashboard's body: its top's height, the foot of the windscreen, and where it begins. */
  dashboard(top: number, ruitZ: number, width: number, s: CockpitSurface, front = 0.26): void {
    const far = ruitZ - 0.02;
    const side = new THREE.Shape();
    side.moveTo(front, top - 0.34);
    side.lineTo(front, top - 0.06);
    side.quadraticCurveTo(front + 0.01, top + 0.035, front + 0.16, top + 0.04);
    side.lineTo(far, top + 0.06);
    side.lineTo(far, top - 0.34);
    const geo = new THREE.ExtrudeGeometry(side, {
      depth: width,
      bevelThickness: 0.02,
      bevelSize: 0.02,
      bevelSegments: this.fine ? 3 : 1,
      curveSegments: this.fine ? 10 : 4,
    });
    scaleUv(geo, 2);
    // From (z, y) with its length along the third axis to the car's own.
    this.voeg(geo, s, at([width / 2, 0, 0], [0, -Math.PI / 2, 0]));
  }

  /** The windscreen from its foot to the roof, with a dark strip along the top where asked. */
  voorruit(foot: Vec3, roof: Vec3, strip: boolean): void {
    const quad = (a: Vec3, b: Vec3, look: THREE.Material, order: number): void => {
      const geo = new THREE.BufferGeometry();
      const corners = [-a[0], a[1], a[2], a[0], a[1], a[2], b[0], b[1], b[2], -b[0], b[1], b[2]];
      geo.setAttribute('position', new THREE.Float32BufferAttribute(corners, 3));
      geo.setIndex([0, 1, 2, 0, 2, 3]);
      const mesh = new THREE.Mesh(geo, look);
      mesh.renderOrder = order;
      this.loose.push({ mesh });
    };
    const thin = {
      transparent: true,
      depthWrite: false,
      side: THREE.DoubleSide,
      forceSinglePass: true,
      fog: false,
    };
    quad(foot, roof, new THREE.MeshBasicMaterial({ ...thin, color: '#9fb2c8', opacity: 0.05 }), 5);
    if (!strip) return;
    const part = foot.map((value, k) => value + 0.82 * (roof[k] - value)) as Vec3;
    quad(part, roof, new THREE.MeshBasicMaterial({ ...thin, color: '#05070c', opacity: 0.85 }), 6);
  }

  /** A mirror beside the windows, turned toward the driver. */
  buitenspiegel(
    position: Vec3,
    side: 1 | -1,
    [wide, high]: readonly [number, number] = [0.24, 0.13],
  ) {
    const frame = new PartFrame(position, [0, 0.3 * side, 0]);
    this.rdoos([wide, high, 0.09], 0.45 * high, this.mat.lak, [0, 0, 0.02], frame);
    this.schijf(0.44 * wide, 0.42 * high, this.mat.spiegel, [0, 0, -0.027], frame);
  }

  binnenspiegel(roof: number, z: number): void {
    const { rubber, spiegel } = this.mat;
    this.staaf(
      [0, roof - 0.01, z - 0.03],
      [0, roof - 0.05, z - 0.03],
      0.01,
      0.01,
      rubber,
      undefined,
      8,
    );
    this.rdoos([0.2, 0.055, 0.03], 0.022, rubber, [0, roof - 0.075, z - 0.03]);
    const glass = new THREE.PlaneGeometry(0.18, 0.042);
    this.voeg(glass, spiegel, at([0, roof - 0.075, z - 0.047], TO_SEAT));
  }

  /** A gloved hand around the rim, and the sleeve behind it; side -1 is the right one. */
  hand(x: number, y: number, side: 1 | -1, wheel: PartFrame): void {
    const { handschoen, handAccent, overall } = this.mat;
    const on = (dx: number, dy: number, dz: number): Vec3 => [x + dx * side, y + dy, dz - 0.012];
    this.ellips([0.042, 0.058, 0.04], handschoen, on(0.004, 0, -0.012), wheel);
    for (let f = 0; f < 4; f++) {
      const finger = new THREE.TorusGeometry(0.022, 0.0105, 8, this.pieces(14), 1.2 * Math.PI);
      const turn: Vec3 = [0, (side * Math.PI) / 2, 0];
      this.voeg(finger, handschoen, at(on(0.008, 0.036 - 0.024 * f, 0.004), turn), wheel);
    }
    const thumb = new THREE.CapsuleGeometry(0.013, 0.035, 4, this.pieces(12));
    this.voeg(thumb, handschoen, at(on(-0.03, 0.045, -0.02)), wheel);
    this.ellips([0.02, 0.005, 0.016], handAccent, on(0.002, 0.02, -0.05), wheel);
    const wrist: Vec3 = [x + 0.03 * side, y - 0.075, -0.13];
    this.staaf([x + 0.012 * side, y - 0.035, -0.05], wrist, 0.042, 0.04, handschoen, wheel, 16);
    this.ellips([0.045, 0.045, 0.045], overall, wrist, wheel);
    const sleeve = new Pot();
    const tube = new THREE.CylinderGeometry(0.056, 0.045, 1, this.pieces(16)).rotateX(Math.PI / 2);
    sleeve.add(tube.translate(0, 0, 0.5), new THREE.Matrix4(), overall);
    this.arms.push({ sleeve, wrist: v(wrist), elbow: v([x + 0.12 * side, y - 0.34, -0.56]) });
  }

  ventilatie(position: Vec3, r: number): void {
    const { alu, rubber } = this.mat;
    const frame = new PartFrame(position);
    const ring = new THREE.TorusGeometry(r, 0.22 * r, this.pieces(10), this.pieces(28));
    this.voeg(ring, alu, undefined, frame);
    this.schijf(r, r, rubber, [0, 0, 0.005], frame);
    for (let k = 0; k < 5; k++) {
      const vane = new THREE.BoxGeometry(0.25 * r, 1.7 * r, 0.004);
      this.voeg(vane, alu, at([0, 0, -0.002], [0, 0, (k * Math.PI) / 5]), frame);
    }
    this.ellips([0.25 * r, 0.25 * r, 0.15 * r], alu, [0, 0, -0.006], frame);
  }
}

/** A place for a part. */
export function at(position: Vec3, rotation: Vec3 = [0, 0, 0]): THREE.Object3D {
  const o = new THREE.Object3D();
  o.position.set(...position);
  o.rotation.set(...rotation);
  return o;
}

function scaleUv(geo: THREE.BufferGeometry, k: number): void {
  const { uv } = geo.attributes;
  for (let i = 0; i < uv.count; i++) uv.setXY(i, uv.getX(i) * k, uv.getY(i) * k);
}

/** Turns the normals of a sheet to the sky. */
function upward(geo: THREE.BufferGeometry): void {
  const { normal } = geo.attributes;
  let up = 0;
  for (let k = 0; k < normal.count; k++) up += normal.getY(k);
  if (up > 0) return;
  const faces = geo.index;
  if (faces)
    for (let k = 0; k < faces.count; k += 3) {
      const a = faces.getX(k);
      faces.setX(k, faces.getX(k + 1));
      faces.setX(k + 1, a);
    }
  geo.computeVertexNormals();
}
