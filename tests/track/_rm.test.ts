/*
 * Builds the road of each circuit twice, with a different `location.search`, and prints where
 * triangles of the first mesh are gone from the second. It only reports and expects nothing.
 */
import { it } from 'vitest';
import { CIRCUITS } from '../../src/track/circuits';
import { BIOOM } from '../../src/track/biomes';
import { buildPath } from '../../src/track/path';
import { themeFor } from '../../src/track/themes';
import { maakLandschap, bouwTerrein, zetLandschap } from '../../src/track/landscape';
import { buildTrackMesh } from '../../src/track/road';
it('b', () => {
  for (const c of CIRCUITS) {
    const p = buildPath(c);
    const L = maakLandschap(p, BIOOM[c.id] ?? 'bos');
    zetLandschap(L);
    bouwTerrein(L, themeFor(c.theme));
    Object.assign(globalThis, { location: { search: '?v198=0' } });
    const vol = buildTrackMesh(p, themeFor(c.theme));
    Object.assign(globalThis, { location: { search: '' } });
    const m = buildTrackMesh(p, themeFor(c.theme));
    const weg: Record<string, number> = {};
    let k = 0;
    for (let t = 0; t < vol.i.length; t += 3) {
      // Walks both lists together, and `k` moves on only at equal triangles. This works as long as
      // the second list is the first with triangles left out, in the same order and with the same
      // vertex numbers.
      if (m.i[k] === vol.i[t] && m.i[k + 1] === vol.i[t + 1] && m.i[k + 2] === vol.i[t + 2]) { k += 3; continue; }
      const a = vol.i[t] * 3;
      let b = 1e9, w = 0, lat = 0;
      // Finds the sample nearest to the triangle's first vertex. Height counts four times in the
      // squares, which favours the right level where roads cross.
      p.samples.forEach((s, i) => { const d = (s.x - vol.p[a]) ** 2 + (s.z - vol.p[a + 2]) ** 2 + 4 * (s.y - vol.p[a + 1]) ** 2; if (d < b) { b = d; w = i; lat = (vol.p[a] - s.x) * s.right[0] + (vol.p[a + 2] - s.z) * s.right[2]; } });
      const key = `${w * 4}@${lat.toFixed(0)}/${(vol.p[a + 1] - p.samples[w].y).toFixed(1)}`;
      weg[key] = (weg[key] ?? 0) + 1;
    }
    console.log(c.id, Object.keys(weg).length, (vol.i.length - m.i.length) / 3, Object.entries(weg).slice(0, 12).map(([a, b]) => `${a}x${b}`).join(' '));
  }
});
