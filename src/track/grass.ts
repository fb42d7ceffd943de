import * as THREE from 'three';
import { chain } from '../core/chain';
import { decorAnim } from '../core/engine';
import { mixc, mulc, type Vec3 } from '../core/math';
import type { MeshInstance } from '../core/mesh';
import { rng } from '../core/noise';
import { GRASS_W, KERB_W, ROAD_HALF } from './circuits';
import { ligtGrind } from './gravel';
import { natuurAan, vlekken } from './groundmaterials';
import { metStukken, WEIDE } from './groundshader';
import { huidigLandschap, terreinKleur } from './landscape';
import type { Bioom, Landscape, Theme, TrackIndex, TrackPath } from './types';

/** From here on everything is land (m from the middle of the road). */
const BUITEN = ROAD_HALF + KERB_W + GRASS_W + 0.4;
/** Nearer than this the grass would hang over the kerb (m). */
const BINNEN = ROAD_HALF + KERB_W + 1.2;
/** Below a road this much higher it is too dark (m). */
const ONDER_BRUG = 3.5;
/** Side of the squares that are drawn and skipped as a whole (m). */
const VAK = 140;

const KAART_B = 256;
const KAART_H = 128;

/** Tufts on a spot, how far they stand from its middle (m) and how large they are. */
const POLLEN = 9;
const SPREIDING = 2.6;
const POL = 0.5;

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

/** Whether grass grows on a spot: not on the road, its kerb or a gravel trap, nor under a bridge. */
export function grasGroeit(
  samples: TrackPath['samples'],
  idx: TrackIndex,
  { x, y, z, d = Infinity }: MeshInstance,
): boolean {
  if (d >= BUITEN) return true;
  const { i } = idx(x, z, 30);
  if (i < 0) return false;
  const s = samples[i];
  if (s.y > y + ONDER_BRUG) return false;
  const kant = (x - s.x) * s.right[0] + (z - s.z) * s.right[2] > 0 ? 1 : -1;
  return d > BINNEN && !ligtGrind(samples, i, kant);
}

/** Wind, the meadow's patches, and no tufts beyond some 200 m. */
const HALM = /* glsl */ `
{
  vec3 plek = instanceMatrix[3].xyz;
  float zwaai = 0.6 * sin(1.7 * uTijd + 0.21 * plek.x + 0.13 * plek.z) +
    0.25 * sin(3.1 * uTijd + 0.37 * plek.z);
  transformed.x += 0.11 * zwaai * 2.6 * position.y * position.y;
  transformed.z += 0.05 * zwaai * position.y;
  transformed *= 1.0 - smoothstep(130.0, 225.0, distance(plek, cameraPosition));
  vColor.rgb = weide(vColor.rgb, 1.0, uVlek, plek.xz);
}
`;

/** Mean colour of the blades in linear light: the tufts are as light as the ground under them. */
function halmKleur({ image }: THREE.DataTexture): Vec3 {
  const data = image.data ?? [];
  const som: Vec3 = [0, 0, 0];
  let n = 0;
  for (let k = 0; k < data.length; k += 4) {
    if (data[k + 3] < 128) continue;
    n++;
    for (let c = 0; c < 3; c++) som[c] += (data[k + c] / 255) ** 2.2;
  }
  return mulc(som, 1 / Math.max(1, n));
}

function grasMateriaal(): THREE.MeshStandardMaterial {
  const map = grasKaart();
  const [r, g, b] = halmKleur(map);
  const mat = new THREE.MeshStandardMaterial({
    map,
    color: new THREE.Color(0.95 / r, 0.95 / g, 0.95 / b),
    alphaTest: 0.42,
    side: THREE.DoubleSide,
    roughness: 0.9,
    metalness: 0,
  });
  const uTijd = { value: 0 };
  decorAnim.push((t) => (uTijd.value = t));
  mat.onBeforeCompile = (s) => {
    Object.assign(s.uniforms, { uTijd, uVlek: { value: vlekken } });
    s.vertexShader = metStukken(s.vertexShader, {
      common: `uniform float uTijd;\nuniform sampler2D uVlek;\n${WEIDE}`,
      begin_vertex: HALM,
    });
    s.fragmentShader = metStukken(s.fragmentShader, {
      // Lit like the ground, whatever side of a blade one sees.
      normal_fragment_maps: 'normal = normalize(vNormal);',
    });
  };
  mat.customProgramCacheKey = () => 'gras';
  return mat;
}

/** Colour of the grass on a spot, that of the ground; null where the ground is bare. */
function kleurVan(
  L: Landscape,
  theme: Theme,
  bioom: Bioom,
  { x, y, z, d = Infinity }: MeshInstance,
): Vec3 | null {
  const c = terreinKleur(L, theme, x, z, y, 0);
  if (bioom === 'mexico') return mixc(c, [0.72, 0.62, 0.32], 0.35);
  if (c[1] > 1.12 * Math.max(c[0], c[2])) return c;
  return d < BUITEN && bioom !== 'stad' ? mixc(theme.grass[0], theme.grass[1], 0.5) : null;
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
    const mat = grasMateriaal();
    const r = rng(plekken.length);
    const pol = new THREE.Object3D();
    const helling = new THREE.Vector3();
    const draai = new THREE.Quaternion();
    const kleur = new THREE.Color();
    const grond = L.meshY;
    for (const vak of vakken.values()) {
      const im = new THREE.InstancedMesh(geo, mat, vak.length * POLLEN);
      let nr = 0;
      for (const p of vak) {
        const c = kleurVan(L, theme, bioom, p);
        if (!c) continue;
        const { x, y, z, d = Infinity, scale = 1, tint = [1, 1, 1] } = p;
        // On the verge they keep off the kerb and the gravel.
        const ruim = d > BUITEN + SPREIDING ? SPREIDING : 0.8;
        const onder = grond?.(x, z) ?? y;
        if (grond && d > BUITEN)
          helling.set(grond(x - 2, z) - grond(x + 2, z), 4, grond(x, z - 2) - grond(x, z + 2));
        else helling.set(0, 1, 0);
        helling.normalize();
        for (let k = 0; k < POLLEN; k++) {
          const a = 2 * Math.PI * r();
          const weg = ruim * Math.sqrt(r());
          const px = x + weg * Math.cos(a);
          const pz = z + weg * Math.sin(a);
          // The verge lies flat; farther out the ground slopes.
          const dy = grond && d > BUITEN ? grond(px, pz) - onder : 0;
          const s = scale * POL * (0.7 + 0.6 * r());
          pol.position.set(px, y + dy - 0.04, pz);
          pol.quaternion
            .setFromUnitVectors(pol.up, helling)
            .multiply(draai.setFromAxisAngle(pol.up, 2 * Math.PI * r()));
          pol.scale.set(s * 1.3, s * (0.75 + 0.5 * r()), s * 1.3);
          pol.updateMatrix();
          im.setMatrixAt(nr, pol.matrix);
          im.setColorAt(nr++, kleur.setRGB(c[0] * tint[0], c[1] * tint[1], c[2] * tint[2]));
        }
      }
      im.count = nr;
      if (nr === 0) continue;
      im.receiveShadow = true;
      im.computeBoundingSphere();
      // Hidden beyond the distance at which the last tufts have shrunk away.
      im.userData.klein = true;
      im.userData.kc = im.boundingSphere?.center;
      groep.add(im);
    }
    return aantal * POLLEN;
  },
);
