/**
 * Cones, barrels and boxes beside the road that fly when a car hits them, and stand again a little later.
 * The cars don't feel them. All of them are one draw: whoever flies moves his own corners.
 */
import * as THREE from 'three';
import { mulc, type Vec3 } from '../../core/base/math';
import { kwaliteit } from '../../core/base/quality';
import { decorAnim, engine } from '../../core/picture/engine';
import { cilinder, doos, kegel, leegMesh, type MeshData, voegToe } from '../../core/shapes/mesh';
import { state } from '../../race/model/state';
import { gk218Bonk } from '../../sound/ambience';
import { KERB_W, ROAD_HALF } from '../../track/model/circuits';
import { screenColour, staaf } from '../base/shapes';
import { onWall } from '../base/surface';
import type { Build, World } from '../base/types';
import { innerSide } from '../dressing/spots';
import { isAhead } from './ahead';

/** Groups around the lap, on "laag" the second number, and props in each, every second sample. */
const GROUPS = [9, 4] as const;
const EACH = 6;
/** By turns so far from the middle of the road, and no nearer to any other (m). */
const OFF = ROAD_HALF + KERB_W / 2 + 0.6;
const STAGGER = 0.9;
const CLEAR = ROAD_HALF + 0.4;

/** The square of how near a car must come, and how far above or below it may be (m). */
const HIT = 4.4;
const LEVEL = 3;
/** They are a few pixels high from so far (m). */
const SIGHT = 260;
/** A prop that was hit stands again after this (s). */
const AGAIN = 14;
const GRAVITY = 18;

function cone(): MeshData {
  const m = leegMesh();
  const orange = screenColour('#ff6a1a');
  const white: Vec3 = [0.9, 0.9, 0.9];
  doos(m, -0.32, 0, -0.32, 0.32, 0.05, 0.32, mulc(orange, 0.7));
  kegel(m, 0, 0.05, 0, 0.27, 0.78, orange, 10);
  staaf(m, [0, 0.34, 0], [0, 0.5, 0], 0.175, 0.12, 10, white);
  return m;
}

function barrel(): MeshData {
  const m = leegMesh();
  const blue = screenColour('#1d4ed8');
  cilinder(m, 0, 0, 0, 0.4, 1.1, 12, blue, mulc(blue, 0.7));
  for (const y of [0.35, 0.72])
    staaf(m, [0, y, 0], [0, y + 0.05, 0], 0.43, 0.43, 12, mulc(blue, 1.3));
  return m;
}

function box(): MeshData {
  const m = leegMesh();
  const wood = screenColour('#b98a55');
  doos(m, -0.42, 0.02, -0.42, 0.42, 0.68, 0.42, wood);
  for (const y of [0, 0.6]) doos(m, -0.45, y, -0.45, 0.45, y + 0.1, 0.45, mulc(wood, 0.7));
  return m;
}

const KINDS = [cone, barrel, box];

interface Prop {
  /** where it stands, and its corners in the common shape */
  rest: THREE.Vector3;
  from: number;
  to: number;
  at: THREE.Object3D;
  speed: THREE.Vector3;
  spin: THREE.Vector3;
  /** page time at which it stands again (s); 0 while it rests */
  back: number;
}

/** All props in one shape, which is rewritten where one of them moves. */
class Heap {
  readonly mesh: THREE.Mesh;
  private readonly places: Float32Array;
  private readonly normals: Float32Array;
  private readonly point = new THREE.Vector3();

  constructor(m: MeshData, { engine, groep }: World) {
    this.places = Float32Array.from(m.p);
    this.normals = Float32Array.from(m.n);
    this.mesh = engine.mesh(m);
    for (const name of ['position', 'normal'])
      (this.mesh.geometry.attributes[name] as THREE.BufferAttribute).setUsage(
        THREE.DynamicDrawUsage,
      );
    this.mesh.frustumCulled = false;
    // It casts its own shadow, and nobody measures it.
    this.mesh.userData.joined = true;
    groep.add(this.mesh);
  }

  lay({ at, from, to }: Prop): void {
    at.updateMatrix();
    const { position, normal } = this.mesh.geometry.attributes;
    for (let k = from; k < to; k++) {
      this.point
        .fromArray(this.places, 3 * k)
        .applyMatrix4(at.matrix)
        .toArray(position.array, 3 * k);
      this.point
        .fromArray(this.normals, 3 * k)
        .transformDirection(at.matrix)
        .toArray(normal.array, 3 * k);
    }
    position.needsUpdate = normal.needsUpdate = true;
  }
}

/** Throws a prop away from a car. */
function hit({ rest, speed, spin }: Prop, car: THREE.Vector3): void {
  const [dx, dz] = [rest.x - car.x, rest.z - car.z];
  const far = Math.hypot(dx, dz) || 1;
  const off = () => 4 * (Math.random() - 0.5);
  speed.set((9 * dx) / far + off(), 7 + 5 * Math.random(), (9 * dz) / far + off());
  spin.set(8 * Math.random(), 8 * Math.random(), 8 * Math.random());
}

/** Flies on; where it lands it hops, and then lies. */
function fly({ rest, at, speed, spin }: Prop, dt: number): void {
  const { position: p, rotation } = at;
  if (speed.lengthSq() === 0) return;
  speed.y -= GRAVITY * dt;
  p.addScaledVector(speed, dt);
  rotation.set(rotation.x + spin.x * dt, rotation.y + spin.y * dt, rotation.z + spin.z * dt);
  if (p.y >= rest.y - 0.05) return;
  p.y = rest.y - 0.05;
  const hops = speed.y < -3;
  speed.set(hops ? 0.3 * speed.x : 0, hops ? -speed.y / 4 : 0, hops ? 0.3 * speed.z : 0);
  spin.multiplyScalar(0.4);
}

export function gk218Props(w: World): Build | undefined {
  const { path, L, floor, room } = w;
  const { samples } = path;
  const n = samples.length;
  const m = leegMesh();
  const props: Prop[] = [];
  const shapes = KINDS.map((kind) => kind());
  const groups = GROUPS[kwaliteit() === 'laag' ? 1 : 0];
  for (let g = 0; g < groups; g++) {
    const first = Math.floor(((g + 0.35) / groups) * n);
    const side = innerSide(samples[first].turn);
    for (let k = 0; k < EACH; k++) {
      const { x, z, right } = samples[(first + 2 * k) % n];
      const off = side * (OFF + STAGGER * (k % 2));
      const rest = new THREE.Vector3(x + right[0] * off, 0, z + right[2] * off);
      if (L.idx(rest.x, rest.z, 20).d < CLEAR || onWall(floor, rest.x, rest.z)) continue;
      if (!room.isFree(rest, 0.5)) continue;
      rest.y = floor(rest.x, rest.z);
      const from = m.p.length / 3;
      voegToe(m, shapes[k % KINDS.length]);
      const at = new THREE.Object3D();
      at.position.copy(rest);
      const [speed, spin] = [new THREE.Vector3(), new THREE.Vector3()];
      props.push({ rest, from, to: m.p.length / 3, at, speed, spin, back: 0 });
    }
  }
  if (props.length === 0) return undefined;
  return () => {
    const heap = new Heap(m, w);
    for (const prop of props) heap.lay(prop);
    let last = -1;
    decorAnim.push(function looseProps(t) {
      const dt = last < 0 ? 0.016 : Math.min(0.05, t - last);
      last = t;
      const cars = state?.path === path ? state.cars : [];
      let seen = !engine;
      for (const prop of props) {
        const { rest, at, back } = prop;
        if (engine && !seen) seen = isAhead(engine.camera, rest.x, rest.z, SIGHT);
        if (back > 0) {
          if (t < back) fly(prop, dt);
          else {
            prop.back = 0;
            at.position.copy(rest);
            at.rotation.set(0, 0, 0);
          }
          heap.lay(prop);
          continue;
        }
        for (const { group, isPlayer } of cars) {
          const p = group?.position;
          if (!p || Math.abs(p.y - rest.y) > LEVEL) continue;
          if ((p.x - rest.x) ** 2 + (p.z - rest.z) ** 2 >= HIT) continue;
          hit(prop, p);
          prop.back = t + AGAIN;
          if (isPlayer) gk218Bonk();
          break;
        }
      }
      heap.mesh.visible = seen;
    });
  };
}
