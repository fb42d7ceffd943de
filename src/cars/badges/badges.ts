import * as THREE from 'three';
import { canvasTex } from '../../core/canvas';
import type { Vec3 } from '../../core/math';
import { eigen } from '../../core/storage';
import { carTable } from '../../data/cars/list';
import { BADGE_PLEK, merkIdVan, merkVan } from '../base/makes';
import { legBijeen } from '../base/merge';
import { plaatjeGeo } from './badgeplate';
import { decalRaak, hangDecal, maakDecalGeo, ontwerp } from './decal';
import { embleemCanvas } from './emblems';
import { letters } from './enamel';

/** Pixels along the side of an emblem on a car. */
const EMBLEEM_PX = 256;
/** One word on the tail (m). */
const WOORD_B = 0.34;
const WOORD_H = 0.064;
const WOORD_DIEP = 0.25;
const WOORD_OP = { ookNietLak: true, minFacing: 0.25 };
/** How far the words stand from the middle of the tail (m), where it isn't the usual distance. */
const WOORD_X = 0.42;
const WOORD_ANDERS = carTable((car) => car.letteringAt);

const BOVEN: Vec3 = [0, 1, 0];
const NAAR_ACHTER: Vec3 = [0, 0, -1];
const NAAR_VOREN: Vec3 = [0, 0, 1];

/** Name of the mesh that holds them. */
export const BADGES = 'badges';

type Omgeving = THREE.Texture | null;

/** A place on the sheet that holds the drawings of one car: its corner and size (px). */
type Vak = readonly [x: number, y: number, w: number, h: number];
const VEL_B = 512;
const VEL_H = 448;
const EMBLEEM: Vak = [0, 0, EMBLEEM_PX, EMBLEEM_PX];
const MERK: Vak = [0, 256, VEL_B, 96];
const MODEL: Vak = [0, 352, VEL_B, 96];

/** By make and model. */
const vellen = new Map<string, THREE.Texture>();
/** By what they reflect: a texture of reflections belongs to one renderer and one sky. */
const materialen = new WeakMap<object, Map<string, THREE.Material>>();
const NIETS = {};

/** A word in chrome letters. */
function tekenWoord(c: CanvasRenderingContext2D, tekst: string, [x, y, w]: Vak): void {
  c.save();
  c.letterSpacing = '6px';
  c.font = '800 64px "Plus Jakarta Sans", Arial, sans-serif';
  const breed = c.measureText(tekst).width;
  // Long names are squeezed, not cut.
  c.translate(x + w / 2, y);
  c.scale(Math.min(1, (w - 16) / breed), 1);
  const chroom = c.createLinearGradient(0, 26, 0, 74);
  chroom.addColorStop(0, '#ffffff');
  chroom.addColorStop(0.5, '#c3c8d0');
  chroom.addColorStop(0.55, '#9aa0aa');
  chroom.addColorStop(1, '#ffffff');
  letters(c, 512, tekst, chroom, { maat: 64 / 512, x: 0, y: 50 / 512, dik: 0.009 });
  c.restore();
}

/** Glossy metal with a car's emblem and both its words. */
function badgeMateriaal(type: string, env: Omgeving): THREE.Material {
  const merk = merkVan(type);
  const model = eigen(merk.model, type) ?? '';
  const sleutel = `${merk.naam} ${model}`;
  let voorraad = materialen.get(env ?? NIETS);
  if (!voorraad) materialen.set(env ?? NIETS, (voorraad = new Map()));
  let m = voorraad.get(sleutel);
  if (!m) {
    let map = vellen.get(sleutel);
    if (!map) {
      map = canvasTex(VEL_B, VEL_H, (c) => {
        c.drawImage(embleemCanvas(merkIdVan(type), EMBLEEM_PX), 0, 0);
        tekenWoord(c, merk.naam, MERK);
        if (model) tekenWoord(c, model, MODEL);
      });
      map.anisotropy = 8;
      vellen.set(sleutel, map);
    }
    m = new THREE.MeshPhysicalMaterial({
      map,
      transparent: true,
      alphaTest: 0.3,
      roughness: 0.25,
      metalness: 0.25,
      clearcoat: 1,
      clearcoatRoughness: 0.04,
      envMap: env,
      polygonOffset: true,
      polygonOffsetFactor: -3,
    });
    voorraad.set(sleutel, m);
  }
  return m;
}

/** Points a badge at its place on the sheet. */
function opVel(geo: THREE.BufferGeometry, [x, y, w, h]: Vak): THREE.BufferGeometry {
  const { uv } = geo.attributes;
  for (let i = 0; i < uv.count; i++) {
    uv.setXY(i, (x + uv.getX(i) * w) / VEL_B, 1 - (y + (1 - uv.getY(i)) * h) / VEL_H);
  }
  return geo;
}

/** All badges of a body as one surface, by the body's design. */
const stukken = new Map<string, THREE.BufferGeometry | null>();

function maakStukken(body: THREE.Mesh, type: string): THREE.BufferGeometry | null {
  const { voor, achter, maatVoor, maatAchter } = eigen(BADGE_PLEK, type) ?? BADGE_PLEK.gt;
  const lijst: THREE.BufferGeometry[] = [];
  const bij = (geo: THREE.BufferGeometry | null, vak: Vak): void => {
    if (geo) lijst.push(opVel(geo, vak));
  };
  bij(plaatjeGeo(body, [0, voor, 9], NAAR_ACHTER, maatVoor), EMBLEEM);
  if (achter !== undefined) {
    bij(plaatjeGeo(body, [0, achter, -9], NAAR_VOREN, maatAchter), EMBLEEM);
    const anders = eigen(WOORD_ANDERS, type);
    const x = anders?.x ?? WOORD_X;
    const y = anders?.y ?? achter - 0.35 * maatAchter;
    // Seen from behind, the make stands on the left.
    for (const [kant, vak] of [
      [1, MERK],
      [-1, MODEL],
    ] as const) {
      const midden = decalRaak(body, [kant * x, y, -9], NAAR_VOREN, true);
      const geo =
        midden &&
        maakDecalGeo(body, midden, NAAR_VOREN, BOVEN, WOORD_B, WOORD_H, WOORD_DIEP, WOORD_OP);
      bij(geo, vak);
    }
  }
  return lijst.length ? legBijeen(lijst) : null;
}

/** Puts the make's emblem on nose and tail of a body, and the names of make and model below it. */
export function voegBadgesToe(body: THREE.Mesh, type: string, env: Omgeving): void {
  const sleutel = ontwerp(body, type);
  let geo = stukken.get(sleutel);
  if (geo === undefined) stukken.set(sleutel, (geo = maakStukken(body, type)));
  if (geo) hangDecal(body, geo, badgeMateriaal(type, env)).name = BADGES;
}
