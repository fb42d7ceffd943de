/** What one sees from afar: turbines on the horizon, balloons by day, searchlights at night. */

import * as THREE from 'three';
import { mulc, type Vec3 } from '../core/base/math';
import { rng } from '../core/base/noise';
import { kwaliteit } from '../core/base/quality';
import { decorAnim, type Engine } from '../core/picture/engine';
import { leegMesh, type MeshData, type MeshInstance } from '../core/shapes/mesh';
import { beamMaterial, beamShape } from './base/beam';
import { screenColour, staaf, triangleAwayFrom } from './base/shapes';
import { onLand } from './base/surface';
import type { Build, World } from './base/types';
import { lvWiek, lvWindmolenMast } from './town/far';

/** Radius of the ground that a turbine's foot and a searchlight take (m). */
const MAST = 6;
const LAMP = 3;

const BALLOONS = ['#ff6600', '#e11d48', '#2563eb', '#facc15'];

/** Turbines, balloons and searchlights, from one generator. */
export function landmarks(w: World): Build {
  // Seeded by the sample count, so a circuit gets the same layout on every load. The builders
  // below share r and draw from it while planning, so one extra draw in turbines also moves the
  // balloons.
  const r = rng(w.path.samples.length * 13 + 5);
  const { sterren, regen } = w.theme;
  const low = kwaliteit() === 'laag';
  const builds: (Build | undefined)[] = [];
  if (['duin', 'bos', 'kust'].includes(w.bioom) && sterren < 1)
    builds.push(turbines(w, r, low ? 4 : 7));
  if (sterren < 0.5 && !regen && w.bioom !== 'stad' && !low) builds.push(balloons(w, r));
  if (sterren >= 1 && !low) builds.push(searchlights(w, r));
  // Ground is claimed by now; the returned function only adds meshes and animations.
  return () => {
    for (const build of builds) build?.();
  };
}

function turbines(w: World, r: () => number, count: number): Build | undefined {
  const { engine, groep, L, floor, room } = w;
  const a0 = r() * 2 * Math.PI;
  const spots: (MeshInstance & { phase: number; speed: number })[] = [];
  for (let j = 0; j < count; j++) {
    // Steps of 0.09 rad make a row rather than a ring: seven turbines span about 0.54 rad, or 31
    // degrees, as seen from the centre.
    const a = a0 + (j - count / 2) * 0.09 + (r() - 0.5) * 0.03;
    // A long circuit reaches farther one way than the other: step in until there is land.
    let far = L.straal + 220 + r() * 160;
    // It can also end without land, once far has dropped to 200 m or less, so the height test
    // below still has to reject wet spots.
    while (far > 200 && !onLand(L, L.cx + Math.cos(a) * far, L.cz + Math.sin(a) * far)) far -= 40;
    const x = L.cx + Math.cos(a) * far;
    const z = L.cz + Math.sin(a) * far;
    const h = L.hoogte(x, z);
    if (h.d < 120 || (L.zeeNiveau !== null && h.y < L.zeeNiveau + 1)) continue;
    // The rotor (on -z) looks to the circuit, a little past it.
    const rot = r() * 0.6 - 0.3 + Math.PI / 2 - a;
    // With rot = PI / 2 - a the rotor side, -z, points along (-cos a, -sin a), straight at the
    // centre; the random part turns it up to 0.3 rad aside.
    spots.push({ x, y: floor(x, z) - 1, z, rot, phase: r() * 6, speed: 0.7 + r() * 0.3 });
  }
  // Where the country has turbines of its own, these step back.
  if (w.common.fixed['wind turbines']?.[1]) return undefined;
  // Claimed only after the check above, so turbines that step back take no ground. Their draws
  // from r are spent either way, which leaves the balloons where they were.
  for (const p of spots) room.claim(p, MAST, 'slight');
  return () => placeTurbines(engine, groep, spots);
}

interface Turbine extends MeshInstance {
  /** where its rotor stands at first (rad), and how fast it turns (rad/s) */
  phase?: number;
  speed?: number;
}

/** Draws turbines whose rotors turn. */
export function placeTurbines(
  engine: Engine,
  groep: THREE.Object3D,
  spots: readonly Turbine[],
): void {
  if (spots.length === 0) return;
  const masts = engine.instanced(lvWindmolenMast(), spots);
  masts.castShadow = false;
  masts.computeBoundingSphere();
  groep.add(masts);
  // Each hub lies 2.6 m from the mast's axis towards the turned -z. Hubs keep the order of spots,
  // because the animation pairs them by index.
  const hubs = spots.map(({ x, y, z, rot = 0 }) => ({
    x: x - Math.sin(rot) * 2.6,
    y: y + 72.7,
    z: z - Math.cos(rot) * 2.6,
  }));
  const rotors = engine.instanced(lvWiek(), hubs);
  rotors.castShadow = rotors.receiveShadow = false;
  rotors.computeBoundingSphere();
  groep.add(rotors);
  const pose = new THREE.Object3D();
  // Reads spots and hubs on every call, so neither list may shrink afterwards. Without a phase the
  // rotors start 1.7 rad apart and don't turn in step.
  decorAnim.push(function turnTurbines(t) {
    for (let k = 0; k < spots.length; k++) {
      const { rot = 0, phase = 1.7 * k, speed = 0.85 } = spots[k];
      const { x, y, z } = hubs[k];
      pose.position.set(x, y, z);
      // The spin about the rotor's own z applies before the turn to rot, so the blades stay in
      // their plane. At 0.85 rad/s a turn takes about 7.4 s.
      pose.rotation.set(0, rot, phase + t * speed, 'YXZ');
      pose.updateMatrix();
      rotors.setMatrixAt(k, pose.matrix);
    }
    // Without this flag three.js would not upload the new matrices and the rotors would stand
    // still.
    rotors.instanceMatrix.needsUpdate = true;
  });
}

/** A hot-air balloon about its envelope's middle: gores in two colours, ropes and a basket. */
export function ballon(colour: Vec3, stripes?: readonly Vec3[]): MeshData {
  const m = leegMesh();
  const lanes = 16;
  // [height, radius] from the mouth to the crown (m)
  const line = [
    [-12, 1.5],
    [-9.2, 4.2],
    [-5.5, 7.2],
    [-1.5, 8.9],
    [2.5, 9.1],
    [6.2, 7.7],
    [9, 4.8],
    [10.4, 0],
  ] as const;
  const white: Vec3 = [0.94, 0.94, 0.92];
  for (let k = 0; k < lanes; k++) {
    const a0 = (k / lanes) * 6.2832;
    const a1 = ((k + 1) / lanes) * 6.2832;
    for (let q = 0; q + 1 < line.length; q++) {
      const pointAt = (a: number, [y, r]: readonly [number, number]): Vec3 => [
        Math.cos(a) * r,
        y,
        Math.sin(a) * r,
      ];
      // The band from -5.5 to 2.5 m swaps the colours: lane 4 is white with a coloured band, lane
      // 1 coloured with a white one.
      const middle = q === 3 || q === 2;
      const plain = middle
        ? k % 2
          ? white
          : colour
        : k % 4 === 0
          ? white
          : mulc(colour, q < 2 ? 0.8 : 1);
      // Stripes replace the whole pattern and must not be empty, as k % 0 gives no colour. Three
      // stripes put the same colour on lanes 15 and 0, which touch.
      const c = stripes ? stripes[k % stripes.length] : plain;
      const [a, b, d, e] = [
        pointAt(a0, line[q]),
        pointAt(a1, line[q]),
        pointAt(a1, line[q + 1]),
        pointAt(a0, line[q + 1]),
      ];
      triangleAwayFrom(m, a, b, d, c, [0, 0, 0]);
      // At the crown the radius is 0, so d and e coincide and a second triangle would have no
      // area.
      if (q + 2 < line.length) triangleAwayFrom(m, a, d, e, c, [0, 0, 0]);
    }
  }
  m.glad = 40;
  const wicker = screenColour('#7c4a1e');
  for (const x of [-1, 1]) {
    for (const z of [-1, 1])
      staaf(m, [x * 0.9, -14.8, z * 0.9], [x * 1.05, -12, z * 1.05], 0.05, 0.05, 3, wicker);
  }
  // Starting at 45 degrees sets the corners on the diagonals, in line with the four ropes.
  for (let k = 0; k < 4; k++) {
    const h = k * 1.5708 + 0.7854;
    const pointAt = (a: number, y: number, r: number): Vec3 => [
      Math.cos(a) * r,
      y,
      Math.sin(a) * r,
    ];
    const [a, b, d, e] = [
      pointAt(h, -16.6, 1.3),
      pointAt(h + 1.5708, -16.6, 1.3),
      pointAt(h + 1.5708, -14.8, 1.5),
      pointAt(h, -14.8, 1.5),
    ];
    const c = mulc(wicker, k % 2 ? 1 : 0.8);
    // The basket hangs far below the origin, so its sides need a reference point inside the basket
    // itself.
    triangleAwayFrom(m, a, b, d, c, [0, -15.5, 0]);
    triangleAwayFrom(m, a, d, e, c, [0, -15.5, 0]);
  }
  return m;
}

function balloons({ engine, groep, L }: World, r: () => number): Build {
  const ground = L.hoogte(L.cx, L.cz).y;
  // One balloon per colour. At 0.004 to 0.008 rad/s a round takes some 13 to 26 minutes.
  const fleet = BALLOONS.map((hex) => {
    const radius = L.straal * (0.7 + r() * 0.9) + 60;
    const a0 = r() * 6.28;
    const high = ground + 90 + r() * 80;
    return { hex, radius, a0, high, speed: 0.004 + r() * 0.004 };
  });
  return () => {
    const flying = fleet.map((b) => {
      const o = engine.mesh(ballon(screenColour(b.hex)));
      o.castShadow = false;
      groep.add(o);
      return { ...b, o };
    });
    const float = (t: number): void => {
      for (const { o, radius, a0, high, speed } of flying) {
        const a = a0 + t * speed;
        o.position.set(
          L.cx + Math.cos(a) * radius,
          high + Math.sin(0.21 * t + a0) * 4,
          L.cz + Math.sin(a) * radius,
        );
        o.rotation.y = a * 3;
      }
    };
    // Puts the balloons in their places at once; until the first animation call they would
    // otherwise sit at the origin.
    float(0);
    decorAnim.push(float);
  };
}

function searchlights({ groep, L, floor, room }: World, r: () => number): Build {
  const spots = [0, 1, 2, 3].map((k) => {
    // The shift of at most 0.6 rad is less than a quarter turn, so neighbours stay at least 0.97
    // rad apart.
    const a = (k / 4) * 2 * Math.PI + r() * 0.6;
    let far = L.straal + 140 + r() * 120;
    while (far > 200 && !onLand(L, L.cx + Math.cos(a) * far, L.cz + Math.sin(a) * far)) far -= 40;
    const x = L.cx + Math.cos(a) * far;
    const z = L.cz + Math.sin(a) * far;
    room.claim({ x, z }, LAMP, 'slight');
    return { x, y: floor(x, z), z, f: r() * 6 };
  });
  return () => {
    const geo = beamShape(420, 0.6, 14);
    const mat = beamMaterial('#bfd7ff', 0.14);
    const beams = spots.map(({ x, y, z, f }) => {
      const o = new THREE.Mesh(geo, mat);
      o.position.set(x, y, z);
      groep.add(o);
      return { o, f };
    });
    decorAnim.push(function swayBeams(t) {
      for (const { o, f } of beams) {
        // The two tilts run at different rates, so the sway doesn't settle into one simple loop; f
        // keeps the beams out of step.
        o.rotation.x = Math.sin(0.35 * t + f) * 0.45;
        o.rotation.z = Math.cos(0.27 * t + 1.3 * f) * 0.3;
      }
    });
  };
}
