/** From a car type to the mesh of its body. */
import { chain } from '../core/base/chain';
import { hex2rgb3 } from '../core/base/math';
import { ownValue } from '../core/base/storage';
import { leegMesh } from '../core/shapes/mesh';
import { GK_NIEUW_BASIS } from '../data/cars/list';
import { bouwAudax } from './bodies/audax';
import { bouwBavaro } from './bodies/bavaro';
import { bouwBrute } from './bodies/brute';
import { bouwDivez } from './bodies/divez';
import { bouwElektra } from './bodies/elektra';
import { buildFormule } from './bodies/formule';
import { bouwFuria } from './bodies/furia';
import { bouwGT } from './bodies/gt';
import { bouwHyper } from './bodies/hyper';
import { bouwRally } from './bodies/rally';
import { bouwRetro } from './bodies/retro';
import { bouwSkyrunner } from './bodies/skyrunner';
import { bouwStallion } from './bodies/stallion';
import { bouwTokai } from './bodies/tokai';
import { bouwTrail } from './bodies/trail';
import { bouwVolks } from './bodies/volks';
import { bouwVulcano } from './bodies/vulcano';
import type { CarMeshData } from './body/bodygen';
import type { CarBuild, CarOptions } from './body/bodyparts';
import { addDetails } from './body/details';

export type { CarMeshData, CarShape } from './body/bodygen';
export type { CarOptions } from './body/bodyparts';

/** Parts that the bodies leave out at the moment; empty except inside `withCarOptions`. */
export const CAR_OPTIES: CarOptions = {};

const STANDARD_OPTIONS: Readonly<Required<CarOptions>> = {
  geenVleugel: false,
  geenUitlaat: false,
  geenLip: false,
  geenSkirts: false,
  plainDoors: false,
  coarse: false,
};

/** Runs `work` with these build flags and puts the earlier ones back, after errors too. */
export function withCarOptions<T>(options: CarOptions, work: () => T): T {
  const earlier = { ...STANDARD_OPTIONS, ...CAR_OPTIES };
  Object.assign(CAR_OPTIES, STANDARD_OPTIONS, options);
  try {
    return work();
  } finally {
    Object.assign(CAR_OPTIES, earlier);
  }
}

/** The devil car is a furia; the devil mode sets it on fire. */
const designOf = (type: string): string => (type === 'devavi' ? 'furia' : type);

const BUILDERS: Readonly<Record<string, (b: CarBuild) => void>> = {
  gt: bouwGT,
  hyper: bouwHyper,
  vulcano: bouwVulcano,
  furia: bouwFuria,
  elektra: bouwElektra,
  retro: bouwRetro,
  rally: bouwRally,
  audax: bouwAudax,
  bavaro: bouwBavaro,
  skyrunner: bouwSkyrunner,
  stallion: bouwStallion,
  volks: bouwVolks,
  tokai: bouwTokai,
  trail: bouwTrail,
  brute: bouwBrute,
  divez: bouwDivez,
};

/** Faces that meet at less than this angle are shaded as one surface (degrees). */
const SMOOTH_ANGLE = 34;

/**
 * The body of a car without its wheels, with its own lamps, grille, mirrors, seams and handles.
 * Colours are "#rrggbb"; every painted face is the body colour times a factor, or mixed with white
 * or black, so that a body built in a key colour can be repainted afterwards. An unknown type gives
 * the formula car.
 */
export const carMesh = chain((colour: string, accent: string, type: string): CarMeshData => {
  const kind = ownValue(GK_NIEUW_BASIS, type) ?? designOf(type);
  const m: CarMeshData = leegMesh();
  m.coarse = CAR_OPTIES.coarse;
  const build = Object.hasOwn(BUILDERS, kind) ? BUILDERS[kind] : buildFormule;
  build({ m, body: hex2rgb3(colour), acc: hex2rgb3(accent), options: CAR_OPTIES });
  if (m.vorm && !m.coarse) addDetails(m, m.vorm);
  m.glad = SMOOTH_ANGLE;
  return m;
});
