/**
 * Lakes in the valleys around a stunt track, with boats; frozen in the land of ice. A lake shapes the
 * land: its bed lies under the water everywhere, and its shore a little above.
 */
import * as THREE from 'three';
import { clamp } from '../../core/base/math';
import { kwaliteit } from '../../core/base/quality';
import type { MeshInstance } from '../../core/shapes/mesh';
import { waterMateriaal } from '../../track/land/water';
import type { Build } from '../../world/base/types';
import { asModels } from '../../world/models/people';
import type { StuntWorld } from '../world/land/survey';
import type { StuntTerrain } from '../world/land/terrain';
import { places } from './places';

const LANDS: Readonly<Record<string, number>> = { dag: 0x1d6b86, avond: 0x1b4a6b, ijs: 0xcfe8ff };
const LAKES = 2;
/** Distance from the road (m), its radius and how much that varies (m). */
const OUT = [90, 360] as const;
const TAKEN = 70;
const SIZE = [55, 60] as const;
/** The water stays so far under every road near it (m). */
const UNDER = 3;
/** How deep it is in the middle, how high its shore rises above it, and how far that goes on (m). */
const DEEP = 5;
const SHORE = 0.7;
const BANK = 55;
/** Up to here the land at a road stays as it is, and up to twice as far a part of it (m). */
const ROADSIDE = 35;
const BOATS = 6;
const BOAT_HIGH = 13;

interface Lake extends MeshInstance {
  radius: number;
}

/** The shore winds: distance from the middle to it, as a share of the radius. */
const shore = (a: number, seed: number): number =>
  1 + 0.13 * Math.sin(2 * a + seed) + 0.08 * Math.sin(3 * a - 2 * seed) + 0.04 * Math.sin(7 * a);

/** Lays the lake's bed and its banks into the land. */
function dig(t: StuntTerrain, { x, y, z, radius }: Lake): void {
  const reach = 1.3 * radius + BANK;
  const i0 = Math.max(0, Math.ceil((x - reach - t.x0) / t.cel));
  const j0 = Math.max(0, Math.ceil((z - reach - t.z0) / t.cel));
  for (let j = j0; j < t.nz && t.z0 + j * t.cel <= z + reach; j++)
    for (let i = i0; i < t.nx && t.x0 + i * t.cel <= x + reach; i++) {
      const [dx, dz] = [t.x0 + i * t.cel - x, t.z0 + j * t.cel - z];
      // Above 0 outside the water (m).
      const out = Math.hypot(dx, dz) - radius * shore(Math.atan2(dz, dx), x);
      const k = j * t.nx + i;
      // The land at the road stays.
      if (out > BANK || t.away[k] < ROADSIDE) continue;
      const dug =
        out < 0 ? y + SHORE - (DEEP + SHORE) * clamp(-out / 22, 0.25, 1) : y + SHORE + 0.06 * out;
      const away = clamp(out / BANK, 0, 1);
      const near = clamp(1 - (t.away[k] - ROADSIDE) / ROADSIDE, 0, 1);
      const old = Math.max(near, away * away * (3 - 2 * away));
      t.heights[k] = dug + (t.heights[k] - dug) * old;
    }
}

function findLakes(w: StuntWorld, terrain: StuntTerrain): Lake[] {
  const { r } = w;
  const search = places(w);
  const lakes: Lake[] = [];
  for (let k = 0; k < LAKES; k++) {
    const p = search(OUT[0], OUT[1], TAKEN, 300);
    if (!p) continue;
    const radius = SIZE[0] + r() * SIZE[1];
    let low = Infinity;
    for (let a = 0; a <= 6; a += 0.5)
      for (const far of [0, 0.5, 1])
        low = Math.min(
          low,
          terrain.hoogte(p.x + far * radius * Math.cos(a), p.z + far * radius * Math.sin(a)),
        );
    const y = low + 2.2;
    if (y > search.road(p.x, p.z, radius + 60).height - UNDER) continue;
    w.room.claim(p, 1.25 * radius);
    lakes.push({ x: p.x, y, z: p.z, radius });
  }
  return lakes;
}

/** A little wider than the water, whose edge lies in the banks. */
function surface({ x, y, z, radius }: Lake): THREE.BufferGeometry {
  const points = Array.from({ length: 64 }, (_, k) => {
    const a = (k / 64) * 2 * Math.PI;
    const far = radius * shore(a, x) + 9;
    return new THREE.Vector2(far * Math.cos(a), -far * Math.sin(a));
  });
  return new THREE.ShapeGeometry(new THREE.Shape(points)).rotateX(-Math.PI / 2).translate(x, y, z);
}

/** Boats with white sails, spread over the water. */
function boats(w: StuntWorld, lake: Lake): void {
  const { r } = w;
  for (let k = 0; k < BOATS; k++) {
    const a = r() * 6.283;
    const far = Math.sqrt(r()) * 0.7 * lake.radius;
    const boat = {
      x: lake.x + far * Math.cos(a),
      y: lake.y - 0.25,
      z: lake.z + far * Math.sin(a),
      rot: r() * 6.28,
      scale: 0.8 + r() * 0.4,
    };
    w.invite({ models: asModels([k < 3 ? 'w_boat_sail_a' : 'w_boat_sail_b'], [boat], BOAT_HIGH) });
  }
}

/** Right after the land, before anything stands on it. */
export function planLakes(w: StuntWorld): Build | undefined {
  const { thema, terrain, groep } = w;
  if (!terrain || !Object.hasOwn(LANDS, thema)) return undefined;
  const lakes = findLakes(w, terrain);
  for (const lake of lakes) {
    dig(terrain, lake);
    if (thema !== 'ijs') boats(w, lake);
  }
  if (lakes.length === 0) return undefined;
  return () => {
    const colour = LANDS[thema];
    let water: THREE.Material;
    if (thema === 'ijs')
      water = new THREE.MeshStandardMaterial({ color: colour, roughness: 0.12, metalness: 0.1 });
    else if (kwaliteit() === 'laag') water = new THREE.MeshLambertMaterial({ color: colour });
    else water = waterMateriaal(colour);
    for (const lake of lakes) {
      const o = new THREE.Mesh(surface(lake), water);
      o.receiveShadow = true;
      o.userData.brok = o.userData.gk213Laat = true;
      groep.add(o);
    }
  };
}
