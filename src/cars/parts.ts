import * as THREE from 'three';
import { canvasTex } from '../core/canvas';
import { deelMateriaal } from '../core/release';
import { carsThat } from '../data/cars/list';
import { plakDecal } from './badges/decal';
import { CAR_OPTIES, type CarShape } from './carmesh';

/** The materials of the small solid parts on a car. */
export interface DetailMaterialen {
  /** housings of lamps and mirrors, handles */
  huis: THREE.MeshPhysicalMaterial;
  chroom: THREE.MeshStandardMaterial;
  /** running lights */
  led: THREE.MeshStandardMaterial;
  /** lens of a rear light, and the lit strips in it */
  lensRood: THREE.MeshPhysicalMaterial;
  rood: THREE.MeshStandardMaterial;
  /** indicators */
  oranje: THREE.MeshStandardMaterial;
  grille: THREE.MeshStandardMaterial;
  /** seams in the bodywork */
  naad: THREE.MeshBasicMaterial;
  rubber: THREE.MeshStandardMaterial;
  /** the drawing of a fuel cap */
  dop: THREE.MeshStandardMaterial;
}

/** By what they reflect: they go when nobody reflects that any more. */
const sets = new WeakMap<object, DetailMaterialen>();
const ZONDER = {};

/** One set for all cars with the same reflections. */
export function autoDetailMaterialen(env: THREE.Texture | null): DetailMaterialen {
  let set = sets.get(env ?? ZONDER);
  if (!set) {
    set = maakMaterialen(env);
    for (const m of Object.values(set)) deelMateriaal(m);
    sets.set(env ?? ZONDER, set);
  }
  return set;
}

let raatTex: THREE.Texture | undefined;
/** Honeycomb of a grille. */
function raat(): THREE.Texture {
  if (raatTex) return raatTex;
  raatTex = canvasTex(64, 64, (ctx) => {
    ctx.fillStyle = '#050608';
    ctx.fillRect(0, 0, 64, 64);
    ctx.strokeStyle = '#2b2f36';
    ctx.lineWidth = 2.2;
    for (let rij = 0; rij < 6; rij++) {
      for (let kolom = 0; kolom < 6; kolom++) {
        const x = kolom * 12 + (rij % 2) * 6;
        const y = rij * 10.5 + 4;
        ctx.beginPath();
        for (let h = 0; h < 6; h++) {
          const a = 0.52 + (h / 6) * 2 * Math.PI;
          ctx.lineTo(x + 5.2 * Math.cos(a), y + 5.2 * Math.sin(a));
        }
        ctx.closePath();
        ctx.stroke();
      }
    }
  });
  raatTex.wrapS = raatTex.wrapT = THREE.RepeatWrapping;
  raatTex.repeat.set(5, 1.4);
  return raatTex;
}

function maakMaterialen(envMap: THREE.Texture | null): DetailMaterialen {
  const gewoon = (p: THREE.MeshStandardMaterialParameters) => new THREE.MeshStandardMaterial(p);
  return {
    huis: new THREE.MeshPhysicalMaterial({
      color: '#07080a',
      roughness: 0.18,
      metalness: 0.4,
      clearcoat: 1,
      clearcoatRoughness: 0.05,
      envMap,
      envMapIntensity: 1.2,
    }),
    chroom: gewoon({
      color: '#dfe6ee',
      roughness: 0.08,
      metalness: 1,
      envMap,
      envMapIntensity: 1.4,
    }),
    led: gewoon({ emissive: '#eaf4ff', emissiveIntensity: 2.2, roughness: 0.3 }),
    lensRood: new THREE.MeshPhysicalMaterial({
      color: '#5a0000',
      emissive: '#ff1a1a',
      emissiveIntensity: 1.1,
      roughness: 0.15,
      clearcoat: 1,
      envMap,
    }),
    rood: gewoon({ color: '#ff2a2a', emissive: '#ff1010', emissiveIntensity: 2.4, roughness: 0.3 }),
    oranje: gewoon({
      color: '#ffa020',
      emissive: '#ff8a00',
      emissiveIntensity: 1.2,
      roughness: 0.3,
    }),
    grille: gewoon({ map: raat(), roughness: 0.6, metalness: 0.3 }),
    naad: new THREE.MeshBasicMaterial({
      color: '#050506',
      polygonOffset: true,
      polygonOffsetFactor: -2,
    }),
    rubber: gewoon({
      color: '#0c0d10',
      roughness: 0.55,
      metalness: 0.1,
      envMap,
      envMapIntensity: 0.6,
    }),
    dop: gewoon({ map: tankdop(), alphaTest: 0.5, roughness: 0.3, metalness: 0.7, envMap }),
  };
}

let dopTex: THREE.Texture | undefined;
/** A race car's filler: a turned cap in a bolted ring. */
function tankdop(): THREE.Texture {
  dopTex ??= canvasTex(128, 128, (ctx) => {
    const schijf = (r: number, kleur: string | CanvasGradient, x = 64, y = 64) => {
      ctx.fillStyle = kleur;
      ctx.beginPath();
      ctx.arc(x, y, r, 0, 2 * Math.PI);
      ctx.fill();
    };
    const glans = ctx.createConicGradient(0.6, 64, 64);
    for (let i = 0; i <= 8; i++) glans.addColorStop(i / 8, i % 2 ? '#7c828b' : '#d9dde3');
    schijf(62, '#0b0c0f');
    schijf(58, '#9da3ac');
    for (let i = 0; i < 8; i++) {
      const a = (i / 8) * 2 * Math.PI;
      schijf(4, '#2b2e34', 64 + 50 * Math.cos(a), 64 + 50 * Math.sin(a));
    }
    schijf(41, '#15161a');
    schijf(38, glans);
    ctx.fillStyle = '#2b2e34';
    ctx.fillRect(38, 58, 52, 12);
  });
  return dopTex;
}

/** Diameter of the cap (m). */
const DOP = 0.13;
/** Cars without a filler in their flank. */
const ZONDER_DOP = carsThat((car) => car.fuelFiller === false);

/** Surface of a mesh of loose triangles (m2). */
function oppervlak(geo: THREE.BufferGeometry): number {
  const { position } = geo.attributes;
  const driehoek = new THREE.Triangle();
  let som = 0;
  for (let i = 0; i < position.count; i += 3) {
    som += driehoek.setFromAttributeAndIndices(position, i, i + 1, i + 2).getArea();
  }
  return som;
}

/**
 * What the bodies' own designs leave to be added: the fuel cap above the left rear wheel, where the
 * paint has room for all of it.
 */
export function voegAutoDetailToe(
  body: THREE.Mesh,
  vorm: CarShape | undefined,
  type: string,
  env: THREE.Texture | null,
): void {
  if (!vorm || CAR_OPTIES.grof || ZONDER_DOP.has(type)) return;
  // Where the flank turns into the shoulder.
  const z = vorm.z0 + 0.95;
  const y = vorm.gordel(z) + 0.05;
  const x = vorm.zijX(y - 0.1, z);
  const { dop: materiaal } = autoDetailMaterialen(env);
  const dop = plakDecal(body, [x + 0.4, y + 0.2, z], [-2, -1, 0], [0, 1, 0], DOP, DOP, materiaal);
  if (!dop) return;
  if (oppervlak(dop.geometry) < 0.99 * DOP * DOP) {
    dop.removeFromParent();
    return;
  }
  dop.name = 'autodetail';
  dop.userData.kit = 'detail';
}
