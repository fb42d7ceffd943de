import { hex2rgb3 } from '../../src/core/math';
import type { MeshData } from '../../src/core/mesh';
import { rng } from '../../src/core/noise';
import { verf } from '../../src/world/base/shapes';
import { ballon } from '../../src/world/landmarks';
import * as ijs from '../../src/world/nature/iceprops';
import { palm } from '../../src/world/nature/palms';
import * as trees from '../../src/world/nature/trees';
import * as gebouwen from '../../src/world/town/buildings';
import { lvMast, lvWiek, lvWindmolenMast } from '../../src/world/town/far';
import { HOUSES, jacht } from '../../src/world/town/townhouses';
import { bordFrame } from '../../src/world/trackside/boards';
import { publiek, vangHek } from '../../src/world/trackside/crowd';
import { kiezel, parasol } from '../../src/world/trackside/details';
import { paddockTent, teamTruck } from '../../src/world/trackside/paddock';
import * as dingen from '../../src/world/trackside/props';
import { camper, haag, houtHek, populier, strobalen } from '../../src/world/trackside/roadside';
import { tribune } from '../../src/world/trackside/stand';
import { podium, vloer } from '../stage';

const VOORWERPEN: Record<string, () => MeshData> = {
  den: () => trees.den(),
  loofboom: () => trees.loofboom(),
  loofboomKust: () => trees.loofboom(hex2rgb3('#5b7f34')),
  struik: trees.struik,
  duingras: trees.duingras,
  graspol: () => trees.graspol({ grass: [hex2rgb3('#5a9433')] }),
  bloemen: trees.bloemen,
  chalet: gebouwen.chalet,
  vuurtoren: gebouwen.vuurtoren,
  kasteel: gebouwen.kasteel,
  gebouwDag: () => gebouwen.gebouw(10, 40, false),
  gebouwNacht: () => gebouwen.gebouw(17, 60, true),
  huisDorp: () => gebouwen.lvHuis(rng(3), 'dorp'),
  huisKust: () => gebouwen.lvHuis(rng(8), 'kust'),
  huisMexico: () => gebouwen.lvHuis(rng(5), 'mexico'),
  kerk: gebouwen.lvKerk,
  herenhuis: () => HOUSES.herenhuis({ nacht: false, fijn: true }),
  pannenhuis: () => HOUSES.pannenhuis({ nacht: false, fijn: true }),
  terrasflat: () => HOUSES.terrasflat({ nacht: false, fijn: true }),
  kantoor: () => HOUSES.kantoor({ nacht: false, fijn: true }),
  jacht,
  haag,
  populier,
  camper,
  strobalen,
  houtHek,
  palm,
  rotsblok: dingen.rotsblok,
  bandenstapel: dingen.bandenstapel,
  zeilboot: dingen.zeilboot,
  lichtmast: dingen.lichtmast,
  lantaarn: dingen.lantaarn,
  marshalpost: dingen.marshalpost,
  vlaggenmast: () => dingen.vlaggenmast(verf('#ff6600')),
  publiek: () => publiek(31),
  vangHek: () => vangHek(28),
  tribune,
  bordFrame,
  teamTruck,
  paddockTent,
  kiezel,
  parasol: () => parasol(verf('#ff6600')),
  ballon: () => ballon(verf('#2563eb')),
  lvMast,
  lvWiek,
  lvWindmolenMast,
  sneeuwDen: ijs.sneeuwDen,
  lavaRots: ijs.lavaRots,
  ijsKristal: ijs.ijsKristal,
  ijsHuis: ijs.ijsHuis,
  basaltZuilen: ijs.basaltZuilen,
  sneeuwGras: ijs.sneeuwGras,
  ijsKerkje: ijs.ijsKerkje,
  sneeuwPaal: ijs.sneeuwPaal,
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
    const { min, max } = o.geometry.boundingBox!;
    // Foundations stay in the floor; what hangs in the air is set down on it.
    if (min.y < -max.y / 2) o.position.y = -min.y;
    hoog = Math.max(hoog, max.y + o.position.y);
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
