import { hex2rgb3 } from '../../src/core/math';
import type { MeshData } from '../../src/core/mesh';
import * as trees from '../../src/world/trees';
import { podium, vloer } from '../stage';

const VOORWERPEN: Record<string, () => MeshData> = {
  den: () => trees.den(),
  loofboom: () => trees.loofboom(),
  loofboomKust: () => trees.loofboom(hex2rgb3('#5b7f34')),
  struik: trees.struik,
  duingras: trees.duingras,
  graspol: () => trees.graspol({ grass: [hex2rgb3('#5a9433')] }),
  bloemen: trees.bloemen,
};

/**
 * The things around a circuit in a row, each standing on the floor. Query: namen (comma separated,
 * default all), draai (degrees), theme, kwaliteit, fov.
 */
export default function props(vraag: URLSearchParams): void {
  const p = podium(vraag);
  vloer(p, '#5f7d3c', 900);
  const namen = (vraag.get('namen') ?? Object.keys(VOORWERPEN).join(',')).split(',');
  const draai = (Number(vraag.get('draai') ?? 0) * Math.PI) / 180;
  let x = 0;
  let hoog = 0;
  for (const naam of namen) {
    const m = VOORWERPEN[naam]();
    const o = p.engine.mesh(m);
    o.rotation.y = draai;
    o.geometry.computeBoundingSphere();
    const bol = o.geometry.boundingSphere!;
    o.geometry.computeBoundingBox();
    hoog = Math.max(hoog, o.geometry.boundingBox!.max.y);
    const r = bol.radius;
    x += r * 0.9;
    o.position.x = x;
    x += r * 0.9;
    p.groep.add(o);
    console.log(naam, m.i.length / 3, 'triangles');
  }
  const fov = Number(vraag.get('fov') ?? 35);
  const afstand = Math.max(hoog * 1.3, x * 0.6) / (2 * Math.tan((fov * Math.PI) / 360));
  p.foto([x / 2, Math.max(1.7, hoog * 0.45), afstand], [x / 2, hoog * 0.42, 0], fov);
}
