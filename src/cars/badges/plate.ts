/** The number plate in its holder, and where the tail lets it hang. */
import * as THREE from 'three';
import { ownValue } from '../../core/base/storage';
import { canvasTex } from '../../core/shapes/canvas';
import { shareMaterial } from '../../core/shapes/release';
import type { PlateSpot } from '../../data/cars/car';
import { carTable } from '../../data/cars/list';
import { mergeGeometries } from '../base/merge';
import type { CarShape } from '../body/bodygen';
import { designKey, maakDecalGeo } from './decal';

/** By car type; one without a row hangs its plate as the GT. */
const KENTEKEN_PLEK: Record<string, PlateSpot> = carTable((car) => car.plate);

/** Size of the plate (m); the drawing has a pixel for every millimetre. */
const WIDTH = 0.52;
const HEIGHT = 0.112;

const plates = new Map<string, THREE.Material>();

/** The material of a plate with this text, one for the life of the page. */
export function kentekenMateriaal(text: string): THREE.Material {
  let m = plates.get(text);
  if (!m) {
    const map = canvasTex(520, 112, (ctx) => drawPlate(ctx, text));
    map.anisotropy = 8;
    m = shareMaterial(
      new THREE.MeshStandardMaterial({
        map,
        roughness: 0.35,
        metalness: 0.1,
        polygonOffset: true,
        polygonOffsetFactor: -2,
      }),
    );
    plates.set(text, m);
  }
  return m;
}

function drawPlate(ctx: CanvasRenderingContext2D, text: string): void {
  const face = (colour: string, x: number, y: number, w: number, h: number) => {
    ctx.fillStyle = colour;
    ctx.fillRect(x, y, w, h);
  };
  face('#111', 0, 0, 520, 112);
  face('#f7c600', 5, 5, 510, 102);
  face('#123f9c', 5, 5, 62, 102);
  ctx.fillStyle = '#f7c600';
  for (let i = 0; i < 12; i++) {
    const a = (i / 12) * 2 * Math.PI;
    ctx.beginPath();
    ctx.arc(36 + 17 * Math.cos(a), 38 + 17 * Math.sin(a), 2.6, 0, 2 * Math.PI);
    ctx.fill();
  }
  ctx.textAlign = 'center';
  ctx.fillStyle = '#fff';
  ctx.font = 'bold 30px Arial, sans-serif';
  ctx.fillText('NL', 36, 94);
  ctx.fillStyle = '#111';
  ctx.font = 'bold 74px "Arial Narrow", Arial, sans-serif';
  ctx.textBaseline = 'middle';
  ctx.fillText(text, 292, 60, 420);
}

/** The holder reaches at most this deep into the tail (m). */
const HOLDER_DEPTH = 0.25;
/** How far from the rear end the tail is looked at (m). */
const SEARCH = 1;

/** How far back the tail reaches behind the plate, and where its hollows end (z). */
function tailBehind(
  body: THREE.Mesh,
  y: number,
  w: number,
  h: number,
): [achter: number, voor: number] {
  const { geometry: geo } = body;
  if (!geo.boundingBox) geo.computeBoundingBox();
  const end = geo.boundingBox?.min.z ?? -2.3;
  const middle = new THREE.Vector3(0, y, end + SEARCH / 2 - 0.01);
  const face = maakDecalGeo(body, middle, [0, 0, 1], [0, 1, 0], w, h, SEARCH, {
    ookNietLak: true,
    offset: 0,
  });
  face?.computeBoundingBox();
  return face?.boundingBox ? [face.boundingBox.min.z, face.boundingBox.max.z] : [end, end];
}

/** Where the dark border of the drawing lies. */
const BORDER = 0.003;

/** By the design of the body: the plate in its holder, and where it hangs (z). */
const platesByDesign = new Map<string, { geo: THREE.BufferGeometry; z: number }>();

function measureTail(body: THREE.Mesh, type: string): { geo: THREE.BufferGeometry; z: number } {
  const { y, s } = ownValue(KENTEKEN_PLEK, type) ?? KENTEKEN_PLEK.gt;
  const [behind, front] = tailBehind(body, y, WIDTH * s, HEIGHT * s);
  const thickness = Math.min(HOLDER_DEPTH, front - behind + 0.03) + 0.012;
  const holder = new THREE.BoxGeometry(0.55 * s, 0.13 * s, thickness);
  holder.translate(0, 0, -0.003 - thickness / 2);
  holder.attributes.uv.array.fill(BORDER);
  const plate = new THREE.PlaneGeometry(WIDTH * s, HEIGHT * s);
  return { geo: mergeGeometries([plate, holder]), z: behind - 0.014 };
}

/** A flat plate on the tail of a loaded body, which has a place for it. */
export function addFlatPlate(body: THREE.Mesh, shape: CarShape, type: string, text: string): void {
  const { min, max } = body.geometry.boundingBox ?? new THREE.Box3();
  const s = Math.min(1, (max.x - min.x) / 2);
  const y = min.y + (max.y - min.y) * (type === 'divez' ? 0.62 : 0.3);
  // Clear of the bumper over its whole width.
  const z = Math.min(...[-0.24, 0, 0.24].map((x) => shape.achterZ(x * s, y)));
  flatPlate ??= new THREE.PlaneGeometry(WIDTH, HEIGHT);
  const plate = new THREE.Mesh(flatPlate, kentekenMateriaal(text));
  plate.scale.setScalar(s);
  plate.name = 'kenteken';
  plate.userData.kit = 'kenteken';
  plate.position.set(0, y, z - 0.012);
  plate.rotation.y = Math.PI;
  plate.visible = type !== 'formule';
  body.add(plate);
}

let flatPlate: THREE.PlaneGeometry | undefined;

/** Hangs the plate on a body's tail, in a holder that closes the gap to the bumper. */
export function addPlate(body: THREE.Mesh, type: string, text: string): void {
  const key = designKey(body, type);
  let sizes = platesByDesign.get(key);
  if (!sizes) platesByDesign.set(key, (sizes = measureTail(body, type)));
  const plate = new THREE.Mesh(sizes.geo, kentekenMateriaal(text));
  plate.name = 'kenteken';
  plate.userData.kit = 'kenteken';
  plate.position.set(0, (ownValue(KENTEKEN_PLEK, type) ?? KENTEKEN_PLEK.gt).y, sizes.z);
  plate.rotation.y = Math.PI;
  // A formula car has nowhere to hang one; screens still find it by its name.
  plate.visible = type !== 'formule';
  body.add(plate);
}
