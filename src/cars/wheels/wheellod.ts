import * as THREE from 'three';
import { engine } from '../../core/engine';
import type { Vec3 } from '../../core/math';
import { kwaliteit } from '../../core/quality';
import { deelMateriaal } from '../../core/release';
import { BADGES } from '../badges/badges';
import { type DraaiPunt, gedraaid } from '../base/lathe';
import { WIEL_R } from './mounts';

/** From `ver` on a car's wheels are drawn simply, until it comes nearer than `dichtbij` (m). */
const GRENZEN = { ver: 30, dichtbij: 26 };
/** On "laag", which touch devices start with. */
const GRENZEN_LAAG = { ver: 15, dichtbij: 13 };

/** Decals smaller than this go together with the detailed wheels (radius, m). */
const KLEIN = 0.2;

const NAAM = 'wiel van ver';

const RUBBER: Vec3 = [0.012, 0.012, 0.013];

let materiaal: THREE.Material | undefined;

/**
 * A wheel as it looks from afar: dark rubber around a disc in the colour of the rim. One draw; it
 * stays hidden until `wielLod` asks for it.
 */
export function maakWielVer(hw: number, velgR: number, velgKleur: string): THREE.Mesh {
  const r = WIEL_R - 0.03;
  const lijn: DraaiPunt[] = [
    [0.001, -hw + 0.03],
    [r, -hw],
    [WIEL_R, -hw + 0.03],
    [WIEL_R, hw - 0.03],
    [r, hw],
    [velgR, hw],
    [velgR, hw - 0.03],
    [0.001, hw - 0.05],
  ];
  const geo = gedraaid(lijn, 16);
  // Between the spokes it is dark.
  const velg = new THREE.Color(velgKleur).multiplyScalar(0.55).toArray();
  const kleur = new Float32Array(3 * geo.attributes.position.count);
  for (let i = 0; i < geo.attributes.position.count; i++) {
    kleur.set(i % lijn.length >= lijn.length - 2 ? velg : RUBBER, 3 * i);
  }
  geo.setAttribute('color', new THREE.BufferAttribute(kleur, 3));
  materiaal ??= deelMateriaal(
    new THREE.MeshStandardMaterial({
      vertexColors: true,
      roughness: 0.8,
      metalness: 0.1,
      side: THREE.DoubleSide,
    }),
  );
  const mesh = new THREE.Mesh(geo, materiaal);
  mesh.name = NAAM;
  mesh.visible = false;
  return mesh;
}

/** What shows near and far, and which of the two shows now. */
export interface WielLod {
  ver: boolean;
  grenzen: typeof GRENZEN;
  hi: THREE.Object3D[];
  lo: THREE.Object3D[];
}

export interface LodAuto {
  group?: THREE.Object3D;
  wheels?: readonly { pivot: THREE.Object3D; spin: THREE.Object3D }[];
  _lod?: WielLod;
}

function bouwWielLod(auto: LodAuto): WielLod {
  const grenzen = kwaliteit() === 'laag' ? GRENZEN_LAAG : GRENZEN;
  const lod: WielLod = { ver: false, grenzen, hi: [], lo: [] };
  for (const { pivot, spin } of auto.wheels ?? []) {
    const ver = spin.getObjectByName(NAAM);
    if (!ver) continue;
    lod.lo.push(ver);
    for (const o of [...spin.children, ...pivot.children])
      if (o !== ver && o !== spin) lod.hi.push(o);
  }
  for (const o of auto.group?.children[0]?.children ?? []) {
    if (!(o instanceof THREE.Mesh) || !o.visible) continue;
    const geo: THREE.BufferGeometry = o.geometry;
    if (!geo.boundingSphere) geo.computeBoundingSphere();
    if (o.name === BADGES || (geo.boundingSphere?.radius ?? 1) < KLEIN) lod.hi.push(o);
  }
  return lod;
}

/** Per frame and car: detailed wheels near the camera, simple ones far from it. */
export function wielLod(auto: LodAuto): void {
  if (!auto.group || !engine) return;
  auto._lod ??= bouwWielLod(auto);
  const lod = auto._lod;
  if (!lod.lo.length) return;
  const afstand = engine.camera.position.distanceTo(auto.group.position);
  const ver = afstand > (lod.ver ? lod.grenzen.dichtbij : lod.grenzen.ver);
  if (ver === lod.ver) return;
  lod.ver = ver;
  for (const o of lod.hi) o.visible = !ver;
  for (const o of lod.lo) o.visible = ver;
}
