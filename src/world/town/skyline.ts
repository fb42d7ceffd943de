/** The skyline of a town: towers and blocks around the circuit. */

import * as THREE from 'three';
import { mixc, mulc, type Vec3 } from '../../core/math';
import { leegMesh, type MeshData, voegToe } from '../../core/mesh';
import { rng } from '../../core/noise';
import { isNight } from '../base/light';
import { onLand } from '../base/surface';
import type { Build, World } from '../base/types';
import { gebouw } from './buildings';
import { lvDraai } from './far';

/** Buildings are drawn together per stretch of horizon. */
const SECTORS = 8;
const TOWERS = 70;
/** Low blocks between the towers, nearer to the circuit. */
const BLOCKS = 150;
/** No building stands nearer to the road than this (m). */
const CLEAR = 95;
/** Radius of the ground that each takes (m). */
const TOWER = 12;
/** How much of the haze lies over the walls; lit windows shine through it. */
const HAZE = 0.14;

/** The towers and blocks of a town around the circuit, with lit windows at night. */
export function skyline({ engine, groep, L, theme, floor, room }: World): Build {
  const r = rng(17);
  const night = isNight(theme);
  const sectors = Array.from({ length: SECTORS }, leegMesh);
  const put = (seed: number, a: number, far: number, high: () => number): void => {
    const x = L.cx + Math.cos(a) * far;
    const z = L.cz + Math.sin(a) * far;
    const h = L.hoogte(x, z);
    if (h.d < CLEAR || !onLand(L, x, z)) return;
    if (L.zeeNiveau !== null && h.y < L.zeeNiveau + 1) return;
    room.claim({ x, z }, TOWER, 'slight');
    const m = gebouw(seed, high(), night);
    lvDraai(m, -a, x, floor(x, z), z);
    voegToe(sectors[Math.floor((a / (2 * Math.PI)) * SECTORS) % SECTORS], m);
  };
  for (let g = 0; g < TOWERS; g++) {
    put(g * 7 + 3, r() * 2 * Math.PI, L.straal + 160 + r() * 380, () => 18 + r() ** 1.6 * 110);
  }
  const low = rng(19);
  for (let g = 0; g < BLOCKS; g++) {
    put(
      g * 5 + 2,
      low() * 2 * Math.PI,
      L.straal * (0.75 + low() * 0.5) + 110,
      () => 8 + low() * 16,
    );
  }
  return () => {
    const mat = night
      ? new THREE.MeshBasicMaterial({ vertexColors: true, side: THREE.DoubleSide, fog: false })
      : engine.material;
    for (const m of sectors) {
      if (m.i.length === 0) continue;
      if (night) wrapInHaze(m, theme.fogCol);
      const o = engine.mesh(m, mat);
      o.castShadow = false;
      o.receiveShadow = false;
      groep.add(o);
    }
  };
}

/** Night haze in the colours: the renderer's own fog would swallow the lights as well. */
function wrapInHaze(m: MeshData, haze: Vec3): void {
  for (let k = 0; k < m.c.length; k += 3) {
    const c: Vec3 = [m.c[k], m.c[k + 1], m.c[k + 2]];
    const out =
      Math.max(...c) > 1.25
        ? [c[0] * 0.5, c[1] * 0.4, c[2] * 0.28]
        : mixc(mulc(c, 0.32), haze, HAZE);
    for (let q = 0; q < 3; q++) m.c[k + q] = out[q];
  }
}
