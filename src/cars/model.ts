/** Assembles a complete car: painted body, everything on it, and its wheels. */
import * as THREE from 'three';
import { brandPlate } from '../core/base/brand';
import { type Chain, chain } from '../core/base/chain';
import { guarded } from '../core/base/guard';
import type { Vec3 } from '../core/base/math';
import { kwaliteit, type QualityLevel } from '../core/base/quality';
import { borrowSettings, type CosmeticChoice, keuze } from '../core/base/settings';
import { ownValue } from '../core/base/storage';
import { geometry } from '../core/shapes/geometry';
import { turnOutward } from '../core/shapes/mesh';
import { plainIndex, simplify } from '../core/shapes/simplify';
import { carTable } from '../data/cars/list';
import { KIT_TYPES } from '../data/garage';
import { voegBadgesToe } from './badges/badges';
import { addFlatPlate, addPlate } from './badges/plate';
import { gekozen } from './base/look';
import type { CarModel, CarModelWheel, WheelMount } from './base/types';
import { CAR_OPTIES, type CarMeshData, type CarShape, carMesh, withCarOptions } from './carmesh';
import { gkVuur } from './fire';
import { GFX2_AUTOS, gfx2AutoDelen, gfx2AutoVoor } from './loaded/library';
import {
  gfx2EigenWielen,
  type LeftOut,
  modelBody,
  modelHubs,
  modelScale,
  modelWheels,
} from './loaded/model';
import { gfx2Vorm } from './loaded/shape';
import { kitPart, voegBodykitToe, withoutKit } from './outfit/bodykit';
import { onDoors, voegStickerToe } from './outfit/sticker';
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
  /** the loaded model it is built from, if any */
  model: string | null;
  /** the ends of its exhausts (m), where they are known */
  pijpen?: readonly Vec3[];
}

/**
 * What is put on a finished body, in this order. Each hangs below the body and tags its meshes with
 * the part they belong to (`userData.kit`).
 */
const FITTINGS: { name: string; when?: (auto: CarOrder) => boolean; add: (a: CarOrder) => void }[] =
  [
    { name: 'bodykit', add: hangKit },
    { name: 'plate', add: hangPlate },
    { name: 'badges', when: drawnByCode, add: (a) => voegBadgesToe(a.body, a.type, a.env) },
    {
      name: 'car details',
      when: drawnByCode,
      add: (a) => voegAutoDetailToe(a.body, a.vorm, a.type, a.env),
    },
    {
      name: 'sticker',
      add: (a) => voegStickerToe(a.body, a.type, a.cos, a.env, a.race && !drawnFinely()),
    },
    { name: 'fire', when: ({ type }) => type === DEVIL_CAR, add: ({ body }) => gkVuur(body) },
  ];

/** Whether the level lets a car in a race shine as in the show room. */
export const drawnFinely = (): boolean => kwaliteit() === 'hoog' || kwaliteit() === 'ultra';

/** A loaded model has its own badges and details. */
function drawnByCode({ model }: CarOrder): boolean {
  return model === null;
}

function hangKit(a: CarOrder): void {
  const pipes = voegBodykitToe(a.body, a.vorm, a.type, a.kleur, a.cos, a.race);
  if (pipes.length > 0) a.pijpen = pipes;
}

function hangPlate({ body, type, cos, vorm, model }: CarOrder): void {
  const text = cos.kentekenTekst || brandPlate();
  if (model && vorm) addFlatPlate(body, vorm, type, text);
  else addPlate(body, type, text);
}

/** Colour (as light) and reflection of the windows by their tint. */
const WINDOW_TINTS: Readonly<
  Record<string, readonly [r: number, g: number, b: number, R: number]>
> = {
  standaard: [0.035, 0.042, 0.052, 0.9],
  licht: [0.018, 0.022, 0.028, 0.7],
  donker: [0.003, 0.004, 0.005, 0.42],
  limo: [0, 0, 0, 0.16],
};

/** How far the body comes down over its wheels (m), on a car that has the room. */
const STANCE: Readonly<Record<string, number>> = { verlaagd: 0.05, stance: 0.08 };
const SUSPENSION: Readonly<Record<string, number>> = { sport: 0.03, race: 0.06, luchtvering: 0.09 };
const WHEEL_ROOM = carTable((car) => car.wheelRoom);
/** It stays so far above the road (m). */
const ABOVE_ROAD = 0.025;

/**
 * Light on a race car from all around, under the open sky. Fine paint also gets some from the picture of
 * the sky, which the short light hasn't got.
 */
export const skyAround = (): number => (drawnFinely() ? 0.7 : 1.2);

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

/** It burns, and it is red whatever colour was asked for. */
const DEVIL_CAR = 'devavi';
const DEVIL_RED = '#c40c0c';

const assembleCar = chain<MakeCar>((type, colour, ...rest) => {
  const order = [type, type === DEVIL_CAR ? DEVIL_RED : colour, ...rest] as const;
  const model = gfx2AutoVoor(type);
  const car = model && guarded('gfx2 auto', () => putTogether(model, ...order));
  return car || putTogether(null, ...order);
});

function putTogether(
  model: string | null,
  ...[type, kleur, chosen, env, race]: Parameters<MakeCar>
): CarModel {
  // What was bought for one car stays off those that take no kit.
  const cos = KIT_TYPES.has(type) ? chosen : withoutKit(chosen);
  const { body, vorm } = makeBody(type, model, kleur, cos, env, race);
  const { pijpen } = vorm ?? {};
  const auto: CarOrder = { type, kleur, cos, env, race, body, vorm, model, pijpen };
  for (const { name, when, add } of FITTINGS) {
    guarded(name, () => {
      if (!when || when(auto)) add(auto);
    });
  }
  const { wielen, schijfMat } = putOnWheels(type, model, cos, env, race);
  const room = ownValue(WHEEL_ROOM, type) ?? 0;
  const wanted = (ownValue(STANCE, cos.stance) ?? 0) + (ownValue(SUSPENSION, cos.vering) ?? 0);
  const clearance = (body.geometry.boundingBox?.min.y ?? 0) - ABOVE_ROAD;
  const lower = Math.min(wanted, room, clearance);
  body.position.y = -lower;
  return { body, wielen, schijfMat, room: vorm && room - lower, pijpen: auto.pijpen };
}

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

/** How far the paint of a coarse body may shift for fewer triangles, by level (m). */
const COARSE: Readonly<Record<QualityLevel, number>> = {
  laag: 0.022,
  middel: 0.01,
  hoog: 0.006,
  ultra: 0.004,
};

/** The same for a car that is far away, and for one that is a few pixels wide. */
const COARSE_FAR = [0.045, 0.13];

/** Bodies in the key colour, by type and by what is left out of them. */
const bodies = new Map<string, { geo: THREE.BufferGeometry; vorm?: CarShape }>();

const drawnBody = (data: CarMeshData) => ({ geo: geometry(turnOutward(data)), vorm: data.vorm });

function loadedBody(type: string, model: string, without: LeftOut) {
  const geo = modelBody(gfx2AutoDelen(model), scaleFor(type, model), without);
  // A new wing stands on the tail, not where the one was that it replaces.
  const { geenVleugel, geenUitlaat } = without;
  return { geo, vorm: gfx2Vorm(`${model}@${type} ${geenVleugel} ${geenUitlaat}`, geo) };
}

/** How much larger a model is drawn, for its wheelbase to be that of the car type. */
function scaleFor(type: string, model: string): number {
  const z = carWheelMounts(type).map((hub) => hub.z);
  return modelScale(GFX2_AUTOS[model], Math.max(...z) - Math.min(...z));
}

/** A body with its paint mask, ready to be painted. Cars of one design share all but its colours. */
function unpaintedBody(
  type: string,
  model: string | null,
  cos: CosmeticChoice,
): { geo: THREE.BufferGeometry; vorm?: CarShape } {
  const options = {
    geenVleugel: kitPart(cos, 'spoiler') !== undefined,
    geenUitlaat: kitPart(cos, 'uitlaat') !== undefined,
    geenLip: kitPart(cos, 'voorbumper') !== undefined,
    geenSkirts: kitPart(cos, 'sideskirts') !== undefined,
    plainDoors: onDoors(cos),
    coarse: CAR_OPTIES.coarse,
  };
  const shift = options.coarse ? COARSE[kwaliteit()] : 0;
  const key = `${type} ${model} ${Object.values(options)} ${shift}`;
  let body = bodies.get(key);
  if (!body) {
    const made = model
      ? loadedBody(type, model, options)
      : drawnBody(withCarOptions(options, () => carMesh(KEY_COLOUR, TRIM_COLOUR, type)));
    let { geo } = made;
    const { vorm } = made;
    voegLakMaskerToe(geo, KEY_COLOUR);
    if (shift > 0) {
      geo = simplify(geo, { triangles: 0, error: shift });
      const fine = geo;
      geo.userData.far = COARSE_FAR.map((error) => plainIndex(fine, { triangles: 0, error }));
    }
    geo.computeBoundingBox();
    geo.computeBoundingSphere();
    body = { geo, vorm };
    bodies.set(key, body);
  }
  const geo = new THREE.BufferGeometry();
  for (const [name, values] of Object.entries(body.geo.attributes)) {
    geo.setAttribute(name, name === 'color' ? values.clone() : values);
  }
  geo.setIndex(body.geo.index);
  geo.userData.far = body.geo.userData.far;
  geo.boundingBox = body.geo.boundingBox;
  geo.boundingSphere = body.geo.boundingSphere;
  return { geo, vorm: body.vorm };
}

function makeBody(
  type: string,
  model: string | null,
  colour: string,
  cos: CosmeticChoice,
  env: THREE.Texture | null,
  race: boolean,
): Pick<CarOrder, 'body' | 'vorm'> {
  const { geo, vorm } = unpaintedBody(type, model, cos);
  herkleurLak(geo, colour, cos.ramen);

  const fine = drawnFinely();
  const paint = maakLakMateriaal({
    finish: cos.finish,
    env,
    sterkte: race ? (cos.finish === 'chroom' ? 1.1 : 0.95) : 0.7,
    polished: !race,
    livery: cos.livery,
    liveryKleur: gekozen(cos, 'liveryKleur')?.kleur ?? '#ffffff',
    bodyColour: colour,
    plain: race && !fine,
  });
  if (!race && cos.finish === 'chroom') {
    // A dark room leaves chrome little to mirror: the lamps make it silver.
    paint.lak.uMetal.value = 0.9;
    paint.envMapIntensity = 2.6;
  }
  if (race) {
    paint.lak.uSurround.value = skyAround();
    paint.lak.uDark.value = 0.95;
    paint.envMapIntensity = fine ? 0.55 : 0.32;
    paint.lak.uSky.value = paint.envMapIntensity;
    // More than varnish really does, so that stands and trees pass by on a black car.
    if (fine) paint.lak.uCoat.value = 0.2;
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

/** The wheels that a model brings. */
function wheelsOfModel(
  model: string,
  scale: number,
  cos: CosmeticChoice,
  env: THREE.Texture | null,
): Pick<CarModel, 'wielen' | 'schijfMat'> {
  const schijfMat = new THREE.MeshStandardMaterial({
    color: '#333333',
    emissive: '#ff4a10',
    emissiveIntensity: 0,
  });
  const wielen = modelWheels(GFX2_AUTOS[model], gfx2AutoDelen(model), scale, env, schijfMat);
  if (cos.stance === 'stance') {
    for (const { pivot } of wielen) pivot.rotation.z = Math.sign(pivot.position.x) * CAMBER;
  }
  return { wielen, schijfMat };
}

/** Every wheel on its hub. All of them share what turns, and those of one side their brakes. */
function putOnWheels(
  type: string,
  model: string | null,
  cos: CosmeticChoice,
  env: THREE.Texture | null,
  race: boolean,
): Pick<CarModel, 'wielen' | 'schijfMat'> {
  let hubs: WheelMount[] | undefined;
  if (model) {
    const data = GFX2_AUTOS[model];
    const scale = scaleFor(type, model);
    if (!gfx2EigenWielen(cos)) return wheelsOfModel(model, scale, cos, env);
    hubs = modelHubs(data, scale);
  }
  const kw = race ? 'laag' : kwaliteit();
  const bySide = new Map<number, Wheel3D>();
  const discs: THREE.MeshStandardMaterial[] = [];
  const wielen = (hubs ?? carWheelMounts(type)).map((hub): CarModelWheel => {
    const side = hub.x > 0 ? 1 : -1;
    let wheel = bySide.get(side);
    if (!wheel) {
      wheel = maakWiel3D(type, cos, env, side, kw);
      const other = bySide.get(-side);
      if (other) {
        const { rotation } = wheel.draai;
        wheel.draai = other.draai.clone();
        wheel.draai.rotation.copy(rotation);
      }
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
