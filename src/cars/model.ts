import * as THREE from 'three';
import { merkKenteken } from '../core/brand';
import { type Chain, chain } from '../core/chain';
import { geometry } from '../core/geometry';
import { bewaak } from '../core/guard';
import { naarBuiten } from '../core/mesh';
import { kwaliteit } from '../core/quality';
import { type CosmeticChoice, keuze, leenKeuze } from '../core/settings';
import { eigen } from '../core/storage';
import { voegBadgesToe } from './badges/badges';
import { voegKentekenToe } from './badges/plate';
import { afwijkend, gekozen } from './base/look';
import type { CarModel, CarModelWheel } from './base/types';
import { CAR_OPTIES, type CarShape, carMesh, metCarOpties } from './carmesh';
import { type LakMateriaal, maakLakMateriaal } from './paint/paint';
import { herkleurLak, SLEUTELKLEUR, voegLakMaskerToe } from './paint/paintmask';
import { voegAutoDetailToe } from './parts';
import { carWheelMounts } from './wheels/mounts';
import { maakWiel3D, type Wiel3D } from './wheels/wheel';

/** A car on order: what the parts that are put on a body get to know. */
export interface AutoBouw {
  type: string;
  /** "#rrggbb" */
  kleur: string;
  /** every field may be missing; the car then has what it left the factory with */
  cos: CosmeticChoice;
  env: THREE.Texture | null;
  /** for a race, and so lit by the race's own sky */
  race: boolean;
  body: THREE.Mesh<THREE.BufferGeometry, LakMateriaal>;
  /** absent for the formula car and the monster truck */
  vorm?: CarShape;
}

/**
 * What is put on a finished body, in this order. Each hangs below the body and tags its meshes with
 * the part they belong to (`userData.kit`).
 */
const AANBOUW: { naam: string; voeg: (auto: AutoBouw) => void }[] = [
  { naam: 'badges', voeg: (a) => voegBadgesToe(a.body, a.type, a.env) },
  { naam: 'autodetail', voeg: (a) => voegAutoDetailToe(a.body, a.vorm, a.type, a.env) },
];

/** Colour (as light) and reflection of the windows by their tint. */
const RUITEN: Readonly<Record<string, readonly [r: number, g: number, b: number, R: number]>> = {
  standaard: [0.035, 0.042, 0.052, 0.9],
  licht: [0.018, 0.022, 0.028, 0.7],
  donker: [0.003, 0.004, 0.005, 0.42],
  limo: [0, 0, 0, 0.16],
};

/** How far the body comes down over its wheels (m). */
const STANCE: Readonly<Record<string, number>> = { verlaagd: 0.05, stance: 0.08 };
const VERING: Readonly<Record<string, number>> = { sport: 0.03, race: 0.06, luchtvering: 0.09 };

/** Colour of the trim that isn't paint. */
const SIERRAND = '#1f2937';

/** How far the wheels of a stanced car lean out at the bottom (rad). */
const CAMBER = 0.075;

type MaakAuto = (
  type: string,
  kleur: string,
  cos: CosmeticChoice,
  env: THREE.Texture | null,
  race: boolean,
) => CarModel;

const bouwAuto = chain<MaakAuto>((type, kleur, cos, env, race) => {
  const { body, vorm } = maakBody(type, kleur, cos, env, race);
  voegKentekenToe(body, type, cos.kentekenTekst || merkKenteken());
  const auto: AutoBouw = { type, kleur, cos, env, race, body, vorm };
  for (const { naam, voeg } of AANBOUW) bewaak(naam, () => voeg(auto));
  const { wielen, schijfMat } = zetOpWielen(type, cos, env, race);
  body.position.y = -(eigen(STANCE, cos.stance) ?? 0) - (eigen(VERING, cos.vering) ?? 0);
  return { body, wielen, schijfMat };
});

/**
 * The complete car: painted body with everything on it, and its wheels with their brakes. What
 * extends this lies inside one outer stage: menus never show the lowest quality, which is there to
 * lighten races.
 */
export const maakAutoModel: Chain<MaakAuto> = Object.assign(
  (...[type, kleur, cos, env, race]: Parameters<MaakAuto>): CarModel => {
    if (race || keuze.kwaliteit !== 'laag') return bouwAuto(type, kleur, cos, env, race);
    const geefTerug = leenKeuze({ kwaliteit: 'middel' });
    try {
      return bouwAuto(type, kleur, cos, env, race);
    } finally {
      geefTerug();
    }
  },
  { extend: bouwAuto.extend, layers: bouwAuto.layers, base: bouwAuto.base },
);

/** Bodies in the key colour, by type and by what is left out of them. */
const lijven = new Map<string, { geo: THREE.BufferGeometry; vorm?: CarShape }>();

/** A body with its paint mask, ready to be painted. Cars of one design share all but its colours. */
function ongelakt(
  type: string,
  cos: CosmeticChoice,
): { geo: THREE.BufferGeometry; vorm?: CarShape } {
  const opties = {
    geenVleugel: afwijkend(cos, 'spoiler') !== undefined,
    geenUitlaat: afwijkend(cos, 'uitlaat') !== undefined,
    grof: CAR_OPTIES.grof,
  };
  const sleutel = `${type} ${Object.values(opties)}`;
  let lijf = lijven.get(sleutel);
  if (!lijf) {
    const data = metCarOpties(opties, () => carMesh(SLEUTELKLEUR, SIERRAND, type));
    const geo = geometry(naarBuiten(data));
    voegLakMaskerToe(geo, SLEUTELKLEUR);
    geo.computeBoundingBox();
    geo.computeBoundingSphere();
    lijf = { geo, vorm: data.vorm };
    lijven.set(sleutel, lijf);
  }
  const geo = new THREE.BufferGeometry();
  for (const [naam, waarden] of Object.entries(lijf.geo.attributes)) {
    geo.setAttribute(naam, naam === 'color' ? waarden.clone() : waarden);
  }
  geo.setIndex(lijf.geo.index);
  geo.boundingBox = lijf.geo.boundingBox;
  geo.boundingSphere = lijf.geo.boundingSphere;
  return { geo, vorm: lijf.vorm };
}

function maakBody(
  type: string,
  kleur: string,
  cos: CosmeticChoice,
  env: THREE.Texture | null,
  race: boolean,
): Pick<AutoBouw, 'body' | 'vorm'> {
  const { geo, vorm } = ongelakt(type, cos);
  herkleurLak(geo, kleur, cos.ramen);

  const lak = maakLakMateriaal({
    finish: cos.finish,
    env,
    sterkte: race ? (cos.finish === 'chroom' ? 1.1 : 0.95) : 0.7,
    livery: cos.livery,
    liveryKleur: gekozen(cos, 'liveryKleur')?.kleur ?? '#ffffff',
    bodyKleur: kleur,
  });
  if (race) {
    // Under the open sky the paint gets light from everywhere already.
    lak.lak.uOmgeving.value = 0.7;
    lak.lak.uDonker.value = 0.95;
    const fijn = kwaliteit() === 'hoog' || kwaliteit() === 'ultra';
    lak.envMapIntensity = fijn ? 0.8 : 0.32;
  }
  const [r, g, b, R] = eigen(RUITEN, cos.ramen) ?? RUITEN.standaard;
  lak.lak.uGlas.value.set(r, g, b);
  lak.lak.uGlasR.value = R;
  if (geo.boundingBox) {
    lak.lak.uBbMin.value.copy(geo.boundingBox.min);
    lak.lak.uBbMax.value.copy(geo.boundingBox.max);
  }

  const body = new THREE.Mesh(geo, lak);
  body.userData.kit = 'lak';
  body.castShadow = true;
  body.receiveShadow = true;
  return { body, vorm };
}

/** Every wheel on its hub. The wheels of one side share their shapes, all of them their materials. */
function zetOpWielen(
  type: string,
  cos: CosmeticChoice,
  env: THREE.Texture | null,
  race: boolean,
): Pick<CarModel, 'wielen' | 'schijfMat'> {
  const kw = race ? 'laag' : kwaliteit();
  const perKant = new Map<number, Wiel3D>();
  const schijven: THREE.MeshStandardMaterial[] = [];
  const wielen = carWheelMounts(type).map((naaf): CarModelWheel => {
    const kant = naaf.x > 0 ? 1 : -1;
    let wiel = perKant.get(kant);
    if (!wiel) {
      wiel = maakWiel3D(type, cos, env, kant, kw);
      for (const groep of [wiel.draai, wiel.rem]) {
        for (const mesh of groep.children) mesh.userData.kit = 'wiel';
      }
      perKant.set(kant, wiel);
      schijven.push(wiel.schijfMat);
    }
    const pivot = new THREE.Group();
    pivot.position.set(naaf.x, naaf.y, naaf.z);
    pivot.scale.setScalar(naaf.schaal ?? 1);
    if (cos.stance === 'stance') pivot.rotation.z = kant * CAMBER;
    const spin = new THREE.Group();
    spin.add(wiel.draai.clone());
    if (wiel.ver) spin.add(wiel.ver.clone());
    pivot.add(spin, wiel.rem.clone());
    return { pivot, spin, front: naaf.front, schijf: wiel.schijfMat };
  });
  return {
    wielen,
    schijfMat: {
      get emissiveIntensity() {
        return schijven[0]?.emissiveIntensity ?? 0;
      },
      set emissiveIntensity(gloed) {
        for (const schijf of schijven) schijf.emissiveIntensity = gloed;
      },
    },
  };
}
