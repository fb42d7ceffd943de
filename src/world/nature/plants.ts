/** Grass, ferns and flowers along the road, made of pictures; they sway in the wind. */
import * as THREE from 'three';
import type { Vec3 } from '../../core/base/math';
import { rng } from '../../core/base/noise';
import { decorDichtheid } from '../../core/base/quality';
import { decorAnim } from '../../core/picture/engine';
import { gfx2Aan } from '../../core/picture/photolayer';
import { canvasTex } from '../../core/shapes/canvas';
import { shareMaterial } from '../../core/shapes/release';
import { grassGrows } from '../../track/land/grass';
import { ROAD_HALF } from '../../track/model/circuits';
import { sampleAt } from '../../track/model/path';
import type { Biome } from '../../track/model/types';
import { onWall } from '../base/surface';
import type { World } from '../base/types';
import { lightBothSidesAlike } from '../models/kit';
import { GFX2_BOMEN, pictureOf } from '../models/library';

interface Sort {
  kind: string;
  /** on the highest density but one */
  count: number;
  /** m */
  height: number;
  /** how far from the verge it grows (m) */
  spread: number;
  /** absent: everywhere */
  in?: readonly Biome[];
}

const SORTS: readonly Sort[] = [
  { kind: 'gras', count: 3200, height: 0.9, spread: 42 },
  { kind: 'gras2', count: 1100, height: 1.05, spread: 42 },
  { kind: 'varen', count: 320, height: 0.75, spread: 42, in: ['bos', 'berg'] },
  { kind: 'bloem', count: 420, height: 0.5, spread: 30, in: ['bos', 'boer', 'kust', 'berg'] },
];

const TRIES = 4;
/** Nothing grows nearer to the middle of a road, nor lower over the sea (m). */
const CLEAR = ROAD_HALF + 2.6;
const SEA_CLEAR = 1.4;
/** Side of the squares that are drawn and hidden as a whole, and how far they are seen (m). */
const SQUARE = 140;
const SIGHT = 90;
/** Mexican grass is dry. */
const DRY: Vec3 = [1.25, 1.08, 0.7];

/** Rows of the one picture that all plants share (px). */
const ROW = 256;
const WIDE = 1024;
/** Empty above each plant: from afar the foot of the row above would be a line over its top (px). */
const GAP = 32;

const HEADS = ['#ffd23f', '#ffffff', '#e05aa0', '#9b6dff', '#ff7b3a', '#ffffff', '#ffd23f'];

/** Two tufts of nine flowers, and the first again: three views, as every plant has. */
function gfx2BloemPlaatje(): HTMLCanvasElement {
  const canvas = document.createElement('canvas');
  canvas.width = 384;
  canvas.height = 128;
  const c = canvas.getContext('2d');
  if (!c) throw new Error('no 2D drawing surface');
  const r = rng(77);
  const disc = (x: number, y: number, radius: number, colour: string) => {
    c.fillStyle = colour;
    c.beginPath();
    c.arc(x, y, radius, 0, 2 * Math.PI);
    c.fill();
  };
  for (let k = 0; k < 18; k++) {
    const x = Math.floor(k / 9) * 128 + 14 + r() * 100;
    const y = 30 + r() * 60;
    c.strokeStyle = '#3f7a2c';
    c.lineWidth = 2.5;
    c.beginPath();
    c.moveTo(x, 128);
    c.quadraticCurveTo(x + (r() - 0.5) * 16, (128 + y) / 2, x + (r() - 0.5) * 10, y);
    c.stroke();
    c.fillStyle = '#4c8f33';
    c.beginPath();
    c.ellipse(x + 5, 90 + r() * 20, 7, 3, 0.6, 0, 2 * Math.PI);
    c.fill();
    const colour = HEADS[Math.floor(r() * HEADS.length)];
    const middle = x + (r() - 0.5) * 8;
    const radius = 6 + r() * 4;
    for (let p = 0; p < 6; p++) {
      const a = (p / 6) * 2 * Math.PI;
      disc(
        middle + Math.cos(a) * radius * 0.7,
        y + Math.sin(a) * radius * 0.7,
        0.55 * radius,
        colour,
      );
    }
    disc(middle, y, 0.35 * radius, '#7a4a10');
  }
  c.drawImage(canvas, 0, 0, 128, 128, 256, 0, 128, 128);
  return canvas;
}

/** The sorts whose pictures are here; flowers are painted by code. */
const present = (): readonly Sort[] =>
  SORTS.filter(({ kind }) => kind === 'bloem' || Object.hasOwn(GFX2_BOMEN, kind));

/** Seconds, for the wind. */
const GFX2_GRAS_T: THREE.IUniform<number> = { value: 0 };

let material: THREE.MeshLambertMaterial | undefined;

/** One material for all plants: their pictures lie below each other in one. */
function gfx2GrasMat(): THREE.MeshLambertMaterial {
  if (material) return material;
  const map = canvasTex(WIDE, ROW * SORTS.length, (c) => {
    for (const { kind } of present()) {
      const picture =
        kind === 'bloem' ? gfx2BloemPlaatje() : pictureOf(GFX2_BOMEN[kind].img)?.image;
      const y = ROW * SORTS.findIndex((s) => s.kind === kind) + GAP;
      if (picture) c.drawImage(picture as CanvasImageSource, 0, y, WIDE, ROW - GAP);
    }
  });
  map.flipY = false;
  material = shareMaterial(
    new THREE.MeshLambertMaterial({
      map,
      alphaTest: 0.3,
      side: THREE.DoubleSide,
      vertexColors: true,
    }),
  );
  lightBothSidesAlike(material);
  const bothSides = material.onBeforeCompile;
  material.onBeforeCompile = (shader, renderer) => {
    bothSides(shader, renderer);
    shader.uniforms.uWind = GFX2_GRAS_T;
    shader.vertexShader = shader.vertexShader
      .replace('#include <common>', '#include <common>\nuniform float uWind;\nattribute vec3 foot;')
      .replace(
        '#include <begin_vertex>',
        /* glsl */ `#include <begin_vertex>
// The foot stays, the tips swing most, and neighbours swing nearly in step.
float sway = 0.6 * sin(1.9 * uWind + 0.21 * foot.x + 0.17 * foot.z)
  + 0.25 * sin(3.3 * uWind + 0.5 * foot.x);
transformed.xz += sway * vec2(0.12, 0.07) * foot.y;`,
      );
  };
  material.customProgramCacheKey = () => 'plants';
  return material;
}

interface Plant {
  x: number;
  y: number;
  z: number;
  scale: number;
  rot: number;
  tint: Vec3;
  sort: Sort;
}

/** Every plant as two upright pictures that cross, all in one mesh. */
function tufts(plants: readonly Plant[]): THREE.BufferGeometry {
  const corners = 8 * plants.length;
  const p = new Float32Array(3 * corners);
  const n = new Float32Array(3 * corners);
  const c = new Float32Array(3 * corners);
  const foot = new Float32Array(3 * corners);
  const uv = new Float32Array(2 * corners);
  const index: number[] = [];
  let v = 0;
  for (const { x, y, z, scale, rot, tint, sort } of plants) {
    const { breed, hoog, maat } = GFX2_BOMEN[sort.kind] ?? { breed: 1, hoog: 1, maat: [1, 1, 1] };
    const size = (sort.height / maat[1]) * scale;
    const row = SORTS.indexOf(sort);
    for (const k of [0, 1]) {
      const a = rot + (k * Math.PI) / 2;
      index.push(v, v + 1, v + 2, v, v + 2, v + 3);
      for (const [u, up] of [
        [0, 0],
        [1, 0],
        [1, 1],
        [0, 1],
      ]) {
        const off = (u - 0.5) * breed * size;
        p.set([x + Math.cos(a) * off, y + up * hoog * size, z - Math.sin(a) * off], 3 * v);
        n[3 * v + 1] = 1;
        c.set(tint, 3 * v);
        foot.set([x, up * hoog * size, z], 3 * v);
        uv.set([(k + u) / 3, (row + 0.99 - (0.99 - GAP / ROW) * up) / SORTS.length], 2 * v);
        v++;
      }
    }
  }
  const geo = new THREE.BufferGeometry();
  geo.setAttribute('position', new THREE.BufferAttribute(p, 3));
  geo.setAttribute('normal', new THREE.BufferAttribute(n, 3));
  geo.setAttribute('color', new THREE.BufferAttribute(c, 3));
  geo.setAttribute('foot', new THREE.BufferAttribute(foot, 3));
  geo.setAttribute('uv', new THREE.BufferAttribute(uv, 2));
  geo.setIndex(index);
  geo.computeBoundingSphere();
  return geo;
}

/** Where plants of all sorts grow along a circuit, by square. */
function sow({ path, def, theme, bioom, L, floor }: World): Map<string, Plant[]> {
  const r = rng(def.id.length * 97 + 13);
  const density = decorDichtheid();
  const squares = new Map<string, Plant[]>();
  for (const sort of present()) {
    if (sort.in && !sort.in.includes(bioom)) continue;
    const wanted = Math.round(sort.count * density);
    for (let attempt = 0, grown = 0; attempt < TRIES * wanted && grown < wanted; attempt++) {
      const s = sampleAt(path, r() * path.totalLength);
      const side = r() < 0.5 ? 1 : -1;
      const off = ROAD_HALF + 3.2 + r() ** 2.2 * sort.spread;
      const x = s.x + s.right[0] * side * off + 3 * (r() - 0.5);
      const z = s.z + s.right[2] * side * off + 3 * (r() - 0.5);
      const { d } = L.idx(x, z, 60);
      if (d < CLEAR) continue;
      const y = floor(x, z);
      if (L.zeeNiveau !== null && y < L.zeeNiveau + SEA_CLEAR) continue;
      if (!grassGrows(path.samples, L.idx, { x, y, z, d }) || onWall(floor, x, z)) continue;
      const tint: Vec3 =
        bioom === 'mexico' ? DRY : [0.9 + r() * 0.2, 0.92 + r() * 0.16, 0.85 + r() * 0.2];
      const [red, green, blue] =
        theme.region?.plants?.[sort.kind] ?? (sort.kind === 'bloem' ? [1, 1, 1] : [1.1, 1.15, 1]);
      const light: Vec3 = [tint[0] * red, tint[1] * green, tint[2] * blue];
      const plant = {
        ...{ x, y: y - 0.05, z, sort, tint: light },
        scale: 0.75 + r() * 0.6,
        rot: r() * 6.283,
      };
      const name = `${Math.floor(x / SQUARE)},${Math.floor(z / SQUARE)}`;
      const square = squares.get(name);
      if (square) square.push(plant);
      else squares.set(name, [plant]);
      grown++;
    }
  }
  return squares;
}

/** Draws the plants of a circuit. */
export function gfx2Planten(w: World): void {
  if (w.bioom === 'stad' || !gfx2Aan() || !Object.hasOwn(GFX2_BOMEN, 'gras')) return;
  for (const plants of sow(w).values()) {
    const o = new THREE.Mesh(tufts(plants), gfx2GrasMat());
    o.userData.brok = true;
    o.userData.zicht = SIGHT;
    w.groep.add(o);
  }
  decorAnim.push(function wind(t) {
    GFX2_GRAS_T.value = t;
  });
}
