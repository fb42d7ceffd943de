import * as THREE from 'three';
import { canvasTex } from '../../core/canvas';
import { deelMateriaal } from '../../core/release';
import { eigen } from '../../core/storage';
import type { KentekenPlek } from '../../data/cars/car';
import { carTable } from '../../data/cars/list';
import { legBijeen } from '../base/merge';
import { maakDecalGeo, ontwerp } from './decal';

/** By car type; one without a row hangs its plate as the GT. */
export const KENTEKEN_PLEK: Record<string, KentekenPlek> = carTable((car) => car.plate);

/** Size of the plate (m); the drawing has a pixel for every millimetre. */
const BREED = 0.52;
const HOOG = 0.112;

const platen = new Map<string, THREE.Material>();

/** The material of a plate with this text, one for the life of the page. */
export function kentekenMateriaal(tekst: string): THREE.Material {
  let m = platen.get(tekst);
  if (!m) {
    const map = canvasTex(520, 112, (ctx) => tekenPlaat(ctx, tekst));
    map.anisotropy = 8;
    m = deelMateriaal(
      new THREE.MeshStandardMaterial({
        map,
        roughness: 0.35,
        metalness: 0.1,
        polygonOffset: true,
        polygonOffsetFactor: -2,
      }),
    );
    platen.set(tekst, m);
  }
  return m;
}

function tekenPlaat(ctx: CanvasRenderingContext2D, tekst: string): void {
  const vlak = (kleur: string, x: number, y: number, w: number, h: number) => {
    ctx.fillStyle = kleur;
    ctx.fillRect(x, y, w, h);
  };
  vlak('#111', 0, 0, 520, 112);
  vlak('#f7c600', 5, 5, 510, 102);
  vlak('#123f9c', 5, 5, 62, 102);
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
  ctx.fillText(tekst, 292, 60, 420);
}

/** The holder reaches at most this deep into the tail (m). */
const HOUDER_DIEP = 0.25;
/** How far from the rear end the tail is looked at (m). */
const ZOEK = 1;

/** How far back the tail reaches behind the plate, and where its hollows end (z). */
function staart(body: THREE.Mesh, y: number, w: number, h: number): [achter: number, voor: number] {
  const { geometry: geo } = body;
  if (!geo.boundingBox) geo.computeBoundingBox();
  const eind = geo.boundingBox?.min.z ?? -2.3;
  const midden = new THREE.Vector3(0, y, eind + ZOEK / 2 - 0.01);
  const vlak = maakDecalGeo(body, midden, [0, 0, 1], [0, 1, 0], w, h, ZOEK, {
    ookNietLak: true,
    offset: 0,
  });
  vlak?.computeBoundingBox();
  return vlak?.boundingBox ? [vlak.boundingBox.min.z, vlak.boundingBox.max.z] : [eind, eind];
}

/** Where the dark border of the drawing lies. */
const ZWART = 0.003;

/** By the design of the body: the plate in its holder, and where it hangs (z). */
const gemeten = new Map<string, { geo: THREE.BufferGeometry; z: number }>();

function meet(body: THREE.Mesh, type: string): { geo: THREE.BufferGeometry; z: number } {
  const { y, s } = eigen(KENTEKEN_PLEK, type) ?? KENTEKEN_PLEK.gt;
  const [achter, voor] = staart(body, y, BREED * s, HOOG * s);
  const dikte = Math.min(HOUDER_DIEP, voor - achter + 0.03) + 0.012;
  const houder = new THREE.BoxGeometry(0.55 * s, 0.13 * s, dikte);
  houder.translate(0, 0, -0.003 - dikte / 2);
  houder.attributes.uv.array.fill(ZWART);
  const plaat = new THREE.PlaneGeometry(BREED * s, HOOG * s);
  return { geo: legBijeen([plaat, houder]), z: achter - 0.014 };
}

/** Hangs the plate on a body's tail, in a holder that closes the gap to the bumper. */
export function voegKentekenToe(body: THREE.Mesh, type: string, tekst: string): void {
  const sleutel = ontwerp(body, type);
  let maten = gemeten.get(sleutel);
  if (!maten) gemeten.set(sleutel, (maten = meet(body, type)));
  const plaat = new THREE.Mesh(maten.geo, kentekenMateriaal(tekst));
  plaat.name = 'kenteken';
  plaat.userData.kit = 'kenteken';
  plaat.position.set(0, (eigen(KENTEKEN_PLEK, type) ?? KENTEKEN_PLEK.gt).y, maten.z);
  plaat.rotation.y = Math.PI;
  // A formula car has nowhere to hang one; screens still find it by its name.
  plaat.visible = type !== 'formule';
  body.add(plaat);
}
