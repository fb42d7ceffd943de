/*
 * Times the building of path, terrain, road and rail for each circuit at two quality levels, and
 * prints this with the places where the ground comes close to the road surface. It expects
 * nothing, so it fails only when a step throws.
 */
import { it } from 'vitest';
import { keuze } from '../../src/core/settings';
import { CIRCUITS } from '../../src/track/circuits';
import { BIOOM } from '../../src/track/biomes';
import { buildPath } from '../../src/track/path';
import { themeFor } from '../../src/track/themes';
import { maakLandschap, bouwTerrein, zetLandschap } from '../../src/track/landscape';
import { buildTrackMesh, bouwVangrail } from '../../src/track/road';
it('b', () => {
  for (const q of ['hoog', 'laag'] as const) {
  keuze.kwaliteit = q;
  for (const c of CIRCUITS) {
    const t0 = performance.now();
    const p = buildPath(c);
    const t1 = performance.now();
    const L = maakLandschap(p, BIOOM[c.id] ?? 'bos');
    zetLandschap(L);
    bouwTerrein(L, themeFor(c.theme));
    const t2 = performance.now();
    const m = buildTrackMesh(p, themeFor(c.theme));
    const t3 = performance.now();
    bouwVangrail(p);
    const t4 = performance.now();
    const uit: string[] = [];
    p.samples.forEach((s, i) => {
      let top = -99, wo = 0;
      // Looks from 12 on one side to 12 on the other and keeps the highest ground, measured from
      // the road's height.
      for (let o = -12; o <= 12; o += 1) {
        const g = L.meshY!(s.x + s.right[0] * o, s.z + s.right[2] * o) - s.y;
        if (g > top) { top = g; wo = o; }
      }
      // Sample number times 4, offset and height: 400@-7:0.3 is sample 100, with ground 0.3 above
      // the road at -7.
      if (top > -0.15) uit.push(`${i * 4}@${wo}:${top.toFixed(1)}`);
    });
    console.log(q, c.id, `path ${(t1 - t0).toFixed(0)} terr ${(t2 - t1).toFixed(0)} road ${(t3 - t2).toFixed(0)} rail ${(t4 - t3).toFixed(0)} tris ${m.i.length / 3}`, uit.length, uit.slice(0, 12).join(' '));
  }
  }
});
