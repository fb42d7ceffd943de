/** The emblem and the lettering on a car's nose and tail. */
import * as THREE from 'three';
import type { Vec3 } from '../../core/base/math';
import { ownValue } from '../../core/base/storage';
import { canvasTex } from '../../core/shapes/canvas';
import { carTable } from '../../data/cars/list';
import { BADGE_PLEK, makeIdOf, merkVan } from '../base/makes';
import { mergeGeometries } from '../base/merge';
import { badgePlateGeometry } from './badgeplate';
import { decalRaak, designKey, hangDecal, maakDecalGeo } from './decal';
import { embleemCanvas } from './emblems';
import { raisedLetters } from './enamel';

/** Pixels along the side of an emblem on a car. */
const EMBLEM_PX = 256;
/** One word on the tail (m). */
const WORD_W = 0.34;
const WORD_H = 0.064;
const WORD_DEPTH = 0.25;
const WORD_ON = { ookNietLak: true, minFacing: 0.25 };
/** How far the words stand from the middle of the tail (m), where it isn't the usual distance. */
const WORD_X = 0.42;
const WORD_ELSEWHERE = carTable((car) => car.letteringAt);

const UP: Vec3 = [0, 1, 0];
const BACKWARD: Vec3 = [0, 0, -1];
const FORWARD: Vec3 = [0, 0, 1];

/** Name of the mesh that holds them. */
export const BADGES = 'badges';

type Surroundings = THREE.Texture | null;

/** A place on the sheet that holds the drawings of one car: its corner and size (px). */
type SheetCell = readonly [x: number, y: number, w: number, h: number];
const SHEET_W = 512;
const SHEET_H = 448;
const EMBLEM_CELL: SheetCell = [0, 0, EMBLEM_PX, EMBLEM_PX];
const MERK: SheetCell = [0, 256, SHEET_W, 96];
const MODEL_CELL: SheetCell = [0, 352, SHEET_W, 96];

/** By make and model. */
const sheets = new Map<string, THREE.Texture>();
/** By what they reflect: a texture of reflections belongs to one renderer and one sky. */
const materials = new WeakMap<object, Map<string, THREE.Material>>();
const NOTHING = {};

/** A word in chrome letters. */
function drawWord(c: CanvasRenderingContext2D, text: string, [x, y, w]: SheetCell): void {
  c.save();
  c.letterSpacing = '6px';
  c.font = '800 64px "Plus Jakarta Sans", Arial, sans-serif';
  const width = c.measureText(text).width;
  // Long names are squeezed, not cut.
  c.translate(x + w / 2, y);
  c.scale(Math.min(1, (w - 16) / width), 1);
  const chroom = c.createLinearGradient(0, 26, 0, 74);
  chroom.addColorStop(0, '#ffffff');
  chroom.addColorStop(0.5, '#c3c8d0');
  chroom.addColorStop(0.55, '#9aa0aa');
  chroom.addColorStop(1, '#ffffff');
  raisedLetters(c, 512, text, chroom, { maat: 64 / 512, x: 0, y: 50 / 512, dik: 0.009 });
  c.restore();
}

/** Glossy metal with a car's emblem and both its words. */
function badgeMateriaal(type: string, env: Surroundings): THREE.Material {
  const brand = merkVan(type);
  const model = ownValue(brand.model, type) ?? '';
  const key = `${brand.naam} ${model}`;
  let supply = materials.get(env ?? NOTHING);
  if (!supply) materials.set(env ?? NOTHING, (supply = new Map()));
  let m = supply.get(key);
  if (!m) {
    let map = sheets.get(key);
    if (!map) {
      map = canvasTex(SHEET_W, SHEET_H, (c) => {
        c.drawImage(embleemCanvas(makeIdOf(type), EMBLEM_PX), 0, 0);
        drawWord(c, brand.naam, MERK);
        if (model) drawWord(c, model, MODEL_CELL);
      });
      map.anisotropy = 8;
      sheets.set(key, map);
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
    supply.set(key, m);
  }
  return m;
}

/** Points a badge at its place on the sheet. */
function ontoSheet(geo: THREE.BufferGeometry, [x, y, w, h]: SheetCell): THREE.BufferGeometry {
  const { uv } = geo.attributes;
  for (let i = 0; i < uv.count; i++) {
    uv.setXY(i, (x + uv.getX(i) * w) / SHEET_W, 1 - (y + (1 - uv.getY(i)) * h) / SHEET_H);
  }
  return geo;
}

/** All badges of a body as one surface, by the body's design. */
const badgePieces = new Map<string, THREE.BufferGeometry | null>();

function makeBadges(body: THREE.Mesh, type: string): THREE.BufferGeometry | null {
  const { voor, achter, frontSize, rearSize } = ownValue(BADGE_PLEK, type) ?? BADGE_PLEK.gt;
  const list: THREE.BufferGeometry[] = [];
  const near = (geo: THREE.BufferGeometry | null, cell: SheetCell): void => {
    if (geo) list.push(ontoSheet(geo, cell));
  };
  near(badgePlateGeometry(body, [0, voor, 9], BACKWARD, frontSize), EMBLEM_CELL);
  if (achter !== undefined) {
    near(badgePlateGeometry(body, [0, achter, -9], FORWARD, rearSize), EMBLEM_CELL);
    const fallback = ownValue(WORD_ELSEWHERE, type);
    const x = fallback?.x ?? WORD_X;
    const y = fallback?.y ?? achter - 0.35 * rearSize;
    // Seen from behind, the make stands on the left.
    for (const [side, cell] of [
      [1, MERK],
      [-1, MODEL_CELL],
    ] as const) {
      const middle = decalRaak(body, [side * x, y, -9], FORWARD, true);
      const geo =
        middle && maakDecalGeo(body, middle, FORWARD, UP, WORD_W, WORD_H, WORD_DEPTH, WORD_ON);
      near(geo, cell);
    }
  }
  return list.length ? mergeGeometries(list) : null;
}

/** Puts the make's emblem on nose and tail of a body, and the names of make and model below it. */
export function voegBadgesToe(body: THREE.Mesh, type: string, env: Surroundings): void {
  const key = designKey(body, type);
  let geo = badgePieces.get(key);
  if (geo === undefined) badgePieces.set(key, (geo = makeBadges(body, type)));
  if (geo) hangDecal(body, geo, badgeMateriaal(type, env)).name = BADGES;
}
