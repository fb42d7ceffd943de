/** The heavy things around a stunt track: painted containers, towers of tyres, a truck on a plinth, rocks. */
import * as THREE from 'three';
import type { Vec3 } from '../../core/base/math';
import { rng } from '../../core/base/noise';
import { kwaliteit } from '../../core/base/quality';
import { canvasTex } from '../../core/shapes/canvas';
import { geometry } from '../../core/shapes/geometry';
import {
  cilinder,
  leegMesh,
  type MeshData,
  type MeshInstance,
  push4,
} from '../../core/shapes/mesh';
import { placeCopies } from '../../world/base/scatter';
import { screenColour } from '../../world/base/shapes';
import type { Build } from '../../world/base/types';
import { gk215GrafTex } from '../../world/dressing/graffiti';
import { asModels } from '../../world/models/people';
import { punt } from '../point';
import type { StuntTrackPoint } from '../types';
import type { StuntWorld } from '../world/land/survey';
import { glowing } from '../world/surfaces/materials';
import { Skin, tone } from '../world/surfaces/skin';
import { picturePanel, upright } from '../world/surfaces/structures';
import { inflatedTruck } from './inflated';
import { besideDeck, type Clear, clearOf, groundUnder, toPoint } from './spots';

/** Paint and word of the containers. */
const PAINTS = [
  ['#b91c1c', 'GRIMMOX'],
  ['#1d4ed8', 'DIVEZ'],
  ['#15803d', '868'],
  ['#c2410c', 'M0RA'],
  ['#7c3aed', 'TURBO'],
  ['#0f766e', 'NITRO'],
  ['#a16207', 'BOOM!'],
  ['#334155', 'MONSTER'],
] as const;
/**
 * Length, height and depth (m). The height is also the step from one layer to the next, and
 * containers in a row stand 2.5 m apart, so 5 cm stays open between them.
 */
const BOX = [12.2, 2.6, 2.45] as const;
const HOT = ['looping', 'kurk', 'gat', 'wand'];
/**
 * So many draws for one wanted place; if none of them fits, that place stays empty.
 */
const TRIES = 10;

interface Beside {
  x: number;
  y: number;
  z: number;
  q: StuntTrackPoint;
}

/**
 * What a planner hands to its draws. The generator is shared by the whole plan, so one draw more
 * or less shifts everything drawn after it.
 */
interface Ground {
  w: StuntWorld;
  r: () => number;
  clear: Clear;
}

/** A drawn place beside the road, between two distances from its edge (m). */
function near({ w, r }: Ground, s: number, from: number, to: number): Beside | null {
  // Callers shift the distance at random, which near an end could leave the track, so it is held
  // between 0 and its length.
  const q = punt(w.track, Math.max(0, Math.min(w.track.lengte, s)));
  if (q.gat) return null;
  const side = r() < 0.5 ? 1 : -1;
  // Counted from the middle of the road: with a width of 10 m and limits of 14 and 45, the place
  // lies 19 to 50 m away.
  const away = q.b / 2 + from + r() * (to - from);
  const [x, z] = besideDeck(q, side * away, (r() - 0.5) * 30);
  return { x, y: w.floor(x, z), z, q };
}

const sheet = (): THREE.Texture =>
  canvasTex(512, 128 * PAINTS.length, (c) => {
    for (const [k, [colour, word]] of PAINTS.entries()) {
      gk215GrafTex(colour, word, 31 * k + 7)(c, 512, 128);
      // The shifts add up, so paint k is drawn from 128 * k pixels down; container() counts on
      // that order.
      c.translate(0, 128);
    }
  });

const PLAIN = tone('#ffffff', 0.06);

/**
 * Five faces around the middle of the box: two long sides, two ends and a roof. There is no
 * underside, as it stands on the ground or on another container.
 */
function container(skin: Skin, spot: MeshInstance, paint: number): void {
  const [long, high, deep] = BOX;
  const frame = upright(spot);
  // The first paint is at the top of the sheet, where v is 1, so the rows count down. With eight
  // paints, paint 0 runs from 0.875 to 1 and paint 7 from 0 to 0.125.
  const row = 1 - (paint + 1) / PAINTS.length;
  const end = row + 1 / PAINTS.length;
  // Its ends and its roof show steel without the word.
  const steel = [0.01, row + 0.01, 0.1, end - 0.01];
  for (const way of [1, -1] as const) {
    picturePanel(skin, frame, [0, 0, deep / 2], way, [long, high], [0, row, 1, end], PLAIN);
    // A quarter turn, so that the ends face along the length. The minus sign keeps it a rotation;
    // a plain swap of the two axes would mirror the frame.
    const across = { ...frame, r: frame.t.map((v) => -v) as Vec3, t: frame.r };
    picturePanel(skin, across, [0, 0, long / 2], way, [deep, high], steel, PLAIN);
  }
  const roof = { ...frame, u: frame.t.map((v) => -v) as Vec3, t: frame.u };
  picturePanel(skin, roof, [0, 0, high / 2], 1, [long, deep], steel, PLAIN);
}

/**
 * Planning draws the places and claims their room at once; the mesh is made only when the returned
 * function runs. Without any container there is nothing to build.
 */
export function planContainers(w: StuntWorld): Build | undefined {
  if (kwaliteit() === 'laag') return undefined;
  const { track, room } = w;
  // The seed follows from the length of the track, and each of the four planners here adds its own
  // number, so that they don't draw the same series.
  const r = rng(Math.floor(track.lengte) * 3 + 215);
  const g = { w, r, clear: clearOf(w, { aside: 9, below: 14, above: 10 }) };
  const skin = new Skin();
  const hot = track.extra.elementen.filter(({ soort }) => HOT.includes(soort));
  for (const s of [40, track.lengte - 60, ...hot.map(({ s0 }) => s0)])
    for (let k = 0; k < TRIES; k++) {
      const spot = near(g, s + (r() - 0.5) * 60, 14, 45);
      if (!spot) continue;
      const { x, y, z } = spot;
      const [low, top] = groundUnder(w, spot, 8, 8);
      // Claim only after every test has passed, or a refused place would keep others away. The 12
      // m of height leaves space over three layers, which reach 7.8 m.
      if (top - low > 3 || !g.clear(x, z, 9, y, y + 12) || !room.isFree(spot, 9)) continue;
      room.claim(spot, 9);
      const turn = r() * 6.28;
      const count = 2 + Math.floor(r() * 4);
      const layers = 1 + Math.floor(r() * 3);
      for (let layer = 0; layer < layers; layer++)
        for (let c = 0; c < Math.max(1, count - layer); c++) {
          // It uses the count of the lowest layer in every layer, so that a container stands right
          // over the one with the same c below it.
          const aside = (c - count / 2) * 2.5;
          const paint = Math.floor(r() * PAINTS.length);
          const rot = turn + Math.PI / 2 + (r() - 0.5) * 0.08;
          container(
            skin,
            {
              x: x + aside * Math.cos(turn),
              y: low + BOX[1] * (layer + 0.5),
              z: z - aside * Math.sin(turn),
              rot,
            },
            paint,
          );
        }
      // What the slope leaves open under them.
      if (top - low > 0.3) {
        const half: [number, number] = [1.25 * count + 0.3, 6.4];
        // A row runs from -count / 2 to count / 2 - 1 steps, so its middle lies 1.25 m before the
        // spot: four stand at -5, -2.5, 0 and 2.5. The foot shifts along with it.
        const px = x - 1.25 * Math.cos(turn);
        const pz = z + 1.25 * Math.sin(turn);
        w.guests.feet.push({ x: px, z: pz, turn, half, low: low - 1, top: low + 0.05 });
      }
      break;
    }
  if (skin.triangles === 0) return undefined;
  return () => {
    const map = sheet();
    const o = new THREE.Mesh(skin.geometry(), glowing({ map, roughness: 0.6, metalness: 0.3 }));
    o.castShadow = o.receiveShadow = true;
    o.userData.gk213Laat = true;
    w.groep.add(o);
  };
}

const RUBBER = screenColour('#1c1d21');
const TYRE_AROUND = 14;
/** The section of a tyre that lies flat: radius and height (m). */
const SECTION = [
  [0.72, 0.15],
  [1.45, 0.1],
  [1.62, 0.5],
  [1.45, 0.9],
  [0.72, 0.85],
] as const;

/**
 * Turns the section around the upright axis: 14 parts of four bands, from the lower inner edge
 * outwards, up and back in.
 */
function tyre(): MeshData {
  const m = leegMesh();
  for (let k = 0; k < TYRE_AROUND; k++) {
    const [a, b] = [k, k + 1].map((i) => (2 * Math.PI * i) / TYRE_AROUND);
    for (let j = 0; j + 1 < SECTION.length; j++) {
      const [[r0, y0], [r1, y1]] = [SECTION[j], SECTION[j + 1]];
      const at = (angle: number, far: number, y: number): Vec3 => [
        far * Math.cos(angle),
        y,
        far * Math.sin(angle),
      ];
      const mid = (a + b) / 2;
      // At right angles to the band, taken at the middle of its part. From (1.45, 0.1) to (1.62,
      // 0.5) it points 0.4 outwards and 0.17 down.
      const normal: Vec3 = [(y1 - y0) * Math.cos(mid), r0 - r1, (y1 - y0) * Math.sin(mid)];
      push4(m, at(a, r0, y0), at(b, r0, y0), at(b, r1, y1), at(a, r1, y1), normal, RUBBER);
    }
  }
  return m;
}

const RIMS: readonly Vec3[] = ['#ff2a2a', '#facc15', '#3b82f6', '#ffffff'].map(screenColour);
/** Tyres are hidden from so far on (m). */
const TYRE_SIGHT = 320;

export function planTyres(w: StuntWorld): Build | undefined {
  if (kwaliteit() === 'laag') return undefined;
  const { track, room, engine, groep } = w;
  const r = rng(Math.floor(track.lengte) * 3 + 216);
  const g = { w, r, clear: clearOf(w, { aside: 4, below: 14, above: 10 }) };
  const tyres: MeshInstance[] = [];
  const rims: MeshInstance[] = [];
  for (let s = 120; s < track.lengte - 60; s += 70 + r() * 60) {
    const spot = near(g, s, 7, 16);
    // Only beside plain road that is nearly level: an upward part of 0.9 allows a tilt of about 26
    // degrees.
    if (!spot || spot.q.el || spot.q.u[1] < 0.9) continue;
    const { x, y, z, q } = spot;
    // The ground may differ at most 8 m from the road in height, so that a tower doesn't stand far
    // below or above it.
    if (Math.abs(q.p[1] - y) > 8 || !g.clear(x, z, 2, y, y + 8) || !room.isFree(spot, 2)) continue;
    room.claim(spot, 2);
    const [low] = groundUnder(w, spot, 1.2, 1.2);
    const count = 4 + Math.floor(r() * 5);
    for (let k = 0; k < count; k++)
      tyres.push({
        x: x + (r() - 0.5) * 0.25,
        y: low + k * 0.98,
        z: z + (r() - 0.5) * 0.25,
        rot: r() * 6.28,
      });
    const tint = RIMS[Math.floor(r() * RIMS.length)];
    // Lies in the top tyre: with five tyres that one starts at 3.92 m, and the rim 0.2 m higher.
    rims.push({ x, y: low + (count - 1) * 0.98 + 0.2, z, tint });
  }
  return () => {
    placeCopies(engine, groep, tyre(), tyres, true, TYRE_SIGHT);
    const rim = leegMesh();
    cilinder(rim, 0, 0, 0, 0.8, 0.6, 12, [0.9, 0.9, 0.9]);
    placeCopies(engine, groep, rim, rims, false, TYRE_SIGHT);
  };
}

/**
 * One for each monument, by its index, so there must be at least as many colours as places in
 * planMonument.
 */
const TRUCKS = ['#ff6600', '#e11d48'];
/** Longer tracks have a second monument half way (m). */
const LONG = 4500;

export function planMonument(w: StuntWorld): Build | undefined {
  if (kwaliteit() === 'laag') return undefined;
  const { track, room, structures, groep } = w;
  const r = rng(Math.floor(track.lengte) * 3 + 217);
  const g = { w, r, clear: clearOf(w, { aside: 9, below: 14, above: 10 }) };
  const spots: (MeshInstance & { rot: number })[] = [];
  for (const s of track.lengte > LONG ? [60, track.lengte / 2] : [60])
    for (let k = 0; k < 12; k++) {
      const spot = near(g, s + (r() - 0.5) * 80, 38, 70);
      if (!spot) continue;
      const { x, y, z, q } = spot;
      const [low, top] = groundUnder(w, spot, 11, 11);
      // The claim of 17 m covers the corners of the plinth, which lie about 15.8 m from its middle
      // with the bright rim included.
      if (top - low > 6 || !g.clear(x, z, 20, y, y + 45) || !room.isFree(spot, 17)) continue;
      room.claim(spot, 17);
      const rot = toPoint([x, z], q) + 0.6;
      const frame = upright({ x, y: top, z, rot });
      const skin = structures.at(spot);
      // Makes the plinth reach from 1 m under the lowest ground to 7 m over the highest. With 4 m
      // between those, deep is 2.5: the middle lies at 1, half the height is 6, and it runs from
      // -5 to 7.
      const deep = (top - low) / 2 + 0.5;
      skin.box(frame, [0, 3.5 - deep, 0], [11, 3.5 + deep, 11], tone('#1f2128', 0.1), 0);
      skin.box(frame, [0, 6.2, 0], [11.15, 0.3, 11.15], tone('#ff7a1a', 1.9), 0);
      for (const side of [0, 1, 2, 3]) {
        const turn = rot + (side * Math.PI) / 2;
        structures.poster(1, { x, y: top + 3.1, z, rot: turn }, 13, 4.8, 11.03);
      }
      spots.push({ x, y: top + 7, z, rot });
      break;
    }
  if (spots.length === 0) return undefined;
  return () => {
    const paint = new THREE.MeshStandardMaterial({ vertexColors: true, roughness: 0.3 });
    const o = new THREE.InstancedMesh(geometry(inflatedTruck()), paint, spots.length);
    const pose = new THREE.Object3D();
    for (const [k, { x, y, z, rot }] of spots.entries()) {
      // The tilt turns the truck about its origin and brings the rear wheels down, hence the lift
      // over the top of the plinth.
      pose.position.set(x, y + 2.6, z);
      // It rears up.
      pose.rotation.set(-0.32, rot, 0.06, 'YXZ');
      pose.scale.setScalar(6);
      pose.updateMatrix();
      o.setMatrixAt(k, pose.matrix);
      o.setColorAt(k, new THREE.Color(TRUCKS[k]));
    }
    // After all matrices are set, since the sphere is measured from them and decides when the
    // trucks are culled.
    o.computeBoundingSphere();
    o.castShadow = true;
    o.userData.gk213Laat = true;
    groep.add(o);
  };
}

export function planRocks(w: StuntWorld): undefined {
  if (kwaliteit() === 'laag') return;
  const { track, room, land, thema, invite } = w;
  const r = rng(Math.floor(track.lengte) * 3 + 218);
  const g = { w, r, clear: clearOf(w, { aside: 9, below: 14, above: 10 }) };
  const keys = [
    ...(thema === 'zand' ? ['n_rock_tallA', 'n_rock_tallB'] : ['s_Rock_Medium_2']),
    's_Rock_Medium_1',
    's_Rock_Medium_3',
  ];
  const tint = land.rock ?? [1, 0.98, 0.94];
  for (let s = 80; s < track.lengte; s += 110 + r() * 90) {
    const spot = near(g, s, 70, 200);
    if (!spot) continue;
    const { x, y, z } = spot;
    const size = 14 + r() * 20;
    if (!g.clear(x, z, size, y - 5, y + 1.2 * size) || !room.isFree(spot, 0.8 * size)) continue;
    const rocks = Array.from({ length: 3 }, () => {
      const [px, pz] = [x + (r() - 0.5) * 0.9 * size, z + (r() - 0.5) * 0.9 * size];
      const rot = r() * 6.28;
      // Divided by the 11 m that high() gives an ordinary rock: a size of 22 gives scales from 1.4
      // to 2.6.
      const scale = ((0.7 + r() * 0.6) * size) / 11;
      return { x: px, y: w.floor(px, pz) - 2, z: pz, rot, scale, k: Math.floor(r() * 12), tint };
    });
    const high = (key: string): number => (key.includes('tall') ? 22 : 11);
    // Room is taken only if the invitation succeeds; otherwise the place stays open for others.
    if (invite({ models: asModels(keys, rocks, high) })) room.claim(spot, 0.8 * size);
  }
}
