/** The floor of the stadium. */
import * as THREE from 'three';
import { LAND_ORDER } from '../../core/picture/backdrop';
import { canvasTex } from '../../core/shapes/canvas';
import type { StadiumWorld } from './survey';

/** Side of the floor, and of one picture on it (m). */
export const FLOOR_SIZE = 6000;
const TILE = FLOOR_SIZE / 90;

/** Two stripes of turf, by the light that the track lies in. */
const TURF: Readonly<Record<string, readonly [string, string]>> = {
  dag: ['#3f8a3a', '#4a9a43'],
  avond: ['#40683a', '#4a7342'],
  zand: ['#d9b77c', '#e2c18a'],
  ijs: ['#dfe9f4', '#eaf1f9'],
  nacht: ['#0d1220', '#111829'],
};

/** Striped turf; at night its lines shine in the colour of the track. */
function turf({ thema, accent, r }: StadiumWorld): THREE.Texture {
  const [a, b] = TURF[thema] ?? TURF.dag;
  const tex = canvasTex(256, 256, (ctx) => {
    for (let k = 0; k < 8; k++) {
      ctx.fillStyle = k % 2 ? a : b;
      ctx.fillRect(0, 32 * k, 256, 32);
    }
    if (thema === 'zand')
      for (let k = 0; k < 400; k++) {
        ctx.fillStyle = `rgba(120,80,40,${0.12 * r()})`;
        ctx.fillRect(256 * r(), 256 * r(), 3, 2);
      }
    if (thema !== 'nacht') return;
    ctx.strokeStyle = accent;
    ctx.globalAlpha = 0.55;
    ctx.lineWidth = 3;
    ctx.strokeRect(1, 1, 254, 254);
  });
  tex.wrapS = tex.wrapT = THREE.RepeatWrapping;
  tex.repeat.set(FLOOR_SIZE / TILE, FLOOR_SIZE / TILE);
  tex.anisotropy = 8;
  return tex;
}

export function placeFloor(w: StadiumWorld): void {
  const { groep, L, ground, thema } = w;
  const map = turf(w);
  const glow = thema === 'nacht' ? { emissive: '#ffffff', emissiveMap: map } : {};
  const floor = new THREE.Mesh(
    new THREE.PlaneGeometry(FLOOR_SIZE, FLOOR_SIZE).rotateX(-Math.PI / 2),
    new THREE.MeshLambertMaterial({ map, emissiveIntensity: 0.35, ...glow }),
  );
  floor.position.set(L.cx, ground, L.cz);
  floor.receiveShadow = true;
  floor.renderOrder = LAND_ORDER;
  groep.add(floor);
  w.floor = floor;
}
