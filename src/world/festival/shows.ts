/** What moves at a circuit's festival: planes, kites, a ski lift, a stage with lasers. */
import * as THREE from 'three';
import { decorAnim } from '../../core/picture/engine';
import { instances } from '../../core/shapes/geometry';
import type { MeshInstance } from '../../core/shapes/mesh';
import { beamMaterial, beamShape } from '../base/beam';
import { bar, box, drum, Sculpture } from '../base/sculpture';
import type { Build } from '../base/types';
import { gk217Persoon } from '../dressing/festivities';
import { asModels } from '../models/people';
import { biplane, gk217Vuurtoren, hangars, LAMP, pinata } from './buildings';
import { FLIGHT, placeCloud } from './clouds';
import type { FestivalGround, Spot } from './ground';

const PLANES = ['#b22234', '#f2f2f2', '#1d4ed8', '#ffcc00'] as const;
const SMOKE = ['#ff4040', '#ffffff', '#4060ff', '#ffffff'] as const;

/** Four biplanes with coloured smoke over the start, and the hangars that they came from. */
export function gk217Vliegshow({ w, far }: FestivalGround): Build {
  const { engine, groep, path, L } = w;
  const spot = far(70, 62);
  const start = path.samples[0];
  const reach = [Math.min(380, 0.8 * L.straal), Math.min(240, 0.5 * L.straal)] as const;
  const [x0, y0, z0] = [
    start.x + 200 * Math.cos(start.heading),
    start.y + FLIGHT.high,
    start.z + 200 * Math.sin(start.heading),
  ];
  return () => {
    if (spot) hangars().place(engine, groep, spot, true);
    const planes = PLANES.map((colour) =>
      biplane(colour).place(engine, groep, { x: x0, y: y0, z: z0, scale: 2.4 }),
    );
    const fly = (t: number): void => {
      for (let i = 0; i < planes.length; i++) {
        const a = FLIGHT.speed * t + FLIGHT.behind * i;
        const { position, rotation } = planes[i];
        position.set(
          x0 + Math.cos(a) * reach[0],
          y0 + Math.sin(0.9 * t + i) * FLIGHT.sway,
          z0 + Math.sin(a) * reach[1],
        );
        const ahead = Math.atan2(-Math.sin(a) * reach[0], Math.cos(a) * reach[1]);
        rotation.set(0, ahead, 0.5 + 0.4 * Math.sin(t + i), 'YXZ');
      }
    };
    fly(0);
    decorAnim.push(fly);
    placeCloud(groep, 'trail', {
      at: PLANES.map(() => ({ x: x0, y: y0, z: z0 })),
      colours: SMOKE,
      count: 150,
      size: 9,
      opacity: 0.6,
      reach,
    });
  };
}

/** The lighthouse at the shore, whose beam goes around. */
export function lighthouseAtSea({ w: { engine, groep }, far }: FestivalGround): Build | undefined {
  const spot = far(70, 14, 'shore') ?? far(90, 14);
  if (!spot) return undefined;
  return () => {
    gk217Vuurtoren().place(engine, groep, { ...spot, scale: 1.6 }, true);
    const lamp = new THREE.Mesh(
      beamShape(170, 1.5, 14).rotateZ(-Math.PI / 2),
      beamMaterial('#fff0b0', 0.3),
    );
    lamp.position.set(spot.x, spot.y + LAMP, spot.z);
    groep.add(lamp);
    decorAnim.push(function turnLighthouse(t) {
      lamp.rotation.y = 0.8 * t;
    });
  };
}

const LASERS = ['#00ff88', '#ff00cc', '#00ccff', '#ffee00'] as const;
const BEAMS = 12;

/** A stage with lasers that never sweep low, and everybody who dances before it. */
export function gk217Rave({ w, r, near }: FestivalGround): Build | undefined {
  const { groep, common, floor, L } = w;
  const site = near(42, 80, 13);
  if (!site) return undefined;
  const { x, y, z, rot } = site;
  const beside = (a: number): Spot => ({
    ...site,
    x: x + a * Math.cos(rot),
    z: z - a * Math.sin(rot),
  });
  common.models.push(
    ...asModels(['p_podium2'], [site], 11),
    ...asModels(['p_speaker'], [beside(-10), beside(10)], 4),
  );
  for (let k = 0; k < 90; k++) {
    const a = rot + 2.4 * (r() - 0.5);
    const far = 9 + 19 * r();
    const [px, pz] = [x + Math.sin(a) * far, z + Math.cos(a) * far];
    if (L.idx(px, pz, 40).d < 20) continue;
    common.people.cheering.push(
      gk217Persoon(r, [px, floor(px, pz), pz], a + Math.PI, ['#ff00cc', '#00ff88', '#111111'], 0.5),
    );
  }
  return () => {
    const beams = new THREE.InstancedMesh(
      beamShape(260, 0.15, 1.1),
      beamMaterial('#fff', 0.75),
      BEAMS,
    );
    const pose = new THREE.Object3D();
    pose.position.set(x, y + 10, z);
    const sweep = (t: number): void => {
      for (let i = 0; i < BEAMS; i++) {
        pose.rotation.set(
          0.45 * Math.sin(0.9 * t + i),
          0.52 * i + 0.4 * t,
          0.45 * Math.cos(0.7 * t + 1.3 * i),
        );
        pose.updateMatrix();
        beams.setMatrixAt(i, pose.matrix);
      }
      beams.instanceMatrix.needsUpdate = true;
    };
    for (let i = 0; i < BEAMS; i++) beams.setColorAt(i, new THREE.Color(LASERS[i % LASERS.length]));
    beams.frustumCulled = false;
    sweep(0);
    groep.add(beams);
    decorAnim.push(sweep);
  };
}

const KITES = ['#ff3b30', '#ffcc00', '#34c759', '#007aff', '#af52de'] as const;

/** Kites over the dunes, one over each spot. */
export function kites({ w, near }: FestivalGround): Build {
  const spots = Array.from({ length: 12 }, () => near(24, 60, 1)).filter((s) => s !== undefined);
  return () => {
    const s = new Sculpture();
    s.add(new THREE.CircleGeometry(3.4, 4), '#fff', [0, 0, 0], { size: [0.8, 1.2, 1] });
    for (let k = 1; k < 5; k++)
      s.add(box(1.1, 0.5, 0.05), '#fff', [0.3 * (k % 2), -4 - 1.5 * k, 0]);
    const flying = instances(
      s.shape(),
      new THREE.MeshBasicMaterial({ side: THREE.DoubleSide, vertexColors: true }),
      spots.map((spot, k): MeshInstance => {
        const { r, g, b } = new THREE.Color(KITES[k % KITES.length]);
        return { ...spot, tint: [r, g, b] };
      }),
    );
    flying.frustumCulled = false;
    const pose = new THREE.Object3D();
    const fly = (t: number): void => {
      for (let k = 0; k < spots.length; k++) {
        const { x, y, z, rot } = spots[k];
        pose.position.set(
          x + 6 * Math.sin(0.5 * t + k),
          y + 24 + 5 * Math.sin(0.8 * t + k),
          z + 6 * Math.cos(0.4 * t + k),
        );
        pose.rotation.set(0.3, rot + 0.5 * Math.sin(t + k), 0, 'YXZ');
        pose.updateMatrix();
        flying.setMatrixAt(k, pose.matrix);
      }
      flying.instanceMatrix.needsUpdate = true;
    };
    fly(0);
    w.groep.add(flying);
    decorAnim.push(fly);
  };
}

const CHAIRS = 14;
/** Its length, how far it clears the ground, and its two lines from the middle (m). */
const LIFT = { long: 260, clear: 10, masts: 6, aside: 3.4 };
/** Chairs are larger than life, or one wouldn't see them from the road. */
const CHAIR = 2;

/** A ski lift that climbs away from the road. */
export function skiLift({ w, far }: FestivalGround): Build | undefined {
  const { engine, groep, floor, L } = w;
  const a = far(100, 8);
  if (!a) return undefined;
  const [dx, dz] = [-Math.sin(a.rot), -Math.cos(a.rot)];
  const at = (f: number) => ({ x: a.x + dx * LIFT.long * f, z: a.z + dz * LIFT.long * f });
  const ground = Array.from({ length: 11 }, (_, k) => at(k / 10));
  if (ground.some(({ x, z }) => L.idx(x, z, 60).d < 40)) return undefined;
  const heights = ground.map(({ x, z }) => floor(x, z));
  const [low, high] = [heights[0], heights[10]];
  // The cable clears whatever rises between its ends.
  const up = Math.max(...heights.map((y, k) => y - low - ((high - low) * k) / 10)) + LIFT.clear + 5;
  const cable = (f: number): number => low + (high - low) * f + up;
  return () => {
    const s = new Sculpture();
    const steel = '#6b7480';
    for (const side of [-LIFT.aside, LIFT.aside]) {
      const end = (f: number): [number, number, number] => {
        const { x, z } = at(f);
        return [x - a.x + dz * side, cable(f) - low, z - a.z - dx * side];
      };
      bar(s, end(0), end(1), 0.2, '#22262b');
    }
    for (let k = 0; k <= LIFT.masts; k++) {
      const f = k / LIFT.masts;
      const { x, z } = at(f);
      const foot = floor(x, z) - low - 1;
      const top = cable(f) - low;
      s.add(drum(0.6, 1, top - foot, 8), steel, [x - a.x, (top + foot) / 2, z - a.z]);
      s.add(box(9, 0.8, 0.9), '#d62828', [x - a.x, top, z - a.z], { turn: [0, a.rot, 0] });
    }
    const station = { turn: [0, a.rot, 0] as [number, number, number] };
    s.add(box(13, 8, 12), '#8a5a30', [0, 3, 0], station);
    s.add(box(16, 1, 15), '#d62828', [0, 7.4, 0], station);
    s.place(engine, groep, { x: a.x, y: low, z: a.z });
    const chair = new Sculpture();
    chair.add(box(2.4, 0.3, 1.2), '#fff', [0, -3, 0]);
    chair.add(box(2.4, 1.3, 0.2), '#fff', [0, -2.4, -0.6]);
    chair.add(box(0.15, 3, 0.15), '#fff', [0, -1.5, -0.6]);
    const tints = ['#d62828', '#1d4ed8', '#facc15'].map((c) => new THREE.Color(c));
    const chairs = new THREE.InstancedMesh(chair.shape(), engine.material, CHAIRS);
    for (let k = 0; k < CHAIRS; k++) chairs.setColorAt(k, tints[k % 3]);
    const pose = new THREE.Object3D();
    pose.rotation.y = a.rot + Math.PI;
    pose.scale.setScalar(CHAIR);
    const ride = (t: number): void => {
      for (let k = 0; k < CHAIRS; k++) {
        // Up on one side, down on the other.
        const f = (0.02 * t + (2 * k) / CHAIRS) % 2;
        const g = f < 1 ? f : 2 - f;
        const side = f < 1 ? LIFT.aside : -LIFT.aside;
        pose.position.set(
          a.x + dx * LIFT.long * g + dz * side,
          cable(g),
          a.z + dz * LIFT.long * g - dx * side,
        );
        pose.updateMatrix();
        chairs.setMatrixAt(k, pose.matrix);
      }
      chairs.instanceMatrix.needsUpdate = true;
    };
    ride(0);
    chairs.frustumCulled = false;
    groep.add(chairs);
    decorAnim.push(ride);
  };
}

/** Stars full of sweets, which swing from their poles beside the road. */
export function pinatas({ w: { engine, groep }, near }: FestivalGround): Build {
  const spots = Array.from({ length: 8 }, () => near(18, 26, 2)).filter((s) => s !== undefined);
  return () => {
    const pole = new Sculpture();
    pole.add(drum(0.14, 0.2, 10, 6), '#8a5a30', [-3, 4.5, 0]);
    pole.add(box(3.6, 0.2, 0.2), '#8a5a30', [-1.4, 9.4, 0]);
    pole.add(box(0.06, 2, 0.06), '#ffffff', [0, 8.4, 0]);
    groep.add(instances(pole.shape(), engine.material, spots));
    const stars = spots.map(({ x, y, z, rot }, k) =>
      pinata(k).place(engine, groep, { x, y: y + 6, z, rot, scale: 1.2 }),
    );
    decorAnim.push(function swing(t) {
      for (let k = 0; k < stars.length; k++)
        stars[k].rotation.set(0, 0.3 * t + k, 0.25 * Math.sin(1.5 * t + k));
    });
  };
}
