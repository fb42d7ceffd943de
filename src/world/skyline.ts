/*
 * Scatters up to 70 buildings in a ring around the circuit and merges their mesh data by angle
 * into eight sectors, so that the ring costs eight meshes at most.
 */
import { leegMesh } from '../core/mesh';
import { rng } from '../core/noise';
import { gebouw } from './buildings';
import { lvDraai } from './far';
import type { Wereld } from './types';

/** Towers are drawn together per stretch of horizon. */
const SECTOREN = 8;

/** The towers of a town around the circuit, with lit windows at night. */
export function bouwSkyline({ engine, groep, L, theme, vloer }: Wereld): void {
  const r = rng(17);
  const sectoren = Array.from({ length: SECTOREN }, leegMesh);
  for (let g = 0; g < 70; g++) {
    const a = r() * 2 * Math.PI;
    const ver = L.straal + 160 + r() * 380;
    const x = L.cx + Math.cos(a) * ver;
    const z = L.cz + Math.sin(a) * ver;
    if (L.hoogte(x, z).d < 95) continue;
    // The power pulls the draw towards the low end of 18 to 128: 0.5 gives about 54, not 73.
    const m = gebouw(g * 7 + 3, 18 + r() ** 1.6 * 110, theme.sterren > 0.5);
    lvDraai(m, -a, x, vloer(x, z), z);
    const doel = sectoren[Math.floor((a / (2 * Math.PI)) * SECTOREN) % SECTOREN];
    // Must be read before the corners are pushed: with 24 already there, the building's index 0
    // becomes 24.
    const s = doel.p.length / 3;
    for (const v of m.p) doel.p.push(v);
    for (const v of m.n) doel.n.push(v);
    for (const v of m.c) doel.c.push(v);
    for (const v of m.i) doel.i.push(v + s);
  }
  for (const m of sectoren) {
    if (m.i.length === 0) continue;
    const o = engine.mesh(m, engine.zelfLicht);
    o.castShadow = false;
    o.receiveShadow = false;
    groep.add(o);
  }
}
