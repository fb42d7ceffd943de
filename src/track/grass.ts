import * as THREE from 'three';
import { chain } from '../core/chain';
import { decorAnim } from '../core/engine';
import { mixc, mulc, type Vec3 } from '../core/math';
import type { MeshInstance } from '../core/mesh';
import { rng } from '../core/noise';
import { GRASS_W, KERB_W, ROAD_HALF } from './circuits';
import { ligtGrind } from './gravel';
import { natuurAan } from './groundmaterials';
import { metStukken } from './groundshader';
import { huidigLandschap } from './landscape';
import type { Bioom, Theme, TrackIndex, TrackPath } from './types';

/** From here on everything is land (m from the middle of the road). */
const BUITEN = ROAD_HALF + KERB_W + GRASS_W + 0.4;
/** Nearer than this the grass would hang over the kerb (m). */
const BINNEN = ROAD_HALF + KERB_W + 1.2;
/** Side of the squares that are drawn and skipped as a whole (m). */
const VAK = 140;

const KAART_B = 256;
const KAART_H = 128;

let kaart: THREE.DataTexture | undefined;

/** A tuft of separate blades; the colour runs on outside them, so that no dark edge shows. */
export function grasKaart(): THREE.DataTexture {
  if (kaart) return kaart;
  const doek = () => {
    const c = document.createElement('canvas');
    c.width = KAART_B;
    c.height = KAART_H;
    const ctx = c.getContext('2d');
    if (!ctx) throw new Error('no 2D drawing surface');
    return ctx;
  };
  const kleur = doek();
  const vorm = doek();
  kleur.fillStyle = 'rgb(120,150,70)';
  kleur.fillRect(0, 0, KAART_B, KAART_H);
  vorm.fillStyle = '#fff';
  const r = rng(7101);
  for (let k = 0; k < 70; k++) {
    const x = 8 + 240 * r();
    const h = 50 + 74 * r();
    const buig = 34 * (r() - 0.5);
    const w = 1.6 + 2.4 * r();
    const licht = 0.6 + 0.4 * r();
    const toon = (...c: number[]) => `rgb(${c.map((v) => Math.round(v * licht)).join()})`;
    const verloop = kleur.createLinearGradient(0, KAART_H, 0, KAART_H - h);
    verloop.addColorStop(0, toon(80, 105, 45));
    verloop.addColorStop(1, toon(215, 235, 150));
    kleur.fillStyle = verloop;
    const midden = KAART_H - 0.6 * h;
    for (const ctx of [kleur, vorm]) {
      ctx.beginPath();
      ctx.moveTo(x - w, KAART_H);
      ctx.quadraticCurveTo(x + 0.3 * buig, midden, x + buig, KAART_H - h);
      ctx.quadraticCurveTo(x + 0.3 * buig + 0.4 * w, midden, x + w, KAART_H);
      ctx.fill();
    }
  }
  const rgb = kleur.getImageData(0, 0, KAART_B, KAART_H).data;
  const alfa = vorm.getImageData(0, 0, KAART_B, KAART_H).data;
  const data = new Uint8Array(rgb.length);
  const rij = KAART_B * 4;
  for (let y = 0; y < KAART_H; y++) {
    const naar = (KAART_H - 1 - y) * rij;
    for (let x = 0; x < rij; x++) data[naar + x] = (x % 4 === 3 ? alfa : rgb)[y * rij + x];
  }
  kaart = new THREE.DataTexture(data, KAART_B, KAART_H);
  kaart.colorSpace = THREE.SRGBColorSpace;
  kaart.magFilter = THREE.LinearFilter;
  kaart.minFilter = THREE.LinearMipmapLinearFilter;
  kaart.generateMipmaps = true;
  kaart.anisotropy = 4;
  kaart.needsUpdate = true;
  return kaart;
}

/** Three quads that cross; lit like the ground under them. */
export function grasGeo(): THREE.BufferGeometry {
  const p: number[] = [];
  const uv: number[] = [];
  const i: number[] = [];
  for (const a of [0, Math.PI / 3, (2 * Math.PI) / 3]) {
    const s = p.length / 3;
    const x = 0.5 * Math.cos(a);
    const z = 0.5 * Math.sin(a);
    p.push(-x, 0, -z, x, 0, z, x, 0.62, z, -x, 0.62, -z);
    uv.push(0, 0, 1, 0, 1, 1, 0, 1);
    i.push(s, s + 1, s + 2, s, s + 2, s + 3);
  }
  const geo = new THREE.BufferGeometry();
  geo.setAttribute('position', new THREE.Float32BufferAttribute(p, 3));
  geo.setAttribute('uv', new THREE.Float32BufferAttribute(uv, 2));
  const omhoog = p.map((_, k) => (k % 3 === 1 ? 1 : 0));
  geo.setAttribute('normal', new THREE.Float32BufferAttribute(omhoog, 3));
  geo.setIndex(i);
  return geo;
}

/** Whether grass grows on a spot: not on the road, its kerb or a gravel trap. */
export function grasGroeit(
  samples: TrackPath['samples'],
  idx: TrackIndex,
  { x, z, d = Infinity }: MeshInstance,
): boolean {
  if (d >= BUITEN) return true;
  const { i } = idx(x, z, 30);
  if (i < 0) return false;
  const s = samples[i];
  const kant = (x - s.x) * s.right[0] + (z - s.z) * s.right[2] > 0 ? 1 : -1;
  return d > BINNEN && !ligtGrind(samples, i, kant);
}

const WIND = /* glsl */ `
{
  vec3 plek = instanceMatrix[3].xyz;
  float zwaai = 0.6 * sin(1.7 * uTijd + 0.21 * plek.x + 0.13 * plek.z) +
    0.25 * sin(3.1 * uTijd + 0.37 * plek.z);
  transformed.x += 0.11 * zwaai * 2.6 * position.y * position.y;
  transformed.z += 0.05 * zwaai * position.y;
}
`;

function grasMateriaal(theme: Theme, bioom: Bioom): THREE.MeshStandardMaterial {
  const [naar, deel]: [Vec3, number] =
    bioom === 'mexico' ? [[0.72, 0.62, 0.32], 0.35] : [[0.5, 0.7, 0.28], 0.2];
  const mat = new THREE.MeshStandardMaterial({
    map: grasKaart(),
    color: new THREE.Color(...mulc(mixc(theme.grass[0], naar, deel), 1.25)),
    alphaTest: 0.42,
    side: THREE.DoubleSide,
    roughness: 0.9,
    metalness: 0,
  });
  const uTijd = { value: 0 };
  decorAnim.push((t) => (uTijd.value = t));
  mat.onBeforeCompile = (s) => {
    s.uniforms.uTijd = uTijd;
    s.vertexShader = metStukken(s.vertexShader, {
      common: 'uniform float uTijd;',
      begin_vertex: WIND,
    });
    s.fragmentShader = metStukken(s.fragmentShader, {
      normal_fragment_maps: 'normal = normalize((viewMatrix * vec4(0.0, 1.0, 0.0, 0.0)).xyz);',
    });
  };
  mat.customProgramCacheKey = () => 'gras';
  return mat;
}

/** Tufts that sway in the wind on the spots where grass grows; returns how many there are. */
export const bouwGrasVeld = chain(
  (
    groep: THREE.Object3D,
    path: Pick<TrackPath, 'samples'>,
    plekken: readonly MeshInstance[],
    theme: Theme,
    bioom: Bioom,
  ): number => {
    const L = huidigLandschap;
    if (!natuurAan() || plekken.length === 0 || !L) return 0;
    const vakken = new Map<string, MeshInstance[]>();
    let aantal = 0;
    for (const p of plekken) {
      if (!grasGroeit(path.samples, L.idx, p)) continue;
      const sleutel = `${Math.floor(p.x / VAK)},${Math.floor(p.z / VAK)}`;
      const vak = vakken.get(sleutel);
      if (vak) vak.push(p);
      else vakken.set(sleutel, [p]);
      aantal++;
    }
    const geo = grasGeo();
    const mat = grasMateriaal(theme, bioom);
    const pol = new THREE.Object3D();
    const tint = new THREE.Color();
    for (const vak of vakken.values()) {
      const im = new THREE.InstancedMesh(geo, mat, vak.length);
      vak.forEach(({ x, y, z, rot = 0, scale = 1, tint: [r, g, b] = [1, 1, 1] }, k) => {
        pol.position.set(x, y - 0.04, z);
        pol.rotation.y = rot;
        pol.scale.set(scale, scale * (0.75 + 0.5 * (rot - Math.floor(rot))), scale);
        pol.updateMatrix();
        im.setMatrixAt(k, pol.matrix);
        im.setColorAt(k, tint.setRGB(r, 1.02 * g, 0.9 * b));
      });
      im.receiveShadow = true;
      im.computeBoundingSphere();
      im.userData.brok = true;
      groep.add(im);
    }
    return aantal;
  },
);
