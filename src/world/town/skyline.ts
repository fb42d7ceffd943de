import * as THREE from 'three';
import { mixc, mulc, type Vec3 } from '../../core/math';
import { leegMesh, type MeshData, voegToe } from '../../core/mesh';
import { rng } from '../../core/noise';
import { isNacht } from '../base/light';
import { opLand } from '../base/surface';
import type { Wereld } from '../base/types';
import { gebouw } from './buildings';
import { lvDraai } from './far';

/** Buildings are drawn together per stretch of horizon. */
const SECTOREN = 8;
const TORENS = 70;
/** Low blocks between the towers, nearer to the circuit. */
const BLOKKEN = 150;
/** No building stands nearer to the road than this (m). */
const VRIJ = 95;
/** How much of the haze lies over the walls; lit windows shine through it. */
const WAAS = 0.14;

/** The towers and blocks of a town around the circuit, with lit windows at night. */
export function bouwSkyline({ engine, groep, L, theme, vloer }: Wereld): void {
  const r = rng(17);
  const nacht = isNacht(theme);
  const sectoren = Array.from({ length: SECTOREN }, leegMesh);
  const zet = (seed: number, a: number, ver: number, hoog: () => number): void => {
    const x = L.cx + Math.cos(a) * ver;
    const z = L.cz + Math.sin(a) * ver;
    const h = L.hoogte(x, z);
    if (h.d < VRIJ || !opLand(L, x, z)) return;
    if (L.zeeNiveau !== null && h.y < L.zeeNiveau + 1) return;
    const m = gebouw(seed, hoog(), nacht);
    lvDraai(m, -a, x, vloer(x, z), z);
    voegToe(sectoren[Math.floor((a / (2 * Math.PI)) * SECTOREN) % SECTOREN], m);
  };
  for (let g = 0; g < TORENS; g++) {
    zet(g * 7 + 3, r() * 2 * Math.PI, L.straal + 160 + r() * 380, () => 18 + r() ** 1.6 * 110);
  }
  const laag = rng(19);
  for (let g = 0; g < BLOKKEN; g++) {
    zet(
      g * 5 + 2,
      laag() * 2 * Math.PI,
      L.straal * (0.75 + laag() * 0.5) + 110,
      () => 8 + laag() * 16,
    );
  }
  const mat = nacht
    ? new THREE.MeshBasicMaterial({ vertexColors: true, side: THREE.DoubleSide, fog: false })
    : engine.material;
  for (const m of sectoren) {
    if (m.i.length === 0) continue;
    if (nacht) hulInWaas(m, theme.fogCol);
    const o = engine.mesh(m, mat);
    o.castShadow = false;
    o.receiveShadow = false;
    groep.add(o);
  }
}

/** Night haze in the colours: the renderer's own fog would swallow the lights as well. */
function hulInWaas(m: MeshData, waas: Vec3): void {
  for (let k = 0; k < m.c.length; k += 3) {
    const c: Vec3 = [m.c[k], m.c[k + 1], m.c[k + 2]];
    const uit =
      Math.max(...c) > 1.25
        ? [c[0] * 0.5, c[1] * 0.4, c[2] * 0.28]
        : mixc(mulc(c, 0.32), waas, WAAS);
    for (let q = 0; q < 3; q++) m.c[k + q] = uit[q];
  }
}
