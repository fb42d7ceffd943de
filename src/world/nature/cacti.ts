/** Groups of giant cacti in the desert. */
import { hex2rgb3, mulc, type Vec3 } from '../../core/base/math';
import { rng } from '../../core/base/noise';
import { gk199LichtMob } from '../../core/base/quality';
import { leegMesh, type MeshData, type MeshInstance } from '../../core/shapes/mesh';
import { ROAD_EDGE } from '../../track/model/circuits';
import { collect } from '../base/collect';
import { staaf } from '../base/shapes';
import { isSteep, onLand } from '../base/surface';
import type { Build, World } from '../base/types';

const GROUPS = 45;
const GROUPS_PHONE = 18;
const TRIES = 4000;
const AROUND = 250;
/** From the road: a group's middle at least and at most, and a single cactus (m). */
const NEAREST = ROAD_EDGE + 24;
const FARTHEST = 520;
const CLEAR = ROAD_EDGE + 18;

/** Each arm: height on the trunk, direction (rad), reach and length (m). */
const ARMS = [
  [3.9, 0.3, 1.5, 4.6],
  [5.2, 3.3, 1.3, 3.6],
  [4.6, 1.9, 1.1, 2.6],
] as const;

/** A column cactus of 12 m with arms, or a low one without. */
export function cactus(tall: boolean): MeshData {
  const m = leegMesh();
  const c = hex2rgb3('#5d7f3f');
  const dark: Vec3 = mulc(c, 0.7);
  const top = tall ? 11.6 : 5;
  const r = tall ? 0.62 : 0.8;
  staaf(m, [0, -0.5, 0], [0, top, 0], r, 0.82 * r, 9, dark, c);
  staaf(m, [0, top, 0], [0, top + 0.4, 0], 0.82 * r, 0.3 * r, 9, c);
  if (!tall) return m;
  for (const [y, a, reach, long] of ARMS) {
    const x = Math.cos(a) * reach;
    const z = Math.sin(a) * reach;
    staaf(m, [0, y, 0], [x, y + 0.5, z], 0.36, 0.4, 8, dark, c);
    staaf(m, [x, y + 0.2, z], [x, y + long, z], 0.42, 0.34, 8, dark, c);
    staaf(m, [x, y + long, z], [x, y + long + 0.25, z], 0.34, 0.12, 8, c);
  }
  return m;
}

/** Plans the groups; each cactus keeps clear of what stands there. */
export function gk191Cactussen(w: World): Build | undefined {
  const { woods, def, L, floor } = w;
  if (!woods) return undefined;
  const r = rng(def.id.length * 71 + 3);
  const lists: [MeshInstance[], MeshInstance[]] = [[], []];
  let groups = gk199LichtMob() ? GROUPS_PHONE : GROUPS;
  let nr = 0;
  for (let k = 0; k < TRIES && groups > 0; k++) {
    const x = L.minX - AROUND + r() * (L.maxX - L.minX + 2 * AROUND);
    const z = L.minZ - AROUND + r() * (L.maxZ - L.minZ + 2 * AROUND);
    const d = woods.afst(x, z);
    if (d < NEAREST || d > FARTHEST) continue;
    groups--;
    const count = 4 + Math.floor(r() * 9);
    for (let i = 0; i < count; i++) {
      const px = x + (r() - 0.5) * 30;
      const pz = z + (r() - 0.5) * 30;
      const rot = r() * 2 * Math.PI;
      const scale = 0.7 + r() * 0.7;
      const tint: Vec3 = [0.9 + r() * 0.2, 1, 0.9];
      if (woods.afst(px, pz) < CLEAR || !onLand(L, px, pz) || isSteep(floor, px, pz)) continue;
      lists[++nr % 3 === 0 ? 1 : 0].push({ x: px, y: floor(px, pz), z: pz, rot, scale, tint });
    }
  }
  const { grow, place } = collect(w);
  grow(cactus(true), lists[0]);
  grow(cactus(false), lists[1]);
  return place;
}
