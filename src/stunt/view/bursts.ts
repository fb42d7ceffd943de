/** Fireworks above a stunt track: a few clouds of light points that are used over and over. */
import * as THREE from 'three';
import type { Vec3 } from '../../core/base/math';
import { decorAnim } from '../../core/picture/engine';
import { gloeiKaart } from '../../core/shapes/canvas';

const BURSTS = 6;
const POINTS = 80;
/** Seconds that a burst lives, and between two of one salvo. */
const LIVES = 1.8;
const APART = 0.22;
const COLOURS = ['#ff3b6b', '#ffc21a', '#19c2ff', '#3ddc5a', '#a855f7', '#ffffff'];

interface Burst {
  cloud: THREE.Points<THREE.BufferGeometry, THREE.PointsMaterial>;
  /** unit direction and speed of each point */
  way: Float32Array;
  t0: number;
  centre: THREE.Vector3;
}

let pool: Burst[] = [];
let fired = 0;

const now = (): number => performance.now() / 1000;

function makeBurst(group: THREE.Object3D): Burst {
  const way = new Float32Array(POINTS * 4);
  for (let i = 0; i < way.length; i += 4) {
    const y = 2 * Math.random() - 1;
    const a = 2 * Math.PI * Math.random();
    const flat = Math.sqrt(1 - y * y);
    way.set([flat * Math.cos(a), y, flat * Math.sin(a), 0.6 + 0.4 * Math.random()], i);
  }
  const geo = new THREE.BufferGeometry();
  geo.setAttribute('position', new THREE.BufferAttribute(new Float32Array(POINTS * 3), 3));
  const cloud = new THREE.Points(
    geo,
    new THREE.PointsMaterial({
      size: 2.6,
      map: gloeiKaart(),
      transparent: true,
      opacity: 0,
      // Light that is only added would not show before a bright sky.
      depthWrite: false,
    }),
  );
  cloud.frustumCulled = false;
  cloud.visible = false;
  group.add(cloud);
  return { cloud, way, t0: -99, centre: new THREE.Vector3() };
}

function fly({ cloud, way, t0, centre }: Burst, t: number): void {
  const age = t - t0;
  const { material, geometry } = cloud;
  cloud.visible = age >= 0 && age <= LIVES;
  if (!cloud.visible) return;
  const reach = 13 * (1 - Math.exp(-3 * age));
  const drop = 4 * age * age;
  const place = geometry.attributes.position;
  for (let i = 0; i < POINTS; i++) {
    const r = reach * way[4 * i + 3];
    place.setXYZ(
      i,
      centre.x + way[4 * i] * r,
      centre.y + way[4 * i + 1] * r - drop,
      centre.z + way[4 * i + 2] * r,
    );
  }
  place.needsUpdate = true;
  material.opacity = Math.max(0, 1 - age / LIVES);
}

/** Made with the race, so that the first burst finds its shader ready. */
export function makeBursts(group: THREE.Object3D): void {
  pool = Array.from({ length: BURSTS }, () => makeBurst(group));
  fired = 0;
  decorAnim.push(() => {
    const t = now();
    for (const burst of pool) fly(burst, t);
  });
}

/** Fires a salvo above a place of the road, in these colours or in any. */
export function s3Knal(
  { p, u }: { p: Vec3; u: Vec3 },
  count: number,
  colours: readonly string[] = [],
): void {
  for (let k = 0; k < count && pool.length > 0; k++) {
    const burst = pool[fired++ % pool.length];
    const beside = (): number => 24 * (Math.random() - 0.5);
    burst.t0 = now() + APART * k;
    burst.centre.set(
      p[0] + beside() + 12 * u[0],
      p[1] + 12 + 6 * Math.random(),
      p[2] + beside() + 12 * u[2],
    );
    const any = COLOURS[(k + Math.floor(COLOURS.length * Math.random())) % COLOURS.length];
    burst.cloud.material.color.set(colours[k] ?? any);
  }
}
