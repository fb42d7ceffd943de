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
import type { FestivalGround, FestivalSpot } from './ground';

/**
 * Stages the moving sights of a festival. A maker picks its spots first; the Build that it returns
 * makes the shapes and pushes a function onto decorAnim that poses them from the time t alone, so
 * nothing carries over from one frame to the next. Beams, kites and cabins each share one
 * instanced mesh whose matrices are rewritten. The stage and the lift already change the world
 * while choosing, with people, models and claimed ground, before their Build runs.
 */
const PLANES = ['#b22234', '#f2f2f2', '#1d4ed8', '#ffcc00'] as const;
const SMOKE = ['#ff4040', '#ffffff', '#4060ff', '#ffffff'] as const;

/** Four biplanes with coloured smoke over the start, and the hangars that they came from. */
export function gk217Vliegshow({ w, far }: FestivalGround): Build {
  const { engine, groep, path, L } = w;
  const spot = far(70, 62);
  const start = path.samples[0];
  // Half the length and half the width of the oval that the planes fly. It shrinks with the
  // circuit: a straal of 300 gives 240 by 150, while the caps of 380 and 240 hold from 475 and 480
  // on.
  const reach = [Math.min(380, 0.8 * L.straal), Math.min(240, 0.5 * L.straal)] as const;
  const [x0, y0, z0] = [
    start.x + 200 * Math.cos(start.heading),
    start.y + FLIGHT.high,
    start.z + 200 * Math.sin(start.heading),
  ];
  return () => {
    // Without a spot only the hangars are left out; the planes fly all the same.
    if (spot) hangars().place(engine, groep, spot, true);
    const planes = PLANES.map((colour) =>
      biplane(colour).place(engine, groep, { x: x0, y: y0, z: z0, scale: 4 }),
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
        // The yaw that turns +z into the direction of flight, from the derivative of the oval: at
        // a = 0 the plane moves along +z and the yaw is 0. Change it together with the position
        // above, or the planes fly sideways.
        const ahead = Math.atan2(-Math.sin(a) * reach[0], Math.cos(a) * reach[1]);
        // In the order YXZ the bank applies before the yaw, so a plane rolls about its own length
        // whatever way it heads. The bank stays between 0.1 and 0.9 rad.
        rotation.set(0, ahead, 0.5 + 0.4 * Math.sin(t + i), 'YXZ');
      }
    };
    // All four planes were placed at the middle of the oval; this spreads them before the first
    // frame.
    fly(0);
    decorAnim.push(fly);
    // One source per plane, all at the oval's middle and with the same reach as the planes, so a
    // change to the oval must reach both.
    placeCloud(groep, 'trail', {
      at: PLANES.map(() => ({ x: x0, y: y0, z: z0 })),
      colours: SMOKE,
      count: 170,
      size: 13,
      opacity: 0.6,
      reach,
    });
  };
}

/** The lighthouse at the shore, whose beam goes around. */
export function lighthouseAtSea({ w: { engine, groep }, far }: FestivalGround): Build | undefined {
  // The shore comes first; where it has no room, any far spot within the wider limit will do.
  const spot = far(70, 14, 'shore') ?? far(90, 14);
  if (!spot) return undefined;
  return () => {
    gk217Vuurtoren().place(engine, groep, { ...spot, scale: 1.6 }, true);
    // The turn brings what points along +y to +x. Only then does turning about y sweep the beam
    // around the horizon; upright, it would just spin in place.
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
  // A point a metres along the stage's own x axis, which a turn by rot brings to (cos rot, -sin
  // rot); so -10 and 10 put the speakers at its two sides.
  const beside = (a: number): FestivalSpot => ({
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
    // Skipped tries are not made up for, so 90 is the most that can dance here, not a fixed
    // number.
    if (L.idx(px, pz, 40).d < 20) continue;
    // The dancer stands in direction a from the stage, so a half turn more makes him face it.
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
        // Neither tilt exceeds 0.45 rad, so a beam leans at most 0.9 rad, some 52 degrees, from
        // upright: that keeps the lasers high. Steps of 0.52 about y spread the twelve over nearly
        // a full circle.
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
    // The bounds that three.js culls by don't follow the changing matrices, so beams could vanish
    // while still in view.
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
    // A circle of four segments is a diamond. Cloth and tail are white, so that each copy's tint
    // gives the colour.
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
        // Each kite drifts around its spot, 19 to 29 m above it; adding k keeps neighbours out of
        // step.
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

const CABINS = 10;
/** Its length, how far it clears the ground, and its two lines from the middle (m). */
const LIFT = { long: 260, clear: 17, masts: 5, aside: 5.5 };
/** By how much it may climb past where one looks from (rad): seen aslant, it is longest. */
const ASLANT = [0.85, -0.85, 0.5, -0.5, 0] as const;

/** A cabin that hangs from its cable at the origin; larger than life, or one wouldn't see it from the road. */
function cabin(): Sculpture {
  const s = new Sculpture();
  s.add(box(6, 5, 5), '#fff', [0, -8, 0]);
  s.add(box(6.2, 2, 5.2), '#27313d', [0, -7.2, 0]);
  s.add(box(5, 0.6, 4), '#fff', [0, -5.3, 0]);
  s.add(box(0.4, 5.4, 0.4), '#22262b', [0, -2.6, 0]);
  return s;
}

/** A ski lift that climbs from beside the road. */
export function skiLift({ w, far }: FestivalGround): Build | undefined {
  const { engine, groep, floor, L, room } = w;
  const a = far(62, 14);
  if (!a) return undefined;
  const line = (turn: number) => {
    const [dx, dz] = [-Math.sin(a.rot + turn), -Math.cos(a.rot + turn)];
    const at = (f: number) => ({ x: a.x + dx * LIFT.long * f, z: a.z + dz * LIFT.long * f });
    return { dx, dz, at, ground: Array.from({ length: 11 }, (_, k) => at(k / 10)) };
  };
  // Takes the first angle in the order of ASLANT whose eleven points, 26 m apart, all pass. One
  // bad point rejects the whole line, and with no line left there is no lift. The start is spared
  // the isOpen test.
  const clear = ASLANT.map(line).find(({ ground }) =>
    ground.every((p, k) => L.idx(p.x, p.z, 60).d >= 40 && (k === 0 || room.isOpen(p, 6))),
  );
  if (!clear) return undefined;
  const { dx, dz, at, ground } = clear;
  // Claimed now and not in the Build, so that a sight which asks room later already finds the line
  // taken.
  for (const spot of ground) room.claim(spot, 13);
  const rot = Math.atan2(-dx, -dz);
  const heights = ground.map(({ x, z }) => floor(x, z));
  const [low, high] = [heights[0], heights[10]];
  // The cable clears whatever rises between its ends.
  const up = Math.max(...heights.map((y, k) => y - low - ((high - low) * k) / 10)) + LIFT.clear + 5;
  // Ends at 0 and 40 with a hump of 35 halfway give up = 15 + 22 = 37, so the cable hangs there at
  // 57, which is 22 above the hump. A cabin reaches 10.5 below its cable and so clears the sampled
  // ground by at least 11.5.
  const cable = (f: number): number => low + (high - low) * f + up;
  return () => {
    const s = new Sculpture();
    const steel = '#6b7480';
    for (const side of [-LIFT.aside, LIFT.aside]) {
      const end = (f: number): [number, number, number] => {
        const { x, z } = at(f);
        return [x - a.x + dz * side, cable(f) - low, z - a.z - dx * side];
      };
      bar(s, end(0), end(1), 0.3, '#22262b');
    }
    for (let k = 0; k <= LIFT.masts; k++) {
      const f = k / LIFT.masts;
      const { x, z } = at(f);
      // The foot goes 1 m into the ground, so that no gap shows on a slope. Heights here count
      // from low, where the sculpture is placed.
      const foot = floor(x, z) - low - 1;
      const top = cable(f) - low;
      s.add(drum(0.9, 1.6, top - foot, 8), steel, [x - a.x, (top + foot) / 2, z - a.z]);
      s.add(box(14, 1.2, 1.4), '#d62828', [x - a.x, top, z - a.z], { turn: [0, rot, 0] });
    }
    const station = { turn: [0, rot, 0] as [number, number, number] };
    s.add(box(18, 16, 16), '#8d8478', [0, -7, 0], station);
    s.add(box(17, 12, 15), '#8a5a30', [0, 5, 0], station);
    s.add(box(15, 4, 15.4), '#27313d', [0, 6.5, 0], station);
    s.add(box(21, 1.4, 19), '#d62828', [0, 11.6, 0], station);
    s.place(engine, groep, { x: a.x, y: low, z: a.z });
    const tints = ['#d62828', '#1d4ed8', '#facc15'].map((c) => new THREE.Color(c));
    const cabins = new THREE.InstancedMesh(cabin().shape(), engine.material, CABINS);
    for (let k = 0; k < CABINS; k++) cabins.setColorAt(k, tints[k % 3]);
    const pose = new THREE.Object3D();
    pose.rotation.y = rot;
    const ride = (t: number): void => {
      for (let k = 0; k < CABINS; k++) {
        // Up on one side, down on the other.
        const f = (0.02 * t + (2 * k) / CABINS) % 2;
        // A round takes f from 0 to 2, in 100 seconds. At t = 0 cabin 7 has f = 1.4, so it is at
        // 0.6 of the line on its way down, on the other cable.
        const g = f < 1 ? f : 2 - f;
        const side = f < 1 ? LIFT.aside : -LIFT.aside;
        pose.position.set(
          a.x + dx * LIFT.long * g + dz * side,
          cable(g),
          a.z + dz * LIFT.long * g - dx * side,
        );
        pose.updateMatrix();
        cabins.setMatrixAt(k, pose.matrix);
      }
      cabins.instanceMatrix.needsUpdate = true;
    };
    ride(0);
    cabins.frustumCulled = false;
    groep.add(cabins);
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
    // The cord ends at 7.4 above the spot's own origin, and the pole stands 3 aside, so the star
    // hangs at the spot itself.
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
