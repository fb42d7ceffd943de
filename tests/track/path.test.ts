import { describe, expect, it } from 'vitest';
import { CIRCUITS } from '../../src/track/circuits';
import { buildPath, sampleAt } from '../../src/track/path';
import { baanIndex } from '../../src/track/trackindex';

it('prints', () => {
  for (const c of CIRCUITS) {
    const p = buildPath(c);
    const t = performance.now();
    const ix = baanIndex(p);
    let q = 0;
    for (let x = -1000; x < 1000; x += 10) for (let z = -1000; z < 1000; z += 10) q += ix(x, z, c.soort ? 160 : 80).i;
    console.log(c.id, p.samples.length, p.headingPerLap / Math.PI, performance.now() - t);
  }
});
