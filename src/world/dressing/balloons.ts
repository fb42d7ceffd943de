/** Hot-air balloons that drift around a circuit: two draws for all of them. */
import * as THREE from 'three';
import type { Vec3 } from '../../core/base/math';
import { rng } from '../../core/base/noise';
import { gk199LichtMob } from '../../core/base/quality';
import { decorAnim } from '../../core/picture/engine';
import { geometry } from '../../core/shapes/geometry';
import { doos, leegMesh, type MeshData, push4 } from '../../core/shapes/mesh';
import { screenColour, staaf } from '../base/shapes';
import type { World } from '../base/types';

/** Colours of the envelope: its gores by turns. */
const COLOURS = [
  ['#ef4444', '#facc15'],
  ['#2563eb', '#ffffff'],
  ['#16a34a', '#facc15'],
  ['#a855f7', '#f472b6'],
  ['#ff6600', '#111827'],
  ['#06b6d4', '#ffffff'],
  ['#e11d48', '#1d4ed8'],
] as const;

/** Radius of an envelope at heights around its middle, from its mouth to its top (m). */
const PROFILE = [
  [2.1, -11],
  [4.6, -7.8],
  [7.3, -3.6],
  [8.8, 0.8],
  [8.7, 4.2],
  [7.2, 7.6],
  [4.4, 9.9],
  [0, 10.9],
] as const;
const GORES = 16;
const WHITE: Vec3 = [1, 1, 1];

/** Every second gore; the first half also has the basket and its ropes. */
function half(which: 0 | 1): MeshData {
  const m = leegMesh();
  // Starting at 0 or 1 and stepping by two gives each half eight gores, so one instance colour per
  // half is enough to stripe a balloon.
  for (let g = which; g < GORES; g += 2) {
    const [a0, a1] = [g, g + 1].map((k) => (2 * Math.PI * k) / GORES);
    for (let k = 0; k + 1 < PROFILE.length; k++) {
      const [[r0, y0], [r1, y1]] = [PROFILE[k], PROFILE[k + 1]];
      const at = (a: number, r: number, y: number): Vec3 => [r * Math.cos(a), y, r * Math.sin(a)];
      // Swapping the edge's rise and run gives a vector square to it. For the lowest band, 3.2 m
      // up and 2.5 m wider, that is 3.2 outward and 2.5 down.
      const out = at((a0 + a1) / 2, y1 - y0, r0 - r1);
      // Light falls through the cloth, so its shaded side isn't dark.
      out[1] += 0.9 * Math.hypot(...out);
      // Measured again because the lift above changed the length; in the lowest band the vertical
      // part goes from -2.5 to about 1.16.
      const long = Math.hypot(...out);
      const n: Vec3 = [out[0] / long, out[1] / long, out[2] / long];
      push4(m, at(a0, r0, y0), at(a1, r0, y0), at(a1, r1, y1), at(a0, r1, y1), n, WHITE);
    }
  }
  // Only one half carries the basket, otherwise both meshes would draw it in the same place.
  if (which === 0) {
    const wicker = screenColour('#7c5a3a');
    doos(m, -1.2, -16, -1.2, 1.2, -14.2, 1.2, wicker);
    for (const x of [-1, 1])
      for (const z of [-1, 1])
        staaf(m, [1.1 * x, -14.2, 1.1 * z], [1.4 * x, -11, 1.4 * z], 0.06, 0.06, 3, wicker);
  }
  return m;
}

export function gk189Ballonnen({
  engine,
  groep,
  L,
  path,
  def,
}: Pick<World, 'engine' | 'groep' | 'L' | 'path' | 'def'>): void {
  const r = rng(def.id.length * 307 + 5);
  const count = gk199LichtMob() ? 4 : 8;
  const spread = Math.max(L.maxX - L.minX, L.maxZ - L.minZ) / 2;
  const [cx, cz] = [(L.minX + L.maxX) / 2, (L.minZ + L.maxZ) / 2];
  // Each property draws from the same generator in turn, so adding or reordering draws moves every
  // balloon after it. Distances run from 0.3 to 1.2 times `spread`, heights from 70 to 180 m above
  // the first road sample.
  const balloons = Array.from({ length: count }, () => ({
    size: 0.8 + 0.6 * r(),
    a: 6.28 * r(),
    d: spread * (0.3 + 0.9 * r()),
    h: path.samples[0].y + 70 + 110 * r(),
    v: (0.006 + 0.01 * r()) * (r() < 0.5 ? -1 : 1),
  }));
  // Both meshes share this one buffer of 16 numbers per balloon, which keeps their gores together
  // and needs one write per frame. It holds zeros until the first animation call, so nothing shows
  // before then.
  const places = new THREE.InstancedBufferAttribute(new Float32Array(16 * count), 16);
  for (const which of [0, 1] as const) {
    const o = new THREE.InstancedMesh(geometry(half(which)), engine.material, count);
    o.instanceMatrix = places;
    // The balloons move on while three.js keeps the bounding sphere it once computed, so culling
    // by it could hide some that are in view.
    o.frustumCulled = false;
    for (let k = 0; k < count; k++)
      o.setColorAt(k, new THREE.Color(COLOURS[k % COLOURS.length][which]));
    groep.add(o);
  }
  const pose = new THREE.Matrix4();
  decorAnim.push(function balloonsDrift(t) {
    for (const [k, { size, a, d, h, v }] of balloons.entries()) {
      const turn = a + t * v;
      const y = h + 5 * Math.sin(0.3 * t + k);
      // `makeScale` overwrites the whole matrix and must come first; `setPosition` then fills in
      // only the translation.
      pose.makeScale(size, size, size);
      pose.setPosition(cx + d * Math.cos(turn), y, cz + d * Math.sin(turn));
      pose.toArray(places.array, 16 * k);
    }
    // Without this flag the new matrices would stay in memory and not reach the graphics card.
    places.needsUpdate = true;
  });
}
