/** Stands and flags on both sides of the steepest climb, and mist that drifts through the valley. */
import * as THREE from 'three';
import { zachteGloed } from '../../core/canvas';
import { decorAnim } from '../../core/engine';
import { mulc, type Vec3 } from '../../core/math';
import { leegMesh } from '../../core/mesh';
import { rng } from '../../core/noise';
import type { PathSample } from '../../track/types';
import { onPlot, slab } from '../base/plots';
import type { Build, World } from '../base/types';
import { beside, EDGE, isDry, SIDES, type Spot } from '../dressing/spots';
import { asModels } from '../models/people';

/** The climb is looked for in this share of the lap, by the rise over so many samples each way. */
const SEARCH = 0.3;
const RISE = 4;
/** Five rows of stands, so many samples apart, and how far they and the flags stand out (m). */
const ROWS = [-2, -1, 0, 1, 2];
const ROW = 6;
const STAND = EDGE + 24;
const STAND_CLEAR = EDGE + 16;
const FLAG = EDGE + 9;
/** Height of a stand and of a flag, and how much larger they are here (m). */
const STANDS = { high: 11, scale: 1.15, room: 9.5, half: [11, 7] } as const;
const FLAGS = { high: 8, scale: 1.3, room: 1 };
const CONCRETE: Vec3 = [0.56, 0.56, 0.57];
const CONCRETE_SIDE = mulc(CONCRETE, 0.8);

const MIST = { count: 46, around: 150, sway: 25, colour: '#e8eef2' };
/** A veil that comes so near to the eye thins out (m). */
const NEAR = [25, 110] as const;

/** The sample with the steepest climb around it, or -1 on a level stretch. */
function steepestClimb(samples: readonly Pick<PathSample, 'y'>[]): number {
  const n = samples.length;
  let best = -1;
  let most = 0;
  for (let i = RISE; i < Math.floor(SEARCH * n); i++) {
    const rise = samples[Math.min(n - 1, i + RISE)].y - samples[i - RISE].y;
    if (rise <= most) continue;
    most = rise;
    best = i;
  }
  return best;
}

export function gkSpaKlim(w: World): Build | undefined {
  const { engine, groep, path, L, floor, room, common } = w;
  const { samples } = path;
  const top = steepestClimb(samples);
  if (top < 0) return undefined;
  const stands: Spot[] = [];
  const flags: Spot[] = [];
  const plinths = leegMesh();
  for (const k of ROWS) {
    const i = Math.max(0, Math.min(samples.length - 1, top + ROW * k));
    for (const side of SIDES) {
      const stand = beside(w, i, side, STAND);
      const free = room.isFree(stand, STANDS.room) && isDry(w, stand.y);
      if (!free || L.idx(stand.x, stand.z, 40).d < STAND_CLEAR) continue;
      // It stands level on a slope: on the highest ground under it, over a plinth.
      const way = [Math.cos(stand.rot), -Math.sin(stand.rot)] as const;
      const plot = { x: stand.x, z: stand.z, way, half: STANDS.half };
      const ground = SIDES.flatMap((a) => SIDES.map((b) => floor(...onPlot(plot, a, b))));
      const y = Math.max(stand.y, ...ground);
      stands.push({ ...stand, y, scale: STANDS.scale });
      slab(plinths, plot, y + 0.05, Math.min(...ground) - 1, CONCRETE, CONCRETE_SIDE);
      if (k % 2) continue;
      const flag = beside(w, i, side, FLAG);
      if (isDry(w, flag.y) && room.isFree(flag, FLAGS.room))
        flags.push({ ...flag, scale: FLAGS.scale });
    }
  }
  for (const p of stands) room.claim(p, STANDS.room + 1);
  for (const p of flags) room.claim(p, FLAGS.room, 'slight');
  common.models.push(
    ...asModels(['k_grandStandCovered', 'k_grandStandAwning'], stands, STANDS.high),
    ...asModels(['k_flagCheckers', 'k_flagRed', 'k_bannerTowerRed'], flags, FLAGS.high),
  );
  return () => {
    if (stands.length > 0) groep.add(engine.mesh(plinths));
    groep.add(mist(w));
  };
}

interface Veil {
  at: Vec3;
  strength: number;
  wide: number;
  phase: number;
}

/** Veils of mist that sway and always face the eye, in one draw. */
function mist(w: World): THREE.Mesh {
  const { engine, L, floor } = w;
  const r = rng(77);
  const veils: Veil[] = [];
  const { around } = MIST;
  for (let k = 0; k < MIST.count; k++) {
    const x = L.minX - around + r() * (L.maxX - L.minX + 2 * around);
    const z = L.minZ - around + r() * (L.maxZ - L.minZ + 2 * around);
    const y = floor(x, z);
    if (!isDry(w, y)) continue;
    const strength = 0.16 + 0.1 * r();
    const wide = 140 + 160 * r();
    veils.push({ at: [x, y + 6 + 10 * r(), z], strength, wide, phase: 6.28 * r() });
  }
  const place = new THREE.Float32BufferAttribute(new Float32Array(12 * veils.length), 3);
  const colour = new THREE.Float32BufferAttribute(new Float32Array(16 * veils.length).fill(1), 4);
  const g = new THREE.BufferGeometry();
  g.setAttribute('position', place.setUsage(THREE.DynamicDrawUsage));
  g.setAttribute('color', colour.setUsage(THREE.DynamicDrawUsage));
  g.setAttribute(
    'uv',
    new THREE.Float32BufferAttribute(
      veils.flatMap(() => [0, 0, 1, 0, 1, 1, 0, 1]),
      2,
    ),
  );
  g.setIndex(veils.flatMap((_, k) => [0, 1, 2, 0, 2, 3].map((c) => 4 * k + c)));
  const o = new THREE.Mesh(
    g,
    new THREE.MeshBasicMaterial({
      map: zachteGloed(),
      color: MIST.colour,
      vertexColors: true,
      transparent: true,
      depthWrite: false,
      side: THREE.DoubleSide,
      forceSinglePass: true,
    }),
  );
  o.frustumCulled = false;
  // It moves, and nobody measures it.
  o.userData.joined = true;
  const corners = [
    [-0.5, -0.5],
    [0.5, -0.5],
    [0.5, 0.5],
    [-0.5, 0.5],
  ];
  decorAnim.push(function valleyMist(t) {
    const eye = engine.camera.position;
    veils.forEach(({ at, strength, wide, phase }, k) => {
      const x = at[0] + MIST.sway * Math.sin(0.03 * t + phase);
      const dx = eye.x - x;
      const dz = eye.z - at[2];
      const far = Math.hypot(dx, dz) || 1;
      const seen = Math.min(1, Math.max(0, (far - NEAR[0]) / (NEAR[1] - NEAR[0])));
      for (let c = 0; c < 4; c++) {
        const nr = 4 * k + c;
        const u = corners[c][0];
        const v = corners[c][1];
        place.setXYZ(
          nr,
          x + (u * wide * dz) / far,
          at[1] + 0.22 * v * wide,
          at[2] - (u * wide * dx) / far,
        );
        colour.setW(nr, strength * seen);
      }
    });
    place.needsUpdate = colour.needsUpdate = true;
  });
  return o;
}
