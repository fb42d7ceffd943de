/** The dense grass beside the road. */
import * as THREE from 'three';
import { chain } from '../../core/base/chain';
import { mixc, mulc, type Vec3 } from '../../core/base/math';
import { rng } from '../../core/base/noise';
import { decorAnim } from '../../core/picture/engine';
import type { MeshInstance } from '../../core/shapes/mesh';
import { GRASS_W, ROAD_EDGE } from '../model/circuits';
import type { Biome, Landscape, Theme, TrackIndex, TrackPath } from '../model/types';
import { isGravel } from './gravel';
import { natuurAan, patches } from './groundmaterials';
import { MEADOW, withPieces } from './groundshader';
import { huidigLandschap, terreinKleur } from './landscape';

/** From here on everything is land (m from the middle of the road). */
const OUTSIDE = ROAD_EDGE + GRASS_W + 0.4;
/** Nearer than this the grass would hang over the kerb (m). */
const INSIDE = ROAD_EDGE + 1.2;
/** Below a road this much higher it is too dark (m). */
const UNDER_BRIDGE = 3.5;
/** Side of the squares that are drawn and skipped as a whole (m). */
const SQUARE = 140;

const CARD_W = 256;
const CARD_H = 128;

/** Tufts on a spot, how far they stand from its middle (m) and how large they are. */
const TUFTS = 9;
const SPREAD = 2.6;
const TUFT_SIZE = 0.5;

let grassCard: THREE.DataTexture | undefined;

/** A tuft of separate blades; the colour runs on outside them, so that no dark edge shows. */
function grasKaart(): THREE.DataTexture {
  if (grassCard) return grassCard;
  const canvas = () => {
    const c = document.createElement('canvas');
    c.width = CARD_W;
    c.height = CARD_H;
    const ctx = c.getContext('2d');
    if (!ctx) throw new Error('no 2D drawing surface');
    return ctx;
  };
  const colour = canvas();
  const shape = canvas();
  colour.fillStyle = 'rgb(120,150,70)';
  colour.fillRect(0, 0, CARD_W, CARD_H);
  shape.fillStyle = '#fff';
  const r = rng(7101);
  for (let k = 0; k < 70; k++) {
    const x = 8 + 240 * r();
    const h = 50 + 74 * r();
    const bend = 34 * (r() - 0.5);
    const w = 1.6 + 2.4 * r();
    const light = 0.6 + 0.4 * r();
    const shade = (...c: number[]) => `rgb(${c.map((v) => Math.round(v * light)).join()})`;
    const gradient = colour.createLinearGradient(0, CARD_H, 0, CARD_H - h);
    gradient.addColorStop(0, shade(80, 105, 45));
    gradient.addColorStop(1, shade(215, 235, 150));
    colour.fillStyle = gradient;
    const middle = CARD_H - 0.6 * h;
    for (const ctx of [colour, shape]) {
      ctx.beginPath();
      ctx.moveTo(x - w, CARD_H);
      ctx.quadraticCurveTo(x + 0.3 * bend, middle, x + bend, CARD_H - h);
      ctx.quadraticCurveTo(x + 0.3 * bend + 0.4 * w, middle, x + w, CARD_H);
      ctx.fill();
    }
  }
  const rgb = colour.getImageData(0, 0, CARD_W, CARD_H).data;
  const alfa = shape.getImageData(0, 0, CARD_W, CARD_H).data;
  const data = new Uint8Array(rgb.length);
  const row = CARD_W * 4;
  for (let y = 0; y < CARD_H; y++) {
    const to = (CARD_H - 1 - y) * row;
    for (let x = 0; x < row; x++) data[to + x] = (x % 4 === 3 ? alfa : rgb)[y * row + x];
  }
  grassCard = new THREE.DataTexture(data, CARD_W, CARD_H);
  grassCard.colorSpace = THREE.SRGBColorSpace;
  grassCard.magFilter = THREE.LinearFilter;
  grassCard.minFilter = THREE.LinearMipmapLinearFilter;
  grassCard.generateMipmaps = true;
  grassCard.anisotropy = 4;
  grassCard.needsUpdate = true;
  return grassCard;
}

/** Three quads that cross; lit like the ground under them. */
function grasGeo(): THREE.BufferGeometry {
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
  const up = p.map((_, k) => (k % 3 === 1 ? 1 : 0));
  geo.setAttribute('normal', new THREE.Float32BufferAttribute(up, 3));
  geo.setIndex(i);
  return geo;
}

/** Whether grass grows on a spot: not on the road, its kerb or a gravel trap, nor under a bridge. */
export function grassGrows(
  samples: TrackPath['samples'],
  idx: TrackIndex,
  { x, y, z, d = Infinity }: MeshInstance,
): boolean {
  if (d >= OUTSIDE) return true;
  const { i } = idx(x, z, 30);
  if (i < 0) return false;
  const s = samples[i];
  if (s.y > y + UNDER_BRIDGE) return false;
  const side = (x - s.x) * s.right[0] + (z - s.z) * s.right[2] > 0 ? 1 : -1;
  return d > INSIDE && !isGravel(samples, i, side);
}

/** Wind, the meadow's patches, and no tufts beyond some 200 m. */
const BLADE_SHADER = /* glsl */ `
{
  vec3 plek = instanceMatrix[3].xyz;
  float zwaai = 0.6 * sin(1.7 * uTime + 0.21 * plek.x + 0.13 * plek.z) +
    0.25 * sin(3.1 * uTime + 0.37 * plek.z);
  transformed.x += 0.11 * zwaai * 2.6 * position.y * position.y;
  transformed.z += 0.05 * zwaai * position.y;
  transformed *= 1.0 - smoothstep(130.0, 225.0, distance(plek, cameraPosition));
  vColor.rgb = weide(vColor.rgb, 1.0, 0.5 * texture2D(uPatch, plek.xz / 71.0).a +
    0.5 * texture2D(uPatch, mat2(0.8, -0.6, 0.6, 0.8) * plek.xz / 193.0).a);
}
`;

/** Mean colour of the blades in linear light: the tufts are as light as the ground under them. */
function bladeColour({ image }: THREE.DataTexture): Vec3 {
  const data = image.data ?? [];
  const sum: Vec3 = [0, 0, 0];
  let n = 0;
  for (let k = 0; k < data.length; k += 4) {
    if (data[k + 3] < 128) continue;
    n++;
    for (let c = 0; c < 3; c++) sum[c] += (data[k + c] / 255) ** 2.2;
  }
  return mulc(sum, 1 / Math.max(1, n));
}

function grassMaterial(): THREE.MeshStandardMaterial {
  const map = grasKaart();
  const [r, g, b] = bladeColour(map);
  const mat = new THREE.MeshStandardMaterial({
    map,
    color: new THREE.Color(0.95 / r, 0.95 / g, 0.95 / b),
    alphaTest: 0.42,
    side: THREE.DoubleSide,
    roughness: 0.9,
    metalness: 0,
  });
  const uTime = { value: 0 };
  decorAnim.push((t) => (uTime.value = t));
  mat.onBeforeCompile = (s) => {
    Object.assign(s.uniforms, { uTime, uPatch: { value: patches } });
    s.vertexShader = withPieces(s.vertexShader, {
      common: `uniform float uTime;\nuniform sampler2D uPatch;\n${MEADOW}`,
      begin_vertex: BLADE_SHADER,
    });
    s.fragmentShader = withPieces(s.fragmentShader, {
      // Lit like the ground, whatever side of a blade one sees.
      normal_fragment_maps: 'normal = normalize(vNormal);',
    });
  };
  mat.customProgramCacheKey = () => 'gras';
  return mat;
}

/** Colour of the grass on a spot, that of the ground; null where the ground is bare. */
function grassColourAt(
  L: Landscape,
  theme: Theme,
  biome: Biome,
  { x, y, z, d = Infinity }: MeshInstance,
): Vec3 | null {
  const c = terreinKleur(L, theme, x, z, y, 0);
  if (biome === 'mexico') return mixc(c, [0.72, 0.62, 0.32], 0.35);
  if (c[1] > 1.12 * Math.max(c[0], c[2])) return c;
  return d < OUTSIDE && biome !== 'stad' ? mixc(theme.grass[0], theme.grass[1], 0.5) : null;
}

/** Tufts that sway in the wind on the spots where grass grows; returns how many there are. */
export const bouwGrasVeld = chain(
  (
    group: THREE.Object3D,
    path: Pick<TrackPath, 'samples'>,
    places: readonly MeshInstance[],
    theme: Theme,
    biome: Biome,
  ): number => {
    const L = huidigLandschap;
    if (!natuurAan() || places.length === 0 || !L) return 0;
    const boxes = new Map<string, MeshInstance[]>();
    let count = 0;
    for (const p of places) {
      if (!grassGrows(path.samples, L.idx, p)) continue;
      const key = `${Math.floor(p.x / SQUARE)},${Math.floor(p.z / SQUARE)}`;
      const cell = boxes.get(key);
      if (cell) cell.push(p);
      else boxes.set(key, [p]);
      count++;
    }
    const geo = grasGeo();
    const mat = grassMaterial();
    const r = rng(places.length);
    const tuft = new THREE.Object3D();
    const slope = new THREE.Vector3();
    const turn = new THREE.Quaternion();
    const colour = new THREE.Color();
    const ground = L.meshY;
    for (const cell of boxes.values()) {
      const im = new THREE.InstancedMesh(geo, mat, cell.length * TUFTS);
      let nr = 0;
      for (const p of cell) {
        const c = grassColourAt(L, theme, biome, p);
        if (!c) continue;
        const { x, y, z, d = Infinity, scale = 1, tint = [1, 1, 1] } = p;
        // On the verge they keep off the kerb and the gravel.
        const ample = d > OUTSIDE + SPREAD ? SPREAD : 0.8;
        const below = ground?.(x, z) ?? y;
        if (ground && d > OUTSIDE)
          slope.set(ground(x - 2, z) - ground(x + 2, z), 4, ground(x, z - 2) - ground(x, z + 2));
        else slope.set(0, 1, 0);
        slope.normalize();
        for (let k = 0; k < TUFTS; k++) {
          const a = 2 * Math.PI * r();
          const away = ample * Math.sqrt(r());
          const px = x + away * Math.cos(a);
          const pz = z + away * Math.sin(a);
          // The verge lies flat; farther out the ground slopes.
          const dy = ground && d > OUTSIDE ? ground(px, pz) - below : 0;
          const s = scale * TUFT_SIZE * (0.7 + 0.6 * r());
          tuft.position.set(px, y + dy - 0.04, pz);
          tuft.quaternion
            .setFromUnitVectors(tuft.up, slope)
            .multiply(turn.setFromAxisAngle(tuft.up, 2 * Math.PI * r()));
          tuft.scale.set(s * 1.3, s * (0.75 + 0.5 * r()), s * 1.3);
          tuft.updateMatrix();
          im.setMatrixAt(nr, tuft.matrix);
          im.setColorAt(nr++, colour.setRGB(c[0] * tint[0], c[1] * tint[1], c[2] * tint[2]));
        }
      }
      im.count = nr;
      if (nr === 0) continue;
      im.receiveShadow = true;
      im.computeBoundingSphere();
      // Hidden beyond the distance at which the last tufts have shrunk away.
      im.userData.klein = true;
      im.userData.kc = im.boundingSphere?.center;
      group.add(im);
    }
    return count * TUFTS;
  },
);
