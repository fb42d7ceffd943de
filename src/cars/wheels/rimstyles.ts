/** Styles, sizes and finishes of rims. */
import * as THREE from 'three';
import { ownValue } from '../../core/base/storage';
import { canvasTex, type Painter } from '../../core/shapes/canvas';
import { shareMaterial } from '../../core/shapes/release';
import type { FactoryRim } from '../../data/cars/car';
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
  coarse: boolean;
  /** plainer still, for races on the lower levels: a wheel there has half the triangles */
  plain: boolean;
  /** colour of the lettering; absent is a quiet grey */
  tekstKleur?: string;
}

export interface RimStyle {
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

export const VELG_STIJLEN: Readonly<Record<string, RimStyle>> = {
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
export const rimRadius = (size: number): number => ownValue(VELG_MAAT, `${size}`) ?? 0.282;

/** The rims that each car type leaves the factory with. */
export const VELG_TYPE: Record<string, FactoryRim> = carTable((car) => car.rim);

interface RimFinish {
  metal: number;
  rough: number;
  varnish: number;
  /** share of the way from the chosen colour to bare metal */
  light?: number;
  /** the lip is turned on a lathe and left bare */
  lip?: true;
  /** so is the front of the spokes */
  gefreesd?: true;
  mirror?: number;
}

const VELG_AFWERKING: Readonly<Record<string, RimFinish>> = {
  glans: { metal: 0.35, rough: 0.22, varnish: 1 },
  satijn: { metal: 0.65, rough: 0.42, varnish: 0.3 },
  mat: { metal: 0.15, rough: 0.78, varnish: 0 },
  gepolijst: { metal: 1, rough: 0.12, varnish: 0.6, light: 0.35, lip: true },
  diamant: { metal: 0.4, rough: 0.25, varnish: 1, lip: true, gefreesd: true },
  chroom: { metal: 1, rough: 0.05, varnish: 0.5, light: 0.85, lip: true, mirror: 1.8 },
};

const BARE_METAL = new THREE.Color('#f2f4f7');

const textures = new Map<string, THREE.CanvasTexture>();

/** A drawing on a wheel, made once per page and key. */
export function velgTextuur(key: string, w: number, h: number, draw: Painter): THREE.CanvasTexture {
  let tex = textures.get(key);
  if (!tex) {
    tex = canvasTex(w, h, draw);
    tex.anisotropy = 8;
    textures.set(key, tex);
  }
  return tex;
}

export interface RimMaterials {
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
const byReflection = new WeakMap<object, Map<string, RimMaterials>>();
const WITHOUT_ENV = {};

/** The materials of a rim, shared by every wheel that looks the same. */
export function velgMaterialen(
  colour: string,
  finishing: string,
  env: THREE.Texture | null,
  lipPolished: boolean,
): RimMaterials {
  let sets = byReflection.get(env ?? WITHOUT_ENV);
  if (!sets) byReflection.set(env ?? WITHOUT_ENV, (sets = new Map()));
  const key = `${colour} ${finishing} ${lipPolished}`;
  let set = sets.get(key);
  if (!set) sets.set(key, (set = makeMaterials(colour, finishing, env, lipPolished)));
  return set;
}

function makeMaterials(
  colour: string,
  finishing: string,
  env: THREE.Texture | null,
  lipPolished: boolean,
): RimMaterials {
  const a = ownValue(VELG_AFWERKING, finishing) ?? VELG_AFWERKING.glans;
  const side = THREE.DoubleSide;
  const dye = new THREE.Color(colour);
  const paintwork = new THREE.MeshPhysicalMaterial({
    color: dye.clone().lerp(BARE_METAL, a.light ?? 0),
    metalness: a.metal,
    roughness: a.rough,
    clearcoat: a.varnish,
    clearcoatRoughness: 0.06,
    envMap: env,
    envMapIntensity: a.mirror ?? 1.1,
    side,
  });
  const turned = () =>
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
  const bare = a.lip || lipPolished ? turned() : paintwork;
  const plain = (color: THREE.ColorRepresentation, metalness: number, roughness: number) =>
    new THREE.MeshStandardMaterial({ color, metalness, roughness, envMap: env });
  const binnen = plain(dye.clone().multiplyScalar(0.35), 0.6, 0.5);
  binnen.side = side;
  const set: RimMaterials = {
    vlak: a.gefreesd ? bare : paintwork,
    zij: paintwork,
    lip: bare,
    binnen,
    bout: plain('#c9ccd2', 1, 0.22),
    donker: plain('#15161a', 0.4, 0.5),
  };
  for (const m of Object.values(set)) shareMaterial(m);
  return set;
}
