/** Neon signs and the light of shops in a street by night. */

import * as THREE from 'three';
import { canvasTex } from '../../core/canvas';
import { instanties } from '../../core/geometry';
import type { MeshInstance } from '../../core/mesh';
import { hash2 } from '../../core/noise';
import { verf } from '../base/shapes';
import { lichtVlekMat } from '../trackside/props';
import { HOUSE_DEEP, HOUSE_WIDE } from './townhouses';

/** Signs that stand out from the fronts, their letters one below the other. */
const WOORDEN = ['HOTEL', 'BAR', 'JAZZ', 'CLUB', 'TAXI'];
const BUIZEN = ['#ff3b6b', '#31d7ff', '#ffb02e', '#7dff6a', '#c66bff'].map(verf);
/** Height of a letter, width of a sign, and its foot above the pavement (m). */
const LETTER = 1.35;
const BREED = 1.7;
const ONDER = 4.6;
/** Corners of a picture. */
const HOEKEN = [
  [0, 0],
  [1, 0],
  [1, 1],
  [0, 1],
] as const;
/** How far the light of a shop reaches over the ground (m). */
const SCHIJN = 7.4;
/** Share of the houses that have one. */
const AANDEEL = 0.55;

function bord(woord: string): THREE.Texture {
  const px = 96;
  return canvasTex(128, px * woord.length + 32, (ctx, w, h) => {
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
      [...woord].forEach((letter, k) => {
        ctx.fillText(letter, w / 2, 20 + px * (k + 0.5));
      });
    }
  });
}

/** Both faces of a sign, so that its word reads from either side. */
function vlakken(hoog: number): THREE.BufferGeometry {
  const g = new THREE.BufferGeometry();
  const x = HOUSE_WIDE / 2 - 0.5;
  const muur = -HOUSE_DEEP / 2 - 0.15;
  const p: number[] = [];
  const uv: number[] = [];
  for (const [z0, z1, kant] of [
    [muur, muur - BREED, 1],
    [muur - BREED, muur, -1],
  ]) {
    for (const [u, v] of HOEKEN) {
      p.push(x + 0.03 * kant, ONDER + v * hoog, z0 + (z1 - z0) * u);
      uv.push(u, v);
    }
  }
  g.setAttribute('position', new THREE.Float32BufferAttribute(p, 3));
  g.setAttribute('uv', new THREE.Float32BufferAttribute(uv, 2));
  g.setIndex([0, 1, 2, 0, 2, 3, 4, 5, 6, 4, 6, 7]);
  return g;
}

/** What the shops and signs shine on the pavement and the edge of the road. */
function schijnsel(
  groep: THREE.Object3D,
  huizen: readonly (MeshInstance & { nr: number })[],
): void {
  // One on the ground and a fainter one up the front, behind the balconies.
  const geo = new THREE.BufferGeometry();
  const muur = -HOUSE_DEEP / 2 - 0.12;
  const p: number[] = [];
  const uv: number[] = [];
  const c: number[] = [];
  for (const [u, v] of HOEKEN) {
    p.push((u - 0.5) * 1.5 * HOUSE_WIDE, 0.22, muur - 1 + (v - 0.5) * 2 * SCHIJN);
    uv.push(u, v);
    c.push(1, 1, 1);
  }
  for (const [u, v] of HOEKEN) {
    p.push((u - 0.5) * HOUSE_WIDE, 3.4 + v * SCHIJN, muur);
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
  const kleuren = ['#ffab57', '#ffc98a', '#ff7d6e', '#8fb8ff', '#ff9a4a'].map(verf);
  const o = instanties(
    geo,
    mat,
    huizen.map((h) => ({ ...h, tint: kleuren[Math.floor(hash2(h.nr, 4, 21) * kleuren.length)] })),
  );
  o.castShadow = o.receiveShadow = false;
  o.renderOrder = 1;
  o.computeBoundingSphere();
  groep.add(o);
}

/** Neon signs on the houses of a street by night, and the light before their doors. */
export function placeNeon(
  groep: THREE.Object3D,
  huizen: readonly (MeshInstance & { nr: number })[],
): void {
  if (huizen.length === 0) return;
  schijnsel(groep, huizen);
  WOORDEN.forEach((woord, k) => {
    const plekken = huizen.filter(
      ({ nr }) => hash2(nr, 1, 21) < AANDEEL && Math.floor(hash2(nr, 2, 21) * WOORDEN.length) === k,
    );
    if (plekken.length === 0) return;
    const mat = new THREE.MeshBasicMaterial({
      map: bord(woord),
      blending: THREE.AdditiveBlending,
      transparent: true,
      depthWrite: false,
      toneMapped: false,
      fog: false,
    });
    const o = instanties(
      vlakken(LETTER * woord.length),
      mat,
      plekken.map((h) => ({ ...h, tint: BUIZEN[Math.floor(hash2(h.nr, 3, 21) * BUIZEN.length)] })),
    );
    o.castShadow = o.receiveShadow = false;
    o.computeBoundingSphere();
    groep.add(o);
  });
}
