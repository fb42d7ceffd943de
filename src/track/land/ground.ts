/** Chooses the material of land and road for a race. */
import * as THREE from 'three';
import { kwaliteit } from '../../core/base/quality';
import { decorAnim, type Engine } from '../../core/picture/engine';
import type { Landscape } from '../model/types';
import { maakDetailTextuur } from './detailtexture';
import { setGleam } from './gleam';
import { setSnowGround } from './groundmaps';
import {
  GROUND_PARTS,
  type GroundPart,
  maakGrondMateriaal,
  maakPbrGrond,
  patches,
} from './groundmaterials';
import { grafiekDetail } from './worlddetail';

/** By the texels of their detail texture; kept for every race. */
const made = new Map<number, THREE.Material>();
let bareLand: THREE.Material | undefined;

const LOOK = { vertexColors: true, fog: true, side: THREE.DoubleSide };
const FINE = { ...LOOK, roughness: 0.94, metalness: 0 };
const FINE_TEXELS = 1024;
const PLAIN_TEXELS = 512;

function groundMaterial(n: number): THREE.Material {
  const done = made.get(n);
  if (done) return done;
  const detail = maakDetailTextuur(n);
  const fine = n === FINE_TEXELS;
  const mat = fine ? maakPbrGrond(FINE, detail, 1) : maakGrondMateriaal(LOOK, detail);
  if (!fine) bareLand = maakGrondMateriaal(LOOK, detail, 1, false);
  made.set(n, mat);
  return mat;
}

/**
 * The material of land and road in a race on this landscape: pictures on "hoog" and "ultra", noise
 * on "middel", plain colours on "laag". Sets its sea and snow and keeps its foam moving.
 */
export function groundFor(e: Engine, L: Landscape): THREE.Material {
  const q = kwaliteit();
  setSnowGround(L.bioom === 'ijs');
  setGleam(e);
  const rich = q === 'hoog' || q === 'ultra';
  const mat = q === 'laag' ? e.material : groundMaterial(rich ? FINE_TEXELS : PLAIN_TEXELS);
  grafiekDetail(e.material, rich ? patches : null);
  if (q === 'laag') return mat;
  const { zee, tijd } = mat.userData;
  if (zee) {
    zee.value = L.zeeNiveau ?? -1e9;
    if (L.zeeNiveau !== null) decorAnim.push((t) => (tijd.value = t));
  }
  return mat;
}

/** The same ground for land without a road on it. */
export const soilWithoutRoad = (soil: THREE.Material): THREE.Material =>
  soil === made.get(PLAIN_TEXELS) && bareLand ? bareLand : soil;

/** A part of the ground that takes a smaller share of a piece isn't drawn there. */
const LEAST = 0.01;
/** Grey up to this strength of colour is asphalt; what leans by more than this is rock. */
const GREY = 0.28;
const STEEP = 0.39;
/** The sea washes over what lies lower above it (m). */
const WASHED = 4;

/** What a piece of ground has of all that the fine ground can show. */
function partsIn(geo: THREE.BufferGeometry, sea: number | null): GroundPart[] {
  const { position, normal, color } = geo.attributes;
  const count = { ASPHALT: 0, ROCK: 0, SHORE: 0 };
  for (let k = 0; k < position.count; k++) {
    const most = Math.max(color.getX(k), color.getY(k), color.getZ(k));
    const least = Math.min(color.getX(k), color.getY(k), color.getZ(k));
    if (most < 0.72 && most - least < GREY * most) count.ASPHALT++;
    if (1 - Math.abs(normal.getY(k)) > STEEP) count.ROCK++;
    if (sea !== null && Math.abs(position.getY(k) - sea) < WASHED) count.SHORE++;
  }
  return GROUND_PARTS.filter((name) => count[name] > LEAST * position.count);
}

/** By what they have. */
const pieces = new Map<string, THREE.Material>();

/** The same ground for one piece of it, without the work for what isn't there. */
export function groundFit(
  soil: THREE.Material,
  geo: THREE.BufferGeometry,
  sea: number | null,
): THREE.Material {
  if (soil !== made.get(FINE_TEXELS)) return soil;
  const parts = partsIn(geo, sea);
  let mat = pieces.get(parts.join());
  if (!mat) pieces.set(parts.join(), (mat = maakPbrGrond(FINE, null, 1, parts)));
  return mat;
}
