import * as THREE from 'three';
import { decorAnim, type Engine } from '../core/engine';
import { kwaliteit } from '../core/quality';
import { maakDetailTextuur } from './detailtexture';
import { zetSneeuwGrond } from './groundmaps';
import { maakGrondMateriaal, maakPbrGrond } from './groundmaterials';
import type { Landscape } from './types';

/** By the texels of their detail texture; kept for every race. */
const gemaakt = new Map<number, THREE.MeshStandardMaterial>();

function grondMateriaal(n: number): THREE.MeshStandardMaterial {
  const klaar = gemaakt.get(n);
  if (klaar) return klaar;
  const detail = maakDetailTextuur(n);
  const opties: THREE.MeshStandardMaterialParameters = {
    vertexColors: true,
    fog: true,
    side: THREE.DoubleSide,
    roughness: 0.94,
    metalness: 0,
  };
  const mat = n === 1024 ? maakPbrGrond(opties, detail, 1) : maakGrondMateriaal(opties, detail);
  gemaakt.set(n, mat);
  return mat;
}

/**
 * The material of land and road in a race on this landscape: pictures on "hoog" and "ultra", noise
 * on "middel", plain colours on "laag". Sets its sea and snow and keeps its foam moving.
 */
export function grondVoor(e: Engine, L: Landscape): THREE.Material {
  const q = kwaliteit();
  zetSneeuwGrond(L.bioom === 'ijs');
  if (q === 'laag') return e.material;
  const mat = grondMateriaal(q === 'middel' ? 512 : 1024);
  const { zee, tijd } = mat.userData;
  if (zee) {
    zee.value = L.zeeNiveau ?? -1e9;
    if (L.zeeNiveau !== null) decorAnim.push((t) => (tijd.value = t));
  }
  return mat;
}
