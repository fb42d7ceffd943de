import * as THREE from 'three';
import type { Vec3 } from '../../core/math';
import type { CarModelWheel } from '../base/types';
import { RED, WHITE } from '../body/bodyparts';
import { gfx2DeelGeo, type PackedMesh } from './packedmesh';
import { herstelModel } from './repair';

/** A car model as it stands in its file (public/models/cars/), in a unit of its own. */
export interface AutoModelData {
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

const DELEN = ['body', 'vleugel', 'uitlaat', 'voor', 'achter', 'band', 'velg'] as const;

/** The decoded parts, shared by every car of the model. */
export type AutoDelen = Partial<Record<(typeof DELEN)[number], THREE.BufferGeometry>> & {
  body: THREE.BufferGeometry;
  bandTex?: THREE.Texture;
};

/** Decodes a model and repairs it. Throws when a part doesn't hold together. */
export function leesAutoModel(sleutel: string, data: AutoModelData): AutoDelen {
  const delen: AutoDelen = { body: gfx2DeelGeo(data.body) };
  for (const naam of DELEN) {
    const deel = data[naam];
    if (deel && naam !== 'body') delen[naam] = gfx2DeelGeo(deel);
  }
  if (!delen.body.attributes.color) throw new Error(`${sleutel}: a body without colours`);
  const lampen = [delen.voor, delen.achter].filter((geo) => geo !== undefined);
  herstelModel(sleutel, delen.body, lampen);
  if (data.bandTex) {
    const tex = new THREE.TextureLoader().load(data.bandTex);
    tex.flipY = false;
    tex.colorSpace = THREE.SRGBColorSpace;
    tex.wrapS = tex.wrapT = THREE.RepeatWrapping;
    tex.anisotropy = 4;
    delen.bandTex = tex;
  }
  return delen;
}

/** How much larger a model has to be for its axles to stand as far apart as told (m). */
export function modelSchaal(data: AutoModelData, wielbasis: number): number {
  return wielbasis / Math.abs(data.wielen[0][2] - data.wielen[2][2]);
}

/** What is left off a body, because something else comes in its place. */
export interface Zonder {
  geenVleugel?: boolean;
  geenUitlaat?: boolean;
}

/**
 * The whole body in one geometry, scaled, in the key colour. Its lamps have the colours by which the
 * paint knows them, so that they shine, brake and cast their beams as those of every other car.
 */
export function modelLijf(delen: AutoDelen, schaal: number, zonder: Zonder): THREE.BufferGeometry {
  const stukken: [THREE.BufferGeometry | undefined, Vec3?][] = [
    [delen.body],
    [zonder.geenVleugel ? undefined : delen.vleugel],
    [zonder.geenUitlaat ? undefined : delen.uitlaat],
    [delen.voor, WHITE],
    [delen.achter, RED],
  ];
  const lijst = stukken.flatMap(([geo, kleur]) => (geo ? [{ geo, kleur }] : []));
  const hoeken = lijst.reduce((som, { geo }) => som + geo.attributes.position.count, 0);
  const plek = new Float32Array(3 * hoeken);
  const normaal = new Float32Array(3 * hoeken);
  const verf = new Float32Array(3 * hoeken);
  const index: number[] = [];
  let nr = 0;
  for (const { geo, kleur } of lijst) {
    const { position, normal, color } = geo.attributes;
    plek.set(position.array, 3 * nr);
    normaal.set(normal.array, 3 * nr);
    if (!kleur && color) verf.set(color.array, 3 * nr);
    for (let i = 0; kleur && i < position.count; i++) verf.set(kleur, 3 * (nr + i));
    for (const i of geo.index?.array ?? []) index.push(nr + i);
    nr += position.count;
  }
  const samen = new THREE.BufferGeometry();
  samen.setAttribute('position', new THREE.BufferAttribute(plek, 3));
  samen.setAttribute('normal', new THREE.BufferAttribute(normaal, 3));
  samen.setAttribute('color', new THREE.BufferAttribute(verf, 3));
  samen.setIndex(index);
  samen.scale(schaal, schaal, schaal);
  samen.computeBoundingBox();
  samen.computeBoundingSphere();
  return samen;
}

/** The model's own wheels on their hubs. `schijf` glows in place of brake discs of its own. */
export function modelWielen(
  data: AutoModelData,
  delen: AutoDelen,
  schaal: number,
  env: THREE.Texture | null,
  schijf: THREE.Material,
): CarModelWheel[] {
  const side = data.dubbel ? THREE.DoubleSide : THREE.FrontSide;
  const band = new THREE.MeshStandardMaterial({
    color: delen.bandTex ? '#ffffff' : '#1a1b1e',
    map: delen.bandTex ?? null,
    roughness: 0.85,
    metalness: 0,
    envMap: env,
    envMapIntensity: 0.4,
    side,
  });
  const velg = new THREE.MeshStandardMaterial({
    vertexColors: true,
    roughness: 0.28,
    metalness: 0.85,
    envMap: env,
    envMapIntensity: 1.1,
    side,
  });
  return data.wielen.map(([x, y, z]) => {
    const pivot = new THREE.Group();
    pivot.position.set(x * schaal, y * schaal, z * schaal);
    const spin = new THREE.Group();
    spin.scale.set(x < 0 ? -schaal : schaal, schaal, schaal);
    for (const [geo, materiaal] of [
      [delen.band, band],
      [delen.velg, velg],
    ] as const) {
      if (!geo) continue;
      const mesh = new THREE.Mesh(geo, materiaal);
      mesh.castShadow = true;
      mesh.userData.kit = 'wiel';
      spin.add(mesh);
    }
    pivot.add(spin);
    return { pivot, spin, front: z > 0, schijf };
  });
}
