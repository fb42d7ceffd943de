/** Assembles a complete car: painted body, everything on it, and its wheels. */
import * as THREE from 'three';
import { brandPlate } from '../core/brand';
import { type Chain, chain } from '../core/chain';
import { geometry } from '../core/geometry';
import { guarded } from '../core/guard';
import { turnOutward } from '../core/mesh';
import { kwaliteit } from '../core/quality';
import { borrowSettings, type CosmeticChoice, keuze } from '../core/settings';
import { ownValue } from '../core/storage';
import { voegBadgesToe } from './badges/badges';
import { addPlate } from './badges/plate';
import { chosenInstead, gekozen } from './base/look';
import type { CarModel, CarModelWheel } from './base/types';
import { CAR_OPTIES, type CarShape, carMesh, withCarOptions } from './carmesh';
import { maakLakMateriaal, type PaintMaterial } from './paint/paint';
import { herkleurLak, KEY_COLOUR, voegLakMaskerToe } from './paint/paintmask';
import { voegAutoDetailToe } from './parts';
import { carWheelMounts } from './wheels/mounts';
import { maakWiel3D, type Wheel3D } from './wheels/wheel';

/** A car on order: what the parts that are put on a body get to know. */
export interface CarOrder {
  type: string;
  /** "#rrggbb" */
  kleur: string;
  /** every field may be missing; the car then has what it left the factory with */
  cos: CosmeticChoice;
  env: THREE.Texture | null;
  /** for a race, and so lit by the race's own sky */
  race: boolean;
  body: THREE.Mesh<THREE.BufferGeometry, PaintMaterial>;
  /** absent for the formula car and the monster truck */
  vorm?: CarShape;
}

/**
 * What is put on a finished body, in this order. Each hangs below the body and tags its meshes with
 * the part they belong to (`userData.kit`).
 */
const FITTINGS: { name: string; add: (auto: CarOrder) => void }[] = [
  { name: 'badges', add: (a) => voegBadgesToe(a.body, a.type, a.env) },
  { name: 'car details', add: (a) => voegAutoDetailToe(a.body, a.vorm, a.type, a.env) },
];

/** Colour (as light) and reflection of the windows by their tint. */
const WINDOW_TINTS: Readonly<
  Record<string, readonly [r: number, g: number, b: number, R: number]>
> = {
  standaard: [0.035, 0.042, 0.052, 0.9],
  licht: [0.018, 0.022, 0.028, 0.7],
  donker: [0.003, 0.004, 0.005, 0.42],
  limo: [0, 0, 0, 0.16],
};

/** How far the body comes down over its wheels (m). */
const STANCE: Readonly<Record<string, number>> = { verlaagd: 0.05, stance: 0.08 };
const SUSPENSION: Readonly<Record<string, number>> = { sport: 0.03, race: 0.06, luchtvering: 0.09 };

/** Colour of the trim that isn't paint. */
const TRIM_COLOUR = '#1f2937';

/** How far the wheels of a stanced car lean out at the bottom (rad). */
const CAMBER = 0.075;

type MakeCar = (
  type: string,
  colour: string,
  cos: CosmeticChoice,
  env: THREE.Texture | null,
  race: boolean,
) => CarModel;

const assembleCar = chain<MakeCar>((type, kleur, cos, env, race) => {
  const { body, vorm } = makeBody(type, kleur, cos, env, race);
  addPlate(body, type, cos.kentekenTekst || brandPlate());
  const auto: CarOrder = { type, kleur, cos, env, race, body, vorm };
  for (const { name, add } of FITTINGS) guarded(name, () => add(auto));
  const { wielen, schijfMat } = putOnWheels(type, cos, env, race);
  body.position.y = -(ownValue(STANCE, cos.stance) ?? 0) - (ownValue(SUSPENSION, cos.vering) ?? 0);
  return { body, wielen, schijfMat };
});

/**
 * The complete car: painted body with everything on it, and its wheels with their brakes. What
 * extends this lies inside one outer stage: menus never show the lowest quality, which is there to
 * lighten races.
 */
export const maakAutoModel: Chain<MakeCar> = Object.assign(
  (...[type, colour, cos, env, race]: Parameters<MakeCar>): CarModel => {
    if (race || keuze.kwaliteit !== 'laag') return assembleCar(type, colour, cos, env, race);
    const giveBack = borrowSettings({ kwaliteit: 'middel' });
    try {
      return assembleCar(type, colour, cos, env, race);
    } finally {
      giveBack();
    }
  },
  { extend: assembleCar.extend, layers: assembleCar.layers, base: assembleCar.base },
);

/** Bodies in the key colour, by type and by what is left out of them. */
const bodies = new Map<string, { geo: THREE.BufferGeometry; vorm?: CarShape }>();

/** A body with its paint mask, ready to be painted. Cars of one design share all but its colours. */
function unpaintedBody(
  type: string,
  cos: CosmeticChoice,
): { geo: THREE.BufferGeometry; vorm?: CarShape } {
  const options = {
    geenVleugel: chosenInstead(cos, 'spoiler') !== undefined,
    geenUitlaat: chosenInstead(cos, 'uitlaat') !== undefined,
    coarse: CAR_OPTIES.coarse,
  };
  const key = `${type} ${Object.values(options)}`;
  let body = bodies.get(key);
  if (!body) {
    const data = withCarOptions(options, () => carMesh(KEY_COLOUR, TRIM_COLOUR, type));
    const geo = geometry(turnOutward(data));
    voegLakMaskerToe(geo, KEY_COLOUR);
    geo.computeBoundingBox();
    geo.computeBoundingSphere();
    body = { geo, vorm: data.vorm };
    bodies.set(key, body);
  }
  const geo = new THREE.BufferGeometry();
  for (const [name, values] of Object.entries(body.geo.attributes)) {
    geo.setAttribute(name, name === 'color' ? values.clone() : values);
  }
  geo.setIndex(body.geo.index);
  geo.boundingBox = body.geo.boundingBox;
  geo.boundingSphere = body.geo.boundingSphere;
  return { geo, vorm: body.vorm };
}

function makeBody(
  type: string,
  colour: string,
  cos: CosmeticChoice,
  env: THREE.Texture | null,
  race: boolean,
): Pick<CarOrder, 'body' | 'vorm'> {
  const { geo, vorm } = unpaintedBody(type, cos);
  herkleurLak(geo, colour, cos.ramen);

  const paint = maakLakMateriaal({
    finish: cos.finish,
    env,
    sterkte: race ? (cos.finish === 'chroom' ? 1.1 : 0.95) : 0.7,
    polished: !race,
    livery: cos.livery,
    liveryKleur: gekozen(cos, 'liveryKleur')?.kleur ?? '#ffffff',
    bodyColour: colour,
  });
  if (!race && cos.finish === 'chroom') {
    // A dark room leaves chrome little to mirror: the lamps make it silver.
    paint.lak.uMetal.value = 0.9;
    paint.envMapIntensity = 2.6;
  }
  if (race) {
    // Under the open sky the paint gets light from everywhere already.
    paint.lak.uSurround.value = 0.7;
    paint.lak.uDark.value = 0.95;
    const fine = kwaliteit() === 'hoog' || kwaliteit() === 'ultra';
    paint.envMapIntensity = fine ? 0.8 : 0.32;
  }
  const [r, g, b, R] = ownValue(WINDOW_TINTS, cos.ramen) ?? WINDOW_TINTS.standaard;
  paint.lak.uGlass.value.set(r, g, b);
  paint.lak.uGlassR.value = R;
  if (geo.boundingBox) {
    paint.lak.uBbMin.value.copy(geo.boundingBox.min);
    paint.lak.uBbMax.value.copy(geo.boundingBox.max);
  }

  const body = new THREE.Mesh(geo, paint);
  body.userData.kit = 'lak';
  body.castShadow = true;
  body.receiveShadow = true;
  return { body, vorm };
}

/** Every wheel on its hub. The wheels of one side share their shapes, all of them their materials. */
function putOnWheels(
  type: string,
  cos: CosmeticChoice,
  env: THREE.Texture | null,
  race: boolean,
): Pick<CarModel, 'wielen' | 'schijfMat'> {
  const kw = race ? 'laag' : kwaliteit();
  const bySide = new Map<number, Wheel3D>();
  const discs: THREE.MeshStandardMaterial[] = [];
  const wielen = carWheelMounts(type).map((hub): CarModelWheel => {
    const side = hub.x > 0 ? 1 : -1;
    let wheel = bySide.get(side);
    if (!wheel) {
      wheel = maakWiel3D(type, cos, env, side, kw);
      for (const group of [wheel.draai, wheel.rem]) {
        for (const mesh of group.children) mesh.userData.kit = 'wiel';
      }
      bySide.set(side, wheel);
      discs.push(wheel.schijfMat);
    }
    const pivot = new THREE.Group();
    pivot.position.set(hub.x, hub.y, hub.z);
    pivot.scale.setScalar(hub.schaal ?? 1);
    if (cos.stance === 'stance') pivot.rotation.z = side * CAMBER;
    const spin = new THREE.Group();
    spin.add(wheel.draai.clone());
    if (wheel.ver) spin.add(wheel.ver.clone());
    pivot.add(spin, wheel.rem.clone());
    return { pivot, spin, front: hub.front, schijf: wheel.schijfMat };
  });
  return {
    wielen,
    schijfMat: {
      get emissiveIntensity() {
        return discs[0]?.emissiveIntensity ?? 0;
      },
      set emissiveIntensity(glow) {
        for (const disc of discs) disc.emissiveIntensity = glow;
      },
    },
  };
}
