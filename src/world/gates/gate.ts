/**
 * A gate over the road with a board of lamps that tells the player's time: a bridge on two posts, or
 * an inflated arch. In its own axes x runs across the road, y up and z ahead. A handful of draws.
 */
import * as THREE from 'three';
import type { Vec3 } from '../../core/base/math';
import { kwaliteit } from '../../core/base/quality';
import { decorAnim, engine } from '../../core/picture/engine';
import { geometry } from '../../core/shapes/geometry';
import { bol, doos, leegMesh, type MeshData } from '../../core/shapes/mesh';
import { Faces } from '../base/faces';
import { block, flagCloth, screenColour, staaf } from '../base/shapes';
import { archCloth, type GateBoard, gk222Chevron, gk222Led } from './pictures';
import type { GateStyle } from './styles';

export interface GateOptions extends GateStyle {
  /** from the middle to each post, and the height of the posts (m) */
  half: number;
  hoog: number;
  /** an inflated arch stands on the posts, in place of a bridge */
  boog: boolean;
  tekst: string;
  sub?: string;
  /** height at which the left and the right post stand (m); below 0 where the ground is lower */
  voet?: readonly [number, number];
}

/** A gate that stands: what of it shines, and what its board will show. */
interface Gate {
  led: GateBoard;
  /** the materials that light up in a flash, the board's first */
  mats: readonly THREE.MeshBasicMaterial[];
  boog?: THREE.MeshLambertMaterial | THREE.MeshStandardMaterial;
  lampen?: THREE.MeshBasicMaterial;
  /** what is left of a flash, 1 to 0 */
  flits: number;
  /** the news turns to the gate's own colour after so many seconds */
  later: { lines: readonly [string, string]; t: number } | null;
}

const gates = new WeakMap<THREE.Object3D, Gate>();

/** Half a post, half its foot and the foot's height (m). */
const POST = 0.65;
export const FOOT = 1.2;
const FOOT_HIGH = 0.5;
/** Board of a bridge and of an arch: its greatest width, and its height (m). */
const BOARD = { bridge: [14, 3.8], arch: [9, 1.9] } as const;
/** Its picture's width; from one megabyte on, a new one takes five times as long to reach the card. */
const BOARD_PX = 832;
const BEAM = 1.1;
/** Radius of an arch's tube (m), and how much it shines. */
const TUBE = 1.05;
const SHINE = 0.18;
/** What a flash loses in a second, and how much brighter it makes things. */
const FADES = 1.4;
const BRIGHTER = 2.2;
/** The same for the board, whose figures must stay sharp. */
const BOARD_BRIGHTER = 0.5;
const ARCH_BRIGHTER = 1.5;
const NEWS = 2.5;
/** Not drawn beyond this on "laag" (m). */
const SIGHT_LOW = 450;
/** Chevrons run up so many pictures a second. */
const RUN = 0.8;

const SIDES = [-1, 1] as const;

const unlit = (look: THREE.MeshBasicMaterialParameters = { vertexColors: true }) =>
  new THREE.MeshBasicMaterial({ ...look, toneMapped: false });

/** A cloth that hangs in folds from its pole at the side of x = 0. */
function flag(m: MeshData, x: number, y: number, way: number, colour: Vec3): void {
  const pieces = 6;
  const at = (k: number, up: number): Vec3 => [
    x + (way * 1.8 * k) / pieces,
    y + up - 0.05 * k,
    0.16 * Math.sin(1.5 * k),
  ];
  for (let k = 0; k < pieces; k++) {
    const shade = 0.86 + 0.14 * Math.cos(1.5 * k);
    const c: Vec3 = [colour[0] * shade, colour[1] * shade, colour[2] * shade];
    flagCloth(m, [at(k, 0), at(k + 1, 0), at(k + 1, 1.1), at(k, 1.1)], c);
  }
}

/**
 * Builds a gate at the origin. What it is made of hangs in the posts, which throw its shadow.
 */
function gk222Poort(o: GateOptions): THREE.Mesh {
  const { half, hoog, boog, k1, k2, top } = o;
  const post = screenColour(o.paal);
  const [first, second] = [screenColour(k1), screenColour(k2)];
  const frame = leegMesh();
  const glow = leegMesh();
  const chevrons = new Faces();
  const times = Math.max(2, Math.round(hoog / 2.2));
  SIDES.forEach((k, nr) => {
    const low = Math.min(0, o.voet?.[nr] ?? 0);
    doos(frame, k * half - POST, low, -POST, k * half + POST, hoog, POST, post);
    doos(frame, k * half - FOOT, low, -FOOT, k * half + FOOT, FOOT_HIGH, FOOT, post);
    const y = FOOT_HIGH + (hoog - FOOT_HIGH) / 2;
    chevrons.add({ x: k * half, y, z: 0 }, 0.9, hoog - 1.2, 0.67, times);
  });

  const [most, high] = boog ? BOARD.arch : BOARD.bridge;
  const wide = Math.min(2 * half - 2.2, most);
  // In an arch its upper corners just touch the tube.
  const under = Math.sqrt((half - TUBE) ** 2 - (wide / 2 + 0.2) ** 2);
  const middle = boog ? hoog - 0.6 + under - high / 2 : hoog + BEAM + high / 2;
  block(frame, [0, middle, 0, wide + 0.4, high + 0.3, boog ? 0.6 : 1.2], post);
  const faces = new Faces();
  faces.add({ x: 0, y: middle, z: 0 }, wide, high, boog ? 0.35 : 0.64);

  const led = gk222Led(BOARD_PX, Math.round((BOARD_PX * high) / wide), k1);
  led.teken(o.tekst, o.sub);
  const arrows = gk222Chevron(k1);
  const mats = [unlit({ map: led.tex }), unlit({ map: arrows })];
  const gate: Gate = { led, mats, flits: 0, later: null };
  const parts: THREE.Mesh[] = [
    new THREE.Mesh(faces.shape(), mats[0]),
    new THREE.Mesh(chevrons.shape(), mats[1]),
  ];

  if (boog) {
    const map = archCloth(k1, k2);
    const look = { map, emissiveMap: map, emissive: '#ffffff', emissiveIntensity: SHINE };
    gate.boog =
      kwaliteit() === 'laag'
        ? new THREE.MeshLambertMaterial(look)
        : new THREE.MeshStandardMaterial({ ...look, roughness: 0.5, metalness: 0.05 });
    const ring = new THREE.TorusGeometry(half, TUBE, 16, 56, Math.PI).translate(0, hoog - 0.6, 0);
    const arch = new THREE.Mesh(ring, gate.boog);
    arch.castShadow = true;
    parts.push(arch);
    // A stunt track hangs in the air: beams under its road carry the posts.
    for (const k of SIDES) block(frame, [0.78 * k * half, -0.5, 0, 0.56 * half, 0.4, 1.3], post);
  } else {
    block(frame, [0, hoog + BEAM / 2, 0, 2 * half + 1.3, BEAM, 1.3], post);
    block(glow, [0, hoog + 0.05, 0, 2 * half - 1.4, 0.18, 1.36], first);
    if (top === 'neon')
      for (const y of [middle - high / 2 - 0.3, middle + high / 2 + 0.3])
        block(glow, [0, y, 0, 2 * half - 1, 0.12, 1.38], second);
  }
  if (top === 'lampen') {
    const y = middle + high / 2 + 0.55;
    const lamps = leegMesh();
    block(frame, [0, y - 0.1, 0, 6, 0.9, 0.5], [0.02, 0.02, 0.025]);
    for (let k = -2; k <= 2; k++)
      for (const z of SIDES) bol(lamps, 1.1 * k, y, 0.3 * z, 0.34, 0.34, 0.2, [1, 1, 1], 10, 6);
    gate.lampen = unlit({ color: new THREE.Color('#3a0606') });
    parts.push(new THREE.Mesh(geometry(lamps), gate.lampen));
  }
  if (top === 'vlaggen') {
    for (const k of SIDES) {
      staaf(frame, [k * half, hoog, 0], [k * half, hoog + 4.7, 0], 0.06, 0.06, 5, [0.6, 0.6, 0.62]);
      flag(frame, k * half, hoog + 3.5, k, k > 0 ? first : second);
    }
  }
  if (glow.i.length > 0) {
    const shines = unlit();
    gate.mats = [...mats, shines];
    parts.push(new THREE.Mesh(geometry(glow), shines));
  }

  const posts = new THREE.Mesh(
    geometry(frame),
    new THREE.MeshLambertMaterial({ vertexColors: true, side: THREE.DoubleSide }),
  );
  posts.castShadow = posts.receiveShadow = true;
  posts.add(...parts);
  gates.set(posts, gate);
  animate(gate, arrows);
  return posts;
}

/** Chevrons run up, flashes die out, and old news gets the gate's own colour. */
function animate(gate: Gate, arrows: THREE.Texture): void {
  let last = 0;
  decorAnim.push(function gateLights(t) {
    const dt = last ? Math.min(0.1, Math.max(0, t - last)) : 0;
    last = t;
    // A picture that moves down in its frame shows what stands higher.
    arrows.offset.y = -((RUN * t) % 1);
    if (gate.later && (gate.later.t -= dt) <= 0) {
      gate.led.teken(...gate.later.lines);
      gate.later = null;
    }
    if (gate.flits <= 0) return;
    gate.flits = Math.max(0, gate.flits - FADES * dt);
    for (let k = 0; k < gate.mats.length; k++)
      gate.mats[k].color.setScalar(1 + (k ? BRIGHTER : BOARD_BRIGHTER) * gate.flits);
    if (gate.boog) gate.boog.emissiveIntensity = SHINE + ARCH_BRIGHTER * gate.flits;
  });
}

export type GateName = { sector: 1 | 2 } | { checkpoint: number };

const nameOf = (name: GateName): string =>
  'sector' in name ? `sector ${name.sector}` : `checkpoint ${name.checkpoint}`;

/** Builds a gate where `place` puts it. Its shapes lie in the world, so that fog can hide them. */
export function standGate(name: GateName, options: GateOptions, place: THREE.Matrix4): THREE.Mesh {
  const gate = gk222Poort(options);
  const plain = kwaliteit() === 'laag';
  gate.name = nameOf(name);
  gate.traverse((o) => {
    if (!(o instanceof THREE.Mesh)) return;
    o.geometry.applyMatrix4(place);
    o.geometry.computeBoundingSphere();
    o.userData.brok = true;
    if (plain) o.userData.zicht = SIGHT_LOW;
  });
  return gate;
}

/** Flashes a gate in a colour, with two lines of news on its board. */
function gk222Flits(gate: Gate, lines: readonly [string, string], colour: string): void {
  gate.flits = 1;
  gate.led.teken(...lines, colour);
  gate.later = { lines, t: NEWS };
  gate.lampen?.color.set(colour);
}

/** The same for a gate of the running race, where it has one. */
export function flashGate(name: GateName, lines: readonly [string, string], colour: string): void {
  const posts = engine?.raceGroup.getObjectByName(nameOf(name));
  const gate = posts && gates.get(posts);
  if (gate) gk222Flits(gate, lines, colour);
}
