import { chain } from '../core/chain';
import { hex2rgb3 } from '../core/math';
import { leegMesh } from '../core/mesh';
import { bouwAudax } from './bodies/audax';
import { bouwBavaro } from './bodies/bavaro';
import { bouwBrute } from './bodies/brute';
import { bouwDivez } from './bodies/divez';
import { bouwElektra } from './bodies/elektra';
import { bouwFormule } from './bodies/formule';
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
import type { CarMeshData, CarShape } from './body/bodygen';
import type { Bouw, CarOpties } from './body/bodyparts';

export type { CarMeshData, CarShape } from './body/bodygen';
export type { CarOpties } from './body/bodyparts';

/** Parts that the bodies leave out at the moment; empty except inside `metCarOpties`. */
export const CAR_OPTIES: CarOpties = {};

/** Runs `werk` with these build flags and puts the earlier ones back, after errors too. */
export function metCarOpties<T>(opties: CarOpties, werk: () => T): T {
  const { geenVleugel, geenUitlaat, grof } = CAR_OPTIES;
  Object.assign(CAR_OPTIES, { geenVleugel: false, geenUitlaat: false, grof: false }, opties);
  try {
    return werk();
  } finally {
    Object.assign(CAR_OPTIES, { geenVleugel, geenUitlaat, grof });
  }
}

/** The shape of the last body built for each type. Formula car and monster truck have none. */
export const laatsteVorm = new Map<string, CarShape>();

const BOUWERS: Readonly<Record<string, (b: Bouw) => void>> = {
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
const GLAD = 34;

/**
 * The body of a car without its wheels, with its own lamps, grille, mirrors, seams and handles.
 * Colours are "#rrggbb"; every painted face is the body colour times a factor, or mixed with white
 * or black, so that a body built in a key colour can be repainted afterwards. An unknown type gives
 * the formula car.
 */
export const carMesh = chain((kleur: string, accent: string, type: string): CarMeshData => {
  // The devil car is a furia; the devil mode sets it on fire.
  const soort = type === 'devavi' ? 'furia' : type;
  const m: CarMeshData = leegMesh();
  m.grof = CAR_OPTIES.grof;
  const bouw = Object.hasOwn(BOUWERS, soort) ? BOUWERS[soort] : bouwFormule;
  bouw({ m, body: hex2rgb3(kleur), acc: hex2rgb3(accent), opties: CAR_OPTIES });
  if (m.vorm) laatsteVorm.set(soort, m.vorm);
  m.glad = GLAD;
  return m;
});
