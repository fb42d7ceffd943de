/**
 * The models and plant pictures of the world, by key. They come in files, one per group, and a race
 * fetches those it needs before it's built. What is missing or broken just isn't in the tables.
 */
import * as THREE from 'three';
import { addressValue } from '../../core/base/address';
import { fetchJson, fetchPicture, Shelf } from '../../core/base/files';
import { isRecord, ownValue } from '../../core/base/storage';
import { gfx2Aan } from '../../core/picture/photolayer';
import { MODEL_INDEX } from '../../data/models';
import { lightThroughFlag, type ModelKit, type ModelSize, type PackedPart, readPart } from './kit';

/** A model of its own, in one part. */
export interface PackedProp extends PackedPart {
  maat: ModelSize;
  /** a key of GFX2_PROPS_TEX */
  bron: string;
}

/** Three views of a plant, side by side; sizes in metres. */
export interface PlantPicture {
  img: string;
  /** of one view */
  breed: number;
  hoog: number;
  maat: ModelSize;
}

export const GK_KIT: ModelKit = { modellen: {}, mats: [], tex: {} };
export const GFX2_PROPS: Record<string, PackedProp> = {};
export const GFX2_PROPS_TEX: Record<string, { k: string; n?: string }> = {};
export const GFX2_BOMEN: Record<string, PlantPicture> = {};

/** Other names by which features ask for a model. */
const SECOND_NAMES: Readonly<Record<string, string>> = {
  c_race: 'k_raceCarRed',
  c_race_future: 'k_raceCarOrange',
  k2_grandStand: 'k_grandStandCovered',
  k2_pitsGarage: 'k_pitsGarage',
  k2_tentRoofDouble: 'k_tentLong',
  k2_overheadLights: 'k_overheadRoundColored',
  k2_barrierWall: 'p_betonblok',
  a_large: 'a_big',
};

/** Decoded shapes, "<key>#<part>" for kit models and "<key>" for props. */
const shapes = new Map<string, THREE.BufferGeometry>();
const pictures = new Map<string, THREE.Texture>();

/** A picture that came with its models. */
export const pictureOf = (file: string): THREE.Texture | null => pictures.get(file) ?? null;

/** The shape of a model's part, as large as it was made. The model must exist. */
export function shapeOf(name: string): THREE.BufferGeometry {
  const shape = shapes.get(name);
  if (!shape) throw new Error(`no model ${name}`);
  return shape;
}

/** Whether a kit's materials show the game's moving pictures there. */
export const isBanner = (tex: string): boolean => tex.startsWith('tankcoBanner');

async function fetchTexture(file: string, wrapping: THREE.Wrapping): Promise<void> {
  if (pictures.has(file)) return;
  const t = new THREE.Texture(await fetchPicture(file));
  t.flipY = false;
  t.colorSpace = THREE.SRGBColorSpace;
  t.anisotropy = 4;
  t.wrapS = t.wrapT = wrapping;
  t.needsUpdate = true;
  pictures.set(file, t);
}

type Shapes = [string, THREE.BufferGeometry][];

/** Reads a kit; the answer lays its models, materials and pictures beside those that are there. */
function readKit(kit: ModelKit): () => void {
  const decoded: Shapes = [];
  for (const [key, { maat, delen }] of Object.entries(kit.modellen))
    delen.forEach((part, k) => {
      if (!kit.mats[part.m]) throw new Error(`${key}: a part without a material`);
      const shape = readPart(part, maat);
      if (key.startsWith('k_flag')) lightThroughFlag(shape);
      decoded.push([`${key}#${k}`, shape]);
    });
  return () => {
    const first = GK_KIT.mats.length;
    for (const [name, shape] of decoded) shapes.set(name, shape);
    GK_KIT.mats.push(...kit.mats);
    Object.assign(GK_KIT.tex, kit.tex);
    for (const [key, { maat, delen }] of Object.entries(kit.modellen))
      GK_KIT.modellen[key] = { maat, delen: delen.map((part) => ({ ...part, m: first + part.m })) };
    for (const [name, key] of Object.entries(SECOND_NAMES)) {
      const model = ownValue(GK_KIT.modellen, key);
      if (!model || Object.hasOwn(kit.modellen, name)) continue;
      GK_KIT.modellen[name] = model;
      model.delen.forEach((_, k) => void shapes.set(`${name}#${k}`, shapeOf(`${key}#${k}`)));
    }
  };
}

interface PropFile {
  props: Record<string, PackedProp>;
  tex: typeof GFX2_PROPS_TEX;
}

function readProps({ props, tex }: PropFile): () => void {
  const decoded = Object.entries(props).map(([key, prop]): Shapes[number] => {
    if (!Object.hasOwn(tex, prop.bron)) throw new Error(`${key}: no picture`);
    return [key, readPart(prop, prop.maat)];
  });
  return () => {
    for (const [name, shape] of decoded) shapes.set(name, shape);
    Object.assign(GFX2_PROPS_TEX, tex);
    Object.assign(GFX2_PROPS, props);
  };
}

const isKit = (data: object): data is ModelKit => 'modellen' in data && 'mats' in data;
const isPropFile = (data: object): data is PropFile => 'props' in data && 'tex' in data;
const isPictureFile = (data: object): data is { plants: typeof GFX2_BOMEN } => 'plants' in data;

/** The pictures that a file of models names. Throws when it isn't one. */
function picturesIn(data: object): string[] {
  if (isKit(data)) return Object.values(data.tex);
  if (isPropFile(data)) return Object.values(data.tex).flatMap(({ k, n }) => (n ? [k, n] : [k]));
  if (isPictureFile(data)) return Object.values(data.plants).map(({ img }) => img);
  throw new Error('no models in it');
}

/** Reads what a file of models holds, whichever kind it is; the answer takes it in. */
function readModels(data: object): () => void {
  if (isKit(data)) return readKit(data);
  if (isPropFile(data)) return readProps(data);
  return () => {
    if (isPictureFile(data)) Object.assign(GFX2_BOMEN, data.plants);
  };
}

/** Takes in what a file of models holds. */
export const addModels = (data: object): void => readModels(data)();

/** The files, each as what takes it in: a world that is being built must not see new models. */
const files = new Shelf('models', async (group) => {
  const data = await fetchJson(`models/${group}.json`);
  if (!isRecord(data)) throw new Error('no models in it');
  // The foot of a plant must not show as a line over its top.
  const wrapping = isPictureFile(data) ? THREE.ClampToEdgeWrapping : THREE.RepeatWrapping;
  await Promise.all(picturesIn(data).map((file) => fetchTexture(file, wrapping)));
  return readModels(data);
});
const taken = new Set<string>();

/**
 * Fetches the files that hold these models; a key that no file holds is passed over. With `wanted` they
 * may take longer than usual, and come in if they still are.
 */
export async function fetchModels(keys: Iterable<string>, wanted?: () => boolean): Promise<void> {
  const groups = new Set<string>();
  for (const key of keys) {
    const entry = MODEL_INDEX.get(ownValue(SECOND_NAMES, key) ?? key) ?? MODEL_INDEX.get(key);
    if (entry) groups.add(entry.group);
  }
  const here = await files.want(groups, wanted && Infinity);
  if (wanted?.() === false) return;
  for (const [group, takeIn] of here) {
    if (taken.has(group)) continue;
    taken.add(group);
    takeIn();
  }
}

/** Whether kit models stand along circuits. */
export const gkKitAan = (): boolean =>
  Object.keys(GK_KIT.modellen).length > 0 && gfx2Aan() && addressValue('kit') !== '0';
