import * as THREE from 'three';
import { canvasTex, type Tekenaar } from '../../core/canvas';
import { deelMateriaal } from '../../core/release';
import { eigen } from '../../core/storage';
import type { VelgType } from '../../data/cars/car';
import { carTable } from '../../data/cars/list';

/** What one wheel is made of. Lengths in metres, the axle along x, the outer face toward +x. */
export interface WheelOptions {
  /** outer radius of the tyre and half its width */
  R: number;
  hw: number;
  rimR: number;
  type: string;
  env: THREE.Texture | null;
  /** rim size in inches, as written on the tyre */
  maat: number;
  /** steps around the tyre */
  seg: number;
  /** the plain build for cars in a race: fewer steps on every rounded edge */
  grof: boolean;
  /** colour of the lettering; absent is a quiet grey */
  tekstKleur?: string;
}

export interface VelgStijl {
  spaken: number;
  /** half width of a spoke at the hub and at the rim; a style without has bars or slots */
  breed?: readonly [naaf: number, rand: number];
  /** how far a spoke bends on its way out (rad) */
  twist?: number;
  /** how far the middle lies behind the rim */
  dish: number;
  /** how far the step reaches inward, and how deep the spokes lie behind the lip */
  lip: number;
  diep: number;
  /** a slot along every spoke */
  split?: true;
  /** spokes that fork toward the rim */
  y?: true;
  /** crossed bars in place of a cut face */
  mesh?: true;
  /** one nut in the middle */
  centerlock?: true;
  /** almost closed disc with cooling slots */
  aero?: true;
  /** small bolts around the lip */
  bouten?: number;
}

export const VELG_STIJLEN: Readonly<Record<string, VelgStijl>> = {
  standaard: { spaken: 5, breed: [0.052, 0.046], dish: 0.022, lip: 0.016, diep: 0.03, split: true },
  meerspaaks: { spaken: 10, breed: [0.024, 0.016], dish: 0.03, lip: 0.016, diep: 0.032 },
  turbine: { spaken: 16, breed: [0.014, 0.011], twist: 0.55, dish: 0.012, lip: 0.014, diep: 0.026 },
  monoblok: { spaken: 5, breed: [0.04, 0.034], dish: 0.03, lip: 0.016, diep: 0.034, y: true },
  diepbed: { spaken: 6, breed: [0.03, 0.022], dish: 0, lip: 0.058, diep: 0.1 },
  mesh: { spaken: 10, dish: 0.018, lip: 0.04, diep: 0.06, mesh: true, bouten: 20 },
  centerlock: {
    spaken: 10,
    breed: [0.022, 0.017],
    twist: 0.12,
    dish: 0.04,
    lip: 0.012,
    diep: 0.035,
    y: true,
    centerlock: true,
  },
  aero: { spaken: 12, breed: [0.03, 0.03], dish: 0.006, lip: 0.012, diep: 0.022, aero: true },
};

/** Rim radius by size in inches (m). */
const VELG_MAAT: Readonly<Record<string, number>> = { 19: 0.262, 20: 0.282, 21: 0.3, 22: 0.316 };

/** A size that isn't listed is drawn as a 20-inch rim. */
export const velgStraal = (maat: number): number => eigen(VELG_MAAT, `${maat}`) ?? 0.282;

/** The rims that each car type leaves the factory with. */
export const VELG_TYPE: Record<string, VelgType> = carTable((car) => car.rim);

interface Afwerking {
  metaal: number;
  ruw: number;
  vernis: number;
  /** share of the way from the chosen colour to bare metal */
  licht?: number;
  /** the lip is turned on a lathe and left bare */
  lip?: true;
  /** so is the front of the spokes */
  gefreesd?: true;
  spiegel?: number;
}

const VELG_AFWERKING: Readonly<Record<string, Afwerking>> = {
  glans: { metaal: 0.35, ruw: 0.22, vernis: 1 },
  satijn: { metaal: 0.65, ruw: 0.42, vernis: 0.3 },
  mat: { metaal: 0.15, ruw: 0.78, vernis: 0 },
  gepolijst: { metaal: 1, ruw: 0.12, vernis: 0.6, licht: 0.35, lip: true },
  diamant: { metaal: 0.4, ruw: 0.25, vernis: 1, lip: true, gefreesd: true },
  chroom: { metaal: 1, ruw: 0.05, vernis: 0.5, licht: 0.85, lip: true, spiegel: 1.8 },
};

const BLANK_METAAL = new THREE.Color('#f2f4f7');

const texturen = new Map<string, THREE.CanvasTexture>();

/** A drawing on a wheel, made once per page and key. */
export function velgTextuur(
  sleutel: string,
  w: number,
  h: number,
  teken: Tekenaar,
): THREE.CanvasTexture {
  let tex = texturen.get(sleutel);
  if (!tex) {
    tex = canvasTex(w, h, teken);
    tex.anisotropy = 8;
    texturen.set(sleutel, tex);
  }
  return tex;
}

export interface VelgMaterialen {
  /** front and cut edges of the spokes */
  vlak: THREE.Material;
  zij: THREE.Material;
  lip: THREE.Material;
  /** barrel behind the spokes */
  binnen: THREE.Material;
  bout: THREE.Material;
  donker: THREE.Material;
}

/** Sets by what they reflect: they go when nobody reflects that any more. */
const perSpiegeling = new WeakMap<object, Map<string, VelgMaterialen>>();
const ZONDER = {};

/** The materials of a rim, shared by every wheel that looks the same. */
export function velgMaterialen(
  kleur: string,
  afwerking: string,
  env: THREE.Texture | null,
  lipGepolijst: boolean,
): VelgMaterialen {
  let sets = perSpiegeling.get(env ?? ZONDER);
  if (!sets) perSpiegeling.set(env ?? ZONDER, (sets = new Map()));
  const sleutel = `${kleur} ${afwerking} ${lipGepolijst}`;
  let set = sets.get(sleutel);
  if (!set) sets.set(sleutel, (set = maakMaterialen(kleur, afwerking, env, lipGepolijst)));
  return set;
}

function maakMaterialen(
  kleur: string,
  afwerking: string,
  env: THREE.Texture | null,
  lipGepolijst: boolean,
): VelgMaterialen {
  const a = eigen(VELG_AFWERKING, afwerking) ?? VELG_AFWERKING.glans;
  const side = THREE.DoubleSide;
  const verf = new THREE.Color(kleur);
  const lak = new THREE.MeshPhysicalMaterial({
    color: verf.clone().lerp(BLANK_METAAL, a.licht ?? 0),
    metalness: a.metaal,
    roughness: a.ruw,
    clearcoat: a.vernis,
    clearcoatRoughness: 0.06,
    envMap: env,
    envMapIntensity: a.spiegel ?? 1.1,
    side,
  });
  const gedraaid = () =>
    new THREE.MeshPhysicalMaterial({
      color: '#dfe3e8',
      metalness: 1,
      roughness: 0.3,
      clearcoat: 0.4,
      clearcoatRoughness: 0.05,
      envMap: env,
      envMapIntensity: 1.2,
      side,
    });
  const blank = a.lip || lipGepolijst ? gedraaid() : lak;
  const gewoon = (color: THREE.ColorRepresentation, metalness: number, roughness: number) =>
    new THREE.MeshStandardMaterial({ color, metalness, roughness, envMap: env });
  const binnen = gewoon(verf.clone().multiplyScalar(0.35), 0.6, 0.5);
  binnen.side = side;
  const set: VelgMaterialen = {
    vlak: a.gefreesd ? blank : lak,
    zij: lak,
    lip: blank,
    binnen,
    bout: gewoon('#c9ccd2', 1, 0.22),
    donker: gewoon('#15161a', 0.4, 0.5),
  };
  for (const m of Object.values(set)) deelMateriaal(m);
  return set;
}
