/** Neon signs and the light of shops in a street by night. */

import * as THREE from 'three';
import { mulc, type Vec3 } from '../../core/base/math';
import { hash2 } from '../../core/base/noise';
import { canvasTex } from '../../core/shapes/canvas';
import { instances } from '../../core/shapes/geometry';
import type { MeshInstance } from '../../core/shapes/mesh';
import { screenColour } from '../base/shapes';
import type { World } from '../base/types';
import { lichtVlekMat } from '../trackside/props';
import { HOUSE_DEEP, HOUSE_WIDE } from './townhouses';

/** Signs that stand out from the fronts, their letters one below the other. */
const SIGN_WORDS = ['HOTEL', 'BAR', 'JAZZ', 'CLUB', 'TAXI'];
const TUBE_COLOURS = ['#ff3b6b', '#31d7ff', '#ffb02e', '#7dff6a', '#c66bff'].map(screenColour);
/** Height of a letter, width of a sign, and its foot above the pavement (m). */
const LETTER = 1.35;
const WIDTH = 1.7;
const FOOT = 4.6;
/** Corners of a picture. */
const CORNERS = [
  [0, 0],
  [1, 0],
  [1, 1],
  [0, 1],
] as const;
/** How far the light of a shop reaches over the ground (m). */
const SHINE_REACH = 7.4;
/** Share of the houses that have one. */
const SIGN_SHARE = 0.55;

type House = MeshInstance & { nr: number };

/** The sign at a house, if it has one. */
function signOf(nr: number): { word: string; colour: Vec3 } | null {
  if (hash2(nr, 1, 21) >= SIGN_SHARE) return null;
  return {
    word: SIGN_WORDS[Math.floor(hash2(nr, 2, 21) * SIGN_WORDS.length)],
    colour: TUBE_COLOURS[Math.floor(hash2(nr, 3, 21) * TUBE_COLOURS.length)],
  };
}

function signPicture(word: string): THREE.Texture {
  const px = 96;
  return canvasTex(128, px * word.length + 32, (ctx, w, h) => {
    ctx.fillStyle = '#000';
    ctx.fillRect(0, 0, w, h);
    ctx.textAlign = 'center';
    ctx.textBaseline = 'middle';
    ctx.font = '700 84px "Plus Jakarta Sans", Arial, sans-serif';
    ctx.lineWidth = 5;
    ctx.strokeStyle = ctx.fillStyle = ctx.shadowColor = '#fff';
    for (const waas of [26, 10]) {
      ctx.shadowBlur = waas;
      ctx.strokeRect(10, 10, w - 20, h - 20);
      [...word].forEach((letter, k) => {
        ctx.fillText(letter, w / 2, 20 + px * (k + 0.5));
      });
    }
  });
}

/** Both faces of a sign, so that its word reads from either side. */
function signFaces(height: number): THREE.BufferGeometry {
  const g = new THREE.BufferGeometry();
  const x = HOUSE_WIDE / 2 - 0.5;
  const wall = -HOUSE_DEEP / 2 - 0.15;
  const p: number[] = [];
  const uv: number[] = [];
  for (const [z0, z1, side] of [
    [wall, wall - WIDTH, 1],
    [wall - WIDTH, wall, -1],
  ]) {
    for (const [u, v] of CORNERS) {
      p.push(x + 0.03 * side, FOOT + v * height, z0 + (z1 - z0) * u);
      uv.push(u, v);
    }
  }
  g.setAttribute('position', new THREE.Float32BufferAttribute(p, 3));
  g.setAttribute('uv', new THREE.Float32BufferAttribute(uv, 2));
  g.setIndex([0, 1, 2, 0, 2, 3, 4, 5, 6, 4, 6, 7]);
  return g;
}

/** What the shops and signs shine on the pavement and the edge of the road. */
function shopLight(group: THREE.Object3D, houses: readonly House[]): void {
  // One on the ground and a fainter one up the front, behind the balconies.
  const geo = new THREE.BufferGeometry();
  const wall = -HOUSE_DEEP / 2 - 0.12;
  const p: number[] = [];
  const uv: number[] = [];
  const c: number[] = [];
  for (const [u, v] of CORNERS) {
    p.push((u - 0.5) * 1.5 * HOUSE_WIDE, 0.22, wall - 1 + (v - 0.5) * 2 * SHINE_REACH);
    uv.push(u, v);
    c.push(1, 1, 1);
  }
  for (const [u, v] of CORNERS) {
    p.push((u - 0.5) * HOUSE_WIDE, 3.4 + v * SHINE_REACH, wall);
    uv.push(0.15 + 0.7 * u, 0.5 + 0.5 * v);
    c.push(0.4, 0.4, 0.4);
  }
  geo.setAttribute('position', new THREE.Float32BufferAttribute(p, 3));
  geo.setAttribute('uv', new THREE.Float32BufferAttribute(uv, 2));
  geo.setAttribute('color', new THREE.Float32BufferAttribute(c, 3));
  geo.setIndex([0, 2, 1, 0, 3, 2, 4, 6, 5, 4, 7, 6]);
  const mat = lichtVlekMat('#ffffff', 0.75);
  mat.vertexColors = true;
  mat.side = THREE.DoubleSide;
  mat.forceSinglePass = true;
  const colours = ['#ffab57', '#ffc98a', '#ff7d6e', '#8fb8ff', '#ff9a4a'].map(screenColour);
  const o = instances(
    geo,
    mat,
    houses.map((h) => ({ ...h, tint: colours[Math.floor(hash2(h.nr, 4, 21) * colours.length)] })),
  );
  o.castShadow = o.receiveShadow = false;
  o.renderOrder = 1;
  o.computeBoundingSphere();
  group.add(o);
}

/** What a wet road mirrors of a sign and of a shop: a share of its light, and half its width (m). */
const MIRROR = 0.3;
const SHOP_GLOW: Vec3 = [0.16, 0.1, 0.05];
const SHOP_HALF = 3.2;

/** Enters the signs and the shops into the lamps that a wet road mirrors. */
function mirrorStreet({ L, path }: World, houses: readonly House[]): void {
  L.lampen ??= [];
  for (const h of houses) {
    const c = Math.cos(h.rot ?? 0);
    const s = Math.sin(h.rot ?? 0);
    // Seen from the road: it may lie lower than the pavement.
    const voet = path.samples[L.idx(h.x, h.z, 40).i].y;
    const at = (x: number, y: number, z: number): Vec3 => [
      h.x + x * c + z * s,
      h.y + y,
      h.z - x * s + z * c,
    ];
    const front = -HOUSE_DEEP / 2;
    L.lampen.push({ plek: at(0, 2, front), voet, kleur: SHOP_GLOW, half: SHOP_HALF });
    const sign = signOf(h.nr);
    if (!sign) continue;
    const high = FOOT + (LETTER * sign.word.length) / 2;
    const plek = at(HOUSE_WIDE / 2 - 0.5, high, front - WIDTH / 2);
    L.lampen.push({ plek, voet, kleur: mulc(sign.colour, MIRROR), half: WIDTH / 2 });
  }
}

/** Neon signs on the houses of a street by night, and the light before their doors. */
export function placeNeon(w: World, houses: readonly House[]): void {
  if (houses.length === 0) return;
  const group = w.groep;
  shopLight(group, houses);
  mirrorStreet(w, houses);
  for (const word of SIGN_WORDS) {
    const places = houses.filter(({ nr }) => signOf(nr)?.word === word);
    if (places.length === 0) continue;
    const mat = new THREE.MeshBasicMaterial({
      map: signPicture(word),
      blending: THREE.AdditiveBlending,
      transparent: true,
      depthWrite: false,
      toneMapped: false,
      fog: false,
    });
    const o = instances(
      signFaces(LETTER * word.length),
      mat,
      places.map((h) => ({
        ...h,
        tint: signOf(h.nr)?.colour,
      })),
    );
    o.castShadow = o.receiveShadow = false;
    o.computeBoundingSphere();
    group.add(o);
  }
}
