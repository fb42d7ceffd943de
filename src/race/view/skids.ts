/** Skid marks. */
import * as THREE from 'three';
import type { CarModelWheel } from '../../cars/base/types';
import { kwaliteit } from '../../core/base/quality';
import type { Engine } from '../../core/picture/engine';
import { groundScale, kromming, trackHeading, trackHeight } from '../../track/model/along';
import { flies, surfaceUnder } from '../model/ground';
import type { CarState, RaceState } from '../model/types';
import { hubPosition } from './place';

/** Quads in the ring; the oldest mark gives way. */
const SPOOR_MAX = 900;
/** A longer piece is the way of a car that was put elsewhere (m). */
const LONGEST = 12;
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
  latest: { on: boolean; p: THREE.Vector3 }[];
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
  const latest = [0, 1].map(() => ({ on: false, p: new THREE.Vector3() }));
  const marks = { geo, pos, alfa, n: 0, latest };
  perRace.set(race, marks);
  return marks;
}

/** Lays out the marks of a race, so that its warm-up reaches them. */
export function prepareSkids(race: RaceState, { raceGroup }: Engine): void {
  if (kwaliteit() !== 'laag') sporenInit(race, raceGroup);
}

/** How dark the marks are now, 0 where the tyres don't slip. */
function skidStrength(race: RaceState, car: CarState): number {
  if (car.speed <= 8 || flies(car) || surfaceUnder(car) !== null) return 0;
  const brake = race.input?.rem ?? 0;
  let strength = 0;
  if (race.drift) strength = 0.5;
  else if (race.slide > 0.2) strength = Math.min(0.55, 0.6 * race.slide);
  else if (brake > 0 && car.speed > 18) strength = 0.28 * brake;
  return race.boost.actief > 0 && car.speed < 30 ? Math.max(strength, 0.35) : strength;
}

const up = new THREE.Vector3();
const mark = new THREE.Vector3();
const side = new THREE.Vector3();

/** How far along the lap a point beside a car's middle lies (m): on a slope a wheel is higher or lower. */
export function distanceOf(
  { path }: RaceState,
  { distance, lateral, group }: CarState,
  { x, z }: THREE.Vector3,
): number {
  if (!group) return distance;
  const heading = trackHeading(path, distance);
  const ahead =
    (x - group.position.x) * Math.cos(heading) + (z - group.position.z) * Math.sin(heading);
  // Outside a bend the way is longer than the lap's middle.
  const scale = groundScale(path, distance) + kromming(path, distance) * lateral;
  return distance + ahead / Math.max(0.35, scale);
}

/** The point of the road under a wheel, into `mark`; `up` is the road's own there. */
function underWheel(race: RaceState, car: CarState, wheel: CarModelWheel): void {
  mark.copy(hubPosition(wheel.pivot));
  if (race.path.open && car.group) {
    // Roads that lean or turn over: the car lies on them.
    up.set(0, 1, 0).applyQuaternion(car.group.quaternion);
    const high = side.copy(mark).sub(car.group.position).dot(up);
    mark.addScaledVector(up, ABOVE_ROAD - high);
  } else {
    up.set(0, 1, 0);
    mark.y = trackHeight(race.path, distanceOf(race, car, mark)) + ABOVE_ROAD;
  }
}

function corner(s: SkidMarks, nr: number, { x, y, z }: THREE.Vector3, k: number): void {
  s.pos[3 * nr] = x + k * side.x;
  s.pos[3 * nr + 1] = y + k * side.y;
  s.pos[3 * nr + 2] = z + k * side.z;
}

/** A piece of a mark from a point to `mark`; `side` is the way between them. */
function layPiece(s: SkidMarks, from: THREE.Vector3, strength: number): void {
  side.cross(up).setLength(HALF_WIDTH);
  const first = 4 * (s.n++ % SPOOR_MAX);
  corner(s, first, from, -1);
  corner(s, first + 1, from, 1);
  corner(s, first + 2, mark, 1);
  corner(s, first + 3, mark, -1);
  s.alfa.fill(strength, first, first + 4);
}

/** Lays the rear wheels' marks on the asphalt; once per drawn frame, after the car was placed. */
export function sporenUpdate(race: RaceState, car: CarState, group: THREE.Object3D): void {
  const s = perRace.get(race) ?? sporenInit(race, group);
  const strength = skidStrength(race, car);
  let behind = 0;
  let laid = false;
  for (const wheel of car.model?.wielen ?? []) {
    if (wheel.front || behind > 1) continue;
    const previous = s.latest[behind++];
    if (strength === 0) {
      previous.on = false;
      continue;
    }
    underWheel(race, car, wheel);
    if (previous.on) {
      side.copy(mark).sub(previous.p);
      const length = side.length();
      if (length <= PIECE) continue;
      if (length < LONGEST) {
        layPiece(s, previous.p, strength);
        laid = true;
      }
    }
    previous.on = true;
    previous.p.copy(mark);
  }
  if (laid) {
    s.geo.attributes.position.needsUpdate = true;
    s.geo.attributes.alfa.needsUpdate = true;
  }
}
