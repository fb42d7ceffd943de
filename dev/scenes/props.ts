/*
 * Builds the chosen models, sets them along the x axis on one floor and takes a picture that has
 * the whole row in it. A table maps each name in the query to a function that makes the mesh data.
 * The loop turns that data into engine meshes, measures them, and adds up the row's length and
 * greatest height. Those two sums decide the camera, so the picture comes after the last model is
 * placed.
 */
import { hex2rgb3 } from '../../src/core/base/math';
import { rng } from '../../src/core/base/noise';
import type { MeshData } from '../../src/core/shapes/mesh';
import { screenColour } from '../../src/world/base/shapes';
import { ballon } from '../../src/world/landmarks';
import * as ice from '../../src/world/nature/iceprops';
import { palm } from '../../src/world/nature/palms';
import * as trees from '../../src/world/nature/trees';
import * as gebouwen from '../../src/world/town/buildings';
import { lvMast, lvWiek, lvWindmolenMast } from '../../src/world/town/far';
import { HOUSES, yacht } from '../../src/world/town/townhouses';
import { bordFrame } from '../../src/world/trackside/boards';
import { publiek, vangHek } from '../../src/world/trackside/crowd';
import { kiezel, parasol } from '../../src/world/trackside/details';
import { paddockTent, teamTruck } from '../../src/world/trackside/paddock';
import * as things from '../../src/world/trackside/props';
import {
  camper,
  hedge,
  populier,
  strawBales,
  woodenFence,
} from '../../src/world/trackside/roadside';
import { tribune } from '../../src/world/trackside/stand';
import { layFloor, podium } from '../page/stage';

/**
 * The keys are the words that `namen` accepts, and their order is the order of the default row.
 * Builders are called without arguments, so one that needs a colour, a number or options is
 * wrapped in a function here.
 */
const PROPS: Record<string, () => MeshData> = {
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
  // Each call starts its own rng from a fixed number, so the houses share no generator and their
  // order in the row doesn't change them.
  huisDorp: () => gebouwen.lvHuis(rng(3), 'dorp'),
  huisKust: () => gebouwen.lvHuis(rng(8), 'kust'),
  huisMexico: () => gebouwen.lvHuis(rng(5), 'mexico'),
  kerk: gebouwen.lvKerk,
  herenhuis: () => HOUSES.herenhuis({ night: false, fine: true }),
  pannenhuis: () => HOUSES.pannenhuis({ night: false, fine: true }),
  terrasflat: () => HOUSES.terrasflat({ night: false, fine: true }),
  kantoor: () => HOUSES.kantoor({ night: false, fine: true }),
  jacht: yacht,
  haag: hedge,
  populier,
  camper,
  strobalen: strawBales,
  houtHek: woodenFence,
  palm,
  rotsblok: things.rotsblok,
  bandenstapel: things.bandenstapel,
  zeilboot: things.zeilboot,
  lichtmast: things.lichtmast,
  lantaarn: things.lantaarn,
  marshalpost: things.marshalpost,
  vlaggenmast: () => things.vlaggenmast(screenColour('#ff6600')),
  publiek: () => publiek(31),
  vangHek: () => vangHek(28),
  tribune,
  bordFrame,
  teamTruck,
  paddockTent,
  kiezel,
  parasol: () => parasol(screenColour('#ff6600')),
  ballon: () => ballon(screenColour('#2563eb')),
  lvMast,
  lvWiek,
  lvWindmolenMast,
  sneeuwDen: ice.sneeuwDen,
  lavaRots: ice.lavaRots,
  ijsKristal: ice.ijsKristal,
  ijsHuis: ice.ijsHuis,
  basaltZuilen: ice.basaltZuilen,
  sneeuwGras: ice.sneeuwGras,
  ijsKerkje: ice.ijsKerkje,
  sneeuwPaal: ice.sneeuwPaal,
};

/**
 * The things around a circuit in a row, each standing on the floor. Query: namen (comma separated,
 * default all), draai (degrees), theme, kwaliteit, fov.
 */
export default function props(query: URLSearchParams): void {
  const p = podium(query);
  layFloor(p, '#5f7d3c', 900);
  // The row follows the order of the query, and a name given twice stands there twice. A name that
  // isn't a key of PROPS ends the scene with a TypeError in the loop.
  const names = (query.get('namen') ?? Object.keys(PROPS).join(',')).split(',');
  const turn = (Number(query.get('draai') ?? 0) * Math.PI) / 180;
  let x = 0;
  let height = 0;
  for (const name of names) {
    const m = PROPS[name]();
    const o = p.engine.mesh(m);
    o.rotation.y = turn;
    o.geometry.computeBoundingSphere();
    const ball = o.geometry.boundingSphere!;
    o.geometry.computeBoundingBox();
    // The box is in the model's own axes; a turn about y leaves its heights as they are. With
    // min.y -1 and max.y 10 a model stays put, as -1 isn't below -5; with -4 and 4 it goes up by 4
    // and its top comes to 8.
    const { min, max } = o.geometry.boundingBox!;
    // Foundations stay in the floor; what hangs in the air is set down on it.
    if (min.y < -max.y / 2) o.position.y = -min.y;
    height = Math.max(height, max.y + o.position.y);
    const r = ball.radius;
    // Goes 0.9 radius on before the model and again after it, so neighbours stand 0.9 times the
    // sum of their radii apart: radii 2 and 3 give x = 1.8 and 6.3. The sphere doesn't depend on
    // `draai`, so the spacing doesn't either.
    x += r * 0.9;
    o.position.x = x;
    x += r * 0.9;
    p.groep.add(o);
    console.log(name, m.i.length / 3, 'triangles');
  }
  const fov = Number(query.get('fov') ?? 35);
  // The distance at which the larger of the two spans fills the angle fov; dividing by 360 gives
  // half the angle in radians. A height of 10 and a row of 60 ask for a span of 36, which at 35
  // degrees is about 57 away.
  const distance = Math.max(height * 1.3, x * 0.6) / (2 * Math.tan((fov * Math.PI) / 360));
  p.foto([x / 2, Math.max(1.7, height * 0.45), distance], [x / 2, height * 0.42, 0], fov);
}
