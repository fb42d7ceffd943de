import * as THREE from 'three';
import type { Vec3 } from '../../core/base/math';
import { chosenInstead } from '../base/look';
import type { CarModelWheel, WheelMount } from '../base/types';
import { RED, WHITE } from '../body/bodyparts';
import { WHEEL_R } from '../wheels/mounts';
import { inOneDraw, tyreMaterial } from '../wheels/racewheel';
import { makeFarWheel } from '../wheels/wheellod';
import { gfx2DeelGeo, type PackedMesh } from './packedmesh';
import { repairModel } from './repair';

/** A car model as it stands in its file (public/models/cars/), in a unit of its own. */
export interface CarModelData {
  /** painted in the key colour, like every body */
  body: PackedMesh;
  /** what other parts may take the place of: the wing and the tail pipes */
  vleugel?: PackedMesh;
  uitlaat?: PackedMesh;
  /** lamps at the front and at the tail */
  voor?: PackedMesh;
  achter?: PackedMesh;
  /** tyre and rim of a left wheel, around the hub */
  band?: PackedMesh;
  velg?: PackedMesh;
  /** the tyre's picture, as a data address */
  bandTex?: string;
  /** wheel centres, one axle after the other */
  wielen: readonly (readonly number[])[];
  /** radius of the tyres */
  straal: number;
  /** tyre and rim are seen from both sides */
  dubbel?: number;
}

const PARTS = ['body', 'vleugel', 'uitlaat', 'voor', 'achter', 'band', 'velg'] as const;

/** The decoded parts, shared by every car of the model. */
export type CarModelParts = Partial<Record<(typeof PARTS)[number], THREE.BufferGeometry>> & {
  body: THREE.BufferGeometry;
  bandTex?: THREE.Texture;
};

/** Decodes a model and repairs it. Throws when a part doesn't hold together. */
export function readCarModel(key: string, data: CarModelData): CarModelParts {
  const parts: CarModelParts = { body: gfx2DeelGeo(data.body) };
  for (const name of PARTS) {
    const part = data[name];
    if (part && name !== 'body') parts[name] = gfx2DeelGeo(part);
  }
  if (!parts.body.attributes.color) throw new Error(`${key}: a body without colours`);
  if (!(modelScale(data, 1) < Infinity)) throw new Error(`${key}: no two axles`);
  const lamps = [parts.voor, parts.achter].filter((geo) => geo !== undefined);
  repairModel(key, parts.body, lamps);
  if (data.bandTex) {
    const tex = new THREE.TextureLoader().load(data.bandTex);
    tex.flipY = false;
    tex.colorSpace = THREE.SRGBColorSpace;
    tex.wrapS = tex.wrapT = THREE.RepeatWrapping;
    tex.anisotropy = 4;
    parts.bandTex = tex;
  }
  return parts;
}

/** How much larger a model has to be for its axles to stand as far apart as told (m). */
export function modelScale(data: Pick<CarModelData, 'wielen'>, wheelbase: number): number {
  return wheelbase / Math.abs(data.wielen[0][2] - data.wielen[2][2]);
}

/** What is left off a body, because something else comes in its place. */
export interface LeftOut {
  geenVleugel?: boolean;
  geenUitlaat?: boolean;
}

/**
 * The whole body in one geometry, scaled, in the key colour. Its lamps have the colours by which the
 * paint knows them, so that they shine, brake and cast their beams as those of every other car.
 */
export function modelBody(
  parts: CarModelParts,
  scale: number,
  without: LeftOut,
): THREE.BufferGeometry {
  const pieces: [THREE.BufferGeometry | undefined, Vec3?][] = [
    [parts.body],
    [without.geenVleugel ? undefined : parts.vleugel],
    [without.geenUitlaat ? undefined : parts.uitlaat],
    [parts.voor, WHITE],
    [parts.achter, RED],
  ];
  const list = pieces.flatMap(([geo, colour]) => (geo ? [{ geo, colour }] : []));
  const corners = list.reduce((sum, { geo }) => sum + geo.attributes.position.count, 0);
  const place = new Float32Array(3 * corners);
  const normals = new Float32Array(3 * corners);
  const paint = new Float32Array(3 * corners);
  const index: number[] = [];
  let nr = 0;
  for (const { geo, colour } of list) {
    const { position, normal, color } = geo.attributes;
    place.set(position.array, 3 * nr);
    normals.set(normal.array, 3 * nr);
    if (!colour && color) paint.set(color.array, 3 * nr);
    for (let i = 0; colour && i < position.count; i++) paint.set(colour, 3 * (nr + i));
    for (const i of geo.index?.array ?? []) index.push(nr + i);
    nr += position.count;
  }
  const together = new THREE.BufferGeometry();
  together.setAttribute('position', new THREE.BufferAttribute(place, 3));
  together.setAttribute('normal', new THREE.BufferAttribute(normals, 3));
  together.setAttribute('color', new THREE.BufferAttribute(paint, 3));
  together.setIndex(index);
  together.scale(scale, scale, scale);
  together.computeBoundingBox();
  together.computeBoundingSphere();
  return together;
}

/** The choices that give a loaded model the game's own wheels. */
const WHEEL_CHOICES = [
  ...['velg', 'velgKleur', 'velgMaat', 'velgAfwerking'],
  ...['band', 'remklauw', 'remschijf'],
];

/** Whether a player's choices ask for other wheels than the model's own. */
export const gfx2EigenWielen = (cos: Readonly<Record<string, string>>): boolean =>
  WHEEL_CHOICES.some((cat) => chosenInstead(cos, cat) !== undefined);

/** The hubs of a model for the game's own wheels, which then fill its tyres. */
export const modelHubs = ({ wielen, straal }: CarModelData, scale: number): WheelMount[] =>
  wielen.map(([x, y, z]) => ({
    x: x * scale,
    y: y * scale,
    z: z * scale,
    front: z > 0,
    schaal: (straal * scale) / WHEEL_R,
  }));

/** Colour of a model's rims from afar. */
const RIM_COLOUR = '#8d9096';

/** One wheel of each model: everything that rolls in one draw, and its simple form for far away. */
const wheels = new WeakMap<CarModelParts, { near: THREE.BufferGeometry; far: THREE.Mesh }>();

function wheelShapes(
  { straal }: CarModelData,
  parts: CarModelParts,
  tyre: THREE.MeshStandardMaterial,
): { near: THREE.BufferGeometry; far: THREE.Mesh } {
  let shapes = wheels.get(parts);
  if (!shapes) {
    const rim = new THREE.MeshStandardMaterial({
      vertexColors: true,
      roughness: 0.28,
      metalness: 0.85,
      envMapIntensity: 1.1,
    });
    const group = new THREE.Group();
    if (parts.band) group.add(new THREE.Mesh(parts.band, tyre));
    if (parts.velg) group.add(new THREE.Mesh(parts.velg, rim));
    const near = inOneDraw(group, tyre, tyre);
    const reach = (geo?: THREE.BufferGeometry) => {
      geo?.computeBoundingBox();
      return geo?.boundingBox?.max ?? new THREE.Vector3();
    };
    const unit = straal / WHEEL_R;
    const far = makeFarWheel(reach(parts.band).x / unit, reach(parts.velg).y / unit, RIM_COLOUR);
    far.scale.setScalar(unit);
    shapes = { near, far };
    wheels.set(parts, shapes);
  }
  return shapes;
}

/** The model's own wheels on their hubs. `disc` glows in place of brake discs of its own. */
export function modelWheels(
  data: CarModelData,
  parts: CarModelParts,
  scale: number,
  env: THREE.Texture | null,
  disc: THREE.Material,
): CarModelWheel[] {
  const tyre = new THREE.MeshStandardMaterial({
    color: parts.bandTex ? '#ffffff' : '#1a1b1e',
    map: parts.bandTex ?? null,
    roughness: 0.85,
    metalness: 0,
    envMap: env,
    envMapIntensity: 0.4,
  });
  const { near, far } = wheelShapes(data, parts, tyre);
  const material = tyreMaterial(tyre);
  return data.wielen.map(([x, y, z]) => {
    const pivot = new THREE.Group();
    pivot.position.set(x * scale, y * scale, z * scale);
    const spin = new THREE.Group();
    spin.scale.set(x < 0 ? -scale : scale, scale, scale);
    const mesh = new THREE.Mesh(near, material);
    mesh.castShadow = true;
    mesh.userData.kit = 'wiel';
    spin.add(mesh, far.clone());
    pivot.add(spin);
    return { pivot, spin, front: z > 0, schijf: disc };
  });
}
