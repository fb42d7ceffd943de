/** Small solid parts on a finished body: grille mesh and fuel filler. */
import * as THREE from 'three';
import { canvasTex } from '../core/shapes/canvas';
import { shareMaterial } from '../core/shapes/release';
import { carsThat } from '../data/cars/list';
import { plakDecal } from './badges/decal';
import { CAR_OPTIES, type CarShape } from './carmesh';

/** The materials of the small solid parts on a car. */
export interface DetailMaterials {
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
  filler: THREE.MeshStandardMaterial;
}

/** By what they reflect: they go when nobody reflects that any more. */
const sets = new WeakMap<object, DetailMaterials>();
const WITHOUT_ENV = {};

/** One set for all cars with the same reflections. */
function autoDetailMaterialen(env: THREE.Texture | null): DetailMaterials {
  let set = sets.get(env ?? WITHOUT_ENV);
  if (!set) {
    set = makeMaterials(env);
    for (const m of Object.values(set)) shareMaterial(m);
    sets.set(env ?? WITHOUT_ENV, set);
  }
  return set;
}

let meshTex: THREE.Texture | undefined;
/** Honeycomb of a grille. */
function honeycomb(): THREE.Texture {
  if (meshTex) return meshTex;
  meshTex = canvasTex(64, 64, (ctx) => {
    ctx.fillStyle = '#050608';
    ctx.fillRect(0, 0, 64, 64);
    ctx.strokeStyle = '#2b2f36';
    ctx.lineWidth = 2.2;
    for (let row = 0; row < 6; row++) {
      for (let column = 0; column < 6; column++) {
        const x = column * 12 + (row % 2) * 6;
        const y = row * 10.5 + 4;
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
  meshTex.wrapS = meshTex.wrapT = THREE.RepeatWrapping;
  meshTex.repeat.set(5, 1.4);
  return meshTex;
}

function makeMaterials(envMap: THREE.Texture | null): DetailMaterials {
  const plain = (p: THREE.MeshStandardMaterialParameters) => new THREE.MeshStandardMaterial(p);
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
    chroom: plain({
      color: '#dfe6ee',
      roughness: 0.08,
      metalness: 1,
      envMap,
      envMapIntensity: 1.4,
    }),
    led: plain({ emissive: '#eaf4ff', emissiveIntensity: 2.2, roughness: 0.3 }),
    lensRood: new THREE.MeshPhysicalMaterial({
      color: '#5a0000',
      emissive: '#ff1a1a',
      emissiveIntensity: 1.1,
      roughness: 0.15,
      clearcoat: 1,
      envMap,
    }),
    rood: plain({ color: '#ff2a2a', emissive: '#ff1010', emissiveIntensity: 2.4, roughness: 0.3 }),
    oranje: plain({
      color: '#ffa020',
      emissive: '#ff8a00',
      emissiveIntensity: 1.2,
      roughness: 0.3,
    }),
    grille: plain({ map: honeycomb(), roughness: 0.6, metalness: 0.3 }),
    naad: new THREE.MeshBasicMaterial({
      color: '#050506',
      polygonOffset: true,
      polygonOffsetFactor: -2,
    }),
    rubber: plain({
      color: '#0c0d10',
      roughness: 0.55,
      metalness: 0.1,
      envMap,
      envMapIntensity: 0.6,
    }),
    filler: plain({ map: fuelFiller(), alphaTest: 0.5, roughness: 0.3, metalness: 0.7, envMap }),
  };
}

let fillerTex: THREE.Texture | undefined;
/** A race car's filler: a turned cap in a bolted ring. */
function fuelFiller(): THREE.Texture {
  fillerTex ??= canvasTex(128, 128, (ctx) => {
    const disc = (r: number, colour: string | CanvasGradient, x = 64, y = 64) => {
      ctx.fillStyle = colour;
      ctx.beginPath();
      ctx.arc(x, y, r, 0, 2 * Math.PI);
      ctx.fill();
    };
    const gloss = ctx.createConicGradient(0.6, 64, 64);
    for (let i = 0; i <= 8; i++) gloss.addColorStop(i / 8, i % 2 ? '#7c828b' : '#d9dde3');
    disc(62, '#0b0c0f');
    disc(58, '#9da3ac');
    for (let i = 0; i < 8; i++) {
      const a = (i / 8) * 2 * Math.PI;
      disc(4, '#2b2e34', 64 + 50 * Math.cos(a), 64 + 50 * Math.sin(a));
    }
    disc(41, '#15161a');
    disc(38, gloss);
    ctx.fillStyle = '#2b2e34';
    ctx.fillRect(38, 58, 52, 12);
  });
  return fillerTex;
}

/** Diameter of the cap (m). */
const FILLER_SIZE = 0.13;
/** Cars without a filler in their flank. */
const WITHOUT_FILLER = carsThat((car) => car.fuelFiller === false);

/** Surface of a mesh of loose triangles (m2). */
function surfaceArea(geo: THREE.BufferGeometry): number {
  const { position } = geo.attributes;
  const triangle = new THREE.Triangle();
  let sum = 0;
  for (let i = 0; i < position.count; i += 3) {
    sum += triangle.setFromAttributeAndIndices(position, i, i + 1, i + 2).getArea();
  }
  return sum;
}

/**
 * What the bodies' own designs leave to be added: the fuel cap above the left rear wheel, where the
 * paint has room for all of it.
 */
export function voegAutoDetailToe(
  body: THREE.Mesh,
  shape: CarShape | undefined,
  type: string,
  env: THREE.Texture | null,
): void {
  if (!shape || CAR_OPTIES.coarse || WITHOUT_FILLER.has(type)) return;
  // Where the flank turns into the shoulder.
  const z = shape.z0 + 0.95;
  const y = shape.gordel(z) + 0.05;
  const x = shape.zijX(y - 0.1, z);
  const { filler: material } = autoDetailMaterialen(env);
  const filler = plakDecal(
    body,
    [x + 0.4, y + 0.2, z],
    [-2, -1, 0],
    [0, 1, 0],
    FILLER_SIZE,
    FILLER_SIZE,
    material,
  );
  if (!filler) return;
  if (surfaceArea(filler.geometry) < 0.99 * FILLER_SIZE * FILLER_SIZE) {
    filler.removeFromParent();
    return;
  }
  filler.name = 'autodetail';
  filler.userData.kit = 'detail';
}
