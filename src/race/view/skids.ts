/** Skid marks. */
import * as THREE from 'three';
import { trackHeight } from '../../track/along';
import { GRASS_LAT } from '../model/cartypes';
import type { CarState, RaceState } from '../model/types';
import { hubPosition } from './place';

/** Quads in the ring; the oldest mark gives way. */
const SPOOR_MAX = 900;
/** Shortest piece of a mark, its half width and its height above the road (m). */
const PIECE = 0.35;
const HALF_WIDTH = 0.13;
const ABOVE_ROAD = 0.03;

interface SkidMarks {
  geo: THREE.BufferGeometry;
  pos: Float32Array;
  alfa: Float32Array;
  /** quads laid so far */
  n: number;
  /** last point of each rear wheel; `on` is false where no mark runs */
  latest: { on: boolean; x: number; y: number; z: number }[];
}

/** The marks of each race; they go with it. */
const perRace = new WeakMap<RaceState, SkidMarks>();

function material(): THREE.ShaderMaterial {
  return new THREE.ShaderMaterial({
    transparent: true,
    depthWrite: false,
    polygonOffset: true,
    polygonOffsetFactor: -3,
    polygonOffsetUnits: -3,
    vertexShader: `
      attribute float alfa;
      varying float vAlfa;
      void main() {
        vAlfa = alfa;
        gl_Position = projectionMatrix * modelViewMatrix * vec4(position, 1.0);
      }`,
    fragmentShader: `
      varying float vAlfa;
      void main() {
        gl_FragColor = vec4(0.03, 0.03, 0.035, vAlfa);
      }`,
  });
}

function sporenInit(race: RaceState, group: THREE.Object3D): SkidMarks {
  const pos = new Float32Array(SPOOR_MAX * 12);
  const alfa = new Float32Array(SPOOR_MAX * 4);
  const index = new Uint16Array(SPOOR_MAX * 6);
  for (let q = 0; q < SPOOR_MAX; q++)
    index.set([4 * q, 4 * q + 1, 4 * q + 2, 4 * q, 4 * q + 2, 4 * q + 3], q * 6);
  const geo = new THREE.BufferGeometry();
  geo.setAttribute('position', new THREE.BufferAttribute(pos, 3));
  geo.setAttribute('alfa', new THREE.BufferAttribute(alfa, 1));
  geo.setIndex(new THREE.BufferAttribute(index, 1));
  const mesh = new THREE.Mesh(geo, material());
  mesh.frustumCulled = false;
  mesh.renderOrder = 1;
  group.add(mesh);
  const latest = [0, 1].map(() => ({ on: false, x: 0, y: 0, z: 0 }));
  const marks = { geo, pos, alfa, n: 0, latest };
  perRace.set(race, marks);
  return marks;
}

/** How dark the marks are now, 0 where the tyres don't slip. */
function skidStrength(race: RaceState, car: CarState): number {
  if (car.speed <= 8 || Math.abs(car.lateral) >= GRASS_LAT) return 0;
  const brake = race.input?.rem ?? 0;
  let strength = 0;
  if (race.drift) strength = 0.5;
  else if (race.slide > 0.2) strength = Math.min(0.55, 0.6 * race.slide);
  else if (brake > 0 && car.speed > 18) strength = 0.28 * brake;
  return race.boost.actief > 0 && car.speed < 30 ? Math.max(strength, 0.35) : strength;
}

/** Lays the rear wheels' marks on the asphalt; once per drawn frame, after the car was placed. */
export function sporenUpdate(race: RaceState, car: CarState, group: THREE.Object3D): void {
  const s = perRace.get(race) ?? sporenInit(race, group);
  const strength = skidStrength(race, car);
  let behind = 0;
  let laid = false;
  for (const wheel of car.wheels ?? []) {
    if (wheel.front || behind > 1) continue;
    const previous = s.latest[behind++];
    if (strength === 0) {
      previous.on = false;
      continue;
    }
    const hub = hubPosition(wheel.pivot);
    const y = trackHeight(race.path, car.distance) + ABOVE_ROAD;
    if (previous.on) {
      const dx = hub.x - previous.x;
      const dz = hub.z - previous.z;
      const l = Math.hypot(dx, dz);
      if (l <= PIECE) continue;
      const zx = (-dz / l) * HALF_WIDTH;
      const zz = (dx / l) * HALF_WIDTH;
      const q = s.n++ % SPOOR_MAX;
      const o = q * 12;
      const p = s.pos;
      p[o] = previous.x - zx;
      p[o + 1] = previous.y;
      p[o + 2] = previous.z - zz;
      p[o + 3] = previous.x + zx;
      p[o + 4] = previous.y;
      p[o + 5] = previous.z + zz;
      p[o + 6] = hub.x + zx;
      p[o + 7] = y;
      p[o + 8] = hub.z + zz;
      p[o + 9] = hub.x - zx;
      p[o + 10] = y;
      p[o + 11] = hub.z - zz;
      s.alfa.fill(strength, q * 4, q * 4 + 4);
      laid = true;
    }
    previous.on = true;
    previous.x = hub.x;
    previous.y = y;
    previous.z = hub.z;
  }
  if (laid) {
    s.geo.attributes.position.needsUpdate = true;
    s.geo.attributes.alfa.needsUpdate = true;
  }
}
