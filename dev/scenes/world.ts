import { bouwWereld } from '../../src/layers/world';
import { circuitById } from '../../src/track/circuits';
import { plaatjesKlaar } from '../../src/track/groundmaps';
import { buildPath } from '../../src/track/path';
import { themeFor } from '../../src/track/themes';
import { gk220Bezem } from '../../src/world/broom';
import { podium, richt } from '../stage';

/**
 * A whole world as a race builds it. Query: id, theme, kwaliteit, and the camera: at (m from the
 * start line) with hoogte (m above the road, 1.4), naast (m to the left), draai (degrees to the
 * right), neer (degrees down) and fov; punt=x,z,m to look at a place from m metres away; or
 * view=boven for the whole circuit from above.
 * In the page `kijk('at=300')` takes the next picture without building again, `cijfers` tells the
 * building time (ms) and what the last picture cost, `veeg()` what the safety broom takes away, and
 * `groep` is the world itself.
 */
export default async function world(vraag: URLSearchParams): Promise<void> {
  const def = circuitById(vraag.get('id') ?? 'nurburgring');
  const p = podium(vraag, def.theme);
  const path = buildPath(def);
  const t = performance.now();
  const L = bouwWereld(p.engine, p.groep, path, def, themeFor(vraag.get('theme') ?? def.theme));
  const bouwtijd = Math.round(performance.now() - t);
  await plaatjesKlaar();
  const cijfers = { bouwtijd, draws: 0, driehoeken: 0 };
  const kijk = (tekst: string) => {
    const q = new URLSearchParams(tekst);
    const boven = q.get('view') === 'boven';
    const mist = p.engine.scene.fog;
    if (boven) p.engine.scene.fog = null;
    if (boven) p.foto([L.cx, L.maxY + L.straal * 2.2, L.cz + 1], [L.cx, L.minY, L.cz], 60);
    else if (q.has('punt')) {
      const [x, z, ver = 30] = q.get('punt')!.split(',').map(Number);
      const a = (Number(q.get('draai') ?? 40) * Math.PI) / 180;
      const y = L.vloer?.(x, z) ?? 0;
      p.foto([x + ver * Math.cos(a), y + ver * 0.35, z + ver * Math.sin(a)], [x, y + 3, z], 50);
    } else richt(p, path, q);
    p.engine.scene.fog = mist;
    cijfers.draws = p.engine.renderer.info.render.calls;
    cijfers.driehoeken = p.engine.renderer.info.render.triangles;
    return JSON.stringify(cijfers);
  };
  const veeg = () => JSON.stringify(gk220Bezem(p.groep, path));
  Object.assign(window, { kijk, cijfers, veeg, groep: p.groep });
  kijk(vraag.toString());
}
