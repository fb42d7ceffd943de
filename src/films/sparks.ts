/** The sparks of a film: one cloud of fixed size, in which the newest take the oldest's place. */
import * as THREE from 'three';
import { canvasTex, radialFill } from '../core/shapes/canvas';

const SPARKS = 5200;
const SIZE = 0.85;

export type Colour = readonly [r: number, g: number, b: number];

export const rand = (a: number, b: number): number => a + (b - a) * Math.random();

/** How a spark flies and shines. Stars, twinkles and weeping ones burst wide in an open sky. */
export type SparkKind =
  | 'plain'
  | 'crackle'
  | 'willow'
  | 'trail'
  | 'fountain'
  | 'glitter'
  | 'flame'
  | 'spray'
  | 'star'
  | 'twinkle'
  | 'weeping'
  | 'scrape';

interface Flight {
  /** share of the speed that it keeps in 1/60 s */
  keeps: number;
  /** m/s2 */
  falls: number;
  /** leaves glitter behind */
  glitters?: true;
  /** isn't white at first */
  cool?: true;
  flickers?: true;
  /** share of the speed with which it leaves the ground again */
  bounces?: number;
}

const KINDS: Readonly<Record<SparkKind, Flight>> = {
  plain: { keeps: 0.975, falls: 6, glitters: true },
  crackle: { keeps: 0.975, falls: 6, glitters: true, flickers: true },
  willow: { keeps: 0.955, falls: 3, glitters: true },
  trail: { keeps: 0.9, falls: 6, cool: true },
  fountain: { keeps: 0.975, falls: 9 },
  glitter: { keeps: 0.975, falls: 6, cool: true },
  flame: { keeps: 0.93, falls: -4, cool: true },
  spray: { keeps: 0.99, falls: 9.8, cool: true },
  star: { keeps: 0.94, falls: 6, glitters: true },
  twinkle: { keeps: 0.94, falls: 6, flickers: true, cool: true },
  weeping: { keeps: 0.9, falls: 3.5, glitters: true },
  scrape: { keeps: 0.985, falls: 9, cool: true, bounces: 0.35 },
};

/** Points that take their places and colours from two lists. */
export function pointCloud(
  parent: THREE.Object3D,
  places: Float32Array,
  colours: Float32Array,
  look: THREE.PointsMaterialParameters,
): () => void {
  const geo = new THREE.BufferGeometry();
  geo.setAttribute('position', new THREE.BufferAttribute(places, 3));
  geo.setAttribute('color', new THREE.BufferAttribute(colours, 3));
  const points = new THREE.Points(
    geo,
    new THREE.PointsMaterial({
      vertexColors: true,
      transparent: true,
      depthWrite: false,
      fog: false,
      ...look,
    }),
  );
  points.frustumCulled = false;
  parent.add(points);
  return () => {
    geo.attributes.position.needsUpdate = true;
    geo.attributes.color.needsUpdate = true;
  };
}

const starPicture = (): THREE.Texture =>
  canvasTex(64, 64, (ctx) =>
    radialFill(ctx, 64, 0, [
      [0, 'rgba(255,255,255,1)'],
      [0.12, 'rgba(255,255,255,0.95)'],
      [0.3, 'rgba(255,255,255,0.35)'],
      [0.6, 'rgba(255,255,255,0.08)'],
      [1, 'rgba(255,255,255,0)'],
    ]),
  );

export class Sparks {
  private readonly pos: Float32Array;
  private readonly vel: Float32Array;
  /** the colour that shows now, and each spark's own */
  private readonly shows: Float32Array;
  private readonly own: Float32Array;
  /** seconds left, and at first */
  private readonly life: Float32Array;
  private readonly most: Float32Array;
  private readonly kinds: SparkKind[];
  private readonly changed: () => void;
  private next = 0;
  /** those that leave glitter in this step */
  private readonly glittering: number[] = [];

  /** How many there may be at a time, and how large each is (m). */
  constructor(
    parent: THREE.Object3D,
    private readonly count = SPARKS,
    size = SIZE,
  ) {
    const list = (): Float32Array => new Float32Array(3 * count);
    this.pos = list().fill(-99);
    this.vel = list();
    this.shows = list();
    this.own = list();
    this.life = new Float32Array(count);
    this.most = new Float32Array(count);
    this.kinds = new Array(count).fill('plain');
    this.changed = pointCloud(parent, this.pos, this.shows, {
      size,
      map: starPicture(),
      blending: THREE.AdditiveBlending,
      toneMapped: false,
    });
  }

  /** A spark at a place, with its speed (m/s) and the seconds that it shines. */
  add(
    x: number,
    y: number,
    z: number,
    vx: number,
    vy: number,
    vz: number,
    seconds: number,
    [r, g, b]: Colour,
    kind: SparkKind,
  ): void {
    const k = this.next++ % this.count;
    put(this.pos, k, x, y, z);
    put(this.vel, k, vx, vy, vz);
    put(this.own, k, r, g, b);
    this.life[k] = this.most[k] = seconds;
    this.kinds[k] = kind;
  }

  step(dt: number): void {
    this.glittering.length = 0;
    for (let k = 0; k < this.count; k++) {
      if (this.life[k] > 0) this.fly(k, dt);
      else put(this.shows, k, 0, 0, 0);
    }
    const { pos, own } = this;
    for (const k of this.glittering) {
      const i = 3 * k;
      tint[0] = own[i];
      tint[1] = own[i + 1];
      tint[2] = own[i + 2];
      this.add(pos[i], pos[i + 1], pos[i + 2], 0, -0.3, 0, rand(0.35, 0.55), tint, 'glitter');
    }
    this.changed();
  }

  private fly(k: number, dt: number): void {
    const { pos, vel, own, shows, life } = this;
    const kind = this.kinds[k];
    const { keeps, falls, glitters, cool, flickers, bounces } = KINDS[kind];
    const i = 3 * k;
    const drag = keeps ** (60 * dt);
    life[k] -= dt;
    vel[i + 1] -= falls * dt;
    for (let c = i; c < i + 3; c++) {
      vel[c] *= drag;
      pos[c] += vel[c] * dt;
    }
    if (bounces && pos[i + 1] < 0.02 && vel[i + 1] < 0) {
      pos[i + 1] = 0.02;
      vel[i + 1] *= -bounces;
    }
    const fresh = life[k] / this.most[k];
    let shine = Math.min(1, Math.max(0, life[k]));
    // By its time, not by the picture's: fast screens would only show it grey.
    if (flickers) shine *= (Math.floor(25 * life[k]) * 7 + k) % 5 < 2 ? 1.7 : 0.15;
    else if (kind === 'glitter') shine *= 0.45;
    else if (kind === 'flame') shine = Math.min(1, 1.6 * fresh);
    // A burst is white at first.
    const white = cool ? 0 : Math.max(0, (fresh - 0.88) / 0.12) * 0.8;
    for (let c = i; c < i + 3; c++) shows[c] = (own[c] + (1 - own[c]) * white) * shine * 1.3;
    if (glitters && life[k] > 0.4 && Math.random() < 3.6 * dt) this.glittering.push(k);
  }
}

const tint: [number, number, number] = [0, 0, 0];

function put(list: Float32Array, k: number, x: number, y: number, z: number): void {
  list[3 * k] = x;
  list[3 * k + 1] = y;
  list[3 * k + 2] = z;
}
