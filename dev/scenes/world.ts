import { stad2Registreer } from '../../src/city/circuits';
import { bouwWereld } from '../../src/layers/world';
import { picturesReady } from '../../src/track/land/groundmaps';
import { circuitById } from '../../src/track/model/circuits';
import { buildPath } from '../../src/track/model/path';
import { themeFor } from '../../src/track/model/themes';
import { gk220Bezem } from '../../src/world/broom';
import { aim, podium, prepare } from '../page/stage';

/**
 * A whole world as a race builds it. Query: id, theme, kwaliteit, and the camera: at (m from the
 * start line) with hoogte (m above the road, 1.4), naast (m to the left), draai (degrees to the
 * right), neer (degrees down) and fov; punt=x,z,m to look at a place from m metres away; or
 * view=boven for the whole circuit from above.
 * In the page `kijk('at=300')` takes the next picture without building again, `cijfers` tells the
 * building time (ms) and what the last picture cost, `veeg()` what the safety broom takes away, and
 * `groep` is the world itself.
 */
export default async function world(query: URLSearchParams): Promise<void> {
  stad2Registreer();
  const def = circuitById(query.get('id') ?? 'nurburgring');
  await prepare(query, def.theme);
  const p = podium(query, def.theme);
  const path = buildPath(def);
  const t = performance.now();
  const L = bouwWereld(p.engine, p.groep, path, def, themeFor(query.get('theme') ?? def.theme));
  const buildTime = Math.round(performance.now() - t);
  await picturesReady();
  const cijfers = { bouwtijd: buildTime, draws: 0, triangles: 0 };
  const kijk = (text: string) => {
    const q = new URLSearchParams(text);
    const above = q.get('view') === 'boven';
    const fog = p.engine.scene.fog;
    if (above) p.engine.scene.fog = null;
    if (above) p.foto([L.cx, L.maxY + L.straal * 2.2, L.cz + 1], [L.cx, L.minY, L.cz], 60);
    else if (q.has('punt')) {
      const [x, z, far = 30] = q.get('punt')!.split(',').map(Number);
      const a = (Number(q.get('draai') ?? 40) * Math.PI) / 180;
      const y = L.floor?.(x, z) ?? 0;
      p.foto([x + far * Math.cos(a), y + far * 0.35, z + far * Math.sin(a)], [x, y + 3, z], 50);
    } else aim(p, path, q);
    p.engine.scene.fog = fog;
    cijfers.draws = p.engine.renderer.info.render.calls;
    cijfers.triangles = p.engine.renderer.info.render.triangles;
    return JSON.stringify(cijfers);
  };
  const veeg = () => JSON.stringify(gk220Bezem(p.groep, path));
  Object.assign(window, { kijk, cijfers, veeg, groep: p.groep });
  kijk(query.toString());
}
