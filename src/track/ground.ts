/** Chooses the material of land and road for a race. */
import * as THREE from 'three';
import { decorAnim, type Engine } from '../core/engine';
import { kwaliteit } from '../core/quality';
import { maakDetailTextuur } from './detailtexture';
import { setGleam } from './gleam';
import { setSnowGround } from './groundmaps';
import { maakGrondMateriaal, maakPbrGrond, patches } from './groundmaterials';
import type { Landscape } from './types';
import { grafiekDetail } from './worlddetail';

/** By the texels of their detail texture; kept for every race. */
const made = new Map<number, THREE.Material>();

function groundMaterial(n: number): THREE.Material {
  const done = made.get(n);
  if (done) return done;
  const detail = maakDetailTextuur(n);
  const options = { vertexColors: true, fog: true, side: THREE.DoubleSide };
  const mat =
    n === 1024
      ? maakPbrGrond({ ...options, roughness: 0.94, metalness: 0 }, detail, 1)
      : maakGrondMateriaal(options, detail);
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
  const mat = q === 'laag' ? e.material : groundMaterial(rich ? 1024 : 512);
  grafiekDetail(e.material, rich ? patches : null);
  if (q === 'laag') return mat;
  const { zee, tijd } = mat.userData;
  if (zee) {
    zee.value = L.zeeNiveau ?? -1e9;
    if (L.zeeNiveau !== null) decorAnim.push((t) => (tijd.value = t));
  }
  return mat;
}
