import { it } from 'vitest';
import { keuze } from '../../src/core/settings';
import { BIOOM } from '../../src/track/biomes';
import { CIRCUITS } from '../../src/track/circuits';
import { bouwTerrein, maakLandschap } from '../../src/track/landscape';
import { buildPath } from '../../src/track/path';
import { themeFor } from '../../src/track/themes';
import { deelMesh } from '../../src/core/mesh';
import { geometry } from '../../src/core/geometry';

it('prints', () => {
  keuze.kwaliteit = 'hoog';
  for (const c of CIRCUITS) {
    const p = buildPath(c);
    const t0 = performance.now();
    const L = maakLandschap(p, BIOOM[c.id] ?? 'bos');
    const m = bouwTerrein(L, themeFor(c.theme));
    const t1 = performance.now();
    for (const s of deelMesh(m, 260)) geometry(s);
    console.log(c.id, (t1 - t0).toFixed(0), (performance.now() - t1).toFixed(0), L.minY, L.maxY, L.rMax);
  }
});
